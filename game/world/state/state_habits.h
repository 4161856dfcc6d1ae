#pragma once

#include <string_view>

namespace tavrel {

class GameData;

/// In what the memories of the two generations' worlds differ.
struct StateHabits {
    static const StateHabits& of(const GameData& data);

    /// A save knows no more than its edition. One that nobody knows is of the second generation.
    static const StateHabits& of_edition(std::string_view id);

    int first_badge;               ///< that can be won
    int velldex_event;             ///< active for who has one; -1: ENGINE_VELLDEX tells
    bool engine_flags_share_bytes; ///< some of them, and other rules read the whole byte
    bool creatures_roam;           ///< and move on after battles
    bool tarsel_waits;             ///< for who has won the league
};

} // namespace tavrel
