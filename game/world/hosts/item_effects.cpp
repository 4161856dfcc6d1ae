/*
 * Works out what an item does outside battle and applies it to one creature, or to the whole
 * party, in the save that is handed over. apply_item_effect() first deals with items that need no
 * target, then checks the target and packs everything into a Use, which the function for the
 * item's role changes in place. Each returns an ItemUse that tells what happened, or a refusal.
 * Neither the pack nor the world state is changed here: repel steps and the spent item are left to
 * the caller.
 */
#include "game/world/hosts/item_effects.h"

#include "game/battle/rules/battle_items.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/growth/evolution.h"
#include "game/growth/experience.h"
#include "game/growth/item_roles.h"
#include "game/growth/status.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_battle_adapter.h"
#include "game/world/rules/pack/pack_habits.h"

namespace tavrel {

namespace {

using Kind = ItemUse::Kind;

// In stat experience: the cap is 25600 and a step 2560, so ten vitamins bring an untrained stat
// exactly to the cap. The cap is tested before the step is added, so 25599 still takes one and
// ends at 28159.
constexpr int VITAMIN_CAP = 100 * 256, VITAMIN_STEP = 10 * 256;
constexpr int BY_ITEM = 2, BY_TRADE = 3; ///< how species evolve

const ItemUse NO_EFFECT = ItemUse::refusal(refusals::ITEM_HAS_NO_EFFECT);

/// One use of an item on one creature.
struct Use {
    const HostWorld& host;
    const GameData& data;
    const Gen2SaveData& save;
    Gen2SaveMon& mon;
    const Item& item;
    const ItemRole& role;
    int move_slot;

