#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/world/hosts/host_world.h"

namespace tavrel {

/// What an evolution did to a creature of the save.
struct EvolutionDone {
    int old_species = 0, new_species = 0;
    std::string evolving_name;    ///< what it was called before
    std::vector<int> move_offers; ///< moves that it may learn now
};

/// Evolves it. It learns nothing by that: the player is asked, or told, about each new move.
/// Nothing for an egg, or a target that cannot be.
std::optional<EvolutionDone> apply_evolution(const GameData& data, const Gen2Rules& rules,
                                             Gen2SaveMon& mon, int target,
                                             bool uses_up_item = false);

/// The same for a member of the party, as a change that is kept. Its new species counts as caught.
struct MemberEvolution : Result {
    EvolutionDone done;
};
MemberEvolution evolve_member(const HostWorld& host, int party_index, int target);

/// What the creature index learns of a creature that the player has got.
void register_arrival(Gen2WorldState& state, int species, int dvs);

} // namespace tavrel
