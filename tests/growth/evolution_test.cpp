/*
 * Checks the growth rules against tiny games assembled in memory, so a result depends on the data
 * a test put there and on the edition it names. The evolution tests give one species a single
 * evolution row, create a creature of it, and then ask whether that row applies after a battle or
 * in a trade. Changes of HP and name are tested apart from that decision. The item and happiness
 * tests call free functions, some with a bare game whose edition decides the answer.
 */
#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/data/creatures/creature_data.h"
#include "game/growth/evolution.h"
#include "game/growth/happiness.h"
#include "game/growth/held_item.h"
#include "game/growth/item_roles.h"
#include "game/options/rules.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

constexpr int EGGLING = 1, GROWN = 2, OTHER = 3;

// Base HP 20 against 80 makes the growth in maximum HP visible, and attack 60 over defense 50
// settles the comparisons of method 5. OTHER has index 33 but species number 3, so a mix-up of the
// two numbers shows.
TestGame game_with(const Record& evolution, const char* edition = "quenloe") {
    const auto stats = [](int hp) { return Record{{"hp", hp}, {"attack", 60}, {"defense", 50}}; };
    return TestGameBuilder(edition)
        .species(EGGLING,
                 {{"name", "EGGLING"}, {"stats", stats(20)}, {"evolutions", List{evolution}}})
        .species(GROWN, {{"name", "GROWN"}, {"stats", stats(80)}})
        .species(OTHER, {{"name", "OTHER"}, {"index", 33}})
        .manifest("named_items", Record{{"exp_share", 57}, {"no_evolution", 112}})
        .build();
}

// The target is fixed to GROWN. The condition matters to the method 5 rows and stays 0 elsewhere.
Record row(int method, int parameter, int condition = 0) {
    return {
        {"method", method}, {"parameter", parameter}, {"condition", condition}, {"target", GROWN}};
}

TEST(Gen2Evolution, EachMethodHasItsMoment) {
    struct Case {
        const char* what;
        Record row;
        int level, happiness, time, item;
        bool evolves;
    };
    // Both limits are inclusive: level 16 passes where 15 fails, and happiness 220 passes where
    // 219 fails. With attack 60 and defense 50, condition 1 is met and condition 3 is not. Item
    // 112 blocks the evolution because the manifest names it, while item 70 has no effect.
    const Case cases[] = {
        {"level", row(1, 16), 16, 0, 1, 0, true},
        {"too young", row(1, 16), 15, 0, 1, 0, false},
        {"held back", row(1, 16), 16, 0, 1, 112, false},
        {"by the fact's number only", row(1, 16), 16, 0, 1, 70, true},
        {"happy", row(4, 1), 5, 220, 2, 0, true},
        {"nearly happy", row(4, 1), 5, 219, 2, 0, false},
        {"a dark cave by day", row(4, 2), 5, 255, 3, 0, true},
        {"a dark cave is no night", row(4, 3), 5, 255, 3, 0, false},
        {"stronger than tough", row(5, 20, 1), 20, 0, 1, 0, true},
        {"not as strong as tough", row(5, 20, 3), 20, 0, 1, 0, false},
        {"a stone does not come by itself", row(2, 8), 50, 255, 1, 0, false},
    };
    const Gen2Rules rules;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // The evolution row is part of the species data, so each case needs a game of its own.
        const TestGame game = game_with(c.row);
        BattleMon mon = *BattleMon::create(*game, rules, EGGLING, c.level);
        mon.happiness = c.happiness;
        mon.item = c.item;
        EXPECT_EQ(Gen2Evolution::plan_after_battle(mon, 0, c.time).has_value(), c.evolves);
    }
}

TEST(Gen2Evolution, TradesMayNeedAnItem) {
    const Gen2Rules rules;
    // Parameter 82 is the item that must be held, while 255 means that none is needed.
    const TestGame with_item = game_with(row(3, 82)), without = game_with(row(3, 255));
    BattleMon mon = *BattleMon::create(*with_item, rules, EGGLING, 5);
    EXPECT_EQ(Gen2Evolution::trade_evolution(mon).row, nullptr);
    mon.item = 82;
    EXPECT_EQ(Gen2Evolution::trade_evolution(mon).consumed_item, 82);
    // The flag rules out a row that needs an item even while item 82 is held. The row without an
    // item still passes with the same flag below.
    EXPECT_EQ(Gen2Evolution::trade_evolution(mon, true).row, nullptr);
    mon = *BattleMon::create(*without, rules, EGGLING, 5);
    EXPECT_NE(Gen2Evolution::trade_evolution(mon, true).row, nullptr);
}

TEST(Gen2Evolution, AnActiveCreatureCountsAsAStoneInTwoEditions) {
    const Gen2Rules rules;
    for (const auto& [edition, evolves] : {std::pair("tarsel", true), std::pair("ostrin", false)}) {
        const TestGame game = game_with(row(2, 33), edition);
        const BattleMon mon = *BattleMon::create(*game, rules, EGGLING, 5);
        // The row asks for 33 and the call passes species number 3, so the match has to go through
        // the index of OTHER.
        EXPECT_EQ(Gen2Evolution::plan_after_battle(mon, 0, 1, OTHER).has_value(), evolves);
    }
}

