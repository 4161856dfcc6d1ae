#pragma once

namespace tavrel {

/// A moment of the game's week.
struct WorldTime {
    int day = 0; ///< 0 is Sunday
    int hour = 0, minute = 0;
    int cur_day = 0; ///< counts the midnights, from 0 to 139 and round again
    bool operator==(const WorldTime&) const = default;
};

} // namespace tavrel
