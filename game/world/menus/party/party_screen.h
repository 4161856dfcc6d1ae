#pragma once

#include <memory>
#include <string>

#include "game/world/menus/menu_screen.h"

namespace tavrel {

/// The party from the START menu: stats, order, what its members hold, and their field moves, which
/// the world then carries out. It may open again on the member whose move was chosen, with the
/// reason why it cannot be used.
std::unique_ptr<MenuScreen> open_party(const MenuWorld& game, int member = -1,
                                       const std::string& text = {});

/// The player chooses a member for a script. `chosen` hears of it before the screen closes, and of
/// nobody if he chooses none. Who is given away shows whether it is male or female.
std::unique_ptr<MenuScreen> open_party_selection(const MenuWorld& game, bool given_away,
                                                 std::function<void(int)> chosen);

} // namespace tavrel
