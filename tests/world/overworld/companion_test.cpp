/*
 * Checks what the world tells a walking companion about battles and steps, and what it learns from
 * him in return. Friend takes the companion's place: he notes feelings as strings and otherwise
 * answers with simple values. The fixture hands him to the world and names party slot 2 as his, so
 * events of that slot are about himself. The tests call functions on the world and then read
 * `told`, the cells that he covers or the view of the player that is made for him.
 */
#include "game/world/overworld/people/companion.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/world/overworld/ground/occupancy.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_snapshot.h"
#include "game/world/state/world_state.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr MapId TOWN{0, 1};

/// Notes what it is told of feelings; "8 own" is a kind of happiness about itself.
class Friend : public Gen1Companion {
public:
    void on_player_step(Cell, bool, bool) override {}
    void on_player_step_landed() override {}
    void on_surf_ended() override {}
    void set_collision_counter(int) override {}
    bool stands_in_front(Cell, Cell) const override { return false; }
    bool blocks_step(bool) override { return false; }
    void on_warp(bool, bool, int, int, int) override {}
    void on_connection(Cell) override {}
    void schedule_after_map_load(const CompanionView&) override {}
    void reset_step_counter() override {}
    void set_hidden(bool) override {}
    void set_spawn(CompanionSpawn) override {}
    bool movement_running() const override { return false; }
    void advance_movement(const CompanionView&) override {}
    bool advance(const CompanionView&, Random&) override { return true; }
    int take_movement_overrun() override { return 0; }
    bool tick_emote() override { return false; }
    void set_party(bool, bool, bool, bool) override {}
    void modify_happiness(int kind, bool own) override {
        told.push_back(std::to_string(kind) + (own ? " own" : ""));
    }
    void set_mood(std::string_view kind) override { told.emplace_back(kind); }
    void raise_mood_after_battle() override { told.emplace_back("fought"); }
    void count_step(bool coin) override { told.emplace_back(coin ? "heads" : "tails"); }
    Cell cell() const override { return {2, 3}; }
    Point pixel() const override { return at; }
    int facing() const override { return 0; }
    int frame() const override { return 0; }
    bool following() const override { return follows; }
    bool visible() const override { return true; }
    bool is_next_to(Cell) const override { return false; }
    Cell grass_cell() const override { return {}; }
    int emote() const override { return -1; }
    int height() const override { return 0; }
    bool shadow() const override { return false; }
    Gen1ZumbrelRecord stored() const override { return {}; }
    void restore(const Gen1ZumbrelRecord&) override {}

    std::vector<std::string> told;
    // Cell (2, 3) at 16 pixels a cell, in agreement with cell().
    Point at{32, 48};
    bool follows = true;
};

class Companion : public testing::Test {
protected:
    Companion() {
        WorldParts parts;
        auto made = std::make_unique<Friend>();
        // Taken before the move: from then on the world owns the friend, and this pointer only
        // looks at him.
        companion = made.get();
        parts.companion = std::move(made);
        country.map(TOWN, {"....", "....", "....", "...."})
            .open(TOWN, {1, 3}, {}, std::move(parts));
        PartySummary party;
        party.companion.slot = 2;
        set_party_summary(*country, party);
        // Opening the map or setting the party may already have told him something; each test
        // starts with an empty list.
        companion->told.clear();
    }

    SmallWorld country{"ostrin"};
    Friend* companion = nullptr;
};

TEST_F(Companion, TakesBattlesToHeart) {
    // Slot 2 adds "own", as the two that grew show. In `faints` the last number exceeds the one
    // before it by 30 in the first case and by 29 in the second, which makes kind 10 and kind 8.
    // Three moves are learned but "thunder" is noted once, so both the slot and the move matter.
    tell_companion(*country, {.grew = {2, 0},
                              .faints = {{2, 12, 42}, {1, 12, 41}},
                              .x_items = {2},
                              .learned = {{1, 85}, {2, 85}, {2, 86}}});
    EXPECT_THAT(companion->told, ElementsAre("1 own", "1", "10 own", "8", "3 own", "thunder"));
    companion->told.clear();

    // Neither the flag alone nor a gym leader alone is enough; he is told of the opening when both
    // are there.
    companion_battle_opened(*country, true);
    country->first.gym_leader = true;
    companion_battle_opened(*country, false);
    EXPECT_THAT(companion->told, IsEmpty());
    companion_battle_opened(*country, true);
    companion_battle_ended(*country, false);
    companion_battle_ended(*country, true);
    EXPECT_THAT(companion->told, ElementsAre("4 own", "fought"));
}

