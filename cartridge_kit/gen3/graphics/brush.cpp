/*
 * Paints ovals into a picture by testing the centre of each pixel. disc and ring hand a test to
 * fill_where, which walks the whole picture, so what lies past an edge is cut off. draw_ball lays
 * four discs over each other.
 */
#include "cartridge_kit/gen3/graphics/brush.h"

namespace tavrel {

namespace {

/// Below 1 inside an oval.
double distance(int px, int py, double x, double y, double across, double down) {
    // across and down are half the oval's size. A disc at 8 with half-width 2 covers columns 6 to
    // 9: for 9, 1.5 / 2 squared is 0.56; for 10, 2.5 / 2 squared is 1.56.
    const double dx = (px + 0.5 - x) / across, dy = (py + 0.5 - y) / down;
    return dx * dx + dy * dy;
}

template <typename Test>
void fill_where(PixelBuffer& picture, int colour, Test test) {
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            if (test(x, y)) {
                picture.set(x, y, static_cast<std::uint8_t>(colour));
            }
        }
    }
}

} // namespace

void Brush::disc(double x, double y, double across, double down, int colour) {
    fill_where(picture, colour,
               [=](int px, int py) { return distance(px, py, x, y, across, down) < 1; });
}

void Brush::ring(double x, double y, double across, double down, int colour) {
    fill_where(picture, colour, [=](int px, int py) {
        return distance(px, py, x, y, across, down) < 1 &&
               distance(px, py, x, y, across - 1, down - 1) >= 1;
    });
}

void draw_ball(PixelBuffer& picture, double x, double y, double across, double down,
               const int (&colours)[4]) {
    Brush brush{picture};
    // From large to small, since later discs cover earlier ones; what remains of the first is the
    // line around the ball.
    brush.disc(x, y, across, down, colours[3]);
    brush.disc(x, y, across - 1, down - 1, colours[2]);
    brush.disc(x - across * 0.08, y - down * 0.1, across * 0.78, down * 0.76, colours[1]);
    brush.disc(x - across * 0.32, y - down * 0.36, across * 0.28, down * 0.24, colours[0]);
}

} // namespace tavrel
