/*
 * Collects the tiles of a screen under numbers and turns pictures into maps of those numbers.
 * put() fills numbers that the caller chooses, lay() takes the lowest free ones, and bytes()
 * stores the whole book in order. A number is free while its buffer has no pixels, so put()
 * belongs before lay(): later it could replace a tile that a map already uses.
 */
#include "cartridge_kit/tile_book.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr const char* FULL = "A picture needs more than %zu different tiles.";

// Strips at the right and lower edge that are narrower than a tile are left out.
template <typename Action>
void for_each_tile(const PixelBuffer& picture, Action action) {
    for (int y = 0; y + TILE <= picture.height; y += TILE) {
        for (int x = 0; x + TILE <= picture.width; x += TILE) {
            action(Rect{x, y, TILE, TILE});
        }
    }
}

} // namespace

PixelBuffer cut(const PixelBuffer& picture, Rect part) {
    PixelBuffer result(part.width, part.height);
    result.blit(picture, part, 0, 0);
    return result;
}

void TileBook::put(int number, const PixelBuffer& picture, int sheet_columns) {
    const int columns = sheet_columns > 0 ? sheet_columns : picture.width / TILE;
    for_each_tile(picture, [&](const Rect& area) {
        // A block of 2 by 2 tiles put at 32 takes 32 to 35 by itself, but 32, 33, 48 and 49 in a
        // sheet of 16 columns.
        const int place = number + area.y / TILE * columns + area.x / TILE;
        tiles_.at(static_cast<std::size_t>(place)) = cut(picture, area);
    });
}

Bytes TileBook::lay(KitCartridge& kit, const PixelBuffer& picture) {
    Bytes map;
    for_each_tile(picture, [&](const Rect& area) {
        PixelBuffer tile = cut(picture, area);
        auto found = std::ranges::find(tiles_, tile);
        if (found == tiles_.end()) {
            found = std::ranges::find(tiles_, PixelBuffer());
        }
        if (found == tiles_.end()) {
            kit.complain(format_text(FULL, tiles_.size()));
            found = tiles_.begin();
        }
        *found = std::move(tile);
        // A map entry is one byte, so it can hold numbers up to 255.
        map.push_back(static_cast<std::uint8_t>(found - tiles_.begin()));
    });
    return map;
}

Bytes TileBook::lay(KitCartridge& kit, const PixelBuffer& picture, const PixelBuffer& other,
                    int bit) {
    Bytes map;
    for_each_tile(picture, [&](const Rect& area) {
        const PixelBuffer first = cut(picture, area), second = cut(other, area);
        std::size_t number = 0;
        // Where either picture shows something other than tile 0, the place takes a new pair;
        // equal pairs are not looked for.
        if (first != tiles_.front() || second != tiles_.front()) {
            const auto pair = static_cast<std::size_t>(bit);
            // The first number has the bit clear, its partner has it set, and both must be free.
            // With bit 4 the search tries 0 to 3, then 8 to 11.
            while (number < tiles_.size() &&
                   (number & pair || !is_free(number) || !is_free(number | pair))) {
                ++number;
            }
            if (number == tiles_.size()) {
                kit.complain(format_text(FULL, tiles_.size()));
                number = 0;
            }
            tiles_[number] = first;
            tiles_[number | pair] = second;
        }
        map.push_back(static_cast<std::uint8_t>(number));
    });
    return map;
}

Bytes TileBook::bytes(int bits) const {
    Bytes result;
    // Free numbers are stored as well, so that each tile lies where its number says.
    for (const PixelBuffer& tile : tiles_) {
        const Bytes stored = VellTiles::encode_tiles(
            tile.pixels.empty() ? PixelBuffer(TILE, TILE) : tile, VellTiles::TileOrder::ROWS, bits);
        result.insert(result.end(), stored.begin(), stored.end());
    }
    return result;
}

} // namespace tavrel
