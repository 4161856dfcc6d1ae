/*
 * Moves animation objects along straight lines, waves, arcs and bounces, or shakes them from side
 * to side, one step for each call. In many routines x and y carry the travel and the offsets add
 * the swing, while others move by the offsets alone. Some stop at a given place and wait there for
 * the script to change the object's stage. Places and offsets are bytes that wrap, so a y_offset
 * of 208 is 48 up.
 */
#include "game/battle/animation/object_motion.h"

namespace tavrel::ObjectRoutines {

namespace {

constexpr int MUSIC_NOTES = 36, PARALYZED_FLIPPED = 110; // framesets

/// Upward, whichever way the sine goes.
std::uint8_t upward(std::uint8_t height) {
    // 8 becomes 0xF8, which is 8 up; a negative byte already points up.
    return is_negative(height) ? height : static_cast<std::uint8_t>(-height);
}

// A hold of 3 gives a change of side on every fourth call.
void shake_step(AnimObject& o, int hold) {
    if (o.var1 != 0) {
        --o.var1;
    } else {
        o.var1 = static_cast<std::uint8_t>(hold);
        o.x_offset = static_cast<std::uint8_t>(-o.x_offset);
    }
}

} // namespace

// Straight on.

void user_to_target(Motion& m) {
    // Having reached 132, the object waits there until the script changes its stage, which retires
    // it.
    if (m.object.stage != 0) {
        m.object.retire();
    } else if (m.object.x < 132) {
        m.step_to_target(m.object.param);
    }
}

void user_to_target_disappear(Motion& m) {
    m.step_until(132, m.object.param);
}

void absorb(Motion& m) {
    AnimObject& o = m.object;
    if (o.x < 48) {
        o.retire();
        return;
    }
    // A param of 5 goes 5 left and 2 down.
    o.x -= o.param & 15;
    o.y += (o.param & 15) >> 1;
}

void agility(Motion& m) {
    if (m.object.stage != 0) {
        m.object.retire();
    } else {
        m.object.x += m.object.param;
    }
}

void curse(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        return;
    }
    if (o.x < 48) {
        o.retire();
        return;
    }
    o.x -= 2;
    o.y += 2;
}

void fly_off(Motion& m) {
    // The high half of the speed stands in both halves of the whole pixels.
    const int speed = m.object.param;
    // 0x23 gives 0x2230, which is 34 whole pixels and 48/256 of one; var1 keeps the fraction.
    move_pair(m.object.x, m.object.var1, ((speed >> 4) * 0x11) << 8 | (speed & 15) << 4);
}

void move_up(Motion& m) {
    AnimObject& o = m.object;
    // 0 is the start and 216 to 255 are 40 to 1 up, so this range means the object has risen
    // further than 40.
    if (o.y_offset >= 1 && o.y_offset <= 215) {
        o.retire();
    } else {
        o.y_offset -= o.param;
    }
}

void rapid_spin(Motion& m) {
    // Steps of 4 from 0 meet 208 exactly after 12 calls; a start that is no multiple of 4 would
    // miss it.
    if (m.object.y_offset == 208) {
        m.object.retire();
    } else {
        m.object.y_offset -= 4;
    }
}

// On waves and in arcs.

void wave_to_target(Motion& m) {
    AnimObject& o = m.object;
    if (o.x >= 136) {
        o.retire();
        return;
    }
    o.x += 2;
    --o.y;
    o.y_offset = m.sine(o.var1, 16);
    o.x_offset = static_cast<std::uint8_t>(halved(m.cosine(o.var1, 16), 4));
    o.var1 += 4;
}

void throw_to_target(Motion& m) {
    m.throw_step();
}

void throw_to_target_disappear(Motion& m) {
    if (!m.throw_step()) {
        m.object.retire();
    }
}

void sing(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.show(MUSIC_NOTES + o.param);
    }
    if (o.x >= 184) {
        o.retire();
        return;
    }
    m.step_to_target(2);
    o.y_offset = m.sine(o.var1--, 8);
}

void dig(Motion& m) {
    AnimObject& o = m.object;
    o.y_offset = m.sine(o.var1, 16);
    o.var1 -= 2;
    ++o.x;
}