    void please(HappinessChange change) {
        mon.happiness = change_happiness(data, mon.happiness, change);
    }
    // Called once an effect is certain, so that a refused item leaves no bitter taste and costs no
    // happiness.
    ItemUse taken(ItemUse effect) {
        if (const auto taste = bitter_taste(item.number)) {
            please(*taste);
            effect.bitter = true;
        }
        return effect;
    }
    // The range is tested first because the slot comes from the caller and is -1 when none was
    // chosen.
    bool has_move() const {
        return move_slot >= 0 && move_slot < Gen2SaveMon::MAX_MOVES && mon.moves[move_slot] != 0;
    }
};

ItemUse revive(Use& use) {
    if (use.mon.hp > 0) {
        return NO_EFFECT;
    }
    const int most = max_hp(use.mon, use.data);
    // Half is rounded down but never to nothing: a maximum of 45 gives 22, and a maximum of 1
    // gives 1, since 0 would leave it fainted.
    use.mon.hp = use.role.whole ? most : std::max(most / 2, 1);
    return use.taken({.kind = Kind::REVIVE, .healed = use.mon.hp});
}

ItemUse heal_with(Use& use) {
    if (use.mon.hp <= 0) {
        return NO_EFFECT;
    }
    const int most = max_hp(use.mon, use.data), amount = use.item.heal_amount;
    // Capped at the maximum: 90 of 100 HP with an item for 50 gives 100, and `healed` is 10. The
    // lower bound of 0 below keeps HP that are already above the maximum from being cut.
    const int hp = amount >= Item::HEALS_ALL ? most : std::min(use.mon.hp + amount, most);
    ItemUse effect{.kind = Kind::PARTY_ITEM,
                   .healed = std::max(hp - use.mon.hp, 0),
                   .status_cleared = use.mon.status & use.item.status_mask};
    // One of the two is enough, so an item that does both also works at full health if it clears a
    // status.
    if (effect.healed == 0 && effect.status_cleared == 0) {
        return NO_EFFECT;
    }
    use.mon.hp += effect.healed;
    use.mon.status &= ~use.item.status_mask;
    return use.taken(std::move(effect));
}

ItemUse rare_candy(Use& use) {
    Gen2SaveMon& mon = use.mon;
    if (mon.level >= Gen2Experience::MAX_LEVEL) {
        return NO_EFFECT;
    }
    // Must be read before the level and the stats change, as the growth of the maximum is added to
    // the current HP: 20 of 50 becomes 23 of 53.
    const int before = max_hp(mon, use.data);
    const int growth_rate = use.data.creatures().species(mon.species).growth_rate;
    ++mon.level;
    // Experience is set to the total for the new level, so that level and experience agree.
    mon.exp = Gen2Experience::total_exp_at(growth_rate, mon.level, use.host.rules);
    calc_stats(mon, use.data);
    mon.hp += max_hp(mon, use.data) - before;
    use.please(level_up_happiness(use.data, mon.caught_location, use.host.landmark));

    ItemUse effect{.kind = Kind::RARE_CANDY, .level = mon.level};
    // Moves are only offered, not learned. One that it knows already is left out.
    for (const int move : use.data.creatures().moves_learned_at(mon.species, mon.level)) {
        if (std::ranges::find(mon.moves, move) == mon.moves.end()) {
            effect.move_offers.push_back(move);
        }
    }
    // Converted after the level has gone up, so that the evolution is judged by the new level. It
    // is only reported here; the creature keeps its species.
    if (const auto battler = SaveBattleAdapter::to_battle_mon(use.data, use.host.rules, mon)) {
        effect.evolution = Gen2Evolution::level_evolution(*battler, use.host.map_time_of_day);
    }
    return effect;
}

ItemUse restore_pp(Use& use) {
    // An item that restores all moves needs no slot; the others need one in range. An empty slot
    // in range passes here, restores nothing and ends as "no effect".
    if (!use.role.whole && (use.move_slot < 0 || use.move_slot >= Gen2SaveMon::MAX_MOVES)) {
        return ItemUse::refusal(refusals::MOVE_SLOT_REQUIRED);
    }
    ItemUse effect{.kind = Kind::RESTORE_PP};
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        const int move = use.mon.moves[slot];
        if (move == 0 || (!use.role.whole && slot != use.move_slot)) {
            continue;
        }
        // No value means that this move gains nothing. It is not counted, and if no move gains,
        // the item is refused.
        if (const auto pp = pp_after_item(use.data, use.item.number, move, use.mon.pp[slot],
                                          use.mon.pp_ups[slot])) {
            use.mon.pp[slot] = *pp;
            ++effect.restored;
        }
    }
    return effect.restored > 0 ? effect : NO_EFFECT;
}

ItemUse pp_up(Use& use) {
    if (!use.has_move()) {
        return ItemUse::refusal(refusals::MOVE_SLOT_REQUIRED);
    }
    const int slot = use.move_slot, move = use.mon.moves[slot];
    if (use.mon.pp_ups[slot] >= MoveData::MAX_PP_UPS || move == Gen2Layout::SKETCH_MOVE) {
        ItemUse refusal = ItemUse::refusal(refusals::PP_MAXED_OUT);
        refusal.move = move;
        return refusal;
    }
    // The current PP rise by as much as the maximum: if that goes from 35 to 40, 12 PP become 17.
    // The old maximum must be read before the count goes up.
    const int before = max_pp(use.mon, use.data, slot);
    ++use.mon.pp_ups[slot];
    use.mon.pp[slot] += max_pp(use.mon, use.data, slot) - before;
    return {.kind = Kind::PP_UP, .move = move};
}

ItemUse vitamin(Use& use) {
    auto& trained = use.mon.stat_exp;
    // Points at the value to train, so that test and step work on the same one. Any role stat not
    // named here trains `special`.
    int* const stat = use.role.stat == Stat::HP        ? &trained.hp
                      : use.role.stat == Stat::ATTACK  ? &trained.attack
                      : use.role.stat == Stat::DEFENSE ? &trained.defense
                      : use.role.stat == Stat::SPEED   ? &trained.speed
                                                       : &trained.special;
    if (*stat >= VITAMIN_CAP) {
        return NO_EFFECT;
    }
    *stat += VITAMIN_STEP;
    calc_stats(use.mon, use.data);
    use.please(HappinessChange::USED_ITEM);
    return {.kind = Kind::VITAMIN, .stat = use.role.stat};
}

/// Into what the item makes it evolve: a stone, or an item for which a mod says so.
Gen2Evolution::TradeEvolution item_evolution(const Use& use) {
    // A method of 0 means that the item's data names none; then only a stone goes on. An empty
    // result, with a null `row`, lets the caller try the item's other effects.
    const int method = use.item.evolution_method;
    const auto battler = SaveBattleAdapter::to_battle_mon(use.data, use.host.rules, use.mon);
    if (!battler || (method == 0 && !Gen2Evolution::is_stone(use.data, use.item.number))) {
        return {};
    }
    // Decided before the held item is looked at below, because a trade evolution may consume that
    // item.
    if (method == BY_TRADE) {
        return Gen2Evolution::trade_evolution(*battler);
    }
    if ((method != 0 && method != BY_ITEM) || stops_evolution(use.data, use.mon.item)) {
        return {};
    }
    // A parameter of 0 stands for the item itself, so a plain stone is looked up by its own
    // number.
    const int parameter = use.item.evolution_parameter;
    return {Gen2Evolution::item_evolution(*battler, parameter != 0 ? parameter : use.item.number)};
}

ItemUse evolve_with(Use& use, const Gen2Evolution::TradeEvolution& evolution) {
    if (SaveBattleAdapter::is_walking_companion(use.data, use.save, use.mon)) {
        return ItemUse::refusal(refusals::STARTER_REFUSES);
    }
    // `evolution.row` must not be null; apply_item_effect() tests that before it calls. The
    // creature is changed in place.
    auto done = apply_evolution(use.data, use.host.rules, use.mon, evolution.row->target,
                                evolution.consumed_item != 0);
    if (!done) {
        return NO_EFFECT;
    }
    // The offers are copied before `*done` is moved from on the next line; the other way round
    // they could be empty.
    ItemUse effect{.kind = Kind::EVOLUTION, .move_offers = done->move_offers};
    effect.evolved = std::move(*done);
    return effect;
}

/// Brings the whole party back to life.
ItemUse sacred_ash(const GameData& data, Gen2SaveData& save) {
    // One fainted member is enough to use it, and then the others are healed as well. `healed`
    // sums up what all of them gained.
    if (std::ranges::none_of(save.party, has_fainted)) {
        return NO_EFFECT;
    }
    ItemUse effect{.kind = Kind::SACRED_ASH};
    for (Gen2SaveMon& mon : save.party) {
        const int before = mon.hp;
        heal(mon, data);
        effect.healed += mon.hp - before;
    }
    return effect;
}

} // namespace

