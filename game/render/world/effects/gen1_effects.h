#pragma once

#include "game/render/world/effects/effect_sprite.h"

/// The first generation's own effects, which it draws with hardware sprites that flash.
namespace tavrel::effects {

/// Smoke where a boulder was pushed away. `place` is the screen's pixel on which it begins.
struct Gen1Dust {
    Point place;
    int facing = 0;
    static int frames();
    std::vector<EffectTile> tiles(int frame) const;
    int rotation(int frame) const;
};

/// What was cut flies apart.
struct Gen1Cut {
    Gen1Cut(int facing, bool grass);
    int frames() const { return static_cast<int>(frames_.size()); }
    std::vector<EffectTile> tiles(int frame) const {
        return frames_[static_cast<std::size_t>(frame)];
    }
    int rotation(int frame) const;

private:
    std::vector<std::vector<EffectTile>> frames_;
};

/// A ship leaves the harbour: a band of the screen slides away, smoke drifts over it.
struct ShipDeparture {
    int frame = 0;

    static int frames();

    /// By how many pixels the band has moved. Once gone the ship stays away.
    int band_offset() const;
    static int band_reach(); ///< at most
    std::vector<std::vector<EffectTile>> puffs() const;
};

} // namespace tavrel::effects
