#pragma once

namespace tavrel {

class GameData;

/// In what the generations differ as to what happens on a map by itself.
struct EventHabits {
    static const EventHabits& of(const GameData& data);

    /// A script of its own runs each map: it hears the A button, looks out for trainers and loads
    /// the map. Otherwise people, signs, cells and scenes have scripts.
    bool maps_run_themselves;

    // The ball that comes with an event of the maker's

    bool bc_ball_is_given;
    bool bc_ball_takes_an_errand; ///< through several houses
};

} // namespace tavrel
