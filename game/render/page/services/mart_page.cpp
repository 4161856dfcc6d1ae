/*
 * Draws shop screens and the menus and money windows that go with them. mart() paints a whole page
 * directly with the font, while the other drawing methods build framed panels and return them to
 * the caller. Positions are cells of the whole page, also inside a panel. An entry of a list takes
 * two rows, and cursors count from the first row shown, not from the start of a longer list.
 */
#include "game/render/page/services/mart_page.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/reading.h"
#include "game/data/text/number_text.h"
#include "game/render/menu/menu_page.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/page/cells/panel_painter.h"
#include "game/render/text/text_box.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// Both end a name at column 18: 17 cells from column 2 stop short of the arrows in column 19, and
// 13 cells from column 6 stop short of the list's frame.
constexpr int NAME_CELLS = 17, GEN1_NAME_CELLS = 13;
constexpr int ROW_STEP = 2;
constexpr int CURSOR = Gen2MenuPage::CURSOR_CODE, HOLLOW = Gen2MenuPage::HOLLOW_CURSOR_CODE,
              MORE_BELOW = Gen2MenuPage::DOWN_ARROW_CODE;

// A count of 5 gives "×05" with '0' and "× 5" with a space, so counts up to 99 take three cells
// either way.
std::string count_string(int count, char fill) {
    return "×" + padded_number(count, 2, fill);
}

template <typename Row>
int shown(const std::vector<Row>& rows, int most) {
    return static_cast<int>(std::min(rows.size(), static_cast<std::size_t>(most)));
}

Point cell_of(const Record& row) {
    return {small_int_of(row, "x"), small_int_of(row, "y")};
}

/// [x, y], or the fallback.
Point cell_of(const Record& row, std::string_view key, Point fallback) {
    const List& pair = list_of(row, key);
    return pair.size() < 2 ? fallback : Point{as_small_int(pair[0]), as_small_int(pair[1])};
}

} // namespace

class Gen2MartPage::Panel : public PanelPainter {
public:
    Panel(const Gen2MartPage& page, Rect cells)
        : PanelPainter(*page.font_, page.frame_style_, cells) {}
};

std::unique_ptr<Gen2MartPage> Gen2MartPage::from_data(const GameData& data, int frame_style) {
    auto font = Gen2Font::from_data(&data);
    return font
               ? std::unique_ptr<Gen2MartPage>(new Gen2MartPage(std::move(font), frame_style, data))
               : nullptr;
}

// The generation is looked up once; later the flag alone decides how balance_window() shows plain
// money.
Gen2MartPage::Gen2MartPage(std::shared_ptr<const Gen2Font> font, int frame_style,
                           const GameData& data)
    : font_(std::move(font)),
      frame_style_(frame_style),
      up_arrow_(data.pictures().tile_indices("up_arrow")),
      money_has_title_(data.generation() == RomRegistry::GEN1) {}

