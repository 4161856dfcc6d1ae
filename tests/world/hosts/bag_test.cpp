/*
 * Puts the pack, item use, the letter box of the PC and the shop through their rules in the small
 * world of the shared fixture. A typical test stocks the running state with put(), calls a host
 * function and then compares the places that have to agree: the party in save, the running state,
 * and the copy inside the save that saved_state() reads. Refusals are told apart by their reason
 * string, so a test pins which rule said no and not merely that something failed.
 */
#include "game/world/hosts/bag.h"

#include "game/world/hosts/item_use.h"
#include "game/world/hosts/shop.h"
#include "game/world/menus/pc/pc_rules.h"
#include "tests/world/hosts/host_fixture.h"

namespace tavrel {
namespace {

using Bag = HostFixture;

TEST_F(Bag, GivesAnItemAndTakesItBackWithoutLosingAny) {
    put(POTION, 1);
    ASSERT_TRUE(Gen2WorldBagHost::give_to_party(host, POTION, 0));
    EXPECT_EQ(save.party[0].item, POTION);
    EXPECT_EQ(state.item_quantity(POTION), 0);
    EXPECT_EQ(saved_state().item_quantity(POTION), 0);

    ASSERT_TRUE(Gen2WorldBagHost::take_from_party(host, 0));
    EXPECT_EQ(save.party[0].item, 0);
    EXPECT_EQ(state.item_quantity(POTION), 1);
}

TEST_F(Bag, ASwapNeedsRoomOnlyAfterTheGivenItemHasLeft) {
    save.party[0].item = BERRY;
    for (int item = 0; item < 20; ++item) { // a full pocket; the potion is its last piece
        // Item 0 is the potion and the others are 101 to 119, which makes twenty different entries
        // of one piece each.
        put(item == 0 ? POTION : MANY + item, 1);
    }
    EXPECT_EQ(Gen2WorldBagHost::give_to_party(host, POTION, 0).reason, "already_holding");
    // The last argument agrees to the swap. The single potion leaves first and its entry is free
    // by the time the held berry comes back, so a full pocket is no obstacle.
    const auto given = Gen2WorldBagHost::give_to_party(host, POTION, 0, true);
    EXPECT_TRUE(given) << given.reason;
    EXPECT_EQ(state.item_quantity(BERRY), 1);

    // Now there are two potions: giving one leaves the other in its entry, so nothing becomes free
    // for the repel. MANY goes in as the berry goes out to keep the pocket full.
    put(POTION, 2);
    put(BERRY, 0);
    put(MANY, 1);
    save.party[1].item = REPEL;
    EXPECT_EQ(Gen2WorldBagHost::give_to_party(host, POTION, 1, true).reason, "bag_full");
    // The refusal has to come before anything is exchanged, or the repel would be gone from both
    // places.
    EXPECT_EQ(save.party[1].item, REPEL);
}

TEST_F(Bag, RefusesWhatCannotBe) {
    put(KEY, 1);
    put(POTION, 2);
    EXPECT_EQ(Gen2WorldBagHost::toss(host, KEY).reason, "item_cannot_be_tossed");
    EXPECT_EQ(Gen2WorldBagHost::toss(host, POTION, 3).reason, "invalid_toss_quantity");
    EXPECT_EQ(Gen2WorldBagHost::give_to_party(host, KEY, 0).reason, "item_cannot_be_held");
    save.party[1].is_egg = true;
    EXPECT_EQ(Gen2WorldBagHost::give_to_party(host, POTION, 1).reason, "cannot_hold_egg");
    // Covers both refusals above that concern the potion: tossing three out of two, and handing
    // one to an egg.
    EXPECT_EQ(state.item_quantity(POTION), 2);
}

TEST_F(Bag, AnItemThatIsGoneLeavesTheButton) {
    put(KEY, 1);
    ASSERT_TRUE(Gen2WorldBagHost::register_item(host, KEY));
    EXPECT_EQ(Gen2WorldBagHost::registered_item(*game, state), KEY);
    // Nothing unregisters the key here. The lookup has to compare the registration with what the
    // pack holds now, and answers 0 once the quantity is zero.
    put(KEY, 0);
    EXPECT_EQ(Gen2WorldBagHost::registered_item(*game, state), 0);
}

TEST_F(Bag, ARefusedChangeLeavesTheWorldAsItWas) {
    put(POTION, 1);
    save.player_id = 1;
    save.party[0].level = 0; // no sound save
    // The toss itself would be fine, with one potion and one to throw away. It is the save that is
    // refused, and the running state must then still count that potion.
    EXPECT_EQ(Gen2WorldBagHost::toss(host, POTION).reason, "invalid_save");
    EXPECT_EQ(state.item_quantity(POTION), 1);
}

TEST_F(Bag, ALetterIsInOnePlaceOnlyWheneverTheProgramEnds) {
    save.run_rules = std::make_shared<Gen2Rules>();
    save.run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK); // written at once
    // Loads from the store on every call, so the checks below see what a fresh start would find
    // and not the objects in memory. The lambda returns a copy, which outlives the temporary load
    // result.
    const auto stored = [this] { return *store.load_result(save.slot, *game).save; };
    save.party[0].item = POTION;
    save.party[0].mail.emplace().item = POTION;
    ASSERT_TRUE(Gen2WorldPC::mailbox_send(host, 0));
    EXPECT_EQ(stored().mailbox.size(), 1u);
    EXPECT_FALSE(stored().party[0].mail);

