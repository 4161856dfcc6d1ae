#pragma once

#include "game/world/script/script_run.h"

/// Letters that scripts give with a creature and ask for later.
namespace tavrel {

/// Writes the letter at an address for the creature that was given last, or else for the last of
/// the party. One that went to a box gets none.
void give_mail(ScriptRun& run, int address);

/// Lets the player choose whose letter to hand over; it must be the one at the address.
void ask_for_mail(ScriptRun& run, int address);

} // namespace tavrel
