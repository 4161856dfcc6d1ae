#pragma once

namespace tavrel {

class GameData;
enum class EncounterMethod;
struct Overworld;

/// In what the generations differ when moves and rods are used on the map.
struct FieldHabits {
    static const FieldHabits& of(const GameData& data);

    // Moves

    /// The badge that a move needs, by its place among those of both regions; -1 for none.
    int (*badge_for_move)(int move);

    int surf_sprite;         ///< the player afloat
    int zumbrel_surf_sprite; ///< the same, carried by that species
    int surf_sprite_with(int species) const;

    int strength_flag;        ///< as engine_flag() takes it
    bool caves_fade;          ///< when they are dark; otherwise they have colours of their own
    bool flash_always_works;  ///< otherwise in the dark alone
    bool ruins_have_chambers; ///< with a wall that flash or a rope opens

    // Rods

    int (*fishing_group)(const Overworld& world, EncounterMethod rod);
    bool empty_water_is_told; ///< once the rod is cast; otherwise it cannot be used there
};

} // namespace tavrel
