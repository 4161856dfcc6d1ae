/*
 * Keeps the game's clock: it moves on with the seconds of play, catches up with the host's time
 * after a load and can be set from the command line. advance gathers seconds in elapsed_ and hands
 * out each minute that begins, while catch_up and pin are static and just return a time for the
 * caller to use. Pinning stops advance but not set.
 */
#include "game/world/rules/world_clock.h"

#include "game/core/files/launch.h"
#include "game/core/log.h"
#include "game/core/text.h"
#include "game/core/wrapped.h"
#include "game/data/graphics/fades.h"
#include "game/data/text/number_text.h"
#include "game/world/state/world_snapshot.h"

namespace tavrel {
namespace {

constexpr int MINUTES_PER_DAY = Gen2WorldClock::MINUTES_PER_HOUR * Gen2WorldClock::HOURS_PER_DAY;
constexpr std::string_view PIN_ARGUMENT = "--clock=";

std::optional<std::int64_t> whole_number(std::string_view text) {
    // A leading plus is dropped, but "+-5" keeps its own so that it doesn't turn into -5.
    if (text.starts_with('+') && !text.starts_with("+-")) {
        text.remove_prefix(1);
    }
    // Read twice with different fallbacks: text that is no number gives 0 and then 1, and the
    // mismatch shows it.
    const std::int64_t number = number_of_text(text, 0);
    return number == number_of_text(text, 1) ? std::optional(number) : std::nullopt;
}

} // namespace

// Parts are wrapped without a carry: minute 75 becomes 15 and the hour stays.
Gen2WorldClock::Gen2WorldClock(int hour, int minute, int day)
    : time_{.day = wrapped(day, DAYS_PER_WEEK),
            .hour = wrapped(hour, HOURS_PER_DAY),
            .minute = wrapped(minute, MINUTES_PER_HOUR)} {}

Gen2WorldClock::Reading Gen2WorldClock::catch_up(const Gen2WorldSnapshot& saved, std::int64_t now) {
    const WorldTime time{saved.world_day, saved.world_hour, saved.world_minute,
                         saved.world_cur_day};
    const std::int64_t began = saturate(saved.world_clock_stamp);
    if (began <= 0 || now <= began) {
        return {time};
    }
    constexpr std::int64_t MINUTE = 60;
    // Minutes since the midnight before the save. Saved at 23:50 and loaded 1530 seconds later: 25
    // + 50 + 1380 = 1455, which is one day and 0:15, with 30 seconds over.
    const std::int64_t minutes =
        (now - began) / MINUTE + time.minute + std::int64_t{time.hour} * MINUTES_PER_HOUR;
    const std::int64_t days = minutes / MINUTES_PER_DAY;
    const int of_day = static_cast<int>(minutes % MINUTES_PER_DAY);
    // After a whole round the count would look as if no day had passed.
    const bool round = days > 0 && days % CUR_DAY_WRAP == 0;
    // After 140 days cur_day moves by 141 and so ends one higher than it was, while the weekday
    // counts the true days.
    return {{wrapped(time.day + days, DAYS_PER_WEEK), of_day / MINUTES_PER_HOUR,
             of_day % MINUTES_PER_HOUR, wrapped(time.cur_day + days + round, CUR_DAY_WRAP)},
            static_cast<int>((now - began) % MINUTE)};
}

// The first well-formed option wins, and the launch arguments come before the user's. A malformed
// one doesn't end the search.
std::optional<WorldTime> Gen2WorldClock::pin(const Launch& launch, Log& log) {
    for (const auto* arguments : {&launch.arguments, &launch.user_arguments}) {
        for (const std::string& argument : *arguments) {
            if (!argument.starts_with(PIN_ARGUMENT)) {
                continue;
            }
            const auto parts =
                split_text(std::string_view(argument).substr(PIN_ARGUMENT.size()), ':');
            const auto part = [&](std::size_t index) {
                return index < parts.size() ? whole_number(parts[index]) : std::nullopt;
            };
            if (!part(0) || !part(1)) {
                log.warning("clock", "--clock= wants HH:MM, or HH:MM:D for the day: " + argument);
                continue;
            }
            // Wrapped while still 64 bits wide, before the constructor narrows to int: 25:61
            // becomes 1:01. A day left out is 0.
            return Gen2WorldClock(wrapped(*part(0), HOURS_PER_DAY),
                                  wrapped(*part(1), MINUTES_PER_HOUR),
                                  wrapped(part(2).value_or(0), DAYS_PER_WEEK))
                .time();
        }
    }
    return std::nullopt;
}

std::vector<WorldTime> Gen2WorldClock::advance(double seconds) {
    std::vector<WorldTime> minutes;
    // Written as a negation so that a NaN is turned away too.
    if (pinned || !(seconds > 0.0)) {
        return minutes;
    }
    elapsed_ += seconds;
    // One long frame can begin several minutes: 150 seconds from a fresh minute give two, and 30
    // stay in elapsed_.
    while (elapsed_ >= SECONDS_PER_MINUTE) {
        elapsed_ -= SECONDS_PER_MINUTE;
        time_.minute = (time_.minute + 1) % MINUTES_PER_HOUR;
        if (time_.minute == 0) {
            time_.hour = (time_.hour + 1) % HOURS_PER_DAY;
            if (time_.hour == 0) {
                time_.day = (time_.day + 1) % DAYS_PER_WEEK;
                time_.cur_day = (time_.cur_day + 1) % CUR_DAY_WRAP;
            }
        }
        minutes.push_back(time_);
    }
    return minutes;
}

void Gen2WorldClock::set(const WorldTime& time) {
    // The constructor wraps the parts but leaves cur_day at 0, so that is set afterwards.
    time_ = Gen2WorldClock(time.hour, time.minute, time.day).time_;
    time_.cur_day = wrapped(time.cur_day, CUR_DAY_WRAP);
}

int Gen2WorldClock::time_of_day_at(int hour) {
    const int of_day = wrapped(hour, HOURS_PER_DAY);
    // Night runs across midnight, hence the "or": hour 3 is night, 4 morning, 10 day and 18 night
    // again.
    return of_day < MORN_START || of_day >= NITE_START ? Gen2WorldPalette::TIME_NIGHT
           : of_day < DAY_START                        ? Gen2WorldPalette::TIME_MORNING
                                                       : Gen2WorldPalette::TIME_DAY;
}

std::string Gen2WorldClock::reading(int hour, int minute) {
    return clock_string(wrapped(hour, HOURS_PER_DAY), wrapped(minute, MINUTES_PER_HOUR));
}

Record Gen2WorldClock::snapshot() const {
    return {
        {"day", time_.day},         {"hour", time_.hour},          {"minute", time_.minute},
        {"cur_day", time_.cur_day}, {"elapsed_seconds", elapsed_}, {"time_of_day", time_of_day()}};
}

} // namespace tavrel
