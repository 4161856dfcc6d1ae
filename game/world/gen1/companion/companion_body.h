#pragma once

#include "game/core/picture.h"
#include "game/data/records/map_place.h"

namespace tavrel {

/// Where the companion is and what it looks like.
struct CompanionBody {
    static constexpr Cell NOWHERE{-4, -4};

    Cell cell = NOWHERE;
    Point pixel; ///< on the map; lags behind the cell during a step
    int facing = FACING_DOWN;
    int frame = 0, frame_passes = 0; ///< of its legs
    bool in_grass = false;

    /// What was drawn last.
    struct Look {
        int facing = FACING_DOWN, frame = 0;
        bool hidden = true;
        bool operator==(const Look&) const = default;
    };
    Look look;

    /// Puts it right onto its cell.
    void align();

    void move(Cell direction, int pixels);

    void stand_still() { frame = frame_passes = 0; }

    /// The next frame once the last one has been seen for so many passes.
    void walk_on(int passes);

    /// Anything that is seen of it differs.
    bool looks_other_than(const CompanionBody& other) const;
};

constexpr int opposite_facing(int facing) {
    return facing ^ 1;
}

/// The next facing clockwise, or the other way round.
int quarter_turn(int facing, bool clockwise = true);

/// The way to another cell, rows first; the fallback on the same one.
int companion_facing(Cell from, Cell to, int fallback);

} // namespace tavrel
