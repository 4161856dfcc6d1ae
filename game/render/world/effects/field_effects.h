#pragma once

#include "game/render/picture/wave.h"
#include "game/render/world/effects/effect_sprite.h"

namespace tavrel {
class GameData;
}

/// What field moves and steps look like, frame by frame. Each effect answers the tiles that it
/// shows in a frame of its life; Gen2WorldEffects counts the frames.
namespace tavrel::effects {

struct HeadbuttTree {
    static constexpr int FRAMES = 32;
    std::vector<EffectTile> tiles(int frame) const;
};

/// The halves of a tree part and vanish.
struct CutTree {
    static constexpr int FRAMES = 32;
    std::vector<EffectTile> tiles(int frame) const;
};

/// One of four leaves that whirl up from cut grass.
struct CutLeaf {
    static constexpr int FRAMES = 32;
    static constexpr int START_ANGLES[] = {0, 16, 32, 48};

    /// Where they whirl, seen from the player, by his facing and by the half of the block in which
    /// he stands.
    static Point origin_for(int facing, Cell player);

    Point origin;
    int start_angle = 0;
    Wave wave;
    std::vector<EffectTile> tiles(int frame) const;
};

/// Under somebody who jumps.
struct JumpShadow {
    static int passes(int step_passes);
    int facing = 0;
    std::vector<EffectTile> tiles(int frame) const;
};

struct GrassRustle {
    std::vector<EffectTile> tiles(int frame) const;
};

/// Behind a boulder that is pushed.
struct BoulderDust {
    static int passes(int step_passes);
    int facing = 0;
    std::vector<EffectTile> tiles(int frame) const;
};

/// The balls appear one by one, then all flash.
struct HealMachine {
    enum Type { CENTRE, DULMARS_LAB, HALL_OF_FAME };
    static constexpr int BALL_FRAMES = 30, FLASH_INTERVAL = 10, FLASHES = 8, MOST_BALLS = 6;

    int type = CENTRE;
    int balls = 0;

    /// What is seen of it with so many balls.
    using Parts = std::vector<EffectTile> (*)(int type, int balls);
    static Parts parts_of(const GameData& data);
    Parts parts;

    int frames() const { return balls * BALL_FRAMES + FLASHES * FLASH_INTERVAL; }
    std::vector<EffectTile> tiles(int frame) const;
    int rotation(int frame) const;
};

} // namespace tavrel::effects
