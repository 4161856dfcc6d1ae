/*
 * Decides whether a step or a surf meets a wild creature, which one and at what level, and lists
 * the same tables for display. resolve() adjusts the table's rate, rolls for an encounter, tries a
 * roamer in grass, and otherwise draws a slot, checks it and applies the repel. SlotRules holds
 * what differs between the generations, and both the draw and slot_chance() read it, so the
 * chances shown follow the same bounds as the draw. The order of the random draws is part of the
 * result: moving one changes what a given random sequence produces.
 */
#include "game/world/rules/encounters/wild_encounters.h"

#include <algorithm>

#include "game/battle/rules/battle_type.h"
#include "game/core/random.h"
#include "game/core/sound/gen2_music.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/overlay/content_overlay.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/encounter_data.h"
#include "game/data/world/map_data.h"
#include "game/gen1/layout/field/wild.h"
#include "game/gen1/layout/species.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/gen2/layout/world/encounters.h"
#include "game/rom/rom_registry.h"
#include "game/world/state/world_records.h"

namespace tavrel::Gen2WorldEncounter {

namespace {

constexpr int MUSIC_RUINS_OF_ORUNN_RADIO = 75;
using Gen2Music::MUSIC_MIRELK_LULLABY, Gen2Music::MUSIC_MIRELK_MARCH;
// Used when the conditions bring no chance of their own; a roll has to stay below it.
constexpr int ROAM_CHANCE = 100;
// A draw beyond the last bound is repeated; this limit keeps bounds that are rarely or never met
// from hanging the game.
constexpr int ROLL_ATTEMPTS = 128;
constexpr int ROAM_NEST_MONS = 2;

/// Who can be met in each generation, and how a slot of a table is drawn.
struct SlotRules {
    static const SlotRules& of(const GameData& data);

    int species;                       ///< besides those of mods
    std::span<const int> grass, water; ///< up to which number a draw takes each slot
    // Shifts the random byte: with 0 the draws run from 0 to 255, with 1 from 1 to 256.
    // slot_chance() needs the same value to count the first slot correctly.
    int first_draw;                    ///< of those that count; the last slot's bound is the last
    bool swimmers_vary;                ///< in their level, by one more byte

