#pragma once

#include <memory>
#include <string>

#include "game/world/menus/menu_screen.h"

namespace tavrel {

/// A page that a mod has written: a title, and rows with an icon and a line about each. Null if no
/// mod has such a page.
std::unique_ptr<MenuScreen> open_mod_page(const MenuWorld& game, const std::string& id);

} // namespace tavrel