    save.party[1].item = BERRY;
    // Refused because of the berry. The next line attaches the same letter, index 0, to another
    // member, which shows that the refusal left it in the mailbox.
    EXPECT_EQ(Gen2WorldPC::mailbox_attach(host, 0, 1).reason, "already_holding");
    // This works only because sending took the potion away along with the letter; a member that
    // still held it would be refused like the one above.
    ASSERT_TRUE(Gen2WorldPC::mailbox_attach(host, 0, 0));
    EXPECT_TRUE(stored().mailbox.empty());
    EXPECT_TRUE(stored().party[0].mail);

    ASSERT_TRUE(Gen2WorldPC::mailbox_send(host, 0));
    ASSERT_TRUE(Gen2WorldPC::mailbox_to_pack(host, 0));
    EXPECT_TRUE(stored().mailbox.empty());
    // Put into the pack, the letter is nothing more than its item, so the stored world counts one
    // POTION.
    EXPECT_EQ(stored().world->world_state.item_quantity(POTION), 1);
}

// Using items

TEST_F(Bag, APotionHealsOnceAndIsSpentOnlyThen) {
    put(POTION, 2);
    // There is nothing to heal yet, so the use fails and both potions stay.
    EXPECT_FALSE(use_item(host, POTION, {.party_index = 0}));
    EXPECT_EQ(state.item_quantity(POTION), 2);

    save.party[0].hp = 1;
    const ItemUse effect = use_item(host, POTION, {.party_index = 0});
    ASSERT_TRUE(effect) << effect.reason;
    // healed is the real gain and not the nominal strength of the item, so it has to add up with
    // the 1 hp from before.
    EXPECT_EQ(save.party[0].hp, 1 + effect.healed);
    EXPECT_GT(effect.healed, 0);
    EXPECT_EQ(state.item_quantity(POTION), 1);
    EXPECT_EQ(saved_state().item_quantity(POTION), 1);
}

TEST_F(Bag, ACandyRaisesOneLevel) {
    put(CANDY, 1);
    const int level = save.party[0].level;
    const ItemUse effect = use_item(host, CANDY, {.party_index = 0});
    ASSERT_TRUE(effect) << effect.reason;
    EXPECT_EQ(save.party[0].level, level + 1);
    EXPECT_EQ(verdict(), "");
}

TEST_F(Bag, WhoeverFaintedIsBackWithHalfOrAll) {
    const int full = max_hp(save.party[0], *game);
    for (const auto& [item, hp, bitter] :
         {std::tuple{REVIVE, full / 2, false}, {HERB, full, true}}) {
        // Two pieces, because the item is used twice: the first use revives, the second finds
        // nobody fainted and must not be spent, which leaves one.
        put(item, 2);
        save.party[0].hp = 0;
        EXPECT_FALSE(use_item(host, POTION, {.party_index = 0})) << "which only helps the living";
        const ItemUse effect = use_item(host, item, {.party_index = 0});
        ASSERT_TRUE(effect) << effect.reason;
        EXPECT_EQ(effect.bitter, bitter);
        EXPECT_EQ(save.party[0].hp, hp);
        EXPECT_EQ(use_item(host, item, {.party_index = 0}).reason, "item_has_no_effect");
        EXPECT_EQ(state.item_quantity(item), 1);
    }

    put(ASH, 2);
    // The herb has just restored member 0, so nobody is fainted and the ashes are refused. No
    // party_index is given, as they work on the party as a whole.
    EXPECT_EQ(use_item(host, ASH, {}).reason, "item_has_no_effect");
    save.party.push_back(mon(OTTER, 5));
    save.party[2].is_egg = true;
    save.party[0].hp = save.party[2].hp = 0;
    // One fainted member is enough to set the ashes off, and then they restore the living too:
    // this one has 1 hp and an empty move, and gets both back. The egg with 0 hp is passed over.
    save.party[1].hp = 1;
    save.party[1].pp[0] = 0;
    ASSERT_TRUE(use_item(host, ASH, {}));
    EXPECT_EQ(save.party[0].hp, full);
    EXPECT_EQ(save.party[1].hp, max_hp(save.party[1], *game));
    EXPECT_GT(save.party[1].pp[0], 0);
    EXPECT_EQ(save.party[2].hp, 0) << "an egg stays one";
}

TEST_F(Bag, IronTrainsUntilItIsEnough) {
    constexpr int STEP = 10 * 256, ENOUGH = 100 * 256;
    put(IRON, 3);
    Gen2SaveMon& trained = save.party[0];
    ASSERT_TRUE(use_item(host, IRON, {.party_index = 0}));
    EXPECT_EQ(trained.stat_exp.defense, STEP);
    // The limit is tested before the step is added and the sum is not cut back: 25599 is below
    // 25600, so one more iron brings 25599 + 2560 = 28159. The next one is refused, and of three
    // irons one remains.
    trained.stat_exp.defense = ENOUGH - 1;
    ASSERT_TRUE(use_item(host, IRON, {.party_index = 0}));
    EXPECT_EQ(trained.stat_exp.defense, ENOUGH - 1 + STEP);
    EXPECT_EQ(use_item(host, IRON, {.party_index = 0}).reason, "item_has_no_effect");
    EXPECT_EQ(trained.stat_exp.attack, 0);
    EXPECT_EQ(state.item_quantity(IRON), 1);
}

TEST_F(Bag, ASecondRepelWaitsForTheFirst) {
    put(REPEL, 2);
    ASSERT_TRUE(use_item(host, REPEL, {}));
    EXPECT_EQ(state.values().repel_steps, 100);
    // The first repel still has its 100 steps, so the second is refused and stays in the pack.
    EXPECT_EQ(use_item(host, REPEL, {}).reason, "repel_still_in_effect");
    EXPECT_EQ(state.item_quantity(REPEL), 1);
}

TEST_F(Bag, SharedHealthCostsTheFullFifth) {
    const int full = max_hp(save.party[0], *game), fifth = full / 5;
    // With a fifth of 1 the price and the single point restored below would be equal, and the test
    // could not tell them apart.
    ASSERT_GT(fifth, 1);
    save.party[0].hp = full;
    // One point is missing, so one is restored, yet the giver still pays the whole fifth.
    save.party[1].hp = max_hp(save.party[1], *game) - 1;
    const SharedHealth shared = transfer_health(host, 0, 1);
    ASSERT_TRUE(shared) << shared.reason;
    EXPECT_EQ(shared.restored, 1);
    EXPECT_EQ(save.party[0].hp, full - fifth);

    // Exactly a fifth is too little, since paying it would leave the giver with 0 hp.
    save.party[0].hp = fifth;
    save.party[1].hp = 1;
    EXPECT_EQ(transfer_health(host, 0, 1).reason, "not_enough_health");
}

// Shops

TEST_F(Bag, BuysForTheExactSumAndNotForLess) {
    Gen2WorldMart::Mart mart{.stock = {{POTION, 300}}};
    // Three at 300 cost 900, one more than there is. The total is reported even with the refusal.
    state.apply_changes({.money = {{WorldValues::YOUR_MONEY, 899}}});
    const auto refused = Shop::purchase(host, mart, POTION, 3);
    EXPECT_EQ(refused.reason, "insufficient_money");
    EXPECT_EQ(refused.total, 900);

    state.apply_changes({.money = {{WorldValues::YOUR_MONEY, 900}}});
    ASSERT_TRUE(Shop::purchase(host, mart, POTION, 3));
    EXPECT_EQ(state.money(), 0);
    EXPECT_EQ(state.item_quantity(POTION), 3);
    EXPECT_EQ(saved_state().item_quantity(POTION), 3);
}

TEST_F(Bag, SellsForHalfAndNeverBeyondTheFullPurse) {
    put(POTION, 3);
    // Half of 300 is 150, so two bring 300. 999900 + 300 would be 1000200, and the purse stops at
    // 999999 while the sale still reports its full 300.
    state.apply_changes({.money = {{WorldValues::YOUR_MONEY, 999900}}});
    const auto sold = Shop::sell(host, POTION, 2);
    ASSERT_TRUE(sold) << sold.reason;
    EXPECT_EQ(sold.total, 300);
    EXPECT_EQ(state.money(), 999999);
    EXPECT_EQ(state.item_quantity(POTION), 1);

    // Half the price times 99 is 99000000000, far beyond 32 bits. The product has to be formed in
    // a wider type or limited beforehand to end at 999999.
    const TestGame dear = TestGameBuilder().item(POTION, {{"price", 2000000000}}).build();
    EXPECT_EQ(Gen2WorldMart::sell_price(*dear, POTION, 99), 999999) << "a mod's";
}

TEST_F(Bag, TheDrinksMachineWantsToSeeTwoHundred) {
    state.apply_changes({.money = {{WorldValues::YOUR_MONEY, 150}}});
    // 150 would cover the price of 100 and is refused all the same: the machine compares the purse
    // with a fixed sum and not with the price.
    EXPECT_EQ(Shop::vend(host, POTION, 100).reason, "insufficient_money");
    state.apply_changes({.money = {{WorldValues::YOUR_MONEY, 250}}});
    // The other side of that rule: 250 is enough to be served although the price is 300, and the
    // purse ends at 0 instead of going below it.
    ASSERT_TRUE(Shop::vend(host, POTION, 300));
    EXPECT_EQ(state.money(), 0);
}

} // namespace
} // namespace tavrel
