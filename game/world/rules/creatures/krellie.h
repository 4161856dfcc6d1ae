#pragma once

#include <string_view>

/// The creature that a trainer lends to the player and takes back.
namespace tavrel::Krellie {

inline constexpr int SPECIES = 213, LEVEL = 15, ITEM = 173, OT_ID = 518;
inline constexpr std::string_view NICKNAME = "KRELLIE", OT_NAME = "DULVA";

constexpr bool is_she(int species, int ot_id, std::string_view original_trainer) {
    return species == SPECIES && ot_id == OT_ID && original_trainer == OT_NAME;
}

} // namespace tavrel::Krellie
