/*
 * Joins a movie's parts into one block; packed data and palettes both pass through add(), which
 * does the aligning.
 */
#include "cartridge_kit/gen2/screens/movie_parts.h"
#include "game/import/codecs/gen2_lz.h"

namespace tavrel {

void MovieReel::add(ByteView bytes) {
    constexpr std::size_t STEP = 16;
    // Rounds up: 35 bytes are filled to 48, while 32 or none stay.
    block.fill_to((block.size() + STEP - 1) / STEP * STEP);
    block.add(bytes);
}

void MovieReel::add_packed(ByteView bytes) {
    add(lz_encode(bytes));
}

void MovieReel::add_palettes(std::span<const std::array<int, 4>> palettes) {
    KitBlock words;
    for (const auto& palette : palettes) {
        for (const int colour : palette) {
            words.add_word(colour);
        }
    }
    add(words.bytes);
}

} // namespace tavrel
