/*
 * Moves thrown and falling objects in battle animations, one step per call. A routine finds its
 * place through the object's stage, which it mostly moves on itself; a stage without a step leaves
 * the object at rest until the stage is changed from outside. The bytes var1 and var2 change their
 * meaning between stages, as angle, height, countdown or pixel fraction, so a new stage needs them
 * set on entry or left right by the stage before.
 */
#include "game/battle/animation/object_motion.h"

namespace tavrel::ObjectRoutines {

namespace {

// Framesets that a routine changes to.
constexpr int BALL_SHUT = 9, BALL_OPEN = 10, BALL_LANDED = 11, BALL_RESTS = 12, BALL_WOBBLES = 13;
constexpr int LEAF_FLIES = 22, LEAF_SWAYS = 23;
constexpr int ROCKS = 25;
constexpr int SPLASH = 40, PUDDLE = 41;
constexpr int EGG_WOBBLES = 78, SHELL_TOP = 79, SHELL_BOTTOM = 80;
constexpr int SEED_LANDED = 87, SEED_SPROUTS = 88;

constexpr int OTHER_WAY = 64; ///< bit of the parameter

/// Four bounces, each lower than the last.
void ball_bounce(Motion& m) {
    AnimObject& o = m.object;
    // var1 runs down from 0 and wraps to 255, so the sine is negative and the ball goes up and
    // back. A bounce takes 32 calls, from 0 to 224. var2 must start as a multiple of 4, as 16 does
    // for heights 16, 12, 8 and 4, or it would skip 0 and the bouncing would not end.
    o.y_offset = m.sine(o.var1--, o.var2);
    if (o.var1 % Wave::HALF == 0) {
        o.var1 = 0;
        o.var2 -= 4;
        if (o.var2 == 0) {
            o.show(BALL_RESTS);
            o.stage = 5;
        }
    }
}

/// Up, a wait for the script, and down again.
void ball_opening(Motion& m) {
    AnimObject& o = m.object;
    o.y_offset = m.sine(o.var1--, o.var2);
    // Half a turn is also a multiple of a quarter, so it has to be tested first. From 0, sixteen
    // calls bring var1 to 240 and the stage on to the wait; in stage 10, sixteen more bring it to
    // 224 and retire the ball.
    if (o.var1 % Wave::HALF == 0) {
        o.retire();
    } else if (o.var1 % Wave::QUARTER == 0) {
        ++o.stage;
    }
}

void leaf_fall(Motion& m) {
    AnimObject& o = m.object;
    // var1 comes in at 64 and scatter_step lowers it, so 17 steps take the leaf to the top of its
    // arc. y_offset keeps that height when the swaying begins.
    if (o.var1 >= 48) {
        m.scatter_step();
        return;
    }
    o.stage = 2;
    // From here var1 is the angle of the sway and var2 the fraction of y_offset.
    o.var1 = o.var2 = 0;
    o.show(LEAF_SWAYS);
    if ((o.param & OTHER_WAY) != 0) {
        o.frame = 5;
    }
}

void egg_walk(AnimObject& o) {
    ++o.x;
    move_pair(o.y, o.var1, -128);
}

void egg_hop(Motion& m) {
    AnimObject& o = m.object;
    // From 40 the first hop has 24 steps left to 64 and is 16 high; the second runs from 32 to 64
    // at height 8. Then the stage goes up, from 1 to 2 or from 6 to 7.
    o.y_offset = m.sine(o.var1++, o.var2);
    if (o.var1 % Wave::TURN == 0) {
        o.var1 = 32;
        o.var2 -= 8;
        if (o.var2 == 0) {
            o.var1 = 0;
            ++o.stage;
        }
    }
}

void splash(AnimObject& o) {
    if (o.y_offset < 24) {
        ++o.y_offset;
    } else {
        o.stage = 3;
        o.show(PUDDLE);
    }
}

} // namespace

void leech_seed(Motion& m) {
    AnimObject& o = m.object;
    switch (o.stage) {
        case 0:
            o.stage = 1;
            // Angles 64 down to 32 are half a turn, so thrown_step makes one arc of 33 frames.
            o.var2 = 64;
            break;
        case 1:
            if (o.var2 >= 32) {
                m.thrown_step(o.var2);
            } else {
                o.var2 = 64;
                o.show(SEED_LANDED);
                o.stage = 2;
            }
            break;
        case 2:
            if (o.var2 != 0) {
                --o.var2;
            } else {
                o.stage = 3;
                o.show(SEED_SPROUTS);
            }
            break;
        default:
            break;
    }
}

void spikes(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.var2 = 64;
    } else if (o.stage == 1) {
        if (o.var2 >= 32) {
            m.thrown_step(o.var2);
        } else {
            o.stage = 2;
        }
    }
}

void water_gun(Motion& m) {
    AnimObject& o = m.object;
    // Separate ifs let one call pass through several stages: the first call already moves the
    // water, and the one that ends the flight also makes the first splash step.
    if (o.stage == 0) {
        o.stage = 1;
    }
    if (o.stage == 1) {
        if (o.y >= 48) {
            m.step_to_target(2);
            o.y_offset = m.sine(o.var1--, 8);
            return;
        }
        o.stage = 2;
        o.show(SPLASH);
        o.y_offset = 0;
        o.y = 48;
        o.flags &= AnimObject::MIRRORED;
    }
    if (o.stage == 2) {
        splash(o);
    }
}

