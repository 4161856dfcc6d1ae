#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "game/world/rules/encounters/encounter_request.h"

namespace tavrel {

class GameData;
class Random;
struct Roamer;
struct WildTable;

/// Whether a step in the grass, on the water or in a cave meets a wild creature, and which.
///
/// Times of day are morning 0, day 1, night 2 and
/// dark 3, which counts as night.
namespace Gen2WorldEncounter {

/// A repel keeps away whoever is weaker than the party's first creature.
struct Repel {
    int steps = 0;
    int lead_level = -1;
    bool blocks(int level) const { return steps > 0 && lead_level > 0 && level < lead_level; }
};

struct Conditions {
    int time_of_day = 0;
    int map_music = 0; ///< some music draws creatures, some calms them
    bool cleanse_tag = false;
    Repel repel;
    int unlocked_glyvanes = -1; ///< a bit for each group of letters; -1 for all
    bool forced = false;        ///< no roll decides whether there is one
    EncounterSource source = EncounterSource::NORMAL;

    MapId map;
    std::span<const Roamer> roamers;
    std::function<int()> roam_chance; ///< of 256; asked only when it matters
};

/// Draws, in this order: the encounter, the roamer (in grass), the slot, the level (on water).
std::optional<EncounterRequest> resolve(const GameData& data, const WildTable& table,
                                        EncounterMethod method, const Conditions& conditions,
                                        Random& random);

int apply_music_effect(int rate, int map_music);

/// Whether a creature can be met at all.
bool valid_mon(const GameData& data, int species, int level);

/// False for the letter species while no letter is unlocked.
bool species_available(int species, int unlocked_glyvanes = -1);

/// A table as it is shown.
struct Slot {
    int species = 0;
    int min_level = 0, max_level = 0;
    int chance = 0; ///< of 100, in the first generation of 256
    bool operator==(const Slot&) const = default;
};
std::vector<Slot> active_slots(const GameData& data, const WildTable& table, EncounterMethod method,
                               int time_of_day, int unlocked_glyvanes = -1);
int slot_chance(const GameData& data, int slot, EncounterMethod method);

/// Landmarks of the second generation where a species lives, in the order in which the index lists
/// them; and maps of the first generation.
std::vector<int> nests(const GameData& data, int species, std::string_view region,
                       std::span<const Roamer> roamers = {});
std::vector<int> gen1_nests(const GameData& data, int species);

} // namespace Gen2WorldEncounter
} // namespace tavrel
