/*
 * Works through what follows when the player comes to stand on a cell, as a chain in which
 * whatever takes the screen first ends the rest. StepHabits decides which links the generation
 * has. Steps owed to friendship, eggs and the day care lie in state.passing, and each spender
 * takes its amount out with std::exchange, so that nothing is counted twice. Script results pass
 * through interrupt_if_any, whose true tells the caller to stop.
 */
#include "game/world/screen/settling.h"

#include <utility>

#include "game/core/mod_hooks.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/save/save_data.h"
#include "game/world/hosts/host_world.h"
#include "game/world/overworld/encounters/bug_contest.h"
#include "game/world/overworld/encounters/encounter_habits.h"
#include "game/world/overworld/events/phone_calls.h"
#include "game/world/overworld/events/script_waits.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/overworld/player/field_steps.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/rules/creatures/day_care.h"
#include "game/world/rules/creatures/party_steps.h"
#include "game/world/rules/phone_rules.h"
#include "game/world/screen/battles/wild_meetings.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/map/poison.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/scripts/creature_events.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/step_habits.h"
#include "game/world/screen/world_mods.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

bool interrupt_if_any(WorldStage& stage, const ScriptResults& results) {
    if (results.empty()) {
        return false;
    }
    hide_place_sign_for(stage, results);
    show_script_results(stage, results);
    return true;
}

void spend_step_happiness(WorldStage& stage) {
    // The debt is cleared before the save is looked for, so without a save these steps are lost.
    // Egg steps are handled the other way round and stay owed.
    const int owed = std::exchange(stage.world.state->passing.owed_step_happiness, 0);
    if (owed > 0 && stage.save() && !apply_step_happiness(*stage.save(), owed).empty()) {
        refresh_party(stage);
    }
}

/// The phone rings after a battle, but not into what people say about it.
bool phone_after_battle(WorldStage& stage) {
    // Both causes are taken out as they are used, so each calls once. If the full box comes first,
    // the choice in moms_choice stays for a later pass.
    if (std::exchange(stage.world.state->passing.battle_box_full, false)) {
        request_caller_phone_call(stage.world, Gen2WorldPhone::CONTACT_TOBRIX);
    } else if (const auto choice = std::exchange(stage.fight.moms_choice, {})) {
        let_mom_buy(stage.world, *choice);
    }
    // Tells whether the phone rings now, not whether one of the causes above was found.
    return phone_ring_active(stage.world);
}

/// Whether an egg hatched.
bool spend_egg_steps(WorldStage& stage) {
    Gen2SaveData* save = stage.save();
    if (!save || stage.overlays.is_open(OverlaySlot::HATCH)) {
        return false; // the steps stay owed
    }
    const int owed = std::exchange(stage.world.state->passing.owed_egg_steps, 0);
    // The steps are already taken out here, so a negative answer ends the matter without a look at
    // the party.
    if (owed == 0 || apply_egg_steps(*save, owed) < 0) {
        return false;
    }
    std::vector<Hatched> eggs;
    // Every slot is tried, because several eggs can be ready with the same step; they are then
    // shown together.
    for (int slot = 0; slot < static_cast<int>(save->party.size()); ++slot) {
        const HostWorld host = host_of(stage);
        if (const auto hatched = hatch_egg(stage.data, *stage.world.state, *save, slot,
                                           host.caught_here(Gen2WorldDayCare::EGG_LEVEL))) {
            eggs.push_back(*hatched);
        }
    }
    // Also when nothing hatched, since the steps may have changed the party all the same.
    refresh_party(stage);
    if (eggs.empty()) {
        return false;
    }
    show_hatching(stage, std::move(eggs));
    return true;
}

/// All that steps bring about; whether any of it took their place.
bool count_walked_step(WorldStage& stage) {
    Overworld& world = stage.world;
    // A call that comes through takes the place of the whole step: count_step is not reached, and
    // what is owed stays owed.
    if (const PhoneAttempt call = try_special_phone_call(world); call.attempted && call.ok) {
        return true;
    }
    // The step ends here whether or not the renewal could be shown. Friendship, egg and day care
    // steps remain in state.passing for a later step.
    if (!count_step(world)) {
        offer_repel_renewal(stage);
        return true;
    }
    spend_step_happiness(stage);
    // Eggs go before the day care, which drops its steps while a hatching is open. The result is
    // kept in a variable so that the day care is settled even after a hatching; poison is then not
    // looked at.
    const bool hatched = spend_egg_steps(stage);
    spend_day_care_steps(stage);
    if (hatched || spend_poison_steps(stage)) {
        return true;
    }
    // This only leaves a note and does not take the step's place, so wild creatures can still be
    // met.
    if (count_bike_step(world)) {
        stage.note("The bicycle's shop wants to phone");
    }
    return false;
}

} // namespace

