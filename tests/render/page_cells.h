#pragma once

#include <array>
#include <string_view>

#include "test_game/test_game.h"
#include "game/core/picture.h"
#include "game/import/text/gen1_text.h"
#include "game/import/text/gen2_text.h"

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

    /// A sheet whose first tile is filled with the number `first`.
    PageGame& letters(const char* sheet, int first, int count) {
        PixelBuffer strip(count * 8, 8);
        for (int i = 0; i < count; ++i) {
            strip.fill({i * 8, 0, 8, 8}, static_cast<std::uint8_t>(first + i));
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
