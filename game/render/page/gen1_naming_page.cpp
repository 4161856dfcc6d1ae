/*
 * Draws the first generation's naming screen as a Gen2NamingPage. Prompt, entry, keys and cursor
 * are first set as codes in a cell map, which is turned into pixels with the page's own tiles and
 * the font; the border and a creature's icon are then drawn onto those pixels.
 */
#include "game/render/page/gen1_naming_page.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/gen1/layout/field/sprites.h"
#include "game/gen1/layout/font.h"
#include "game/render/menu/menu_page.h"
#include "game/render/page/cells/compose_cells.h"
#include "game/render/page/make_if_complete.h"

namespace tavrel {

namespace {

constexpr int UNDERSCORE = 118, RAISED_UNDERSCORE = 119;
constexpr int ICON_TILES = 4;

class BoxedKeyboard : public Gen2NamingPage {
public:
    BoxedKeyboard(const GameData& data, std::shared_ptr<const Gen2Font> font)
        : font_(std::move(font)) {
        const auto sheet = [&data](const char* name) {
            return TileStrip(data.pictures().tile_indices(name));
        };
        tiles_.add(Gen1Layout::BATTLE_FONT_FIRST_CODE, sheet("battle_font"), 0, 30)
            .add(Gen1Layout::CHAR_ED, sheet("intro_ed"), 0, 1);
    }

    // Covers the tiles set by code in draw or needed as a key; without them no page is handed out.
    bool complete() const {
        return tiles_.holds(UNDERSCORE) && tiles_.holds(RAISED_UNDERSCORE) &&
               tiles_.holds(Gen1Layout::CHAR_ED);
    }

    PixelBuffer draw(const NamingView& view) const override {
        constexpr int LETTER_ROWS = 5;
        constexpr Point ENTRY{10, 2};
        CellMap map;
        const bool creature = view.kind == NamingView::Kind::CREATURE;
        // A creature's prompt starts in column 4, clear of the icon in columns 1 and 2.
        for (Point cell = creature ? Point{4, 1} : Point{0, 1};
             const std::string& line : split_text(view.prompt, '\n')) {
            map.put(cell, font_->encode(line));
            ++cell.y;
        }
        if (creature) {
            map.put({1, 3}, font_->encode("NICKNAME?"));
        }

        const int length = static_cast<int>(view.entry.size());
        map.put(ENTRY, view.entry);
        map.fill({ENTRY.x, ENTRY.y + 1, view.max_length, 1}, UNDERSCORE);
        // The raised line marks the place of the next letter. With a full entry it stays under the
        // last one: 10 of 10 gives place 9.
        map.set({ENTRY.x + std::min(length, view.max_length - 1), ENTRY.y + 1}, RAISED_UNDERSCORE);

        for (int row = 0; row < std::ssize(view.keys); ++row) {
            const bool letters = row < LETTER_ROWS;
            // Letter rows lie at 5, 7 and so on to 13, with a gap between keys. The row after them
            // stands below the box at 15, unspaced.
            Point cell{2, letters ? 5 + 2 * row : 15};
            for (const int code : view.keys[row]) {
                map.set(cell, code);
                cell.x += letters ? 2 : 1;
            }
        }
        // One cell left of the key: column 3 has its key in cell 8 and the arrow in 7. The last
        // row has a single place for it.
        map.set({view.row < LETTER_ROWS ? 1 + 2 * view.column : 1, 5 + 2 * view.row},
                Gen2MenuPage::CURSOR_CODE);

        PixelBuffer page = compose_cells(map, tiles_, *font_);
        font_->draw_border(0, page, pixels_of_cell({0, 4}), {20, 11});
        for (int part = 0; creature && part < ICON_TILES; ++part) {
            const auto [tile, mirrored] = Gen1Layout::mon_icon_quadrant(view.gen1_icon_kind, part);
            // A missing tile ends the icon; the quarters drawn before it remain.
            if (!view.icon.holds(tile)) {
                break;
            }
            blend_tile(view.icon, tile, page, {TILE + part % 2 * TILE, part / 2 * TILE},
                       {mirrored, false});
        }
        return page;
    }

private:
    std::shared_ptr<const Gen2Font> font_;
    CodeTiles tiles_;
};

} // namespace

std::unique_ptr<Gen2NamingPage> gen1_naming_page(const GameData& data,
                                                 std::shared_ptr<const Gen2Font> font) {
    return make_if_complete<BoxedKeyboard>(data, std::move(font));
}

} // namespace tavrel
