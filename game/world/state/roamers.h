#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "game/data/world/encounter_data.h"
#include "game/world/state/world_values.h"

namespace tavrel {

class Gen2WorldState;
class Random;

/// Legendary creatures that wander between routes, and swarms that make one species plentiful for a
/// day. Second generation only.

inline constexpr int ROAM_SLOTS = 3;
inline constexpr int EVENT_RELEASED_THE_BEASTS = 123;

struct RoamMove {
    int index, species;
    MapId from, to;
    bool jumped; ///< anywhere, rather than to a neighbour
    bool operator==(const RoamMove&) const = default;
};

struct RoamerOnMap {
    int index; ///< its slot
    Roamer mon;
};

/// Releases the creatures that the cartridge names: full health, nothing drawn.
void init_roaming_mons(Gen2WorldState& state, std::span<const Roamer> definitions);

/// Brings the list to its full length, as when a world opens. Nobody is told.
void settle_roaming_mons(Gen2WorldState& state);

/// Lets another creature roam, on a map drawn at random. The reason of a refusal, or nothing:
/// "no_such_roam_slot", "beasts_not_released", "roam_slot_taken", "no_roam_map".
std::string_view place_roamer(Gen2WorldState& state, int slot, int species, int level,
                              std::span<const RoamingMap> maps, Random& random, MapId player_map);

std::vector<RoamerOnMap> roaming_mons_on(const Gen2WorldState& state, MapId map);

/// Moves every roamer to a neighbouring map, or makes it jump anywhere. Without maps or a source of
/// chance nothing happens.
std::vector<RoamMove> advance_roaming(Gen2WorldState& state, std::span<const RoamingMap> maps,
                                      Random* random, MapId player_map);
std::vector<RoamMove> jump_roaming(Gen2WorldState& state, std::span<const RoamingMap> maps,
                                   Random* random, MapId player_map);

/// After a battle: a beaten or caught one is gone, another keeps its wounds. False if none of this
/// species roams.
bool note_roam_battle_end(Gen2WorldState& state, int species, bool won, int hp, int dvs);

bool swarm_active_on(const Gen2WorldState& state, MapId map);

} // namespace tavrel
