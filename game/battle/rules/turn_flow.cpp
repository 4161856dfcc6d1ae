/*
 * Carries a turn from two chosen actions to its last event. take_actions opens the turn, deals
 * with blocked switches and running, lets plan_turn store the choices and the order in
 * battle.pending_turn, and hands over to resume_turn. That runs one side after the other and then
 * the end of the turn. Since all progress is kept in the pending turn, a baton pass or a Mimic can
 * stop it midway, and resume_turn later goes on from the same place.
 */
#include "game/battle/rules/turn_flow.h"

#include "game/battle/ai/gen1_trainer_ai.h"
#include "game/battle/ai/trainer_ai.h"
#include "game/battle/moves/gen2_turn.h"
#include "game/battle/moves/move_execution.h"
#include "game/battle/rules/action_order.h"
#include "game/battle/rules/battle_experience.h"
#include "game/battle/rules/battle_habits.h"
#include "game/battle/rules/battle_items.h"
#include "game/battle/rules/entrances.h"
#include "game/battle/rules/escape.h"
#include "game/battle/rules/fainting.h"
#include "game/battle/rules/questions.h"
#include "game/battle/rules/residuals.h"
#include "game/data/game_data.h"

namespace tavrel {

namespace {

using namespace Gen2MoveEffect;

constexpr int NOT_A_MOVE = -1;

BattleEvent over(const Battle& battle) {
    return {.type = BattleEventType::OVER, .winner = battle.winner(), .fled = battle.has_fled()};
}

void report_blocked_switch(Battle& battle, BattleEvents& events) {
    const BattleMon& mon = battle.player();
    events.push_back({.type = BattleEventType::SWITCH_BLOCKED,
                      .side = Side::PLAYER,
                      .index = battle.party(Side::PLAYER).active,
                      .species = mon.species,
                      .name = mon.display_name()});
}

/// Decides for both sides what they will do and who goes first.
void plan_turn(Battle& battle, const BattleAction& player, const BattleAction& enemy) {
    PendingTurn turn;
    turn.actions = {player, enemy};
    for (const Side side : SIDES) {
        const BattleAction& action = turn.actions[side];
        // Settled before the counters below are reset, because move_for reads the Bide and Rage
        // states that the reset may clear. The choice is kept so that move_to_run can tell later
        // what has changed.
        turn.chosen[side] = action.is_move() ? move_for(battle, side, action.slot) : STRUGGLE_MOVE;
        if (action.is_move()) {
            battle.side(side).selected_move = turn.chosen[side];
        }
        // Anything but a move passes NOT_A_MOVE, which breaks every chain: a switch or an item
        // ends Bide, Rage and a row of Protects.
        reset_action_counters(
            battle.mon(side),
            action.is_move() ? battle.data.moves().move(turn.chosen[side]).effect : NOT_A_MOVE);
    }
    turn.acting = action_order(battle, turn.chosen, turn.actions);
    battle.enemy_goes_first = turn.acting[0] == Side::ENEMY;
    // A mark left from the turn before would make run_move skip this side's move.
    battle.pursuit_spent = Side::NONE;
    battle.pending_turn = turn;
}

/// What both sides still do when the turn has been going on for a while: a move that has lost its
/// last PP meanwhile is tried all the same.
int move_to_run(const Battle& battle, Side side, int slot) {
    const int move = move_for(battle, side, slot);
    // Struggling now without having planned to means that the PP went in between. If move 5 was
    // planned and its PP are gone, move_for says STRUGGLE_MOVE while the plan still says 5, so the
    // move in the slot is used.
    const bool lost_meanwhile =
        move == STRUGGLE_MOVE && battle.pending_turn->chosen[side] != STRUGGLE_MOVE;
    const int known = battle.mon(side).move_at(slot);
    return lost_meanwhile && known != 0 ? known : move;
}

/// Tells of battlers that have fainted since then without anybody saying so.
void tell_of_the_fallen(Battle& battle, std::size_t since, BattleEvents& events) {
    for (const Side who : SIDES) {
        // Looks only at events from `since` on. An earlier faint in the same list may belong to a
        // battler that has been replaced.
        const bool told =
            std::any_of(events.begin() + static_cast<std::ptrdiff_t>(since), events.end(),
                        [who](const BattleEvent& event) {
                            return event.type == BattleEventType::FAINTED && event.side == who;
                        });
        if (battle.mon(who).is_fainted() && !told) {
            note_faint(battle, who, events);
        }
    }
}

void act(Battle& battle, Side side, int slot, int move, BattleEvents& events) {
    // An index, since use_move appends to the events and an iterator might not survive that.
    const std::size_t since = events.size();
    use_move(battle, side, slot, move, events);
    tell_of_the_fallen(battle, since, events);
}

void run_move(Battle& battle, Side side, const BattleAction& action, BattleEvents& events) {
    // This side has already struck at a leaving foe in strike_before_switch, and that was its move
    // for the turn.
    if (battle.pursuit_spent == side) {
        return;
    }
    // Asked again at the moment of acting, as the foe may have set an encore earlier in this turn.
    const int slot = effective_slot(battle, side, action.slot);
    if (side == Side::ENEMY) {
        ++battle.gen1_enemy_moves;
    }
    act(battle, side, slot, move_to_run(battle, side, slot), events);
}

// Takes the action as a copy, so that writing to the pending turn meanwhile cannot change what is
// being run.
void run_action(Battle& battle, Side side, const BattleAction action, BattleEvents& events) {
    if (action.spent) {
        return;
    }
    switch (action.type) {
        case BattleAction::Type::SWITCH:
            send_out(battle, side, action.index, events);
            break;
        case BattleAction::Type::ITEM:
            if (side == Side::ENEMY) { // the player's has been applied from the bag
                use_trainer_item(battle, side, action.item, events);
            }
            break;
        case BattleAction::Type::MOVE:
            run_move(battle, side, action, events);
            break;
        // The player's attempt was made in take_actions. One that failed only costs the action.
        case BattleAction::Type::RUN:
            break;
    }
}

/// A trainer who weighs what to do may switch or use an item instead, and does so at once.
void ask_trainer(Battle& battle, BattleEvents& events) {
    BattleAction& action = battle.pending_turn->actions[Side::ENEMY];
    if (!action.ai_item_switch) {
        return;
    }
    const int flags = *action.ai_item_switch;
    // Emptied before choosing, so he is asked once a turn although both resume_turn and run_side
    // come here.
    action.ai_item_switch.reset();
    const BattleAction instead =
        Gen2BattleAI::choose_action(battle, flags, action.slot, battle.random);
    if (instead.is_move()) {
        return;
    }
    action = instead; // a move that strikes leavers asks what he does
    run_action(battle, Side::ENEMY, instead, events);
    // He keeps his place in the order: run_side passes over the action itself but still closes the
    // bracket and deals the wounds that follow it.
    action.spent = true;
}

/// A trainer with a routine replaces only what is still to be done.
void ask_routine(Battle& battle) {
    BattleAction& action = battle.pending_turn->actions[Side::ENEMY];
    // ask_trainer may have put a switch or an item here already; that stays.
    if (!battle.habits.trainers_have_routines || !action.is_move()) {
        return;
    }
    if (const auto instead = Gen1TrainerAI::trainer_action(battle, battle.random)) {
        action = *instead;
        action.trainer_ai = true;
    }
}

/// Protection and bonds last while the other side acts.
bool is_bracketed(const Battle& battle, Side side) {
    // An enemy who switches or uses an item leaves the player's protection and both bonds as they
    // are. For the player every action counts.
    const BattleAction& action = battle.pending_turn->actions[side];
    return side == Side::PLAYER || action.is_move();
}

// A battler's own bond ends when it acts again, so it covers the foe's actions since the last
// time.
void open_bracket(Battle& battle, Side side) {
    if (is_bracketed(battle, side)) {
        battle.mon(side).clear(Gen2Substatus::DESTINY_BOND);
    }
}

// Whatever the opponent put up has now met this side's action. If the player protects first, it is
// the end of the enemy's move that takes the protection down.
void close_bracket(Battle& battle, Side side) {
    if (is_bracketed(battle, side)) {
        battle.mon(opponent_of(side))
            .clear(Gen2Substatus::PROTECT | Gen2Substatus::ENDURE | Gen2Substatus::DESTINY_BOND);
    }
}

bool someone_fainted(const Battle& battle) {
    return battle.mon(Side::PLAYER).is_fainted() || battle.mon(Side::ENEMY).is_fainted();
}

// Skips end_turn altogether: no experience, no weather, no counts. Resetting also destroys the
// turn that callers hold a reference to, so they have to return at once.
void end_early(Battle& battle, BattleEvents& events) {
    battle.pending_turn.reset();
    events.push_back(over(battle));
}

/// Foreseen attacks that are due strike whoever stands there now.
void tick_future_sight(Battle& battle, BattleEvents& events) {
    for (const Side side : SIDES) {
        FutureSight& foreseen = battle.side(side).future_sight;
        // 0 means that nothing is foreseen. The strike comes when the count drops to 1, so a count
        // of 4 goes 3, 2, 1 and strikes on the third tick.
        if (foreseen.count == 0 || --foreseen.count != 1) {
            continue;
        }
        // With a battler down the attack is lost, not put off, because the count is cleared below
        // either way.
        if (!someone_fainted(battle)) {
            const std::size_t since = events.size();
            events.push_back({.type = BattleEventType::FUTURE_SIGHT_HIT,
                              .side = side,
                              .target = opponent_of(side)});
            Gen2Turn turn(battle, side, -1, foreseen.move, events);
            if (turn.move->number != 0) {
                run_move_effect(turn);
            }
            tell_of_the_fallen(battle, since, events); // whoever would not obey may strike itself
        }
        foreseen.count = 0; // also when the battler would not obey
    }
}

void end_turn(Battle& battle, BattleEvents& events) {
    // Experience is given after each step, not once at the end. `scanned` carries the place in the
    // events from one call to the next, so that a faint already dealt with is not paid for again.
    std::size_t scanned = award_experience(battle, events, 0);
    for (const auto tick : {tick_future_sight, tick_weather, tick_traps, tick_perish_song}) {
        if (battle.is_over()) {
            break;
        }
        tick(battle, events);
        scanned = award_experience(battle, events, scanned);
    }
    // Asked anew, as the last tick may have decided the battle. OVER is pushed after everything
    // else.
    if (!battle.is_over()) {
        tick_held_items(battle, events);
        tick_encores(battle, events);
    }
    if (battle.is_over()) {
        events.push_back(over(battle));
    }
}

/// False when a question stops the turn or the battle has ended.
bool run_side(Battle& battle, Side side, BattleEvents& events) {
    PendingTurn& turn = *battle.pending_turn;
    // Already set when a question stopped this side and has been answered. The action is then not
    // run again, only what follows it.
    if (!turn.acted) {
        if (side == Side::ENEMY) {
            if (wild_enemy_flees(battle, turn.actions[side], events)) {
                end_early(battle, events);
                return false;
            }
            ask_trainer(battle, events);
            ask_routine(battle);
        }
        open_bracket(battle, side);
        turn.acted = true;
        run_action(battle, side, turn.actions[side], events);
        // Leaves `acted` set and the index where it is, so that the next resume_turn comes back to
        // this side.
        if (battle.pending_baton_pass != Side::NONE || battle.pending_mimic) {
            return false;
        }
    }
    turn.acted = false;
    close_bracket(battle, side);
    // Whoever was forced out ends the battle here, before burn or poison could still fell someone.
    if (battle.was_forced_out()) {
        end_early(battle, events);
        return false;
    }
    hurt_after_action(battle, side, events);
    return true;
}

} // namespace

BattleEvents begin_turn(Battle& battle) {
    BattleEvents events;
    // The flag makes a second call harmless, so the opening may be run before the actions are
    // known. take_actions calls it in any case.
    if (battle.turn_begun || battle.is_over()) {
        return events;
    }
    battle.turn_begun = true;
    use_berserk_genes(battle, events);
    // Under this habit a recharging player keeps the flinch marks of both sides for another turn.
    if (!battle.habits.flinches_outlive_recharging ||
        !battle.player().has(Gen2Substatus::RECHARGING)) {
        for (const Side side : SIDES) {
            battle.mon(side).clear(Gen2Substatus::FLINCHED);
        }
    }
    return events;
}

BattleEvents take_actions(Battle& battle, const BattleAction& player, const BattleAction& enemy) {
    if (battle.is_over() || has_open_question(battle)) {
        return {};
    }
    BattleEvents events = begin_turn(battle);
    // Costs no turn: nothing has been planned, and turn_begun stays set so that the next try does
    // not open the turn twice.
    if (player.is_switch() && switch_blocked(battle)) {
        report_blocked_switch(battle, events);
        return events;
    }
    battle.reset_damage_taken();
    for (const Side side : SIDES) {
        battle.side(side).just_got_frozen = false;
    }
    if (player.is_run()) {
        const RunOutcome outcome = attempt_run(battle, events);
        if (outcome == RunOutcome::FLED) {
            events.push_back(over(battle));
        }
        // Only a failed attempt goes on, and the enemy then acts against a player who does
        // nothing. Any other outcome leaves the turn unspent.
        if (outcome != RunOutcome::FAILED) {
            return events;
        }
    }
    battle.turn_begun = false;
    // Choosing to fight sets the failed attempts to flee back to 0. Items and switches leave them
    // standing.
    if (player.is_move()) {
        fight_chosen(battle);
    }
    plan_turn(battle, player, enemy);
    resume_turn(battle, events);
    return events;
}

void resume_turn(Battle& battle, BattleEvents& events) {
    if (!battle.pending_turn) {
        return;
    }
    PendingTurn& turn = *battle.pending_turn;
    // When the player goes first, the trainer still decides now, so his switch or item comes
    // before the player's move. When he goes first himself, run_side asks him.
    if (turn.acting[0] == Side::PLAYER) {
        ask_trainer(battle, events);
    }
    // A faint takes away the action of whoever has not acted yet. A side that was stopped by a
    // question has acted and still has to be finished, faint or not.
    for (; turn.index < 2 && (turn.acted || !someone_fainted(battle)); ++turn.index) {
        if (!run_side(battle, turn.acting[turn.index], events)) {
            return;
        }
    }
    battle.pending_turn.reset();
    end_turn(battle, events);
}

void fight_chosen(Battle& battle) {
    battle.flee_attempts = 0;
}

int effective_slot(const Battle& battle, Side side, int slot) {
    const int encored = battle.mon(side).encored_slot;
    return encored >= 0 ? encored : slot;
}

// What binds a battler comes before what was picked, and the first state that applies wins: a
// charged move beats Bide, Bide beats Rollout. The slot matters only when none of them holds.
int move_for(const Battle& battle, Side side, int slot) {
    const BattleMon& mon = battle.mon(side);
    if (mon.charged_move != 0) {
        return mon.charged_move;
    }
    if (mon.has(Gen2Substatus::BIDE)) {
        return mon.bide_move;
    }
    if (mon.has(Gen2Substatus::ROLLOUT)) {
        return mon.rollout_move;
    }
    if (mon.has(Gen2Substatus::RAMPAGING)) {
        return mon.rampage_move;
    }
    if (const int trapping = battle.gen1_trapping_move(side); trapping != 0) {
        return trapping;
    }
    if (battle.habits.raging_never_ends && mon.has(Gen2Substatus::RAGE)) {
        return mon.rage_move;
    }
    slot = effective_slot(battle, side, slot);
    // An encored slot is taken without asking can_use; a free choice that cannot be used becomes
    // Struggle.
    if (mon.encored_slot >= 0 && mon.has_slot(slot)) {
        return mon.move_at(slot);
    }
    return mon.can_use(slot) ? mon.move_at(slot) : STRUGGLE_MOVE;
}

bool player_menu_skipped(const Battle& battle) {
    const BattleMon& mon = battle.mon(Side::PLAYER);
    // The habit adds further substatus bits to the mask, so each rule set names its own states
    // that go on without asking.
    return mon.charged_move != 0 || mon.has(Gen2Substatus::RECHARGING | Gen2Substatus::RAMPAGING |
                                            battle.habits.goes_on_unasked);
}

bool player_move_menu_skipped(const Battle& battle) {
    const BattleMon& mon = battle.mon(Side::PLAYER);
    // A pick would change nothing: move_for answers with the Bide move, and an encore puts its own
    // slot in place of the chosen one.
    if (mon.has(Gen2Substatus::BIDE) || mon.encored_slot >= 0) {
        return true;
    }
    // Being held counts from either end here, whether the player traps the foe or is trapped.
    return battle.habits.helpless_choose_no_move &&
           (Gen2Status::has(mon.status, Gen2Status::SLEEP_MASK | Gen2Status::FREEZE) ||
            battle.gen1_trapping_move(Side::PLAYER) != 0 ||
            battle.gen1_trapping_move(Side::ENEMY) != 0);
}

void reset_action_counters(BattleMon& mon, int effect) {
    if (effect != FURY_CUTTER) {
        mon.fury_cutter_count = 0;
    }
    // Protect and Endure share one count, so using them in turn does not start it afresh.
    if (effect != PROTECT && effect != ENDURE) {
        mon.protect_count = 0;
    }
    if (effect != BIDE) {
        mon.clear(Gen2Substatus::BIDE);
        mon.bide_turns = mon.bide_damage = mon.bide_move = 0;
    }
    if (effect != RAGE) {
        mon.clear(Gen2Substatus::RAGE);
        mon.rage_count = 0;
    }
}

void strike_before_switch(Battle& battle, Side leaving, BattleEvents& events) {
    const Side striker = opponent_of(leaving);
    // Without a turn under way, or when the foe has chosen something other than a move, nobody
    // strikes.
    if (!battle.pending_turn || !battle.pending_turn->actions[striker].is_move()) {
        return;
    }
    const int slot = effective_slot(battle, striker, battle.pending_turn->actions[striker].slot);
    const int move = move_for(battle, striker, slot);
    if (battle.data.moves().move(move).effect != PURSUIT) {
        return;
    }
    // Set only around the strike, so that the move can tell a leaving target from one that stays.
    // Left standing, it would mark later moves as well.
    battle.pursued = leaving;
    act(battle, striker, slot, move, events);
    battle.pursued = Side::NONE;
    battle.pursuit_spent = striker;
}

} // namespace tavrel
