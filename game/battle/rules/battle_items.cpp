/*
 * Carries out items in battle, both those the player takes from the bag and those an enemy trainer
 * uses. A bag item first passes the general refusals, then its role decides which handler gets it;
 * the handler changes the battle and returns what happened, with any events to show, or a reason
 * for refusing. The bag itself is not touched, so the caller has to look at the result's kind and
 * `spent`. A trainer's item takes another path: it leaves the trainer's list here, and its events
 * go straight into the list passed in.
 */
#include "game/battle/rules/battle_items.h"

#include "game/battle/ai/gen1_trainer_ai.h"
#include "game/battle/ai/trainer_items.h"
#include "game/battle/rules/battle_habits.h"
#include "game/battle/rules/turn_flow.h"
#include "game/core/sound/gen1_sfx.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/battle_animation.h"
#include "game/gen1/layout/editions.h"
#include "game/growth/growth_habits.h"
#include "game/growth/item_roles.h"
#include "game/import/layout/shared_content.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

using Kind = BagItemResult::Kind;

// Compared for equality in heal(): only an item whose mask has all eight bits also cures
// confusion.
constexpr int EVERY_STATUS = 255;

// The reason is only a view, so pass literals or constants. `spent` keeps its default of true even
// here, so the kind must be checked first.
BagItemResult failed(std::string_view reason) {
    return {.reason = reason};
}

void taste(const Battle& battle, BattleMon& mon, int item, ItemEffect& effect) {
    if (const auto bitter = bitter_taste(item)) {
        mon.happiness = change_happiness(battle.data, mon.happiness, *bitter);
        effect.bitter = true;
    }
}

// On the battler on the field.

BagItemResult play_flute(Battle& battle) {
    // The kind is set before anybody is woken, so playing to a party that is wide awake still
    // succeeds, with `woken` at 0.
    BagItemResult result{.kind = Kind::FLUTE, .spent = false};
    const auto wake = [&](BattleMon& mon, bool counts) {
        if (Gen2Status::is_asleep(mon.status)) {
            // Only the sleep bits go; any other bits of the status stay. `counts` affects the
            // tally, not the waking.
            mon.status &= ~Gen2Status::SLEEP_MASK;
            result.woken += counts ? 1 : 0;
        }
    };
    for (BattleMon& mon : battle.party(Side::PLAYER).mons()) {
        wake(mon, true);
    }
    if (battle.is_trainer_battle) {
        for (BattleMon& mon : battle.party(Side::ENEMY).mons()) {
            wake(mon, true);
        }
    } else {
        // Against a wild foe the edition decides whether it is counted. With two sleepers in the
        // party and a sleeping foe, `woken` is 3 or 2, though all three wake.
        wake(battle.enemy(), Gen1Layout::flute_counts_wild(battle.data.id()));
    }
    return result;
}

BagItemResult use_x_item(Battle& battle, int item) {
    const auto effect = apply_x_item(battle, Side::PLAYER, item);
    if (!effect) {
        return failed(refusals::ITEM_HAS_NO_EFFECT);
    }
    BagItemResult result{.kind = Kind::ACTIVE_ITEM, .effect = *effect};
    // Logged before the split below, so items that set a substatus are recorded as well as those
    // that raise a stat.
    battle.party_log.x_items.push_back(battle.party(Side::PLAYER).active);
    if (!effect->stat) {
        return result;
    }
    BattleMon& user = battle.player();
    // Depends on the item having a stat, not on the stat rising: at the highest stage the item is
    // still spent and happiness still changes, with STAT_CHANGE_FAILED as the event.
    user.happiness = change_happiness(battle.data, user.happiness, HappinessChange::USED_X_ITEM);
    const bool raised = effect->raised.value_or(false);
    // Pushed ahead of the stat event so that the animation comes before the message.
    if (battle.habits.raised_stats_are_shown && raised) {
        result.events.push_back({.type = BattleEventType::ANIMATION,
                                 .side = Side::PLAYER,
                                 .index = Gen1Layout::ANIM_ID_XSTATITEM[0],
                                 .off_field = battle.off_field()});
    }
    result.events.push_back(battle.stamped(
        {.type = raised ? BattleEventType::STAT_CHANGED : BattleEventType::STAT_CHANGE_FAILED,
         .side = Side::PLAYER,
         .target = Side::PLAYER,
         .stat = effect->stat,
         .by = 1}));
    return result;
}

