/*
 * Tests the companion that walks behind the player: its steps, its idle games, where it appears,
 * how it feels and the scripts that move its body. The fixture walks over an empty meadow and
 * advances passes, first the companion's and then the player's, so positions can be compared pass
 * by pass. Steps reach the companion through the player's moves, while a cell that is changed
 * directly counts as moved by a script. The tests below the fixture use tables and call the rules
 * for doors, happiness and movement without a walk.
 */
#include "game/world/gen1/companion/gen1_zumbrel.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/random.h"
#include "game/world/gen1/companion/companion_spawn.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/overworld/player/player_moves.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_snapshot.h"
#include "tests/world/small_world.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

constexpr MapId MEADOW{0, 12};

/// A walk over a meadow with the companion.
class WalkTogether : public testing::Test {
protected:
    WalkTogether() {
        WorldParts parts;
        auto made = std::make_unique<Gen1Zumbrel>();
        // The plain pointer is taken before the world gets ownership. It is valid as long as the
        // country below lives.
        companion = made.get();
        parts.companion = std::move(made);
        country.map(MEADOW, std::vector<std::string>(12, std::string(12, '.')))
            .open(MEADOW, {4, 4}, {}, std::move(parts));
        PartySummary party;
        party.companion = {.alive = true, .slot = 0};
        // Without a living companion in the party it would stay invisible.
        set_party_summary(*country, party);
    }

    // The companion goes first, so it sees the player as he was before this pass moves him.
    void pass(bool held = false) {
        advance_companion_pass(*country, &random, held);
        advance_player_step_pass(*country);
    }
    void passes(int count, bool held = false) {
        for (int i = 0; i < count; ++i) {
            pass(held);
        }
    }
    // Takes one whole step: turns the player, starts the move and runs passes until it is over.
    // The companion may still be on its way then, which is why tests add passes before they look.
    void walk(Cell direction) {
        country->player.facing = facing_of(direction);
        ASSERT_FALSE(move_action(*country, direction).none());
        while (country->step.in_progress()) {
            pass();
        }
    }

    SmallWorld country{"ostrin"};
    Gen1Zumbrel* companion = nullptr;
    ScriptedRandom random{0};
};

TEST_F(WalkTogether, OneStepBehind) {
    pass();
    EXPECT_FALSE(companion->visible()) << "both stand on one cell";
    // The player goes from {4, 4} to {5, 4}, and the companion appears on the cell he left.
    walk(RIGHT);
    pass();
    EXPECT_TRUE(companion->visible());
    EXPECT_EQ(companion->cell(), (Cell{4, 4}));
    walk(RIGHT);
    passes(2);
    EXPECT_EQ(companion->pixel(), (Point{5 * 16, 4 * 16}));
    walk(DOWN);
    passes(2);
    EXPECT_EQ(companion->pixel(), (Point{6 * 16, 4 * 16}));
    EXPECT_EQ(companion->facing(), FACING_DOWN) << "it looks after the player";
}

TEST_F(WalkTogether, RunsAndHopsAfterHim) {
    pass();
    // The steps are reported without moving the player: five to the right, a hop down and a plain
    // step down. From {4, 4} that leads to {9, 4} and, over the hop, to {9, 6}.
    for (int step = 0; step < 5; ++step) {
        companion->on_player_step(RIGHT, false, false);
    }
    companion->on_player_step(DOWN, true, false);
    companion->on_player_step(DOWN, false, false);
    country->player.cell = {8, 7};
    std::vector<int> needed;
    for (int count = 0; needed.size() < 6; ++count) {
        const Cell before = companion->cell();
        pass();
        if (companion->cell() != before) {
            // The count returns to 0 here and the loop makes it 1, so each number is the distance
            // in passes from one change of cell to the next. The first step starts in the first
            // pass, hence 0.
            needed.push_back(std::exchange(count, 0));
        }
    }
    // Four steps take 4 passes each, the fifth takes 8 before the hop starts.
    EXPECT_THAT(needed, ElementsAre(0, 4, 4, 4, 4, 8)) << "passes until the next step";
    EXPECT_EQ(companion->cell(), (Cell{9, 6}));
    // The cell changes when a step begins and the pixel follows: it is only 4 pixels into the hop,
    // though the cell is already the one where it lands.
    EXPECT_EQ(companion->pixel(), (Point{9 * 16, 4 * 16 + 4}));
}