ItemUse apply_item_effect(const HostWorld& host, Gen2SaveData& save, int number,
                          ItemTarget target) {
    const GameData& data = host.data();
    const Item& item = data.items().item(number);
    const ItemRole& role = item_role(data, number);
    if (item.number == 0) {
        return ItemUse::refusal("unknown_item");
    }
    // Repels and the ash come before the target is checked, since they work without one and the
    // default index of -1 would be refused.
    if (role.kind == ItemRole::Kind::REPEL) {
        const bool one_at_a_time = !Gen2WorldPack::PackHabits::of(data).repels_replace_each_other;
        if (one_at_a_time && host.state().values().repel_steps > 0) {
            return ItemUse::refusal(refusals::REPEL_STILL_IN_EFFECT);
        }
        return {.kind = Kind::REPEL, .repel_steps = role.amount};
    }
    if (role.kind == ItemRole::Kind::SACRED_ASH) {
        return sacred_ash(data, save);
    }
    if (target.party_index < 0 || target.party_index >= static_cast<int>(save.party.size())) {
        return ItemUse::refusal(refusals::PARTY_MEMBER_REQUIRED);
    }
    Use use{host, data, save, save.party[target.party_index], item, role, target.move_slot};
    if (use.mon.is_egg) {
        return ItemUse::refusal(refusals::USED_ON_EGG);
    }
    // These roles return before evolution is considered, so they keep their effect even if the
    // item's data names an evolution method.
    switch (role.kind) {
        case ItemRole::Kind::RARE_CANDY:
            return rare_candy(use);
        case ItemRole::Kind::RESTORE_PP:
            return restore_pp(use);
        case ItemRole::Kind::PP_UP:
            return pp_up(use);
        default:
            break;
    }
    // Evolution goes before the roles below: a vitamin whose data makes this creature evolve does
    // that and trains nothing. If no evolution fits, the item works as usual.
    if (const auto evolution = item_evolution(use); evolution.row) {
        return evolve_with(use, evolution);
    }
    switch (role.kind) {
        case ItemRole::Kind::VITAMIN:
            return vitamin(use);
        case ItemRole::Kind::REVIVE:
            return revive(use);
        default:
            // All other roles end here. An item that heals nothing and clears no status is refused
            // as having no effect.
            return heal_with(use);
    }
}

} // namespace tavrel
