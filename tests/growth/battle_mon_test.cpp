/*
 * Follows a creature through a fight: how it is made, how its stats are reckoned, what happens to
 * its moves, and what it gives back when it leaves. A small game with three species is built once
 * for each of two generations, and mon() makes creatures from either. Several tests change a
 * creature by mimicry or transformation and then check that its persistent moves are untouched and
 * that reset_volatile() brings them back. The last one does the same through a party's send_out().
 */
#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/growth/experience.h"
#include "game/growth/party.h"
#include "game/options/rules.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

constexpr int OTTER = 10, HERON = 11, STONE = 12;
constexpr int SPLASH = 1, BITE = 2, GUST = 3, NAP = 4, MIMIC = 102, SKETCH = 166;

TestGame small_game(const char* edition) {
    // One number for all six stats makes the expected values easy to work out: base 50 at level
    // 100 gives 105 for anything but HP.
    const auto stats = [](int each) {
        return Record{{"hp", each},    {"attack", each},    {"defense", each},
                      {"speed", each}, {"sp_attack", each}, {"sp_defense", each}};
    };
    return TestGameBuilder(edition)
        .species(OTTER, {{"name", "OTTER"},
                         {"stats", stats(50)},
                         {"types", List{21, 21}},
                         {"growth_rate", Gen2Experience::GROWTH_MEDIUM_SLOW},
                         {"gender_ratio", 31}})
        .species(HERON, {{"name", "HERON"}, {"stats", stats(90)}, {"types", List{21, 2}}})
        .species(STONE, {{"name", "STONE"}, {"gender_ratio", 255}})
        .move(SPLASH, {{"pp", 40}})
        .move(BITE, {{"pp", 25}})
        .move(GUST, {{"pp", 35}})
        .move(NAP, {{"pp", 10}})
        .move(MIMIC, {{"pp", 10}})
        .move(SKETCH, {{"pp", 1}})
        .build();
}

class BattleMonTest : public testing::Test {
protected:
    BattleMon mon(int species, int level, std::initializer_list<int> moves = {},
                  bool gen1 = false) {
        const std::vector<int> known(moves);
        // The final 0 leaves stats to base and level alone. The result is not checked, so the
        // species must be one that small_game() knows.
        return *BattleMon::create(gen1 ? *old_game_ : *game_, rules_, species, level, known, 0);
    }

    Gen2Rules rules_;
    TestGame game_ = small_game("quenloe");
    TestGame old_game_ = small_game("ostrin");
};

TEST_F(BattleMonTest, IsCreatedInFullHealth) {
    const BattleMon otter = mon(OTTER, 0, {SPLASH, BITE, GUST, NAP, MIMIC});
    // Level 0 is raised to 1. HP is then 2 * 50 * 1 / 100 + 1 + 10 = 12.
    EXPECT_EQ(otter.level, 1);
    EXPECT_EQ(otter.exp, 0);
    EXPECT_EQ(otter.hp, 12);
    // A fifth move is dropped from the end, so slot 2 still holds GUST.
    EXPECT_EQ(otter.moves.size(), 4U);
    EXPECT_EQ(otter.pp_left(2), 35);
    EXPECT_EQ(otter.display_name(), "OTTER");
    EXPECT_FALSE(BattleMon::create(*game_, rules_, 99, 5));
}

TEST_F(BattleMonTest, GrowsAndKeepsWhatItLacks) {
    BattleMon otter = mon(OTTER, 50);
    otter.take_damage(100);
    EXPECT_EQ(otter.hp, 10);
    EXPECT_EQ(otter.take_damage(-5), 0);
    otter.level_up();
    // One level takes the maximum from 110 to 112, and the current HP rises by the same 2, from 10
    // to 12; the damage stays.
    EXPECT_EQ(otter.max_hp(), 112);
    EXPECT_EQ(otter.hp, 12);
    otter.gain_exp(99999999);
    // Experience stops at what level 100 needs. For this growth rate that is 1200000 - 150000 +
    // 10000 - 140.
    EXPECT_EQ(otter.exp, 1059860);
    EXPECT_EQ(otter.level_for_exp(), 100);
}

