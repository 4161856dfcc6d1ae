/*
 * Draws the keyboard on which a name or a mail is typed. from_data() picks the keyboard of the
 * cartridge's generation; FramedKeyboard is the one for the second. Its draw() first fills a map
 * of cells with the border, the cleared boxes, the prompt, the entry and the keys, turns that into
 * pixels, and then blends the icon and the cursor, which are placed in pixels, over them.
 */
#include "game/render/page/naming_page.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/import/text/gen2_text.h"
#include "game/render/page/cells/compose_cells.h"
#include "game/render/page/gen1_naming_page.h"
#include "game/render/page/make_if_complete.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int BORDER = 96, MIDDLE_LINE = 235, UNDER_LINE = 242;
constexpr int ICON_TILES = 4;
constexpr Point ICON{24, 20}; ///< in pixels

/// Where each keyboard has its parts.
struct Layout {
    std::vector<Rect> cleared; ///< of the border that fills the screen
    Point entry, keys;
};
// A player and a creature share the default layout. Mail has no prompt, so its entry begins
// already in row 2.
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
    // A strip of fewer than four tiles draws nothing at all rather than a part of an icon.
    for (int tile = 0; tile < ICON_TILES && icon.tiles >= ICON_TILES; ++tile) {
        blend_tile(icon, tile, page, {at.x + quarter(tile).x, at.y + quarter(tile).y});
    }
}

/// The second generation's keyboards: a border fills the screen, and a frame is the cursor.
class FramedKeyboard : public Gen2NamingPage {
public:
    FramedKeyboard(const GameData& data, std::shared_ptr<const Gen2Font> font)
        : font_(std::move(font)) {
        const auto sheet = [&data](const char* name) {
            return TileStrip(data.pictures().tile_indices(name));
        };
        tiles_.add(BORDER, sheet("naming_border"), 0, 1)
            .add(MIDDLE_LINE, sheet("naming_middle_line"), 0, 1)
            .add(UNDER_LINE, sheet("naming_under_line"), 0, 1);
        cursor_ = sheet("naming_cursor");
        mail_icon_ = sheet("mail_icon");
    }

    // make_if_complete() asks this before it hands the page out. The mail icon is not among the
    // conditions, because draw_icon() skips a strip that is too short.
    bool complete() const {
        return tiles_.holds(BORDER) && tiles_.holds(MIDDLE_LINE) && tiles_.holds(UNDER_LINE) &&
               cursor_.tiles >= 2;
    }

    PixelBuffer draw(const NamingView& view) const override;

private:
    void draw_cursor(const NamingView& view, Point keyboard, PixelBuffer& page) const;

    std::shared_ptr<const Gen2Font> font_;
    CodeTiles tiles_;
    TileStrip cursor_; ///< corner and edge of its frame
    TileStrip mail_icon_;
};

PixelBuffer FramedKeyboard::draw(const NamingView& view) const {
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
    // Stops at whichever is shorter, the places or the entry. In mail a NEXT_LINE code takes a
    // place of the entry but no cell: the code after it begins at the left, two rows down.
    for (int i = 0; i < view.max_length && i < std::ssize(view.entry); ++i) {
        if (mail && view.entry[i] == Gen2Text::NEXT_LINE) {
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

// The frame is built from one corner and one edge tile, mirrored for the other sides. stamp()
// blends a tile one pixel above the row and its upside-down copy on the row itself, so the two
// halves overlap but for a pixel.
void FramedKeyboard::draw_cursor(const NamingView& view, Point keyboard, PixelBuffer& page) const {
    constexpr int CORNER = 0, EDGE = 1, WORD_CELLS = 5, WORD_STEP = 6;
    // The row counts for words too: a command only says which word it is, so the view must have
    // its row on the line of the words.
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
    // Commands count from 1, since NONE is 0, and their words begin six columns apart. With the
    // keys at column 2, END is 3, so its frame starts at 2 + 6 * 2 = 14 and ends in column 18.
    const int first = keyboard.x + WORD_STEP * (static_cast<int>(view.command) - 1);
    for (int i = 0; i < WORD_CELLS; ++i) {
        const bool last = i == WORD_CELLS - 1;
        stamp(i == 0 || last ? CORNER : EDGE, (first + i) * TILE, last);
    }
}

} // namespace

std::unique_ptr<Gen2NamingPage> Gen2NamingPage::from_data(const GameData& data) {
    auto font = Gen2Font::from_data(&data);
    if (!font) {
        return nullptr;
    }
    if (data.generation() == RomRegistry::GEN1) {
        return gen1_naming_page(data, std::move(font));
    }
    return make_if_complete<FramedKeyboard>(data, std::move(font));
}

} // namespace tavrel