BagItemResult snap_out(Battle& battle) {
    if (!battle.player().has(Gen2Substatus::CONFUSED)) {
        return failed(refusals::ITEM_HAS_NO_EFFECT);
    }
    battle.player().cure_confusion();
    BagItemResult result{.kind = Kind::ACTIVE_ITEM};
    result.effect.unconfused = true;
    result.events.push_back(
        battle.stamped({.type = BattleEventType::SNAPPED_OUT, .side = Side::PLAYER}));
    return result;
}

// On any member. Nothing means that it would not help.

std::optional<ItemEffect> revive(Battle& battle, int index, const ItemRole& role) {
    BattleMon& mon = battle.party(Side::PLAYER)[index];
    if (!mon.is_fainted() || battle.losses_last) {
        return std::nullopt;
    }
    // Half is rounded down but never to 0: 45 gives 22, and a maximum of 1 gives 1, since 0 would
    // leave the member fainted.
    mon.hp = role.whole ? mon.max_hp() : std::max(mon.max_hp() / 2, 1);
    // The traces of the fainting go together with it, so that a later fainting of this member
    // starts with its bit clear.
    battle.faint_charged.reset(static_cast<std::size_t>(index));
    battle.participants.revive(index);
    ItemEffect effect;
    effect.revived = true;
    effect.healed = mon.hp;
    return effect;
}

std::optional<ItemEffect> restore_pp(const Battle& battle, BattleMon& mon, bool active, int item,
                                     int move_slot) {
    const ItemRole& role = item_role(battle.data, item);
    int restored = 0;
    for (int slot = 0; slot < BattleMon::MAX_MOVES; ++slot) {
        // Works on the lasting moves of the member, which can differ from what it knows on the
        // field.
        const MoveSlot kept = mon.persistent_slot(slot);
        // An item that is not `whole` fills just the chosen slot. With the default of -1 no slot
        // matches, nothing is restored and the item is refused.
        if (kept.move == 0 || (!role.whole && slot != move_slot)) {
            continue;
        }
        if (const auto pp = pp_after_item(battle.data, item, kept.move, kept.pp, kept.pp_ups)) {
            mon.set_persistent_pp(slot, *pp);
            ++restored;
        }
    }
    if (restored == 0) {
        return std::nullopt;
    }
    // Copies by slot number, whatever move stands there: the second move on the field gets the PP
    // of the second lasting one.
    if (battle.habits.ethers_fill_copied_moves && active) {
        for (int slot = 0; mon.has_slot(slot); ++slot) {
            mon.moves[slot].pp = mon.persistent_pp(slot);
        }
    }
    ItemEffect effect;
    effect.pp_restored = restored;
    return effect;
}

std::optional<ItemEffect> heal(const Battle& battle, BattleMon& mon, bool active,
                               const Item& item) {
    if (mon.is_fainted()) {
        return std::nullopt;
    }
    const int amount = item.heal_amount >= Item::HEALS_ALL ? mon.max_hp() : item.heal_amount;
    // False for benched members under either table, and for everybody in the first generation.
    const bool on_battler = active && battle.habits.medicine_clears_the_battle;
    ItemEffect effect;
    effect.healed = mon.heal(amount);
    effect.status_cleared = mon.status & item.status_mask;
    const bool cures_all = on_battler && item.status_mask == EVERY_STATUS;
    effect.unconfused = cures_all && mon.has(Gen2Substatus::CONFUSED);
    // Any one of the three is enough. A battler with full HP and no ailment can still take a cure
    // for everything if it is confused.
    if (*effect.healed == 0 && *effect.status_cleared == 0 && !*effect.unconfused) {
        return std::nullopt;
    }
    if (cures_all) {
        mon.cure_confusion(); // turns may be left from somebody who was confused in its place
    }
    if (*effect.status_cleared != 0) {
        mon.status = Gen2Status::NONE;
        mon.gen1_renew_stats(); // burns and paralysis have left their mark on them
    }
    // The second half holds even if no ailment was cured: a healing item that also has a status
    // mask resets the counter and releases the stats of a healthy battler that it gave HP.
    if (*effect.status_cleared != 0 || (on_battler && item.status_mask != 0)) {
        mon.toxic_counter = 0;
        mon.release_stats();
    }
    if (on_battler && item.status_mask != 0) {
        mon.clear(Gen2Substatus::NIGHTMARE);
    }
    return effect;
}

