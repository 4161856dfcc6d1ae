/*
 * Tests surfing from the inside out: the course that brings the waves, the rider who jumps and
 * turns on it, the whole game with its score, and the screen as a page over the map. They all sail
 * the made-up sea built by sea(), whose heights and wave numbers return in the expected values.
 * The course is driven in a fixed order per frame, look_under_rider(), sail(), arrive(), while the
 * game does its own stepping through advance_frame(). Chance is scripted, so waves come only where
 * a test wants them.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "game/core/random.h"
#include "game/core/sound/sound_port.h"
#include "game/world/minigames/surfing/surfing_game.h"
#include "game/world/screen/scripts/script_requests.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/runtime_request.h"
#include "test_game/test_game.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

/// A slice of the sea: how it leads on, its two lines, its picture.
Record slice(const char* kind, int left, int right, int pattern) {
    return {{"kind", kind}, {"left", left}, {"right", right}, {"pattern", pattern}};
}

/// Four kinds of water, and a column of each. Waves are one slice up, a crest and one slice down.
Record sea() {
    List metatiles, patterns, slices{Record{{"kind", "choose"}}};
    for (const int tile : {11, 6, 7, 20}) {
        metatiles.push_back(List{tile, tile, tile, tile});
        // The number is read before the pattern is added, so the four patterns hold 0 to 3 and
        // each points at the metatile made in the same turn.
        const int number = static_cast<int>(patterns.size());
        patterns.push_back(List(8, number));
    }
    slices.push_back(slice("advance", 112, 104, 1));
    slices.push_back(slice("hold", 104, 104, 3));
    // Fills up to index 105, which puts the slice added after the loop at 106, the wave number
    // that EndsWithTheBigWave expects.
    while (slices.size() < 106) {
        slices.push_back(slice("reset", 116, 116, 0));
    }
    slices.push_back(slice("hold", 100, 100, 3)); // the big wave
    List kinds(13, List{1, 0});
    kinds[1] = List{4, 1};
    kinds[12] = List{0, 4};
    return {{"metatiles", metatiles},   {"wave_patterns", patterns},
            {"wave_functions", slices}, {"wave_starts", List{1, 1, 1, 1, 1, 1, 1, 1}},
            {"spawn_states", kinds},    {"tempos", List{100, 101, 102, 103, 104}}};
}

TEST(SurfingCourse, BringsTheWaveThatChanceHasChosen) {
    SurfingCourse course(sea());
    ASSERT_TRUE(course.sound());
    Gen1Lcd lcd;
    // Looks before it sails, so after the last frame the rider's line still belongs to the scroll
    // position before that frame.
    const auto sail = [&](int frames, int random_byte) {
        for (int frame = 0; frame < frames; ++frame) {
            course.look_under_rider();
            course.sail(random_byte);
            course.arrive(lcd);
        }
    };
    sail(200, 0);
    EXPECT_EQ(course.rider_line(), SurfingCourse::FLAT) << "nothing begins a wave";
    EXPECT_EQ(course.tile_under_rider(), SurfingCourse::WATER);
    // The byte 3 starts a wave where 0 did not, and the wave is number 1 because each entry of
    // wave_starts is 1.
    sail(12, 3);
    EXPECT_EQ(course.wave(), 1);
    sail(120, 0);
    EXPECT_EQ(course.tile_under_rider(), SurfingCourse::CREST);
    const int pixels = course.scroll_x() % 8;
    // Looks again, since the last sail() moved the course after the rider's line had been found.
    // With the scroll 3 pixels into a tile, the line is 104 - 3 = 101.
    course.look_under_rider();
    EXPECT_EQ(course.rider_line(), 104 - pixels);
}

TEST(SurfingCourse, EndsWithTheBigWave) {
    SurfingCourse course(sea());
    for (int section = 0; section < 22; ++section) {
        // Comes forward in steps of 512 until the course reports that a section is complete.
        while (!course.come_forward(512)) {
        }
    }
    for (int frame = 0; frame < 12; ++frame) {
        // The byte 0 starts no wave by chance, as the test above shows, so the wave that comes is
        // due to the distance covered.
        course.sail(0);
    }
    EXPECT_EQ(course.wave(), 106);
    Record damaged = sea();
    // Starts for seven of the eight waves are gone, and sound() has to notice it.
    damaged["wave_starts"] = List{1};
    EXPECT_FALSE(SurfingCourse(damaged).sound());
}

/// A rider on a course that can be given any water.
class Rider : public testing::Test {
protected:
    Rider() {
        // The callbacks are set before begin(), so they are in place for whatever the rider does
        // from then on. The swing is held at 0 to keep it out of the heights the tests compare.
        rider_.play = [this](int effect) { effects_.push_back(effect); };
        rider_.spawn = [this](int kind, Point) { spawned_.push_back(kind); };
        rider_.swing = [](int, int) { return 0; };
        rider_.begin();
    }
    void over(int tile) {
        // Fills every map, so the tile is found whichever map and column the course looks at.
        for (auto& map : lcd_.maps) {
            map.fill(static_cast<std::uint8_t>(tile));
        }
        course_.look_under_rider();
        course_.arrive(lcd_);
    }
    /// Over calm water until he is fast enough, and up from a crest.
    void jump() {
        over(SurfingCourse::WATER);
        // Speed is gained by advancing over calm water; the course itself does not move in this
        // loop.
        while (rider_.speed() < 320) {
            rider_.advance(object_, false, false);
        }
        over(SurfingCourse::CREST);
        // Moves the course to the fourth pixel of a tile, the place from which the next step takes
        // off.
        while (course_.scroll_x() % 8 != 3) {
            course_.sail(0);
        }
        rider_.advance(object_, false, false);
        // A failed assertion leaves only jump(), not the test that called it.
        ASSERT_EQ(rider_.state(), SurfingRider::State::JUMPING);
    }

    // Must be declared before rider_, which is built from it; members are made in the order of
    // their declaration.
    SurfingCourse course_{sea()};
    Gen1Lcd lcd_;
    SurfingRider rider_{course_};
    SurfingRider::Object object_{.frameset = 4, .x = 88, .y = SurfingCourse::FLAT};
    std::vector<int> effects_, spawned_;
};

TEST_F(Rider, RisesForTwentyFramesAndFalls) {
    jump();
    std::vector<int> lines;
    for (int frame = 1; frame <= 21; ++frame) {
        // Notes the height before each step, so lines[0] is the take-off and lines[20] the height
        // after twenty steps. Smaller numbers are higher up.
        lines.push_back(object_.y);
        rider_.advance(object_, false, false);
    }
    EXPECT_TRUE(std::ranges::is_sorted(lines, std::greater()));
    EXPECT_EQ(lines[19], lines[20] + 1) << "the last step is a whole line";
    // The 21st step no longer raises him, which marks the top of the jump.
    EXPECT_EQ(object_.y, lines[20]) << "he turns";
    while (rider_.state() == SurfingRider::State::JUMPING) {
        rider_.advance(object_, false, false);
    }
    EXPECT_EQ(rider_.state(), SurfingRider::State::LANDING);
    // A crash would leave the speed at exactly 64, as the next test shows, so this and the state
    // tell a clean landing.
    EXPECT_GT(rider_.speed(), 64);
    EXPECT_EQ(rider_.radness(), 0);
}

TEST_F(Rider, EarnsPointsForTurnsIfTheBoardComesDownRight) {
    struct Case {
        int lefts, rights, points;
    };
    // Fourteen steps are a whole turn of the board.
    for (const Case& c : {Case{14, 0, 50},
                          {0, 14, 50},
                          {28, 0, 150},
                          {42, 0, 350},
                          {14, 14, 180},
                          {28, 14, 500},
                          {5, 0, 0}}) {
        SCOPED_TRACE(c.lefts);
        // One rider serves all cases, so he and his object are reset before each jump.
        rider_.begin();
        object_ = {.frameset = 4, .x = 88, .y = SurfingCourse::FLAT};
        jump();
        object_.y = 10; // high enough for all of them
        for (int i = 0; i < c.lefts + c.rights; ++i) {
            const int y = object_.y;
            // Turns left for the first steps and right for the rest: {28, 14} holds left for i = 0
            // to 27 and right for 28 to 41.
            rider_.advance(object_, i < c.lefts, i >= c.lefts);
            // Puts the height back after each step, so he hangs in the air however many turns a
            // case needs.
            object_.y = static_cast<std::uint8_t>(y);
        }
        while (rider_.state() == SurfingRider::State::JUMPING) {
            rider_.advance(object_, false, false);
        }
        EXPECT_EQ(rider_.radness(), c.points);
        // Five of fourteen steps leave the board askew, so that case must crash. A crash, a speed
        // of 64 and no points have to come together.
        EXPECT_EQ(rider_.state() == SurfingRider::State::CRASHED, c.points == 0);
        EXPECT_EQ(rider_.speed() == 64, c.points == 0);
    }
}

class Surfing : public testing::Test {
protected:
    Surfing() : game_(TestGameBuilder("ostrin").manifest("surfing", sea()).build()), random_{0} {}

    std::unique_ptr<SurfingGame> begin(const SurfingGame::Visitor& visitor) {
        return SurfingGame::create(*game_, random_, visitor);
    }
    /// Until a moment has come; the frames that took.
    template <typename Moment>
    int play(SurfingGame& game, Moment moment) {
        // The moment is tested before each frame, so one that has already come takes 0 frames. One
        // that never comes gives 20000, which callers must check for. Some moments also press
        // buttons, which then happens once per frame.
        int frame = 0;
        for (; frame < 20000 && !moment(); ++frame) {
            game.advance_frame(silence_);
        }
        return frame;
    }

    const TestGame game_;
    ScriptedRandom random_;
    SilentPort silence_;
};

TEST_F(Surfing, CountsStrengthAndTurnsAtTheBeach) {
    const auto game = begin({.best_score = 1500});
    ASSERT_TRUE(game);
    play(*game, [&] { return game->course().sections() == 10; });
    // 104 is the last of the five tempos in sea().
    EXPECT_EQ(game->tempo(), 104) << "at full speed";
    play(*game, [&] { return game->course().sections() == SurfingCourse::SECTIONS; });
    const int left = game->strength();
    // The strength left must beat the old best of 1500, or the wait for a new best score below
    // would run out.
    EXPECT_GT(left, 1500);
    play(*game, [&] { return game->best_score() != 1500; });
    EXPECT_EQ(game->best_score(), left);
    game->press(Button::A);
    // Also fails if the game never finishes, since play() then returns 20000.
    EXPECT_LT(play(*game, [&] { return game->finished(); }), 400);
    EXPECT_EQ(game->tempo(), -1);
}

TEST_F(Surfing, WhoeverIsExhaustedHasTimeToSeeIt) {
    constexpr int WAVE = 15, SIGN = 128;
    // Replaced before begin(), which hands random_ to the new game.
    random_ = ScriptedRandom{WAVE};
    const auto game = begin({.best_score = 7});
    int turns = 0;
    play(*game, [&] { // one after the other goes wrong
        const bool jumping = game->rider().state() == SurfingRider::State::JUMPING;
        // Counts the frames of the current jump. Left is held for the first five only, the same
        // five steps that make the rider crash in the table of points above.
        turns = jumping ? turns + 1 : 0;
        turns > 0 && turns <= 5 ? game->press(Button::LEFT) : game->release(Button::LEFT);
        return game->part() == SurfingGame::Part::EXHAUSTED;
    });
    ASSERT_EQ(game->part(), SurfingGame::Part::EXHAUSTED);
    // A is pressed before every frame, yet the sign has to stand for at least 128 frames and must
    // be gone before 256.
    const int seen = play(*game, [&] {
        game->press(Button::A);
        return game->finished();
    });
    EXPECT_GE(seen, SIGN);
    EXPECT_LT(seen, 2 * SIGN);
    EXPECT_EQ(game->best_score(), 7);
}

TEST_F(Surfing, EndsAtOnceForWhoMayLeave) {
    for (const bool may_leave : {true, false}) {
        const auto game = begin({.best_score = 7, .may_leave = may_leave});
        // Waits until some strength has been lost. The test for more than 0 keeps a game that has
        // not yet filled it from passing as under way.
        play(*game, [&] { return game->strength() > 0 && game->strength() < 5900; });
        game->press(Button::SELECT);
        // Released before any frame has run, so the game has to remember the press itself. Both
        // outcomes leave the best score at 7.
        game->release(Button::SELECT);
        game->advance_frame(silence_);
        game->advance_frame(silence_);
        EXPECT_EQ(game->finished(), may_leave);
        EXPECT_EQ(game->best_score(), 7);
    }
    // This game has no surfing data, and create() returns null for it.
    EXPECT_FALSE(SurfingGame::create(*TestGameBuilder("tarsel").build(), random_, {}));
}

TEST(SurfingScreen, IsLeftForTheMapWithTheBestScore) {
    SmallWorld country("ostrin");
    country.map({0, 1}, {"....", "...."});
    country.cartridge().manifest("surfing", sea());
    PlayedWorld played(country, {0, 1}, {1, 1});
    const RuntimeRequest asked{requests::Surfing{.hi_score = 0x1234, .select_quits = true}};
    ASSERT_TRUE(open_page_for(played.stage(), asked));
    played.frames(600); // the title takes its time
    EXPECT_TRUE(played.stage().overlays.is_open(OverlaySlot::SURFING));
    played.press(Button::SELECT);
    played.frames(10);
    EXPECT_FALSE(played.stage().overlays.is_open(OverlaySlot::SURFING));
    // A second world without the surfing data: the same request must open nothing there.
    SmallWorld inland("ostrin");
    inland.map({0, 1}, {"....", "...."});
    PlayedWorld elsewhere(inland, {0, 1}, {1, 1});
    EXPECT_FALSE(open_page_for(elsewhere.stage(), asked));
}

} // namespace
} // namespace tavrel
