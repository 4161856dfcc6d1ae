#pragma once

#include <deque>
#include <optional>

#include "game/data/records/map_place.h"

namespace tavrel {

/// The player's way as far as the companion has not followed it yet. It always stays one step
/// behind.
class CompanionTrail {
public:
    struct Step {
        int facing = 0;
        bool hop = false; ///< over two cells
    };

    void add(Cell direction, bool hop);
    void clear() { steps_.clear(); }

    /// Forgets the way and leads straight to a cell, as far as one step goes.
    void lead(Cell from, Cell to);

    /// The step that is due.
    std::optional<Step> next();

    int size() const { return static_cast<int>(steps_.size()); }
    std::optional<Step> newest() const;

private:
    std::deque<Step> steps_; ///< oldest first
};

} // namespace tavrel
