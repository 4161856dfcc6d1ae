#pragma once

#include <memory>

#include "game/world/menus/menu_screen.h"
#include "game/world/script/requests.h"

namespace tavrel {

/// People who do something for the player's creatures, over a screen from open_talk(). Each ends
/// the screen with the value for the script that waits.

void talk_with_name_rater(MenuScreen& menu);
void talk_with_move_deleter(MenuScreen& menu);
void talk_with_move_tutor(MenuScreen& menu, int move);
void talk_at_prize_counter(MenuScreen& menu); ///< for points of the radio show
void talk_at_day_care(MenuScreen& menu, requests::DayCare::Role role);

} // namespace tavrel
