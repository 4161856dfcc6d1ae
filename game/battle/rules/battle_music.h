#pragma once

namespace tavrel {

class GameData;

/// Where and whom a battle is about to begin with.
struct BattleOccasion {
    int battle_type = 0;
    int trainer_class = 0; ///< 0: wild
    int trainer_number = 0;
    int landmark = 0;
    int time_of_day = 1;
};

/// The music's number as second-generation cartridges have it; the first generation's songs are
/// found by it as well.
int battle_music(const GameData& data, const BattleOccasion& occasion);

/// For the winner: over a wild creature, a trainer, or a gym leader.
int victory_music(int trainer_class);

/// Whether a landmark lies in the first region.
bool region_is_durnholt(int landmark, bool quenloe);

} // namespace tavrel
