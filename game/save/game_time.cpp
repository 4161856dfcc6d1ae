/*
 * Moves the clock of play on frame by frame, carrying from frames to seconds, minutes and hours,
 * until the limit for the data's generation sets capped. From then on nothing changes.
 */
#include "game/save/game_time.h"

#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr PlayTimeEnd FIRST_GENERATION = {VellGameTime::GEN1_MAX_HOURS, false};
constexpr PlayTimeEnd SECOND_GENERATION = {VellGameTime::CAPPED_HOURS, true};

/// Counts one on; true if the count was full and begins anew.
template <typename Count>
bool wraps(Count& count, int size) {
    count = (count + 1) % size;
    return count == 0;
}

} // namespace

const PlayTimeEnd& PlayTimeEnd::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

bool VellGameTime::advance_frame(const PlayTimeEnd& end) {
    // The chain of tests is the carry: seconds are touched only when frames wrap, and minutes only
    // when seconds wrap too.
    if (capped || !wraps(frames, FRAMES_PER_SECOND) || !wraps(seconds, SECONDS_PER_MINUTE)) {
        return false;
    }
    if (!wraps(minutes, MINUTES_PER_HOUR)) {
        return true;
    }
    // After 999:59:59 the wraps above have already zeroed minutes and seconds, so both go back to
    // 59. The first generation instead stops on reaching 255:00:00.
    if (end.last_hour_is_played && hours == end.hours) {
        minutes = seconds = 59;
        capped = true;
        return true;
    }
    hours = hours + 1;
    capped = !end.last_hour_is_played && hours >= end.hours;
    return true;
}

bool VellGameTime::advance_frames(int count, const PlayTimeEnd& end) {
    bool changed = false;
    for (; count > 0 && !capped; --count) {
        changed |= advance_frame(end);
    }
    return changed;
}

std::string VellGameTime::hours_text() const {
    return format_text("%4d", int{hours});
}

std::string VellGameTime::minutes_text() const {
    return format_text("%02d", int{minutes});
}

} // namespace tavrel
