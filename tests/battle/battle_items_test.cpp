/*
 * Checks what items do in battle, how prize money is split and which music a battle gets. The item
 * tests put a small party in a known state, call use_bag_item and compare the reason for a
 * refusal, the effect and the events; a trainer's own potion goes through take_actions instead.
 * The first-generation tests work on stats that are stored and have to be renewed after a change
 * of status or stage. Prize and music are plain functions of their arguments and are checked by
 * tables.
 */
#include "game/battle/rules/battle_items.h"
#include "battle_fixture.h"
#include "game/battle/rules/battle_music.h"
#include "game/battle/rules/prize.h"

namespace tavrel {
namespace {

class BagItems : public BattleFixture {
protected:
    /// An otter on the field, a hurt one beside it and a fallen stone.
    Battle& troubled_party(bool trainer = false) {
        // The second otter has 10 of its 50 HP, poison and 3 PP left, so a potion, a cure and PP
        // all find something to do on it. The first one lacks nothing but a clear head, and the
        // stone has fallen.
        std::vector<BattleMon> party = {mon(OTTER, 20), mon(OTTER, 20), mon(STONE, 20)};
        party[1].hp = 10;
        party[1].status = Gen2Status::POISON;
        party[1].moves[0].pp = 3;
        party[2].hp = 0;
        Battle& battle = fight(party, {mon(HERON, 20)}, trainer);
        // Confusion is set on the battler in the field after the battle has begun, not on the
        // party handed in, because player() needs a battle.
        battle.player().set(Gen2Substatus::CONFUSED);
        return battle;
    }
};

TEST_F(BagItems, HelpOrSayWhyNot) {
    struct Case {
        const char* what;
        int item, target, slot;
        const char* reason;
        ItemEffect effect;
    };
    // Fields that a case does not fill stay unset, which is not the same as 0: healed is an
    // optional. The cures expect a healed of 0, while the revive says nothing about status or
    // confusion.
    const auto effect = [](auto fill) {
        ItemEffect made;
        fill(made);
        return made;
    };
    const Case cases[] = {
        {"a potion", POTION, 1, -1, "", effect([](ItemEffect& e) {
             // From 10 HP the full 20 fit below the maximum of 50, so nothing is cut off.
             e.healed = 20;
             e.status_cleared = 0;
             e.unconfused = false;
         })},
        {"a potion for nobody hurt", POTION, 0, -1, "item_has_no_effect", {}},
        {"a potion for the fallen", POTION, 2, -1, "item_has_no_effect", {}},
        {"a potion for nobody", POTION, 9, -1, "party_member_required", {}},
        {"a cure", FULL_HEAL, 1, -1, "", effect([](ItemEffect& e) {
             e.healed = 0;
             e.status_cleared = Gen2Status::POISON;
             e.unconfused = false;
         })},
        {"a cure for confusion alone", FULL_HEAL, 0, -1, "", effect([](ItemEffect& e) {
             e.healed = 0;
             e.status_cleared = 0;
             e.unconfused = true;
         })},
        {"a revive", REVIVE, 2, -1, "", effect([](ItemEffect& e) {
             // Half of the 50 HP that a stone has at level 20.
             e.healed = 25;
             e.revived = true;
         })},
        {"a revive for the living", REVIVE, 1, -1, "item_has_no_effect", {}},
        {"PP", ETHER, 1, 0, "", effect([](ItemEffect& e) { e.pp_restored = 1; })},
        {"PP for another move", ETHER, 1, 2, "item_has_no_effect", {}},
        {"something to hold", SMOKE_BALL, 1, -1, "item_not_usable_here", {}},
        {"nothing", 250, 1, -1, "unknown_item", {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // A new battle for each case, since an item that works changes the party and would spoil
        // the cases after it.
        const BagItemResult result = use_bag_item(troubled_party(), c.item, c.target, c.slot);
        EXPECT_EQ(result.reason, c.reason);
        EXPECT_EQ(result.effect.to_record(), c.effect.to_record());
    }
    Battle& battle = troubled_party();
    // With this set, even the revive that worked on the same stone in the table is refused.
    battle.losses_last = true;
    EXPECT_EQ(use_bag_item(battle, REVIVE, 2).reason, "item_has_no_effect");
}

// Whoever comes in has the turns of confusion of the one before, and may hold what confuses him.
TEST_F(BagItems, AFullHealLeavesNoTurnsOfConfusion) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    battle.player().status = Gen2Status::POISON;
    battle.player().confusion_turns = 3;
    EXPECT_TRUE(use_bag_item(battle, FULL_HEAL, 0));
    EXPECT_EQ(battle.player().confusion_turns, 0);
}

TEST_F(BagItems, ADollEndsAWildBattle) {
    // Against a trainer the doll is turned down. In the wild it ends the battle with no winner,
    // and after that a potion is refused because no battle is running, although the otter beside
    // is still hurt.
    EXPECT_EQ(use_bag_item(troubled_party(true), DOLL).reason, "item_not_usable_here");
    Battle& battle = troubled_party();
    EXPECT_TRUE(use_bag_item(battle, DOLL));
    EXPECT_TRUE(battle.is_over());
    EXPECT_EQ(battle.winner(), Side::NONE);
    EXPECT_EQ(use_bag_item(battle, POTION, 1).reason, "battle_not_running");
}

TEST_F(BagItems, AnXItemCountsEvenAtTheTop) {
    Battle& battle = troubled_party();
    EXPECT_EQ(told(use_bag_item(battle, X_ATTACK).events), "0 stat_changed");
    // Stage 6 is the top, so the next use raises nothing and reports a failure. It is logged all
    // the same, which makes two entries below.
    battle.player().stages[Stat::ATTACK] = 6;
    EXPECT_EQ(told(use_bag_item(battle, X_ATTACK).events), "0 stat_change_failed");
    EXPECT_EQ(battle.party_log.x_items.size(), 2U);
}

TEST_F(BagItems, ATrainersPotionSpendsItsTurn) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)}, true);
    battle.enemy_items = {POTION};
    battle.enemy().hp = 10;
    // Starts as an ordinary move. The flag lets the trainer use an item instead, and the move is
    // then not made: the expected events show no used_move of side 1.
    BattleAction enemy = move();
    enemy.ai_item_switch = Gen2Rules::CONTEXT_USE;
    const BattleEvents events = take_actions(battle, move(), enemy);
    // The potion comes before the player's move, though an item takes the whole turn of the enemy:
    // 10 HP become 30, then SCRATCH takes ten.
    EXPECT_EQ(told(events), "1 trainer_used_item, 1 hp_bar, 0 used_move, 1 hp_bar, 0 hit");
    EXPECT_EQ(*events[0].effect.healed, 20);
    EXPECT_TRUE(battle.enemy_items.empty());
}

