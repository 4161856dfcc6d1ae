/*
 * Runs the routine that belongs to an object's function number and supplies the movement steps
 * that routines share. move_object wraps the object, the scene and the wave table in a Motion for
 * a single call, so whatever must last until the next frame has to stand in the object's own
 * bytes. The shared steps change the place, the offsets from it, or both, and some also count var1
 * or var2 down, which the routines then test to see how far they are.
 */
#include "game/battle/animation/object_motion.h"

#include <algorithm>
#include <iterator>

namespace tavrel {

namespace {

/// By the function number of the cartridge's objects.
constexpr ObjectRoutines::Routine* ROUTINES[] = {
    ObjectRoutines::null,
    ObjectRoutines::user_to_target,
    ObjectRoutines::user_to_target_disappear,
    ObjectRoutines::move_in_circle,
    ObjectRoutines::wave_to_target,
    ObjectRoutines::throw_to_target,
    ObjectRoutines::throw_to_target_disappear,
    ObjectRoutines::drop,
    ObjectRoutines::user_to_target_spin,
    ObjectRoutines::shake,
    // 10
    ObjectRoutines::fire_blast,
    ObjectRoutines::razor_leaf,
    ObjectRoutines::bubble,
    ObjectRoutines::surf,
    ObjectRoutines::sing,
    ObjectRoutines::water_gun,
    ObjectRoutines::ember,
    ObjectRoutines::powder,
    ObjectRoutines::vell_ball,
    ObjectRoutines::ball_blocked,
    // 20
    ObjectRoutines::recover,
    ObjectRoutines::thunder_wave,
    ObjectRoutines::clamp,
    ObjectRoutines::bite,
    ObjectRoutines::solar_beam,
    ObjectRoutines::gust,
    ObjectRoutines::razor_wind,
    ObjectRoutines::kick,
    ObjectRoutines::absorb,
    ObjectRoutines::egg,
    // 30
    ObjectRoutines::move_up,
    ObjectRoutines::wrap,
    ObjectRoutines::leech_seed,
    ObjectRoutines::sound,
    ObjectRoutines::confuse_ray,
    ObjectRoutines::dizzy,
    ObjectRoutines::amnesia,
    ObjectRoutines::float_up,
    ObjectRoutines::dig,
    ObjectRoutines::string_shot,
    // 40
    ObjectRoutines::paralyzed,
    ObjectRoutines::spiral_descent,
    ObjectRoutines::poison_gas,
    ObjectRoutines::horn,
    ObjectRoutines::needle,
    ObjectRoutines::petal_dance,
    ObjectRoutines::payday,
    ObjectRoutines::absorb_circle,
    ObjectRoutines::ossirang,
    ObjectRoutines::shiny,
    // 50
    ObjectRoutines::sky_attack,
    ObjectRoutines::swords_dance,
    ObjectRoutines::flame_wheel,
    ObjectRoutines::hop_to_target,
    ObjectRoutines::seismic_toss,
    ObjectRoutines::speed_line,
    ObjectRoutines::sludge,
    ObjectRoutines::metronome_hand,
    ObjectRoutines::sparkle,
    ObjectRoutines::agility,
    // 60
    ObjectRoutines::sacred_fire,
    ObjectRoutines::protect,
    ObjectRoutines::lock_on,
    ObjectRoutines::spikes,
    ObjectRoutines::heal_bell_notes,
    ObjectRoutines::baton_pass,
    ObjectRoutines::conversion,
    ObjectRoutines::belly_drum,
    ObjectRoutines::morning_sun,
    ObjectRoutines::hidden_power,
    // 70
    ObjectRoutines::curse,
    ObjectRoutines::perish_song,
    ObjectRoutines::rapid_spin,
    ObjectRoutines::beta_pursuit,
    ObjectRoutines::rain,
    ObjectRoutines::fly_off,
    ObjectRoutines::psych_up,
    ObjectRoutines::ancient_power,
    ObjectRoutines::rock_smash,
    ObjectRoutines::cotton,
};
// Checks only how many entries there are. The position in the table is the function number, so an
// entry in the wrong place would still compile.
static_assert(std::size(ROUTINES) == 80);

struct BallColor {
    int item, palette;
};
constexpr BallColor BALL_COLORS[] = {{1, 5},   {2, 3},   {4, 6},   {5, 4},   {157, 2}, {159, 7},
                                     {160, 6}, {161, 6}, {164, 3}, {165, 2}, {166, 4}};
// The palette for an item that BALL_COLORS does not list.
constexpr int PLAIN_BALL = 2;

constexpr int TARGET_X = 136;

} // namespace

bool move_object(AnimObject& object, AnimScene& scene, const Wave& wave) {
    // A number past the table leaves the object as it is, and the caller learns it from false.
    if (object.function >= std::size(ROUTINES)) {
        return false;
    }
    Motion motion{object, scene, wave};
    ROUTINES[object.function](motion);
    return true;
}

void move_pair(std::uint8_t& whole, std::uint8_t& fraction, int amount) {
    // Counts in 256ths of a pixel. From 10 and 0, an amount of -128 gives 2432, which is 9 and
    // 128; the next one gives 9 and 0. Below 0 the whole part wraps to 255.
    const int moved = (whole << 8 | fraction) + amount;
    whole = static_cast<std::uint8_t>(moved >> 8);
    fraction = static_cast<std::uint8_t>(moved);
}

void Motion::circle(int angle, int radius) {
    object.y_offset = sine(angle, radius);
    object.x_offset = cosine(angle, radius);
}

void Motion::flat_circle(int angle, int radius) {
    // The byte has to be read as signed before the shift: 240 stands for -16 and becomes -4, a
    // quarter of the height, where an unsigned shift would give 60.
    object.y_offset = static_cast<std::uint8_t>(halved(sine(angle, radius), 2));
    object.x_offset = cosine(angle, radius);
}

void Motion::step_to_target(int speed) {
    // Only the low four bits count, and the half is rounded down: speed 5 goes 5 right and 2 up.
    object.x += speed & 15;
    object.y -= (speed & 15) >> 1;
}

void Motion::step_until(int end, int speed) {
    // Tested before the step, so an object may pass the end and is retired on the next call.
    if (object.x >= end) {
        object.retire();
    } else {
        step_to_target(speed);
    }
}

void Motion::thrown_step(int angle) {
    // Routines pass var2 itself as the angle. It comes by value, so the sine below still uses the
    // number from before this line.
    --object.var2;
    object.y_offset = sine(angle, 32);
    object.y_fix += 2;
    // The high four bits of the parameter are pixels and the low four are sixteenths: 24 becomes
    // 384, one and a half pixels a frame, with var1 as the fraction.
    move_pair(object.x, object.var1, object.param << 4);
    if (object.var2 % 2 == 0) {
        --object.y;
    }
}

bool Motion::throw_step() {
    if (object.x >= TARGET_X) {
        return false;
    }
    object.x += 2;
    --object.y;
    object.y_offset = sine(object.var1--, object.param);
    return true;
}

void Motion::scatter_step() {
    const bool leftward = is_negative(object.param);
    const int strength = leftward ? object.param & 63 : object.param;
    // The stronger the throw upward, the slower the way aside: 1, 1.5 or 2 pixels a frame. A
    // parameter of 144 has the sign bit and strength 16, so it goes 2 pixels left on an arc 16
    // high.
    const int speed = strength >= 32 ? 256 : strength >= 24 ? 384 : 512;
    object.y_offset = sine(object.var1--, object.param & 63);
    move_pair(object.x, object.var2, leftward ? -speed : speed);
}

void Motion::color_ball() {
    const auto* color = std::ranges::find(BALL_COLORS, scene.item, &BallColor::item);
    object.palette =
        static_cast<std::uint8_t>(color == std::end(BALL_COLORS) ? PLAIN_BALL : color->palette);
}

} // namespace tavrel
