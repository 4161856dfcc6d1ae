/*
 * Changes what the player owns against money or coins, and serves the decorations of his room and
 * the nutrelles he hands over. Each deal is checked first and then written as new totals, not
 * differences: shop deals go through settle(), which commits item and money in one ChangeSet.
 * Where a transaction is needed, the world's state is changed after it opens and before it is
 * committed or the script resumed. The creature prize differs, since give_mirelk() opens its own.
 */
#include "game/world/hosts/shop.h"

#include "game/data/game_data.h"
#include "game/gen1/layout/facilities.h"
#include "game/world/hosts/party_requests.h"
#include "game/world/rules/decorations.h"
#include "game/world/rules/pack/inventory.h"
#include "game/world/rules/pack/nutrelles.h"
#include "game/world/rules/pack/pack_rules.h"
#include "game/world/script/script_result.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/field_settings.h"

namespace tavrel {

namespace {

// Carries the price along where it is known, so that a refusal can still name it; balance and
// owned stay 0.
Shop::Deal refused(const char* reason, int total = 0) {
    return {Result::failure(reason), total};
}

/// One change of an item and of the player's money.
Shop::Deal settle(const HostWorld& host, int item, int owned, int total, int balance,
                  ChangeSet changes = {}) {
    changes.items.set(item, owned);
    changes.money.set(WorldValues::YOUR_MONEY, balance);
    // The figures are filled in whatever commit_changes() answers, so they mean something only
    // once the Result has been found good.
    return {commit_changes(host, changes), total, balance, owned};
}

} // namespace

Shop::Deal Shop::purchase(const HostWorld& host, Gen2WorldMart::Mart& mart, int item,
                          int quantity) {
    const bool bargain = mart.dialog == Gen2WorldMart::BARGAIN;
    if (quantity <= 0) {
        return refused("invalid_purchase_quantity");
    }
    if (bargain && quantity != 1) {
        return refused("bargain_quantity_must_be_one");
    }
    const auto entries = Gen2WorldMart::entries(host.data(), mart);
    const auto entry = std::ranges::find(entries, item, &Gen2WorldMart::Entry::item);
    if (entry != entries.end() && bargain && entry->sold_out) {
        return refused(refusals::BARGAIN_ITEM_SOLD_OUT);
    }
    if (entry == entries.end()) {
        return refused("item_not_in_mart");
    }
    // Multiplied in 64 bits, as a price times a large quantity could overflow an int. Once it is
    // known not to exceed the player's money it fits an int again.
    const std::int64_t total = std::int64_t{entry->price} * quantity;
    if (total > host.state().money()) {
        // The refused total is capped at MAX_MONEY before it is narrowed to an int.
        return refused(refusals::INSUFFICIENT_MONEY, static_cast<int>(std::min<std::int64_t>(
                                                         total, Gen2WorldInventory::MAX_MONEY)));
    }
    // The receipt's quantity is what the player will own afterwards, not what is added; settle()
    // writes it as it is.
    const auto receipt =
        Gen2WorldPack::receive_check(host.data(), host.state().values().items, item, quantity);
    if (!receipt) {
        return {receipt};
    }
    ChangeSet changes;
    // The flag that closes the merchant travels in the same ChangeSet as goods and money, so it is
    // not set by a purchase that is refused earlier.
    if (bargain) {
        changes.engine_flags.set(engine_flag(ENGINE_MERCADON_UNDERGROUND_MERCHANT_CLOSED,
                                             host.data().is_quenloe_profile()),
                                 true);
    }
    const int paid = static_cast<int>(total);
    Deal deal =
        settle(host, item, receipt.quantity, paid, host.state().money() - paid, std::move(changes));
    // The caller's mart learns of the sale only after a good commit; a second try on the same mart
    // then meets the sold-out check above.
    if (deal && bargain) {
        mart.sold_out.push_back(item);
    }
    return deal;
}

Shop::Deal Shop::sell(const HostWorld& host, int item, int quantity) {
    const int owned = host.state().item_quantity(item);
    if (!Gen2WorldMart::can_sell(host.data(), item)) {
        return refused("item_cannot_be_sold");
    }
    // Owning none refuses every quantity, since the upper limit is then 0.
    if (quantity < 1 || quantity > owned) {
        return refused("invalid_sell_quantity");
    }
    const int total = Gen2WorldMart::sell_price(host.data(), item, quantity);
    // Money above MAX_MONEY is lost, while the deal's total still names the full price.
    return settle(host, item, owned - quantity, total,
                  std::min(host.state().money() + total, Gen2WorldInventory::MAX_MONEY));
}

Shop::Deal Shop::vend(const HostWorld& host, int item, int price) {
    // The test is on a fixed sum and not on the price, which is why the balance below needs its
    // floor.
    if (host.state().money() < Gen1Layout::VENDING_MONEY_CHECK) {
        return refused(refusals::INSUFFICIENT_MONEY, price);
    }
    const auto receipt =
        Gen2WorldPack::receive_check(host.data(), host.state().values().items, item, 1);
    if (!receipt) {
        return {receipt};
    }
    // A price above the player's money takes what there is: 250 against a price of 300 leaves 0,
    // not -50.
    return settle(host, item, receipt.quantity, price, std::max(host.state().money() - price, 0));
}

Result Shop::buy_prize(const HostWorld& host, const requests::Prize::Row& prize, bool machine) {
    const int coins = host.state().values().coins, left = coins - prize.cost;
    if (left < 0) {
        return Result::failure(refusals::INSUFFICIENT_COINS);
    }
    if (machine) {
        // Any refusal of the pack is reported as PACK_FULL, whatever reason the receipt gives.
        // Item and coins go into one commit.
        const auto receipt =
            Gen2WorldPack::receive_check(host.data(), host.state().values().items, prize.item, 1);
        return receipt ? commit_changes(host,
                                        {.items = {{prize.item, receipt.quantity}}, .coins = left})
                       : Result::failure(refusals::PACK_FULL);
    }
    // give_mirelk() commits a transaction of its own, so the coins have to leave the state first
    // to be stored along with the creature.
    host.state().apply_changes({.coins = left});
    const Result given = give_mirelk(host, prize.item, prize.level);
    if (!given) {
        // Puts back the old total, as nothing was handed over.
        host.state().apply_changes({.coins = coins});
    }
    return given;
}

Decorated apply_decoration(const HostWorld& host, int decoration, std::string_view side) {
    const auto plan = Gen2WorldDecoration::plan(host.data(), host.state(), decoration, side);
    if (!plan.refusal.empty()) {
        return {Result::failure(plan.refusal)};
    }
    // Kept as a function because it has to run at different moments: at once without a
    // transaction, otherwise only after one has opened, so that a refused one leaves the room
    // alone.
    const auto place = [&] {
        for (const auto& [slot, standing] : plan.placements) {
            set_maptile_decoration(host.state(), slot, standing);
        }
    };
    const bool changed = !plan.placements.empty();
    // Nothing to place, or no save to store it in: no transaction is needed, and the text is still
    // returned.
    if (!changed || !host.save) {
        place();
        return {{}, changed, plan.text};
    }
    Gen2WorldTransaction transaction(host.saved, *host.save);
    if (!transaction) {
        return {transaction.result()};
    }
    place();
    return {transaction.commit(), true, plan.text};
}

HostAnswer hand_over_nutrelles(const HostWorld& host, int item, int quantity) {
    RuntimeAnswer answer;
    answer.item = item;
    answer.quantity = quantity;
    // Comes before the checks, since 0 is a valid answer here and must let the script go on.
    if (item == 0) {
        return {{}, host.resume(answer, host.save)};
    }
    const int owned = host.state().item_quantity(item);
    if (!is_nutrelle(item)) {
        return {Result::failure("invalid_nutrelle")};
    }
    // The limit is the smaller of what is owned and one full stack; owning none refuses any
    // quantity.
    if (quantity < 1 || quantity > std::min(owned, Gen2WorldPack::MAX_ITEM_STACK)) {
        return {Result::failure("invalid_nutrelle_quantity")};
    }
    // The new count, not the difference: 3 out of 7 handed over writes 4.
    const ChangeSet changes{.items = {{item, owned - quantity}}};
    if (!host.save) {
        host.state().apply_changes(changes);
        return {{}, host.resume(answer, host.save)};
    }
    Gen2WorldTransaction transaction(host.saved, *host.save);
    if (!transaction) {
        return {transaction.result()};
    }
    // Taken away before the script resumes, so that it already sees the smaller count.
    host.state().apply_changes(changes);
    return resume_with(host, transaction, answer);
}

} // namespace tavrel