class Gen1BagItems : public Gen1BattleFixture {};

TEST_F(Gen1BagItems, AStageRepeatsBadgesAndAilments) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    battle.set_player_badges(0b101 << 8); // attack and defense here
    battle.enemy().status = Gen2Status::PARALYSIS;
    // Read before the stage moves, so that the check below can tell that the paralysis was applied
    // by gen1_stat_moved.
    const int speed = battle.enemy().stat(Stat::SPEED);
    battle.player().change_stage(Stat::ATTACK, 1);
    gen1_stat_moved(battle, Side::PLAYER, Stat::ATTACK, Side::PLAYER);
    // One stage makes 25 * 3 / 2 = 37, and the badge adds an eighth of that, 37 / 8 = 4.
    EXPECT_EQ(battle.player().stat(Stat::ATTACK), 37 + 4);
    // The badge had already made 25 + 25 / 8 = 28. Moving attack applies it to defense again: 28 /
    // 8 = 3 more.
    EXPECT_EQ(battle.player().stat(Stat::DEFENSE), 28 + 3) << "a second time";
    EXPECT_EQ(battle.enemy().stat(Stat::SPEED), speed / 4);
}

TEST_F(Gen1BagItems, ACureGivesBackSpeedAndStrength) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    battle.player().change_stage(Stat::SPEED, 2);
    battle.player().status = Gen2Status::PARALYSIS;
    // The status was written straight into the battler, so the stored stats have to be renewed by
    // hand. Two stages double 25 to 50, and paralysis leaves a quarter: 12.
    battle.player().gen1_renew_stats();
    EXPECT_EQ(battle.player().stat(Stat::SPEED), 12);
    EXPECT_TRUE(use_bag_item(battle, FULL_HEAL, 0));
    EXPECT_EQ(battle.player().stat(Stat::SPEED), 50) << "and stages stay";
}

