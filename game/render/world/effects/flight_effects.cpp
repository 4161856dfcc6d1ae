/*
 * Moves the flying figure, its leaves and the creature of the shrine, and stretches a way across
 * the handheld's screen to a larger view. Fly computes everything from the frame number, so its
 * frames can be asked for in any order. Thyrwen instead carries its place, swing and picture from
 * pass to pass: advance() has to run once for each frame, in order, and tiles() merely shows the
 * state it left.
 */
#include "game/render/world/effects/flight_effects.h"

#include <algorithm>

#include "game/gen1/layout/field_effects.h"
#include "game/render/gen1/gen1_lcd.h"
#include "game/render/host/screen_host.h"

namespace tavrel::effects {
namespace {

constexpr int OAM_X_ORIGIN = Gen1Lcd::OAM_X_OFFSET, OAM_Y_ORIGIN = Gen1Lcd::OAM_Y_OFFSET;

constexpr int byte(int number) {
    return number & 0xFF;
}

/// From where the player stands a way grows by what the view shows beyond the screen.
int further(int place, int stands, int screen, int before, int after) {
    // The part beyond the screen is spread evenly over the way: a place equal to stands remains,
    // one at -2 * TILE moves out by the whole of before, one at screen by the whole of after.
    const bool back = place < stands;
    const int way = back ? stands + 2 * TILE : screen - stands;
    return place + (place - stands) * (back ? before : after) / way;
}

} // namespace

Point on_longer_way(Point place, Size view) {
    constexpr Point STANDS = Gen1Layout::PLAYER_SPRITE_PIXELS;
    constexpr int WIDTH = ScreenHost::WIDTH, HEIGHT = ScreenHost::HEIGHT;
    const Point around = ScreenHost::hardware_corner(view);
    // A y below the screen is a byte that has wrapped, so it is read as lying above: 240 becomes
    // -16.
    const int y = place.y > HEIGHT ? place.y - 0x100 : place.y;
    return {further(place.x, STANDS.x, WIDTH, around.x, view.width - WIDTH - around.x),
            further(y, STANDS.y, HEIGHT, around.y, view.height - HEIGHT - around.y)};
}

std::vector<EffectTile> Fly::tiles(int frame) const {
    constexpr int X = 80, Y = 84, START_Y = 252, HOLD_FRAMES = 64, PICTURE_FRAMES = 9;
    // Arriving takes 44 moves, since 84 - 252 wraps to 88 and each move covers 2 pixels; y then
    // passes from 254 over 0 to 84. Leaving holds for 64 frames, then takes 42 moves up to y 0.
    const int moves = arriving ? std::min(frame + 1, byte(Y - START_Y) / 2)
                               : std::clamp(frame - HOLD_FRAMES + 1, 0, Y / 2);
    int sideways = 0;
    if (moves > 0) {
        const int swing =
            arriving ? std::max(88 - 2 * (moves - 1), 0) : std::min(8 * (moves - 1), 64);
        sideways = wave.signed_cosine(moves - 1, swing);
    }
    const int y = byte(arriving ? START_Y + 2 * moves : Y - 2 * moves);
    const int picture = frame % (4 * PICTURE_FRAMES) / PICTURE_FRAMES;
    return square_of_tiles(picture & 1, {X + sideways - OAM_X_ORIGIN - 8, y - OAM_Y_ORIGIN - 8}, 0,
                           picture == 3);
}

std::vector<EffectTile> Fly::leaves(int frame) const {
    constexpr int INTERVAL = 8, SWING = 64, LIMIT = 184;
    std::vector<EffectTile> leaves;
    // A leaf is born every 8 frames, first seen a frame later and dropped after age 92, where 2 *
    // 91 is still below LIMIT.
    for (int born = 0; born < frame; born += INTERVAL) {
        const int age = frame - born;
        if (2 * (age - 1) < LIMIT) {
            const int x = 2 * age + wave.signed_cosine(age - 1, SWING);
            // Bits 3 and 4 of the birth frame choose one of four starting rows 16 pixels apart:
            // 64, 80, 96, 112, then 64 again.
            const int y = ((born & 24) << 1) + 64 - age;
            leaves.push_back({{x - OAM_X_ORIGIN - 4, y - OAM_Y_ORIGIN - 4}, 0});
        }
    }
    return leaves;
}

void Thyrwen::advance(int frame) {
    constexpr int X = 80, LANDING_Y = 82, SWING_FLOOR = 58, SWING_STEP = 3;
    constexpr int BAND_LEFT = 68, BAND_RIGHT = 92, RIGHT_LIMIT = 230;
    constexpr int PICTURE_PASSES = 3, CYCLE = 13, LAST_PICTURE = 12;
    if (frame % 2 == 0) {
        return;
    }
    const int in_cycle = passes++ % CYCLE;
    // Pictures change at 0, 3, 6 and 9 of the cycle; pass 12 is left out, so the fourth picture
    // stays for four passes and tile never goes past 12.
    if (in_cycle % PICTURE_PASSES == 0 && in_cycle < LAST_PICTURE) {
        tile = in_cycle / PICTURE_PASSES * 4;
    }
    if (height >= LANDING_Y) {
        flip_x = false;
        return;
    }
    height = byte(height + 1);
    // The old offset is kept because the bobbing and the flip below go by where it was before this
    // pass.
    const int before = x_offset;
    x_offset = wave.cosine(angle, swing);
    angle = byte(angle + 1);
    // Drops from 128 in threes and settles at 56, the first value not above the floor.
    swing -= swing > SWING_FLOOR ? SWING_STEP : 0;

    // At the ends of its swing it bobs.
    const int reached = byte(x_offset + X), was = byte(before + X);
    if (reached >= BAND_RIGHT || reached < BAND_LEFT) {
        const bool right = was >= X, shrinking = before >= x_offset;
        // This adds to the pixel gained above, so such a pass moves it 2 down or 1 up.
        height = byte(height + (right == shrinking ? 1 : -2));
    }
    flip_x = was >= X && was < RIGHT_LIMIT;
}

std::vector<EffectTile> Thyrwen::tiles(int /*frame*/) const {
    constexpr int X = 80;
    std::vector<EffectTile> tiles;
    for (int part = 0; part < 4 && passes > 0; ++part) {
        // A flip has to swap the two columns as well as mirror each tile, or the halves would face
        // apart.
        const bool left = (part % 2 == 0) != flip_x;
        const int x = byte(X + x_offset + (left ? -8 : 0)), y = byte(height + part / 2 * 8 - 8);
        tiles.push_back({{x - OAM_X_ORIGIN, y - OAM_Y_ORIGIN}, tile + part, flip_x});
    }
    return tiles;
}

} // namespace tavrel::effects
