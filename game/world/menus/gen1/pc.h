#pragma once

#include <memory>

#include "game/world/menus/menu_screen.h"
#include "game/world/script/requests.h"

namespace tavrel {

/// A PC of the first generation, which the script has switched on already. It goes on with 0.
std::unique_ptr<MenuScreen> open_gen1_pc(const MenuWorld& game, requests::Pc::Mode mode);

} // namespace tavrel
