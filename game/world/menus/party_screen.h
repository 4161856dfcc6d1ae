#pragma once

#include <memory>

#include "game/world/menus/menu_screen.h"

namespace tavrel {

/// The party from the START menu: stats, order, what its members hold, and their field moves, which
/// the world then carries out.
std::unique_ptr<MenuScreen> open_party(const MenuWorld& game);

/// The player chooses a member for a script; `chosen` hears -1 for none.
std::unique_ptr<MenuScreen> open_party_selection(const MenuWorld& game,
                                                 std::function<void(int)> chosen);

} // namespace tavrel
