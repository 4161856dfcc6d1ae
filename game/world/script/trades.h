#pragma once

#include "game/world/script/script_run.h"

namespace tavrel {

/// Somebody wants to trade a creature: the question, the choice from the party, the exchange and
/// all that is said about it. Who has traded already only talks of it.
void offer_trade(ScriptRun& run, const ScriptCommand& command);

} // namespace tavrel
