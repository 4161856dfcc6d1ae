/*
 * Builds the START menu with its side panels, the save dialogue and three styles of OPTION menu
 * from plain structs that the caller fills in. Each panel is painted in cells and then turned into
 * a layer with the page's current ink, while lists and the YES/NO question go through the shared
 * menu page. Layers are appended from the bottom up, so the order of the blocks in a method
 * decides what covers what. Nothing is remembered between calls except the palette, which the
 * caller sets before drawing.
 */
#include "game/render/page/services/start_menu_page.h"

#include <algorithm>

#include "game/data/text/number_text.h"
#include "game/render/menu/yes_no.h"
#include "game/render/page/cells/panel_painter.h"
#include "game/render/text/text_box.h"

namespace tavrel {

namespace {

constexpr Rect SCREEN{0, 0, CellMap::COLUMNS, CellMap::ROWS};
constexpr int LIST_LEFT = 10, LIST_RIGHT = 19, CONTEST_TOP = 2, ROW_STEP = 2;
constexpr int CURSOR = Gen2MenuPage::CURSOR_CODE, HOLLOW = Gen2MenuPage::HOLLOW_CURSOR_CODE;

// Hours are padded to three places and minutes with a zero, so 5 hours and 7 minutes read "
// 5:07".
std::string play_time(int hours, int minutes) {
    return padded_number(hours, 3) + ":" + padded_number(minutes, 2, '0');
}

} // namespace

// A painter that takes font, frame style and colours from the page. Its cells count from the
// corner of the screen, not of the panel: the summary of save starts in column 4 and writes its
// first word in column 5.
class Gen2StartMenuPage::Panel : public PanelPainter {
public:
    Panel(const Gen2StartMenuPage& page, Rect cells, bool framed = true)
        : PanelPainter(page.menu_->font(), page.menu_->frame_style(), cells, framed),
          ink_(page.ink()) {}
    Layer layer() const { return done().layer(ink_); }

private:
    // A reference to the page's colours, so a panel must not outlive the page. Each one here is a
    // local of the method that fills it.
    const Palette& ink_;
};

std::unique_ptr<Gen2StartMenuPage> Gen2StartMenuPage::from_data(const GameData& data,
                                                                int frame_style) {
    auto menu = Gen2MenuPage::from_data(data, frame_style);
    return menu ? std::unique_ptr<Gen2StartMenuPage>(new Gen2StartMenuPage(std::move(menu)))
                : nullptr;
}

int Gen2StartMenuPage::visible_rows(bool contest) {
    // One row goes to the lower frame and each entry takes two: (18 - 1) / 2 gives 8 entries, and
    // (18 - 2 - 1) / 2 gives 7 during the contest.
    return (CellMap::ROWS - (contest ? CONTEST_TOP : 0) - 1) / ROW_STEP;
}

Gen2MenuBox Gen2StartMenuPage::list_box(int rows, bool contest) {
    constexpr int FLAGS = Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_WRAP |
                          Gen2MenuBox::STATICMENU_ENABLE_START;
    const int top = contest ? CONTEST_TOP : 0;
    // Keeps the frame on the screen. Eight rows from the top end in row 17, the last one, and so
    // do seven rows from row 2.
    rows = std::clamp(rows, 0, visible_rows(contest));
    return Gen2MenuBox::from_coords(LIST_LEFT, top, LIST_RIGHT, top + ROW_STEP * rows + 1, FLAGS);
}

std::vector<Layer> Gen2StartMenuPage::list(const List& list) const {
    std::vector<Layer> layers;
    if (list.contest) {
        const Contest& contest = *list.contest;
        Panel panel(*this, {0, 0, 19, 7});
        panel.text({1, 1}, "CAUGHT");
        panel.text({8, 1}, contest.name.empty() ? "None" : contest.name);
        // An empty name means that nothing is caught yet, so there is no level to show either.
        if (!contest.name.empty()) {
            panel.text({1, 3}, "LEVEL");
            panel.text({7, 3}, padded_number(contest.level, 0));
        }
        panel.text({1, 5}, "BALLS:");
        panel.text({8, 5}, padded_number(contest.balls, 0));
        layers.push_back(panel.layer());
    }
    if (list.safari) {
        const Safari& safari = *list.safari;
        Panel panel(*this, {0, 0, 9, 5});
        panel.text({1, 1}, padded_number(safari.steps, 3));
        panel.text({4, 1}, safari.steps_label);
        panel.text({1, 3}, safari.balls_label);
        // The label may run into the cells of the number. They are cleared after the label and
        // before the digits, and cell 5 is cleared only when the number has a single digit.
        if (safari.balls < 10) {
            panel.clear({5, 3});
        }
        panel.clear({6, 3});
        panel.text({6, 3}, padded_number(safari.balls, 2));
        layers.push_back(panel.layer());
    }
    const int rows = static_cast<int>(list.labels.size());
    Gen2MenuBox box = list.box.value_or(list_box(rows, list.contest.has_value()));
    // The labels are just the part of the list in view. Arrows are needed only if the whole list
    // is longer than that, and the last index is count - 1.
    if (list.count > rows) {
        box.show_scroll(list.first, list.count - 1, rows);
    }
    layers.push_back(menu_->layer(
        box, {.items = list.labels, .cursor = list.cursor, .hollow = list.hollow}, palette));
    if (!list.description.empty()) {
        Panel panel(*this, {0, 13, 10, 5}, false);
        for (int y = 14; const std::string& line : menu_->font().lines(list.description, 10)) {
            panel.text({0, y++}, line);
        }
        layers.push_back(panel.layer());
    }
    return layers;
}

std::vector<Layer> Gen2StartMenuPage::save(const Save& save) const {
    std::vector<Layer> layers;
    if (save.info) {
        // The name ends in column 18. Seven letters start in column 12, but nine start in column
        // 10 and would run into PLAYER, which then moves up a row.
        Panel panel(*this, {4, 0, 16, 10});
        // A long name has a line of its own.
        const int letters = menu_->font().cells_of(save.player);
        panel.text({5, letters > 7 ? 1 : 2}, "PLAYER");
        panel.text({std::min(12, 19 - letters), 2}, save.player);
        panel.text({5, 4}, "BADGES");
        panel.text({17, 4}, padded_number(save.badges, 2));
        if (save.caught) {
            panel.text({5, 6}, "#DEX");
            panel.text({16, 6}, padded_number(*save.caught, 3));
        }
        panel.text({5, 8}, "TIME");
        panel.text({13, 8}, play_time(save.hours, save.minutes));
        layers.push_back(panel.layer());
    }
    if (save.box) {
        // The panel is already placed at the top row of the text box, so the box is composed from
        // the panel's own corner.
        PagePanel panel{{0, Gen2TextBox::STANDARD_TOP}, PixelBuffer(160, 48)};
        save.box->compose(panel.shades, {0, 0});
        layers.push_back(panel.layer(ink()));
    }
    // Comes last so that the question lies over the summary.
    if (save.cursor >= 0) {
        layers.push_back(menu_->layer(
            Gen2MenuBox::from_coords(
                0, 7, 5, 11,
                Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_NO_TOP_SPACING),
            {.items = YesNo::options(), .cursor = save.cursor}, palette));
    }
    return layers;
}

Layer Gen2StartMenuPage::options(std::span<const Option> rows, int cursor) const {
    Panel panel(*this, SCREEN);
    for (int y = 2; const Option& row : rows) {
        // Both limits end the text in column 18, before the right frame: 2 + 17 and 11 + 8 are
        // each 19.
        panel.text({2, y}, row.label, LABEL_CELLS);
        if (!row.value.empty()) {
            panel.text({10, y + 1}, ":");
            panel.text({11, y + 1}, row.value, VALUE_CELLS);
        }
        y += ROW_STEP;
    }
    // A cursor outside the rows draws no arrow. The row is worked out as in the loop above, so
    // start and step must agree in both places.
    if (cursor >= 0 && cursor < std::ssize(rows)) {
        panel.code({1, 2 + ROW_STEP * cursor}, CURSOR);
    }
    return panel.layer();
}

Layer Gen2StartMenuPage::gen1_options(std::span<const Gen1Option> rows, int cursor) const {
    constexpr int HEIGHT = 5, CANCEL_ROW = 16;
    Panel panel(*this, SCREEN, false);
    for (int i = 0; i < std::ssize(rows); ++i) {
        const Gen1Option& row = rows[static_cast<std::size_t>(i)];
        // Boxes of five rows are stacked without a gap. The third begins in row 10 and has its
        // arrow in row 13, while the cancel row stands at 16 whatever its index.
        const int top = HEIGHT * i, arrow_row = row.cancel ? CANCEL_ROW : top + 3;
        if (row.cancel) {
            panel.text({2, CANCEL_ROW}, row.label);
        } else {
            panel.frame({0, top, SCREEN.width, HEIGHT});
            panel.text({1, top + 1}, row.label);
            panel.text({1, arrow_row}, row.values);
        }
        // Must be tested before the clamp, whose upper bound would be -1 for a row without
        // columns.
        if (!row.columns.empty()) {
            const int choice = std::clamp(row.choice, 0, static_cast<int>(row.columns.size()) - 1);
            // Each row marks its choice all the time; the filled arrow tells which row the player
            // is on.
            panel.code({row.columns[static_cast<std::size_t>(choice)], arrow_row},
                       i == cursor ? CURSOR : HOLLOW);
        }
    }
    return panel.layer();
}

Layer Gen2StartMenuPage::ostrin_options(std::span<const OstrinOption> rows, int cursor) const {
    Panel panel(*this, SCREEN);
    for (const OstrinOption& row : rows) {
        panel.text({2, row.row}, row.label);
        panel.text({row.column, row.row}, row.value);
    }
    if (cursor >= 0 && cursor < std::ssize(rows)) {
        // Rows needn't be evenly spaced here, so the arrow takes its row from the entry itself.
        panel.code({1, rows[static_cast<std::size_t>(cursor)].row}, CURSOR);
    }
    return panel.layer();
}

} // namespace tavrel