void after_map_settled(WorldStage& stage, bool stepped) {
    Overworld& world = stage.world;
    const StepHabits& habits = StepHabits::of(stage.data);
    // Nothing on this cell is looked at when this answers: no sight, no script, no counted step.
    if (gen1_step_out_of_door(world)) {
        stage.redraw = true;
        return;
    }
    // If somebody sees the player, the cell's script is not dispatched at all. With
    // cells_answer_arrivals the cell answers as if he had walked there, even when stepped is
    // false.
    if (show_sight_events(stage) ||
        interrupt_if_any(stage,
                         dispatch_script_events(world, stepped || habits.cells_answer_arrivals))) {
        return;
    }
    // With only_poison_is_timed, poison is looked at on every arrival that gets this far, walked
    // or not, and count_walked_step is never called. Otherwise an arrival without a step counts
    // nothing.
    if (habits.only_poison_is_timed ? spend_poison_steps(stage)
                                    : stepped && count_walked_step(stage)) {
        return;
    }
    // A repel that ran out earlier is told before anybody can be met.
    if (stepped && (offer_repel_renewal(stage) || meet_wild_on_step(stage))) {
        return;
    }
    if (run_time_events(stage)) {
        return;
    }
    // Here the meeting itself uses up the repel, which can thus run out after the check above.
    // Without this second look it would be told a step later.
    if (stepped && world.wild.meetings_spend_repels) {
        offer_repel_renewal(stage); // even where nobody was met
    }
}

void furnish_map(WorldStage& stage) {
    // Shown directly and not through interrupt_if_any, so the place sign is left as it is.
    if (const ScriptResults results = run_entry_callbacks(stage.world); !results.empty()) {
        show_script_results(stage, results);
    }
}

void spend_day_care_steps(WorldStage& stage) {
    Gen2WorldState& state = *stage.world.state;
    // Taken out before the checks, so steps that cannot be used are dropped. With 5 owed and an
    // empty party in the first generation, nobody grows and the next call finds 0.
    int owed = std::exchange(state.passing.owed_day_care_steps, 0);
    if (stage.overlays.is_open(OverlaySlot::HATCH)) {
        return; // the day care gets nothing from the step with which an egg hatches
    }
    if (StepHabits::of(stage.data).guests_breed) {
        for (; owed > 0; --owed) {
            Gen2WorldDayCare::step(state, stage.data, stage.breed_random);
        }
    } else if (stage.save() && !stage.save()->party.empty() &&
               !gen1_step_effects_skipped(stage.world)) {
        for (; owed > 0; --owed) {
            Gen2WorldDayCare::gen1_step(state);
        }
    }
}

bool show_sight_events(WorldStage& stage) {
    return interrupt_if_any(stage, dispatch_sight_events(stage.world));
}

bool run_time_events(WorldStage& stage) {
    if (!StepHabits::of(stage.data).time_brings_events) {
        return false;
    }
    // The contest's end goes before the phone, and a call that a battle left behind goes before a
    // chance one.
    if (interrupt_if_any(stage, check_bug_contest_timer(stage.world))) {
        return true;
    }
    if (phone_after_battle(stage)) {
        return true;
    }
    // An accepted call is not enough; the phone must really ring. The draw uses the same random
    // source as wild meetings, so the order of these checks affects both.
    return try_receive_phone_call(stage.world, &stage.encounter_random).ok &&
           phone_ring_active(stage.world);
}

bool interact(WorldStage& stage) {
    // The button does nothing while something else holds the screen or the player.
    if (overlay_open(stage) || stage.message.shown || !stage.tail.empty() ||
        phone_ring_active(stage.world) || scripted_walk_goes_on(stage) ||
        scripted_walk_holds_player(stage)) {
        return false;
    }
    // This is the overload for the overworld, not a call to itself.
    const ScriptResults results = interact(stage.world);
    // The click is taken even when the results are empty, so it cannot sound at a later press.
    if (take_talk_click(stage.world)) {
        play_effect(stage, Gen2Sfx::SFX_READ_TEXT_2);
    }
    // Mods are asked only where the map itself had no answer.
    if (results.empty() && stage.services.mods.of<WorldMods>().interact()) {
        stage.redraw = true;
        return true;
    }
    return interrupt_if_any(stage, results);
}

} // namespace tavrel
