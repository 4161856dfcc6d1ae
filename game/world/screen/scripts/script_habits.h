#pragma once

namespace tavrel {

class GameData;

/// In what the two generations differ when the screen shows what scripts do, and serves them.
struct ScriptHabits {
    static const ScriptHabits& of(const GameData& data);

    // Over the map

    /// What was read stands there until the script closes it, says more or loads a map. Otherwise
    /// it is gone before anything else happens.
    bool texts_stay;
    bool presses_are_asked_for;  ///< by a text's arrow, and clicked at, whatever a script waits for
    bool pictures_have_an_arrow; ///< of creatures, where no text below them has one
    bool maps_have_one_palette;  ///< for all that lies over them, whatever the time of day

    // Requests

    bool gifts_are_announced; ///< with the question for a name; otherwise the script tells of them
    bool saving_is_not_asked; ///< by whoever wants the game saved

    // The championship

    /// It happens in the middle of a script, which says what follows the credits. Otherwise it is
    /// the end, and the next game begins at home.
    bool champions_go_on;
    bool play_time_counts_in_hall;
};

} // namespace tavrel
