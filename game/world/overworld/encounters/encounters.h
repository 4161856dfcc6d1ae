#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "game/core/result.h"
#include "game/world/overworld/events/clock_and_schedule.h"
#include "game/world/rules/encounters/wild_encounters.h"
#include "game/world/state/roamers.h"

namespace tavrel {

class Random;
struct Overworld;

/// Wild creatures on the player's way.

/// How a step is looked at.
struct EncounterAsk {
    std::optional<EncounterMethod> method; ///< nothing: what the player stands on; never a rod
    bool forced = false;                   ///< something lures them: only an empty map has none
    int lead_level = -1;                   ///< of the party, for the repel
    bool cleanse_tag = false;              ///< the party holds one
};

/// After a step has settled. Takes one off the pause after a change of map.
std::optional<EncounterRequest> encounter_request(Overworld& world, Random& random,
                                                  const EncounterAsk& ask = {});

/// Adds what a battle needs to know of the world.
void stamp_encounter(const Overworld& world, EncounterRequest& encounter);

/// Whether anything wild can appear on a cell.
bool can_encounter_wild_mon_at(const Overworld& world, Cell cell);

/// On the water or in the grass; nothing where nobody can be.
std::optional<EncounterMethod> terrain_at(const Overworld& world, Cell cell);

/// For a few steps after a change of map or a battle nothing appears.
void arm_wild_encounter_cooldown(Overworld& world, bool after_battle);

/// First generation: a step that met one of a mod's visible creatures still takes its repel.
void count_gen1_repel_step(Overworld& world);

// Creatures that can be seen, as mods show them

/// Cells to which the player can walk and where a creature may stand.
struct VisibleEncounterCells {
    std::vector<Cell> grass, surf;
};
VisibleEncounterCells visible_encounter_cells(Overworld& world);
int encounter_reach_revision(Overworld& world); ///< rises when they may have changed

/// What lives here now.
struct ActiveTable {
    EncounterMethod method = EncounterMethod::GRASS;
    EncounterSource source = EncounterSource::NORMAL;
    std::vector<Gen2WorldEncounter::Slot> slots;
};
std::vector<ActiveTable> active_encounter_tables(const Overworld& world);

/// Changes whenever those tables may have changed.
struct EncounterTablesKey {
    int time_of_day = 0;
    bool contest = false, swarm = false;
    std::int64_t content = 0;
    int unlocked_glyvanes = 0;
    bool operator==(const EncounterTablesKey&) const = default;
};
EncounterTablesKey encounter_tables_key(const Overworld& world);

// Roamers move when the player changes maps, by the way he does it.

std::vector<RoamMove> advance_roaming(Overworld& world, Random* random, MapEntry entry);
std::vector<RoamMove> jump_roaming(Overworld& world, Random* random);

/// The reason why a mod's creature cannot roam, or nothing.
std::string_view place_roamer(Overworld& world, int slot, int species, int level, Random& random);

// Fishing. The cast itself stands in `world.encounters.fishing`.

std::vector<EncounterMethod> available_fishing_rods(const Overworld& world);

/// Whether a rod can be used here: "rod_not_owned", "cannot_fish_while_surfing",
/// "not_facing_water" or "no_fishing_group".
Result fishing_check(const Overworld& world, EncounterMethod rod);
Result fishing_request(Overworld& world, EncounterMethod rod, Random& random, bool forced = false);

} // namespace tavrel
