#pragma once

#include <cstdint>

#include "game/core/result.h"

namespace tavrel {

class GameData;
class Gen2WorldState;
struct Gen2WorldMap;

/// What mom buys of the savings that the player leaves with her. She buys from a list in order, as
/// soon as she has saved enough for the next thing, and otherwise now and then something at random.
struct MomPurchase : Result {
    bool doll = false; ///< a decoration instead of an item
    int item = 0, cost = 0;

    // What the world's state remembers from then on; the last also if she bought nothing.
    int next_index = 0, set = 0;
    int trigger_balance = 0;
};

/// `row` picks one of the random things. Changes nothing.
MomPurchase mom_purchase_rule(const GameData& data, const Gen2WorldState& state,
                              const Gen2WorldMap& map, std::uint32_t row);

} // namespace tavrel