TEST(Gen2Evolution, KeepsWoundsAndNicknames) {
    const TestGame game = game_with(row(1, 16));
    // With nothing added to the base, HP at level 50 is base * 2 * 50 / 100 + 50 + 10, which gives
    // 80 before evolving and 140 after. The 10 points lost stay lost, so 70 of 80 becomes 130 of
    // 140.
    BattleMon mon = *BattleMon::create(*game, {}, EGGLING, 50, {}, 0);
    mon.take_damage(10);
    const int lacking = mon.max_hp() - mon.hp;
    // Species 99 was not put into this game, so evolving into it is refused.
    EXPECT_FALSE(Gen2Evolution::evolve(mon, 99));
    EXPECT_TRUE(Gen2Evolution::evolve(mon, GROWN));
    EXPECT_EQ(mon.hp, mon.max_hp() - lacking);
    EXPECT_EQ(mon.max_hp(), 80 + 60);
    const auto name = [&](const char* before) {
        return Gen2Evolution::nickname_after_evolution(*game, before, EGGLING, GROWN);
    };
    // A name that equals the old species name counts as no nickname and follows the evolution, as
    // does an empty one. Other names are kept.
    EXPECT_EQ(name("FLUFF"), "FLUFF");
    EXPECT_EQ(name("EGGLING"), "GROWN");
    EXPECT_EQ(name(""), "GROWN");
}

TEST(ItemRoles, PpItems) {
    const TestGame game = TestGameBuilder("quenloe").move(1, {{"pp", 20}}).build();
    const TestGame old_game = TestGameBuilder("tarsel").move(1, {{"pp", 20}}).build();
    // Item 63 restores 10 points and stops at the maximum, so 15 gives 20 and not 25. The last
    // argument raises that maximum: 20 + 3 * 4 = 32. No value means the item has no use here, yet
    // item 81 in the older edition returns 32 even when the move is already full.
    EXPECT_EQ(pp_after_item(*game, 63, 1, 5, 0), 15);
    EXPECT_EQ(pp_after_item(*game, 63, 1, 15, 0), 20);
    EXPECT_EQ(pp_after_item(*game, 64, 1, 1, 3), 32);
    EXPECT_EQ(pp_after_item(*game, 64, 1, 32, 3), std::nullopt);
    EXPECT_EQ(pp_after_item(*old_game, 81, 1, 32, 3), 32);
    EXPECT_EQ(pp_after_item(*game, 1, 1, 5, 0), std::nullopt);
}

TEST(ItemRoles, FactsNameItemsAndWithoutThemTheUsualNumbersHold) {
    const TestGame plain = TestGameBuilder("quenloe").build();
    const TestGame known =
        TestGameBuilder("quenloe")
            .manifest("named_items", Record{{"exp_share", 60}, {"no_evolution", 61}})
            .build();
    // The tuple holds a pointer to the TestGame, so the first star reaches the TestGame and the
    // second the game inside it.
    for (const auto& [game, sharer, stopper] : {std::tuple(&plain, 57, 112), {&known, 60, 61}}) {
        EXPECT_TRUE(shares_experience(**game, sharer));
        EXPECT_TRUE(stops_evolution(**game, stopper));
    }
    EXPECT_FALSE(shares_experience(*plain, 39)) << "it revives";
    // A number named by the manifest replaces the usual one, so 57 no longer counts once 60 is
    // named.
    EXPECT_FALSE(shares_experience(*known, 57));
}

TEST(HeldItem, Numbers) {
    using namespace Gen2HeldItem;
    // A sleeping creature's status is its count of turns left, so 5 is read as asleep.
    EXPECT_TRUE(heals_status(HEAL_SLEEP, 5));
    EXPECT_FALSE(heals_status(HEAL_BURN, Gen2Status::POISON));
    EXPECT_TRUE(heals_status(HEAL_STATUS, Gen2Status::FREEZE));
    // Confusion is not part of the status value, so even ANY does not match it.
    EXPECT_FALSE(heals_status(HEAL_CONFUSION, Gen2Status::ANY));
    EXPECT_TRUE(boosts_type(66, 9));
    EXPECT_FALSE(boosts_type(49, 0));
    // Ten percent more than 15 is 16.5, which is rounded down.
    EXPECT_EQ(apply_type_boost(15, 10), 16);
    EXPECT_TRUE(doubles_attack(25, 163, false));
    EXPECT_FALSE(doubles_attack(25, 163, true));
    EXPECT_TRUE(is_mail(181));
    EXPECT_FALSE(is_mail(180));
}

TEST(Happiness, GrowingAtHomePleasesMore) {
    const TestGame late = TestGameBuilder("quenloe").build(),
                   early = TestGameBuilder("belvan").build();
    // Equal second and third arguments count as being at home. The earlier edition makes no such
    // difference and gives the plain gain.
    EXPECT_EQ(level_up_happiness(*late, 7, 7), HappinessChange::GAIN_LEVEL_AT_HOME);
    EXPECT_EQ(level_up_happiness(*late, 7, 8), HappinessChange::GAIN_LEVEL);
    EXPECT_EQ(level_up_happiness(*early, 7, 7), HappinessChange::GAIN_LEVEL);
}

} // namespace
} // namespace tavrel
