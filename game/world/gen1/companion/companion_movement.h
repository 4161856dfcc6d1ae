#pragma once

#include <cstddef>
#include <utility>

#include "game/core/bytes.h"
#include "game/gen1/layout/field/companion_moves.h"
#include "game/world/gen1/companion/companion_body.h"

namespace tavrel {

/// Runs the cartridge's little programs that move the companion, wherever the player is.
///
/// A script goes on from where the last one left it, until a code anchors it to its place.
class CompanionMovement {
public:
    /// From the next pass on. `refresh` is kept for whoever asks at the end.
    void start(Bytes script, bool refresh);

    bool running() const { return running_; }
    bool refreshes() const { return refresh_; }

    /// One pass; false if the script had ended.
    bool advance(CompanionBody& body);

    int height() const { return running_ ? -offset_ : 0; } ///< pixels above the ground
    bool shadow() const { return running_ && shadow_; }

private:
    bool load();
    int next_byte();
    void go(CompanionBody& body);
    void show(CompanionBody& body);
    int wave();

    Bytes script_;
    std::size_t at_ = 0;
    bool running_ = false, refresh_ = false;

    Gen1Layout::CompanionMove move_{};
    bool ended_ = true; ///< the move
    int way_passes_ = 0, look_passes_ = 0;
    bool shadow_ = false, in_grass_ = false;

    Point ground_;
    int offset_ = 0;         ///< below the ground
    int seen_ = FACING_DOWN; ///< where it seems to look
};

} // namespace tavrel
