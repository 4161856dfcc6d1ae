#pragma once

#include <memory>

namespace tavrel {

class MenuScreen;
class PackMenu;
struct MenuWorld;

/// USE: on a member of the party, on nobody in particular, or on the map once the menus have
/// closed. `registered`: by the SELECT button, and then the pack closes afterwards.
void use_item_from(MenuScreen& menu, PackMenu& pack, int item, bool registered = false);

/// The SELECT button on the map.
std::unique_ptr<MenuScreen> open_registered_item(const MenuWorld& game);

} // namespace tavrel
