/*
 * Follows creatures into and out of the party: wild catches, the catching contest, trades with
 * people and trades over the cable, with the record of link battles at the end. The tests hand a
 * HostWorld to the functions of Capture and Trades and then look at the party, the boxes, the
 * running state and in places the stored save. Chance comes from the fixture's ScriptedRandom, so
 * a throw ends the same way on every run.
 */
#include "game/world/hosts/capture.h"

#include "game/battle/rules/battle.h"
#include "game/world/hosts/trades.h"
#include "tests/world/hosts/host_fixture.h"

namespace tavrel {
namespace {

// Inherits the constructors of HostFixture, so that the fixtures derived from it can choose
// another edition or bring a game of their own.
struct CaptureTest : HostFixture {
    using HostFixture::HostFixture;

    BattleMon wild(int species = HERON, int level = 7) const {
        return *BattleMon::create(*game, rules, species, level, std::vector{BITE});
    }
};

TEST_F(CaptureTest, ACatchSpendsTheBallAndJoinsTheParty) {
    put(MASTER_BALL, 2);
    const auto thrown = Capture::capture_wild(host, wild(), {.ball = MASTER_BALL});
    ASSERT_TRUE(thrown) << thrown.reason;
    EXPECT_TRUE(thrown.caught);
    EXPECT_EQ(state.item_quantity(MASTER_BALL), 1);
    // An ASSERT and not an EXPECT, because the lines below read party[2].
    ASSERT_EQ(save.party.size(), 3u);
    EXPECT_EQ(save.party[2].original_trainer, "MIRA");
    EXPECT_TRUE(state.has_caught_species(HERON));

    // place comes from the throw and says where the catch ended up, so the naming needs no search.
    ASSERT_TRUE(Capture::name_captured_mon(host, thrown.place, "GRAY"));
    EXPECT_EQ(save.party[2].nickname, "GRAY");
    EXPECT_EQ(verdict(), "");
}

TEST_F(CaptureTest, AMissSpendsTheBallToo) {
    put(GREAT_BALL, 1);
    // The fixture's script draws 0; with 255 the throw misses.
    random = ScriptedRandom{255};
    const auto thrown = Capture::capture_wild(host, wild(), {.ball = GREAT_BALL});
    // The result is true because the throw took place. Whether it succeeded is told by caught
    // alone, and the ball is gone either way, in the saved state too.
    ASSERT_TRUE(thrown) << thrown.reason;
    EXPECT_FALSE(thrown.caught);
    EXPECT_EQ(save.party.size(), 2u);
    EXPECT_EQ(state.item_quantity(GREAT_BALL), 0);
    EXPECT_EQ(saved_state().item_quantity(GREAT_BALL), 0);
}

TEST_F(CaptureTest, WithoutRoomNothingIsThrownOrRolled) {
    put(MASTER_BALL, 1);
    while (save.party.size() < Gen2SaveData::MAX_PARTY) {
        save.party.push_back(mon(OTTER, 3));
    }
    // A full party and a full boxes[0] are enough for the refusal; the other boxes are not touched
    // here.
    while (!save.boxes[0].is_full()) {
        save.boxes[0].put(mon(OTTER, 3));
    }
    const auto refused = Capture::capture_wild(host, wild(), {.ball = MASTER_BALL});
    EXPECT_EQ(refused.reason, "storage_full");
    // Room is checked before chance and before the ball. A refusal after the first draw would
    // shift the random sequence for whatever comes next.
    EXPECT_EQ(random.draws(), 0);
    EXPECT_EQ(state.item_quantity(MASTER_BALL), 1);

    // One free place is enough. The catch takes it, and box_full reports that the box is full
    // again as a result.
    save.boxes[0].take(0);
    const auto last = Capture::capture_wild(host, wild(), {.ball = MASTER_BALL});
    ASSERT_TRUE(last) << last.reason;
    EXPECT_TRUE(last.box_full);
    EXPECT_EQ(save.boxes[0].at(0)->species, HERON);
}

TEST_F(CaptureTest, AGhostDodgesWhereAnAreaGivesOnlyOneCatch) {
    put(MASTER_BALL, 2);
    host.rules.set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
    host.brennock_area_open = -1;
    EXPECT_EQ(Capture::capture_wild(host, wild(), {.ball = MASTER_BALL}).reason,
              "brennock_encounter_spent");
    // The same closed area, but a ghost: the dodge is decided before the area is asked, so the
    // throw is no refusal.
    EXPECT_TRUE(Capture::capture_wild(host, wild(), {.ball = MASTER_BALL, .ghost = true}).dodged);
}

struct FirstCaptureTest : CaptureTest {
    FirstCaptureTest() : CaptureTest("tarsel") {}
};

// A pocket tells in the second generation what a ball is, a list in the first.
TEST_F(CaptureTest, WhatLiesInNoBallPocketIsNoBall) {
    EXPECT_EQ(Capture::capture_wild(host, wild(), {.ball = POTION}).reason, "item_is_not_a_ball");
}
TEST_F(FirstCaptureTest, WhatIsNotListedIsNoBall) {
    EXPECT_EQ(Capture::capture_wild(host, wild(), {.ball = POTION}).reason,
              "unsupported_ball_effect");
}

// Adds a species whose learnset holds SPLASH, a move that wild() does not hand out. That makes it
// visible where the moves of a catch come from.
struct AmongShapeShifters : CaptureTest {
    static constexpr int MORVIP = 132;