TEST_F(WalkTogether, LooksAroundAndPlaysWhileHeStands) {
    walk(RIGHT);
    // The roll decides what it does after 256 passes at rest; with 8 it turns to the left.
    random = {8};
    passes(257);
    EXPECT_EQ(companion->facing(), FACING_LEFT) << "after 256 passes at rest";

    companion->act("spawn_state", SPAWN_RIGHT, {});
    companion->act("schedule_spawn", 0, companion_view(*country));
    pass();
    country->player.cell.x -= 1; // a script moved him
    pass(true);
    random = {3};
    std::vector<int> seen;
    for (int i = 0; i < 256 + 33; ++i) {
        pass();
        // Notes a direction only when it changes, so the 289 passes shrink to one full turn.
        if (seen.empty() || seen.back() != companion->facing()) {
            seen.push_back(companion->facing());
        }
    }
    EXPECT_THAT(seen, ElementsAre(FACING_RIGHT, FACING_DOWN, FACING_LEFT, FACING_UP, FACING_RIGHT))
        << "it spins";
}

TEST_F(WalkTogether, StandsInTheWayForAMoment) {
    walk(RIGHT);
    pass();
    companion->set_collision_counter(Gen1Companion::COLLISION_PASSES);
    int refused = 0;
    // No pass runs between the attempts, so the asking itself uses up the counter: seven are
    // refused and the eighth gets through.
    while (move_action(*country, LEFT).reason == "blocked") {
        ++refused;
    }
    EXPECT_EQ(refused, 7);

    companion->set_collision_counter(Gen1Companion::COLLISION_PASSES);
    EXPECT_FALSE(companion->blocks_step(true)) << "not for B";
}

TEST_F(WalkTogether, ABumpEndsItsGames) {
    walk(RIGHT);
    // Moved without a step, so the companion is not told to follow and a gap remains.
    country->player.cell.x += 1;
    pass(true); // now it is two cells away
    for (const int roll : {0, 1, 2, 3}) {
        random = {roll};
        // 256 passes at rest start the game that the roll picks, and 5 more lead into it. After
        // being turned to the player it must stand on its own column again, x = 64, and still do
        // so 30 passes later.
        passes(256 + 5);
        companion->face_player();
        passes(30);
        EXPECT_EQ(companion->pixel().x, 4 * 16) << roll;
    }
}

TEST_F(WalkTogether, HidesWhileHeRides) {
    walk(RIGHT);
    pass();
    country->player.mode = MovementMode::BIKE;
    pass();
    EXPECT_FALSE(companion->visible());
    country->player.mode = MovementMode::WALK;
    // He walks from {5, 4} to {6, 4}. The companion appears on the cell he has just left and not
    // on {4, 4}, where it stood before the ride.
    walk(RIGHT);
    pass();
    EXPECT_TRUE(companion->visible());
    EXPECT_EQ(companion->cell(), (Cell{5, 4}));
}

// A nurse puts it on her counter. Whoever takes it out of a box later stands elsewhere.
TEST_F(WalkTogether, TheCounterIsForgottenWithTheFirstStep) {
    // The place above the player is only set here and not used yet. After a step and a time
    // without a companion in the party, it comes back on the player's own cell.
    companion->act("spawn_state", SPAWN_ABOVE, {});
    walk(RIGHT);
    set_party_summary(*country, {});
    pass();
    EXPECT_FALSE(companion->visible());
    PartySummary party;
    party.companion = {.alive = true, .slot = 0};
    set_party_summary(*country, party);
    pass();
    EXPECT_EQ(companion->cell(), country->player.cell);
}

