/*
 * Gathers a player's progress into plain records, from a running world, from a stored save or from
 * both. The world's part is written first, because it replaces the whole record, and the save's
 * counts are added to it. Stories of the second generation then overwrite some of the general
 * values. Nothing here changes the world or the save.
 */
#include "game/mods/world/mod_progress.h"

#include <algorithm>
#include <string>

#include "game/data/game_data.h"
#include "game/growth/stats.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"
#include "game/world/overworld/overworld.h"
#include "game/world/state/progress.h"
#include "game/world/state/roamers.h"
#include "game/world/state/state_habits.h"
#include "game/world/state/world_state.h"

namespace tavrel::Gen2ModProgress {

namespace {

/// Older saves of the second generation know it only by the ball that was taken.
int starter_of(const Gen2WorldState& state) {
    struct Starter {
        int flag, species;
    };
    constexpr Starter STARTERS[] = {{27, 155}, {28, 158}, {29, 152}};
    // A recorded species wins. Otherwise the first active flag of the table decides: with 28 set
    // and 27 not, the answer is 158. With none set it is 0.
    const int recorded = state.values().starter_species;
    if (recorded != 0) {
        return recorded;
    }
    const auto* const given = std::ranges::find_if(
        STARTERS, [&](const Starter& starter) { return state.is_event_flag_active(starter.flag); });
    return given == std::end(STARTERS) ? 0 : given->species;
}

/// What only the second generation's stories know.
void add_later_story(Record& progress, const Gen2WorldState& state, bool quenloe,
                     int spawn_after_champion) {
    // Overwrites "starter_species" and "beat_tarsel", which add_world() has already filled with
    // general values.
    const int stage = state.values().bc_ball_stage;
    progress["starter_species"] = starter_of(state);
    progress["beat_tarsel"] =
        has_beaten_tarsel(state) || spawn_after_champion == Gen2WorldSnapshot::SPAWN_AFTER_TARSEL;
    progress["beasts_released"] = state.is_event_flag_active(EVENT_RELEASED_THE_BEASTS);
    progress["bc_ball_stage"] = stage;
    progress["bc_ball_offered"] =
        quenloe ? state.values().battle_tower.bc_ball_flag == Gen2BattleTower::BC_BALL_AVAILABLE
                : stage != BC_BALL_DISABLED;
    if (quenloe) {
        progress["fought_haldrith"] = state.is_event_flag_active(EVENT_FOUGHT_HALDRITH_QUENLOE);
    }
}

void add_world(Record& progress, const Gen2WorldState& state, const std::string& game_id,
               int spawn_after_champion) {
    // Whatever is not one of these two ids is treated as quenloe, which changes how badges are
    // counted and how the ball's offer is read.
    const bool quenloe = game_id != RomRegistry::BELVAN && game_id != RomRegistry::CORRITH;
    const WorldValues& values = state.values();
    List caught;
    for (const int species : values.caught_species) {
        caught.push_back(species);
    }
    // Taken before the list is moved into the record, since a moved list has no dependable size.
    const std::size_t caught_count = caught.size();
    // This assignment drops whatever the record held, so add_save() has to come afterwards.
    progress = {{"badges", badge_mask(state, quenloe)},
                {"badge_count", badge_count(state, quenloe)},
                {"hall_of_fame", hall_of_fame(state)},
                {"seen_count", values.seen_species.size()},
                {"caught_count", caught_count},
                {"glyvane_caught", values.glyvane_dex.size()},
                {"money", state.money()},
                {"coins", state.coins()},
                {"step_count", int{values.step_count}},
                {"phone_contacts", values.phone_contacts.size()},
                {"caught_species", std::move(caught)},
                {"starter_species", int{values.starter_species}},
                {"beat_tarsel", false}};
    if (StateHabits::of_edition(game_id).tarsel_waits) {
        add_later_story(progress, state, quenloe, spawn_after_champion);
    }
}

/// What is counted of all creatures of a save.
struct Kept {
    // Entries with species 0 or less are skipped. Eggs do count, because only the species is
    // tested.
    int count = 0, highest_level = 0, shiny = 0;

    void add(const std::vector<Gen2SaveMon>& mons) {
        for (const Gen2SaveMon& mon : mons) {
            if (mon.species > 0) {
                ++count;
                highest_level = std::max<int>(highest_level, mon.level);
                shiny += Gen2Stats::is_shiny(mon.dvs) ? 1 : 0;
            }
        }
    }
};

void add_save(Record& progress, const Gen2SaveData& save) {
    Kept kept;
    kept.add(save.party);
    kept.add(save.contest_stashed_party);
    // Taken between party and boxes, so it includes the party stashed for the contest. With 2 in
    // the party, 3 stashed and 10 in boxes, "party_count" is 5 and "kept_count" 15.
    const int party = kept.count;
    for (const Gen2SaveBox& box : save.boxes) {
        kept.add(box.mons);
    }
    progress["play_hours"] = int{save.game_time.hours};
    progress["play_minutes"] = int{save.game_time.minutes};
    progress["party_count"] = party;
    progress["box_free_space"] = save.box_free_space();
    progress["kept_count"] = kept.count;
    progress["highest_level"] = kept.highest_level;
    progress["shiny_count"] = kept.shiny;
}

} // namespace

// With neither a world nor a save the record is empty; with one of them it has only that one's
// fields.
Record of(const Overworld* world, const Gen2SaveData* save) {
    Record progress;
    if (world) {
        add_world(progress, *world->state, world->data.id(), world->spawn_after_champion);
    }
    if (save) {
        add_save(progress, *save);
    }
    return progress;
}

Record of_save(const Gen2SaveData& save) {
    Record progress;
    // A save may have no world yet. Then only its counts of creatures and the play time are told.
    if (save.world) {
        add_world(progress, save.world->world_state, save.game_id,
                  save.world->spawn_after_champion);
    }
    add_save(progress, save);
    return progress;
}

List party_of(const Gen2SaveData* save, bool with_happiness) {
    List party;
    // Without a save the loop runs over an empty list. The conditional yields a copy, which lives
    // as long as the loop.
    for (const Gen2SaveMon& mon : save ? save->party : std::vector<Gen2SaveMon>()) {
        if (mon.species <= 0) {
            continue;
        }
        Record row{
            {"species", int{mon.species}}, {"level", int{mon.level}}, {"is_egg", mon.is_egg}};
        // An egg has no "happiness" field even when it is asked for.
        if (!mon.is_egg && with_happiness) {
            row["happiness"] = int{mon.happiness};
        }
        party.push_back(std::move(row));
    }
    return party;
}

} // namespace tavrel::Gen2ModProgress
