#pragma once

#include "game/data/records/map_place.h"

namespace tavrel {

class GameData;
struct Gen2WorldObject;
struct Overworld;

/// In what the people of a map behave differently in the two generations.
struct PeopleHabits {
    static const PeopleHabits& of(const GameData& data);

    bool sleep_off_screen;      ///< whoever is out of sight neither moves nor sees anybody
    bool decide_with_steps;     ///< once in each of the player's, or whenever he stands
    bool look_back;             ///< to where they looked before they were spoken to
    bool hold_cells_they_leave; ///< the player cannot enter them yet
    bool heed_flags_at_once;    ///< when a map is loaded anew in place; otherwise with the next

    /// Whether an object may take one more step away from where it belongs.
    bool (*may_stray)(const Overworld& world, const Gen2WorldObject& object, Cell direction);
};

} // namespace tavrel
