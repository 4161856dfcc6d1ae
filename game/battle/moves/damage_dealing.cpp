/*
 * Turns the damage that earlier steps left in the turn into lost HP and settles what follows: a
 * broken substitute, recoil, fainting. The steps speak to one another through the turn's fields,
 * above all damage, dealt, missed and effectiveness. counter and self_destruct come before
 * apply_damage, the former to fill in the damage. recoil comes after it, since apply_damage
 * replaces the reckoned damage with what take_damage returns. check_faint follows them and ends
 * the turn if the target is down.
 */
#include "game/battle/moves/effect_commands.h"
#include "game/battle/rules/battle_habits.h"
#include "game/battle/rules/fainting.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/types.h"
#include "game/growth/held_item.h"

namespace tavrel::EffectCommands {

namespace {

using namespace Gen2MoveEffect;

constexpr int ANIM_DESTINY_BOND = 194;

struct Saves {
    bool braced = false;  ///< by Endure
    bool endured = false; ///< by what it holds
};

/// Keeps the target at 1 HP if it can. The held item rolls at every hit.
Saves save_target(Gen2Turn& turn) {
    BattleMon& target = turn.defender();
    const bool enduring = target.has(Gen2Substatus::ENDURE);
    // The item is asked before the damage is compared with the HP, so it rolls even at a hit that
    // would not be fatal. A target that endures skips the roll.
    const bool band = !enduring && Gen2HeldItem::fires(turn.data(), target.item,
                                                       Gen2HeldItem::FOCUS_BAND, turn.random());
    if ((!enduring && !band) || turn.damage < target.hp) {
        return {};
    }
    // With 40 HP, damage of 55 becomes 39. With 1 HP it becomes 0, and the hit still goes on to be
    // told as one that was survived.
    turn.damage = std::max(target.hp - 1, 0);
    // Otherwise apply_damage would tell of a knockout that did not happen.
    turn.one_hit_ko = false;
    return {.braced = enduring, .endured = band};
}

void tell_hit(Gen2Turn& turn, Saves saves) {
    if (saves.braced) {
        turn.emit({.type = BattleEventType::ENDURED_HIT, .target = turn.target});
    }
    if (saves.endured) {
        turn.emit({.type = BattleEventType::ENDURED,
                   .target = turn.target,
                   .item = turn.defender().item});
    }
    turn.battle.stale_critical = false;
    if (turn.critical || turn.one_hit_ko) {
        turn.emit({.type = BattleEventType::CRITICAL_HIT,
                   .target = turn.target,
                   .ohko = turn.one_hit_ko});
    }
    // In a run of hits the effectiveness is told while IN_LOOP is not yet set on the attacker, and
    // left out once it is. BEAT_UP is exempt from this.
    const bool told_already = hits_in_a_row(turn.effect()) && turn.effect() != BEAT_UP &&
                              turn.attacker().has(Gen2Substatus::IN_LOOP);
    if (turn.effectiveness != Gen2Layout::MATCHUP_EFFECTIVE && !told_already) {
        turn.emit({.type = BattleEventType::EFFECTIVENESS,
                   .target = turn.target,
                   .effectiveness = turn.effectiveness});
    }
}

void strike_down_with_it(Gen2Turn& turn) {
    turn.emit({.type = BattleEventType::TOOK_DOWN_WITH_IT, .target = turn.target});
    BattleMon& user = turn.attacker();
    user.take_damage(user.hp);
    turn.hp_bar(turn.side);
    turn.battle.battle_anim_param = 1;
    play_fx_anim(turn, {.index = ANIM_DESTINY_BOND, .on_opponent = true});
}

/// Gives back whatever was dealt last, if the foe has chosen a normal or fighting move for this
/// turn.
void counter_last_damage(Gen2Turn& turn) {
    // This looks at the move the foe selected, which need not be the one that did the damage.
    const Move& chosen = turn.data().moves().move(turn.battle.side(turn.target).selected_move);
    const bool counts =
        chosen.number != 0 && chosen.effect != COUNTER && chosen.power > 0 &&
        (chosen.type == Gen2Layout::TYPE_NORMAL || chosen.type == Gen2Layout::TYPE_FIGHTING) &&
        turn.battle.last_damage_dealt > 0;
    if (!counts) {
        miss(turn);
        turn.end();
        return;
    }
    // The battle keeps a single last_damage_dealt for both sides. If it is 60, this deals 120, up
    // to the cap.
    turn.damage = std::min(turn.battle.last_damage_dealt * 2, Gen2Damage::MAX_DAMAGE);
    // Cleared before check_hit, so that what check_hit decides is what stands.
    turn.critical = turn.immune = turn.missed = false;
    turn.effectiveness = Gen2Layout::MATCHUP_EFFECTIVE;
    check_hit(turn);
}

/// Twice the damage that the user has taken in this turn from a move of the right kind; 0: none.
int returned_damage(const Gen2Turn& turn, bool special) {
    const DamageTaken& taken = turn.battle.side(turn.side).damage_taken;
    const Move& move = turn.data().moves().move(taken.move);
    // The last damage must come from the present target. Counter passes special as false and so
    // takes physical types; Mirror Coat passes true and takes the others.
    const bool fits = taken.source == turn.target && move.power > 0 &&
                      turn.data().types().type_is_physical(move.type) != special;
    return fits ? std::min(taken.damage * 2, Gen2Damage::MAX_DAMAGE) : 0;
}

} // namespace

void hit_substitute(Gen2Turn& turn) {
    turn.emit({.type = BattleEventType::SUBSTITUTE_TOOK_DAMAGE, .target = turn.target});
    BattleMon& target = turn.defender();
    const int left = target.substitute_hp - turn.damage;
    target.substitute_hp = left & 0xFF;
    // A substitute with 20 HP that takes 50 is left with -30 and fades; the masked value no longer
    // matters then. Damage above 255 breaks it whatever it had.
    if (turn.damage > 0xFF || left <= 0) {
        target.clear(Gen2Substatus::SUBSTITUTE);
        turn.emit({.type = BattleEventType::SUBSTITUTE_FADED, .target = turn.target});
        turn.emit({.type = BattleEventType::SUBSTITUTE_PIC, .side = turn.target});
        // Moves that hit in a row keep their effect, because tell_hit and check_faint choose their
        // course by it.
        if (!hits_in_a_row(turn.effect())) {
            turn.effect_override = NORMAL_HIT_EFFECT;
        }
    }
    turn.dealt = 0;
    // With damage at 0, recoil falls to its minimum of 1.
    if (!turn.habits().substitutes_can_be_drained) {
        turn.damage = 0;
    }
}

void apply_damage(Gen2Turn& turn) {
    if (turn.missed || turn.damage <= 0) {
        return;
    }
    // Done before anything is recorded, so that the records hold the reduced damage.
    const Saves saves = save_target(turn);
    BattleMon& target = turn.defender();
    const bool behind_substitute = target.has(Gen2Substatus::SUBSTITUTE);
    if (!behind_substitute) {
        turn.battle.record_damage_taken(turn.target, turn.side, turn.move_number, turn.effect(),
                                        turn.damage);
    }
    // Under this habit a hit on a substitute is remembered as well. Without it, such a hit leaves
    // last_damage_dealt as it was.
    if (turn.battle.habits.one_damage_for_both) {
        turn.battle.last_damage_dealt = turn.damage;
    }
    if (behind_substitute) {
        hit_substitute(turn);
    } else {
        turn.dealt = turn.damage = target.take_damage(turn.damage);
        turn.battle.last_damage_dealt = turn.dealt;
        turn.hp_bar(turn.target);
        turn.emit({.type = turn.one_hit_ko ? BattleEventType::OHKO : BattleEventType::HIT,
                   .target = turn.target,
                   .amount = turn.dealt,
                   .critical = turn.critical,
                   .effectiveness = turn.effectiveness});
    }
    tell_hit(turn, saves);
}

void counter(Gen2Turn& turn, int mirror_coat) {
    if (turn.battle.habits.one_damage_for_both) {
        counter_last_damage(turn);
        return;
    }
    // The move counts as missed until damage to return has been found, so each way of failing ends
    // in failure_text with the flag set.
    turn.missed = true;
    const int last = turn.defender().last_counter_move;
    const int own_effect = mirror_coat != 0 ? MIRROR_COAT : COUNTER;
    if (last != 0 && turn.data().moves().move(last).effect != own_effect) {
        turn.immune = turn.data().types().type_effectiveness(
                          turn.type(), turn.defender().types(),
                          turn.defender().has(Gen2Substatus::IDENTIFIED)) == 0;
        const int damage = turn.immune ? 0 : returned_damage(turn, mirror_coat != 0);
        if (damage > 0) {
            turn.damage = damage;
            turn.critical = turn.missed = false;
            turn.effectiveness = Gen2Layout::MATCHUP_EFFECTIVE;
            return;
        }
    }
    failure_text(turn);
}

void self_destruct(Gen2Turn& turn) {
    using namespace Gen2Substatus;
    if (const int frames = turn.habits().explosion_frames; frames > 0) {
        turn.delay(frames);
    }
    BattleMon& user = turn.attacker();
    user.status = Gen2Status::NONE;
    user.clear(CHARGING | FLYING | UNDERGROUND | Gen2Substatus::LEECH_SEED);
    // The user is about to faint by its own doing; check_faint would otherwise tell that the
    // target took it down.
    turn.defender().clear(Gen2Substatus::DESTINY_BOND);
    user.take_damage(user.hp);
    if (turn.habits().explosion_empties_the_bar && !turn.battle.battle_scene_on) {
        turn.hp_bar(turn.side, true);
    }
}

void recoil(Gen2Turn& turn) {
    // Damage of 50 at a quarter costs 12 HP; damage of 3 gives 0 and is raised to 1.
    const int part = turn.move_number == STRUGGLE_MOVE ? turn.habits().struggle_recoil : 4;
    const int taken = turn.attacker().take_damage(std::max(turn.damage / part, 1));
    turn.hp_bar(turn.side);
    turn.emit({.type = BattleEventType::RECOIL, .amount = taken});
}

void check_faint(Gen2Turn& turn) {
    const bool fainted = turn.defender().is_fainted();
    const bool bound = fainted && turn.defender().has(Gen2Substatus::DESTINY_BOND);
    // This has to precede the loop below, which then finds the user fainted too.
    if (bound) {
        strike_down_with_it(turn);
    }
    for (const Side side : {turn.target, turn.side}) {
        if (turn.battle.mon(side).is_fainted()) {
            note_faint(turn.battle, side, turn.events);
        }
    }
    // A user that fell alone, as after self_destruct, has been noted above, but the remaining
    // steps still run.
    if (!fainted) {
        return;
    }
    // Ending here skips the raisesub that stands after the loop of hits, so it is done now.
    if (!bound && hits_in_a_row(turn.effect())) {
        raise_sub(turn);
    }
    turn.end();
}

} // namespace tavrel::EffectCommands
