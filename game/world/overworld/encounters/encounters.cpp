/*
 * Decides whether a step brings a wild creature and which one, and tells others what lives on the
 * map. encounter_request first lets the pause, the repel and the cell refuse the step, then rolls
 * from the contest or from the map's table, lets mods replace an ordinary find, and last stamps it
 * with the player's place. The differences between games come from world.wild, while the pause and
 * the repel steps are kept in the world's state, so asking about a step can change it.
 */
#include "game/world/overworld/encounters/encounters.h"

#include <algorithm>
#include <boost/json.hpp>

#include "game/core/mod_hooks.h"
#include "game/core/random.h"
#include "game/core/stored_form.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/encounter_data.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/growth/status.h"
#include "game/world/overworld/encounters/bug_contest.h"
#include "game/world/overworld/encounters/encounter_habits.h"
#include "game/world/overworld/ground/gen1_collision.h"
#include "game/world/overworld/ground/gen1_tiles.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/overworld_mods.h"
#include "game/world/rules/encounters/bug_contest_rules.h"
#include "game/world/rules/encounters/tree_encounters.h"
#include "game/world/rules/field/collision.h"
#include "game/world/script/pending.h"
#include "game/world/state/progress.h"
#include "game/world/state/roamers.h"
#include "game/world/state/steps.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

/// Whether a step that might have brought a meeting has used up the repel.
bool meeting_ends_repel(Overworld& world) {
    // The order matters because spend_repel_step changes the state: it may run only where this
    // habit holds and the cell is open to encounters.
    return world.wild.meetings_spend_repels && gen1_encounter_step_open(world, world.player.cell) &&
           spend_repel_step(*world.state);
}

/// Whether a step is spared, in the order in which the cartridge looks.
bool step_refused(Overworld& world) {
    // Each test runs only if the one before let the step pass. A step taken by the pause therefore
    // costs no repel step, and the repel is counted before the cell is looked at.
    return consume_wild_encounter_cooldown(*world.state) || meeting_ends_repel(world) ||
           !can_encounter_wild_mon_at(world, world.player.cell);
}

// Refers to the rows without owning them, so it is good only as long as the encounter data keeps
// them.
struct Table {
    const WildTable& rows;
    EncounterSource source = EncounterSource::NORMAL;
};

/// The map's table, or that of a swarm that has come there.
Table table_for(const Overworld& world, EncounterMethod method) {
    const EncounterData& encounters = world.data.encounters();
    const MapId map = world.map->id();
    if (world.wild.swarms_come && swarm_active_on(*world.state, map)) {
        const WildTable& swarm = encounters.wild_table(
            method == EncounterMethod::GRASS ? WildMethod::SWARM_GRASS : WildMethod::SWARM_WATER,
            map);
        // A swarm may have no rows for this method, such as one with grass rows only. The ordinary
        // table then serves, with NORMAL as its source.
        if (swarm) {
            return {swarm, EncounterSource::SWARM};
        }
    }
    return {encounters.wild_table(
        method == EncounterMethod::GRASS ? WildMethod::GRASS : WildMethod::SURF, map)};
}

/// Mods may raise the chance to meet a roamer who is here.
int roam_chance(const Overworld& world) {
    constexpr int CARTRIDGE_CHANCE = 100;
    const MapId map = world.map->id();
    const auto here = roaming_mons_on(*world.state, map);
    // Without a roamer on this map the mods are not asked at all.
    if (here.empty()) {
        return CARTRIDGE_CHANCE;
    }
    List roamers;
    for (const RoamerOnMap& roamer : here) {
        Record row = fields_to_stored(roamer.mon);
        row["index"] = roamer.index;
        roamers.push_back(std::move(row));
    }
    return world.mods->of<OverworldMods>().roam_encounter_chance(
        {{"map_group", map.group}, {"map_number", map.number}, {"roamers", std::move(roamers)}},
        CARTRIDGE_CHANCE);
}

