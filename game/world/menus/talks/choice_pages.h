#pragma once

#include <memory>

#include "game/world/menus/menu_screen.h"
#include "game/world/script/runtime_request.h"

namespace tavrel {

/// Pages on which the player chooses something for a script. `answer` holds the choice once the
/// screen has closed; at first it is that of a player who wants nothing.

using SharedAnswer = std::shared_ptr<RuntimeAnswer>;

/// The floors of a lift. Null if it leads nowhere from here.
std::unique_ptr<MenuScreen> open_elevator(const MenuWorld& game, const requests::Elevator& request,
                                          SharedAnswer answer);

/// How much money mom keeps, or gives back.
std::unique_ptr<MenuScreen> open_bank_dial(const MenuWorld& game,
                                           const requests::MomBankDial& request,
                                           SharedAnswer answer);

/// Nuts for the ball maker. Null if the player has none.
std::unique_ptr<MenuScreen> open_nutrelles(const MenuWorld& game,
                                           const requests::NutrelleSelection& request,
                                           SharedAnswer answer);

} // namespace tavrel
