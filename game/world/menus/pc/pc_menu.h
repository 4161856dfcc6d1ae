#pragma once

#include <memory>

#include "game/world/menus/menu_screen.h"
#include "game/world/script/requests.h"

namespace tavrel {

/// The PC of a centre, or that in the player's house. The script goes on with 0.
std::unique_ptr<MenuScreen> open_pc(const MenuWorld& game, requests::Pc::Mode mode);

} // namespace tavrel
