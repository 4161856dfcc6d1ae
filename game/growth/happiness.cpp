/*
 * Reckons how events change a creature's happiness, with the steps taken from the game data.
 */
#include "game/growth/happiness.h"

#include <algorithm>

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/creatures.h"

namespace tavrel {

// The enumerators serve as table numbers. Checking one in the middle and the last one catches an
// entry added or lost.
static_assert(static_cast<int>(HappinessChange::LEARN_MOVE) == Gen2Layout::HAPPINESS_LEARNMOVE &&
              static_cast<int>(HappinessChange::GAIN_LEVEL_AT_HOME) ==
                  Gen2Layout::HAPPINESS_CHANGE_COUNT);

int change_happiness(const GameData& data, int happiness, HappinessChange change) {
    const auto changes = data.creatures().happiness_changes(static_cast<int>(change));
    if (changes.size() != Gen2Layout::HAPPINESS_CHANGE_WIDTH) {
        return happiness;
    }
    // The step depends on the present happiness: 99 takes the first, 100 and 199 the second, 200
    // the third.
    const std::size_t band = happiness < 100 ? 0 : happiness < 200 ? 1 : 2;
    return std::clamp(happiness + changes[band], 0, 255);
}

HappinessChange level_up_happiness(const GameData& data, int caught_location, int here) {
    // Without the test for here >= 0, an unknown place of -1 could match an equal caught_location.
    const bool at_home = data.is_quenloe_profile() && here >= 0 && here == caught_location;
    return at_home ? HappinessChange::GAIN_LEVEL_AT_HOME : HappinessChange::GAIN_LEVEL;
}

} // namespace tavrel
