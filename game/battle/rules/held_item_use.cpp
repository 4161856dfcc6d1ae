/*
 * Runs the effects of held items, thawing and the countdown of screens. tick_held_items drives the
 * pass over both sides; the three berry functions can also be called alone and return whether the
 * item was used. Each effect checks for itself whether it applies, then changes the battler and
 * appends the events that show it, so the order of calls is also the order of the events. Berries
 * are used up through consume_item, while the gene is cleared directly.
 */
#include "game/battle/moves/move_effect.h"
#include "game/battle/rules/battle_habits.h"
#include "game/battle/rules/residuals.h"
#include "game/core/random.h"
#include "game/growth/held_item.h"

// What battlers hold, and what else wears off with the turn.

namespace tavrel {

namespace {

constexpr int RECOVER_MOVE = 105;
constexpr int BERSERK_GENE_CONFUSION_TURNS = 256;
constexpr int BERSERK_GENE_STAGES = 2;

int held_effect(const Battle& battle, Side side) {
    return Gen2HeldItem::effect_of(battle.data, battle.mon(side).item);
}

/// Uses the item up and tells which it was.
int consume_item(Battle& battle, Side side, BattleEvents& events) {
    events.push_back(status_animation(battle, side, RECOVER_MOVE));
    return std::exchange(battle.mon(side).item, 0);
}

void use_leftovers(Battle& battle, Side side, BattleEvents& events) {
    BattleMon& mon = battle.mon(side);
    // The item is not used up, so it heals again on later turns as long as HP is missing.
    if (mon.is_fainted() || mon.hp >= mon.max_hp() ||
        held_effect(battle, side) != Gen2HeldItem::LEFTOVERS) {
        return;
    }
    const int healed = mon.heal(Gen2HeldItem::leftovers_healing(mon.max_hp()));
    events.push_back(battle.hp_bar(side));
    events.push_back({.type = BattleEventType::RECOVERED_WITH_ITEM,
                      .side = side,
                      .item = mon.item,
                      .amount = healed});
}

void use_pp_berry(Battle& battle, Side side, BattleEvents& events) {
    BattleMon& mon = battle.mon(side);
    if (mon.is_fainted() || held_effect(battle, side) != Gen2HeldItem::RESTORE_PP) {
        return;
    }
    // Only the first move without PP is restored, since the berry is gone after it. The search
    // ends at the first empty slot.
    for (int slot = 0; mon.move_at(slot) != 0; ++slot) {
        if (mon.pp_left(slot) > 0) {
            continue;
        }
        const int move = mon.move_at(slot);
        mon.moves[slot].pp = Gen2HeldItem::restored_pp(move);
        const int item = consume_item(battle, side, events);
        events.push_back({.type = BattleEventType::RESTORED_PP,
                          .side = side,
                          .move = move,
                          .slot = slot,
                          .item = item,
                          .amount = mon.pp_left(slot)});
        return;
    }
}

void roll_thaw(Battle& battle, Side side, BattleEvents& events) {
    BattleMon& mon = battle.mon(side);
    // The roll stands last, so it is made only for a battler that is frozen, has not fainted and
    // was not frozen just now.
    if (battle.habits.ice_can_melt && !mon.is_fainted() &&
        Gen2Status::has(mon.status, Gen2Status::FREEZE) && !battle.side(side).just_got_frozen &&
        Gen2Status::rolls_thaw(battle.random)) {
        mon.status = Gen2Status::NONE;
        events.push_back(battle.stamped({.type = BattleEventType::THAWED, .side = side}));
    }
}

void count_down_screen(Battle& battle, Side side, int screen, int& turns, BattleEvents& events) {
    int& screens = battle.side(side).screens;
    // The counter drops only while the screen is up. Starting from 5, four calls bring it to 1 and
    // the fifth ends the screen.
    if (!Gen2Screens::has(screens, screen) || --turns > 0) {
        return;
    }
    turns = 0;
    screens &= ~screen;
    events.push_back({.type = BattleEventType::SCREEN_FADED, .side = side, .screen = screen});
}

void count_down_safeguard(Battle& battle, Side side, BattleEvents& events) {
    count_down_screen(battle, side, Gen2Screens::SAFEGUARD, battle.side(side).safeguard_turns,
                      events);
}

void count_down_screens(Battle& battle, Side side, BattleEvents& events) {
    // Safeguard has its own step and counts down whatever this habit says.
    if (battle.habits.screens_leave_with_their_maker) {
        return;
    }
    BattleSide& field = battle.side(side);
    count_down_screen(battle, side, Gen2Screens::LIGHT_SCREEN, field.light_screen_turns, events);
    count_down_screen(battle, side, Gen2Screens::REFLECT, field.reflect_turns, events);
}

} // namespace

void tick_held_items(Battle& battle, BattleEvents& events) {
    // Each step is done for both sides before the next begins, so leftovers heal both battlers
    // before either restores PP. Swapping the loops would change the order of the events.
    for (const auto step :
         {use_leftovers, use_pp_berry, roll_thaw, count_down_safeguard, count_down_screens}) {
        for (const Side side : SIDES) {
            step(battle, side, events);
        }
    }
    // Here one side finishes before the other starts, the enemy first. Each function looks the
    // item up anew, so one that has been used up is not found by the next.
    for (const Side side : {Side::ENEMY, Side::PLAYER}) {
        use_hp_berry(battle, side, events);
        use_status_berry(battle, side, events);
        use_confusion_berry(battle, side, events);
    }
}

bool use_hp_berry(Battle& battle, Side side, BattleEvents& events) {
    BattleMon& mon = battle.mon(side);
    if (mon.is_fainted() || held_effect(battle, side) != Gen2HeldItem::BERRY ||
        !Gen2HeldItem::wants_hp_berry(mon.hp, mon.max_hp())) {
        return false;
    }
    // Healing comes first because its amount is looked up from the item, which consume_item sets
    // to 0.
    const int healed = mon.heal(Gen2HeldItem::parameter_of(battle.data, mon.item));
    const int item = consume_item(battle, side, events);
    events.push_back(battle.hp_bar(side));
    events.push_back({.type = BattleEventType::RECOVERED_USING_ITEM,
                      .side = side,
                      .item = item,
                      .amount = healed});
    return true;
}

bool use_status_berry(Battle& battle, Side side, BattleEvents& events) {
    BattleMon& mon = battle.mon(side);
    const int effect = held_effect(battle, side);
    if (mon.is_fainted() || !Gen2HeldItem::heals_status(effect, mon.status)) {
        return false;
    }
    // The toxic counter and the nightmare go with the status, so that they do not carry over into
    // a later one.
    mon.status = Gen2Status::NONE;
    mon.toxic_counter = 0;
    mon.clear(Gen2Substatus::NIGHTMARE);
    mon.release_stats();
    // HEAL_STATUS ends confusion as well; the other effects that get this far leave it alone.
    if (effect == Gen2HeldItem::HEAL_STATUS) {
        mon.cure_confusion();
    }
    const int item = consume_item(battle, side, events);
    events.push_back(battle.stamped(
        {.type = BattleEventType::RECOVERED_USING_ITEM, .side = side, .item = item}));
    return true;
}

// Confusion is a substatus, apart from the main status, so a battler that is merely confused is
// handled here.
bool use_confusion_berry(Battle& battle, Side side, BattleEvents& events) {
    BattleMon& mon = battle.mon(side);
    if (mon.is_fainted() || !mon.has(Gen2Substatus::CONFUSED) ||
        !Gen2HeldItem::heals_confusion(held_effect(battle, side))) {
        return false;
    }
    mon.cure_confusion();
    const int item = consume_item(battle, side, events);
    events.push_back({.type = BattleEventType::ITEM_HEALED_CONFUSION, .side = side, .item = item});
    return true;
}

void use_berserk_genes(Battle& battle, BattleEvents& events) {
    for (const Side side : SIDES) {
        BattleMon& mon = battle.mon(side);
        if (mon.item != Gen2HeldItem::BERSERK_GENE_ITEM) {
            continue;
        }
        mon.item = 0;
        // Read before the flag is set, so that the confusion events at the end go out only for a
        // battler that was not confused already.
        const bool was_confused = mon.has(Gen2Substatus::CONFUSED);
        mon.set(Gen2Substatus::CONFUSED);
        // A confusion that is already running keeps its count; otherwise it gets 256 turns.
        if (mon.confusion_turns <= 0) {
            mon.confusion_turns = BERSERK_GENE_CONFUSION_TURNS;
        }
        // The gene is gone and confuses even if the stage does not rise; just the event for the
        // stat is left out then.
        const bool rose = mon.change_stage(Stat::ATTACK, BERSERK_GENE_STAGES);
        events.push_back({.type = BattleEventType::ITEM_ACTIVATED,
                          .side = side,
                          .item = Gen2HeldItem::BERSERK_GENE_ITEM});
        if (rose) {
            events.push_back(battle.stamped({.type = BattleEventType::STAT_CHANGED,
                                             .target = side,
                                             .stat = Stat::ATTACK,
                                             .by = BERSERK_GENE_STAGES}));
        }
        if (!was_confused) {
            events.push_back(status_animation(battle, side, BattleAnim::CONFUSED));
            events.push_back({.type = BattleEventType::CONFUSE_INFLICTED, .target = side});
        }
    }
}

} // namespace tavrel
