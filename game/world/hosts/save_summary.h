#pragma once

#include <vector>

#include "game/save/save_data.h"
#include "game/world/script/runtime_request.h"
#include "game/world/state/party_summary.h"

namespace tavrel {

/// What the overworld and its scripts learn of a save, whenever the party may have changed.
PartySummary summary_of(const GameData& data, const Gen2SaveData& save);

/// A member of the party as scripts read the player's choice; an index without one is none.
PartyChoice choice_of(const GameData& data, const Gen2SaveData& save, int party_index);

/// The boxes in which the lucky number is looked for: the current one comes first.
std::vector<int> lucky_number_boxes(const Gen2SaveData& save, bool quenloe);

} // namespace tavrel
