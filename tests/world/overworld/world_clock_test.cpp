/*
 * Checks the clock's arithmetic: catching up after time away, counting seconds of play into
 * minutes, naming hours and reading a fixed time from the command line. Weekdays run from 0 to 6,
 * and a separate day count starts again at 0 after 139.
 */
#include "game/world/rules/world_clock.h"

#include <gtest/gtest.h>

#include "game/core/files/launch.h"
#include "game/core/log.h"
#include "game/world/state/world_snapshot.h"

namespace tavrel {
namespace {

TEST(WorldClock, CatchesUpWithTheHost) {
    constexpr std::int64_t STAMP = 1'700'000'000, DAY = 86400;
    struct Case {
        const char* what;
        WorldTime saved;
        std::int64_t stamp, now;
        WorldTime expected;
        int second = 0;
    };
    // Ten days take weekday 2 to 12 - 7 = 5 and the count from 135 to 145 - 140 = 5. A stamp of 0,
    // or one later than now, leaves the saved time alone. Seconds short of a minute are returned
    // apart from the time.
    const Case cases[] = {
        {"past midnight", {6, 23, 59, 139}, STAMP, STAMP + 60, {0, 0, 0, 0}},
        {"less than a minute", {6, 23, 59, 3}, STAMP, STAMP + 59, {6, 23, 59, 3}, 59},
        {"never stamped", {2, 8, 0, 3}, 0, STAMP, {2, 8, 0, 3}},
        {"the host went back", {2, 8, 0, 3}, STAMP, STAMP - 999, {2, 8, 0, 3}},
        {"ten days", {2, 8, 30, 135}, STAMP, STAMP + 10 * DAY, {5, 8, 30, 5}},
        {"a round of the count", {2, 8, 30, 7}, STAMP, STAMP + 140 * DAY, {2, 8, 30, 8}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Gen2WorldSnapshot saved;
        saved.world_day = c.saved.day;
        saved.world_hour = c.saved.hour;
        saved.world_minute = c.saved.minute;
        saved.world_cur_day = c.saved.cur_day;
        saved.world_clock_stamp = static_cast<double>(c.stamp);
        const auto reading = Gen2WorldClock::catch_up(saved, c.now);
        EXPECT_EQ(reading.time, c.expected);
        EXPECT_EQ(reading.second, c.second);
    }
}

TEST(WorldClock, CountsMinutesOfPlay) {
    Gen2WorldClock clock(23, 58, 6);
    // 150 seconds make two full minutes, reported one by one, and leave 30 seconds in the clock.
    const auto minutes = clock.advance(150);
    ASSERT_EQ(minutes.size(), 2u);
    EXPECT_EQ(minutes[0], (WorldTime{6, 23, 59, 0}));
    EXPECT_EQ(minutes[1], (WorldTime{0, 0, 0, 1}));
    EXPECT_EQ(clock.elapsed_seconds(), 30);
    EXPECT_TRUE(clock.advance(0).empty());
    // A pinned clock drops the time that passes instead of saving it up.
    clock.pinned = true;
    EXPECT_TRUE(clock.advance(100).empty());
    EXPECT_EQ(clock.elapsed_seconds(), 30);
}

TEST(WorldClock, NamesTheTimeOfDay) {
    // The hours lie on both sides of the changes at 4, 10 and 18; 28 wraps around to 4.
    const int hours[] = {3, 4, 9, 10, 17, 18, 28}, times[] = {2, 0, 0, 1, 1, 2, 0};
    for (std::size_t i = 0; i < std::size(hours); ++i) {
        EXPECT_EQ(Gen2WorldClock::time_of_day_at(hours[i]), times[i]) << hours[i];
    }
    EXPECT_EQ(Gen2WorldClock::reading(0, 0), "12:00 AM");
    EXPECT_EQ(Gen2WorldClock::reading(13, 5), " 1:05 PM");
}

TEST(WorldClock, IsPinnedByTheCommandLine) {
    const auto pinned = [](std::vector<std::string> arguments, int warnings = 0) {
        Log log;
        int said = 0;
        log.add_sink([&](LogLevel, const std::string&) { ++said; });
        const auto time = Gen2WorldClock::pin({.arguments = std::move(arguments)}, log);
        EXPECT_EQ(said, warnings);
        return time;
    };
    EXPECT_EQ(pinned({"--clock=7:30"}), (WorldTime{0, 7, 30}));
    // The parts wrap separately, without a carry: 25 to 1, -5 to 55 and 9 to 2.
    EXPECT_EQ(pinned({"--clock=25:-5:9"}), (WorldTime{2, 1, 55}));
    // The last argument gives the time, and its unreadable day becomes 0.
    EXPECT_EQ(pinned({"--clock=7", "--clock=a:b", "--clock=+8:00:x"}, 2), (WorldTime{0, 8, 0}));
    EXPECT_EQ(pinned({"clock"}), std::nullopt);
}

} // namespace
} // namespace tavrel
