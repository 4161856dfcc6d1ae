#pragma once

#include "game/world/script/script_run.h"

namespace tavrel {

/// Somebody wants to trade a creature: the question, the choice from the party, the exchange and
/// all that is said about it. Who has traded already only talks of it.
void offer_trade(ScriptRun& run, const ScriptCommand& command);

/// What a person offers. A mod may have changed the species.
std::optional<NpcTrade> offer_of(const GameData& data, const requests::Trade& trade);

/// Whether a creature has the gender that is asked for.
bool has_wanted_gender(const GameData& data, const NpcTrade& offer, int species, int dvs);

} // namespace tavrel