TEST_F(BattleMonTest, GenderFollowsAttackAndSpeed) {
    // Attack is the first hex digit and speed the third. 0x10F0 gives 0x1F = 31, which does not
    // exceed the ratio 31, so it is female; 0x2000 gives 32 and is male. The ratio 255 means no
    // gender whatever the digits.
    EXPECT_EQ(BattleMon::gender_for(*game_, OTTER, 0x10F0), Gender::FEMALE);
    EXPECT_EQ(BattleMon::gender_for(*game_, OTTER, 0x2000), Gender::MALE);
    EXPECT_EQ(BattleMon::gender_for(*game_, STONE, 0xFFFF), Gender::NONE);
}

TEST_F(BattleMonTest, EffectiveStatsAddStagesBadgesAndPenaltiesInOrder) {
    BattleMon otter = mon(OTTER, 100); // every stat 105
    otter.set_badge_boosts(0b01000101);
    otter.status = Gen2Status::BURN | Gen2Status::PARALYSIS;
    EXPECT_TRUE(otter.change_stage(Stat::ATTACK, 1));
    // Stage, then badge, then burn: 105 becomes 157, an eighth of that adds 19, and the sum is
    // halved to 88. Speed has no stage but is quartered by paralysis.
    EXPECT_EQ(otter.stat(Stat::ATTACK), (157 + 19) / 2);
    EXPECT_EQ(otter.stat(Stat::SPEED), (105 + 13) / 4);
    EXPECT_EQ(otter.stat(Stat::DEFENSE), 105);

    otter.hold_stats(HeldStats::ENTRANCE);
    // Held stats keep the order of the event that set them. An entrance ignores the stage and
    // halves before the badge adds its eighth: 52 + 6. A level up counts the stage, 157 / 2 = 78,
    // and then adds 9.
    EXPECT_EQ(otter.stat(Stat::ATTACK), 52 + 6);
    otter.hold_stats(HeldStats::LEVEL_UP);
    EXPECT_EQ(otter.stat(Stat::ATTACK), 78 + 9);
    otter.hold_stats(HeldStats::STAGED);
    EXPECT_EQ(otter.stat(Stat::ATTACK), 157);
    // The burn is applied once to the held 157 and is not followed by a badge boost.
    otter.penalize_held(Gen2Status::BURN);
    EXPECT_EQ(otter.stat(Stat::ATTACK), 78);
    EXPECT_TRUE(otter.change_stage(Stat::SPEED, 1)) << "a change releases them all";
    // Changing the speed also frees the attack, which is reckoned in full again.
    EXPECT_EQ(otter.stat(Stat::ATTACK), (157 + 19) / 2);
}

TEST_F(BattleMonTest, SpecialDefenseIsBoostedByWhatSpecialAttackIs) {
    struct Case {
        int special_attack, special_defense;
    };
    // The badge adds an eighth, 50, only while special attack is from 206 to 432 or at least 661.
    // The pairs stand on both sides of each limit.
    const Case cases[] = {{205, 400}, {206, 450}, {432, 450}, {433, 400}, {660, 400}, {661, 450}};
    for (const Case& c : cases) {
        BattleMon otter = mon(OTTER, 100);
        otter.set_badge_boosts(1 << 6);
        otter.stats[Stat::SP_ATTACK] = c.special_attack;
        otter.stats[Stat::SP_DEFENSE] = 400;
        EXPECT_EQ(otter.stat(Stat::SP_DEFENSE), c.special_defense) << c.special_attack;
    }
}

TEST_F(BattleMonTest, AStatAtItsLimitHoldsItsStageBack) {
    BattleMon otter = mon(OTTER, 100);
    otter.stats[Stat::ATTACK] = 999;
    // At 999 one stage is taken back and the change reports failure. A rise of two therefore still
    // leaves the stage at 1, though the stat cannot grow.
    EXPECT_FALSE(otter.change_stage(Stat::ATTACK, 1));
    EXPECT_EQ(otter.stages[Stat::ATTACK], 0);
    EXPECT_FALSE(otter.change_stage(Stat::ATTACK, 2));
    EXPECT_EQ(otter.stages[Stat::ATTACK], 1);
    // A rise beyond the last stage is cut off and still counts as a success; only the next one
    // finds no room.
    EXPECT_TRUE(otter.change_stage(Stat::EVASION, 9));
    EXPECT_FALSE(otter.stage_has_room(Stat::EVASION, 1));
    EXPECT_FALSE(otter.stage_has_room(Stat::HP, 1));
}

