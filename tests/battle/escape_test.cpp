/*
 * Checks how a battle is fled, by running and in the Safari game. A test builds a battle of two
 * level 20 mons, writes the fields that matter straight into it, calls the rule and looks at the
 * result and the events. Where odds decide, a scripted random hands out fixed rolls that sit right
 * on the border between success and failure. Whole turns go through take_actions, which also shows
 * what the foe does meanwhile.
 */
#include "game/battle/rules/escape.h"
#include "battle_fixture.h"

namespace tavrel {
namespace {

class Escape : public BattleFixture {};

TEST_F(Escape, RulesComeBeforeOdds) {
    struct Case {
        const char* what;
        void (*prepare)(Battle& battle);
        RunOutcome outcome;
        RunMeans how;
        BattleReason reason;
    };
    const Case cases[] = {
        {"a ghost",
         [](Battle& b) {
             // A trap blocks by itself, as a later case shows, so fleeing here proves that the
             // ghost is asked about first.
             b.gen1_ghost = true;
             b.battle_type = BattleType::TRAP;
         },
         RunOutcome::FLED, RunMeans::GHOST, BattleReason::NONE},
        {"the contest", [](Battle& b) { b.battle_type = BattleType::CONTEST; }, RunOutcome::FLED,
         RunMeans::BATTLE_TYPE, BattleReason::NONE},
        {"a trap", [](Battle& b) { b.battle_type = BattleType::TRAP; }, RunOutcome::BLOCKED,
         RunMeans::NONE, BattleReason::BATTLE_TYPE},
        {"a trainer", [](Battle& b) { b.is_trainer_battle = true; }, RunOutcome::BLOCKED,
         RunMeans::NONE, BattleReason::TRAINER},
        {"the link", [](Battle& b) { b.is_trainer_battle = b.is_link_battle = true; },
         RunOutcome::FLED, RunMeans::FORFEIT, BattleReason::NONE},
        {"an evil eye", [](Battle& b) { b.enemy().set(Gen2Substatus::CANT_RUN); },
         RunOutcome::BLOCKED, RunMeans::NONE, BattleReason::CANT_RUN},
        {"bound, whatever it holds",
         [](Battle& b) {
             // The item alone lets the player flee in the next case, so the binding has to be
             // checked before it.
             b.player().trapped_turns = 2;
             b.player().item = SMOKE_BALL;
         },
         RunOutcome::BLOCKED, RunMeans::NONE, BattleReason::TRAPPED},
        {"the right item", [](Battle& b) { b.player().item = SMOKE_BALL; }, RunOutcome::FLED,
         RunMeans::ITEM, BattleReason::NONE},
        {"faster", [](Battle& b) { b.player().stats[Stat::SPEED] = 41; }, RunOutcome::FLED,
         RunMeans::SPEED, BattleReason::NONE},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
        c.prepare(battle);
        BattleEvents events;
        EXPECT_EQ(attempt_run(battle, events), c.outcome);
        EXPECT_EQ(events[0].how, c.how);
        EXPECT_EQ(events[0].reason, c.reason);
        EXPECT_EQ(battle.is_over(), c.outcome == RunOutcome::FLED);
        // A blocked try is not counted; one that succeeds by a rule alone is.
        EXPECT_EQ(battle.flee_attempts, c.outcome == RunOutcome::BLOCKED ? 0 : 1);
    }
}

TEST_F(Escape, OddsGrowWithEachTry) {
    struct Case {
        int speed, enemy_speed, earlier_tries, roll, odds;
        RunOutcome outcome;
    };
    // Speed 50 against 100 gives 64, and each earlier try adds 30: 64 + 2 * 30 = 124, 64 + 7 * 30
    // = 274. A roll equal to the odds still flees, one above fails. The odds are not cut to a
    // byte, which would turn 274 into 18.
    const Case cases[] = {
        {50, 100, 0, 64, 64, RunOutcome::FLED},
        {50, 100, 0, 65, 64, RunOutcome::FAILED},
        {50, 100, 2, 124, 124, RunOutcome::FLED},
        {50, 100, 7, 0, 274, RunOutcome::FLED},
    };
    for (const Case& c : cases) {
        ScriptedRandom random{c.roll};
        const auto battle = Battle::create(
            *game_, random, {*Party::create({mon(OTTER, 20)}), *Party::create({mon(HERON, 20)})});
        battle->player().stats[Stat::SPEED] = c.speed;
        battle->enemy().stats[Stat::SPEED] = c.enemy_speed;
        battle->flee_attempts = c.earlier_tries;
        BattleEvents events;
        EXPECT_EQ(attempt_run(*battle, events), c.outcome);
        EXPECT_EQ(events[0].odds, c.odds);
    }
}

TEST_F(Escape, AFailedTryIsTheTurn) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    battle.player().stats[Stat::SPEED] = 1;
    // Each entry starts with the side it concerns, 0 for the player and 1 for the enemy. The foe
    // moves although the player only tried to run.
    EXPECT_EQ(told(take_actions(battle, BattleAction::run_away(), move())),
              "0 run_failed, 1 used_move, 0 hp_bar, 1 hit");
    EXPECT_EQ(battle.flee_attempts, 1);
    // A turn spent on a move clears the count, so the odds start again from the bottom.
    take_actions(battle, move(), move());
    EXPECT_EQ(battle.flee_attempts, 0);
    battle.battle_type = BattleType::CONTEST;
    const BattleEvents events = take_actions(battle, BattleAction::run_away(), move());
    EXPECT_EQ(told(events), "0 fled, over");
    EXPECT_TRUE(events.back().fled);
}

class Safari : public Gen1BattleFixture {};

TEST_F(Safari, BaitAndRocksUndoEachOther) {
    // The bait passes over 7 and 5 and takes 2, which counts as 3; the rock takes 1, which counts
    // as 2 and gives two angry turns. Whole numbers lose a point on the way, 45 to 22 to 44, until
    // the end of the anger restores 45 from the second argument.
    ScriptedRandom random{7, 5, 2, 1, 0};
    const auto battle = Battle::create(
        *game_, random, {*Party::create({mon(OTTER, 20)}), *Party::create({mon(HERON, 20)})});
    battle->safari_catch_rate = 45;
    throw_bait_or_rock(*battle, true);
    EXPECT_EQ(battle->safari_catch_rate, 22);
    EXPECT_EQ(battle->safari_bait_factor, 3) << "7 and 5 are drawn again";
    EXPECT_EQ(next_safari_mood(*battle, 45), SafariMood::EATING);
    throw_bait_or_rock(*battle, false);
    EXPECT_EQ(battle->safari_catch_rate, 44);
    EXPECT_EQ(next_safari_mood(*battle, 45), SafariMood::ANGRY);
    EXPECT_EQ(next_safari_mood(*battle, 45), SafariMood::ANGRY);
    EXPECT_EQ(battle->safari_catch_rate, 45);
    EXPECT_EQ(next_safari_mood(*battle, 45), SafariMood::CALM);
}

TEST_F(Safari, WhetherItRunsHangsOnSpeedAndMood) {
    struct Case {
        int speed, bait, anger, least_that_stays;
    };
    // The enemy runs on a roll below twice its speed: 127 gives 254. Bait divides that by four,
    // 254 / 4 = 63; anger doubles it, 50 * 2 * 2 = 200, but no further than 255, where speed 100
    // would give 400.
    const Case cases[] = {{127, 0, 0, 254}, {127, 2, 0, 63}, {50, 0, 2, 200}, {100, 0, 1, 255}};
    for (const Case& c : cases) {
        for (const bool runs : {true, false}) {
            ScriptedRandom random{c.least_that_stays - (runs ? 1 : 0)};
            const auto battle = Battle::create(
                *game_, random,
                {*Party::create({mon(OTTER, 20)}), *Party::create({mon(HERON, 20)})});
            battle->enemy().stats[Stat::SPEED] = c.speed;
            battle->enemy().gen1_load_stats(0);
            battle->safari_bait_factor = c.bait;
            battle->safari_escape_factor = c.anger;
            EXPECT_EQ(safari_enemy_runs(*battle), runs) << c.speed;
        }
    }
}

TEST_F(Escape, RoamersMoveOn) {
    Battle& battle = fight({mon(OTTER, 20)}, {mon(HERON, 20)});
    battle.battle_type = BattleType::ROAMING;
    // The three calls differ in one condition at a time: the flag, then the enemy's HP.
    EXPECT_FALSE(roamers_move_on(battle, true));
    EXPECT_TRUE(roamers_move_on(battle, false));
    battle.enemy().hp = 0;
    EXPECT_FALSE(roamers_move_on(battle, false));
}

} // namespace
} // namespace tavrel
