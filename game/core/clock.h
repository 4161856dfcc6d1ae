#pragma once

#include <cstdint>

namespace tavrel {

/// A moment as the user's calendar shows it.
struct LocalTime {
    int year = 2000, month = 1, day = 1; ///< month and day from 1
    int weekday = 6;                     ///< 0 is Sunday
    int hour = 0, minute = 0, second = 0;
    bool operator==(const LocalTime&) const = default;
};

/// The time of day for the world, saves and stamps. Game speed never reaches it.
class Clock {
public:
    virtual ~Clock() = default;
    virtual std::int64_t unix_seconds() const = 0;
    virtual LocalTime local_time() const = 0;
};

class SystemClock : public Clock {
public:
    std::int64_t unix_seconds() const override;
    LocalTime local_time() const override;
};

/// A clock that stands still until it is set or moved on.
class FixedClock : public Clock {
public:
    explicit FixedClock(std::int64_t unix_seconds = 0) : seconds_(unix_seconds) {}
    std::int64_t unix_seconds() const override { return seconds_; }
    LocalTime local_time() const override; ///< without any time zone
    void set(std::int64_t unix_seconds) { seconds_ = unix_seconds; }
    void advance(std::int64_t seconds) { seconds_ += seconds; }

private:
    std::int64_t seconds_;
};

} // namespace tavrel
