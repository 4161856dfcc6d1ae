#pragma once

#include <memory>

#include "game/world/menus/menu_screen.h"

namespace tavrel {

/// The storage system behind the PC of a centre, in the second generation: takes creatures out and
/// in, changes the current box, and moves creatures between the boxes. Without a party there is
/// nobody to call for.
void open_storage(MenuScreen& menu);

/// The same by itself. Null without a party.
std::unique_ptr<MenuScreen> open_storage(const MenuWorld& game);

} // namespace tavrel
