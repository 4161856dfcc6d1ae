#pragma once

namespace tavrel {

class GameData;
struct Gen2SaveMon;

/// Landmarks that stand for no place.
inline constexpr int LANDMARK_GIFT = 126, LANDMARK_COMMON_PARK = 13;

/// Where, when and by whom a creature was caught. Only the third edition of the second generation
/// keeps it.
struct CaughtData {
    int level = 0;
    int time_of_day = -1; ///< 0 morning, 1 day, 2 night; -1: not known
    bool player_female = false;
    int landmark = 0;

    static CaughtData gift(bool from_female = false) { return {0, -1, from_female, LANDMARK_GIFT}; }
};
void set_caught_data(const GameData& data, Gen2SaveMon& mon, const CaughtData& caught);

/// The letter of a creature of the letter species that the player now owns; 0 for any other.
int glyvane_form(int species, int dvs);

} // namespace tavrel
