#pragma once

#include "game/battle/animation/anim_object.h"

namespace tavrel {

/// One frame of one object's routine, with the steps that routines share. All is bytes that wrap,
/// and angles have 64 steps to a turn.
struct Motion {
    AnimObject& object;
    AnimScene& scene;
    const Wave& wave;

    std::uint8_t sine(int angle, int height) const { return wave.sine(angle, height); }
    std::uint8_t cosine(int angle, int height) const { return wave.cosine(angle, height); }

    /// Onto a circle around the object's place.
    void circle(int angle, int radius);

    /// Onto a circle that is seen from the side.
    void flat_circle(int angle, int radius);

    /// To the right and half as far up.
    void step_to_target(int speed);

    /// The same, and gone at the end of the way.
    void step_until(int end, int speed);

    /// Along a throw's arc at a speed of pixels and sixteenths.
    void thrown_step(int angle);

    /// Along an arc of its own height; false once it has landed.
    bool throw_step();

    /// Aside from its place, as splinters and leaves fly.
    void scatter_step();

    /// Takes the colour of the ball that is thrown.
    void color_ball();
};

/// A whole byte and its fraction, moved as one number.
void move_pair(std::uint8_t& whole, std::uint8_t& fraction, int amount);

/// A signed byte, halved so many times.
constexpr int halved(std::uint8_t value, int times) {
    return static_cast<std::int8_t>(value) >> times;
}

constexpr bool is_negative(std::uint8_t value) {
    return (value & 0x80) != 0;
}

/// The routines by what they do; the table in object_motion.cpp has their numbers.
namespace ObjectRoutines {

using Routine = void(Motion&);

// motion_paths.cpp: the same movement in every frame.
Routine user_to_target, user_to_target_disappear, absorb, agility, curse, fly_off, move_up,
    rapid_spin, wave_to_target, throw_to_target, throw_to_target_disappear, sing, dig, float_up,
    powder, sparkle, heal_bell_notes, drop, payday, hop_to_target, baton_pass, ancient_power, shake,
    paralyzed;

// motion_circles.cpp: around and around.
Routine move_in_circle, razor_wind, ossirang, shiny, metronome_hand, protect, psych_up, cotton,
    recover, solar_beam, absorb_circle, conversion, belly_drum, morning_sun, hidden_power,
    spiral_descent, petal_dance, poison_gas, swords_dance, flame_wheel, sacred_fire, perish_song;

// motion_stages.cpp, motion_rays.cpp, motion_throws.cpp: several stages, some of which wait for the
// script.
Routine null, thunder_wave, wrap, amnesia, string_shot, speed_line, sludge, ember, beta_pursuit,
    rain, clamp, bite, dizzy, user_to_target_spin, fire_blast, bubble, surf, gust, kick;
Routine sound, confuse_ray, horn, needle, sky_attack, seismic_toss, lock_on;
Routine leech_seed, spikes, water_gun, rock_smash, ball_blocked, vell_ball, razor_leaf, egg;

} // namespace ObjectRoutines

} // namespace tavrel
