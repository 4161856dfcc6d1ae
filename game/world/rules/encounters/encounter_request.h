#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/data/records/map_place.h"
#include "game/data/records/movement_mode.h"

namespace tavrel {

enum class EncounterMethod { GRASS, SURF, OLD_ROD, GOOD_ROD, SUPER_ROD, HEADBUTT, ROCK_SMASH };
enum class EncounterSource { NORMAL, SWARM, ROAMING, FISHING, BUG_CONTEST, TREE, ROCK, MOD };

/// As data and mods write them: "old_rod", "bug_contest".
std::string_view name_of(EncounterMethod method);
std::string_view name_of(EncounterSource source);

constexpr bool is_rod(EncounterMethod method) {
    return method >= EncounterMethod::OLD_ROD && method <= EncounterMethod::SUPER_ROD;
}

/// A wild creature that wants to fight: what is met, and how it came to that.
struct EncounterRequest {
    EncounterMethod method = EncounterMethod::GRASS;
    EncounterSource source = EncounterSource::NORMAL;
    int species = 0, level = 0;

    // What the battle has to know besides.
    std::optional<int> battle_type;     ///< one of BattleType; nothing: a plain one
    std::optional<int> hp, dvs, status; ///< left over from the last meeting, or a mod's wish
    bool asleep = false;
    std::string mod_tag; ///< of the mod that put the creature there
    int player_id = -1;

    // Where
    MapId map;
    Cell cell; ///< the player's
    MovementMode movement = MovementMode::WALK;
    int facing = FACING_DOWN;
    Cell facing_cell; ///< rods and trees
    int fish_group = 0, selected_fish_group = 0;

    // How it was rolled; -1 for what was not drawn.
    int slot = -1;
    int rate = 0;
    bool forced = false;
    int encounter_roll = -1, level_roll = -1, slot_roll = -1;
    int roaming_roll = -1, roaming_index = -1;
    int time_group = -1;

    bool operator==(const EncounterRequest&) const = default;
};

} // namespace tavrel