void rock_smash(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.frameset = ROCKS + ((o.param & OTHER_WAY) != 0 ? 1 : 0);
        o.var1 = 64;
    }
    if (o.var1 < 48) {
        o.retire();
    } else {
        m.scatter_step();
    }
}

void ball_blocked(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        m.color_ball();
        o.stage = 1;
        return;
    }
    if (o.stage == 1) {
        // 112 lies short of TARGET_X, so throw_step cannot report a landing here and its result is
        // not needed.
        if (o.x < 112) {
            m.throw_step();
            return;
        }
        o.stage = 2;
    }
    if (o.y >= 128) {
        o.retire();
        return;
    }
    o.y += 4;
    o.x -= 2;
}

void vell_ball(Motion& m) {
    // In stages 2, 5 and 9 the ball waits for the script.
    AnimObject& o = m.object;
    switch (o.stage) {
        case 0:
            m.color_ball();
            o.stage = 1;
            break;
        case 1:
            if (!m.throw_step()) {
                // ball_bounce overwrites y_offset, so the arc's last offset goes into y itself.
                o.y += o.y_offset;
                o.show(BALL_LANDED);
                o.stage = 2;
            }
            break;
        case 3:
            o.stage = 4;
            o.show(BALL_SHUT);
            o.var1 = 0;
            o.var2 = 16;
            ball_bounce(m);
            break;
        case 4:
            ball_bounce(m);
            break;
        case 6:
            o.show(BALL_WOBBLES);
            // Back to the wait in stage 5, so that stage 6 can be set again for another wobble.
            o.stage = 5;
            break;
        case 7:
            m.color_ball();
            o.show(BALL_OPEN);
            o.stage = 8;
            // var1 is not set here: the bounces leave it at 0, where ball_opening has to start.
            o.var2 = 32;
            ball_opening(m);
            break;
        case 8:
        case 10:
            ball_opening(m);
            break;
        case 11:
            o.retire();
            break;
        default:
            break;
    }
}

void razor_leaf(Motion& m) {
    AnimObject& o = m.object;
    switch (o.stage) {
        case 0:
            o.stage = 1;
            o.var1 = 64;
            leaf_fall(m);
            break;
        case 1:
            leaf_fall(m);
            break;
        case 2:
            // y_offset begins as a negative height in a wrapped byte, passes from 255 to 0 and
            // moves half a pixel a frame, so it meets 32 exactly.
            if (o.y_offset == 32) {
                o.retire();
                break;
            }
            o.x_offset = m.sine(o.var1, 16);
            o.var1 += (o.param & OTHER_WAY) != 0 ? -1 : 1;
            move_pair(o.y_offset, o.var2, 128);
            break;
        case 3:
            o.show(LEAF_FLIES);
            o.flags &= ~AnimSprite::X_FLIP;
            o.stage = 4;
            break;
        case 4:
        case 5:
        case 6:
        case 7:
            ++o.stage;
            break;
        case 8:
            if (o.x < 192) {
                m.step_to_target(8);
            }
            break;
        default:
            break;
    }
}

void egg(Motion& m) {
    AnimObject& o = m.object;
    switch (o.stage) {
        case 0:
            o.var1 = 40;
            o.var2 = 16;
            // The parameter is the first working stage: 1 hops and then walks, 6 hops and then
            // wobbles.
            o.stage = o.param;
            break;
        case 1:
            o.x += o.x < 64 ? 1 : 0;
            egg_hop(m);
            break;
        case 2:
            if (o.x >= 136) {
                o.stage = 4;
            } else if (o.x % 16 != 0) {
                egg_walk(o);
            } else {
                o.var2 = 16;
                o.stage = 3;
            }
            break;
        case 3:
            if (o.var2 != 0) {
                --o.var2;
            } else {
                o.stage = 2;
                // Steps off the multiple of 16 at once, since stage 2 would find the same x and
                // pause again.
                egg_walk(o);
            }
            break;
        case 5:
            o.retire();
            break;
        case 6:
            o.x += o.x < 75 ? 1 : 0;
            egg_hop(m);
            break;
        case 7:
            o.show(EGG_WOBBLES);
            o.stage = 8;
            break;
        case 8:
            o.x_offset = m.sine(o.var1, 2);
            o.var1 += 2;
            break;
        case 9:
            o.show(SHELL_BOTTOM);
            o.y_offset = 4;
            o.stage = 10;
            break;
        case 11:
            o.show(SHELL_TOP);
            o.stage = 12;
            o.var1 = 64;
            break;
        case 12:
            o.y_offset = m.sine(o.var1, 32);
            // The angle goes from 64 down past 48, so the upper shell rises about 32 pixels and
            // stays there.
            if (o.var1 < 48) {
                o.stage = 13;
            } else {
                --o.var1;
            }
            break;
        default:
            break;
    }
}

} // namespace tavrel::ObjectRoutines
