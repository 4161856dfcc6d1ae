#pragma once

#include "game/core/record.h"

namespace tavrel {

/// What the overworld asks mods: who can use moves on the map, and who is met in the wild. This
/// class itself stands in where there are none.
class OverworldMods {
public:
    virtual ~OverworldMods() = default;

    /// Whether a machine in the pack may stand in for a party member who knows a field move.
    virtual bool allows_item_field_move(int /*move*/) const { return false; }

    /// The chance, of 256, to meet a roaming creature that is on the player's map.
    virtual int roam_encounter_chance(const Record& /*context*/, int chance) const {
        return chance;
    }

    /// Another wild creature instead of the one that was rolled: "species", "level" and perhaps
    /// "dvs", "hp", "status" and "tag", with the mod's "id". Empty: no change.
    virtual bool has_wild_substitutes() const { return false; }
    virtual Record substitute_wild(const Record& /*context*/) { return {}; }

    /// How often the values of a wild creature are rolled until they make it shiny.
    static constexpr int MAX_SHINY_ROLLS = 1024;
    virtual int shiny_roll_count(const Record& /*context*/) { return 1; }
};

} // namespace tavrel
