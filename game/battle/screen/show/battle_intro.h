#pragma once

#include <vector>

#include "game/battle/rules/side.h"
#include "game/core/picture.h"

namespace tavrel {

class GameData;

/// How every battle opens: the enemy's half of the screen slides in from the left and the player's
/// from the right, in greys.
///
/// The screen is bent line by line. The top rows of the player's picture lie in the enemy's half,
/// so they come as sprites.
class Gen2BattleIntro {
public:
    static constexpr int FRAMES = 73;
    static constexpr int MAP_WIDTH = 256; ///< the lines wrap round

    /// The first two editions of the second generation begin with a frame more.
    explicit Gen2BattleIntro(const GameData& data);

    bool finished() const { return frame_ >= FRAMES; }
    bool advance_frame(); ///< false once it has finished

    /// How far each of the 144 lines is scrolled.
    std::vector<int> offsets() const;

    /// For renderers that draw a side in one piece: how far it still stands from its place.
    int offset(Side side) const;

    struct Sprite {
        int tile; ///< of the player's picture
        Point at; ///< on the screen
        bool operator==(const Sprite&) const = default;
    };
    std::vector<Sprite> sprites() const;

private:
    int top_scroll() const;
    int middle_scroll() const;
    bool lead_frame() const { return early_ && frame_ == 0; }

    bool early_, large_back_;
    int frame_ = 0;
};

} // namespace tavrel
