#pragma once

#include <memory>
#include <optional>

#include "game/world/menus/menu_screen.h"
#include "game/world/script/requests.h"

namespace tavrel {

/// A shop: buying, selling, and the clerk's words about it. Null if the cartridge has no such shop,
/// or it is closed. The script goes on with 1 if anything was bought.
std::unique_ptr<MenuScreen> open_mart(const MenuWorld& game, const requests::Mart& request);

} // namespace tavrel
