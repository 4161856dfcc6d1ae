/*
 * Carries out what the player does with items and moves outside battle, and keeps the outcome in
 * the save. Using an item, teaching by machine or tutor and sharing health all work on a
 * transaction's candidate, whose commit decides the result that the caller gets. A move offered by
 * a new level is written straight into the save instead. place_move() decides for all the teaching
 * functions whether and where a move fits, and the companion hears of a success only after the
 * change is made.
 */
#include "game/world/hosts/item_use.h"

#include "game/data/creatures/move_data.h"
#include "game/data/creatures/move_forget.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/items.h"
#include "game/growth/happiness.h"
#include "game/growth/stored_mon.h"
#include "game/save/save_battle_adapter.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/rules/pack/inventory.h"
#include "game/world/rules/pack/machines.h"

namespace tavrel {

namespace {

/// What is used on nobody (-1) pleases it, too.
bool is_companion(const HostWorld& host, int party_index) {
    // Needs a save even for an index of -1. The callers get here only after a success, which a
    // missing save rules out.
    const auto& party = host.save->party;
    return party_index < 0 ||
           (party_index < std::ssize(party) &&
            SaveBattleAdapter::is_walking_companion(host.data(), *host.save, party[party_index]));
}

void tell_companion(const HostWorld& host, int event, int party_index) {
    if (host.companion) {
        host.companion->modify_happiness(event, is_companion(host, party_index));
    }
}

void tell_companion_of_move(const HostWorld& host, const Taught& taught, int party_index) {
    // `taught` is tested before is_companion(), which would otherwise read a save that may be
    // missing.
    if (host.companion && taught && is_companion(host, party_index)) {
        companion_learned(*host.companion, taught.move);
    }
}

/// Where a move goes, or why it cannot be learned.
Taught place_move(const GameData& data, const Gen2SaveData& save, int party_index, int move,
                  int forget_slot, bool by_machine) {
    if (party_index < 0 || party_index >= static_cast<int>(save.party.size())) {
        return {Result::failure("invalid_party_index")};
    }
    const Gen2SaveMon& mon = save.party[party_index];
    if (mon.is_egg) {
        return {Result::failure(refusals::CANNOT_TEACH_EGG)};
    }
    if (by_machine && !Gen2WorldTMHM::can_learn(data, mon.species, move)) {
        return {Result::failure(refusals::NOT_COMPATIBLE)};
    }
    if (std::ranges::find(mon.moves, move) != mon.moves.end()) {
        return {Result::failure(refusals::ALREADY_KNOWS_MOVE)};
    }
    // The first empty slot wins, and `forget_slot` is then ignored: with moves {33, 45, 0, 0} the
    // slot is 2. With no zero among them the search ends at MAX_MOVES, which means full.
    int slot = static_cast<int>(std::ranges::find(mon.moves, 0) - mon.moves.begin());
    if (slot == Gen2SaveMon::MAX_MOVES) {
        if (forget_slot < 0) {
            return {Result::failure(refusals::MOVESET_FULL)};
        }
        if (forget_slot >= Gen2SaveMon::MAX_MOVES) {
            return {Result::failure("invalid_forget_slot")};
        }
        if (Gen2MoveForget::of(data).is_hm_move(mon.moves[forget_slot])) {
            return {Result::failure("cannot_forget_hm")};
        }
        slot = forget_slot;
    }
    // The last value is what the slot holds now: the move that gives way, or 0 for an empty slot.
    // It must be read before set_move() overwrites it.
    return {{}, move, slot, mon.moves[slot]};
}

/// What a machine could teach. `machine` is an item that may be spent; 0 for none.
Taught teach(const HostWorld& host, int party_index, int move, int forget_slot, int machine,
             bool pleases) {
    if (!host.save) {
        return {Result::failure("missing_save")};
    }
    // Judged on the save before a transaction is opened, so a move that does not fit changes
    // nothing. The slot found is then used on the candidate.
    Taught taught = place_move(host.data(), *host.save, party_index, move, forget_slot, true);
    if (!taught) {
        return taught;
    }
    Gen2WorldTransaction transaction(host.saved, *host.save);
    if (!transaction) {
        return {transaction.result()};
    }
    Gen2SaveMon& mon = transaction.candidate().party[party_index];
    set_move(mon, host.data(), taught.slot, move);
    // An HM stays in the pack. Tutors pass 0 as the machine, so nothing is spent for them.
    taught.consumed = machine != 0 && !Gen2WorldTMHM::is_hm(host.data(), machine);
    if (taught.consumed) {
        host.state().apply_changes({.items = {{machine, host.state().item_quantity(machine) - 1}}});
    }
    // A spent machine pleases the creature, and so does a tutor through `pleases`; an HM does not.
    if (taught.consumed || pleases) {
        mon.happiness = change_happiness(host.data(), mon.happiness, HappinessChange::LEARN_MOVE);
    }
    // Assigns only the Result part, so move, slot and `consumed` stay filled in beside the outcome
    // of the commit.
    static_cast<Result&>(taught) = transaction.commit();
    return taught;
}

} // namespace

ItemUse use_item(const HostWorld& host, int item, ItemTarget target) {
    if (!host.save) {
        return ItemUse::refusal("missing_save");
    }
    const int owned = host.state().item_quantity(item);
    if (owned <= 0) {
        return ItemUse::refusal(refusals::INSUFFICIENT_ITEM_QUANTITY);
    }
    Gen2WorldTransaction transaction(host.saved, *host.save);
    if (!transaction) {
        return {transaction.result()};
    }
    // Works on the candidate, and a refusal returns before the quantity is touched, so an item
    // without effect is not spent.
    ItemUse effect = apply_item_effect(host, transaction.candidate(), item, target);
    if (!effect) {
        return effect;
    }
    // Quantities are set, not subtracted: with 5 owned, 4 is written. `repel_steps` has a value
    // only after a repel.
    host.state().apply_changes({.items = {{item, owned - 1}}, .repel_steps = effect.repel_steps});
    if (effect.evolved) {
        // The index is in range here, as an evolution needs a valid target. The DVs are read from
        // the candidate, which holds the evolved creature.
        register_arrival(host.state(), effect.evolved->new_species,
                         transaction.candidate().party[target.party_index].dvs);
    }
    static_cast<Result&>(effect) = transaction.commit();
    if (effect) {
        const bool grew = effect.kind == ItemUse::Kind::RARE_CANDY;
        // A candy counts whatever its number; other items count only up to the number of
        // ITEM_CALCIUM.
        if (grew || item <= Gen1Layout::ITEM_CALCIUM) {
            tell_companion(host, grew ? JOY_LEVEL_UP : JOY_ITEM, target.party_index);
        }
    }
    return effect;
}

Taught teach_tm_hm(const HostWorld& host, int item, int party_index, int forget_slot) {
    // Ownership is checked here because teach() does not check it, and it lowers the quantity by
    // one for a machine that is spent.
    if (host.state().item_quantity(item) <= 0) {
        return {Result::failure(refusals::INSUFFICIENT_ITEM_QUANTITY)};
    }
    const int move = Gen2WorldTMHM::move_for_item(host.data(), item);
    if (move <= 0) {
        return {Result::failure("not_a_tm_hm")};
    }
    Taught taught = teach(host, party_index, move, forget_slot, item, false);
    if (taught) {
        tell_companion(host, JOY_MACHINE, party_index);
    }
    tell_companion_of_move(host, taught, party_index);
    return taught;
}

Taught learn_move(const HostWorld& host, int party_index, int move, int forget_slot) {
    if (host.data().moves().move(move).number == 0) {
        return {Result::failure("unknown_move")};
    }
    if (!host.save) {
        return {Result::failure("missing_save")};
    }
    const Taught taught =
        place_move(host.data(), *host.save, party_index, move, forget_slot, false);
    if (taught) {
        // It is offered once. Whoever's save would be refused learns it, too, and hears of that
        // when he saves.
        set_move(host.save->party[party_index], host.data(), taught.slot, move);
        Gen2WorldTransaction(host.saved, host.save).finish();
        tell_companion_of_move(host, taught, party_index);
    }
    return taught;
}

Taught teach_tutor_move(const HostWorld& host, int party_index, int move, int forget_slot) {
    return host.data().moves().move(move).number == 0
               ? Taught{Result::failure("unknown_move")}
               : teach(host, party_index, move, forget_slot, 0, true);
}

int one_fifth_max_hp(const GameData& data, const Gen2SaveMon& mon) {
    // Rounded down: a maximum of 99 gives 19, and one below 5 gives 0. transfer_health() takes 0,
    // also for an egg, as not enough.
    return mon.is_egg ? 0 : max_hp(mon, data) / 5;
}

SharedHealth transfer_health(const HostWorld& host, int from_index, int to_index) {
    if (!host.save) {
        return {Result::failure("missing_save")};
    }
    if (from_index == to_index) {
        return {Result::failure("same_member")};
    }
    Gen2WorldTransaction transaction(host.saved, *host.save);
    if (!transaction) {
        return {transaction.result()};
    }
    auto& party = transaction.candidate().party;
    const int members = static_cast<int>(party.size());
    // The smaller index is tested against 0 and the larger against the size, which covers both
    // members at once.
    if (std::min(from_index, to_index) < 0 || std::max(from_index, to_index) >= members) {
        return {Result::failure("unknown_party_member")};
    }
    Gen2SaveMon &from = party[from_index], &to = party[to_index];
    const int amount = one_fifth_max_hp(host.data(), from);
    // The giver must keep at least 1 HP: with a maximum of 100 the share is 20, so 20 HP are
    // refused and 21 leave 1.
    if (amount == 0 || from.hp <= amount) {
        return {Result::failure(refusals::NOT_ENOUGH_HEALTH)};
    }
    if (to.is_egg || to.hp <= 0) {
        return {Result::failure("fainted_member")};
    }
    const int restored = std::min(amount, max_hp(to, host.data()) - to.hp);
    if (restored <= 0) {
        return {Result::failure("already_full")};
    }
    // The giver pays the full share even if the other needs less: with a share of 20 and a
    // receiver at 45 of 50, one loses 20 and the other gains 5.
    from.hp -= amount;
    to.hp += restored;
    return {transaction.commit(), amount, restored};
}

} // namespace tavrel
