#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/world/rules/world_time.h"
#include "game/world/state/calendar.h"

namespace tavrel {

class Log;
struct Gen2WorldSnapshot;
struct Launch;

/// The game's clock: a minute for every 60 seconds of play. The screen that plays a game owns one
/// and advances it by the length of each frame.
class Gen2WorldClock {
public:
    static constexpr double SECONDS_PER_MINUTE = 60.0;
    static constexpr int MINUTES_PER_HOUR = 60, HOURS_PER_DAY = 24;
    static constexpr int DAYS_PER_WEEK = Calendar::DAYS_PER_WEEK, FRIDAY = Calendar::FRIDAY;
    static constexpr int MORN_START = 4, DAY_START = 10, NITE_START = 18;
    static constexpr int CUR_DAY_WRAP = Calendar::CUR_DAY_WRAP;

    /// Every part is brought into its range.
    explicit Gen2WorldClock(int hour = 0, int minute = 0, int day = 0);

    /// What the clock of a saved game shows now, in Unix seconds, and how long that minute has been
    /// running. Without a stamp, or when the host's clock went back, the saved time stands.
    struct Reading {
        WorldTime time;
        int second = 0;
    };
    static Reading catch_up(const Gen2WorldSnapshot& saved, std::int64_t now);

    /// The time that "--clock=HH:MM" or "--clock=HH:MM:D" asks for, or none. A clock so set is to
    /// be pinned. Malformed options are named in the log and left out.
    static std::optional<WorldTime> pin(const Launch& launch, Log& log);

    /// Moves on and returns the minutes that began, in order: each goes to the overworld.
    std::vector<WorldTime> advance(double seconds);

    const WorldTime& time() const { return time_; }
    void set(const WorldTime& time);                    ///< the minute that is running goes on
    double elapsed_seconds() const { return elapsed_; } ///< of the minute that is running
    int time_of_day() const { return time_of_day_at(time_.hour); }

    bool pinned = false; ///< stands still

    /// Morning, day or night, as Gen2WorldPalette numbers them.
    static int time_of_day_at(int hour);

    /// " 1:05 PM"
    static std::string reading(int hour, int minute);

    Record snapshot() const; ///< for mods

private:
    WorldTime time_;
    double elapsed_ = 0.0;
};

} // namespace tavrel
