#pragma once

#include <string>

#include "game/core/bounded.h"
#include "game/core/record.h"

namespace tavrel {

class GameData;

/// Where a cartridge's clock of play stops.
struct PlayTimeEnd {
    static const PlayTimeEnd& of(const GameData& data);

    int hours;
    bool last_hour_is_played; ///< otherwise the clock stops as it begins
};

/// How long a game has been played. Past the cartridge's limit it stands still.
struct VellGameTime {
    static constexpr int FRAMES_PER_SECOND = 60, SECONDS_PER_MINUTE = 60, MINUTES_PER_HOUR = 60;
    static constexpr int CAPPED_HOURS = 999, GEN1_MAX_HOURS = 255;

    Clamped<0, CAPPED_HOURS> hours;
    Clamped<0, 59> minutes, seconds, frames;
    bool capped = false;

    /// One frame of play. Whether hours or minutes, which screens show, are different now.
    bool advance_frame(const PlayTimeEnd& end);
    bool advance_frames(int count, const PlayTimeEnd& end);

    std::string hours_text() const;   ///< "   7"
    std::string minutes_text() const; ///< "05"

    static void fields(auto& self, auto&& field) {
        field("hours", self.hours);
        field("minutes", self.minutes);
        field("seconds", self.seconds);
        field("frames", self.frames);
        field("capped", self.capped);
    }
    bool operator==(const VellGameTime&) const = default;
};

} // namespace tavrel
