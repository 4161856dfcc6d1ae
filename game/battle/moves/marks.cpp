/*
 * Puts lasting conditions on a battler and limits which moves it can use. Each step checks its
 * refusals first, emitting one event and changing nothing, and only then writes the state, plays
 * the animation and reports it. Simple marks go through mark_target as a flag on the target.
 * Disable, Encore and Spite instead look up a move slot from what the target last used, and need
 * that slot to have PP left.
 */
#include "game/battle/moves/effect_commands.h"
#include "game/core/random.h"
#include "game/gen2/layout/creatures/types.h"

// Marks on the target, and locks on its moves.

namespace tavrel::EffectCommands {

namespace {

using namespace Gen2MoveEffect;

constexpr int MIRROR_MOVE_MOVE = 119, ENCORE_MOVE = 227;

void mark_target(Gen2Turn& turn, std::uint32_t mark, BattleEventType line) {
    turn.defender().set(mark);
    animate_current_move(turn);
    turn.emit({.type = line, .target = turn.target});
}

void refuse(Gen2Turn& turn, BattleEventType line) {
    turn.emit({.type = line, .target = turn.target});
}

/// The first slot that holds a move and has PP left, or -1.
int slot_in_use(const BattleMon& mon, int move) {
    for (int slot = 0; mon.has_slot(slot); ++slot) {
        // The first match settles the search. If its PP is gone the answer is -1, even if a later
        // slot held the same move.
        if (mon.move_at(slot) == move) {
            return mon.pp_left(slot) > 0 ? slot : -1;
        }
    }
    return -1;
}

/// The player does not look at PP unless the other side is a player too.
int any_slot_to_disable(Gen2Turn& turn) {
    const BattleMon& target = turn.defender();
    const bool pp_matters = turn.side == Side::ENEMY || turn.battle.is_link_battle;
    const auto qualifies = [&](int slot) {
        return target.move_at(slot) != 0 && (!pp_matters || target.pp_left(slot) > 0);
    };
    // Checked before drawing, because with no fitting slot the draw could never succeed.
    if (!qualifies(0) && !qualifies(1) && !qualifies(2) && !qualifies(3)) {
        return -1;
    }
    return draw_until([&] { return turn.random().between(0, 3); }, qualifies).value_or(-1);
}

} // namespace

void leech_seed(Gen2Turn& turn) {
    const BattleMon& target = turn.defender();
    // A substitute stops the seeds only where the habits say so. The event carries the missed
    // flag, so a true miss can be told from a blocked one though both share a type.
    if (turn.missed ||
        (!turn.habits().seeds_pass_substitutes && target.has(Gen2Substatus::SUBSTITUTE))) {
        turn.emit({.type = BattleEventType::EVADED, .target = turn.target, .missed = turn.missed});
    } else if (target.has_type(Gen2Layout::TYPE_GRASS)) {
        // The habits supply the event type itself here, so the wording for Grass types differs by
        // rule set, not the outcome.
        refuse(turn, turn.habits().grass_refuses_seeds);
    } else if (target.has(Gen2Substatus::LEECH_SEED)) {
        refuse(turn, BattleEventType::EVADED);
    } else {
        mark_target(turn, Gen2Substatus::LEECH_SEED, BattleEventType::WAS_SEEDED);
    }
}

void nightmare(Gen2Turn& turn) {
    const BattleMon& target = turn.defender();
    // Needs a visible, sleeping target. Being awake is a failure here, unlike for the other marks.
    if (target.is_hidden() || !Gen2Status::is_asleep(target.status) ||
        target.has(Gen2Substatus::SUBSTITUTE | Gen2Substatus::NIGHTMARE)) {
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    mark_target(turn, Gen2Substatus::NIGHTMARE, BattleEventType::NIGHTMARE_STARTED);
}

void foresight(Gen2Turn& turn) {
    if (turn.defender().is_hidden() || turn.defender().has(Gen2Substatus::IDENTIFIED)) {
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    mark_target(turn, Gen2Substatus::IDENTIFIED, BattleEventType::IDENTIFIED_SET);
}

void lock_on(Gen2Turn& turn) {
    if (turn.defender().has(Gen2Substatus::SUBSTITUTE)) {
        refuse(turn, BattleEventType::NO_EFFECT);
        return;
    }
    // The flag goes on the battler aimed at, not on the one aiming. Nothing checks for an earlier
    // mark, so a repeat succeeds and reports again.
    mark_target(turn, Gen2Substatus::LOCK_ON, BattleEventType::TOOK_AIM);
}

void attract(Gen2Turn& turn) {
    const BattleMon& target = turn.defender();
    const Gender own = turn.attacker().gender(), other = target.gender();
    // Both sides need a gender and the two must differ, so a genderless battler can neither use
    // this nor be affected.
    if (target.has(Gen2Substatus::ATTRACTED) || target.is_hidden() || own == Gender::NONE ||
        other == Gender::NONE || own == other) {
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    mark_target(turn, Gen2Substatus::ATTRACTED, BattleEventType::ATTRACT_INFLICTED);
}

void arena_trap(Gen2Turn& turn) {
    if (turn.defender().is_hidden() || turn.attacker().has(Gen2Substatus::CANT_RUN)) {
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    // The flag sits on the user although the target is the one held. This is why teleport tests
    // CANT_RUN on its defender, and any other escape check has to look across in the same way.
    turn.attacker().set(Gen2Substatus::CANT_RUN); // whoever looks holds the other
    animate_current_move(turn);
    turn.emit({.type = BattleEventType::CANT_ESCAPE_SET, .target = turn.target});
}

void disable(Gen2Turn& turn) {
    BattleMon& target = turn.defender();
    int slot = -1;
    // A slot is sought only if none is disabled yet. Otherwise slot stays -1 and falls into the
    // common failure below.
    if (target.disabled_slot < 0) {
        const int move = target.last_counter_move;
        // Under this habit any qualifying slot may be hit, whatever the target did last. Otherwise
        // only the last countable move qualifies, never Struggle.
        if (turn.habits().disable_chooses_freely) {
            slot = any_slot_to_disable(turn);
        } else if (move != 0 && move != STRUGGLE_MOVE) {
            slot = slot_in_use(target, move);
        }
    }
    if (slot < 0) {
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    target.disabled_slot = slot;
    target.disable_turns =
        Gen2Substatus::roll_disable(turn.random(), turn.habits().disable_can_be_short);
    animate_current_move(turn);
    turn.emit({.type = BattleEventType::DISABLE_INFLICTED,
               .target = turn.target,
               .move = target.move_at(slot),
               .slot = slot});
}

void encore(Gen2Turn& turn) {
    BattleMon& target = turn.defender();
    const int move = target.last_move_used;
    // Zero means the target has not used a move yet. The others named here cannot be repeated by
    // force.
    const bool excluded =
        move == 0 || move == STRUGGLE_MOVE || move == MIRROR_MOVE_MOVE || move == ENCORE_MOVE;
    // A running Encore also yields -1, so its turns are not rolled again.
    const int slot = target.encored_slot >= 0 || excluded ? -1 : slot_in_use(target, move);
    if (slot < 0) {
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    target.encored_slot = slot;
    target.encore_turns = Gen2Substatus::roll_encore(turn.random());
    target.set(Gen2Substatus::ENCORED);
    animate_current_move(turn);
    turn.emit({.type = BattleEventType::ENCORE_INFLICTED,
               .target = turn.target,
               .move = move,
               .slot = slot});
}

void spite(Gen2Turn& turn) {
    constexpr int LEAST = 2;
    BattleMon& target = turn.defender();
    const int move = target.last_counter_move;
    // Struggle is excluded before the search, and slot_in_use then guarantees at least 1 PP to
    // take.
    const int slot = move == 0 || move == STRUGGLE_MOVE ? -1 : slot_in_use(target, move);
    if (slot < 0) {
        refuse(turn, BattleEventType::NO_EFFECT);
        return;
    }
    // The draw gives 2 to 5, capped at what is left. With 3 PP and a draw of 3, the 5 becomes 3
    // and the slot ends at zero rather than below it. The event reports the capped amount.
    const int amount = std::min(turn.random().between(0, 3) + LEAST, target.pp_left(slot));
    target.moves[slot].pp -= amount;
    animate_current_move(turn);
    turn.emit({.type = BattleEventType::PP_REDUCED,
               .target = turn.target,
               .move = move,
               .slot = slot,
               .amount = amount});
}

} // namespace tavrel::EffectCommands
