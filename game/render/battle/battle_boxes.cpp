/*
 * Gives the cells and menu flags of a battle's windows, with the arithmetic that moves a cursor
 * and scrolls a list. The windows for forgetting a move and for a new level depend on the
 * cartridge's generation and go through windows_of; the others do not. Nothing is kept between
 * calls, so cursor and scroll belong to the caller.
 */
#include "game/render/battle/battle_boxes.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/render/battle/shown_stats.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen2BattleBoxes {

namespace {

constexpr int CURSOR = Gen2MenuBox::STATICMENU_CURSOR;
constexpr int DISABLE_B = Gen2MenuBox::STATICMENU_DISABLE_B;
constexpr int CLOSE = CURSOR | Gen2MenuBox::STATICMENU_NO_TOP_SPACING;
constexpr int WRAP = CURSOR | Gen2MenuBox::STATICMENU_WRAP;

Gen2MenuBox rows_of_one(int x1, int y1, int x2, int y2) {
    Gen2MenuBox box = Gen2MenuBox::from_coords(x1, y1, x2, y2, CLOSE);
    box.row_step = 1;
    return box;
}

/// In what the windows of the two generations differ.
struct Windows {
    // A function and not a box, so that the first generation can share raised_moves.
    Gen2MenuBox (*forget)();
    int level_top; ///< of the window for a new level, which ends above the text
};

constexpr Windows FIRST_GENERATION = {
    .forget = raised_moves,
    .level_top = 2,
};

constexpr Windows SECOND_GENERATION = {
    .forget = [] { return Gen2MenuBox::from_coords(5, 2, 19, 11, WRAP); },
    .level_top = 0,
};

const Windows& windows_of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace

Gen2MenuBox main_menu(MainMenu kind) {
    const int left = kind == MainMenu::BATTLE ? 8 : kind == MainMenu::CONTEST ? 2 : 0;
    Gen2MenuBox box = Gen2MenuBox::from_coords(left, 12, 19, 17, CURSOR | DISABLE_B);
    box.columns = 2;
    box.column_spacing = kind == MainMenu::BATTLE ? 6 : 12;
    return box;
}

// The cursor is row * 2 + column, and a direction sets the row or the column outright. From 1,
// DOWN gives 3, and DOWN again leaves it there. Other buttons change nothing.
int main_menu_moved(int cursor, Button direction) {
    int column = cursor % 2, row = cursor / 2;
    column = direction == Button::LEFT ? 0 : direction == Button::RIGHT ? 1 : column;
    row = direction == Button::UP ? 0 : direction == Button::DOWN ? 1 : row;
    return row * 2 + column;
}

Gen2MenuBox moves() {
    return rows_of_one(4, 12, 19, 17);
}

Gen2MenuBox raised_moves() {
    return rows_of_one(4, 7, 19, 12);
}

Gen2MenuBox move_info() {
    return Gen2MenuBox::from_coords(0, 8, 10, 12, 0);
}

Gen2MenuBox forget(const GameData& data) {
    return windows_of(data).forget();
}

Gen2MenuBox yes_no() {
    return Gen2MenuBox::from_coords(1, 7, 6, 11, CLOSE);
}

int list_scrolled(int scroll, int cursor, int items, int rows) {
    const int last = std::max(items - rows, 0);
    // The inner clamp scrolls just far enough to show the cursor: with 10 items in 4 rows, scroll
    // 0 and cursor 5 give 2. The outer one leaves no empty rows at the end, and gives 0 for a list
    // that fits. Needs at least one row, or the inner bounds would cross.
    return std::clamp(std::clamp(scroll, cursor - rows + 1, cursor), 0, last);
}

Gen2MenuBox level_up(const GameData& data) {
    return Gen2MenuBox::from_coords(9, windows_of(data).level_top, 19, 11, 0);
}

std::vector<MenuContent::Extra> level_up_texts(const GameData& data, const StatValues& stats) {
    std::vector<MenuContent::Extra> texts;
    // A stat takes two lines, its name and below it the number. Starting at 3 instead of 1 leaves
    // room for one stat less above the window's last row, 11.
    for (int y = windows_of(data).level_top + 1; const auto& [name, stat] : shown_stats(data)) {
        texts.push_back({std::string(name), {11, y}});
        texts.push_back({format_text("%3d", stats[stat]), {15, y + 1}});
        y += 2;
    }
    return texts;
}

} // namespace tavrel::Gen2BattleBoxes