// Later parts cover earlier ones. The quantity box takes columns 7 to 19 of rows 15 to 17, the
// lower right of the message box, so it has to come last.
PixelBuffer Gen2MartPage::mart(const Mart& mart) const {
    PixelBuffer page(160, 144);
    const auto text = [&](Point cell, std::string_view text, int max_cells = -1) {
        font_->draw_text(text, page, pixels_of_cell(cell), Gen2Text::FONT_MAIN, max_cells);
    };
    const auto frame = [&](Rect cells) {
        font_->draw_box(frame_style_, page, pixels_of_cell({cells.x, cells.y}),
                        {cells.width, cells.height});
    };
    frame({11, 0, 9, 3});
    text({12, 1}, money_string(mart.money));

    const int rows = shown(mart.rows, LIST_HEIGHT);
    for (int i = 0; i < rows; ++i) {
        const ListRow& row = mart.rows[i];
        const int y = 4 + ROW_STEP * i;
        text({2, y}, row.cancel ? "CANCEL" : row.name, NAME_CELLS);
        if (!row.cancel) {
            // A missing price prints as zero here, while gen1_list() then looks for a count or a
            // level.
            text({10, y + 1}, money_string(row.price.value_or(0)));
        }
    }
    if (mart.cursor >= 0 && mart.cursor < rows) {
        font_->draw_code(CURSOR, page, pixels_of_cell({1, 4 + ROW_STEP * mart.cursor}));
    }
    if (mart.scrolled) {
        up_arrow_.draw(0, page, pixels_of_cell({19, 3}));
    }
    if (mart.more_below) {
        font_->draw_code(MORE_BELOW, page, pixels_of_cell({19, 11}));
    }

    if (mart.box) {
        mart.box->compose(page, pixels_of_cell({0, 12}));
    } else {
        frame({0, 12, 20, 6});
        // Empty lines take no room: the first two lines with text land on rows 14 and 16, and 16
        // is the last row inside the frame.
        for (int y = 14; const std::string& line : font_->lines(mart.text)) {
            if (!line.empty()) {
                text({1, y}, line);
                y += ROW_STEP;
            }
        }
    }
    if (mart.quantity) {
        frame({7, 15, 13, 3});
        text({8, 16}, count_string(mart.quantity->count, '0'));
        text({12, 16}, money_string(mart.quantity->subtotal));
    }
    return page;
}

PagePanel Gen2MartPage::titled_money(int money) const {
    Panel panel(*this, {11, 0, 9, 3});
    // The title shares row 0 with the frame's upper edge.
    panel.text({13, 0}, "MONEY");
    panel.text({12, 1}, money_string(money));
    return panel.done();
}

// A row shows a single figure: its price if it has one, else its count, else its level.
PagePanel Gen2MartPage::gen1_list(const Gen1List& list) const {
    Panel panel(*this, {4, 2, 16, 11});
    const int rows = shown(list.rows, GEN1_LIST_HEIGHT);
    for (int i = 0; i < rows; ++i) {
        const ListRow& row = list.rows[i];
        const int y = 4 + ROW_STEP * i;
        if (row.cancel) {
            panel.text({6, y}, "CANCEL");
            continue;
        }
        panel.text({6, y}, row.name, GEN1_NAME_CELLS);
        if (row.price) {
            panel.text({11, y + 1}, money_string(*row.price));
        } else if (row.quantity) {
            panel.text({14, y + 1}, count_string(*row.quantity, ' '));
        } else if (row.level) {
            panel.level({14, y + 1}, *row.level);
        }
    }
    // Comes before the solid cursor, so that the solid one wins when both are on the same row.
    if (list.held >= 0 && list.held < rows) {
        panel.code({5, 4 + ROW_STEP * list.held}, HOLLOW);
    }
    if (list.cursor >= 0 && list.cursor < std::min(rows, GEN1_CURSOR_ROWS)) {
        panel.code({5, 4 + ROW_STEP * list.cursor}, CURSOR);
    }
    // CANCEL closes a list, so a full window that ends in another row has more below.
    if (rows == GEN1_LIST_HEIGHT && !list.rows[GEN1_LIST_HEIGHT - 1].cancel) {
        panel.code({18, 11}, MORE_BELOW);
    }
    return panel.done();
}

// The quantity panel covers rows 9 to 11, within the list's rows 2 to 12, and so follows the list
// in the result. List and quantity appear independently of each other.
std::vector<PagePanel> Gen2MartPage::gen1_mart(int money, const Gen1List& list) const {
    std::vector<PagePanel> panels{titled_money(money)};
    if (list.listing) {
        panels.push_back(gen1_list(list));
    }
    if (list.quantity) {
        Panel panel(*this, {7, 9, 13, 3});
        panel.text({8, 10}, count_string(list.quantity->count, '0'));
        panel.text({12, 10}, money_string(list.quantity->subtotal));
        panels.push_back(panel.done());
    }
    return panels;
}

