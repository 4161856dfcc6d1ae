/*
 * Draws a creature's front picture into a 64 x 64 buffer of colour numbers and packs it for
 * sprites. The personality first decides which letter picture is taken, where the species has
 * letters, or where spots fall, where it has spots. The spots work on pixels by x and y, so they
 * have to be in place before tiles_of() cuts the buffer up.
 */
#include "game/gen3/field/effects/helper_picture.h"

#include <algorithm>

#include "game/core/record.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/world/gen3_field_data.h"
#include "game/gen3/codecs/vka_tiles.h"
#include "game/gen3/layout/pictures.h"
#include "game/gen3/layout/species.h"
#include "game/gen3/world/weather_format.h"

namespace tavrel {

namespace {

constexpr int SIDE = 64;

/// Two bits of each byte make the letter.
constexpr int letter_of(std::uint32_t personality) {
    // The lowest two bits of each byte are joined, the top byte's first: 0x01020300 gives 1, 2, 3,
    // 0 and so 108.
    const std::uint32_t bits = (personality >> 18 & 192) | (personality >> 12 & 48) |
                               (personality >> 6 & 12) | (personality & 3);
    return static_cast<int>(bits % Gen3Layout::GLYVANE_FORMS);
}

/// Each spot is moved by a byte of the personality; it darkens the shades under it.
void add_spots(PixelBuffer& picture, ByteView spots, std::uint32_t personality) {
    constexpr int ROWS = 16, COLUMNS = 16, DARKER = 4;
    // A record holds x, y and then 16 rows of 16 bits. Each takes the next byte of the
    // personality, so after four records the bits are used up and any further one is moved by -8
    // both ways.
    for (std::size_t at = 0; at + Gen3BannerFormat::SPOT_BYTES <= spots.size();
         at += Gen3BannerFormat::SPOT_BYTES, personality >>= 8) {
        // The low half of the byte moves the spot by -8 to 7 sideways, the high half as far up or
        // down. Results wrap at 256: 3 - 8 becomes 251.
        const int left = (spots[at] + static_cast<int>(personality & 15) - 8) & 255;
        const int top = (spots[at + 1] + static_cast<int>(personality >> 4 & 15) - 8) & 255;
        for (int row = 0; row < ROWS; ++row) {
            const std::size_t word = at + 2 + 2 * static_cast<std::size_t>(row);
            const int bits = spots[word] | spots[word + 1] << 8;
            for (int column = 0; column < COLUMNS; ++column) {
                // Only y wraps again, so a spot that starts at 251 shows its rows from the sixth
                // on at the top of the picture.
                const int x = left + column, y = (top + row) & 255;
                if ((bits >> column & 1) == 0 || x >= SIDE || y >= SIDE) {
                    continue;
                }
                const int shade = picture.at(x, y);
                // Shades 1 to 3 become 5 to 7, which fail this test, so overlapping spots darken a
                // pixel just once.
                if (shade >= 1 && shade <= 3) {
                    picture.set(x, y, static_cast<std::uint8_t>(shade + DARKER));
                }
            }
        }
    }
}

Bytes tiles_of(const PixelBuffer& picture) {
    constexpr int TILES = SIDE / VkaTiles::TILE_SIDE;
    Bytes tiles;
    tiles.reserve(SIDE * SIDE / 2);
    for (int tile = 0; tile < TILES * TILES; ++tile) {
        const int left = tile % TILES * VkaTiles::TILE_SIDE,
                  top = tile / TILES * VkaTiles::TILE_SIDE;
        for (int y = top; y < top + VkaTiles::TILE_SIDE; ++y) {
            for (int x = left; x < left + VkaTiles::TILE_SIDE; x += 2) {
                // Two pixels share a byte, the left one in the low half.
                tiles.push_back(static_cast<std::uint8_t>((picture.at(x, y) & 15) |
                                                          (picture.at(x + 1, y) & 15) << 4));
            }
        }
    }
    return tiles;
}

} // namespace

Bytes gen3_helper_picture(const GameData& game, int species, std::uint32_t personality) {
    const PictureData& pictures = game.pictures();
    PixelBuffer picture(SIDE, SIDE);
    picture.blit(pictures.picture_pixels(species == Gen3Layout::GLYVANE_SPECIES
                                             ? pictures.glyvane_pic(letter_of(personality))
                                             : pictures.species_pic(species)),
                 0, 0);
    if (game.creatures().species(species).index == Gen3Layout::WOBRELLE) {
        add_spots(picture, game.gen3_field().wobrelle_spots(), personality);
    }
    return tiles_of(picture);
}

} // namespace tavrel
