#pragma once

#include "game/world/menus/start/start_menu.h"

namespace tavrel {

/// What the rows of the START menu open.

template <MenuExit::Kind exit>
void leave_for(StartMenu& start) {
    start.menu().leave({exit});
}

void open_party(StartMenu& start);
void open_pack(StartMenu& start);
void open_saving(StartMenu& start);
void open_options(StartMenu& start);
void open_field_moves(StartMenu& start); ///< that items in the pack lend
void open_mods(StartMenu& start);        ///< their settings

void ask_about_contest(StartMenu& start);
void ask_to_quit(StartMenu& start); ///< the game

/// Whether the player leaves although something is lost by it. `stay`: he does not.
void ask_about_loss(MenuScreen& screen, std::function<void()> stay);

} // namespace tavrel
