/*
 * Moves objects that go out in rays or thrusts, plus a few flights made of several stages. The
 * first call mostly unpacks param and takes no step; after that the stage, which the script can
 * also change, chooses what happens. sky_attack also writes a background palette as it goes.
 */
#include "game/battle/animation/object_motion.h"

namespace tavrel::ObjectRoutines {

namespace {

constexpr int SOUND_LINES = 89, CONFUSE_RAYS = 93; // framesets

void thrust(Motion& m) {
    AnimObject& o = m.object;
    o.x_offset = m.sine(o.var2, 8);
    // Goes up half as far as it goes right, measured from the resting height that horn saved in
    // var1.
    o.y = static_cast<std::uint8_t>(o.var1 - halved(o.x_offset, 1));
    o.var2 += 8;
}

} // namespace

void sound(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        // On the enemy's turn 0 and 2 change places, while 1 stays straight.
        o.param = static_cast<std::uint8_t>(m.scene.enemy_turn ? 2 - o.param : o.param);
        o.stage = 1;
        o.var1 = 8;
        o.show(SOUND_LINES + o.param);
        return;
    }
    if (o.var1 == 0) {
        o.retire();
        return;
    }
    --o.var1;
    o.x_offset = m.sine(o.var2, 16);
    o.var2 += 2;
    if (o.param != 1) {
        o.y_offset = static_cast<std::uint8_t>(o.param == 0 ? -o.x_offset : o.x_offset);
    }
}

void confuse_ray(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        // Taken before param is cut down to its top bit, which picks the frameset and a radius of
        // 0 or 16: 0x90 means angle 16 and radius 16.
        o.var2 = o.param & 63;
        o.param >>= 7;
        o.show(CONFUSE_RAYS + o.param);
        return;
    }
    m.circle(o.var2++, o.param * 16);
    if (o.x < 128) {
        o.y -= o.var2 % 4 == 0 ? 1 : 0;
        o.x += o.var2 % 2 == 0 ? 1 : 0;
    }
}

void horn(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = o.param;
        o.var1 = o.y;
    } else if (o.stage == 1 && o.x < 88) {
        m.step_to_target(2);
    } else if (o.stage == 2 && o.var2 >= 32) {
        // var2 grows by 8 with each thrust, so from 0 stage 2 lasts four of them; stage 3 has no
        // such end.
        o.retire();
    } else if (o.stage == 2 || o.stage == 3) {
        thrust(m);
    }
}

void needle(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = o.param >> 4;
        return;
    }
    if (o.stage == 2) {
        const std::uint8_t height = m.sine(o.var1, 16);
        // Only the upper half of the wave is used; during the other half the last offset stands.
        o.y_offset = is_negative(height) ? height : o.y_offset;
        o.var1 -= 4;
    }
    if (o.stage <= 2) {
        m.step_until(132, o.param);
    }
}

void sky_attack(Motion& m) {
    static constexpr int PALETTES[] = {255, 170, 85, 170};
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.var1 = m.scene.enemy_turn ? 0xCC : 0xF0;
        return;
    }
    if (o.stage > 3) {
        return;
    }
    // Each palette lasts two calls, as var2 from 0 to 7 gives the indices 0, 0, 1, 1, 2, 2, 3, 3.
    m.scene.background.obp0 = static_cast<std::uint8_t>(PALETTES[(o.var2++ & 7) / 2] & o.var1);
    if (o.stage == 2 && o.x < 132) {
        m.step_to_target(4);
    } else if (o.stage == 3) {
        m.step_until(208, 4);
    }
}

void seismic_toss(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        // Steps of half a line cannot skip a value, so equality is enough; 224 is 32 up.
        if (o.y_offset == 224) {
            o.stage = 1;
            o.var1 = 2;
        } else {
            move_pair(o.y_offset, o.var1, -128);
        }
    } else if (o.stage == 1) {
        if (o.var2 != 0) {
            --o.var2;
        } else {
            o.var2 = 4;
            // The sign turns on every fifth call, so the object bobs by 2 lines, first up and then
            // down.
            o.var1 = static_cast<std::uint8_t>(-o.var1);
            o.y_offset += o.var1;
        }
    } else if (o.stage == 2) {
        m.step_until(132, 4);
    }
}

void lock_on(Motion& m) {
    AnimObject& o = m.object;
    if (o.stage == 0) {
        o.stage = 1;
        o.var1 = 40;
        // 0x12 shows the frameset two further on; param then becomes 0x18, a fixed angle of 24.
        o.show((o.param & 15) + o.frameset);
        o.param = (o.param & 0xF0) | 8;
        return;
    }
    if (o.stage == 1) {
        if (o.var1 != 0) {
            // The radius closes from 48 to 9 in 40 calls.
            m.circle(o.param, o.var1-- + 8);
            return;
        }
        o.var1 = 16;
        o.stage = 2;
    }
    if (o.var1-- == 0) {
        o.retire();
    }
}

} // namespace tavrel::ObjectRoutines