std::vector<PagePanel> Gen2MartPage::gen1_pack(const Gen1List& list) const {
    std::vector<PagePanel> panels;
    if (list.listing) {
        panels.push_back(gen1_list(list));
    }
    if (list.quantity) {
        // Three cells wide inside, just enough for the cross and two digits.
        Panel panel(*this, {15, 9, 5, 3});
        panel.text({16, 10}, count_string(list.quantity->count, '0'));
        panels.push_back(panel.done());
    }
    return panels;
}

// The frame's height is fixed, and three offers fill it: names on rows 5, 7 and 9, a price below
// each, and CANCEL on 11, the last row inside. A cursor equal to the number of offers stands on
// CANCEL.
std::vector<PagePanel> Gen2MartPage::gen1_vending(int money, std::span<const Offer> offers,
                                                  int cursor) const {
    Panel panel(*this, {0, 3, 14, 10});
    const int last = static_cast<int>(offers.size());
    for (int y = 5; const Offer& offer : offers) {
        panel.text({2, y}, offer.name);
        panel.text({9, y + 1}, money_string(offer.price, true));
        y += ROW_STEP;
    }
    panel.text({2, 5 + ROW_STEP * last}, "CANCEL");
    if (cursor >= 0 && cursor <= last) {
        panel.code({1, 5 + ROW_STEP * cursor}, CURSOR);
    }
    return {titled_money(money), panel.done()};
}

// Laid out as in gen1_vending(), one row higher: three offers put NO THANKS on row 10. Prices are
// in coins, padded to four digits like the purse.
std::vector<PagePanel> Gen2MartPage::gen1_prizes(int coins, std::span<const Offer> offers,
                                                 int cursor) const {
    Panel purse(*this, {11, 0, 9, 3});
    purse.text({12, 0}, "COIN");
    purse.text({13, 1}, padded_number(coins, 4, '0'));

    Panel panel(*this, {0, 2, 18, 10});
    const int last = static_cast<int>(offers.size());
    for (int y = 4; const Offer& offer : offers) {
        panel.text({2, y}, offer.name);
        panel.text({13, y + 1}, padded_number(offer.price, 4, '0'));
        y += ROW_STEP;
    }
    panel.text({2, 4 + ROW_STEP * last}, "NO THANKS");
    if (cursor >= 0 && cursor <= last) {
        panel.code({1, 4 + ROW_STEP * cursor}, CURSOR);
    }
    return {purse.done(), panel.done()};
}

