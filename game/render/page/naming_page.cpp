#include "game/render/page/naming_page.h"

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
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int BORDER = 96, MIDDLE_LINE = 235, UNDER_LINE = 242; ///< second generation
constexpr int UNDERSCORE = 118, RAISED_UNDERSCORE = 119;        ///< first
constexpr int LINE_BREAK = 78;
constexpr int ICON_TILES = 4;
constexpr Point ICON{24, 20}; ///< in pixels

/// Where the second generation's keyboards have their parts.
struct Layout {
    std::vector<Rect> cleared; ///< of the border that fills the screen
    Point entry, keys;
};
const Layout& layout_of(NamingView::Kind kind) {
    static const Layout NAME{{{1, 1, 18, 6}, {1, 8, 18, 7}, {1, 16, 18, 1}}, {5, 6}, {2, 8}};
    static const Layout BOX{{{1, 1, 18, 4}, {1, 6, 18, 9}, {1, 16, 18, 1}}, {5, 4}, {2, 6}};
    static const Layout MAIL{{{0, 6, 20, 12}, {1, 1, 18, 4}}, {2, 2}, {1, 7}};
    switch (kind) {
        case NamingView::Kind::BOX:
            return BOX;
        case NamingView::Kind::MAIL:
            return MAIL;
        default:
            return NAME;
    }
}

Point quarter(int tile) {
    return {tile % 2 * TILE, tile / 2 * TILE};
}

void draw_icon(const TileStrip& icon, PixelBuffer& page, Point at) {
    for (int tile = 0; tile < ICON_TILES && icon.tiles >= ICON_TILES; ++tile) {
        blend_tile(icon, tile, page, {at.x + quarter(tile).x, at.y + quarter(tile).y});
    }
}

} // namespace

std::unique_ptr<Gen2NamingPage> Gen2NamingPage::from_data(const GameData& data) {
    auto font = Gen2Font::from_data(&data);
    if (!font) {
        return nullptr;
    }
    const auto sheet = [&data](const char* name) {
        return TileStrip(data.pictures().tile_indices(name));
    };
    std::unique_ptr<Gen2NamingPage> page(new Gen2NamingPage(std::move(font)));
    if (data.generation() == RomRegistry::GEN1) {
        page->tiles_.add(Gen1Layout::BATTLE_FONT_FIRST_CODE, sheet("battle_font"), 0, 30)
            .add(Gen1Layout::CHAR_ED, sheet("intro_ed"), 0, 1);
        const bool ready = page->tiles_.holds(UNDERSCORE) &&
                           page->tiles_.holds(RAISED_UNDERSCORE) &&
                           page->tiles_.holds(Gen1Layout::CHAR_ED);
        return ready ? std::move(page) : nullptr;
    }
    page->tiles_.add(BORDER, sheet("naming_border"), 0, 1)
        .add(MIDDLE_LINE, sheet("naming_middle_line"), 0, 1)
        .add(UNDER_LINE, sheet("naming_under_line"), 0, 1);
    page->cursor_ = sheet("naming_cursor");
    page->mail_icon_ = sheet("mail_icon");
    const bool ready = page->tiles_.holds(BORDER) && page->tiles_.holds(MIDDLE_LINE) &&
                       page->tiles_.holds(UNDER_LINE) && page->cursor_.tiles >= 2;
    return ready ? std::move(page) : nullptr;
}

PixelBuffer Gen2NamingPage::draw(const NamingView& view) const {
    if (font_->font_generation() == RomRegistry::GEN1) {
        return draw_gen1(view);
    }
    const bool mail = view.kind == NamingView::Kind::MAIL;
    const Layout& layout = layout_of(view.kind);
    CellMap map(BORDER);
    for (const Rect& box : layout.cleared) {
        map.fill(box, CellMap::CLEAR);
    }
    if (!mail) {
        for (int y = 2; const std::string& line : split_text(view.prompt, '\n')) {
            map.put({5, y}, font_->encode(line));
            y += 2;
        }
        if (view.gender_code != 0) {
            map.set({1, 2}, view.gender_code);
        }
    }
    Point cell = layout.entry;
    for (int i = 0; i < view.max_length && i < std::ssize(view.entry); ++i) {
        if (mail && view.entry[i] == LINE_BREAK) {
            cell = {layout.entry.x, cell.y + 2};
        } else {
            map.set(cell, view.entry[i]);
            ++cell.x;
        }
    }
    for (int y = layout.keys.y; const Bytes& row : view.keys) {
        map.put({layout.keys.x, y}, row);
        y += 2;
    }

    PixelBuffer page = compose_cells(map, tiles_, *font_);
    if (mail) {
        draw_icon(mail_icon_, page, pixels_of_cell({1, 1}));
    } else {
        draw_icon(view.icon, page, ICON);
    }
    draw_cursor(view, layout.keys, page);
    return page;
}

void Gen2NamingPage::draw_cursor(const NamingView& view, Point keyboard, PixelBuffer& page) const {
    constexpr int CORNER = 0, EDGE = 1, WORD_CELLS = 5, WORD_STEP = 6;
    const int y = (keyboard.y + 2 * view.row) * TILE;
    const auto stamp = [&](int tile, int x, bool flip_x) {
        blend_tile(cursor_, tile, page, {x, y - 1}, {flip_x, false});
        blend_tile(cursor_, tile, page, {x, y}, {flip_x, true});
    };
    if (view.command == NamingView::Command::NONE) {
        const int x = (keyboard.x + 2 * view.column) * TILE;
        stamp(CORNER, x - 1, false);
        stamp(CORNER, x, true);
        return;
    }
    const int first = keyboard.x + WORD_STEP * (static_cast<int>(view.command) - 1);
    for (int i = 0; i < WORD_CELLS; ++i) {
        const bool last = i == WORD_CELLS - 1;
        stamp(i == 0 || last ? CORNER : EDGE, (first + i) * TILE, last);
    }
}

PixelBuffer Gen2NamingPage::draw_gen1(const NamingView& view) const {
    constexpr int LETTER_ROWS = 5;
    constexpr Point ENTRY{10, 2};
    CellMap map;
    const bool creature = view.kind == NamingView::Kind::CREATURE;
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
    map.set({ENTRY.x + std::min(length, view.max_length - 1), ENTRY.y + 1}, RAISED_UNDERSCORE);

    for (int row = 0; row < std::ssize(view.keys); ++row) {
        const bool letters = row < LETTER_ROWS;
        Point cell{2, letters ? 5 + 2 * row : 15};
        for (const int code : view.keys[row]) {
            map.set(cell, code);
            cell.x += letters ? 2 : 1;
        }
    }
    map.set({view.row < LETTER_ROWS ? 1 + 2 * view.column : 1, 5 + 2 * view.row},
            Gen2MenuPage::CURSOR_CODE);

    PixelBuffer page = compose_cells(map, tiles_, *font_);
    font_->draw_border(0, page, pixels_of_cell({0, 4}), {20, 11});
    for (int part = 0; creature && part < ICON_TILES; ++part) {
        const auto [tile, mirrored] = Gen1Layout::mon_icon_quadrant(view.gen1_icon_kind, part);
        if (!view.icon.holds(tile)) {
            break;
        }
        blend_tile(view.icon, tile, page, {8 + quarter(part).x, quarter(part).y},
                   {mirrored, false});
    }
    return page;
}

} // namespace tavrel