void float_up(Motion& m) {
    AnimObject& o = m.object;
    o.x_offset = m.sine(o.var1, 4);
    o.var1 += 2;
    move_pair(o.y_offset, o.var2, -96);
}

void powder(Motion& m) {
    AnimObject& o = m.object;
    if (o.y_offset >= 56) {
        o.retire();
        return;
    }
    move_pair(o.y_offset, o.var1, 128);
    // Jumps between two columns 16 apart on every call.
    o.x_offset ^= 16;
}

void sparkle(Motion& m) {
    AnimObject& o = m.object;
    if (o.y_offset >= 32) {
        o.retire();
        return;
    }
    o.x_offset = m.cosine(o.param, 8);
    o.param += 2;
    if (o.param % 8 == 0) {
        ++o.y_offset;
    }
}

void heal_bell_notes(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.show(MUSIC_NOTES + o.param);
    }
    if (o.y_offset >= 56) {
        o.retire();
        return;
    }
    ++o.y_offset;
    o.x_offset = m.cosine(o.var1++, 24);
    if (o.y % 2 == 0) {
        --o.x;
    }
}

// Bounces, each lower than the last.

void drop(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.var1 = 48;
        o.var2 = 72;
    }
    o.y_offset = m.sine(o.var1++, o.var2);
    if (o.var1 % Wave::TURN == 0) {
        o.var1 = 32;
        // Checked before subtracting, so the byte cannot wrap below 0. A param of 16 gives bounces
        // of 72, 56, 40, 24 and 8.
        if (o.var2 <= o.param) {
            o.retire();
        } else {
            o.var2 -= o.param;
        }
    }
}

void payday(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.var1 = 40;
        o.var2 = static_cast<std::uint8_t>(o.y - 40);
    }
    o.y_offset = m.sine(o.var1, o.var2);
    // param is a mask: 1 moves left on every second call, 3 on every fourth, 0 on each one.
    if ((o.var1 & o.param) == 0) {
        --o.x;
    }
    if (++o.var1 % Wave::TURN == 0) {
        o.var1 = 32;
        o.var2 >>= 1;
    }
}

void hop_to_target(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.var1 = 52;
        o.var2 = 16;
    }
    if (o.stage >= 2) {
        o.retire();
    } else if (o.x < 108) {
        m.step_to_target(2);
        // Both halves of the wave are turned upward, so each half turn is one hop.
        o.y_offset = upward(m.sine(o.var1, o.var2));
        o.var1 -= 4;
    }
}

void baton_pass(Motion& m) {
    AnimObject& o = m.object;
    if (o.param != 0) {
        o.y_offset = upward(m.sine(o.var1++, o.param));
        // var1 has already moved on here. The height halves with each half turn, 32, 16, 8 and so
        // on, until param is 0 and the object rests.
        o.param >>= o.var1 % Wave::HALF == 0 ? 1 : 0;
    }
}

void ancient_power(Motion& m) {
    AnimObject& o = m.object;
    if (o.var1 >= Wave::HALF) {
        o.retire();
    } else {
        o.y_offset = static_cast<std::uint8_t>(-m.sine(o.var1++, o.param));
    }
}

// From side to side.

void shake(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.var1 = 0;
        // The low half of param is the distance and the high half the hold: 0x24 shakes 4 to
        // either side and changes every third call.
        o.x_offset = o.param & 15;
    }
    if (o.stage == 1) {
        shake_step(o, o.param >> 4);
    } else {
        o.retire();
    }
}

void paralyzed(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage != 0) {
        shake_step(o, o.param);
        return;
    }
    // Distance and direction must be taken before param is overwritten with the hold. 0xA5 means 5
    // aside, flipped, with a hold of 2.
    const int aside = o.param & 15;
    const bool flipped = is_negative(o.param);
    o.stage = 1;
    o.var1 = 0;
    o.param = o.param >> 4 & 7;
    o.x_offset = static_cast<std::uint8_t>(flipped ? -aside : aside);
    if (flipped) {
        o.show(PARALYZED_FLIPPED);
    }
}

} // namespace tavrel::ObjectRoutines
