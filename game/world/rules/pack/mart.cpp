/*
 * Opens the shop that a script asks for and prices what is bought and sold there. resolve_mart
 * settles variant, label and stock into a Mart, and entries turns that Mart into rows to show. Its
 * sold_out list is read afresh at each call, so a bargain shows as gone once the caller has put it
 * there. Selling needs no Mart: can_sell and sell_price go by the item's own record.
 */
#include "game/world/rules/pack/mart.h"

#include <charconv>

#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/world/facility_data.h"
#include "game/world/rules/pack/inventory.h"
#include "game/world/rules/pack/pack_actions.h"
#include "game/world/state/progress.h"

namespace tavrel {

namespace {

using Gen2WorldMart::Mart;

struct Kind {
    std::string_view variant, label;
    bool special = false; ///< has a list of its own instead of a numbered one
};
// Indexed by Dialog, so the rows must keep the order of that enum.
constexpr Kind KINDS[] = {{"standard", "MART"},
                          {"bitter", "HERB SHOP"},
                          {"bargain", "BARGAIN SHOP", true},
                          {"pharmacy", "PHARMACY"},
                          {"rooftop_mart_1", "ROOFTOP SALE", true}};

} // namespace

Gen2WorldMart::Opening Gen2WorldMart::resolve_mart(const GameData& data,
                                                   const Gen2WorldState& state, int dialog,
                                                   int number, std::vector<MartItem> own_stock) {
    // Must come first, because dialog is used as an index into KINDS right after.
    if (dialog < STANDARD || dialog > ROOFTOP) {
        return {Result::failure("unsupported_mart_dialog")};
    }
    Mart mart{dialog, number, KINDS[dialog].variant, KINDS[dialog].label, std::move(own_stock), {}};
    // Changed before the stock is looked up, since special_mart finds its list by the variant; the
    // label stays the same.
    if (dialog == ROOFTOP && hall_of_fame(state)) {
        mart.variant = "rooftop_mart_2";
    }
    if (dialog == BARGAIN && bargain_merchant_closed(state, data.is_quenloe_profile())) {
        return {Result::failure(std::string(CLOSED_TODAY))};
    }
    // A stock handed in by the caller wins; the game data is asked only when there is none.
    if (mart.stock.empty()) {
        mart.stock = KINDS[dialog].special ? data.facilities().special_mart(mart.variant)
                                           : data.facilities().mart(number);
    }
    if (mart.stock.empty()) {
        return {Result::failure("mart_variant_unavailable")};
    }
    return {{}, std::move(mart)};
}

std::vector<Gen2WorldMart::Entry> Gen2WorldMart::entries(const GameData& data, const Mart& mart) {
    std::vector<Entry> entries;
    for (const MartItem& stock : mart.stock) {
        const Item& item = data.items().item(stock.item);
        // A price in the stock row beats the item's own. A negative price drops the row, while 0
        // keeps it.
        const int price = stock.price.value_or(item.price);
        if (item.number != 0 && price >= 0) {
            const bool sold_out =
                std::ranges::find(mart.sold_out, stock.item) != mart.sold_out.end();
            entries.push_back({stock.item, item.name.empty() ? "UNKNOWN" : item.name, price,
                               item.pocket, sold_out});
        }
    }
    return entries;
}

bool Gen2WorldMart::can_sell(const GameData& data, int item) {
    const int menu = data.items().item(item).field_menu;
    // Kinds between 0 and FIELD_CURRENT bar the sale even if the item could be tossed.
    const bool has_a_use_of_its_own = menu > 0 && menu < Gen2WorldPack::FIELD_CURRENT;
    return !has_a_use_of_its_own && Gen2WorldPack::can_toss(data, item);
}

int Gen2WorldMart::sell_price(const GameData& data, int item, int quantity) {
    // The total is halved, not each price: three at 25 make 75 and bring 37, not 36. It is
    // computed in 64 bits so that a large quantity cannot overflow before the cap, and a negative
    // quantity counts as 0.
    const std::int64_t total = std::int64_t{data.items().item(item).price} * std::max(quantity, 0);
    return static_cast<int>(std::min<std::int64_t>(total / 2, Gen2WorldInventory::MAX_MONEY));
}

} // namespace tavrel