TEST_F(WalkTogether, WaitsWhereItWasLeftWhenTheGameGoesOn) {
    walk(RIGHT);
    walk(RIGHT);
    // It stops following, so the next two steps leave it behind.
    companion->act("following", 0, {});
    walk(RIGHT);
    walk(RIGHT);
    const Cell left = companion->cell();
    // If it stood beside him, the checks below could not tell a remembered place from one near the
    // player.
    ASSERT_FALSE(companion->is_next_to(country->player.cell));

    Gen2WorldSnapshot saved = country.api().snapshot();
    // Sends the snapshot through its record and back, opens a new world with a new companion, and
    // lets one pass put it in place. What it knows of its old cell can only come from the record.
    const auto cell_in = [&] {
        WorldParts parts;
        parts.companion = std::make_unique<Gen1Zumbrel>();
        const auto again = Gen2WorldAPI::open_snapshot(
            country.data(), Gen2WorldSnapshot::from_record(saved.to_record()), std::move(parts));
        PartySummary party;
        party.companion = {.alive = true, .slot = 0};
        set_party_summary(again->world(), party);
        advance_companion_pass(again->world(), &random, false);
        return again->world().companion->cell();
    };
    EXPECT_EQ(cell_in(), left);
    // The place where it waits now names another map, so it no longer counts and the companion
    // starts on the player's cell.
    saved.gen1_zumbrel->waits->map = {0, 13};
    EXPECT_EQ(cell_in(), saved.player_cell) << "the player was moved to another map";
}

TEST(CompanionSpawn, DependsOnTheDoor) {
    constexpr int OUT = 0, IN = 1, PASS = 2;
    struct Case {
        const char* what;
        int way, destination, map_left, facing;
        CompanionSpawn spawn;
    };
    // The facing can decide between rows that are otherwise equal: entering 193 from 33 it appears
    // on the player when he looks down, but to his right when he looks up. PASS sets neither of
    // the two flags, neither in nor out.
    const Case cases[] = {
        {"a house", IN, 37, 0, FACING_UP, SPAWN_RIGHT},
        {"the laboratory", IN, 40, 0, FACING_UP, SPAWN_LEFT},
        {"a gate from above", IN, 193, 33, FACING_DOWN, SPAWN_ON_PLAYER_DOWN},
        {"a gate from below", IN, 193, 33, FACING_UP, SPAWN_RIGHT},
        {"a tunnel", IN, 82, 20, FACING_UP, SPAWN_ON_PLAYER_DOWN},
        {"a gate from the side", IN, 76, 18, FACING_LEFT, SPAWN_BELOW},
        {"out of a house", OUT, 0, 37, FACING_DOWN, SPAWN_ON_PLAYER_DOWN},
        {"out of a gate, upwards", OUT, 33, 193, FACING_UP, SPAWN_RIGHT},
        {"upstairs", PASS, 38, 37, FACING_UP, SPAWN_ON_PLAYER},
        {"into the forest", PASS, 51, 50, FACING_UP, SPAWN_RIGHT},
        {"back from the forest", PASS, 50, 51, FACING_DOWN, SPAWN_ON_PLAYER},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(
            spawn_after_warp({c.way == IN, c.way == OUT, c.destination, c.map_left, c.facing}),
            c.spawn)
            << c.what;
    }
}

TEST(CompanionFeelings, FollowWhatHappens) {
    struct Case {
        const char* what;
        int happiness, mood, modifier, kind;
        int happier, mood_after;
    };
    // Happiness stops at 0: a box takes 5, so 250 becomes 245 but 3 becomes 0. The mood changes
    // only in some rows: the box lowers 128 to 98 but leaves a mood of 60 alone, and growing
    // raises 128 to 138 unless a modifier of 2 is set. Kind 12 changes nothing.
    const Case cases[] = {
        {"it grew", 90, 128, 0, 1, 95, 138},
        {"it grew while it thinks of a catch", 90, 129, 2, 1, 95, 129},
        {"a gym leader", 199, 128, 0, 4, 201, 128},
        {"a box", 3, 128, 0, 7, 0, 98},
        {"a box in a bad mood", 250, 60, 0, 7, 245, 60},
        {"traded away", 150, 200, 3, 11, 140, 0},
        {"nothing", 90, 128, 0, 12, 90, 128},
    };
    for (const Case& c : cases) {
        Gen1ZumbrelRecord stored;
        stored.happiness = c.happiness, stored.mood = c.mood, stored.emotion_modifier = c.modifier;
        Gen1Zumbrel companion;
        companion.set_party(true, false, false, false);
        companion.restore(stored);
        companion.modify_happiness(c.kind, true);
        EXPECT_EQ(companion.stored().happiness, c.happier) << c.what;
        EXPECT_EQ(companion.stored().mood, c.mood_after) << c.what;
    }
}

