/*
 * Answers which rods the player can use and casts one. fishing_check gives the reason against a
 * cast, and fishing_request repeats that check, draws the bite and hands it to
 * world.encounters.fishing, which keeps the state of the cast. Both find the fish through
 * water_here, which asks the habits of the generation for the group and lets a swarm change it.
 */
#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/encounter_data.h"
#include "game/world/overworld/encounters/encounter_habits.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/field/field_habits.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/rules/encounters/fishing.h"
#include "game/world/rules/field/collision.h"
#include "game/world/rules/pack/pack_actions.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

// The position in FISHING_RODS is used as the Rod number, so the two orders must agree. is_rod is
// asked before the position is used, which keeps other methods from the item lookup.
bool owns_rod(const Overworld& world, EncounterMethod method) {
    using Gen2WorldPack::Rod;
    const auto place = std::ranges::find(FISHING_RODS, method) - FISHING_RODS.begin();
    return is_rod(method) && world.state->item_quantity(Gen2WorldPack::item_for_rod(
                                 world.data, static_cast<Rod>(place))) > 0;
}

/// Which group of fish a rod reaches here.
struct Water {
    int group = 0;
    int selected = 0; ///< the group that a swarm puts in its place
    const FishingGroup* fish = nullptr;
};

/// A swarm of one of two fish brings the better group.
int group_in_swarm(const Overworld& world, int group) {
    constexpr auto& SPECIES = WorldValues::FISHING_SWARM_SPECIES;
    const int swarm = world.state->values().fishing_swarm_species;
    // Group 11 becomes 6 while the first species swarms, and 12 becomes 7 with the second. Group
    // 11 with the second species stays 11.
    return group == 11 && swarm == SPECIES[0] ? 6 : group == 12 && swarm == SPECIES[1] ? 7 : group;
}

Water water_here(const Overworld& world, EncounterMethod rod) {
    Water water;
    water.group = world.field.fishing_group(world, rod);
    water.selected = world.wild.swarms_come ? group_in_swarm(world, water.group) : water.group;
    // Points into the game data and is valid as long as that is.
    water.fish = &world.data.encounters().fishing_group(water.selected);
    return water;
}

} // namespace

std::vector<EncounterMethod> available_fishing_rods(const Overworld& world) {
    std::vector<EncounterMethod> rods;
    for (const EncounterMethod rod : FISHING_RODS) {
        if (owns_rod(world, rod)) {
            rods.push_back(rod);
        }
    }
    return rods;
}

// The first obstacle found is the one reported, so a player who surfs without owning the rod is
// told about the rod.
Result fishing_check(const Overworld& world, EncounterMethod rod) {
    if (!owns_rod(world, rod)) {
        return Result::failure("rod_not_owned");
    }
    if (world.player.mode == MovementMode::SURF) {
        return Result::failure("cannot_fish_while_surfing");
    }
    if (collision_permission_at(world, facing_cell(world)) != Gen2WorldCollision::WATER_TILE) {
        return Result::failure("not_facing_water");
    }
    const Water water = water_here(world, rod);
    // Where empty water is told, the cast is allowed here and fishing_request reports the lack of
    // fish through no_fish.
    return !world.field.empty_water_is_told && (water.selected <= 0 || water.fish->number == 0)
               ? Result::failure("no_fishing_group")
               : Result::success();
}

Result fishing_request(Overworld& world, EncounterMethod rod, Random& random, bool forced) {
    Result possible = fishing_check(world, rod);
    if (!possible) {
        return possible;
    }
    // A second cast is refused while one is going on, before the random numbers are touched.
    if (world.encounters.fishing->is_busy()) {
        return Result::failure("fishing_in_progress");
    }
    const Water water = water_here(world, rod);
    auto bite =
        resolve_fishing(world.data, *water.fish, rod, world.object_time_of_day, random, forced);
    if (bite) {
        // The group of the map is kept beside the one fished from, as they differ in a swarm: 11
        // and 6, for example.
        bite->fish_group = water.group;
        bite->selected_fish_group = water.selected;
        bite->facing_cell = facing_cell(world);
        stamp_encounter(world, *bite);
        if (world.companion) {
            world.companion->set_mood("rod_cast");
        }
    }
    // Keeps water without fish apart from a cast that simply had no bite; both arrive without one.
    const bool no_fish = world.field.empty_water_is_told && water.fish->slots.empty();
    // Begun without a bite as well, so success means that the rod was cast, not that something was
    // caught. The bite is moved away here and must be complete by now.
    world.encounters.fishing->begin(std::move(bite), no_fish);
    return Result::success();
}

} // namespace tavrel
