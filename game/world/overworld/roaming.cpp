/*
 * Ties the roaming species to the player's changes of map. The way in which a map is entered
 * decides whether they jump or advance, and the work itself is done by the functions of the same
 * names that take the saved state. Those get the table of roaming maps, read anew from the
 * encounter data on each call, and the id of the current map.
 */
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/encounter_data.h"
#include "game/world/overworld/encounters.h"
#include "game/world/overworld/overworld.h"
#include "game/world/state/roamers.h"

namespace tavrel {

namespace {

MapId map_of(const Record& row) {
    // A missing number becomes -1.
    return {small_int_of(row, "map_group", -1), small_int_of(row, "map_number", -1)};
}

std::vector<RoamingMap> roaming_maps(const Overworld& world) {
    std::vector<RoamingMap> maps;
    for (const Value& value : world.data.encounters().world_roaming_maps()) {
        const Record& row = as_record(value);
        RoamingMap map{map_of(row), {}};
        for (const Value& connection : list_of(row, "connections")) {
            map.connections.push_back(map_of(as_record(connection)));
        }
        maps.push_back(std::move(map));
    }
    return maps;
}

} // namespace

std::vector<RoamMove> advance_roaming(Overworld& world, Random* random, MapEntry entry) {
    switch (entry) {
        case MAP_ENTRY_TELEPORT:
        case MAP_ENTRY_FLY:
            return jump_roaming(world, random);
        case MAP_ENTRY_DOOR:
        case MAP_ENTRY_FALL:
        case MAP_ENTRY_CONNECTION:
        case MAP_ENTRY_TRAIN:
            // With nobody roaming, the table of maps is not even built.
            return world.state->values().roaming_mons.empty()
                       ? std::vector<RoamMove>{}
                       : advance_roaming(*world.state, roaming_maps(world), random,
                                         world.map->id());
        // Other ways of entering a map move nobody.
        default:
            return {};
    }
}

std::vector<RoamMove> jump_roaming(Overworld& world, Random* random) {
    return jump_roaming(*world.state, roaming_maps(world), random, world.map->id());
}

std::string_view place_roamer(Overworld& world, int slot, int species, int level, Random& random) {
    return place_roamer(*world.state, slot, species, level, roaming_maps(world), random,
                        world.map->id());
}

} // namespace tavrel