TEST_F(Companion, CountsStepsByAFlippedCoin) {
    // A 2 falls as tails, a 3 as heads. The step during the companion's script must not draw, as
    // it would use up the 3 that belongs to the last step.
    ScriptedRandom random({2, 3});
    companion_step(*country, random);
    country->first.companion_script_active = true;
    companion_step(*country, random);
    country->first.companion_script_active = false;
    companion_step(*country, random);
    EXPECT_THAT(companion->told, ElementsAre("tails", "heads"));
    EXPECT_EQ(random.draws(), 2);
}

TEST_F(Companion, CoversTheCellsThatItStraddles) {
    EXPECT_THAT(companion_cells(*country), ElementsAre(Cell{2, 3}));
    // 24 is one and a half cells, so he lies over columns 1 and 2. Both have to count as taken,
    // although cell() names just one.
    companion->at = {24, 48};
    EXPECT_THAT(companion_cells(*country), ElementsAre(Cell{2, 3}, Cell{1, 3}));
    EXPECT_TRUE(taken_cells(*country).contains({1, 3}));
    companion->follows = false;
    EXPECT_THAT(companion_cells(*country), IsEmpty());
    EXPECT_EQ(sleeping_companion_slot(*country), 2);
}

TEST_F(Companion, SeesThePlayerLeaveHisCell) {
    // The player's cell is already the one where the hop ends; the view gets the start by going
    // back from it, 3 - 2 = 1. After 8 of 16 passes he has gone 16 of 32 pixels, which is cell 2.
    country->player.cell = {3, 3};
    start_player_step(*country, {2, 0}, 16, true, StepKind::JUMP_STEP);
    EXPECT_EQ(companion_view(*country).cell, (Cell{1, 3}));
    EXPECT_EQ(companion_view(*country).walk_counter, 0) << "nothing has moved yet";
    for (int pass = 0; pass < 8; ++pass) {
        advance_player_step_pass(*country);
    }
    const CompanionView view = companion_view(*country);
    EXPECT_EQ(view.cell, (Cell{2, 3})) << "half of the hop is over";
    EXPECT_EQ(view.step_pixels, (Point{16, 0}));
    EXPECT_EQ(view.walk_counter, 8);
    EXPECT_TRUE(view.ledge);
}

TEST_F(Companion, SeesWhereALongWalkHasTakenThePlayer) {
    // Four steps are queued towards column 6, so he is seen at 6 - 4 = 2. Eight passes finish one
    // of them and show him at 3.
    country->player.cell = {6, 3};
    for (int step = 0; step < 4; ++step) {
        queue_player_step(*country, RIGHT, 8);
    }
    EXPECT_EQ(companion_view(*country).cell, (Cell{2, 3}));
    for (int pass = 0; pass < 8; ++pass) {
        advance_player_step_pass(*country);
    }
    EXPECT_EQ(companion_view(*country).cell, (Cell{3, 3}));
}

TEST(WithoutACompanion, NothingHappens) {
    SmallWorld country("tarsel");
    country.map(TOWN, {"....", "...."}).open(TOWN, {0, 0});
    ScriptedRandom random({1});
    companion_step(*country, random);
    tell_companion(*country, {.grew = {0}});
    EXPECT_FALSE(advance_companion_pass(*country, &random, false));
    EXPECT_EQ(random.draws(), 0);
    EXPECT_THAT(companion_cells(*country), IsEmpty());
    EXPECT_EQ(sleeping_companion_slot(*country), -1);
}

} // namespace
} // namespace tavrel
