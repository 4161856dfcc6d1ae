/*
 * Checks the pack's rules, mostly as functions that take a list and return a new one. Only the
 * inventory test writes to the fixture's world state, and there one nearly full stack set up first
 * carries the checks that follow.
 */
#include "game/world/rules/decorations.h"
#include "game/world/rules/pack/inventory.h"
#include "game/world/rules/pack/pack_actions.h"
#include "game/world/rules/pack/pack_pockets.h"
#include "game/world/rules/pack/pack_rules.h"
#include "tests/world/hosts/host_fixture.h"

namespace tavrel {
namespace {

using namespace Gen2WorldPack;
using Belongings = HostFixture;

TEST_F(Belongings, APocketSortsOnlyItsOwnPlaces) {
    // Items 20 and 40 hold the second and fourth places, so the order 40, 20 refills just those
    // two, and 10 and 30 stay. The unowned 99 has no place, which leaves 40 alone with its own.
    const Counts owned{{10, 1}, {20, 1}, {30, 1}, {40, 1}};
    EXPECT_EQ(reordered_items(owned, std::vector{40, 20}), (std::vector{10, 40, 30, 20}));
    EXPECT_EQ(reordered_items(owned, std::vector{40, 99}), (std::vector{10, 20, 30, 40}));

    const std::vector list{1, 2, 3, 4};
    // Moving the first item to place 2 shifts those between; with the flag set the two change
    // places instead.
    EXPECT_EQ(switch_items({list, 0}, 2), (Sorting{{2, 3, 1, 4}, -1}));
    EXPECT_EQ(switch_items({list, 0}, 2, true), (Sorting{{3, 2, 1, 4}, -1}));
    EXPECT_EQ(switch_items({list}, 1), (Sorting{list, 1}));
}

TEST_F(Belongings, ALongListEndsWithTheWayOut) {
    PocketRows pocket{1, "Items", {{POTION, "POTION", 2}, {REPEL, "REPEL", 1}, {KEY, "KEY", 1}}};
    EXPECT_EQ(list_rows(*game, pocket).size(), 4u);
    EXPECT_EQ(list_rows(*game, pocket, 0, false).size(), 3u);
    const auto last = list_rows(*game, pocket, 3);
    ASSERT_EQ(last.size(), 1u);
    EXPECT_EQ(last[0].kind, ListRow::Kind::CANCEL);
    EXPECT_TRUE(list_rows(*game, pocket, 4).empty());
}

TEST_F(Belongings, ThePackTakesWhatFits) {
    Gen2WorldInventory inventory(*game, state);
    // With 98 held and a limit of 99 a request for 2 is refused whole, and the receipt names the 1
    // that would fit.
    put(POTION, 98);
    const auto receipt = receive_check(*game, state.values().items, POTION, 2);
    EXPECT_EQ(receipt.reason, "item_stack_full");
    EXPECT_EQ(receipt.available, 1);
    EXPECT_FALSE(inventory.set_item_quantity(POTION, 100));
    EXPECT_TRUE(inventory.set_item_quantity(POTION, 99));
    ASSERT_TRUE(inventory.set_money(WorldValues::YOUR_MONEY, Gen2WorldInventory::MAX_MONEY));
    EXPECT_FALSE(inventory.change_money(WorldValues::YOUR_MONEY, 1));
    EXPECT_EQ(state.money(), Gen2WorldInventory::MAX_MONEY);
    EXPECT_FALSE(inventory.set_coins(10000));
}

TEST_F(Belongings, EveryItemOffersWhatCanBeDone) {
    using enum Action;
    EXPECT_EQ(item_submenu(*game, KEY), (std::vector{USE, SELECT, QUIT}));
    EXPECT_FALSE(can_hold(*game, KEY));
    EXPECT_TRUE(can_hold(*game, POTION));
}

} // namespace
} // namespace tavrel
