/*
 * Moves animation objects on circles, ellipses and spirals, one step for each call. Angle, radius
 * and height live in the object's var1, var2 and param, which several routines unpack on the first
 * call while stage is 0. The result is mostly written as offsets from the object's x and y. These
 * are bytes that wrap, so a height of 232 means 24 lines up.
 */
#include "game/battle/animation/object_motion.h"

namespace tavrel::ObjectRoutines {

namespace {

/// A flat circle of one size around a place that sinks or rises.
void spiral(Motion& m, int angle, int flattened, int radius, int height) {
    // Height is added after the flattening, so it shifts the whole circle without being scaled.
    m.object.y_offset =
        static_cast<std::uint8_t>(halved(m.sine(angle, radius), flattened) + height);
    m.object.x_offset = m.cosine(angle, radius);
}

void sink(Motion& m, int steps_a_line) {
    AnimObject& o = m.object;
    spiral(m, o.var1, 3, 24, o.var2);
    if (++o.var1 % steps_a_line == 0) {
        if (o.var2 >= 40) {
            o.retire();
        } else {
            ++o.var2;
        }
    }
}

void rise(Motion& m, int steps_a_time, int lines, int highest) {
    AnimObject& o = m.object;
    spiral(m, o.param, 3, 24, o.var2);
    o.param += 2;
    if (o.param % steps_a_time == 0) {
        // Tested for equality, so var2 has to land on the limit exactly. From 0, steps of 2 reach
        // 208, which is 48 lines up, after 24 rises.
        if (o.var2 == highest) {
            o.retire();
        } else {
            o.var2 -= lines;
        }
    }
}

/// Smaller by one; without a radius it is gone.
void shrink(AnimObject& o, std::uint8_t& radius) {
    if (radius == 0) {
        o.retire();
    } else {
        --radius;
    }
}

} // namespace

void move_in_circle(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        // The top bit of param starts the object half a turn on and the rest is the radius: 0x98
        // means the opposite side and radius 24.
        o.var1 = is_negative(o.param) ? Wave::HALF : 0;
        o.param &= 127;
    }
    m.circle(o.var1++, o.param);
}

void razor_wind(Motion& m) {
    move_in_circle(m);
    m.object.var1 += 15;
}

void ossirang(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        // y itself is overwritten below, so the starting height must be kept here.
        o.var2 = o.y;
    }
    o.y = static_cast<std::uint8_t>(m.sine(o.param, 48) + o.var2);
    o.x_offset = m.cosine(o.param + 8, 48);
    ++o.param;
}

void shiny(Motion& m) {
    if (m.object.stage == 0) {
        m.object.stage = 1;
        m.circle(m.object.param, 16);
    }
}

void metronome_hand(Motion& m) {
    AnimObject& o = m.object;
    o.y_offset = m.sine(o.var1, 2);
    o.x_offset = m.cosine(o.var1, 8);
    o.var1 += 2;
}

void protect(Motion& m) {
    AnimObject& o = m.object;
    o.y_offset = m.sine(o.param, 24);
    o.x_offset = static_cast<std::uint8_t>(halved(m.cosine(o.param, 24), 1));
    ++o.param;
}

void psych_up(Motion& m) {
    m.flat_circle(m.object.param++, 24);
}

void cotton(Motion& m) {
    m.flat_circle((m.object.var2++ >> 1) + m.object.param, 24);
}

// Circles that grow or shrink.

void recover(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        // 0x42 unpacks to radius 64 and angle 16. From then on param only flips between 0 and 1,
        // so the radius shrinks on every second call.
        o.var2 = o.param & 0xF0;
        o.var1 = static_cast<std::uint8_t>((o.param & 15) * 8);
        o.param = 1;
    }
    if (o.var2 == 0) {
        o.retire();
        return;
    }
    m.circle(o.var1++, o.var2);
    o.param ^= 1;
    o.var2 -= o.param;
}

void solar_beam(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.var1 = 40;
        o.var2 = 0;
    }
    m.circle(o.param, o.var1);
    if (o.var1 == 0) {
        o.retire();
    } else {
        // Half a pixel inward for each call, with var2 holding the fraction.
        move_pair(o.var1, o.var2, -128);
    }
}

void absorb_circle(Motion& m) {
    AnimObject& o = m.object;
    m.circle(o.param++, o.var1);
    o.x -= o.param % 2 == 0 ? 1 : 0;
    o.y += o.param % 4 == 0 ? 1 : 0;
    if (o.x >= 90) {
        ++o.var1;
    } else {
        shrink(o, o.var1);
    }
}

void conversion(Motion& m) {
    AnimObject& o = m.object;
    m.circle(o.param++, o.var1);
    if (o.var2++ < 64) {
        ++o.var1;
    } else {
        shrink(o, o.var1);
    }
}

void belly_drum(Motion& m) {
    AnimObject& o = m.object;
    if (o.var1 >= 16) {
        o.retire();
        return;
    }
    m.circle(o.param, o.var1);
    o.var1 += 2;
}

void morning_sun(Motion& m) {
    AnimObject& o = m.object;
    m.circle(o.param, o.var1);
    // The top two bits of the angle also set the speed outward, 0 to 3 pixels a call.
    o.var1 += o.param >> 6;
}

void hidden_power(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        m.flat_circle(o.param++, 24);
        return;
    }
    if (o.stage == 1) {
        o.stage = 2;
        // Once the script has raised the stage, the angle stands still and the radius goes 24, 32
        // and so on to 120 before the object retires.
        o.var1 = 24;
    }
    if (o.var1 >= 128) {
        o.retire();
        return;
    }
    m.flat_circle(o.param, o.var1);
    o.var1 += 8;
}

// Spirals.

void spiral_descent(Motion& m) {
    sink(m, 8);
}

void petal_dance(Motion& m) {
    sink(m, 4);
}

void poison_gas(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage != 0) {
        spiral_descent(m);
    } else if (o.x >= 132) {
        o.stage = 1;
    } else {
        ++o.x;
        // Same radius and angle variable as the spiral that follows, so x does not jump when the
        // stage changes.
        o.x_offset = m.cosine(o.var1++, 24);
        o.y -= o.x % 2 == 0 ? 1 : 0;
    }
}

void swords_dance(Motion& m) {
    AnimObject& o = m.object;
    spiral(m, o.param++, 3, 24, o.var2);
    o.var2 -= 2;
}

void flame_wheel(Motion& m) {
    rise(m, 8, 1, 232);
}

void sacred_fire(Motion& m) {
    rise(m, 4, 2, 208);
}

void perish_song(Motion& m) {
    AnimObject& o = m.object;
    spiral(m, o.param, 2, 80, o.var1++);
    o.param += 2;
}

} // namespace tavrel::ObjectRoutines
