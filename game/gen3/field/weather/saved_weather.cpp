/*
 * Turns weather numbers into kinds, keeps the result with the saved events, and lets downpour and
 * drought alternate while ABNORMAL is saved. shown() starts or ends that alternation, so it has to
 * follow set() before step() can tell of a turn.
 */
#include "game/gen3/field/weather/saved_weather.h"

#include "game/gen3/world/wrapping.h"

namespace tavrel {

namespace {

using enum Gen3Weather;

constexpr int RAINED_ON = 40; ///< the statistic

constexpr Gen3Weather ROUTE_119[] = {SUNNY, RAIN, RAIN_THUNDERSTORM, RAIN};
constexpr Gen3Weather ROUTE_123[] = {SUNNY, SUNNY, RAIN, SUNNY};
constexpr int STAGES = 4;

constexpr int ALTERNATION_DELAY = 600;

} // namespace

Gen3Weather Gen3SavedWeather::meaning_of(int number) const {
    const auto weather = static_cast<Gen3Weather>(number & 255);
    const int stage = modulo(events_->weather_cycle_stage, STAGES);
    if (weather == ROUTE119_CYCLE) {
        return ROUTE_119[stage];
    }
    if (weather == ROUTE123_CYCLE) {
        return ROUTE_123[stage];
    }
    // A number beyond the last kind that the group knows means no weather.
    const Gen3Weather last = events_->group() == Gen3Group::THESSOL ? ABNORMAL : UNDERWATER_BUBBLES;
    return weather <= last ? weather : NONE;
}

void Gen3SavedWeather::set(int number) {
    const Gen3Weather before = std::exchange(events_->weather, meaning_of(number));
    // Setting the same rain again does not count, but going from rain to a thunderstorm does.
    if (saved() != before && (saved() == RAIN || saved() == RAIN_THUNDERSTORM)) {
        events_->increment_stat(RAINED_ON);
    }
}

void Gen3SavedWeather::pass_days(int days) {
    events_->weather_cycle_stage = ((events_->weather_cycle_stage + days) & 0xFFFF) % STAGES;
}

Gen3Weather Gen3SavedWeather::shown() {
    if (saved() != ABNORMAL) {
        alternates_ = false;
        extreme_ = DOWNPOUR;
        return saved();
    }
    if (!std::exchange(alternates_, true)) {
        delay_ = ALTERNATION_DELAY;
    }
    return extreme_;
}

std::optional<Gen3Weather> Gen3SavedWeather::step() {
    // The delay runs down through 0, so 600 calls tell nothing and the next one turns.
    if (!alternates_ || --delay_ >= 0) {
        return std::nullopt;
    }
    delay_ = ALTERNATION_DELAY;
    extreme_ = extreme_ == DOWNPOUR ? DROUGHT : DOWNPOUR;
    return extreme_;
}

} // namespace tavrel
