#pragma once

#include "game/core/picture.h"

namespace tavrel {

/// Draws round things into a picture, a colour each.
struct Brush {
    PixelBuffer& picture;

    void disc(double x, double y, double across, double down, int colour);
    void ring(double x, double y, double across, double down, int colour);
};

/// A disc with its light on the upper left: four colours from light to line.
void draw_ball(PixelBuffer& picture, double x, double y, double across, double down,
               const int (&colours)[4]);

} // namespace tavrel