/// The third first-generation edition refuses to refill borrowed moves.
bool pp_item_refused(const Battle& battle, const BattleMon& mon, bool active) {
    // All three must hold, so in this edition too a benched member, or a battler that has not
    // transformed, can be refilled.
    return battle.data.id() == RomRegistry::OSTRIN && active && mon.is_transformed();
}

BagItemResult use_party_item(Battle& battle, const Item& item, int index, int move_slot) {
    Party& party = battle.party(Side::PLAYER);
    // The default target of -1 ends here, before the party is indexed.
    if (!party.has(index)) {
        return failed(refusals::PARTY_MEMBER_REQUIRED);
    }
    BattleMon& mon = party[index];
    const bool active = index == party.active;
    const ItemRole& role = item_role(battle.data, item.number);
    std::optional<ItemEffect> effect;
    if (role.kind == ItemRole::Kind::REVIVE) {
        effect = revive(battle, index, role);
    } else if (role.kind == ItemRole::Kind::RESTORE_PP) {
        if (pp_item_refused(battle, mon, active)) {
            return failed(refusals::ITEM_NOT_USABLE_HERE);
        }
        effect = restore_pp(battle, mon, active, item.number, move_slot);
    } else {
        // Takes every role without a branch of its own; an item that neither heals nor cures comes
        // out as having no effect.
        effect = heal(battle, mon, active, item);
    }
    if (!effect) {
        return failed(refusals::ITEM_HAS_NO_EFFECT);
    }
    // Comes after the refusal, so an item that did not help costs no happiness.
    if (role.kind != ItemRole::Kind::RESTORE_PP) {
        taste(battle, mon, item.number, *effect);
    }
    return {.kind = Kind::PARTY_ITEM, .target = index, .effect = *effect};
}

} // namespace

bool allows_bag_items(const Battle& battle) {
    return !battle.in_battle_tower && !battle.is_link_battle;
}

BagItemResult use_bag_item(Battle& battle, int item, int target_index, int move_slot) {
    // The first check that fails gives the reason, and nothing in the battle has changed by then.
    if (battle.is_over()) {
        return failed("battle_not_running");
    }
    if (!allows_bag_items(battle)) {
        return failed("items_cant_be_used_here");
    }
    const Item& definition = battle.data.items().item(item);
    if (definition.number == 0) {
        return failed("unknown_item");
    }
    if (definition.battle_menu == SharedContent::ITEMMENU_NOUSE) {
        return failed(refusals::ITEM_NOT_USABLE_HERE);
    }
    switch (item_role(battle.data, item).kind) {
        case ItemRole::Kind::DOLL:
            if (battle.is_trainer_battle) {
                return failed(refusals::ITEM_NOT_USABLE_HERE);
            }
            battle.force_out(Side::PLAYER);
            return {.kind = Kind::FLED};
        case ItemRole::Kind::FLUTE:
            return play_flute(battle);
        // These two roles, like the flute and the cure for confusion, ignore the target: they
        // never act on a chosen member.
        case ItemRole::Kind::X_STAT:
        case ItemRole::Kind::X_SUBSTATUS:
            return use_x_item(battle, item);
        case ItemRole::Kind::CURE_CONFUSION:
            return snap_out(battle);
        default:
            return use_party_item(battle, definition, target_index, move_slot);
    }
}

