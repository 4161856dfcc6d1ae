#pragma once

#include "game/gen2/script/script_commands.h"

namespace tavrel {

struct ScriptRun;

/// The command as mods have changed it: what it gives, sells, asks for or fights with. The bytes of
/// the cartridge stay as they are. What a command has no operand for stands in `run.mod_change`.
ScriptCommand with_changes_of_mods(ScriptRun& run, ScriptCommand command);

} // namespace tavrel
