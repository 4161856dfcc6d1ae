#pragma once

#include "game/world/script/script_run.h"

/// Things that are found, shaken from trees or handed over without a script of the cartridge.
namespace tavrel {

/// The ball on the ground and the thing that nobody sees; the request says what it is.
void find_item_ball(ScriptRun& run);
void find_hidden_item(ScriptRun& run);

/// A mod's gift.
void receive_item_gift(ScriptRun& run);

/// A tree that bears fruit, one a day.
void find_fruit_tree(ScriptRun& run, int tree);

/// The errand of the special ball, in the first two editions.
void carry_bc_ball(ScriptRun& run);

} // namespace tavrel
