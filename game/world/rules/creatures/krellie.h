#pragma once

/// The creature that a trainer lends to the player and takes back.
namespace tavrel::Krellie {

inline constexpr int SPECIES = 213, LEVEL = 15, ITEM = 173, OT_ID = 518;

/// Her names are each cartridge's own, and tell nothing.
constexpr bool is_she(int species, int ot_id) {
    return species == SPECIES && ot_id == OT_ID;
}

} // namespace tavrel::Krellie
