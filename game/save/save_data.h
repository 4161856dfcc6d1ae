#pragma once

#include <memory>
#include <string>

#include "game/options/rules.h"

namespace tavrel {

/// The whole saved game of one slot.
class Gen2SaveData {
public:
    std::string game_id; ///< the edition it belongs to
    int slot = -1;

    /// The run's own rule set, for good; none in saves that are older than rule sets.
    std::shared_ptr<Gen2Rules> run_rules;

    int reset_count = 0; ///< soft resets, counted in the stored slot
};

} // namespace tavrel
