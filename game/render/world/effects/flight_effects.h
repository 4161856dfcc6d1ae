#pragma once

#include "game/render/picture/wave.h"
#include "game/render/world/effects/effect_sprite.h"

/// Whoever carries the player through the air, and the creature of the shrine. Their places are
/// bytes, as on the handheld: what leaves the screen at one side comes back at the other.
namespace tavrel::effects {

/// Where in a larger view somebody is who leaves the handheld's screen, or comes onto it: his way
/// leads as far as that view's edge. Places are those of the handheld's screen.
Point on_longer_way(Point place, Size view);

/// Flies away with the player, or brings him back, with leaves behind it.
struct Fly {
    static constexpr int FROM_FRAMES = 128, TO_FRAMES = 64;

    int icon = 0;
    bool arriving = false;
    Wave wave;

    int frames() const { return arriving ? TO_FRAMES : FROM_FRAMES; }
    std::vector<EffectTile> tiles(int frame) const;

    /// One tile for each leaf in the air.
    std::vector<EffectTile> leaves(int frame) const;
};

/// Drifts down on a swing that grows narrower, and lands.
struct Thyrwen {
    static constexpr int FRAMES = 323;

    Wave wave;
    int passes = 0;
    int height = 7;
    int x_offset = 0, angle = 0, swing = 128;
    int tile = 0;
    bool flip_x = false;

    void advance(int frame); ///< with every frame; it moves in every other one
    std::vector<EffectTile> tiles(int frame) const;
};

} // namespace tavrel::effects
