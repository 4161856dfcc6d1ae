/*
 * Brings a party member onto the field and tells the exchange as events, in the order in which
 * they happen. send_out leads through it: the old battler is withdrawn, the party's active member
 * changes, state is reset on both sides, the arrival is shown, and spikes strike last. battle.mon
 * means the old battler before that change and the new one after it, so steps cannot simply trade
 * places. enemy_hp_at_switch ties the player's spoken lines together: it is noted at entrances and
 * read at the next withdrawal.
 */
#include "game/battle/rules/entrances.h"

#include "game/battle/rules/battle_habits.h"
#include "game/battle/rules/fainting.h"
#include "game/battle/rules/turn_flow.h"
#include "game/growth/growth_habits.h"
#include "game/growth/held_item.h"

namespace tavrel {

namespace {

constexpr int ANIM_RETURN = 258;
constexpr int NORMAL_BALL = 0, SHINY_SPARKLE = 1; // parameters of the first
constexpr int SWITCH_DELAY_FRAMES = 50;
constexpr int CLIP_SENT_OUT = 10, CLIP_SENT_OUT_ASLEEP = 36;

BattleEvent ball_animation(Side side, int index, int param) {
    return {.type = BattleEventType::ANIMATION,
            .index = index,
            .effectiveness = 0,
            .param = param,
            .enemy_turn = side == Side::ENEMY,
            .called = true};
}

/// A percentage as the cartridges reckon it, in one byte. Wounds that have healed since wrap.
int quarter_percent(int amount, const BattleMon& foe) {
    const int quarter = foe.max_hp() >> 2 & 0xFF;
    // A quarter of the maximum stands for 25 percent: 140 of 200 gives 140 * 25 / 50 = 70. A
    // maximum below 4 makes the quarter 0, which must not become a divisor.
    return quarter == 0 ? 0 : amount * 25 / quarter & 0xFF;
}

/// Calls the battler back that stands on the field. The foe may strike it on its way.
void withdraw(Battle& battle, Side side, Entrance entrance, BattleEvents& events) {
    const BattleMon& leaving = battle.mon(side);
    const bool player = side == Side::PLAYER;
    BattleEvent withdrew{.type = BattleEventType::WITHDREW,
                         .side = side,
                         .index = battle.party(side).active,
                         .species = leaving.species,
                         .name = leaving.display_name(),
                         .quiet = entrance != Entrance::SWITCH};
    const BattleEvent pause{.type = BattleEventType::DELAY, .frames = SWITCH_DELAY_FRAMES};
    // Passing and dragging skip both the foe's strike and the return animation.
    if (entrance != Entrance::SWITCH) {
        if (player && entrance == Entrance::BATON_PASS) {
            events.push_back(pause);
        }
        events.push_back(std::move(withdrew));
        return;
    }
    // The player's withdrawal is told before the strike, the enemy's after it, so an enemy that is
    // struck down on its way is not told as withdrawn.
    if (player) {
        withdrew.line = static_cast<int>(withdraw_line(battle));
        events.push_back(withdrew);
        events.push_back(pause);
    }
    strike_before_switch(battle, side, events);
    if (leaving.is_fainted()) {
        return;
    }
    events.push_back(player ? ball_animation(side, ANIM_RETURN, NORMAL_BALL) : withdrew);
}

/// What ends for both battlers when one enters.
void reset_for_entrance(Battle& battle, Side side, Entrance entrance) {
    for (const Side each : SIDES) {
        BattleMon& mon = battle.mon(each);
        mon.trapped_turns = mon.trapping_move = 0;
        mon.last_counter_move = 0;
        mon.clear(Gen2Substatus::ATTRACTED);
        // After BATON_PASS the battler that stays keeps CANT_RUN. switch_blocked reads that flag
        // from the enemy, so the one the player passes to is still held.
        if (entrance != Entrance::BATON_PASS || each == side) {
            mon.clear(Gen2Substatus::CANT_RUN);
        }
    }
    if (side == Side::PLAYER) {
        if (entrance != Entrance::BATON_PASS) {
            battle.player_used_moves.clear();
        }
        battle.use_next_answered = false;
    }
}

void hold_entrance_stats(Battle& battle, Side side) {
    BattleMon& mon = battle.mon(side);
    if (side == Side::PLAYER) {
        mon.hold_stats(HeldStats::ENTRANCE);
        return;
    }
    // From here withdraw_line measures what has been done to this enemy.
    battle.enemy_hp_at_switch = mon.hp;
    if (!battle.is_link_battle && !battle.in_battle_tower) {
        mon.hold_stats(HeldStats::STAGED);
    }
}

void begin_entrance(Battle& battle, Side side, bool replaces_fainted) {
    if (battle.growth.changed_stats_are_kept && side == Side::ENEMY) {
        battle.enemy().gen1_load_stats(0);
    }
    if (battle.habits.screens_leave_with_their_maker) {
        // Only these two bits go. SPIKES stays, so the newcomer can still be hurt by it.
        battle.side(side).screens &= ~(Gen2Screens::REFLECT | Gen2Screens::LIGHT_SCREEN);
    }
    battle.gen1_ai_count = -1;
    if (replaces_fainted) {
        battle.gen1_enemy_moves = 0;
    }
}

BattleEvent sent_out_event(const Battle& battle, Side side, bool quiet, SendOutLine line) {
    const BattleMon& mon = battle.mon(side);
    return battle.stamped({.type = BattleEventType::SENT_OUT,
                           .side = side,
                           .index = battle.party(side).active,
                           .species = mon.species,
                           .name = mon.display_name(),
                           .level = mon.level,
                           .hp = mon.hp,
                           .max_hp = mon.max_hp(),
                           .glyvane_form = glyvane_form_of(mon),
                           .shiny = Gen2Stats::is_shiny(mon.dvs),
                           .gender = mon.gender(),
                           .quiet = quiet,
                           .line = static_cast<int>(line)});
}

} // namespace

bool send_out(Battle& battle, Side side, int index, BattleEvents& events, Entrance entrance,
              bool spikes) {
    Party& party = battle.party(side);
    if (battle.is_over() || !party.can_send_out(index)) {
        return false;
    }
    // Read before withdraw, because the strike in there can fell the battler; that still counts as
    // a switch and not as a replacement.
    const bool replaces_fainted = party.active_mon().is_fainted();
    if (!replaces_fainted) {
        withdraw(battle, side, entrance, events);
    }
    if (side == Side::PLAYER) {
        // The boosts come off while the leaving battler is still the active one; the new one gets
        // its own after the change.
        party.active_mon().clear_badge_boosts();
    }
    party.send_out(index);
    if (side == Side::PLAYER) {
        battle.apply_badge_boosts();
    }
    begin_entrance(battle, side, replaces_fainted);
    reset_for_entrance(battle, side, entrance);
    hold_entrance_stats(battle, side);

    const bool quiet =
        entrance == Entrance::DRAGGED || (side == Side::PLAYER && entrance == Entrance::BATON_PASS);
    const SendOutLine line = quiet ? SendOutLine::GO : send_out_line(battle, side);
    events.push_back(sent_out_event(battle, side, quiet, line));
    // A new battler of the player's joins those already counted, while a new enemy starts the
    // count again with the one that faces it.
    if (side == Side::PLAYER) {
        battle.participants.join(index);
    } else {
        battle.participants.begin_with(battle.party(Side::PLAYER).active);
    }
    show_entrance(battle, side, events);
    events.push_back({.type = BattleEventType::HUD_DRAWN, .side = side});
    if (entrance == Entrance::DRAGGED) {
        events.push_back(
            {.type = BattleEventType::DRAGGED_OUT, .side = opponent_of(side), .target = side});
    }
    if (spikes) {
        // The newcomer can faint here, and send_out still returns true.
        hurt_by_spikes(battle, side, events);
    }
    return true;
}

void show_entrance(Battle& battle, Side side, BattleEvents& events, bool ball) {
    const BattleMon& mon = battle.mon(side);
    if (side == Side::PLAYER &&
        Gen2HeldItem::effect_of(battle.data, mon.item) == Gen2HeldItem::AMULET_COIN) {
        // Nothing here takes this back when the holder leaves the field.
        battle.amulet_coin = true;
    }
    if (ball) {
        events.push_back(ball_animation(side, ANIM_SEND_OUT, NORMAL_BALL));
    }
    if (Gen2Stats::is_shiny(mon.dvs)) {
        events.push_back(ball_animation(side, ANIM_SEND_OUT, SHINY_SPARKLE));
    }
    // This matters with quenloe only; elsewhere fainted, frozen and sleeping battlers cry as well.
    const bool silent = mon.is_fainted() ||
                        Gen2Status::has(mon.status, Gen2Status::FREEZE | Gen2Status::SLEEP_MASK);
    if (!battle.quenloe || !silent) {
        events.push_back(cry_event(side, mon));
    }
}

void hurt_by_spikes(Battle& battle, Side side, BattleEvents& events) {
    BattleMon& mon = battle.mon(side);
    if (!Gen2Screens::has(battle.side(side).screens, Gen2Screens::SPIKES) || mon.is_fainted() ||
        Gen2Screens::spikes_spare(mon.types())) {
        return;
    }
    const int taken = mon.take_damage(Gen2Screens::spikes_damage(mon.max_hp()));
    events.push_back({.type = BattleEventType::HURT_BY_SPIKES, .side = side, .amount = taken});
    events.push_back(battle.hp_bar(side));
    if (mon.is_fainted()) {
        note_faint(battle, side, events);
    }
}

BattleEvent cry_event(Side side, const BattleMon& mon, int clip) {
    BattleEvent cry{.type = BattleEventType::CRY, .side = side, .species = mon.species};
    if (side == Side::PLAYER && mon.starter_zumbrel) {
        const int entering =
            Gen2Status::is_asleep(mon.status) ? CLIP_SENT_OUT_ASLEEP : CLIP_SENT_OUT;
        // A clip from 0 up is used as asked. A negative one means an ordinary entrance, where
        // sleep decides between the two clips.
        cry.zumbrel_clip = clip >= 0 ? clip : entering;
    }
    return cry;
}

SendOutLine send_out_line(Battle& battle, Side side) {
    const BattleMon& foe = battle.enemy();
    if (side == Side::ENEMY || foe.hp <= 0) {
        return SendOutLine::GO;
    }
    // Asking for the line also moves the mark that withdraw_line compares with, so this is more
    // than a query. A quiet entrance does not ask and leaves the mark alone.
    battle.enemy_hp_at_switch = foe.hp;
    const int percent = quarter_percent(foe.hp, foe);
    // With a maximum of 200 the line changes at 140, 80 and 20 hit points.
    if (percent >= 70) {
        return SendOutLine::GO;
    }
    if (percent >= 40) {
        return SendOutLine::DO_IT;
    }
    return percent >= 10 ? SendOutLine::GO_FOR_IT : SendOutLine::FOES_WEAK;
}

WithdrawLine withdraw_line(const Battle& battle) {
    const BattleMon& foe = battle.mon(Side::ENEMY);
    // If a foe with a maximum of 200 has gained 10, the difference of -10 becomes 65526, the
    // percentage 32763 and its low byte 251, which leads to GOOD.
    const int percent = quarter_percent((battle.enemy_hp_at_switch - foe.hp) & 0xFFFF, foe);
    if (percent == 0) {
        return WithdrawLine::ENOUGH;
    }
    if (percent < 30) {
        return WithdrawLine::COME_BACK;
    }
    return percent < 70 ? WithdrawLine::OK : WithdrawLine::GOOD;
}

bool switch_blocked(const Battle& battle) {
    // The two holds are kept on different sides: trapped_turns on the player's own battler,
    // CANT_RUN on the enemy that holds it. send_out does not ask this itself.
    return battle.habits.battlers_can_be_kept_in &&
           (battle.mon(Side::PLAYER).trapped_turns > 0 ||
            Gen2Substatus::has(battle.mon(Side::ENEMY).substatus, Gen2Substatus::CANT_RUN));
}

} // namespace tavrel
