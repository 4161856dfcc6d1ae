#pragma once

#include <array>
#include <string_view>

#include "game/core/picture.h"
#include "game/import/text/gen1_text.h"
#include "game/import/text/gen2_text.h"
#include "test_game/test_game.h"

namespace tavrel {

/// A game whose tiles are filled with their own code, so that a page can be read back cell by cell.
class PageGame {
public:
    explicit PageGame(std::string_view game_id = "quenloe") : builder_(game_id) {
        letters("font", 0x80, 128);
        letters("font_extra", 0x60, 32);
        letters("frames", 121, 6);
        letters("battle_font", 0x60, 32);
    }

    /// A sheet whose first tile is filled with the number `first`. For pages that are read in
    /// colours, each tile has its number in black bits from left to right instead.
    PageGame& letters(const char* sheet, int first, int count, bool bits = false) {
        PixelBuffer strip(count * 8, 8);
        for (int x = 0; x < strip.width; ++x) {
            const int code = first + x / 8, shade = bits ? (code >> x % 8 & 1) * 3 : code;
            strip.fill({x, 0, 1, 8}, static_cast<std::uint8_t>(shade));
        }
        builder_.file(RomCache::tile(sheet), strip.pixels);
        sheets_[sheet] = Record{{"tiles", count}, {"first_code", first}};
        return *this;
    }

    TestGameBuilder& builder() { return builder_; }
    TestGame build() { return builder_.manifest("tiles", sheets_).build(); }

private:
    TestGameBuilder builder_;
    Record sheets_;
};

/// The code that stands in a cell, 0 for an empty one.
inline int code_at(const PixelBuffer& page, Point cell) {
    return page.at(cell.x * 8 + 4, cell.y * 8 + 4);
}

/// The number in a cell's bits.
inline int code_at(const Picture& page, Point cell, Pixel black) {
    int code = 0;
    for (int bit = 0; bit < 8; ++bit) {
        code |= (page.at(cell.x * 8 + bit, cell.y * 8) == black) << bit;
    }
    return code;
}

/// Whether a text stands there. Blanks are not drawn.
inline bool reads(const PixelBuffer& page, Point cell, std::string_view text, int generation = 2) {
    for (const int code : generation == 1 ? Gen1Text::encode(text) : Gen2Text::encode(text)) {
        if (code_at(page, cell) != (code == Gen2Text::SPACE ? 0 : code)) {
            return false;
        }
        ++cell.x;
    }
    return true;
}

} // namespace tavrel