TEST_F(BattleMonTest, TheFirstGenerationKeepsWorkingStats) {
    BattleMon otter = mon(OTTER, 100, {}, true);
    otter.status = Gen2Status::PARALYSIS;
    otter.set_badge_boosts(0b00010100); // defense and speed here
    // Here the penalty comes first: 105 / 4 = 26, and the badge then adds 3.
    EXPECT_EQ(otter.stat(Stat::SPEED), 26 + 3);
    EXPECT_EQ(otter.stat(Stat::DEFENSE), 105 + 13);
    otter.gen1_apply_badge_boosts();
    // Boosting again works on the boosted 118, not on 105, so another 14 come on top.
    EXPECT_EQ(otter.stat(Stat::DEFENSE), 118 + 14) << "boosts add up, as they did";
    otter.change_stage(Stat::SP_ATTACK, 1);
    // Special is one stat in this generation, so both halves share the stage.
    EXPECT_EQ(otter.stages[Stat::SP_DEFENSE], 1);
    EXPECT_EQ(otter.stat(Stat::SP_DEFENSE), 105) << "until it is reckoned anew";
    otter.gen1_recalculate_stat(Stat::SP_DEFENSE);
    EXPECT_EQ(otter.stat(Stat::SP_ATTACK), 157);
}

TEST_F(BattleMonTest, MovesKeepTheirSlots) {
    BattleMon otter = mon(OTTER, 5, {SPLASH, BITE, GUST});
    otter.moves[0].pp_ups = 3;
    // 40 PP gain 7 for each of three ups, not 8, which makes 61.
    EXPECT_EQ(otter.max_pp(0), 61);
    otter.disabled_slot = 2;
    otter.swap_moves(0, 2);
    // The mark belongs to the move and not to the place, so it travels from slot 2 to slot 0 with
    // GUST.
    EXPECT_EQ(otter.disabled_slot, 0);
    EXPECT_EQ(otter.moves[2], (MoveSlot{SPLASH, 40, 3}));
    EXPECT_FALSE(otter.can_use(0));
    EXPECT_TRUE(otter.learn_move(NAP));
    EXPECT_FALSE(otter.learn_move(MIMIC));
    for (MoveSlot& slot : otter.moves) {
        slot.pp = 0;
    }
    otter.moves[0].pp = 9;
    EXPECT_TRUE(otter.is_out_of_pp()) << "a disabled move is no way out";
}

TEST_F(BattleMonTest, AMimickedMoveIsNeverKept) {
    for (const bool gen1 : {false, true}) {
        SCOPED_TRACE(gen1);
        BattleMon otter = mon(OTTER, 5, {MIMIC, BITE}, gen1);
        EXPECT_TRUE(otter.mimic_move(0, GUST));
        // A slot can be mimicked over again only in the first generation.
        EXPECT_EQ(otter.mimic_move(0, NAP), gen1);
        EXPECT_EQ(otter.pp_left(0), gen1 ? 10 : 5);
        otter.spend_pp(0);
        // In the first generation the spent PP comes off MIMIC's own 10, which leaves 9. In the
        // second the copy has 5 PP of its own and the original keeps its 10.
        EXPECT_EQ(otter.persistent_slot(0), (MoveSlot{MIMIC, gen1 ? 9 : 10, 0}));
        otter.reset_volatile();
        EXPECT_EQ(otter.moves[0], (MoveSlot{MIMIC, gen1 ? 9 : 10, 0}));
    }
}

