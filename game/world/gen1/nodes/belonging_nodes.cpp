/*
 * Answers script nodes about items, money and coins, and carries out those that take or give them.
 * Changes are made to the run's own copy at once, so that later nodes of the same run reckon with
 * them, and a step with the new total, not the difference, is added for each. Questions add no
 * such step but choose the side of the script to go on with.
 */
#include <algorithm>

#include "game/data/records/coin_case.h"
#include "game/world/gen1/node_table.h"
#include "game/world/gen1/sites.h"

namespace tavrel {
namespace {

bool holds(const Resolution& to, const Value& item) {
    return to.run.bag.of(as_small_int(item)) > 0;
}

// Takes a single one; with three held, the step says two. If none is held, neither the bag nor the
// steps change.
void take_item(Resolution& to, int item) {
    const int held = to.run.bag.of(item);
    if (held > 0) {
        to.run.bag.set(item, held - 1);
        to.steps.push_back(step::Item{item, held - 1});
    }
}

/// The guard takes the first of the drinks that he knows.
bool give_drink(Resolution& to, const ScriptNode& node) {
    const List& drinks = node.get(Node::ITEMS);
    // The order of the node's list decides, not that of the bag: if the second and third drinks
    // are held, the second is taken.
    const auto drink =
        std::ranges::find_if(drinks, [&to](const Value& item) { return holds(to, item); });
    if (drink != drinks.end()) {
        take_item(to, as_small_int(*drink));
    }
    return take_side(to, node, drink != drinks.end());
}

/// Mods may change what a creature costs.
int price_of(const Resolution& to, const ScriptNode& node, std::string_view link, int own) {
    // The node's own price goes in as the site's value, and the price that comes back is the one
    // that counts.
    return small_int_of(linked_site(to, CheckKind::PRIZE, link, node, {{"price", own}}), "price");
}

constexpr NodeRow BELONGING_NODES[] = {
    {NodeOp::HAS_ITEM,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node, to.run.bag.of(node.get(Node::ITEM)) > 0);
     }},
    {NodeOp::FILTERED_BAG,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node,
                          std::ranges::any_of(node.get(Node::ITEMS), [&to](const Value& item) {
                              return holds(to, item);
                          }));
     }},
    {NodeOp::TAKE_ITEM,
     [](Resolution& to, const ScriptNode& node) {
         take_item(to, item_of(to, node.get(Node::ITEM)));
         return true;
     }},
    {NodeOp::GUARD_DRINK, give_drink},
    {NodeOp::HAS_MONEY,
     [](Resolution& to, const ScriptNode& node) {
         return take_side(to, node,
                          to.run.money >= price_of(to, node, "ask_address", node.get(Node::PRICE)));
     }},
    {NodeOp::SPEND_MONEY,
     [](Resolution& to, const ScriptNode& node) {
         const int price = price_of(to, node, "spend_address", node.get(Node::AMOUNT));
         // Money stops at zero: 300 less a price of 500 leaves 0.
         to.run.money = std::max(to.run.money - price, 0);
         to.steps.push_back(step::Money{to.run.money});
         return true;
     }},
    {NodeOp::HAS_COINS,
     [](Resolution& to, const ScriptNode& node) {
         return take_side_by_count(to, node, to.run.coins, node.get(Node::COINS));
     }},
    {NodeOp::ADD_COINS,
     [](Resolution& to, const ScriptNode& node) {
         // Coins beyond `MAX_COINS` are lost, and the step carries the capped total.
         to.run.coins = std::min(to.run.coins + node.get(Node::AMOUNT), MAX_COINS);
         to.steps.push_back(step::Coins{to.run.coins});
         return true;
     }},
    {NodeOp::MONEY_BOX,
     [](Resolution& to, const ScriptNode&) {
         to.steps.push_back(step::MoneyBox{});
         return true;
     }},
    {NodeOp::COIN_BOX,
     [](Resolution& to, const ScriptNode&) {
         to.steps.push_back(step::MoneyBox{events::MoneyWindow::GAME_CORNER});
         return true;
     }},
};

} // namespace

std::span<const NodeRow> node_table::belongings() {
    return BELONGING_NODES;
}

} // namespace tavrel
