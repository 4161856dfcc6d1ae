/*
 * Moves and redraws objects whose behaviour runs in stages. Stage 0 is mostly set-up from param;
 * some later stages follow by themselves, and others wait for the script to change the number,
 * which is how an object is told to go on or to vanish. The helpers hold what routines share:
 * swing and pauses take turns for clamp and bite, and whirl serves the stages of gust. surf also
 * drives the background's line register and range.
 */
#include <iterator>

#include "game/battle/animation/object_motion.h"

namespace tavrel::ObjectRoutines {

namespace {

// Framesets that a routine changes to.
constexpr int FLAMETHROWER = 15, EMBER = 16, BURNED = 17;
constexpr int BUBBLE_BURSTS = 32, BUBBLE_PULSES = 34;
constexpr int THUNDER_WAVE_EXTRA = 53;
constexpr int JAWS_SHUT = 60, JAWS_OPEN = 61;
constexpr int QUESTION_MARKS = 99, STRINGS = 106;
constexpr int SPEED_LINES = 129;

/// A swing with a picture for each way, then a pause. Answers where it swings to.
std::uint8_t swing(Motion& m, int steps, int one_way, int other_way) {
    AnimObject& o = m.object;
    const std::uint8_t place = m.sine(o.var1, o.param);
    o.show(is_negative(place) ? one_way : other_way);
    o.var1 += steps;
    // Raising stage 1 to 2 starts the pause. This needs var1 to land on a multiple of a half turn,
    // which steps of 1 and 2 from the even starting angles do.
    if (o.var1 % Wave::HALF == 0) {
        ++o.stage;
    }
    return place;
}

/// Stages 2 to 6 are a pause between two swings; true while it lasts.
bool pauses(AnimObject& o) {
    if (o.stage == 0) {
        o.stage = 1;
        // The top bit of param picks one of two starting angles, and the rest is how far to swing.
        o.var1 = is_negative(o.param) ? 48 : 16;
        o.param &= 127;
    }
    if (o.stage == 1) {
        return false;
    }
    // Counts from 2 to 6 and back to 1, a pause of five calls. A stage above 6 is left as it is,
    // and the object stands still.
    o.stage = o.stage == 6 ? 1 : o.stage < 6 ? o.stage + 1 : o.stage;
    return true;
}

void whirl(Motion& m) {
    static constexpr int RADII[] = {8, 6, 5, 4, 5, 6, 8, 12, 16};
    AnimObject& o = m.object;
    const int radius = o.var2 < std::size(RADII) ? RADII[o.var2] : 0;
    o.y_offset = static_cast<std::uint8_t>(halved(m.sine(o.var1, radius), 4) + o.param);
    o.x_offset = m.cosine(o.var1, radius);
    o.var1 -= 8;
    // param is the height as a wrapping byte: it goes from 0 through 255 down to 194, which is 62
    // up, and at 193 everything but the angle starts over at the bottom.
    if (o.param >= 1 && o.param <= 193) {
        o.var2 = o.param = o.x_offset = o.y_offset = 0;
    } else if (--o.param % 8 == 0) {
        ++o.var2;
    }
}

void whirl_on(Motion& m) {
    whirl(m);
    ++m.object.x;
    m.object.y -= m.object.x % 2 == 0 ? 1 : 0;
}

} // namespace

// Those that mostly change their pictures.

void null(Motion& m) {
    if (m.object.stage == 1) {
        m.object.retire();
    }
}

void thunder_wave(Motion& m) {
    if (m.object.stage == 1) {
        m.object.stage = 2;
        m.object.show(THUNDER_WAVE_EXTRA);
    } else if (m.object.stage == 3) {
        m.object.retire();
    }
}

void wrap(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 1) {
        o.show(o.frameset + 1);
        // Leaves stage 1 at once, so that the step to the next frameset happens only once.
        o.stage = 2;
        o.var1 = 8;
    }
}

void amnesia(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.show(QUESTION_MARKS + o.param);
        o.y_offset = static_cast<std::uint8_t>(o.param == 0 ? -20 : o.param == 1 ? -8 : 0);
    } else if (o.stage == 2) {
        o.retire();
    }
}

void string_shot(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.flags |= o.param == 0 ? AnimSprite::Y_FLIP : 0;
        o.show(STRINGS + o.param);
    }
}

