/*
 * Does the sums of place, picture and facing for the companion. Its cell and its pixels can be
 * changed apart, so that the pixels may lag during a step; align() brings them together again.
 */
#include "game/world/gen1/companion/companion_body.h"

#include "game/world/overworld/view.h"

namespace tavrel {

namespace {

constexpr int FRAMES = 4;

} // namespace

void CompanionBody::align() {
    pixel = {cell.x * CELL_PIXELS, cell.y * CELL_PIXELS};
}

void CompanionBody::move(Cell direction, int pixels) {
    pixel = {pixel.x + direction.x * pixels, pixel.y + direction.y * pixels};
}

void CompanionBody::walk_on(int passes) {
    if (++frame_passes >= passes) {
        frame_passes = 0;
        frame = (frame + 1) % FRAMES;
    }
}

// Cell and frame are left out because they are seen only through pixel and look.
bool CompanionBody::looks_other_than(const CompanionBody& other) const {
    return look != other.look || pixel != other.pixel || facing != other.facing ||
           in_grass != other.in_grass;
}

// From down, clockwise leads to left; the other way takes the opposite of that, right.
int quarter_turn(int facing, bool clockwise) {
    constexpr int CLOCKWISE[] = {FACING_LEFT, FACING_RIGHT, FACING_UP, FACING_DOWN};
    const int next = CLOCKWISE[facing];
    return clockwise ? next : opposite_facing(next);
}

// Rows win over columns: from (2, 2) to (5, 3) is down.
int companion_facing(Cell from, Cell to, int fallback) {
    const Cell way = to - from;
    return way.y > 0   ? FACING_DOWN
           : way.y < 0 ? FACING_UP
           : way.x > 0 ? FACING_RIGHT
           : way.x < 0 ? FACING_LEFT
                       : fallback;
}

} // namespace tavrel
