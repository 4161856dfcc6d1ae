/*
 * Resolves the moves that take a battler off the field, as steps called with the current turn.
 * Each step first tests what forbids leaving and emits a failure line if something does. Otherwise
 * it plays the animation and either takes a side out of the battle or brings in another party
 * member. Wild battles mostly turn on a level draw, trainer battles on whether a bench exists.
 */
#include "game/battle/ai/trainer_switching.h"
#include "game/battle/moves/effect_commands.h"
#include "game/battle/rules/entrances.h"
#include "game/battle/rules/questions.h"
#include "game/core/random.h"

// Leaving the field: driven off, by choice, or out of the battle.

namespace tavrel::EffectCommands {

namespace {

using namespace Gen2MoveEffect;

constexpr int FORCE_DELAY_FRAMES = 20, GEN1_REFUSED_FRAMES = 50, BATON_DELAY_FRAMES = 50;

/// Whoever stands below the other's level may fail. Draws only then.
bool level_refuses(Gen2Turn& turn) {
    // With levels 20 and 40 the draw runs up to 60 and refuses below 40 >> 2 = 10. At equal or
    // higher level the && stops before the draw, so no random number is used up.
    const int own = turn.attacker().level, other = turn.defender().level;
    return own < other && turn.random().between(0, own + other) < other >> 2;
}

void show_force(Gen2Turn& turn, int frames) {
    turn.battle.battle_anim_param = 1;
    animate_current_move(turn);
    turn.delay(frames);
}

void drive_off(Gen2Turn& turn) {
    turn.battle.force_out(turn.target);
    show_force(turn, FORCE_DELAY_FRAMES);
    turn.emit({.type = turn.move_number == ROAR_MOVE ? BattleEventType::FLED_IN_FEAR
                                                     : BattleEventType::BLOWN_AWAY,
               .target = turn.target});
}

void leave(Gen2Turn& turn) {
    turn.battle.force_out(turn.side);
    show_force(turn, FORCE_DELAY_FRAMES);
    turn.emit(BattleEventType::FLED_FROM_BATTLE);
}

/// Any member that can fight comes in, as chance has it.
int dragged_member(Gen2Turn& turn) {
    // Indices are drawn from a fixed range whatever the party's size, so can_send_out alone
    // decides which count. If no draw is accepted the result is -1.
    const Party& party = turn.battle.party(turn.target);
    return draw_until([&] { return turn.random().between(0, 7); },
                      [&](int index) { return party.can_send_out(index); })
        .value_or(-1);
}

} // namespace

void force_switch(Gen2Turn& turn) {
    if (BattleType::never_escapes(turn.battle.battle_type) || turn.missed) {
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    if (!turn.battle.is_trainer_battle) {
        if (level_refuses(turn)) {
            turn.emit(BattleEventType::MOVE_FAILED);
        } else {
            drive_off(turn);
        }
        return;
    }
    const bool moved_first = !turn.battle.opponent_went_first(turn.side);
    // In a trainer battle the move works only for the side that acts second, and only if the
    // target has somebody to replace it.
    if (!Gen2AISwitch::has_bench(turn.battle, turn.target) || moved_first) {
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    show_force(turn, 2 * FORCE_DELAY_FRAMES);
    send_out(turn.battle, turn.target, dragged_member(turn), turn.events, Entrance::DRAGGED);
}

void gen1_force_switch(Gen2Turn& turn) {
    const bool leaves = turn.move_number == TELEPORT_MOVE;
    const bool trainer = turn.battle.is_trainer_battle;
    // A trainer battle refuses before level_refuses is asked, so it costs no random draw.
    if (trainer || level_refuses(turn)) {
        turn.delay(GEN1_REFUSED_FRAMES);
        if (leaves) {
            turn.emit(BattleEventType::MOVE_FAILED);
        } else {
            turn.emit({.type = trainer ? BattleEventType::UNAFFECTED
                                       : BattleEventType::STATUS_DIDNT_AFFECT,
                       .target = turn.target});
        }
        return;
    }
    leaves ? leave(turn) : drive_off(turn);
}

void baton_pass(Gen2Turn& turn) {
    // A wild creature has no party to pass to, so it is turned down before the bench is looked at.
    const bool wild = turn.side == Side::ENEMY && !turn.battle.is_trainer_battle;
    if (wild || !Gen2AISwitch::has_bench(turn.battle, turn.side)) {
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    animate_current_move(turn);
    // The player's side only files a request here, while the enemy's replacement is picked and
    // sent out within this step.
    if (turn.side == Side::PLAYER) {
        turn.delay(BATON_DELAY_FRAMES);
        request_baton_pass(turn.battle, turn.side);
    } else {
        baton_pass_send_out(turn.battle, turn.side, replacement_target(turn.battle, turn.side),
                            turn.events);
    }
}

void teleport(Gen2Turn& turn) {
    if (BattleType::never_escapes(turn.battle.battle_type) ||
        turn.defender().has(Gen2Substatus::CANT_RUN) || turn.battle.is_trainer_battle) {
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    // Wild creatures draw as well, and go all the same.
    if (level_refuses(turn) && turn.side == Side::PLAYER) {
        turn.emit(BattleEventType::MOVE_FAILED);
        return;
    }
    leave(turn);
}

void pursuit(Gen2Turn& turn) {
    if (turn.battle.is_switching(turn.target)) {
        turn.multiply_damage(2);
    }
}

} // namespace tavrel::EffectCommands
