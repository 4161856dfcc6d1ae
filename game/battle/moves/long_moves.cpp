/*
 * Carries moves over several turns or several hits. What must outlast a turn sits on the battlers
 * as status flags and counters, while the turn object steers the current run: skip_through jumps
 * ahead in the move's steps and loop_back asks for another hit. Check steps run early and
 * recognise a move already under way, so the later step that starts it is skipped. Hit loops and
 * Rollout share rollout_count, so whichever starts must set it afresh.
 */
#include "game/battle/moves/effect_commands.h"
#include "game/core/random.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/battle_animation.h"

// Moves that take more than one turn, or hit more than once in one.

namespace tavrel::EffectCommands {

namespace {

using namespace Gen2MoveEffect;

constexpr int ROLLOUT_TURNS = 5;
constexpr int BEAT_UP_DELAY_FRAMES = 20;

// Charging.

void play_charge(Gen2Turn& turn) {
    // Zero means the user stays in view while charging. Only a user that hides gets the
    // DISAPPEAR_USER event, and any other has its doll raised again after the animation.
    const std::uint32_t hideout = hideout_of(*turn.move);
    if (turn.habits().hiding_has_animations) {
        int index = Gen1Layout::ANIM_ID_XSTATITEM[turn.side == Side::ENEMY ? 1 : 0];
        if (hideout != 0) {
            index =
                hideout == Gen2Substatus::FLYING ? TELEPORT_MOVE : Gen1Layout::ANIM_ID_SLIDE_DOWN;
        }
        play_fx_anim(turn, {.index = index});
        return;
    }
    lower_sub(turn);
    turn.battle.battle_anim_param = 1;
    play_fx_anim(turn, {.index = turn.move_number});
    if (hideout != 0) {
        turn.emit(BattleEventType::DISAPPEAR_USER);
    } else {
        raise_sub(turn);
    }
}

// Loops.

void close_loop(Gen2Turn& turn) {
    turn.attacker().clear(Gen2Substatus::IN_LOOP);
    if (turn.effect() != BEAT_UP) {
        turn.emit(
            {.type = BattleEventType::HIT_TIMES, .target = turn.target, .times = turn.loop_hits});
    }
    turn.loop_hits = 0;
}

/// Two or three hits are likelier than four or five.
int roll_further_hits(Random& random) {
    // A first draw of 0 or 1 stands, and a 2 or 3 is replaced by a second draw over the full
    // range. With even draws, 1 or 2 further hits come up 3/8 of the time each and 3 or 4 only 1/8
    // each, for 2 to 5 hits in total.
    const int first = random.between(0, 3);
    return (first < 2 ? first : random.between(0, 3)) + 1;
}

int roll_further_kicks(Random& random) {
    // Zero is drawn again, so 1, 2 or 3 kicks are equally likely. The first kick has already
    // landed when this is asked, hence the minus one, and a result of 0 means no loop.
    const auto kicks =
        draw_until([&] { return random.between(0, 3); }, [](int drawn) { return drawn != 0; });
    return kicks.value_or(1) - 1;
}

/// A wild creature has nobody to call.
int party_that_joins(const Gen2Turn& turn) {
    const bool has_party = turn.side == Side::PLAYER || turn.battle.is_trainer_battle;
    return has_party ? turn.battle.party(turn.side).size() : 0;
}

/// The member whose turn it is in a Beat Up, or -1 past the last.
int striking_member(Gen2Turn& turn) {
    const BattleMon& user = turn.attacker();
    const Party& party = turn.battle.party(turn.side);
    // In a party of four, end_loop sets rollout_count to 3 after the first strike. The next
    // strikes then use index 4 - 3 = 1, 4 - 2 = 2 and 4 - 1 = 3. Before the loop starts the count
    // may be left from something else, so index 0 is given outright.
    const int index = user.has(Gen2Substatus::IN_LOOP) ? party.size() - user.rollout_count : 0;
    return party.has(index) ? index : -1;
}

/// As on the cartridge, which confuses HP with the number of the member when it looks for whoever
/// is on the field.
int judged_status(const Gen2Turn& turn, const BattleMon& member) {
    const Party& party = turn.battle.party(turn.side);
    // For example, 258 HP has a low byte of 2, so while member 2 is on the field its status is
    // judged instead of this member's own.
    const bool taken_for_active = turn.side == Side::PLAYER && (member.hp & 0xFF) == party.active;
    return taken_for_active ? party.active_mon().status : member.status;
}

} // namespace

void charge_move(Gen2Turn& turn) {
    using namespace Gen2Substatus;
    BattleMon& user = turn.attacker();
    // This is the second turn of a charging move. The flags set by charge come off, hiding
    // included, and the steps up to and including the charge are passed over so that the attack
    // itself runs.
    if (user.has(CHARGING)) {
        user.clear(CHARGING | FLYING | UNDERGROUND);
        user.charged_move = 0;
        turn.skip_through("charge"_command);
    }
}

void skip_sun_charge(Gen2Turn& turn) {
    // In sunshine the charge step is jumped over on the first turn, so no CHARGING flag is set and
    // the move strikes at once.
    if (turn.battle.weather == Weather::SUN) {
        turn.skip_through("charge"_command);
    }
}

void charge(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    if (Gen2Status::is_asleep(user.status)) {
        raise_sub(turn);
        turn.fail();
        return;
    }
    user.set(Gen2Substatus::CHARGING);
    user.charged_move = turn.move_number;
    if (turn.disobeyed) {
        turn.emit(BattleEventType::IGNORED_ORDERS);
    }
    play_charge(turn);
    // A move that another move called does not enter the user's record. Encore reads
    // last_move_used, while Disable and Spite read last_counter_move.
    if (!turn.called) {
        user.last_move_used = user.last_counter_move = turn.move_number;
    }
    user.set(hideout_of(*turn.move));
    turn.emit({.type = BattleEventType::CHARGING_UP, .move = turn.move_number});
    if (turn.effect() == SKULL_BASH) {
        turn.skip_through("endturn"_command); // behind it the defense rises
    } else {
        turn.end();
    }
}

void recharge(Gen2Turn& turn) {
    turn.attacker().set(Gen2Substatus::RECHARGING);
}

void end_loop(Gen2Turn& turn) {
    // Runs after each hit. The first time it decides how many hits follow, and after that it only
    // counts them down. Three kicks give further = 2: the count goes 2, 1, 0, with loop_back true
    // twice, and the third call closes the loop.
    BattleMon& user = turn.attacker();
    if (user.has(Gen2Substatus::IN_LOOP)) {
        turn.loop_back = --user.rollout_count > 0;
        if (!turn.loop_back) {
            close_loop(turn);
        }
        return;
    }
    int further = 0;
    switch (turn.effect()) {
        case DOUBLE_HIT:
        case DUOSPIKE:
            further = 1;
            break;
        case BEAT_UP:
            // A lone party member leaves 0 and a wild creature -1, and in both cases the turn ends
            // without a loop being opened.
            further = party_that_joins(turn) - 1;
            if (further < 1) {
                beat_up_fail_text(turn);
                turn.end();
                return;
            }
            break;
        case TRIPLE_KICK:
            further = roll_further_kicks(turn.random());
            break;
        default:
            further = roll_further_hits(turn.random());
    }
    // Counts the hit already made, since close_loop reports this total in its message.
    turn.loop_hits = further + 1;
    // Only a Triple Kick that drew a single kick gets here with zero. IN_LOOP must not be set
    // then, or the next call would count down from nothing.
    if (further == 0) {
        close_loop(turn);
        return;
    }
    user.set(Gen2Substatus::IN_LOOP);
    user.rollout_count = further;
    turn.loop_back = true;
}

void rollout_check(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    // A Rollout in progress jumps past the doturn step and keeps its count. A fresh one resets the
    // count, which may hold a remnant of a hit loop or of an earlier Rollout.
    if (user.has(Gen2Substatus::ROLLOUT)) {
        turn.skip_through("doturn"_command);
    } else {
        user.rollout_count = 0;
    }
}

void rollout_power(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    if (Gen2Status::is_asleep(user.status)) {
        return;
    }
    // Must come before the count goes up, because zero is what marks the first turn.
    turn.someone_is_rampaging = turn.someone_is_rampaging || user.rollout_count == 0;
    if (turn.missed) {
        user.clear(Gen2Substatus::ROLLOUT);
        return;
    }
    // The fifth hit clears the flag but leaves the count at 5 for the power below. The next
    // rollout_check finds no flag and starts again from zero.
    if (++user.rollout_count >= ROLLOUT_TURNS) {
        user.clear(Gen2Substatus::ROLLOUT);
    } else {
        user.set(Gen2Substatus::ROLLOUT);
        user.rollout_move = turn.move_number;
    }
    // The damage factor runs 1, 2, 4, 8, 16 over the five turns. A curled user is one doubling
    // ahead, so its fifth hit is multiplied by 1 << 5 = 32.
    const int doublings = user.rollout_count - 1 + (user.has(Gen2Substatus::CURLED) ? 1 : 0);
    turn.multiply_damage(1 << doublings);
}

void curl(Gen2Turn& turn) {
    turn.attacker().set(Gen2Substatus::CURLED);
}

void check_rampage(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    if (!user.has(Gen2Substatus::RAMPAGING)) {
        return;
    }
    // Skipping comes before the countdown so that the last turn attacks as well and the rampage
    // step cannot roll a new length.
    turn.skip_through("rampage"_command);
    turn.rampage_continued = true;
    if (--user.rampage_turns > 0) {
        return;
    }
    user.clear(Gen2Substatus::RAMPAGING);
    user.rampage_move = 0;
    // The Safeguard asked about is the user's own side's, since the confusion falls on the user.
    if (!has_safeguard(turn, turn.side)) {
        user.set(Gen2Substatus::CONFUSED);
        user.confusion_turns =
            Gen2Substatus::roll_rampage_confusion(turn.random(), turn.habits().long_rampages);
    }
}

void rampage(Gen2Turn& turn) {
    BattleMon& user = turn.attacker();
    if (!Gen2Status::is_asleep(user.status)) {
        user.set(Gen2Substatus::RAMPAGING);
        user.rampage_move = turn.move_number;
        user.rampage_turns =
            Gen2Substatus::roll_rampage_turns(turn.random(), turn.habits().long_rampages);
        turn.someone_is_rampaging = true;
    }
}

void trap_target(Gen2Turn& turn) {
    BattleMon& target = turn.defender();
    // A target already held or behind a substitute is left as it is, with no event, so a running
    // trap is not prolonged.
    if (target.trapped_turns <= 0 && !target.has(Gen2Substatus::SUBSTITUTE)) {
        target.trapped_turns = Gen2Substatus::roll_trap_turns(turn.random());
        target.trapping_move = turn.move_number;
        turn.emit({.type = BattleEventType::TRAPPED,
                   .target = turn.target,
                   .move = turn.move_number,
                   .turns = target.trapped_turns});
    }
}

void gen1_trap_target(Gen2Turn& turn) {
    BattleMon& target = turn.defender();
    // A nonzero trapping_move marks a trap already running. The earlier damage is dealt again, and
    // the steps through damagevariation are skipped so that it is not worked out anew.
    if (target.trapping_move != 0) {
        --target.trapped_turns;
        turn.damage = turn.battle.last_damage_dealt;
        turn.skip_through("damagevariation"_command);
        turn.emit(BattleEventType::ATTACK_CONTINUES);
        return;
    }
    // A fresh trap also cancels a recharge the target still owed.
    target.clear(Gen2Substatus::RECHARGING);
    target.trapped_turns = Gen2Substatus::roll_gen1_trap_turns(turn.random());
    target.trapping_move = turn.move_number;
    turn.emit({.type = BattleEventType::TRAPPED,
               .target = turn.target,
               .move = turn.move_number,
               .turns = target.trapped_turns});
}

void beat_up(Gen2Turn& turn) {
    // Cleared first so that a strike skipped below leaves no damage from the previous member.
    turn.damage = 0;
    const BattleMon& user = turn.attacker();
    if (turn.side == Side::ENEMY && !turn.battle.is_trainer_battle) {
        turn.emit({.type = BattleEventType::BEAT_UP_ATTACK,
                   .species = user.species,
                   .name = user.display_name()});
        damage_stats(turn);
        return;
    }
    if (turn.side == Side::PLAYER && !user.has(Gen2Substatus::IN_LOOP)) {
        turn.delay(BEAT_UP_DELAY_FRAMES);
    }
    const int index = striking_member(turn);
    const BattleMon* member = index >= 0 ? &turn.battle.party(turn.side)[index] : nullptr;
    // A member that is missing, fainted or has a status condition does not strike. The rest of the
    // hit is skipped and beat_up_hit keeps whatever earlier members made of it.
    if (member == nullptr || member->is_fainted() || judged_status(turn, *member) != 0) {
        turn.skip_through("buildopponentrage"_command);
        return;
    }
    turn.beat_up_hit = true;
    turn.emit({.type = BattleEventType::BEAT_UP_ATTACK,
               .index = index,
               .species = member->species,
               .name = member->display_name()});
    const auto base = [&](const BattleMon& mon) -> const StatValues& {
        return turn.data().creatures().species(mon.species).stats;
    };
    // Both stats are the base values of the species, so neither stat stages nor the members' own
    // stats count. Only the striking member's level enters through the override.
    turn.attack_stat = base(*member)[Stat::ATTACK];
    turn.defense_stat = base(turn.defender())[Stat::DEFENSE];
    turn.level_override = member->level;
    turn.power_override = turn.move->power;
}

void beat_up_fail_text(Gen2Turn& turn) {
    // Silent once any member has struck in this turn, so the failure line appears only when nobody
    // did.
    if (!turn.beat_up_hit) {
        turn.emit(BattleEventType::MOVE_FAILED);
    }
}

} // namespace tavrel::EffectCommands