void speed_line(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.show(SPEED_LINES + (o.param & 127));
    }
    // The top bit of param is the direction and the rest has picked the picture: 0x82 shows
    // frameset 131 and goes left.
    o.x_offset += is_negative(o.param) ? -1 : 1;
}

void sludge(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.var1 = 12;
    } else if (o.stage == 1 && o.var1 != 0) {
        --o.var1;
    } else if (o.stage <= 2) {
        if (o.stage == 1) {
            o.stage = 2;
            o.show(BUBBLE_BURSTS);
        }
        --o.y_offset;
    }
}

void ember(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        // The high half of param is the stage to begin with: 1 flies, 2 retires, 3 turns into a
        // flame that stays in place.
        o.stage = o.param >> 4;
    } else if (o.stage == 1 && o.x < 136) {
        m.step_to_target(o.param);
    } else if (o.stage == 2) {
        o.retire();
    } else if (o.stage == 3) {
        o.stage = 4;
        o.show(FLAMETHROWER);
    }
}

void beta_pursuit(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        // With param 0 the object falls from 20 up to 4 down in six steps and retires; otherwise
        // it rises to 40 up and waits. Both ends are tested for equality, so the offset must be a
        // multiple of 4.
        o.stage = o.param != 0 ? 2 : 1;
        o.y_offset = o.param != 0 ? o.y_offset : static_cast<std::uint8_t>(-20);
    }
    if (o.stage == 3 || (o.stage == 1 && o.y_offset == 4)) {
        o.retire();
    } else if (o.stage == 1) {
        o.y_offset += 4;
    } else if (o.stage == 2 && o.y_offset != 216) {
        o.y_offset -= 4;
    }
}

void rain(Motion& m) {
    static constexpr int DRIFT[] = {2, 8, 4};
    AnimObject& o = m.object;
    if (o.stage == 0) {
        // A param of 0 to 2 becomes stage 1 to 3, which then picks the entry in DRIFT.
        o.stage = o.param + 1;
    } else if (o.stage <= 3) {
        o.y_offset = o.y_offset + 4 >= 112 ? 0 : o.y_offset + 4;
        o.x_offset += DRIFT[o.stage - 1];
    }
}

void clamp(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        // swing changes the picture, so the first frameset is kept, and that must happen before
        // pauses() leaves stage 0.
        o.var2 = o.frameset;
    }
    if (!pauses(o)) {
        o.x_offset = swing(m, 1, o.var2, o.var2 + 1);
    }
}

void bite(Motion& m) {
    if (!pauses(m.object)) {
        m.object.y_offset = swing(m, 2, JAWS_SHUT, JAWS_OPEN);
    }
}

void dizzy(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.var1 = o.frameset;
        o.show(o.var1 + (is_negative(o.param) ? 1 : 0));
        o.param &= 127;
    }
    m.flat_circle(o.param, 16);
    // The angle wraps at a full turn; the base picture comes at 0 and the next one at half a turn.
    const int angle = o.param++ & (Wave::TURN - 1);
    if (angle % Wave::HALF == 0) {
        o.show(o.var1 + angle / Wave::HALF);
    }
}

// Those that go a longer way.

void user_to_target_spin(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        if (o.x < 128) {
            m.step_to_target(o.param);
            return;
        }
        o.stage = 1;
    }
    if (o.stage == 1) {
        o.stage = 2;
        o.var1 = 0;
    }
    if (o.stage == 2) {
        if (o.var1 < Wave::TURN) {
            // Taking off the radius makes the loop begin at 0 and stay above the line of flight.
            const std::uint8_t height = static_cast<std::uint8_t>(m.cosine(o.var1, 24) - 24);
            o.y_offset = static_cast<std::uint8_t>(halved(height, 1));
            o.x_offset = m.sine(o.var1, 24);
            o.var1 += o.param & 15;
            return;
        }
        // The high half of param counts the further loops and the low half is the angle step: 0x24
        // makes three loops at 4 a call.
        if (o.param >> 4 != 0) {
            o.param -= 16;
            o.stage = 1;
            return;
        }
        o.stage = 3;
    }
    m.step_until(176, o.param);
}

