/*
 * Carries a script battle from its setup to its result. prepare_battle stores the setup in the
 * run, fight sends it off as a request, and end_battle turns the outcome into the script value,
 * staged changes and events. In between, close_battle moves the setup to last_battle, from which
 * prepared_battle can bring it back for another fight.
 */
#include "game/world/script/deeds/battles.h"

#include <utility>

#include "game/core/fields.h"
#include "game/world/script/deeds/tower.h"

namespace tavrel {

namespace {

enum BattleResult : int { WIN, LOSE, DRAW }; ///< what scripts compare with

void end_battle(ScriptRun& run, const RuntimeRequest& request, const RuntimeAnswer& answer) {
    // Refers to the setup in the request and not to run.battle, which close_battle resets before
    // the outcome is looked at.
    const BattleSetup& fought = request.as<requests::Battle>()->setup;
    const bool tower = fought.kind == BattleSetup::Kind::TOWER;
    close_battle(run);
    switch (answer.outcome) {
        case BattleOutcome::WON:
            run.value = WIN;
            // A tower victory goes to the tower's count and leaves just_battled alone.
            if (tower) {
                count_tower_victory(run);
            } else {
                run.staged.just_battled = true;
            }
            run.emit(events::BattleCompleted{answer.outcome});
            return;
        case BattleOutcome::RAN:
            run.value = DRAW;
            run.staged.just_battled = true;
            run.emit(events::BattleCompleted{answer.outcome});
            return;
        case BattleOutcome::CAUGHT:
            run.value = WIN;
            run.emit(events::BattleCaptured{});
            return;
        case BattleOutcome::LOST:
            run.emit(events::BattleLost{.can_lose = fought.can_lose, .battle_tower = tower});
            // A battle that may be lost gives LOSE and the script goes on. Any other defeat needs
            // a recovery that worked, or the run fails.
            if (tower || fought.can_lose) {
                run.value = LOSE;
                run.tower_opponent.reset();
            } else if (answer.recovery && answer.recovery->ok) {
                run.emit(events::Blackout{*answer.recovery});
                run.recover(*answer.recovery);
            } else {
                run.fail("battle_recovery_failed");
            }
            return;
        case BattleOutcome::NONE:
            return run.fail("invalid_battle_outcome");
        case BattleOutcome::CANCELLED:
            return run.fail("battle_cancelled");
    }
}

} // namespace

void prepare_battle(ScriptRun& run, BattleSetup setup) {
    // battle_type stays set here, so it also applies to a setup that replaces this one before
    // close_battle.
    if (run.battle_type) {
        setup.set_type(*run.battle_type);
    }
    // Goes over the two texts as pointers to members. One already set in run.battle replaces that
    // of the new setup; otherwise the setup keeps its own.
    for (const auto text : {&BattleSetup::win_text, &BattleSetup::loss_text}) {
        if (run.battle.*text) {
            setup.*text = run.battle.*text;
        }
    }
    run.battle = std::move(setup);
    run.emit(events::BattleSetupChanged{run.battle.to_record()});
}

const BattleSetup& prepared_battle(ScriptRun& run) {
    using Kind = BattleSetup::Kind;
    if (run.battle.kind == Kind::NONE && run.last_battle.kind != Kind::NONE) {
        prepare_battle(run, run.last_battle);
    }
    return run.battle;
}

void close_battle(ScriptRun& run) {
    // Has to be saved first, because the fresh setup takes its two texts from it. Everything else
    // goes back to its default.
    run.last_battle = run.battle;
    run.battle = {.win_text = run.last_battle.win_text, .loss_text = run.last_battle.loss_text};
    run.battle_type.reset();
}

void fight(ScriptRun& run) {
    // A copy, so that the spoken lines go into the request and run.battle keeps just their places.
    // A text without a place gives an empty line.
    BattleSetup setup = run.battle;
    if (setup.kind == BattleSetup::Kind::TRAINER) { // nobody wild says anything
        const auto line_at = [&run](const std::optional<BankedAddress>& place) {
            return place ? run.text_at(*place).text : std::string();
        };
        setup.win_line = line_at(setup.win_text);
        setup.loss_line = line_at(setup.loss_text);
    }
    run.ask_game(requests::Battle{std::move(setup)}, 0, end_battle);
}

} // namespace tavrel