bool asks_for_move_slot(const Battle& battle, int item, int target_index) {
    const ItemRole& role = item_role(battle.data, item);
    const Party& party = battle.party(Side::PLAYER);
    // An item that fills all moves needs no choice, and one that will be refused should not ask
    // for it. The target must be a valid index by the time the last test is reached.
    return role.kind == ItemRole::Kind::RESTORE_PP && !role.whole &&
           !pp_item_refused(battle, party[target_index], target_index == party.active);
}

std::optional<ItemEffect> apply_x_item(Battle& battle, Side side, int item) {
    BattleMon& user = battle.mon(side);
    const ItemRole& role = item_role(battle.data, item);
    if (user.is_fainted()) {
        return std::nullopt;
    }
    ItemEffect effect;
    if (role.kind == ItemRole::Kind::X_SUBSTATUS) {
        // In the second generation a flag that is already set refuses the item; in the first the
        // item is used up for nothing.
        if (!battle.habits.x_items_can_be_wasted && user.has(role.substatus)) {
            return std::nullopt;
        }
        user.set(role.substatus);
        effect.substatus = role.substatus;
    } else if (role.kind == ItemRole::Kind::X_STAT) {
        effect.stat = role.stat;
        // A stage that cannot move is reported as `raised` false in a valid effect, not as an
        // empty result, so the caller still counts the item as used.
        effect.raised = user.change_stage(role.stat, 1);
        if (battle.growth.changed_stats_are_kept && *effect.raised) {
            gen1_stat_moved(battle, side, role.stat, side);
        }
    }
    return effect;
}

void gen1_stat_moved(Battle& battle, Side side, Stat stat, Side user) {
    // Accuracy and evasion have stages but no stat to reckon anew; the steps below still run for
    // them.
    if (stat != Stat::ACCURACY && stat != Stat::EVASION) {
        battle.mon(side).gen1_recalculate_stat(stat);
    }
    if (side == Side::PLAYER) {
        battle.player().gen1_apply_badge_boosts();
    }
    // Goes by who acted, not by whose stat moved. If the player raises its own stat, the enemy is
    // penalized again; if the enemy lowers the player's, the player is. It comes after the
    // recalculation, which would otherwise undo it.
    battle.mon(opponent_of(user)).gen1_apply_penalties();
}

void use_trainer_item(Battle& battle, Side side, int item, BattleEvents& events) {
    if (item == 0) {
        return;
    }
    // Removes one copy, so a trainer with two of the same keeps the other. An item that is not on
    // the list is applied all the same.
    const auto held = std::ranges::find(battle.enemy_items, item);
    if (held != battle.enemy_items.end()) {
        battle.enemy_items.erase(held);
    }
    BattleMon& user = battle.mon(side);
    BattleEvent used{.type = BattleEventType::TRAINER_USED_ITEM, .side = side, .item = item};
    if (battle.habits.trainers_have_routines) {
        used.effect = Gen1TrainerAI::apply_item(battle, side, item);
        used.sfx = Gen1TrainerAI::sound_comes_first(item) ? Gen1Sfx::SFX_HEAL_AILMENT : 0;
    } else {
        reset_action_counters(user, -1);
        if (battle.quenloe) {
            user.last_counter_move = 0;
        }
        used.effect = Gen2AIItems::apply(user, item);
        used.sfx = Gen2AIItems::sound_comes_first(item) ? Gen2Sfx::SFX_FULL_HEAL : 0;
    }
    used.species = user.species;
    used.name = user.display_name();
    // Read before `used` is moved into the events, after which its effect can no longer be relied
    // on.
    const bool healed = used.effect.healed.has_value();
    events.push_back(battle.stamped(std::move(used)));
    if (healed) {
        // Built after the item was applied, and pushed after the message about it. In the first
        // generation its sound is 0, so the bar is silent.
        BattleEvent bar = battle.hp_bar(side);
        bar.sfx = battle.habits.trainer_healing_sound;
        events.push_back(std::move(bar));
    }
}

} // namespace tavrel