TEST(CompanionFeelings, PassWithTheSteps) {
    Gen1Zumbrel companion;
    companion.set_party(true, false, false, false);
    companion.set_mood("caught");
    // The modifier is checked before each step: it holds through five of them and is gone after
    // the fifth.
    for (int step = 0; step < 5; ++step) {
        EXPECT_EQ(companion.stored().emotion_modifier, 1);
        companion.count_step(true);
    }
    EXPECT_EQ(companion.stored().emotion_modifier, 0);
    // Goes on from 5, so together with the steps above it makes 256.
    for (int step = 5; step < 256; ++step) {
        companion.count_step(true);
    }
    EXPECT_EQ(companion.stored().happiness, 92) << "a long walk";
}

/// Runs a script where the companion stands, and gives pixel and highest jump at its end.
struct Moved {
    Point pixel;
    Cell cell;
    int facing, passes, height;
    bool operator==(const Moved&) const = default;
};
// Starts at cell {10, 10}, which is pixel {160, 160}, and subtracts this at the end, so a step
// down reads as {0, 16} and {0, 1}.
Moved moved(Bytes script) {
    CompanionBody body;
    body.cell = {10, 10};
    body.align();
    script.insert(script.begin(), 0); // stands where it is
    CompanionMovement movement;
    movement.start(std::move(script), false);
    // Passes begin at -1 because the byte put in front takes a pass of its own. An empty script
    // thus counts 0.
    Moved result{{}, {}, 0, -1, 0};
    while (movement.advance(body)) {
        ++result.passes;
        result.height = std::max(result.height, movement.height());
        // There is a shadow exactly while it is off the ground.
        EXPECT_EQ(movement.shadow(), movement.height() != 0);
    }
    return {{body.pixel.x - 160, body.pixel.y - 160},
            body.cell - Cell{10, 10},
            body.look.facing,
            result.passes,
            result.height};
}

TEST(CompanionMovement, FollowsItsScript) {
    struct Case {
        const char* what;
        Bytes script;
        Moved moved;
    };
    // Pixel and cell are separate results. The plain step down moves both in 8 passes and the slow
    // one up in 16, while the step aside shifts the body by 24 pixels and leaves the cell as it
    // was. The jump on the spot reaches a height of 8 and ends where it began. Two rows do not
    // finish with 63 and still come to their end.
    const Case cases[] = {
        {"nothing", {}, {{}, {}, FACING_DOWN, 0, 0}},
        {"a step down", {29, 63}, {{0, 16}, {0, 1}, FACING_DOWN, 8, 0}},
        {"a slow step up", {38, 63}, {{0, -16}, {0, -1}, FACING_UP, 16, 0}},
        {"a step aside, on its cell", {3, 0x47, 63}, {{24, 0}, {}, FACING_DOWN, 8, 0}},
        {"a look to the right, then ahead", {56, 1, 0x27}, {{16, 0}, {}, FACING_DOWN, 9, 0}},
        {"three quarters of a turn", {57, 2, 63}, {{}, {}, FACING_RIGHT, 3, 0}},
        {"a jump", {60, 15, 0x17, 63}, {{}, {}, FACING_DOWN, 16, 8}},
        {"a jump to the left", {47, 63}, {{-16, 0}, {-1, 0}, FACING_LEFT, 16, 8}},
    };
    for (const Case& c : cases) {
        const Moved result = moved(c.script);
        EXPECT_EQ(result, c.moved)
            << c.what << ": " << result.pixel.x << "," << result.pixel.y << " facing "
            << result.facing << ", " << result.passes << " passes, " << result.height << " high";
    }
}

} // namespace
} // namespace tavrel