    std::span<const int> bounds(EncounterMethod method) const {
        return method == EncounterMethod::SURF ? water : grass;
    }
};

constexpr SlotRules FIRST_GENERATION = {.species = Gen1Layout::SPECIES_COUNT,
                                        .grass = Gen1Layout::WILD_SLOT_CHANCES,
                                        .water = Gen1Layout::WILD_SLOT_CHANCES,
                                        .first_draw = 0,
                                        .swimmers_vary = false};
constexpr SlotRules SECOND_GENERATION = {.species = Gen2Layout::SPECIES_COUNT,
                                         .grass = Gen2Layout::WILD_GRASS_PROBABILITIES,
                                         .water = Gen2Layout::WILD_WATER_PROBABILITIES,
                                         .first_draw = 1,
                                         .swimmers_vary = true};

// Everything but the first generation gets the rules of the second.
const SlotRules& SlotRules::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

/// -1 if chance gives none.
int roll_slot(const SlotRules& rules, EncounterMethod method, Random& random) {
    const auto bounds = rules.bounds(method);
    for (int attempt = 0; attempt < ROLL_ATTEMPTS; ++attempt) {
        const int draw = random.byte() + rules.first_draw;
        if (draw <= bounds.back()) {
            // Finds the first bound that is not below the draw, so the bounds have to rise. With
            // bounds 30 and 60, a draw of 30 takes slot 0 and 31 takes slot 1.
            return static_cast<int>(std::ranges::lower_bound(bounds, draw) - bounds.begin());
        }
    }
    return -1;
}

/// The roamer's place among the three; -1 for none, or for one whose mod is off.
int roll_roamer(const GameData& data, const Conditions& conditions, EncounterRequest& request,
                Random& random) {
    request.roaming_roll = random.byte();
    const int chance = conditions.roam_chance ? conditions.roam_chance() : ROAM_CHANCE;
    // The remainder picks the roamer and 0 means none: a roll of 42 leaves 2 and so index 1. With
    // a chance of 100, each of the three indexes gets 25 of the 256 rolls.
    const int index = request.roaming_roll % 4 - 1;
    if (request.roaming_roll >= chance || index < 0 ||
        index >= static_cast<int>(conditions.roamers.size())) {
        return -1;
    }
    const Roamer& roamer = conditions.roamers[index];
    // The roamer must be on this very map. If it is elsewhere, resolve() goes on to the ordinary
    // slots.
    return valid_mon(data, roamer.species, roamer.level) && roamer.map == conditions.map ? index
                                                                                         : -1;
}

} // namespace

// A rate of 130 doubles to 260 and wraps to 4, while 128 wraps to 0, which resolve() takes as no
// encounters at all.
int apply_music_effect(int rate, int map_music) {
    switch (map_music) {
        case MUSIC_MIRELK_MARCH:
        case MUSIC_RUINS_OF_ORUNN_RADIO:
            return rate * 2 & 0xFF; // as the handheld reckons: high rates wrap round
        case MUSIC_MIRELK_LULLABY:
            return rate / 2;
        default:
            return rate;
    }
}

std::optional<EncounterRequest> resolve(const GameData& data, const WildTable& table,
                                        EncounterMethod method, const Conditions& conditions,
                                        Random& random) {
    const SlotRules& rules = SlotRules::of(data);
    EncounterRequest request;
    request.method = method;
    request.source = conditions.source;
    request.forced = conditions.forced;

    // The tag halves what the music has left, and both divisions round down, so a rate of 1
    // becomes 0 with the tag.
    const int rate =
        apply_music_effect(table.rate_at(conditions.time_of_day), conditions.map_music) /
        (conditions.cleanse_tag ? 2 : 1);
    request.rate = rate;
    // Comes before the look at `forced`, so even a forced encounter needs a rate above zero.
    if (rate == 0) {
        return {};
    }
    if (!conditions.forced) {
        request.encounter_roll = random.byte();
        if (request.encounter_roll >= rate) {
            return {};
        }
    }
    // Roamers are tried after the encounter roll has succeeded, and take the place of the slot
    // draw when one is met.
    if (method == EncounterMethod::GRASS) {
        request.roaming_index = roll_roamer(data, conditions, request, random);
        if (request.roaming_index >= 0) {
            const Roamer& roamer = conditions.roamers[request.roaming_index];
            // A repelled roamer ends the encounter; no ordinary creature steps in for it.
            if (conditions.repel.blocks(roamer.level)) {
                return {};
            }
            request.source = EncounterSource::ROAMING;
            request.species = roamer.species;
            request.level = roamer.level;
            request.battle_type = BattleType::ROAMING;
            // Without remaining hit points on record, `hp` and `dvs` stay empty, so the request
            // carries nothing over from an earlier meeting.
            if (roamer.hp > 0) {
                request.hp = roamer.hp;
                request.dvs = roamer.dvs;
            }
            return request;
        }
    }

    request.slot = roll_slot(rules, method, random);
    const std::vector<WildMon>& slots = table.slots_at(conditions.time_of_day);
    // Covers both a draw that gave no slot and a table with fewer rows than there are bounds.
    if (request.slot < 0 || request.slot >= std::ssize(slots)) {
        return {};
    }
    request.species = slots[request.slot].species;
    request.level = slots[request.slot].level;
    // An empty or locked slot is not drawn again: the encounter is simply lost.
    if (!valid_mon(data, request.species, request.level) ||
        !species_available(request.species, conditions.unlocked_glyvanes)) {
        return {};
    }
    if (method == EncounterMethod::SURF && rules.swimmers_vary) {
        request.level_roll = random.byte();
        const auto& steps = Gen2Layout::WILD_SURF_LEVEL_THRESHOLDS;
        // Counts the thresholds that the roll has reached; each adds one level. With thresholds 50
        // and 100, a roll of 50 adds 1 and a roll of 100 adds 2.
        const auto bonus = std::ranges::upper_bound(steps, request.level_roll) - steps.begin();
        request.level = std::min(request.level + static_cast<int>(bonus), Gen2Layout::MAX_LEVEL);
    }
    // Compares the final level, so this has to follow the bonus: a slot of level 14 raised to 15
    // gets past a repel with a lead of level 15.
    if (conditions.repel.blocks(request.level)) {
        return {};
    }
    return request;
}

bool valid_mon(const GameData& data, int species, int level) {
    // Species are numbered from 1 up to the generation's count. Mod numbers begin higher and count
    // only while their record has a number, so a creature whose mod is gone is refused instead of
    // being met.
    return level >= 1 && level <= Gen2Layout::MAX_LEVEL && species >= 1 &&
           (species <= SlotRules::of(data).species ||
            (species >= Gen2ContentOverlay::FIRST_MOD_NUMBER &&
             data.creatures().species(species).number != 0));
}

bool species_available(int species, int unlocked_glyvanes) {
    // Any bit will do here; the default of -1 has all of them set and so counts as unlocked.
    return species != Gen2Layout::GLYVANE_SPECIES || unlocked_glyvanes != 0;
}

std::vector<Slot> active_slots(const GameData& data, const WildTable& table, EncounterMethod method,
                               int time_of_day, int unlocked_glyvanes) {
    std::vector<Slot> shown;
    int index = 0;
    for (const WildMon& mon : table.slots_at(time_of_day)) {
        // The index moves on for skipped rows too, because the chance belongs to the position in
        // the table. The chances of hidden rows are not shared out among the others, so those
        // shown can add up to less than the whole.
        const int chance = slot_chance(data, index++, method);
        if (mon.species != 0 && species_available(mon.species, unlocked_glyvanes)) {
            shown.push_back({mon.species, mon.level, mon.level, chance});
        }
    }
    return shown;
}

int slot_chance(const GameData& data, int slot, EncounterMethod method) {
    const SlotRules& rules = SlotRules::of(data);
    const auto bounds = rules.bounds(method);
    if (slot < 0 || slot >= static_cast<int>(bounds.size())) {
        return 0;
    }
    // The width of the slot between its bound and the one before. For slot 0 the lower end depends
    // on the first draw: a bound of 50 covers 0 to 50 in the first generation, which is 51 draws,
    // but 1 to 50 in the second, which is 50.
    return bounds[slot] - (slot > 0 ? bounds[slot - 1] : rules.first_draw - 1);
}

std::vector<int> nests(const GameData& data, int species, std::string_view region,
                       std::span<const Roamer> roamers) {
    std::vector<int> landmarks;
    // Skips unknown maps and location 0, and enters a landmark once, at the place where it first
    // turned up. Sorting the list to drop duplicates would lose that order.
    const auto add = [&](const Gen2WorldMap* map) {
        if (map && map->location != 0 &&
            std::ranges::find(landmarks, map->location) == landmarks.end()) {
            landmarks.push_back(map->location);
        }
    };
    if (species < 1) {
        return landmarks;
    }
    // All grass maps come before the water maps, and the roamers come last, which fixes the order
    // of the result.
    for (const WildMethod method : {WildMethod::GRASS, WildMethod::SURF}) {
        for (const MapId map : data.encounters().wild_maps(method)) {
            const WildTable& table = data.encounters().wild_table(method, map);
            if (table.region == region && table.holds(species)) {
                add(data.maps().world_map(map.group, map.number));
            }
        }
    }
    // Roamers are listed in this region alone, and only the first two of them; the minimum keeps
    // first() within a shorter list.
    if (region == "quessaly") {
        for (const Roamer& roamer :
             roamers.first(std::min<std::size_t>(roamers.size(), ROAM_NEST_MONS))) {
            if (roamer.species == species) {
                add(data.maps().world_map(roamer.map.group, roamer.map.number));
            }
        }
    }
    return landmarks;
}

std::vector<int> gen1_nests(const GameData& data, int species) {
    std::vector<int> maps;
    for (const Gen2WorldMap& map : data.maps().world_maps()) {
        // One condition for both tables, so a map with the species in grass and water is listed
        // once, in the order of the maps.
        if (data.encounters().wild_table(WildMethod::GRASS, map.id()).holds(species) ||
            data.encounters().wild_table(WildMethod::SURF, map.id()).holds(species)) {
            maps.push_back(map.number);
        }
    }
    return maps;
}

} // namespace tavrel::Gen2WorldEncounter
