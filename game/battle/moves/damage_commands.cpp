/*
 * Works out the damage of a blow in small commands that share the turn. critical settles what
 * damage_stats needs, damage_stats fills in the stats for damage_calc, and stab, damage_variation
 * and the multipliers then change turn.damage in place. A command that overrides power or type
 * therefore has to come before the step that uses it. A miss or an immunity is noted in the turn
 * too, and later commands act on it.
 */
#include "game/battle/moves/effect_commands.h"
#include "game/core/random.h"
#include "game/gen2/layout/creatures/types.h"

// Damage on its way from the formula to the target.

namespace tavrel::EffectCommands {

namespace {

using namespace Gen2MoveEffect;

/// What the type chart alone says of the move.
Gen2Damage::Result matchup(const Gen2Turn& turn) {
    // A copy, so the turn's own field keeps its weather. The damage of 0 passed below does not
    // matter, as callers read only immune and effectiveness.
    DamageField field = turn.field();
    field.weather = Weather::NONE;
    return Gen2Damage::stab_damage(turn.attacker(), turn.defender(), turn.as_attack(), 0, field);
}

/// The present is a treat after all.
void give_treat(Gen2Turn& turn) {
    animate_current_move(turn);
    BattleMon& treated = turn.defender();
    // At full health nothing is healed and the move ends, with a message only if battle scenes are
    // off.
    if (treated.hp >= treated.max_hp()) {
        if (!turn.battle.battle_scene_on) {
            turn.emit({.type = BattleEventType::PRESENT_REFUSED, .target = turn.target});
        }
        turn.end();
        return;
    }
    const int healed = treated.heal(Gen2Substatus::quarter_damage(treated.max_hp()));
    turn.hp_bar(turn.target);
    turn.emit({.type = BattleEventType::HP_RESTORED, .side = turn.target, .amount = healed});
    turn.end();
}

} // namespace

void critical(Gen2Turn& turn) {
    turn.critical = Gen2Damage::roll_critical(turn.attacker(), turn.as_attack(), turn.random());
    if (turn.habits().confusion_remembers_criticals) {
        // Kept in the battle and not in the turn, so that it outlasts this move.
        turn.battle.stale_critical = turn.critical;
    }
}

void damage_stats(Gen2Turn& turn) {
    const Gen2Damage::Stats stats = Gen2Damage::damage_stats(
        turn.attacker(), turn.defender(), turn.type(), turn.critical, turn.field());
    turn.attack_stat = stats.attack;
    turn.defense_stat = stats.defense;
}

void damage_calc(Gen2Turn& turn) {
    turn.damage =
        Gen2Damage::damage_calc(turn.attacker(), {.power = turn.power(),
                                                  .stats = {turn.attack_stat, turn.defense_stat},
                                                  .move_type = turn.type(),
                                                  .critical = turn.critical,
                                                  .defense_halved = turn.effect() == SELFDESTRUCT,
                                                  .level = turn.level_override});
}

void stab(Gen2Turn& turn) {
    const Gen2Damage::Result result = Gen2Damage::stab_damage(
        turn.attacker(), turn.defender(), turn.as_attack(), turn.damage, turn.field());
    turn.damage = result.damage;
    turn.effectiveness = result.effectiveness;
    turn.immune = result.immune;
    // A miss from an earlier step stays a miss, whereas immune is overwritten with the new result.
    turn.missed = turn.missed || result.missed;
}

void damage_variation(Gen2Turn& turn) {
    // Damage of 0 or 1 is left alone and uses no random number.
    if (turn.damage >= 2) {
        turn.damage =
            Gen2Damage::apply_variation(turn.damage, Gen2Damage::roll_variation(turn.random()));
    }
}

void double_damage(Gen2Turn& turn) {
    const BattleMon& target = turn.defender();
    // Holds only for the remaining effects: in the two cases below, flying or being underground
    // replaces this test and is not added to it.
    bool doubles = target.minimized;
    if (turn.effect() == GUST || turn.effect() == TWISTER) {
        doubles = target.has(Gen2Substatus::FLYING);
    } else if (turn.effect() == EARTHQUAKE || turn.effect() == MAGNITUDE) {
        doubles = target.has(Gen2Substatus::UNDERGROUND);
    }
    turn.multiply_damage(doubles ? 2 : 1);
}

void happiness_power(Gen2Turn& turn, int inverted) {
    turn.power_override = Gen2Damage::happiness_power(turn.attacker().happiness, inverted != 0);
}

void get_magnitude(Gen2Turn& turn) {
    const auto [power, magnitude] = Gen2Damage::magnitude_for(turn.random().byte());
    turn.power_override = power;
    turn.emit({.type = BattleEventType::MAGNITUDE, .magnitude = magnitude});
}

void hidden_power(Gen2Turn& turn) {
    if (turn.missed) {
        return;
    }
    const auto [type, power] = Gen2Damage::hidden_power(turn.attacker().dvs);
    turn.type_override = type;
    turn.power_override = power;
    // damage_stats depends on the type, so the stats are taken again once the override is set.
    damage_stats(turn);
}

void present(Gen2Turn& turn) {
    const Gen2Damage::Result chart = matchup(turn);
    if (chart.immune || turn.missed) {
        turn.immune = chart.immune;
        // Immunity is marked as a miss too, so commands that test only missed notice it.
        turn.missed = true;
        failure_text(turn);
        return;
    }
    const int power = Gen2Damage::present_power(turn.random().byte());
    // A negative power stands for a gift that heals.
    if (power >= 0) {
        turn.power_override = power;
        turn.effectiveness = chart.effectiveness; // the blow is heard before it is reckoned
        move_anim(turn);
    } else {
        give_treat(turn);
    }
}

void fury_cutter(Gen2Turn& turn) {
    constexpr int MAX_DOUBLINGS = 4;
    int& count = turn.attacker().fury_cutter_count;
    if (turn.missed) {
        count = 0;
        return;
    }
    ++count;
    // Hits in a row count 1, 2, 4, 8 and 16 times, and 16 from the fifth on, though the count
    // itself goes on rising. It was raised just before, so the shift starts at 0.
    turn.multiply_damage(1 << std::min(count - 1, MAX_DOUBLINGS));
}

void triple_kick(Gen2Turn& turn) {
    // battle_anim_param also serves as the number of kicks so far: 0, 1 and 2 give one, two and
    // three times the damage. kick_counter has to raise it between kicks.
    turn.multiply_damage(turn.battle.battle_anim_param + 1);
}

void kick_counter(Gen2Turn& turn) {
    ++turn.battle.battle_anim_param;
}

void false_swipe(Gen2Turn& turn) {
    // Leaves the target at least 1: with 20 health, 35 damage becomes 19. The inner max keeps a
    // target at 0 from giving -1.
    turn.damage = std::min(turn.damage, std::max(turn.defender().hp - 1, 0));
}

void rage_damage(Gen2Turn& turn) {
    turn.multiply_damage(turn.attacker().rage_count + 1);
}

void reset_type_matchup(Gen2Turn& turn) {
    const bool immune = matchup(turn).immune;
    if (immune) {
        turn.damage = 0;
        turn.missed = turn.immune = true;
    } else {
        // Short of immunity, whatever the chart says is replaced by a neutral result.
        turn.effectiveness = Gen2Layout::MATCHUP_EFFECTIVE;
    }
    // With this habit only immunity is told here, and it ends the move; another miss gets no text
    // from this command. Without it both kinds get their text, except for Bide.
    if (turn.habits().immunity_ends_the_move) {
        if (immune) {
            turn.emit({.type = BattleEventType::NO_EFFECT, .target = turn.target});
            turn.end();
        }
    } else if (turn.missed && turn.effect() != BIDE) {
        failure_text(turn); // the miss has waited for this
    }
}

} // namespace tavrel::EffectCommands
