#pragma once

#include "game/data/records/map_place.h"

namespace tavrel {

class GameData;
struct Overworld;

/// In what the generations differ as to who lives in the wild, and when one meets them.
struct EncounterHabits {
    static const EncounterHabits& of(const GameData& data);

    /// Whether anything wild can appear on a cell.
    bool (*lives_at)(const Overworld& world, Cell cell);
    bool (*is_water)(const Overworld& world, Cell cell); ///< where swimmers live

    bool live_on_warps; ///< as far as something lives there; mods show them there too

    // Chances

    bool chances_bend; ///< by the radio's songs, and for who holds a cleanse tag
    bool swarms_come;
    bool contests_are_held; ///< for catching bugs
    bool some_sleep;        ///< at their hours, wherever they are met; otherwise only in trees

    // Rest

    /// A repel loses a step only where something might be met, and not on doors and warps.
    /// Otherwise each step counts.
    bool meetings_spend_repels;

    int quiet_steps;         ///< during which nothing appears
    bool new_maps_are_quiet; ///< otherwise only the time after a battle, which a new map prolongs
    bool new_maps_soothe;    ///< the steps until poison hurts again are counted anew
};

} // namespace tavrel
