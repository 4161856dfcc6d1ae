/*
 * Moves the roaming creatures when the player changes maps, and places new ones for mods. The
 * functions only gather the state, the roaming maps and the present map, and hand them to the
 * functions of the same name that take a state.
 */
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/encounter_data.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/overworld.h"
#include "game/world/state/roamers.h"
#include "game/world/state/world_state.h"

namespace tavrel {

std::vector<RoamMove> advance_roaming(Overworld& world, Random* random, MapEntry entry) {
    switch (entry) {
        case MAP_ENTRY_TELEPORT:
        case MAP_ENTRY_FLY:
            // After a teleport or a flight the roamers jump instead of moving on from where they
            // are.
            return jump_roaming(world, random);
        case MAP_ENTRY_DOOR:
        case MAP_ENTRY_FALL:
        case MAP_ENTRY_CONNECTION:
        case MAP_ENTRY_TRAIN:
            // With nobody roaming, the roaming maps are not even fetched.
            return world.state->values().roaming_mons.empty()
                       ? std::vector<RoamMove>{}
                       : advance_roaming(*world.state, world.data.encounters().roaming_maps(),
                                         random, world.map->id());
        // Other ways in, such as a plain warp or a continued game, leave the roamers where they
        // are.
        default:
            return {};
    }
}

std::vector<RoamMove> jump_roaming(Overworld& world, Random* random) {
    return jump_roaming(*world.state, world.data.encounters().roaming_maps(), random,
                        world.map->id());
}

std::string_view place_roamer(Overworld& world, int slot, int species, int level, Random& random) {
    return place_roamer(*world.state, slot, species, level, world.data.encounters().roaming_maps(),
                        random, world.map->id());
}

} // namespace tavrel