Gen2WorldEncounter::Conditions conditions_for(const Overworld& world, const EncounterAsk& ask) {
    const WorldValues& values = world.state->values();
    Gen2WorldEncounter::Conditions conditions;
    conditions.time_of_day = world.object_time_of_day;
    // Where chances do not bend, music and tag keep their default values, even if the caller says
    // that a cleanse tag is held.
    if (world.wild.chances_bend) {
        conditions.map_music = values.map_music;
        conditions.cleanse_tag = ask.cleanse_tag;
    }
    conditions.repel = {values.repel_steps, ask.lead_level};
    conditions.unlocked_glyvanes = unlocked_glyvanes(*world.state, world.quenloe);
    conditions.forced = ask.forced;
    conditions.map = world.map->id();
    conditions.roamers = values.roaming_mons;
    // Handed over as a function, so mods are asked only if the roll calls it. It holds the world
    // by reference and must not outlive it.
    conditions.roam_chance = [&world] { return roam_chance(world); };
    return conditions;
}

/// Why a mod's creature cannot be; empty if it can.
std::string refusal_of(const GameData& data, const Record& mon) {
    // A missing key counts as the lowest allowed value and passes. The value is compared in 64
    // bits, before anything narrows it, so a huge level cannot shrink into the allowed range.
    const auto within = [&](std::string_view key, int low, int high) {
        const std::int64_t value = int_of(mon, key, low);
        return value >= low && value <= high;
    };
    const int species = small_int_of(mon, "species");
    // Level 1 is passed so that this test speaks for the species; the creature's own level has its
    // own reason below. The first test that fails names the refusal.
    return !Gen2WorldEncounter::valid_mon(data, species, 1) ? "unknown_wild_species"
           : !within("level", 1, Gen2Layout::MAX_LEVEL)     ? "invalid_wild_level"
           : !within("dvs", 0, 0xFFFF)                      ? "invalid_wild_dvs"
           : int_of(mon, "hp", 1) < 1                       ? "invalid_wild_hp"
           : !within("status", 0, Gen2Status::ANY)          ? "invalid_wild_status"
                                                            : "";
}

/// Lets a mod put another creature in place of the one that was rolled. False if the repel keeps
/// that one away.
bool substitute(Overworld& world, EncounterRequest& encounter,
                const Gen2WorldEncounter::Repel& repel, Random& random) {
    auto& mods = world.mods->of<OverworldMods>();
    // A roamer is never replaced. Leaving here also draws no random byte, so without substitutes
    // the later rolls stay as they were.
    if (!mods.has_wild_substitutes() || encounter.source == EncounterSource::ROAMING) {
        return true;
    }
    const Record mon = mods.substitute_wild({{"method", name_of(encounter.method)},
                                             {"source", name_of(encounter.source)},
                                             {"map_group", world.map->group},
                                             {"map_number", world.map->number},
                                             {"species", encounter.species},
                                             {"level", encounter.level},
                                             {"generation", world.data.generation()},
                                             {"roll", random.byte()}});
    // An empty record means that no mod wants a change, and the rolled creature stays.
    if (mon.empty()) {
        return true;
    }
    // A creature that cannot be is reported to the mods' side and dropped; the rolled one still
    // appears, so true is returned.
    if (const std::string refusal = refusal_of(world.data, mon); !refusal.empty()) {
        world.mods->refuse(text_of(mon, "mod"), refusal, boost::json::serialize(mon));
        return true;
    }
    const int level = small_int_of(mon, "level", 1);
    // The roll knew only the first creature's level, so the new one is measured against the repel
    // here. If it is kept away, the step brings nothing, not even the creature first rolled.
    if (repel.blocks(level)) {
        return false;
    }
    encounter.source = EncounterSource::MOD;
    encounter.species = small_int_of(mon, "species");
    encounter.level = level;
    encounter.mod_tag = text_of(mon, "tag", text_of(mon, "id"));
    // These are written only when the mod names them; otherwise the request keeps what it had.
    const std::pair<std::string_view, std::optional<int>*> wishes[] = {
        {"dvs", &encounter.dvs}, {"hp", &encounter.hp}, {"status", &encounter.status}};
    for (const auto& [key, value] : wishes) {
        if (has(mon, key)) {
            *value = small_int_of(mon, key);
        }
    }
    return true;
}

} // namespace

