/*
 * Carries a chosen move from the first question, whether the battler can act, to the last step of
 * its effect. use_move builds the turn, settles whether the move is a continuation, runs the
 * status checks and hands over to run_move_effect, which fetches the steps from the registry and
 * runs them one by one. Steps steer the walk by what they leave in the turn: an end, a step to
 * skip to, a wish to loop, or the number of another move to call. Such a move gets a turn of its
 * own and walks the same way, one level deeper.
 */
#include "game/battle/moves/move_execution.h"

#include "game/battle/moves/effect_commands.h"
#include "game/battle/rules/battle_habits.h"
#include "game/data/game_data.h"

namespace tavrel {

namespace {

constexpr int MAX_DEPTH = 16;

/// More than any move needs; a mod's step could ask for ever.
constexpr int MAX_LOOPS = 64;

/// The battler goes on with what it began.
bool is_locked_into(const Battle& battle, Side side, int move_number) {
    using namespace Gen2Substatus;
    const BattleMon& mon = battle.mon(side);
    // Zero is ruled out first: cancel_long_move leaves charged_move at 0, so an empty move would
    // otherwise match it.
    return move_number != 0 &&
           (mon.charged_move == move_number || mon.has(ROLLOUT | RAMPAGING | BIDE) ||
            battle.gen1_trapping_move(side) == move_number ||
            (battle.habits.raging_never_ends && mon.has(RAGE)));
}

/// Nobody fights a ghost, nor does it. A sleeping or frozen battler has other worries.
bool ghost_holds_back(Gen2Turn& turn) {
    if (!turn.battle.gen1_ghost) {
        return false;
    }
    const bool player_acts = turn.side == Side::PLAYER;
    if (player_acts &&
        Gen2Status::has(turn.attacker().status, Gen2Status::SLEEP_MASK | Gen2Status::FREEZE)) {
        return false;
    }
    turn.emit({.type = BattleEventType::CANNOT_MOVE,
               .reason = player_acts ? BattleReason::SCARED : BattleReason::GET_OUT});
    // The turn is not marked as ended here, so the caller has to stop by itself.
    return true;
}

/// Where the next hit begins: the last such step up to this one; nothing if there is none.
std::optional<std::size_t> loop_start(std::span<const EffectCommand> sequence, std::size_t last,
                                      EffectCommand start) {
    // The test comes before the decrement, so the unsigned index reaches 0 and stops there: from
    // last = 2 it looks at 2, 1 and 0.
    for (std::size_t place = last + 1; place-- > 0;) {
        if (sequence[place] == start) {
            return place;
        }
    }
    return std::nullopt;
}

// The engine is asked first, so a mod's step runs when the engine does not know the command. One
// that neither knows does nothing.
void run_command(EffectCommand command, Gen2Turn& turn) {
    if (!run_engine_command(command, turn)) {
        turn.battle.hooks.effects.run_registered_command(command, turn);
    }
}

void run_called_move(Gen2Turn& calling, int depth) {
    Gen2Turn turn(calling.battle, calling.side, -1, calling.called_move_number, calling.events);
    if (depth >= MAX_DEPTH || turn.move->number == 0) {
        calling.fail();
        return;
    }
    // Set before the walk, because do_turn then takes no PP and counts no turn, and used_move_text
    // leaves the user's last move alone.
    turn.called = true;
    turn.battle.battle_anim_param = 0;
    run_move_effect(turn, depth + 1);
}

} // namespace

void use_move(Battle& battle, Side side, int slot, int move_number, BattleEvents& events) {
    Gen2Turn turn(battle, side, slot, move_number, events);
    if (turn.move->number == 0) {
        return;
    }
    battle.battle_anim_param = 0;
    // Has to precede the status checks, which may clear the very flags that it reads.
    turn.locked = is_locked_into(battle, side, move_number);
    if (ghost_holds_back(turn)) {
        return;
    }
    run_command("checkstatus"_command, turn);
    run_move_effect(turn);
}

void run_move_effect(Gen2Turn& turn, int depth) {
    if (turn.ended) {
        return;
    }
    EffectCommands::check_obedience(turn);
    // Read after the obedience check, so the steps belong to the move that the turn holds by then.
    const int effect = turn.effect();
    const auto steps = turn.battle.hooks.effects.sequence_for(effect, turn.habits().old_steps);
    const std::vector<EffectCommand> sequence(steps.begin(), steps.end()); // a mod may change them
    int loops = 0;
    for (std::size_t place = 0; place < sequence.size() && !turn.ended; ++place) {
        const EffectCommand command = sequence[place];
        // The step that is skipped to is passed over as well: if A asks for C in A B C D, D runs
        // next. If it does not come, the rest is skipped.
        if (turn.skip_to) {
            if (command == *turn.skip_to) {
                turn.skip_to.reset();
            }
            continue;
        }
        run_command(command, turn);
        if (turn.ended) {
            return;
        }
        if (turn.loop_back) {
            turn.loop_back = false;
            const auto start = loop_start(sequence, place, turn.habits().next_hit);
            if (!start || ++loops > MAX_LOOPS) {
                turn.battle.hooks.report(effect,
                                         start ? "a looping effect does not end"
                                               : "a looping effect has no critical to return to");
                return;
            }
            place = *start - 1; // wraps to just before the first
            continue;
        }
        // The called move takes the place of all steps that are left here.
        if (turn.called_move_number != 0) {
            run_called_move(turn, depth);
            return;
        }
    }
}

} // namespace tavrel