void fire_blast(Motion& m) {
    constexpr int TRAVELS = 7, CIRCLES = 8, GONE = 9;
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = o.param;
        // Only 7 goes on to move in this same call. A param of 0 returns here every time, so stage
        // 0 does not reach the tables of the arms below.
        if (o.param != TRAVELS) {
            o.show(BURNED);
            return;
        }
    }
    if (o.stage == TRAVELS && o.x < 136) {
        o.x += 2;
        --o.y;
        return;
    }
    if (o.stage == TRAVELS) {
        o.stage = CIRCLES;
        o.show(EMBER);
    }
    if (o.stage == CIRCLES) {
        m.circle(o.var1++, 16);
    } else if (o.stage == GONE) {
        o.retire();
    } else if (o.stage <= 5) {
        // Five arms of a flame drift apart.
        static constexpr int RIGHT[] = {0, -1, 1, -1, 1}, DOWN[] = {-1, 0, 0, 1, 1};
        o.x_offset += RIGHT[o.stage - 1];
        o.y_offset += DOWN[o.stage - 1];
    }
}

void bubble(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.var1 = 12;
    }
    if (o.stage == 1) {
        // After twelve steps var1 is 0, ready to serve as the fraction of x in stage 2.
        if (o.var1 != 0) {
            --o.var1;
            m.step_to_target(o.param);
            return;
        }
        o.stage = 2;
        o.show(BUBBLE_PULSES);
    }
    if (o.stage == 2) {
        if (o.x < 152) {
            move_pair(o.x, o.var1, 96);
        }
        if (o.y >= 32) {
            // A high half of 0x40 gives -192, three quarters of a line up for each call.
            move_pair(o.y, o.var2, (o.param & 0xF0) - 256);
        }
    }
}

void surf(Motion& m) {
    AnimObject& o = m.object;
    Gen2BattleAnimBackground& screen = m.scene.background;
    switch (o.stage) {
        case 0:
            o.stage = 1;
            screen.line_register = Gen2BattleAnimBackground::SCY;
            screen.first_line = 88;
            screen.end_line = 94;
            break;
        case 1: {
            if (o.y < o.param) {
                o.stage = 2;
                screen.first_line = 0;
                break;
            }
            --o.y;
            o.y_offset = m.sine(o.var1, 16);
            const int line = static_cast<std::uint8_t>(o.y_offset + o.y) - 16;
            if (line >= 0) {
                screen.first_line = static_cast<std::uint8_t>(line);
                o.x_offset = (o.x_offset + 1) & 7;
                o.var1 += 2;
            }
            break;
        }
        case 3:
            if (o.y < 112) {
                o.y += 2;
                screen.first_line = o.y >= 16 ? o.y - 16 : screen.first_line;
                break;
            }
            // This is the object's last step, so the register and the range are given back here.
            screen.line_register = Gen2BattleAnimBackground::NO_REGISTER;
            screen.first_line = screen.end_line = 0;
            o.retire();
            break;
        case 4:
            o.retire();
            break;
        default:
            break;
    }
}

void gust(Motion& m) {
    AnimObject& o = m.object;
    switch (o.stage) {
        case 0:
            o.stage = 1;
            // whirl uses param as its height and needs it to start from 0.
            o.param = 0;
            whirl(m);
            break;
        case 1:
        case 3:
            whirl(m);
            break;
        case 2:
            if (o.x < 136) {
                whirl_on(m);
            } else {
                // From here it whirls in place until the script raises the stage to 4.
                o.stage = 3;
            }
            break;
        case 4:
            if (o.x < 184) {
                whirl_on(m);
            } else {
                o.retire();
            }
            break;
        default:
            break;
    }
}

void kick(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 1) {
        if (o.y < 48) {
            o.y += 4;
        } else {
            // Stage 0 has no branch in this routine, so the object stays where it landed.
            o.stage = 0;
        }
    } else if (o.stage == 2 && o.x < 152) {
        o.x += 2;
        o.flags |= AnimObject::MIRRORED;
        o.y_fix = 144;
        o.frame = 0;
        o.duration = 2; // the first picture stays
        --o.y;
    } else if (o.stage == 3 || o.stage == 4) {
        if (o.stage == 3) {
            // Stage 3 is the set-up for stage 4 and runs once; otherwise the angle and the picture
            // would restart on each call.
            o.stage = 4;
            o.var1 = 44;
            o.frame = 0;
            o.duration = 128;
        }
        if (o.x < 152) {
            o.x += 2;
            o.y_offset = m.sine(o.var1++, 8);
        }
    }
}

} // namespace tavrel::ObjectRoutines
