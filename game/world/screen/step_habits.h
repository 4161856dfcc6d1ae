#pragma once

namespace tavrel {

class GameData;

/// In what the two generations differ when the player walks, and in what follows his steps.
struct StepHabits {
    static const StepHabits& of(const GameData& data);

    // On the way

    bool steps_join;              ///< the next begins in the pass in which one ends
    bool turning_meets_creatures; ///< on the spot, in tall grass
    bool boulders_raise_dust;     ///< as they are pushed; otherwise the map's script shows it
    bool warps_come_first; ///< before whoever sees the player on them; otherwise he is stopped

    /// A map's script looks again after each step of people whom it moves.
    bool scripts_follow_people;

    /// The player waits, and so do his menus and a save, while a script lets anybody walk. Elsewhere
    /// those who follow him walk like that.
    bool scripted_walks_hold_player;

    // Where he stands

    /// What lies on a cell also answers somebody who has not walked there.
    bool cells_answer_arrivals;
    bool leaps_count;          ///< over a ledge: as a step, with all that follows one
    bool only_poison_is_timed; ///< by steps; otherwise eggs, friendship and the phone are, too
    bool fainting_comes_first; ///< is told before the screen flashes
    bool time_brings_events;   ///< a contest ends, and people phone

    // The day care

    bool guests_grow_on_warps; ///< even with a step that leads away from the map
    bool guests_breed;         ///< there are two; the only one just grows
};

} // namespace tavrel
