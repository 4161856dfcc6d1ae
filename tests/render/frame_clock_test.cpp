/*
 * Feeds FrameClock steady and stray intervals and counts the frames its ticks hand out. A steady
 * interval can bring a lock, seen through rate(), while a free clock carries what is left of a
 * tick in remainder(). That history is state, so a test starts with a new clock or calls reset().
 */
#include "game/render/frame_clock.h"

#include <gtest/gtest.h>

namespace tavrel {
namespace {

TEST(FrameClock, FollowsADisplayWhoseRateFits) {
    struct Case {
        const char* what;
        double hertz, speed;
        int lock;
        int frames; // in the second after the clock has settled
    };
    const Case cases[] = {
        {"60 Hz", 60, 1, 1, 60},
        {"59.94 Hz", 59.94, 1, 1, 60},
        {"120 Hz", 120, 1, 2, 60},
        {"240 Hz", 240, 1, 4, 60},
        {"120 Hz at double speed", 120, 2, 1, 120},
        {"60 Hz at half speed", 60, 0.5, 2, 30},
        {"144 Hz runs free", 144, 1, 0, 60},
        {"50 Hz runs free", 50, 1, 0, 60},
        {"the 62.5 Hz of a 16 ms timer run free", 62.5, 1, 0, 60},
        {"360 Hz at half speed is too much to count", 360, 0.5, 0, 30},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        FrameClock clock;
        for (int i = 0; i < static_cast<int>(c.hertz * 1.5); ++i) {
            clock.tick(1 / c.hertz, c.speed);
        }
        int frames = 0;
        // Rounds 59.94 to 60 ticks; cutting it to 59 would give one tick too few for the 60 frames
        // expected.
        for (int i = 0; i < std::lround(c.hertz); ++i) {
            frames += clock.tick(1 / c.hertz, c.speed);
        }
        // A lock has to give the exact count, while a free clock may be one off, depending on the
        // time left over when the second begins.
        EXPECT_NEAR(frames, c.frames, c.lock > 0 ? 0 : 1);
        ASSERT_TRUE(clock.rate());
        EXPECT_EQ(clock.rate()->lock, c.lock);
    }
}

TEST(FrameClock, LocksOnTheThirteenthSteadyTick) {
    FrameClock clock;
    EXPECT_EQ(clock.tick(1 / 60.0), 0);
    int frames = 0;
    for (int i = 0; i < 12; ++i) {
        frames += clock.tick(1 / 60.0);
    }
    EXPECT_EQ(frames, 12);
    EXPECT_EQ(clock.remainder(), 0);
    EXPECT_FALSE(clock.rate());
}

TEST(FrameClock, TakesAnotherSpeedAtOnce) {
    FrameClock clock;
    for (int i = 0; i < 21; ++i) {
        clock.tick(1 / 120.0);
    }
    EXPECT_EQ(clock.tick(1 / 120.0) + clock.tick(1 / 120.0), 1) << "every second tick";
    EXPECT_EQ(clock.tick(1 / 120.0, 2), 1);
    EXPECT_EQ(clock.tick(1 / 120.0, 2), 1);
    EXPECT_EQ(clock.tick(-1), 1) << "a stray tick while locked counts as one interval";
}

TEST(FrameClock, DropsWhatALongTickOwes) {
    FrameClock clock;
    // A tenth of a second holds about six sixtieths, yet four frames come out and no debt is left
    // for the next tick.
    EXPECT_EQ(clock.tick(0.1), 4);
    EXPECT_EQ(clock.remainder(), 0);

    clock.reset();
    for (int i = 0; i < 20; ++i) {
        clock.tick(1 / 60.0);
    }
    // Two stray ticks leave the lock alone, the third starts the measuring again.
    EXPECT_EQ(clock.tick(0.2) + clock.tick(0.2) + clock.tick(0.2), 12);
    // Fourteen steady ticks still leave a remainder, and the fifteenth hands out one frame and
    // clears it.
    for (int i = 0; i < 14; ++i) {
        clock.tick(1 / 60.0);
    }
    EXPECT_NE(clock.remainder(), 0);
    EXPECT_EQ(clock.tick(1 / 60.0), 1);
    EXPECT_EQ(clock.remainder(), 0);
}

} // namespace
} // namespace tavrel
