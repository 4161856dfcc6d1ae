/*
 * Settles a battle that is over. end_battle turns a trainer's fight that nobody could take up into
 * a defeat where the rules want that, books the report into the world, tells the mods, and shows a
 * link result or the evolutions. leave_battle runs only as the callback of those screens: it looks
 * after the party, answers the waiting script or reloads the map, and may go on to a whiteout.
 * stage.fight.order is read up to that point, so it must still describe this battle until the
 * script has its answer.
 */
#include "game/world/screen/battles/battle_end.h"

#include <algorithm>
#include <cstdlib>
#include <tuple>
#include <utility>

#include "game/battle/screen/screen_habits.h"
#include "game/core/mod_hooks.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/encounter_data.h"
#include "game/gen1/layout/maps.h"
#include "game/growth/stored_mon.h"
#include "game/save/brennock.h"
#include "game/save/save_battle_adapter.h"
#include "game/save/save_data.h"
#include "game/world/hosts/capture.h"
#include "game/world/hosts/trades.h"
#include "game/world/overworld/encounters/bug_contest.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/maps/map_reload.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/overworld/people/trainer_sight.h"
#include "game/world/rules/creatures/day_care.h"
#include "game/world/rules/creatures/party_steps.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/battles/defeat.h"
#include "game/world/screen/battles/fight_habits.h"
#include "game/world/screen/map/map_view.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/scripts/cable_club.h"
#include "game/world/screen/scripts/creature_events.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_mods.h"
#include "game/world/screen/world_saving.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"
#include "game/world/state/party_summary.h"

