#pragma once

#include <string>

#include "game/input/button.h"
#include "game/render/menu/menu_page.h"

namespace tavrel {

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
Gen2MenuBox forget(bool gen1);
Gen2MenuBox yes_no(); ///< at the left

/// The first row that a list shows, so that the cursor stays in sight.
int list_scrolled(int scroll, int cursor, int items, int rows);

Gen2MenuBox level_up(bool gen1);

/// What its window says. `stats` are in the order of the game's stats.
struct LevelStats {
    int attack = 0, defense = 0, speed = 0, sp_attack = 0, sp_defense = 0;
};
std::vector<MenuContent::Extra> level_up_texts(const LevelStats& stats, bool gen1);

} // namespace Gen2BattleBoxes

} // namespace tavrel
