/*
 * Reads the system's time or a set number of seconds and breaks it into calendar fields.
 */
#include "game/core/clock.h"

#include <ctime>

namespace tavrel {

namespace {

LocalTime calendar(const std::tm& t) {
    // std::tm counts years from 1900 and months from 0: 124 and 0 become January 2024.
    return {t.tm_year + 1900, t.tm_mon + 1, t.tm_mday, t.tm_wday, t.tm_hour, t.tm_min, t.tm_sec};
}

} // namespace

std::int64_t SystemClock::unix_seconds() const {
    return std::time(nullptr);
}

LocalTime SystemClock::local_time() const {
    const std::time_t now = std::time(nullptr);
    std::tm parts{};
    localtime_r(&now, &parts);
    return calendar(parts);
}

LocalTime FixedClock::local_time() const {
    const std::time_t now = seconds_;
    std::tm parts{};
    gmtime_r(&now, &parts);
    return calendar(parts);
}

} // namespace tavrel
