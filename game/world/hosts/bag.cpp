/*
 * Moves items between the pack and what a party member holds, tosses and registers them, and keeps
 * their order. Checks come first, and a refusal is returned by name before anything has changed.
 * Giving and taking edit the candidate of a transaction, apply the new counts to the state and
 * commit last; the others hand a ChangeSet to commit_changes. The counts in a ChangeSet are new
 * totals and not differences.
 */
#include "game/world/hosts/bag.h"

#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/growth/held_item.h"
#include "game/world/rules/pack/inventory.h"
#include "game/world/rules/pack/pack_actions.h"
#include "game/world/rules/pack/pack_habits.h"
#include "game/world/rules/pack/pack_pockets.h"

namespace tavrel {

namespace {

using Gen2WorldBagHost::Given;

bool is_item(const HostWorld& host, int item) {
    // An entry with the number 0 counts as no item.
    return host.data().items().item(item).number != 0;
}

/// The pack with one of an item more.
std::optional<ChangeSet> with_one_more(const HostWorld& host, const Counts& owned, int item) {
    const auto receipt = Gen2WorldPack::receive_check(host.data(), owned, item, 1);
    // The receipt's quantity is the new total, so with 4 owned it is 5. No receipt means that the
    // pack cannot take it.
    return receipt ? std::optional(ChangeSet{.items = {{item, receipt.quantity}}}) : std::nullopt;
}

/// The pack after the exchange, or the refusal.
Given check_gift(const HostWorld& host, const Gen2SaveData& save, int item, int party_index,
                 bool swap, bool written, ChangeSet& changes) {
    // The order of the checks decides which refusal is heard when several apply. Callers must drop
    // `changes` after a refusal, as it may be half filled by then.
    const int owned = host.state().item_quantity(item);
    if (!is_item(host, item)) {
        return {Result::failure("unknown_item")};
    }
    if (!Gen2WorldPack::can_hold(host.data(), item)) {
        return {Result::failure(refusals::ITEM_CANNOT_BE_HELD)};
    }
    if (owned <= 0) {
        return {Result::failure(refusals::INSUFFICIENT_ITEM_QUANTITY)};
    }
    if (party_index < 0 || party_index >= static_cast<int>(save.party.size())) {
        return {Result::failure("unknown_party_member")};
    }
    const Gen2SaveMon& mon = save.party[party_index];
    if (mon.is_egg) {
        return {Result::failure(refusals::CANNOT_HOLD_EGG)};
    }
    // Held mail is refused even with swap; it has to be taken away first.
    if (Gen2HeldItem::is_mail(mon.item)) {
        return {Result::failure(refusals::HOLDING_MAIL)};
    }
    if (mon.item != 0 && !swap) {
        // The held item goes along with the refusal, so the caller can name it when it asks about
        // a swap.
        return {Result::failure(refusals::ALREADY_HOLDING), mon.item};
    }
    if (Gen2HeldItem::is_mail(item) && !written) {
        return {Result::failure("mail_not_written")};
    }
    // Room for the returned item is checked in a copy that has already lost the given one. If that
    // was the last of its kind, the place it leaves can count for the item that comes back.
    Counts pack = host.state().values().items;
    pack.set(item, owned - 1);
    changes.items.set(item, owned - 1);
    if (mon.item != 0) {
        const auto returned = with_one_more(host, pack, mon.item);
        if (!returned) {
            return {Result::failure(refusals::BAG_FULL), mon.item};
        }
        // May overwrite the count set above, and rightly so when both items are the same: with 3
        // owned the first line sets 2, one more makes 3 again, and nothing is lost.
        changes.items.set(mon.item, returned->items.get(mon.item));
    }
    return {{}, mon.item};
}

} // namespace

Result Gen2WorldBagHost::toss(const HostWorld& host, int item, int quantity) {
    const int owned = host.state().item_quantity(item);
    if (!is_item(host, item)) {
        return Result::failure("unknown_item");
    }
    if (!Gen2WorldPack::can_toss(host.data(), item)) {
        return Result::failure("item_cannot_be_tossed");
    }
    // With none owned no quantity passes, so this also refuses an item that is not in the pack.
    if (quantity < 1 || quantity > owned) {
        return Result::failure("invalid_toss_quantity");
    }
    // The new total is stored: 2 tossed out of 5 leaves 3.
    return commit_changes(host, {.items = {{item, owned - quantity}}});
}

Given Gen2WorldBagHost::give_check(const HostWorld& host, int item, int party_index, bool swap) {
    ChangeSet changes;
    // Mail passes as written, so that it can be asked about before there is a letter. The changes
    // are thrown away and nothing is moved.
    return host.save ? check_gift(host, *host.save, item, party_index, swap, true, changes)
                     : Given{Result::failure("missing_save")};
}

Given Gen2WorldBagHost::give_to_party(const HostWorld& host, int item, int party_index, bool swap,
                                      std::optional<Gen2SaveMail> mail) {
    Gen2WorldTransaction transaction(host.saved, host.save);
    if (!transaction) {
        return {transaction.result()};
    }
    ChangeSet changes;
    // Checked again on the candidate, since an earlier give_check binds nobody. Here mail without
    // a letter is refused.
    Given given = check_gift(host, transaction.candidate(), item, party_index, swap,
                             mail.has_value(), changes);
    if (!given) {
        return given;
    }
    Gen2SaveMon& mon = transaction.candidate().party[party_index];
    mon.item = item;
    // Without a letter this also clears whatever was stored there before.
    mon.mail = std::move(mail);
    // The pack changes only after the last check has passed, in step with the party member above;
    // otherwise an item could be lost or doubled.
    host.state().apply_changes(changes);
    return {transaction.commit(), given.held};
}

Given Gen2WorldBagHost::take_from_party(const HostWorld& host, int party_index) {
    Gen2WorldTransaction transaction(host.saved, host.save);
    if (!transaction) {
        return {transaction.result()};
    }
    auto& party = transaction.candidate().party;
    if (party_index < 0 || party_index >= static_cast<int>(party.size())) {
        return {Result::failure("unknown_party_member")};
    }
    Gen2SaveMon& mon = party[party_index];
    const int item = mon.item;
    if (item == 0) {
        return {Result::failure(refusals::NOT_HOLDING)};
    }
    // Room is checked before the item leaves its holder, so a full pack leaves both as they are.
    const auto changes = with_one_more(host, host.state().values().items, item);
    if (!changes) {
        return {Result::failure(refusals::BAG_FULL), item};
    }
    // Item and letter go together, so no letter stays behind without its mail.
    mon.item = 0;
    mon.mail.reset();
    host.state().apply_changes(*changes);
    return {transaction.commit(), item};
}

Result Gen2WorldBagHost::register_item(const HostWorld& host, int item) {
    if (!is_item(host, item)) {
        return Result::failure("unknown_item");
    }
    if (!Gen2WorldPack::can_select(host.data(), item)) {
        return Result::failure(refusals::ITEM_CANNOT_BE_REGISTERED);
    }
    // One must be owned now, but this is not kept up later: tossing or giving away the last one
    // does not touch the registration. registered_item() looks again when it is asked.
    if (host.state().item_quantity(item) <= 0) {
        return Result::failure(refusals::INSUFFICIENT_ITEM_QUANTITY);
    }
    return commit_changes(host, {.registered_item = item});
}

int Gen2WorldBagHost::registered_item(const GameData& data, Gen2WorldState& state) {
    const int item = state.values().registered_item;
    if (item != 0 && (state.item_quantity(item) <= 0 || !Gen2WorldPack::can_select(data, item))) {
        // Asking can thus change the state: an item that is used up or cannot be selected is
        // cleared here, and 0 means that none is registered.
        state.set(&WorldValues::registered_item, 0);
    }
    return state.values().registered_item;
}

bool Gen2WorldBagHost::sort_items(const HostWorld& host, const std::vector<int>& items, int cursor,
                                  int& held, bool pc) {
    const bool exchange = Gen2WorldPack::PackHabits::of(host.data()).sorting_exchanges;
    const auto sorted = Gen2WorldPack::switch_items({items, held}, cursor, exchange);
    // Handed back even if the order stays the same, so the caller has to keep it from one call to
    // the next.
    held = sorted.held;
    // The return value says whether the order has changed; if not, nothing is committed.
    if (sorted.order == items) {
        return false;
    }
    const WorldValues& values = host.state().values();
    // Counts and order must come from the same side, the PC's or the pack's, so pc decides both.
    ChangeSet changes;
    (pc ? changes.pc_item_order : changes.item_order) =
        Gen2WorldPack::reordered_items(pc ? values.pc_items : values.items, sorted.order);
    commit_changes(host, changes);
    return true;
}

} // namespace tavrel
