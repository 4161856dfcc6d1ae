#pragma once

#include <string>

#include "game/data/records/stat_values.h"
#include "game/input/button.h"
#include "game/render/menu/menu_page.h"

namespace tavrel {

class GameData;

/// Where each window of a battle stands. Other screens show some of them too: whoever learns or
/// forgets a move, or gains a level.
namespace Gen2BattleBoxes {

/// FIGHT, party, pack and RUN in two rows. The contest's and the safari's are wider.
enum class MainMenu { BATTLE, CONTEST, SAFARI };
Gen2MenuBox main_menu(MainMenu kind = MainMenu::BATTLE);

/// The next place of its cursor, from 0 in reading order. It stops at the edges.
int main_menu_moved(int cursor, Button direction);

Gen2MenuBox moves();
Gen2MenuBox raised_moves(); ///< five rows higher, so that the text stays in sight
Gen2MenuBox move_info();
Gen2MenuBox forget(const GameData& data); ///< one of four moves
Gen2MenuBox yes_no();                     ///< at the left

/// The first row that a list shows, so that the cursor stays in sight.
int list_scrolled(int scroll, int cursor, int items, int rows);

Gen2MenuBox level_up(const GameData& data);

/// What its window says.
std::vector<MenuContent::Extra> level_up_texts(const GameData& data, const StatValues& stats);

} // namespace Gen2BattleBoxes

} // namespace tavrel
