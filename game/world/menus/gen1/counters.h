#pragma once

#include <memory>

#include "game/world/menus/talks/choice_pages.h"

namespace tavrel {

namespace requests {
struct Prize;
struct ScriptList;
struct ScriptMenu;
struct Vending;
} // namespace requests

/// Where the first generation sells for money and for coins: one thing a visit. The script goes on
/// with 0.
std::unique_ptr<MenuScreen> open_vending(const MenuWorld& game, const requests::Vending& request);
std::unique_ptr<MenuScreen> open_prizes(const MenuWorld& game, const requests::Prize& request);

/// Menus that its scripts place on the screen. `answer` then holds the row, or -1.
std::unique_ptr<MenuScreen> open_script_menu(const MenuWorld& game,
                                             const requests::ScriptMenu& request,
                                             SharedAnswer answer);
std::unique_ptr<MenuScreen> open_script_list(const MenuWorld& game,
                                             const requests::ScriptList& request,
                                             SharedAnswer answer);

} // namespace tavrel