TEST(PrizeMoney, MotherTakesWhatSheIsToSave) {
    struct Case {
        const char* what;
        bool coin;
        int saving, moms_money;
        PrizeMoney split;
    };
    using Line = PrizeMoney::Line;
    // A reward of 300 pays 4 * 300 = 1200, or 2400 with the coin. Savings of 9 send a quarter to
    // mother, 2 a half and 3 everything. When she already has the limit of 999999 the player keeps
    // the lot, whatever was agreed.
    const Case cases[] = {
        {"nothing", false, 0, 0, {1200, 0, 1200, Line::KEPT_IT_ALL}},
        {"with the coin", true, 0, 0, {2400, 0, 2400, Line::KEPT_IT_ALL}},
        {"some", false, 9, 0, {900, 300, 1200, Line::SENT_SOME_TO_MOM}},
        {"half", false, 2, 0, {600, 600, 1200, Line::SENT_HALF_TO_MOM}},
        {"all", false, 3, 0, {0, 1200, 1200, Line::SENT_ALL_TO_MOM}},
        {"her purse is full", false, 2, 999999, {1200, 0, 1200, Line::KEPT_IT_ALL}},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(prize_money_split(300, c.coin, c.saving, c.moms_money, 999999), c.split)
            << c.what;
    }
    // Twice ten million would be 20000000; the result stops at 16777215, the greatest number that
    // fits in three bytes.
    EXPECT_EQ(double_reward(10000000), 16777215);
}

TEST(BattleMusic, GoesByOpponentPlaceAndTime) {
    struct Case {
        const char* what;
        BattleOccasion occasion;
        int music;
        const char* edition = "quenloe";
    };
    // Neighbouring cases change as little as they can, to show what decides. At night landmark 88
    // gives 74 and landmark 87 gives 8; the rival changes from 48 to 47 between numbers 3 and 4;
    // trainer class 17 gives 6 in one edition and 7 at landmark 47 in another.
    const Case cases[] = {
        {"a roamer at night", {.battle_type = 5, .landmark = 50, .time_of_day = 2}, 100},
        {"wild by day", {.landmark = 88}, 41},
        {"wild at night", {.landmark = 88, .time_of_day = 2}, 74},
        {"wild in the dark", {.landmark = 88, .time_of_day = 3}, 41},
        {"wild in the first region", {.landmark = 87, .time_of_day = 2}, 8},
        {"the same in an early edition", {.landmark = 87}, 41, "belvan"},
        {"on the ship", {.landmark = 95}, 41},
        {"the rival", {.trainer_class = 42, .trainer_number = 3}, 48},
        {"the rival at last", {.trainer_class = 42, .trainer_number = 4}, 47},
        {"a champion who leads a gym", {.trainer_class = 63}, 47},
        {"a gym leader", {.trainer_class = 17}, 6},
        {"anybody", {.trainer_class = 30, .landmark = 47}, 7},
        {"a leader of the first generation", {.trainer_class = 34}, 6, "tarsel"},
        {"its last rival", {.trainer_class = 43}, 47, "tarsel"},
        {"whoever leads elsewhere", {.trainer_class = 17, .landmark = 47}, 7, "tarsel"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(battle_music(*TestGameBuilder(c.edition).build(), c.occasion), c.music) << c.what;
    }
}

} // namespace
} // namespace tavrel