namespace tavrel {
namespace {

bool won_or_caught(const BattleReport& report) {
    return report.ok &&
           (report.outcome == BattleOutcome::WON || report.outcome == BattleOutcome::CAUGHT);
}

/// A match over the cable is none.
bool is_defeat(const BattleReport& report) {
    return report.ok && report.outcome == BattleOutcome::LOST &&
           report.wish.kind != BattleWish::Kind::LINK;
}

/// The party is all eggs, or all have fainted, as a cartridge may have saved it. Whoever came for a
/// fight would stay where he stands, perhaps in the only way out. But if the next one waits where
/// the player wakes up, that would never end; and no run is over because of eggs.
bool lost_unfought(const WorldStage& stage, const BattleReport& report) {
    const FightOrder& order = stage.fight.order;
    const RuntimeRequest* request = pending_runtime_request(stage.world);
    // Only a trainer's fight that a script still waits for can be lost this way; any other refused
    // battle stays a refusal.
    const bool awaited = report.reason == PreparedBattle::NOBODY_CAN_FIGHT &&
                         order.wish.kind == BattleWish::Kind::TRAINER && request &&
                         request->as<requests::Battle>();
    if (!awaited || !FightHabits::of(stage.data).helpless_lose) {
        return false;
    }
    // all_of comes after run_ends_here, so in such a run a party of nothing but eggs leaves the
    // refusal as it is, and the run goes on.
    if (run_ends_here(stage) && std::ranges::all_of(stage.save()->party, &Gen2SaveMon::is_egg)) {
        return false;
    }
    // An example: a helpless loss at step 500 stores 500. If the next trainer calls before another
    // step is taken, 500 equals 500 and the fight is merely refused; at step 501 it is a defeat
    // again. Before the first such loss helpless_at is empty, which differs from any number. Where
    // can_lose is set there is no blackout to repeat, so the step does not matter.
    return order.can_lose || stage.fight.helpless_at != stage.world.state->values().step_count;
}

// Starts from a fresh report, so the reason for the refusal is dropped. The wish has to be copied,
// because is_defeat and leave_battle go by its kind. A slot of -1 stands for having no save.
BattleReport unfought_defeat(WorldStage& stage) {
    BattleReport report;
    report.outcome = BattleOutcome::LOST;
    report.wish = stage.fight.order.wish;
    report.recovery = BattleRecovery{.slot = stage.save() ? int{stage.save()->slot} : -1};
    // Only a loss that blacks out is remembered; one that may be lost would otherwise hold off a
    // real defeat at the same step.
    if (!stage.fight.order.can_lose) {
        stage.fight.helpless_at = stage.world.state->values().step_count;
    }
    return report;
}

void tell_companion_of(WorldStage& stage, const PartyLog& log) {
    CompanionBattleLog told{.grew = log.grew, .faints = {}, .x_items = log.x_items, .learned = {}};
    for (const auto& faint : log.faints) {
        told.faints.push_back({faint.index, faint.level, faint.foe_level});
    }
    for (const auto& learned : log.learned) {
        told.learned.push_back({learned.index, learned.move});
    }
    tell_companion(stage.world, told);
}

/// One that was beaten is gone; another keeps its wounds.
void move_roamers(WorldStage& stage, const BattleReport& report) {
    // The roamer just fought is booked first, with its remaining HP, and only then do the roamers
    // move on.
    if (report.wish.battle_type == BattleType::ROAMING && report.enemy.species > 0) {
        note_roam_battle_end(*stage.world.state, report.enemy.species, won_or_caught(report),
                             report.enemy.hp, report.enemy.dvs);
    }
    if (report.roamers_move) {
        advance_roaming(*stage.world.state, stage.data.encounters().roaming_maps(),
                        stage.world.random.schedule, stage.world.map->id());
    }
}

/// Who has grown enough to change now.
std::vector<EvolutionPlan> evolutions_after(WorldStage& stage, const BattleReport& report) {
    if (!stage.save() || !won_or_caught(report)) {
        return {};
    }
    const Gen2Rules rules = stage.world.rules ? *stage.world.rules : Gen2Rules();
    std::vector<int> grown = report.evolvable;
    // The burial comes after the evolution screen, so the fainted are still in the party here and
    // must be struck from the list, or one would evolve just before its grave. The list counts
    // battlers, hence the translation into a place in the save; a battler without a place stays
    // listed.
    if (losses_last(rules, report.wish)) {
        std::erase_if(grown, [&save = *stage.save()](int battler) {
            const int place = SaveBattleAdapter::save_party_index(save, battler);
            return place >= 0 && save.party[static_cast<std::size_t>(place)].hp <= 0;
        });
    }
    return SaveBattleAdapter::evolutions_after_battle(
        stage.data, rules, *stage.save(),
        {std::move(grown), stage.world.object_time_of_day, report.player_active});
}

void bury_the_lost(WorldStage& stage, const BattleReport& report) {
    Gen2SaveData* save = stage.save();
    if (!save || !stage.world.rules || !losses_last(*stage.world.rules, report.wish)) {
        return;
    }
    // Copied before reap takes the fallen out: bury_in_written_game finds them by their having
    // fainted, and could not if they were already gone.
    const std::vector<Gen2SaveMon> party = save->party;
    if (Gen2Brennock::reap(*save, Gen2Brennock::CAUSE_BATTLE, landmark_backup(stage.world))
            .empty()) {
        return;
    }
    // Asked after the burial, so the party is judged by who is left. The run's end is kept at
    // once; otherwise the party is kept, and while a script is busy the deaths go into the written
    // game as well.
    if (is_defeat(report) && run_ends_here(stage)) {
        keep_end_of_run(stage);
    } else {
        keep_party_with_script(stage, "loss");
        if (script_busy(stage.world)) {
            bury_in_written_game(stage, party);
        }
    }
    refresh_party(stage);
}

void look_after_the_party(WorldStage& stage, const FoughtBattle& fought) {
    const BattleReport& report = fought.report;
    // Whom somebody else caught to show how has no place.
    const bool placed = fought.caught.party_index >= 0 || fought.caught.box >= 0;
    // The name is given before the burial, since the catch is known by its index in the party, and
    // that shifts once somebody before it is taken out. A refused name is only noted.
    if (report.ok && report.outcome == BattleOutcome::CAUGHT && placed &&
        !fought.nickname.empty()) {
        if (const Result named =
                Capture::name_captured_mon(host_of(stage), fought.caught, fought.nickname);
            !named) {
            stage.note("Nickname refused: " + named.reason);
        }
    }
    bury_the_lost(stage, report);
    stage.world.encounters.brennock_area_open = -1;

    using Kind = BattleWish::Kind;
    const bool plays_on = report.wish.kind == Kind::WILD || report.wish.kind == Kind::TRAINER;
    if (stage.save() && won_or_caught(report) && plays_on) {
        give_vellrus_and_convert_berries(stage.data, *stage.world.state, *stage.save(),
                                         stage.encounter_random);
        keep_party_with_script(stage, "battle exit");
    }
}

/// How often a creature has evolved since it was of another species; STRANGER if it never was.
int stages_since(const GameData& data, int before, int species) {
    constexpr int STRANGER = 3;
    int stages = 0;
    // With a line A, B, C and A before: C leads back to B, then to A, which makes 2. The same
    // species gives 0, and one that is not met within three steps gives 3.
    for (; stages < STRANGER && species != before; ++stages) {
        species = Gen2WorldDayCare::pre_evolution(data, species);
    }
    return stages;
}

/// Who of a saved party has fallen since. Nothing may tell two creatures apart for certain, so each
/// stands for one of today's: the living find theirs first, since some of the fallen are buried
/// there already, and whoever has changed least before the others. Nobody loses experience.
std::vector<Gen2SaveMon*> fallen_in(const GameData& data, std::vector<Gen2SaveMon>& saved,
                                    const std::vector<Gen2SaveMon>& party) {
    // Whoever has evolved bears a new name, unless he was given one of his own.
    const auto given_name = [&data](const Gen2SaveMon& mon) {
        // A nickname equal to the species name counts as none. So one saved under its species name
        // still matches after evolving, while a name of its own must be the same on both sides.
        const bool given = mon.nickname != data.creatures().species(mon.species).name;
        return given ? std::string(mon.nickname) : std::string();
    };
    struct Pair {
        Gen2SaveMon* saved;
        const Gen2SaveMon* now;
        std::tuple<bool, bool, int, bool, std::int64_t> change;
    };
    std::vector<Pair> pairs;
    for (Gen2SaveMon& mon : saved) {
        for (const Gen2SaveMon& now : party) {
            if (now.dvs == mon.dvs && now.ot_id == mon.ot_id &&
                given_name(now) == given_name(mon)) {
                // The tuple is compared from the left, and false sorts before true. A living
                // candidate with 200 more experience, {false, false, 0, false, 200}, thus comes
                // before a fallen one with no change at all, {true, false, 0, false, 0}.
                pairs.push_back(
                    {&mon,
                     &now,
                     {has_fainted(now), now.exp < mon.exp,
                      stages_since(data, mon.species, now.species), now.moves != mon.moves,
                      std::abs(std::int64_t{now.exp} - mon.exp)}});
            }
        }
    }
    // Stable, so equal pairs keep the order of the saved party and the result does not vary.
    std::ranges::stable_sort(pairs, {}, &Pair::change);
    std::vector<Gen2SaveMon*> fallen;
    while (!pairs.empty()) {
        // A copy, because erase_if moves the elements that a reference would point to. Taking the
        // best pair removes every other pair of either creature, so each is used once; the pair
        // itself goes too, which ends the loop. With two saved twins, of whom one lives and one
        // fell, the living takes one and just the other is returned.
        const Pair found = pairs.front();
        if (has_fainted(*found.now)) {
            fallen.push_back(found.saved);
        }
        std::erase_if(pairs, [&found](const Pair& pair) {
            return pair.saved == found.saved || pair.now == found.now;
        });
    }
    return fallen;
}

/// Nothing if no script waited for the battle.
ScriptResults answer_script(WorldStage& stage, const BattleReport& report) {
    refresh_party(stage); // the script sees who was caught, and who is left
    const RuntimeRequest* request = pending_runtime_request(stage.world);
    // The cable room gets a plain answer without the outcome. Requests that are neither this nor a
    // battle or a catching lesson stay pending.
    if (request && request->as<requests::LinkRoom>()) {
        return complete_runtime_request(stage.world, RuntimeAnswer());
    }
    if (!request || (!request->as<requests::Battle>() && !request->as<requests::CatchTutorial>())) {
        return {};
    }
    RuntimeAnswer answer;
    // Copies only the Result part of the report; the fields of the battle follow one by one. A
    // battle that failed answers NONE, whatever outcome its report holds.
    static_cast<Result&>(answer) = report;
    answer.outcome = report.ok ? report.outcome : BattleOutcome::NONE;
    answer.battle_result = report.gen1_result;
    answer.recovery = report.recovery;
    return complete_runtime_request(stage.world, answer);
}

void count_link_battle(WorldStage& stage, BattleOutcome outcome) {
    const auto& partner = stage.world.state->link_transport.peer;
    if (partner && FightHabits::of(stage.data).partners_are_remembered) {
        Trades::record_link_battle(host_of(stage), partner->name, partner->id, outcome);
    }
}

/// Nobody in the party can go on, or all of them are buried by now, and the battle has told it. In
/// the professor's lab that costs nothing.
bool battle_blacked_out(const WorldStage& stage, bool lost) {
    const Gen2SaveData* save = stage.save();
    return ScreenHabits::of(stage.data).defeat_is_told_here && !stage.fight.order.can_lose &&
           stage.world.map->number != Gen1Layout::HOLLICKS_LAB &&
           (save ? !party_has_fit_mon(*save) && (lost || !save->party.empty()) : lost);
}

void leave_battle(WorldStage& stage, const FoughtBattle& fought) {
    const BattleReport& report = fought.report;
    Overworld& world = stage.world;
    // Has to come first: the questions below about the run and the blackout go by the party after
    // the burial.
    look_after_the_party(stage, fought);
    if (FightHabits::of(stage.data).battles_bring_quiet) {
        arm_wild_encounter_cooldown(world, true);
    }
    if (report.wish.kind == BattleWish::Kind::LINK || report.gen1_result == 0) {
        companion_battle_ended(world, world.party && world.party->companion.alive);
    }

    const bool lost = report.ok && report.outcome == BattleOutcome::LOST;
    // The script is left without its answer here, since the run is over. If the battle has already
    // told of the defeat, the path goes on to finish_whiteout below, which shows no second text.
    if (is_defeat(report) && run_ends_here(stage) && !battle_blacked_out(stage, lost)) {
        start_whiteout(stage); // also where a script would have gone on after a defeat
        return;
    }
    const ScriptResults results = answer_script(stage, report);
    if (results.empty()) {
        reload_current_map(world);
        show_current_map(stage);
        if (fought.contest_mon) {
            world.state->set(&WorldValues::contest_mon, *fought.contest_mon);
        }
    }
    // Asked again, as the answer to the script may have changed the party or the map.
    if (battle_blacked_out(stage, lost)) {
        world.gen1_scripts->note_blackout(world);
        finish_whiteout(stage);
        return;
    }
    // A script that waited deals with the defeat itself; only without one does the loss lead to a
    // whiteout here.
    if (results.empty() && lost) {
        start_whiteout(stage);
        return;
    }
    if (!tells_of<events::BattleMapReload>(results)) {
        play_map_music(stage); // a script that goes on may have a song of its own
    }
    if (!results.empty()) {
        show_script_results(stage, results);
    }
    if (battle_under_way(stage)) {
        return; // the script has begun the next one
    }
    if (report.wish.kind == BattleWish::Kind::TRAINER) {
        stage.fight.moms_choice = stage.encounter_random.draw();
    }
    refresh_party(stage);
}

} // namespace

void bury_in_written_game(WorldStage& stage, const std::vector<Gen2SaveMon>& party) {
    change_written_game(stage, "loss", [&](Gen2SaveData& written) {
        for (Gen2SaveMon* mon : fallen_in(stage.data, written.party, party)) {
            // With no HP left they are what the reap below looks for. fallen_in returns pointers
            // into written.party, so nobody may be taken out before this loop is done.
            mon->hp = 0;
        }
        const int landmark = landmark_backup(stage.world);
        const bool lost =
            !Gen2Brennock::reap(written, Gen2Brennock::CAUSE_BATTLE, landmark).empty();
        // Judged by the party as it is now, not by the written one, which may still hold creatures
        // that have been given away or boxed since. Eggs do not count, so a party of eggs or an
        // empty one is over.
        const bool over = std::ranges::none_of(
            party, [](const Gen2SaveMon& mon) { return !mon.is_egg && mon.hp > 0; });
        if (over && !bug_contest_active(stage.world) && !written.brennock.run_over()) {
            written.brennock.end_run(landmark, stage.world.time.day);
            return true;
        }
        return lost;
    });
}

void end_battle(WorldStage& stage, FoughtBattle fought) {
    // A reference into fought, so a defeat put in its place below is also what leave_battle gets
    // to see.
    BattleReport& report = fought.report;
    Overworld& world = stage.world;
    if (lost_unfought(stage, report)) {
        report = unfought_defeat(stage);
    }
    if (FightHabits::of(stage.data).menus_begin_anew) {
        world.menus.forget_after_battle();
    }
    if (report.ok) {
        stage.fight.last_outcome = report.outcome;
        stage.fight.last_enemy_level = report.enemy.level;
        tell_companion_of(stage, fought.log);
        move_roamers(stage, report);
        credit(*world.state, report.earned);
    } else {
        stage.note("No battle: " + report.reason);
        // A trainer whose fight could not begin is told to look away, with the reason.
        if (stage.fight.order.wish.kind == BattleWish::Kind::TRAINER) {
            look_away(world, stage.fight.order.opponent, report.reason);
        }
    }
    refresh_party(stage);
    // Sent before leave_battle, which may take the player elsewhere, so the event names the map of
    // the battle.
    stage.services.mods.of<WorldMods>().battle_ended(ended_event(report, map_id(world)));
    stage.redraw = true;
    if (report.ok && report.wish.kind == BattleWish::Kind::LINK) {
        count_link_battle(stage, report.outcome);
        show_link_result(stage, fought, [&stage, fought] { leave_battle(stage, fought); });
        return;
    }
    // Worked out before fought moves into the callback; after that, report must not be read. The
    // callback owns its copy because the screen outlasts this call, and stage must outlive both.
    std::vector<EvolutionPlan> plans = evolutions_after(stage, report);
    show_evolutions(stage, std::move(plans),
                    [&stage, fought = std::move(fought)] { leave_battle(stage, fought); });
}

} // namespace tavrel
