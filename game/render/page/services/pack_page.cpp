/*
 * Composes the pack's screen in two stages. Text, frames, pictures and cursors first become tile
 * codes in a CellMap, which pocket_map() begins and mark_row() and the draw functions then write
 * over, so what comes later covers what was there. compose() turns the codes into shades with the
 * pack's own tiles and the font, and coloured() gives the parts of the screen their palettes.
 * picture() runs both and keeps the result while its arguments stay the same.
 */
#include "game/render/page/services/pack_page.h"

#include <algorithm>
#include <array>

#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/text/number_text.h"
#include "game/gen2/layout/graphics/sheets.h"
#include "game/render/menu/menu_page.h"
#include "game/render/picture/pic_image.h"
#include "game/render/text/text_box.h"

namespace tavrel {

namespace {

constexpr int FIELD_TILE = 36, HEADER_FIRST_TILE = 40;
constexpr int MENU_TILES = Gen2Layout::PACK_MENU_TILES; ///< the pocket's picture follows
constexpr int POCKET_TILES = Gen2Layout::PACK_POCKET_TILES;

constexpr Rect LIST{5, 1, 15, 11}, PICTURE{0, 3, 5, 3}, TEXT_BOX{0, 12, 20, 6};
constexpr Point POCKET_NAME{0, 7};
// The five rows stand at 2, 4, 6, 8 and 10; the last one's quantity goes to row 11, where LIST
// ends too.
constexpr int FIRST_ROW = 2, ROW_SPACING = 2;
constexpr int MACHINE_COLUMN = 5, CURSOR_COLUMN = 7, NAME_COLUMN = 8, QUANTITY_COLUMN = 17;
constexpr int TIMES_CODE = 241;

// Cells with the palette slot that coloured() fills for them. Slot 3 covers just the cursor's
// column, from row 2 to row 10, so it has to move along with CURSOR_COLUMN.
constexpr Gen2PicImage::AttributeBox COLOURS[] = {
    {{0, 0, 10, 1}, 1}, {{10, 0, 10, 1}, 2}, {{7, 2, 1, 9}, 3},
    {{0, 7, 5, 3}, 4},  {{0, 3, 5, 3}, 5},
};

void write(CellMap& map, Point cell, std::string_view text) {
    map.put(cell, Gen2Text::encode(text));
}

// Only columns 5 and 6 are free before the cursor in column 7: HM 3 gives "H3", TM 5 gives "05".
std::string machine_label(const PackRow& row) {
    return row.hm ? "H" + padded_number(row.machine, 1) : padded_number(row.machine, 2, '0');
}

} // namespace

// Holds on to `data` by reference, since coloured() reads palettes from it later; the data must
// outlive the page.
Gen2PackPage::Gen2PackPage(const GameData& data, std::shared_ptr<const Gen2Font> font,
                           int frame_style)
    : data_(data),
      font_(std::move(font)),
      frame_style_(frame_style),
      menu_(data.pictures().tile_indices("pack_menu")),
      pockets_(data.pictures().tile_indices("pack_pockets")),
      pockets_female_(data.pictures().tile_indices("pack_pockets_female")) {}

std::unique_ptr<Gen2PackPage> Gen2PackPage::from_data(const GameData& data, int frame_style) {
    auto font = Gen2Font::from_data(&data);
    if (!font) {
        return nullptr;
    }
    std::unique_ptr<Gen2PackPage> page(new Gen2PackPage(data, std::move(font), frame_style));
    // compose() takes MENU_TILES tiles from the menu's sheet, so a shorter one rules the page out.
    // The female pictures may be missing, as compose() then falls back to the others.
    return page->menu_.tiles < MENU_TILES || page->pockets_.tiles == 0 ? nullptr : std::move(page);
}

CellMap Gen2PackPage::pocket(std::span<const PackRow> rows, int cursor,
                             ByteView pocket_name) const {
    CellMap map(CellMap::BLANK);
    // The field spans the full width and the list is then cleared out of it. In the opposite order
    // the field would cover the list.
    map.fill({0, LIST.y, CellMap::COLUMNS, LIST.height}, FIELD_TILE);
    map.fill(LIST, CellMap::BLANK);
    map.count_up({0, 0, CellMap::COLUMNS, 1}, HEADER_FIRST_TILE);
    map.count_up(PICTURE, MENU_TILES);
    // Wraps after five codes: code 7 lands in column 2 of row 8.
    for (std::size_t i = 0; i < pocket_name.size(); ++i) {
        const int place = static_cast<int>(i);
        map.set({POCKET_NAME.x + place % 5, POCKET_NAME.y + place / 5}, pocket_name[i]);
    }
    map.frame(TEXT_BOX);

    const int count = std::min(static_cast<int>(rows.size()), LIST_HEIGHT);
    for (int i = 0; i < count; ++i) {
        const PackRow& row = rows[i];
        const int y = FIRST_ROW + ROW_SPACING * i;
        if (row.kind == PackRow::Kind::CANCEL) {
            write(map, {NAME_COLUMN, y}, "CANCEL");
            continue;
        }
        if (row.kind == PackRow::Kind::MACHINE) {
            write(map, {MACHINE_COLUMN, y}, machine_label(row));
        }
        write(map, {NAME_COLUMN, y}, row.name);
        if (row.quantity) {
            // With the sign in column 17, two digits fill columns 18 and 19, the last of the list.
            map.set({QUANTITY_COLUMN, y + 1}, TIMES_CODE);
            write(map, {QUANTITY_COLUMN + 1, y + 1}, padded_number(*row.quantity, 2));
        }
    }
    if (cursor >= 0 && cursor < count) {
        map.set({CURSOR_COLUMN, FIRST_ROW + ROW_SPACING * cursor}, Gen2MenuPage::CURSOR_CODE);
    }
    return map;
}

CellMap Gen2PackPage::pocket_map(std::span<const PackRow> rows, int cursor,
                                 std::string_view description, ByteView pocket_name) const {
    CellMap map = pocket(rows, cursor, pocket_name);
    int y = TEXT_BOX.y + 2;
    for (const std::string& line : font_->lines(description)) {
        // The box has room for lines in rows 14 and 16. An empty line does not move `y`, so it
        // leaves no gap.
        if (!line.empty() && y < CellMap::ROWS - 1) {
            write(map, {1, y}, line);
            y += 2;
        }
    }
    return map;
}

CellMap Gen2PackPage::pocket_map(std::span<const PackRow> rows, int cursor,
                                 const Gen2TextBox& speaker, ByteView pocket_name) const {
    CellMap map = pocket(rows, cursor, pocket_name);
    for (const Gen2TextBox::Glyph& glyph : speaker.glyphs()) {
        map.set({TEXT_BOX.x + glyph.cell.x, TEXT_BOX.y + glyph.cell.y}, glyph.code);
    }
    return map;
}

void Gen2PackPage::mark_row(CellMap& map, int row) const {
    const Point cell{CURSOR_COLUMN, FIRST_ROW + ROW_SPACING * row};
    // `row` counts from the first visible one, so a row scrolled out of sight falls outside 0 to 4
    // and changes nothing. The range is tested before the cell is read.
    if (row >= 0 && row < LIST_HEIGHT && map.at(cell) != Gen2MenuPage::CURSOR_CODE) {
        map.set(cell, Gen2MenuPage::HOLLOW_CURSOR_CODE);
    }
}

void Gen2PackPage::draw_menu(CellMap& map, const Gen2MenuBox& box,
                             std::span<const std::string> options, int cursor) const {
    const Point corner = box.border_position();
    const Size size = box.border_size();
    map.frame({corner.x, corner.y, size.width, size.height});
    const int last_column = box.left + box.interior().width;
    for (int i = 0; const std::string& option : options) {
        const Point at = box.item_position(i++);
        Bytes codes = Gen2Text::encode(option);
        // Cuts an option at the last inner column: with that at 15 and the text starting at 12,
        // four codes remain. The inner limit of 0 keeps a negative width from becoming a huge
        // unsigned size, and the outer minimum keeps resize() from lengthening a short option.
        codes.resize(
            std::min(codes.size(), static_cast<std::size_t>(std::max(last_column - at.x + 1, 0))));
        map.put(at, codes);
    }
    if (cursor >= 0 && cursor < static_cast<int>(options.size()) &&
        box.has_flag(Gen2MenuBox::STATICMENU_CURSOR)) {
        map.set(box.cursor_position(cursor), Gen2MenuPage::CURSOR_CODE);
    }
}

void Gen2PackPage::draw_quantity(CellMap& map, const Gen2MenuBox& box, int quantity,
                                 std::optional<int> subtotal) const {
    const Point corner = box.border_position();
    const Size size = box.border_size();
    map.frame({corner.x, corner.y, size.width, size.height});
    map.set({corner.x + 1, corner.y + 1}, TIMES_CODE);
    write(map, {corner.x + 2, corner.y + 1}, padded_number(quantity, 2, '0'));
    if (subtotal) {
        write(map, {corner.x + 5, corner.y + 1}, money_string(*subtotal));
    }
}

void Gen2PackPage::draw_money(CellMap& map, Rect frame, int money) const {
    map.frame(frame);
    write(map, {frame.x + 1, frame.y + 1}, money_string(money));
}

PixelBuffer Gen2PackPage::compose(const CellMap& map, int pocket, bool female) const {
    const TileStrip& pockets = female && pockets_female_.tiles > 0 ? pockets_female_ : pockets_;
    CodeTiles tiles;
    // The map holds the same codes for every pocket; which picture they show is decided here, by
    // where in the pockets' sheet the tiles are taken from.
    tiles
        .add(MENU_TILES, pockets, Gen2Layout::pack_pocket_picture(pocket) * POCKET_TILES,
             POCKET_TILES)
        .add(0, menu_, 0, MENU_TILES);
    PixelBuffer page(160, 144);
    map.draw([&](int code, Point at) {
        if (CellMap::is_frame(code)) {
            // Frame codes go first, as they depend on the frame style. The font gets only those
            // codes that the pack's sheets do not draw.
            font_->draw_frame_code(frame_style_, code, page, at);
        } else if (code != CellMap::BLANK && !tiles.draw(code, page, at)) {
            font_->draw_code(code, page, at);
        }
    });
    return page;
}

SharedPicture Gen2PackPage::picture(const CellMap& map, int pocket, bool female) const {
    // Whatever else the result comes to depend on must join this key, or an outdated picture would
    // be returned.
    return picture_.of({map, pocket, female},
                       [&] { return coloured(compose(map, pocket, female), female); });
}

Picture Gen2PackPage::coloured(const PixelBuffer& page, bool female) const {
    std::array<Palette, Gen2Layout::PACK_PALETTES> palettes;
    for (int slot = 0; slot < Gen2Layout::PACK_PALETTES; ++slot) {
        Palette& palette = palettes[slot];
        palette = data_.palettes().pack_palette(slot, female);
        // Each slot falls back by itself, from the female palette to the common one and then to
        // plain ink.
        if (palette.empty()) {
            palette = data_.palettes().pack_palette(slot);
        }
        if (palette.empty()) {
            palette = Gen2MenuPage::ink();
        }
    }
    static const PixelBuffer SLOTS =
        Gen2PicImage::attribute_boxes(COLOURS, {CellMap::COLUMNS, CellMap::ROWS});
    return Gen2PicImage::from_attributes(page, SLOTS, palettes);
}

} // namespace tavrel