// Builds a menu from a script's record: first the panels, then the texts, each of which finds its
// panel by its cell on the page, and the cursor at the end. The panels are returned in the order
// they were made.
std::vector<PagePanel> Gen2MartPage::gen1_script_menu(const Record& menu, int cursor,
                                                      bool held) const {
    const List& rows = list_of(menu, "rows");
    const int count = static_cast<int>(rows.size());
    const Record& box = record_of(menu, "box");

    std::vector<Panel> panels;
    const auto add_panel = [&](const Record& row) {
        // A negative height asks for room for the entries: three of them give 6 rows, or 8 with
        // the frame.
        const int height = small_int_of(row, "height");
        // Held small: scripts come from outside.
        const Size inside{std::clamp(small_int_of(row, "width"), 0, CellMap::COLUMNS),
                          std::clamp(height < 0 ? count * ROW_STEP : height, 0, CellMap::ROWS)};
        const Point at = cell_of(row);
        panels.emplace_back(*this, Rect{at.x, at.y, inside.width + 2, inside.height + 2});
    };
    // Must stay the first panel: the cursor is drawn on panels.front(), and where boxes overlap,
    // place() takes the earliest one.
    add_panel(box);
    for (const Value& other : list_of(menu, "boxes")) {
        add_panel(as_record(other));
    }
    /// A text belongs to the panel that holds its cell; outside of all it is not seen.
    const auto place = [&](Point cell, std::string_view text) {
        const auto panel = std::ranges::find_if(
            panels, [cell](const Panel& panel) { return panel.contains(cell); });
        if (panel != panels.end()) {
            panel->text(cell, text);
        }
    };

    const Point corner = cell_of(box);
    // By default entries start two cells in from the corner: a box at (0, 0) has them at (2, 2),
    // (2, 4) and so on.
    const Point first = has(menu, "entries_at") ? cell_of(record_of(menu, "entries_at"))
                                                : Point{corner.x + 2, corner.y + 2};
    for (int i = 0; i < count; ++i) {
        const Record& row = as_record(rows[i]);
        // An entry's own "at" moves that entry alone; those after it still count from `first`.
        place(cell_of(row, "at", {first.x, first.y + ROW_STEP * i}), text_of(row, "text"));
    }
    const auto place_lines = [&](const Record& label, const List& lines) {
        Point cell = cell_of(label);
        // The panel is looked up for each line, so a label can run from one box into another.
        for (const Value& line : lines) {
            place(cell, as_text(line));
            cell.y += small_int_of(label, "step", ROW_STEP);
        }
    };
    for (const Value& label : list_of(menu, "labels")) {
        place_lines(as_record(label), list_of(as_record(label), "rows"));
    }
    const Record& for_cursor = record_of(menu, "cursor_labels");
    // Takes the lines stored under the cursor's index as text, such as "2", so this label changes
    // as the cursor moves.
    place_lines(for_cursor, list_of(record_of(for_cursor, "rows"), std::to_string(cursor)));

    if (cursor >= 0 && cursor < count) {
        // Goes straight to the main box without the search in place(), by default one column left
        // of the entry.
        panels.front().code(
            cell_of(as_record(rows[cursor]), "cursor", {first.x - 1, first.y + ROW_STEP * cursor}),
            held ? HOLLOW : CURSOR);
    }
    std::vector<PagePanel> done;
    for (const Panel& panel : panels) {
        done.push_back(panel.done());
    }
    return done;
}

PagePanel Gen2MartPage::balance_window(Balance kind, int money, int coins) const {
    switch (kind) {
        case Balance::COINS: {
            Panel panel(*this, {11, 0, 9, 3});
            panel.text({12, 0}, "COIN");
            panel.text({13, 1}, coin_string(coins));
            return panel.done();
        }
        case Balance::MONEY_AND_COINS: {
            Panel panel(*this, {5, 0, 15, 5});
            panel.text({6, 1}, "MONEY");
            panel.text({12, 1}, money_string(money));
            panel.text({6, 3}, "COIN");
            panel.text({15, 3}, coin_string(coins));
            return panel.done();
        }
        case Balance::GAME_CORNER: {
            Panel panel(*this, {11, 0, 9, 7});
            panel.text({12, 2}, "MONEY");
            panel.text({12, 3}, money_string(money));
            panel.text({12, 4}, "COIN");
            panel.text({15, 5}, coin_string(coins));
            return panel.done();
        }
        // Plain money leaves the switch because its window depends on the generation: with a title
        // in the first, without one otherwise.
        case Balance::MONEY:
            break;
    }
    if (money_has_title_) {
        return titled_money(money);
    }
    Panel panel(*this, {11, 0, 9, 3});
    panel.text({12, 1}, money_string(money));
    return panel.done();
}

PagePanel Gen2MartPage::bank_window(const Bank& bank) const {
    Panel panel(*this, {0, 0, 20, 8});
    panel.text({1, 2}, "SAVED");
    panel.text({12, 2}, money_string(bank.saved));
    panel.text({1, 4}, "HELD");
    panel.text({12, 4}, money_string(bank.held));
    panel.text({1, 6}, bank.word);
    // Zeros fill the amount so that each digit keeps its column: the sign at 12, the digits at 13
    // to 18.
    panel.text({12, 6}, "¥" + padded_number(bank.amount, 6, '0'));
    if (bank.blink) {
        // Has to follow the amount, which would otherwise fill the gap again. Digit 0 is the
        // leftmost, so 2 blanks column 15; the clamp keeps the gap among the six digits.
        panel.clear({13 + std::clamp(bank.digit, 0, 5), 6});
    }
    return panel.done();
}

} // namespace tavrel
