#pragma once

#include <optional>

#include "game/core/record.h"
#include "game/data/records/map_place.h"

namespace tavrel {

class GameData;
class Random;

/// What falls out of trees and hides under rocks in the second generation. For each player every
/// tree is a bad, a good or a rare one.
namespace Gen2WorldTreemon {

enum Score { SCORE_BAD, SCORE_GOOD, SCORE_RARE };
Score score(Cell tree, int player_id);

inline constexpr int SLEEP_TURNS = 7; ///< of a creature that starts asleep

struct Find {
    int species = 0, level = 0;
    int encounter_roll = -1, slot_roll = -1;
    int score = 0; ///< of the tree
    bool operator==(const Find&) const = default;
};

std::optional<Find> tree_encounter(const GameData& data, MapId map, Cell tree, int player_id,
                                   Random& random);
std::optional<Find> rock_encounter(const GameData& data, MapId map, Random& random);

/// Whether a creature from a tree sleeps at this time of day. In the first two editions the same
/// holds for every wild creature.
bool starts_asleep(const GameData& data, int species, int time_of_day);

} // namespace Gen2WorldTreemon
} // namespace tavrel
