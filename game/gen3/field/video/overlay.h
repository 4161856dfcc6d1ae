#pragma once

#include <array>

#include "game/core/picture.h"
#include "game/gen3/field/video/sprite_part.h"

namespace tavrel {

/// Which layers show where, as the registers of an overlay say.
class Gen3Windows {
public:
    static constexpr int SPRITES = 4; ///< the bit after those of the four layers

    explicit Gen3Windows(const Gen3Overlay& overlay);

    /// A bit for each layer by its priority, then one for the sprites.
    int shown_at(int x, int y) const;

private:
    /// One whose start lies behind its end goes round the edge.
    struct Span {
        int start = 0, end = 0;

        static Span of(int edges, int limit);
        bool contains(int place) const {
            return start <= end ? place >= start && place < end : place >= start || place < end;
        }
    };
    struct Window {
        Span x, y;
        int shown = 0;
    };
    std::array<Window, 2> windows_; ///< the first is in front
    int outside_;
};

/// Draws the overlay's own tiles, which go round, with the picture's corner at a place in the
/// layer.
void draw_overlay(const Gen3Overlay& overlay, Rect picture, PixelBuffer& layer);

} // namespace tavrel