    AmongShapeShifters()
        : CaptureTest(host_rows("quenloe")
                          .species(MORVIP, {{"name", "MORVIP"},
                                            {"learnset",
                                             List{Record{{"level", 1}, {"move", int{SPLASH}}}}}})
                          .build()) {}
};

TEST_F(AmongShapeShifters, WhoeverIsCaughtIsWhatItWas) {
    put(MASTER_BALL, 1);
    BattleMon shifter = wild(MORVIP), heron = wild(HERON);
    // After this the shifter fights as a heron. The catch must store its own species, and a move
    // list made from its learnset: both creatures were built with BITE, so SPLASH in the first
    // place and 0 in the second can come from neither.
    ASSERT_TRUE(shifter.transform_into(heron));
    ASSERT_TRUE(Capture::capture_wild(host, shifter, {.ball = MASTER_BALL}).caught);
    EXPECT_EQ(save.party[2].species, MORVIP);
    EXPECT_EQ(save.party[2].moves[0], SPLASH);
    EXPECT_EQ(save.party[2].moves[1], 0);
    EXPECT_EQ(verdict(), "");
}

TEST_F(CaptureTest, ALessonKeepsNothing) {
    // Neither a ball nor a stock of one is needed. The lesson reports a catch, and the party stays
    // at two.
    const auto thrown = Capture::capture_wild(host, wild(), {.battle_type = BattleType::TUTORIAL});
    EXPECT_TRUE(thrown.caught && thrown.tutorial);
    EXPECT_EQ(save.party.size(), 2u);
}

TEST_F(CaptureTest, TheContestHoldsTheFirstCatchAndAsksAboutTheNext) {
    // Two balls allow two throws, and the third call below is refused.
    state.set(&WorldValues::park_balls, 2);
    const auto first = Capture::capture_contest(host, wild(HERON));
    ASSERT_TRUE(first.caught);
    EXPECT_EQ(state.values().contest_mon.species, HERON);
    const auto second = Capture::capture_contest(host, wild(OTTER));
    ASSERT_TRUE(second.caught);
    // The second catch does not replace the first. Both are returned, held and new, and the state
    // keeps the held one until somebody chooses.
    EXPECT_EQ(second.held.species, HERON);
    EXPECT_EQ(second.mon.species, OTTER);
    EXPECT_EQ(state.values().contest_mon.species, HERON);
    EXPECT_EQ(Capture::capture_contest(host, wild()).reason, "no_park_balls");
}

TEST_F(CaptureTest, TheContestTakesTheRestOfThePartyAndGivesItBack) {
    save.party.push_back(mon(OTTER, 3));
    // Leaves the first member in the party and stashes the others. It returns the species of the
    // first one stashed, or 0 when there is nobody to stash, as in the second call.
    EXPECT_EQ(Capture::contest_drop_off_mons(save), HERON);
    EXPECT_EQ(save.party.size(), 1u);
    EXPECT_EQ(Capture::contest_drop_off_mons(save), 0);
    EXPECT_EQ(Capture::contest_return_mons(save, host.data()), 2);
    EXPECT_EQ(save.party.size(), 3u);

    // Meanwhile others have come out of the boxes.
    Capture::contest_drop_off_mons(save);
    save.party.resize(Gen2SaveData::MAX_PARTY, mon(HERON, 4));
    // Two are waiting and the party is full. The last box is current and has one place left, so
    // the heron goes there and the search wraps round to boxes[0] for the level 3 otter.
    // current_box must not move along with it.
    save.current_box = Gen2SaveData::BOX_COUNT - 1;
    save.boxes.back().mons.resize(Gen2SaveBox::CAPACITY - 1, mon(HERON, 2));
    EXPECT_EQ(Capture::contest_return_mons(save, host.data()), 2);
    EXPECT_EQ(save.party.size(), 6u);
    EXPECT_TRUE(save.boxes.back().is_full());
    ASSERT_EQ(save.boxes[0].occupied_count(), 1);
    EXPECT_EQ(save.boxes[0].mons[0].level, 3);
    EXPECT_EQ(save.current_box, Gen2SaveData::BOX_COUNT - 1);
    EXPECT_EQ(verdict(), "");

    // From a party of six, five are stashed. With the party refilled and no box free, none can
    // return, and they must stay in the stash for a later try.
    Capture::contest_drop_off_mons(save);
    save.party.resize(Gen2SaveData::MAX_PARTY, mon(HERON, 4));
    for (Gen2SaveBox& box : save.boxes) {
        box.mons.resize(Gen2SaveBox::CAPACITY, mon(HERON, 2));
    }
    EXPECT_EQ(Capture::contest_return_mons(save, host.data()), 0);
    EXPECT_EQ(save.contest_stashed_party.size(), 5u) << "nobody is lost";
}

// Trades

struct Trader : HostFixture {
    // The trade asks for HERON and offers GIVEN, which itself evolves into HERON. The species at
    // the end of the party therefore tells whether the evolution took place. The name is a
    // parameter since the outcome can hang on it.
    Trader(const char* edition, const char* name)
        : HostFixture(
              host_rows(edition)
                  .species(
                      GIVEN,
                      {{"name", name},
                       {"evolutions",
                        List{Record{{"method", 3}, {"parameter", 255}, {"target", int{HERON}}}}}})
                  .section(RomCache::WORLD_TRADES, List{Record{{"trade_id", 0},
                                                               {"requested_species", int{HERON}},
                                                               {"offered_species", GIVEN}}})
                  .build()) {}
    // Overrides the pure virtual function of testing::Test, so that a Trader can be created as an
    // ordinary object inside a test. GoogleTest does not call SetUp or TearDown on such an object.
    void TestBody() override {}
    static constexpr int GIVEN = 67;
};

/// The first two editions go by how it is called.
TEST(PeoplesTrades, OnlySomeEvolveAsTheyArrive) {
    struct Case {
        const char *edition, *name;
        bool evolves;
    };
    // The number of the species is 67 in all cases, so under "tarsel" the name alone makes the
    // difference: GRUFF and SPOOK evolve, MACCO does not.
    for (const Case& c : {Case{"ostrin", "MACCO", true}, Case{"tarsel", "MACCO", false},
                          Case{"tarsel", "GRUFF", true}, Case{"tarsel", "SPOOK", true},
                          Case{"belvan", "GRUFF", false}}) {
        SCOPED_TRACE(std::string(c.edition) + " " + c.name);
        // A new game and save for each case, because the trade changes the party.
        Trader trader(c.edition, c.name);
        Gen2SaveData& save = trader.save;
        const Trades::Trade done = Trades::trade(trader.host, save, {.trade_id = 0});
        ASSERT_TRUE(done.accepted) << done.reason;
        EXPECT_EQ(done.scene.given_slot, 1) << "the first that is asked for";
        EXPECT_EQ(save.party.back().species, c.evolves ? trader.HERON : trader.GIVEN);
        EXPECT_EQ(done.scene.evolution.has_value(), c.evolves);
    }
}

// Over the cable

TEST_F(CaptureTest, ALinkTradeClosesTheGapAndPutsTheNewOneLast) {
    // The levels mark who is who: 5 is given away, 6 and 7 move up to places 0 and 1, and the
    // arriving 9 takes place 2.
    save.party = {mon(OTTER, 5), mon(HERON, 6), mon(OTTER, 7)};
    const auto trade = Trades::commit_link_trade(host, 0, mon(HERON, 9), "ANNA");
    ASSERT_TRUE(trade) << trade.reason;
    EXPECT_EQ(save.party[0].level, 6);
    EXPECT_EQ(save.party[2].level, 9);
    EXPECT_EQ(trade.scene.received_slot, 2);
    EXPECT_EQ(trade.given_species, OTTER);

    Gen2SaveMon egg = mon(HERON, 5);
    egg.is_egg = true;
    EXPECT_EQ(traded(host.data(), egg, "ANNA").species_name, "EGG") << "nobody knows what is in it";
}

TEST_F(CaptureTest, NobodyTradesHisLastFighterForAFaintedOne) {
    // With member 1 fainted, member 0 is the last who can fight. What is refused is the fainted
    // replacement: the same trade for a healthy one goes through.
    save.party[1].hp = 0;
    Gen2SaveMon fainted = mon(HERON, 9);
    fainted.hp = 0;
    EXPECT_EQ(Trades::commit_link_trade(host, 0, fainted, "ANNA").reason,
              "trade_would_leave_no_battler");
    EXPECT_TRUE(Trades::commit_link_trade(host, 0, mon(HERON, 9), "ANNA"));
}

TEST_F(CaptureTest, WhoArrivesFaintedIsNotBuried) {
    save.run_rules = rules.duplicate_rules();
    save.run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
    // Copied after the challenge is set; copied earlier, the host would go by rules without it.
    host.rules = *save.run_rules;
    Gen2SaveMon fainted = mon(HERON, 9);
    fainted.hp = 0;
    ASSERT_TRUE(Trades::commit_link_trade(host, 0, fainted, "ANNA"));
    // One left and one came, so the stored party has two. It would be one if the arrival were
    // treated like a member that fell in battle.
    EXPECT_EQ(store.load_result(save.slot, *game).save->party.size(), 2U);
}

TEST_F(CaptureTest, LinkBattlesAreCountedByOpponent) {
    for (int id = 1; id <= 6; ++id) {
        // The name stays the same, so the opponents are told apart by id. There are five places:
        // the sixth opponent takes the last one, while the total of wins still counts all six.
        ASSERT_TRUE(Trades::record_link_battle(host, "ANNA", id, BattleOutcome::WON));
    }
    EXPECT_EQ(save.link_record.wins, 6);
    EXPECT_EQ(save.link_record.records[4].id, 6); // in the place of the fifth
    // The second meeting puts opponent 6 ahead of the others, who were met once, and so moves it
    // from place 4 to the front. Running away counts as a draw.
    ASSERT_TRUE(Trades::record_link_battle(host, "ANNA", 6, BattleOutcome::RAN));
    EXPECT_EQ(save.link_record.records[0].id, 6); // met most often
    EXPECT_EQ(save.link_record.records[0].draws, 1);
}

} // namespace
} // namespace tavrel