std::optional<EncounterRequest> encounter_request(Overworld& world, Random& random,
                                                  const EncounterAsk& ask) {
    // A forced encounter skips the whole test, and so takes nothing from the pause or the repel
    // either.
    if (!ask.forced && step_refused(world)) {
        return {};
    }
    const Cell cell = world.player.cell;
    // A method named by the caller wins over the ground, which is then not looked at.
    const auto method = ask.method ? ask.method : terrain_at(world, cell);
    if (!method) {
        return {};
    }
    auto conditions = conditions_for(world, ask);
    std::optional<EncounterRequest> encounter;
    // During a contest its own rules roll the creature; neither swarms nor the mods' substitutes
    // are asked.
    if (bug_contest_active(world)) {
        const bool long_grass = Gen2WorldCollision::is_long_grass(collision_code_at(world, cell));
        encounter = Gen2WorldBugContest::resolve(world.data, long_grass, conditions, random);
    } else {
        const Table table = table_for(world, *method);
        // The source must be set before the roll, which is given these conditions.
        conditions.source = table.source;
        encounter =
            Gen2WorldEncounter::resolve(world.data, table.rows, *method, conditions, random);
        if (encounter && !substitute(world, *encounter, conditions.repel, random)) {
            return {};
        }
    }
    if (encounter) {
        // Comes after any substitution, because whether the creature sleeps is worked out from its
        // final species.
        stamp_encounter(world, *encounter);
    }
    return encounter;
}

void stamp_encounter(const Overworld& world, EncounterRequest& encounter) {
    encounter.map = world.map->id();
    encounter.cell = world.player.cell;
    encounter.movement = world.player.mode;
    encounter.facing = world.player.facing;
    encounter.player_id = world.player.id;
    // A request made with a rod keeps the fishing group it came with.
    if (!is_rod(encounter.method)) {
        encounter.fish_group = world.map->fish_group;
    }
    if (world.wild.some_sleep) {
        encounter.asleep = Gen2WorldTreemon::starts_asleep(world.data, encounter.species,
                                                           world.object_time_of_day);
    }
}

// The switch for no wild encounters goes before the cell's own test, so it holds for every kind of
// ground.
bool can_encounter_wild_mon_at(const Overworld& world, Cell cell) {
    return !world.state->values().wild_encounters_off && world.wild.lives_at(world, cell);
}

// Whatever is neither wall nor water counts as GRASS, so the floor of a cave does too.
std::optional<EncounterMethod> terrain_at(const Overworld& world, Cell cell) {
    if (collision_permission_at(world, cell) == Gen2WorldCollision::WALL_TILE) {
        return {};
    }
    return world.wild.is_water(world, cell) ? EncounterMethod::SURF : EncounterMethod::GRASS;
}

void arm_wild_encounter_cooldown(Overworld& world, bool after_battle) {
    Gen2WorldState& state = *world.state;
    // A battle always starts the full pause. A new map does so where new maps are quiet, or else
    // only if a pause is still running: with 1 step left it is set back to quiet_steps, with 0 it
    // stays at 0.
    if (after_battle || world.wild.new_maps_are_quiet ||
        state.values().wild_encounter_cooldown > 0) {
        state.set(&WorldValues::wild_encounter_cooldown, world.wild.quiet_steps);
    }
    // Done on both kinds of call, after a battle as well as on a new map.
    if (world.wild.new_maps_soothe) {
        clear_poison_step_count(state);
    }
}

// Wanted only for its effect on the repel, so the answer is dropped. Where meetings do not spend
// repels, it does nothing.
void count_gen1_repel_step(Overworld& world) {
    meeting_ends_repel(world);
}

// A contest replaces the grass table alone, and the water keeps its usual one. A method without
// rows gets no entry, so the list may be empty.
std::vector<ActiveTable> active_encounter_tables(const Overworld& world) {
    std::vector<ActiveTable> tables;
    for (const EncounterMethod method : {EncounterMethod::GRASS, EncounterMethod::SURF}) {
        if (method == EncounterMethod::GRASS && bug_contest_active(world)) {
            tables.push_back({method, EncounterSource::BUG_CONTEST,
                              Gen2WorldBugContest::active_slots(world.data)});
            continue;
        }
        const Table table = table_for(world, method);
        if (table.rows) {
            tables.push_back({method, table.source,
                              Gen2WorldEncounter::active_slots(
                                  world.data, table.rows, method, world.object_time_of_day,
                                  unlocked_glyvanes(*world.state, world.quenloe))});
        }
    }
    return tables;
}

// Gathers values that active_encounter_tables reads, to be compared without building the slots. If
// the tables come to depend on something more, it must be added here too.
EncounterTablesKey encounter_tables_key(const Overworld& world) {
    return {world.object_time_of_day, bug_contest_active(world),
            swarm_active_on(*world.state, world.map->id()), world.data.content_revision(),
            unlocked_glyvanes(*world.state, world.quenloe)};
}

} // namespace tavrel