TEST_F(BattleMonTest, ATransformationBorrowsAndGivesBack) {
    BattleMon otter = mon(OTTER, 5, {BITE, NAP});
    BattleMon heron = mon(HERON, 60, {GUST, SKETCH});
    heron.change_stage(Stat::SPEED, 2);
    heron.moves[0].pp = 1;
    const int own_hp = otter.max_hp();

    EXPECT_TRUE(otter.transform_into(heron));
    EXPECT_EQ(otter.species, HERON);
    // Borrowed moves get 5 PP, or their maximum where that is lower, as with SKETCH. What the
    // other has left, here 1, does not matter.
    EXPECT_EQ(otter.moves, (MoveSlots{{GUST, 5}, {SKETCH, 1}}));
    EXPECT_EQ(otter.max_hp(), own_hp);
    EXPECT_EQ(otter.stat(Stat::SPEED), heron.stat(Stat::SPEED));
    EXPECT_EQ(otter.types(), heron.types());
    EXPECT_EQ(otter.display_name(), "OTTER");
    EXPECT_EQ(otter.persistent_move(1), NAP);
    EXPECT_FALSE(heron.transform_into(otter)) << "never into what is transformed itself";

    // Growth has to reach the creature's own record. The borrowed shape is set aside during the
    // call and put back after it, so the species is still HERON.
    otter.with_own_record([&] {
        otter.level_up();
        otter.learn_move(SPLASH);
    });
    EXPECT_EQ(otter.species, HERON);
    EXPECT_EQ(otter.max_hp(), own_hp + 2);
    EXPECT_EQ(otter.persistent_move(2), SPLASH);

    otter.reset_volatile();
    EXPECT_EQ(otter.species, OTTER);
    // BITE, NAP and the SPLASH learned meanwhile; a move learned under the borrowed shape is kept.
    EXPECT_EQ(otter.moves.size(), 3U);
    EXPECT_FALSE(otter.has(Gen2Substatus::TRANSFORMED));
}

TEST_F(BattleMonTest, MimicAndTransformationDoNotMix) {
    BattleMon heron = mon(HERON, 60, {MIMIC});
    BattleMon otter = mon(OTTER, 5, {NAP, MIMIC});
    otter.mimic_move(1, BITE);
    otter.transform_into(heron);
    // Two layers lie over this slot, mimicry below and the transformation above; the persistent
    // move is found beneath both.
    EXPECT_EQ(otter.persistent_move(1), MIMIC) << "what it mimicked before";
    otter.mimic_move(0, GUST);
    EXPECT_EQ(otter.persistent_move(0), NAP) << "what it mimics now";
    otter.reset_volatile();
    EXPECT_EQ(otter.moves, (MoveSlots{{NAP, 10}, {MIMIC, 10}}));
}

TEST_F(BattleMonTest, ASketchedMoveBringsNoPpUps) {
    BattleMon heron = mon(HERON, 60, {SKETCH});
    BattleMon otter = mon(OTTER, 5, {BITE});
    otter.moves[0].pp_ups = 3;
    otter.transform_into(heron);
    EXPECT_TRUE(otter.replace_move(0, GUST));
    // The move goes into the creature's own record too, and the three ups of BITE do not pass on
    // to it.
    EXPECT_EQ(otter.persistent_slot(0), (MoveSlot{GUST, 35, 0}));
}

TEST_F(BattleMonTest, PartySendsOutWhoCanFight) {
    // A party has from one to six members, so none and seven are both refused.
    EXPECT_FALSE(Party::create({}));
    EXPECT_FALSE(Party::create(std::vector(7, mon(OTTER, 5))));
    Party party = *Party::create({mon(OTTER, 5, {BITE}), mon(HERON, 5), mon(STONE, 5)});
    party[1].hp = 0;
    party[0].set(Gen2Substatus::CONFUSED);
    party[0].confusion_turns = 3;
    party[0].change_stage(Stat::ATTACK, 2);
    party[0].transform_into(party[2]);
    party[0].change_stage(Stat::SPEED, 1);

    // Refused because 0 is already out, and 1 because it has no HP left.
    EXPECT_FALSE(party.send_out(0));
    EXPECT_FALSE(party.send_out(1));
    EXPECT_TRUE(party.send_out(2));
    EXPECT_EQ(party[0].species, OTTER);
    EXPECT_EQ(party[0].stages, StageValues()) << "neither borrowed nor its own";
    EXPECT_EQ(party[0].substatus, 0U);
    // The count of turns stays with the place in the fight and passes to whoever comes in, but the
    // confusion itself does not, so the count has no effect alone.
    EXPECT_EQ(party[2].confusion_turns, 3);
    EXPECT_FALSE(party[2].has(Gen2Substatus::CONFUSED));
    EXPECT_EQ(party.first_healthy(), 0);
    EXPECT_EQ(party.healthy_count(), 2);
}

} // namespace
} // namespace tavrel
