/*
 * Follows a battle from the wish for it to its traces in the save. prepare_battle turns a wish
 * into a battle or a reason, with wild_dvs rolling the creature's values; earnings works out the
 * money, commit_battle carries the result into the save, and end_taken_over_battle reports on a
 * battle that a mod has run. ScriptedRandom hands out its numbers in order, so these tests also
 * fix how many draws are made and for what.
 */
#include "game/world/hosts/world_battle.h"

#include "game/core/files/files.h"
#include "game/core/mod_hooks.h"
#include "game/data/game_library.h"
#include "game/data/overlay/content_overlay.h"
#include "game/world/overworld/overworld_mods.h"
#include "game/world/rules/encounters/fish_record.h"
#include "tests/world/hosts/host_fixture.h"

namespace tavrel {
namespace {

struct WorldBattles : HostFixture {
    // Fills in species and level where the wish has 0. A test that wants 0 itself to be refused
    // has to call prepare_battle directly.
    PreparedBattle wild(BattleWish wish = {}) {
        wish.species = wish.species ? wish.species : HERON;
        wish.level = wish.level ? wish.level : 7;
        return prepare_battle(host, std::move(wish));
    }
};

TEST_F(WorldBattles, HeldItemsAreRolledBeforeTheValues) {
    // 200 and 30 are spent on the held item, then 0x12 and 0x34 become the high and low byte of
    // 0x1234. With a first draw of 0, as in the next test, the item takes one number.
    random = ScriptedRandom{200, 30, 0x12, 0x34};
    const PreparedBattle prepared = wild();
    ASSERT_TRUE(prepared) << prepared.reason;
    EXPECT_EQ(prepared.battle->enemy().dvs, 0x1234);
    EXPECT_EQ(prepared.battle->enemy().level, 7);
    EXPECT_EQ(prepared.battle->player().species, OTTER);
    EXPECT_FALSE(prepared.battle->is_trainer_battle);
}

TEST_F(WorldBattles, GivenValuesAreNotRolled) {
    random = ScriptedRandom{0};
    const PreparedBattle prepared = wild({.dvs = 0x2222, .hp = 5, .asleep = true});
    ASSERT_TRUE(prepared);
    EXPECT_EQ(random.draws(), 1); // the held item
    EXPECT_EQ(prepared.battle->enemy().hp, 5);
    EXPECT_EQ(prepared.battle->enemy().status, 7);
    EXPECT_EQ(wild_dvs({.battle_type = BattleType::FORCESHINY}, random), 0xEAAA);
}

TEST_F(WorldBattles, ImpossibleWishesSayWhy) {
    EXPECT_EQ(wild({.species = 99}).reason, "invalid_wild_species");
    EXPECT_EQ(wild({.level = 101}).reason, "invalid_wild_level");
    EXPECT_EQ(wild({.kind = BattleWish::Kind::TRAINER, .trainer_class = 60}).reason,
              "invalid_trainer");
    EXPECT_EQ(wild({.kind = BattleWish::Kind::LINK}).reason, "missing_enemy_party");
    // From here nobody in the party can fight. The tower's battle below relies on that: it can be
    // prepared because its healing comes before the search for a fighter.
    save.party[0].hp = save.party[1].hp = 0;
    EXPECT_EQ(wild().reason, "missing_player_party");

    // The tower heals everybody first.
    const PreparedBattle tower =
        wild({.kind = BattleWish::Kind::BATTLE_TOWER, .enemy_party = {mon(HERON, 9)}});
    ASSERT_TRUE(tower) << tower.reason;
    EXPECT_TRUE(tower.battle->in_battle_tower);
    EXPECT_EQ(tower.battle->player_badges(), 0);
}

TEST_F(WorldBattles, OnlyUnlockedLettersAppear) {
    Random real(5);
    for (int i = 0; i < 200; ++i) {
        // The lowest bit unlocks the letters up to 11, so values that give a later letter must not
        // come out in 200 tries.
        const int dvs = wild_dvs({.species = 201, .unlocked_glyvanes = 1}, real);
        EXPECT_LE(Gen2Stats::glyvane_letter(dvs), 11);
    }
    // No group of letters is among these bits: all of them appear, and the game does not hang.
    random = ScriptedRandom{0xFF, 0xFF};
    // The first roll, 0xFF and 0xFF, is taken as it is. Rolling until an unlocked letter came up
    // would never end here.
    EXPECT_EQ(wild_dvs({.species = 201, .unlocked_glyvanes = 0x10}, random), 0xFFFF);
}

TEST_F(WorldBattles, AModMayAskForMoreRolls) {
    struct Mods : ModHooks, OverworldMods {
        int shiny_roll_count(const Record&) override { return 3; }
    } mods;
    // The pairs are 0x0101, 0xEAAA and 0x0202. Three rolls are allowed, but the second is shiny
    // and ends them, so four numbers are drawn and the last pair is left.
    random = ScriptedRandom{1, 1, 0xEA, 0xAA, 2, 2};
    EXPECT_EQ(wild_dvs({.species = HERON}, random, &mods), 0xEAAA);
    EXPECT_EQ(random.draws(), 4);
}

TEST_F(WorldBattles, ShortFishAreRareExceptAtTheLake) {
    Random real(11);
    const auto short_ones = [&](MapId map) {
        int count = 0;
        for (int i = 0; i < 2000; ++i) {
            count += flundrel_length(wild_dvs({.species = 129, .map = map}, real), 0).feet < 4;
        }
        return count;
    };
    // Both counts draw from one generator, and C++ leaves open which call runs first. The margin
    // of 150 out of 2000 therefore has to hold in either order; exact counts would not.
    EXPECT_LT(short_ones({24, 7}) + 150, short_ones({9, 1})); // some 1550 and 1800
}

TEST_F(WorldBattles, MoneyIsCreditedOnceInTheWorldAndOnceInTheSave) {
    PreparedBattle prepared = wild();
    ASSERT_TRUE(prepared);
    prepared.battle->pay_day_money = 50;
    // 999989 and 50 would make 1000039, but money stops at 999999. The save must also take in this
    // change, which the world has had since it was last written.
    state.apply_changes({.money = {{WorldValues::YOUR_MONEY, 999989}}}); // since the last save
    prepared.battle->player().hp = 1;

    const Earnings earned = earnings(*prepared.battle, state, true);
    EXPECT_EQ(earned.pay_day, 50);
    EXPECT_EQ(earnings(*prepared.battle, state, false, true).pay_day, 50) << "after a catch";
    ASSERT_TRUE(commit_battle(host, *prepared.battle, earned));
    credit(state, earned);
    EXPECT_EQ(state.money(), 999999);
    EXPECT_EQ(saved_state().money(), 999999);
    EXPECT_EQ(save.party[0].hp, 1);

    // The battle still holds its 50, but a link battle pays nothing out.
    prepared.battle->is_link_battle = true;
    EXPECT_EQ(earnings(*prepared.battle, state, true).pay_day, 0);
}

TEST_F(WorldBattles, AVictoryCountsWhateverBecomesOfTheSave) {
    PreparedBattle prepared = wild();
    ASSERT_TRUE(prepared);
    prepared.battle->player().hp = 1;
    // The game's content changes between preparation and commit, and the result must still be
    // accepted.
    game.content().patch("move", "lamp", BITE, {{"pp", 10}});
    const Result kept = commit_battle(host, *prepared.battle, {});
    EXPECT_TRUE(kept) << kept.message;
    EXPECT_EQ(save.party[0].hp, 1);

    save.run_rules = rules.duplicate_rules(); // written at once, but there is no room
    save.run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
    // A plain file stands where the store needs its folder, so writing fails. commit_battle
    // reports that, yet the save in memory keeps the hp of 2.
    write_file(folder.path() / "blocked", std::string_view());
    Gen2SaveStore nowhere(folder.path() / "blocked", clock, log);
    host.saved.store = &nowhere;
    prepared.battle->player().hp = 2;
    EXPECT_FALSE(commit_battle(host, *prepared.battle, {}));
    EXPECT_EQ(save.party[0].hp, 2);
}

TEST_F(WorldBattles, ABattleTakenOverByAModEndsLikeAnyOther) {
    PreparedBattle prepared = wild();
    ASSERT_TRUE(prepared);
    const std::vector levels{4, 9};
    const BattleReport won =
        end_taken_over_battle(host, *prepared.battle, prepared.wish, BattleOutcome::WON, levels);
    ASSERT_TRUE(won) << won.reason;
    // These are positions in the party: 0 is the first member.
    EXPECT_EQ(won.evolvable, std::vector{0});
    EXPECT_EQ(text_of(ended_event(won, {24, 7}), "outcome"), "won");

    // A catch is not accepted as the outcome of a battle that was taken over: it is reported as
    // RAN, and nobody may evolve.
    const BattleReport odd =
        end_taken_over_battle(host, *prepared.battle, prepared.wish, BattleOutcome::CAUGHT, levels);
    EXPECT_EQ(odd.outcome, BattleOutcome::RAN);
    EXPECT_TRUE(odd.evolvable.empty());
}

TEST_F(WorldBattles, ModsCannotPutImpossibleCreaturesThere) {
    const auto reason = [&](const Record& answer) { return mod_wild(*game, answer).reason; };
    EXPECT_EQ(reason({{"species", 99}, {"level", 5}}), "unknown_wild_species");
    EXPECT_EQ(reason({{"species", HERON}, {"level", 0}}), "invalid_wild_level");
    // The values have to fit 16 bits, so 65535 would be the highest. Of the status numbers, 24 is
    // 8 and 16 together, two conditions at once, and is refused, while 8 alone passes.
    EXPECT_EQ(reason({{"species", HERON}, {"level", 5}, {"dvs", 65536}}), "invalid_wild_dvs");
    EXPECT_EQ(reason({{"species", HERON}, {"level", 5}, {"hp", 0}}), "invalid_wild_hp");
    EXPECT_EQ(reason({{"species", HERON}, {"level", 5}, {"status", 24}}), "invalid_wild_status");
    EXPECT_EQ(reason({{"species", HERON}, {"level", 5}, {"status", 8}}), "");
}

} // namespace
} // namespace tavrel
