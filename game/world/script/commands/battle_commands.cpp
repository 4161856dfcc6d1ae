/*
 * Script commands that prepare battles, start them and deal with the trainer met. The load
 * commands hand a setup to `prepare_battle`, `winlosstext` puts other texts into `run.battle`, and
 * `startbattle` passes control to `fight`. A setup must therefore be loaded before `startbattle`
 * or `catchtutorial`, which otherwise fail the run. The trainer commands work on the trainer that
 * the request names, not on operands.
 */
#include <algorithm>

#include "game/core/numbers.h"
#include "game/gen2/layout/creatures/trainers.h"
#include "game/world/script/command_table.h"
#include "game/world/script/deeds/battles.h"

namespace tavrel {

namespace {

using Run = ScriptRun;
using Command = ScriptCommand;

/// A text of the trainer's; without a bank of its own it lies with the map's events.
BankedAddress trainer_text(const Run& run, BankedAddress text) {
    // A text {0, 900} in a request from bank 5 becomes {5, 900}; a text {7, 900} stays as it is.
    return {text.bank > 0 ? text.bank : run.request->bank, text.address};
}

// Does nothing when the request names no trainer.
void load_met_trainer(Run& run, const Command&) {
    const std::optional<ScriptTrainer>& trainer = run.request->trainer;
    if (trainer) {
        prepare_battle(run, {.kind = BattleSetup::Kind::TRAINER,
                             .trainer_group = trainer->trainer_group,
                             .trainer_id = std::max(trainer->trainer_id - 1, 0),
                             .trainer_flag = trainer->event_flag,
                             .win_text = trainer_text(run, trainer->win_text),
                             .loss_text = trainer_text(run, trainer->loss_text)});
    }
}

/// What he says before the battle, when he is beaten, and when he has won.
void say_trainer_text(Run& run, const Command& command) {
    const std::optional<ScriptTrainer>& trainer = run.request->trainer;
    if (!trainer) {
        return;
    }
    const BankedAddress texts[] = {trainer->seen_text, trainer->win_text, trainer->loss_text};
    // A negative value turns into a huge index, so the one bound below rejects it too. Value 1
    // picks the text for the beaten trainer.
    const auto which = static_cast<std::size_t>(command.value);
    if (which < std::size(texts) && texts[which].address > 0) {
        const BankedAddress text = trainer_text(run, texts[which]);
        run.show_text(text.bank, text.address);
    }
}

void load_trainer(Run& run, const Command& command) {
    // Must come before the setup is prepared, so that a type from earlier does not apply to this
    // trainer.
    run.battle_type.reset();
    // Rivals fight under the name kept in the run; others pass an empty one.
    const bool rival = is_one_of(command.trainer_group, Gen2Layout::RIVAL_CLASSES);
    prepare_battle(run, {.kind = BattleSetup::Kind::TRAINER,
                         .trainer_group = command.trainer_group,
                         .trainer_id = std::max(command.trainer_id - 1, 0),
                         .trainer_name = rival ? run.rival_name : ""});
}

void start_battle(Run& run, const Command&) {
    if (prepared_battle(run).kind == BattleSetup::Kind::NONE) {
        run.fail("battle_setup_missing");
    } else {
        fight(run);
    }
}

/// Somebody shows how to catch a wild creature.
void catch_tutorial(Run& run, const Command& command) {
    if (prepared_battle(run).kind != BattleSetup::Kind::WILD) {
        return run.fail("tutorial_battle_setup_missing");
    }
    // A copy, so the tutorial settings do not stay in `run.battle`.
    BattleSetup lesson = run.battle;
    lesson.tutorial = true;
    lesson.battle_type = command.value;
    lesson.can_lose = false;
    run.ask_game(requests::CatchTutorial{std::move(lesson)}, 0,
                 [](Run& r, const RuntimeRequest&, const RuntimeAnswer& answer) {
                     // Closed before the outcome is looked at, so the battle is also over when the
                     // run fails.
                     close_battle(r);
                     if (answer.outcome != BattleOutcome::CAUGHT) {
                         return r.fail("invalid_catch_tutorial_outcome");
                     }
                     // Scripts can branch on this with `iftrue`.
                     r.value = 1;
                     r.emit(events::CatchTutorialCompleted{});
                     r.change_map(events::BattleMapReload{.tutorial = true});
                 });
}

void trainer_flag(Run& run, const Command& command) {
    enum { CLEAR, SET, CHECK };
    // Without a trainer the flag of the request itself is meant.
    const int flag =
        run.request->trainer ? run.request->trainer->event_flag : run.request->event_flag;
    switch (command.value) {
        case CLEAR:
        case SET:
            if (flag >= 0) { // some trainers never count as beaten
                // The change goes to the staged flags of the run.
                run.staged.event_flags.set(flag, command.value == SET);
            }
            break;
        case CHECK:
            run.value = run.event_flag(flag);
            break;
        default:
            return run.fail("unsupported_trainer_flag_action", {{"action", command.value}});
    }
    // After CLEAR and SET the event carries the script value as it was, since CHECK alone writes
    // it. An unknown action returns before this and emits nothing.
    run.emit(events::TrainerFlagAction{command.value, flag, run.value});
}

// `randomwildmon` has an empty handler, as a name without a row would fail the run.
constexpr CommandRow BATTLE_COMMANDS[] = {
    {"loadzumbreldata",
     [](Run& run, const Command&) {
         prepare_battle(run, {.kind = BattleSetup::Kind::WILD, .mirelk = 25, .level = 5});
     }},
    {"loadwildmon",
     [](Run& run, const Command& c) {
         prepare_battle(run,
                        {.kind = BattleSetup::Kind::WILD, .mirelk = c.mirelk, .level = c.level});
     }},
    {"loadtemptrainer", load_met_trainer},
    {"loadtrainer", load_trainer},
    {"randomwildmon", [](Run&, const Command&) {}},
    {"winlosstext",
     [](Run& run, const Command& c) {
         // These addresses lie in the bank of the running script, unlike a trainer's own texts,
         // which fall back to the bank of the request.
         run.battle.win_text = {run.bank(), c.win_address};
         run.battle.loss_text = {run.bank(), c.loss_address};
     }},
    {"startbattle", start_battle},
    {"catchtutorial", catch_tutorial},
    {"reloadmapafterbattle",
     [](Run& run, const Command&) { run.change_map(events::BattleMapReload{}); }},
    {"trainertext", say_trainer_text},
    {"trainerflagaction", trainer_flag},
};

} // namespace

std::span<const CommandRow> script_table::battles() {
    return BATTLE_COMMANDS;
}

} // namespace tavrel
