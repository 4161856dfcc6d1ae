/*
 * Handles the points where a battle waits for an answer: a move to learn, a baton pass, a move to
 * mimic, a replacement, an offered switch, or whether to go on after a faint. What is open can be
 * read from the battle itself, and has_open_question gathers most of it. A refused answer about a
 * move, a baton pass or an offered switch returns no events and leaves the question open. Baton
 * pass and mimic interrupt a turn, so their answers end in resume_turn.
 */
#include "game/battle/rules/questions.h"

#include "game/battle/ai/trainer_switching.h"
#include "game/battle/moves/effect_commands.h"
#include "game/battle/rules/battle_experience.h"
#include "game/battle/rules/battle_habits.h"
#include "game/battle/rules/entrances.h"
#include "game/battle/rules/escape.h"
#include "game/battle/rules/turn_flow.h"
#include "game/data/creatures/move_forget.h"
#include "game/data/game_data.h"

namespace tavrel {

namespace {

BattleEvent learning_event(const Battle& battle, BattleEventType type, const MoveOffer& offer) {
    const BattleMon& learner = battle.party(Side::PLAYER)[offer.index];
    return {.type = type,
            .side = Side::PLAYER,
            .index = offer.index,
            .species = learner.persistent_species(),
            .name = learner.display_name()};
}

/// A trainer with more than one left tells whom it sends, unless the rules are strict.
bool should_offer_switch(const Battle& battle) {
    // The battler on the field is one of the healthy ones, so more than one is needed to have a
    // choice. A fainted one has to be replaced instead.
    return battle.is_trainer_battle && !battle.battle_style_set && !battle.in_battle_tower &&
           !battle.is_link_battle && battle.party(Side::PLAYER).healthy_count() > 1 &&
           !battle.mon(Side::PLAYER).is_fainted();
}

void bring_enemy_in(Battle& battle, bool with_offer, BattleEvents& events) {
    const int target = replacement_target(battle, Side::ENEMY);
    if (target < 0) {
        return;
    }
    if (!with_offer) {
        send_out(battle, Side::ENEMY, target, events);
        return;
    }
    // The enemy is not sent in yet. Its choice is kept here until answer_switch_offer carries it
    // out, whatever the answer.
    battle.pending_switch_offer = target;
    events.push_back({.type = BattleEventType::SWITCH_OFFERED,
                      .side = Side::PLAYER,
                      .index = target,
                      .species = battle.party(Side::ENEMY)[target].species});
}

/// What an egg in the save's first place is worth, or else the first battler.
int runner_speed(const Battle& battle) {
    // A negative first_slot_speed means there is none. Either value stands in for the active
    // battler, which has fainted by the time answer_use_next runs.
    return battle.first_slot_speed >= 0 ? battle.first_slot_speed
                                        : battle.party(Side::PLAYER)[0].stats[Stat::SPEED];
}

} // namespace

bool has_open_question(const Battle& battle) {
    return awaiting_replacement(battle) || !battle.move_offers.empty() ||
           battle.pending_baton_pass != Side::NONE || battle.pending_switch_offer >= 0 ||
           battle.pending_mimic.has_value();
}

// The pointer leads into move_offers, whose front learn_move and decline_move erase, so it must
// not be kept across them.
const MoveOffer* pending_learn(const Battle& battle) {
    return battle.move_offers.empty() ? nullptr : &battle.move_offers.front();
}

BattleEvents learn_move(Battle& battle, int forget_slot) {
    if (battle.move_offers.empty()) {
        return {};
    }
    // A copy, because the entry is erased before the event is built from it.
    const MoveOffer offer = battle.move_offers.front();
    BattleMon& learner = battle.party(Side::PLAYER)[offer.index];
    const int forgot = learner.persistent_move(forget_slot);
    // An empty slot or an HM move cannot be given up. The offer stays in front, so another slot
    // can be chosen or the move declined.
    if (forgot == 0 || Gen2MoveForget::of(battle.data).is_hm_move(forgot)) {
        return {};
    }
    BattleMon& active = battle.player();
    // Compared before replace_move runs, while the slots still hold the old moves.
    if (battle.habits.forgetting_ends_disable && active.disabled_slot >= 0 &&
        active.move_at(active.disabled_slot) == forgot) {
        active.disabled_slot = -1;
        active.disable_turns = 0;
    }
    learner.with_own_record([&] { learner.replace_move(forget_slot, offer.move); });
    adopt_learned_moves(battle, offer.index);
    battle.move_offers.erase(battle.move_offers.begin());
    battle.party_log.learned.push_back({offer.index, offer.move});

    BattleEvent event = learning_event(battle, BattleEventType::MOVE_FORGOTTEN, offer);
    event.forgot = forgot;
    event.learned = offer.move;
    event.slot = forget_slot;
    return {event};
}

BattleEvents decline_move(Battle& battle) {
    if (battle.move_offers.empty()) {
        return {};
    }
    const MoveOffer offer = battle.move_offers.front();
    battle.move_offers.erase(battle.move_offers.begin());
    BattleEvent event = learning_event(battle, BattleEventType::MOVE_DECLINED, offer);
    event.move = offer.move;
    return {event};
}

void request_baton_pass(Battle& battle, Side side) {
    battle.pending_baton_pass = side;
}

BattleEvents pass_to(Battle& battle, int index) {
    const Side side = battle.pending_baton_pass;
    if (side == Side::NONE || !battle.party(side).can_send_out(index)) {
        return {};
    }
    // Cleared before the turn resumes, since has_open_question would still count it as open.
    battle.pending_baton_pass = Side::NONE;
    BattleEvents events;
    baton_pass_send_out(battle, side, index, events);
    resume_turn(battle, events);
    return events;
}

void baton_pass_send_out(Battle& battle, Side side, int index, BattleEvents& events) {
    // Taken before send_out, after which battle.mon(side) is the newcomer.
    const Baton baton = battle.mon(side).capture_passed_state();
    if (!send_out(battle, side, index, events, Entrance::BATON_PASS)) {
        return;
    }
    BattleMon& mon = battle.mon(side);
    mon.apply_passed_state(baton);
    mon.clear(Gen2Substatus::ENCORED | Gen2Substatus::TRANSFORMED);
    // A nightmare is passed on only to a newcomer that is asleep itself.
    if (!Gen2Status::is_asleep(mon.status)) {
        mon.clear(Gen2Substatus::NIGHTMARE);
    }
    // These slots point into the move list of the one that left and would name the wrong moves
    // here.
    mon.disabled_slot = mon.encored_slot = -1;
    mon.disable_turns = mon.encore_turns = 0;
    mon.last_move_used = 0;
    // Attraction and trapping tie two battlers together, so both sides lose them when one leaves.
    for (const Side each : SIDES) {
        battle.mon(each).clear(Gen2Substatus::ATTRACTED);
        battle.mon(each).trapped_turns = battle.mon(each).trapping_move = 0;
    }
    mon.hold_stats(HeldStats::STAGED);
    if (mon.is_fainted()) {
        return; // spikes were waiting
    }
    if (mon.has(Gen2Substatus::SUBSTITUTE)) {
        events.push_back({.type = BattleEventType::SUBSTITUTE_PIC, .side = side, .raised = true});
    }
    if (mon.minimized) {
        events.push_back({.type = BattleEventType::MINIMIZED, .side = side});
    }
}

void request_mimic(Battle& battle, Side side, int slot) {
    battle.pending_mimic = {side, slot};
}

// Without a pending mimic the list is a default one. answer_mimic relies on that to refuse the
// choice before it reads pending_mimic.
MoveSlots mimic_choices(const Battle& battle) {
    return battle.pending_mimic ? battle.mon(opponent_of(battle.pending_mimic->side)).moves
                                : MoveSlots();
}

BattleEvents answer_mimic(Battle& battle, int choice) {
    const MoveSlots choices = mimic_choices(battle);
    if (choice < 0 || choice >= static_cast<int>(choices.size()) || choices[choice].move == 0) {
        return {};
    }
    // Side and slot are copied out, as the reset below discards them.
    const auto [side, slot] = *battle.pending_mimic;
    battle.pending_mimic.reset();
    BattleEvents events;
    Gen2Turn turn(battle, side, slot, Gen2MoveEffect::MIMIC_MOVE, events);
    EffectCommands::gen1_mimic_learn(turn, slot, choices[choice].move);
    resume_turn(battle, events);
    return events;
}

BattleEvents answer_switch_offer(Battle& battle, int index) {
    const int offered = battle.pending_switch_offer;
    // A negative index declines the offer.
    const bool accepted = index >= 0;
    if (offered < 0 || (accepted && !battle.party(Side::PLAYER).can_send_out(index))) {
        return {};
    }
    battle.pending_switch_offer = -1;
    BattleEvents events;
    // The enemy comes in on either answer, ahead of the player's switch. If the player switches
    // too, the participants start again with the newcomer, and the enemy's spikes are settled once
    // both are in.
    send_out(battle, Side::ENEMY, offered, events, Entrance::SWITCH, !accepted);
    if (accepted) {
        send_out(battle, Side::PLAYER, index, events);
        battle.participants.begin_with(index);
        hurt_by_spikes(battle, Side::ENEMY, events);
    }
    award_experience(battle, events, 0); // spikes may have felled the newcomer
    return events;
}

bool must_replace(const Battle& battle, Side side) {
    // A battle that is over asks for no replacement, even with a fainted battler on the field.
    return !battle.is_over() && battle.mon(side).is_fainted();
}

bool awaiting_replacement(const Battle& battle) {
    return must_replace(battle, Side::PLAYER) || must_replace(battle, Side::ENEMY);
}

bool asking_use_next(const Battle& battle) {
    // Asked in battles without a trainer, and not again once answer_use_next has set the flag.
    return must_replace(battle, Side::PLAYER) && !battle.is_trainer_battle &&
           !battle.use_next_answered;
}

BattleEvents answer_use_next(Battle& battle, bool use_next) {
    BattleEvents events;
    if (!asking_use_next(battle)) {
        return events;
    }
    battle.use_next_answered = true;
    // If the run fails or is blocked, the question still counts as answered, and the fallen
    // battler remains to be replaced.
    if (!use_next && attempt_run(battle, events, runner_speed(battle)) == RunOutcome::FLED) {
        events.push_back({.type = BattleEventType::OVER, .fled = true});
    }
    return events;
}

BattleEvents replace_fallen(Battle& battle, int index) {
    BattleEvents events;
    // Noted before anyone is sent in, so it tells who had fallen at the start.
    const bool enemy_too = must_replace(battle, Side::ENEMY);
    if (battle.pending_switch_offer >= 0 || battle.pending_baton_pass != Side::NONE ||
        battle.pending_mimic) {
        return events;
    }
    if (must_replace(battle, Side::PLAYER)) {
        if (!send_out(battle, Side::PLAYER, index, events)) {
            return events;
        }
        // With both down, the player sends first and gets no offer to switch. The index is for the
        // player's side alone; the enemy's comes from replacement_target.
        if (enemy_too) {
            bring_enemy_in(battle, false, events);
        }
    } else if (enemy_too) {
        bring_enemy_in(battle, should_offer_switch(battle), events);
    }
    award_experience(battle, events, 0); // spikes may have felled the newcomer
    return events;
}

int replacement_target(Battle& battle, Side side) {
    // The AI picks for the enemy, while the player's side takes the first healthy battler.
    // bring_enemy_in takes a negative result to mean that there is no one to send.
    return side == Side::ENEMY ? Gen2AISwitch::pick_target(battle)
                               : battle.party(side).first_healthy();
}

} // namespace tavrel
