/*
 * Shakes the whole screen, or moves one battler's picture sideways by giving its screen lines
 * their own scroll values. An effect on a picture takes its lines in the first call through
 * takes_picture(), fills them with new offsets in later frames and lets go of them with
 * release_lines(). Offsets are bytes, so 254 stands for -2. Several effects reuse `turn` as a
 * speed, a sign or an angle after that first call, and side() then no longer tells whose picture
 * it is.
 */
#include "game/battle/animation/bg_routine.h"

namespace tavrel::BgRoutines {

namespace {

constexpr int SCX = BgStep::Screen::SCX;
constexpr int ROLLOUT = 205; ///< a move that lifts the picture while it shifts its lines

/// The first frame of an effect that shifts one battler's picture sideways.
bool takes_picture(BgStep& s, int player_top = 47) {
    if (s.effect.stage != 0) {
        return false;
    }
    s.effect.stage = 1;
    s.screen.set_lines(0);
    s.take_lines(SCX, player_top);
    ++s.screen.end_line;
    return true;
}

/// How far the screen is shaken now. The stage counts the frames that are left, the parameter when
/// it changes sides.
std::uint8_t shaken(AnimBgEffect& effect) {
    // The 0 puts the screen back in the frame that ends the effect, since the callers store the
    // result in a scroll register.
    if (effect.stage == 0) {
        effect.end();
        return 0;
    }
    --effect.stage;
    // The low half of param counts down and the high half reloads it. With param 32 and turn 2 the
    // results are 254 three times, then 2 three times.
    if ((effect.param & 15) != 0) {
        --effect.param;
    } else {
        effect.param |= effect.param >> 4;
        effect.turn = static_cast<std::uint8_t>(-effect.turn);
    }
    return effect.turn;
}

/// Shifts the picture's lines, wherever the picture is.
void shift_picture(BgStep& s, int value) {
    BgStep::Screen& screen = s.screen;
    if (s.scene.animation != ROLLOUT) {
        screen.fill_window(value);
        return;
    }
    std::uint8_t lines = static_cast<std::uint8_t>(screen.window_length());
    // A line beside or at the end of the window gets 0, so that no old offset remains there: the
    // last one while the picture is lifted, the one above the window otherwise.
    if (screen.scy != 0) {
        screen.backup[static_cast<std::uint8_t>(screen.end_line - 1)] = 0;
    } else if (screen.first_line != 0) {
        screen.backup[screen.first_line - 1U] = 0;
    }
    std::uint8_t line = 0;
    if (screen.first_line >= screen.scy) {
        // The picture appears scy lines higher, so its lines begin that much earlier: a first line
        // of 47 with scy 2 starts at 45.
        line = screen.first_line - screen.scy;
    } else {
        --lines;
    }
    do {
        screen.backup[line++] = static_cast<std::uint8_t>(value);
    } while (--lines != 0);
}

/// A picture jumps aside and back. The turn byte has become its speed.
void lunge(BgStep& s, int forward_stage, int return_stage) {
    AnimBgEffect& effect = s.effect;
    // The frame shows the offset from before the step. At speed 2 it shows 0, 2, 4, 6 and 8; the
    // stage moves on at 8 with param already at 10, so the way back begins with 10. The tests are
    // for equality, so a speed must hit 8 and 0 exactly.
    const std::uint8_t shift = effect.param;
    if (effect.stage == forward_stage) {
        effect.stage += shift == 8 || shift == 248 ? 1 : 0;
        effect.param += effect.turn;
        shift_picture(s, shift);
    } else if (effect.stage == return_stage) {
        effect.stage += shift == 0 ? 1 : 0;
        effect.param -= effect.turn;
        shift_picture(s, shift);
    } else if (effect.stage > return_stage) {
        s.release_lines();
    }
}

bool starts_lunge(BgStep& s, int player_speed, int player_top = 47) {
    // Worked out before turn becomes the speed. In later frames the value means nothing, but it is
    // not used then either.
    const bool player = s.side() == Side::PLAYER;
    if (!takes_picture(s, player_top)) {
        return false;
    }
    s.effect.param = 0;
    s.effect.turn = static_cast<std::uint8_t>(player ? player_speed : -player_speed);
    return true;
}

} // namespace

void shake_screen_x(BgStep& s) {
    s.screen.scx = shaken(s.effect);
}

void shake_screen_y(BgStep& s) {
    s.screen.scy = shaken(s.effect);
}

void rollout(BgStep& s) {
    const std::uint8_t amount = shaken(s.effect);
    // The negative half of the shake is flattened to 0, so the picture rises but does not sink.
    // Objects do not follow the background's scroll, so the first one is moved by the same amount.
    s.screen.scy = amount < 128 ? amount : 0;
    s.stage.objects.first().y_offset = static_cast<std::uint8_t>(-s.screen.scy);
}

void tackle(BgStep& s) {
    if (!starts_lunge(s, -2)) {
        lunge(s, 1, 2);
    }
}

void body_slam(BgStep& s) {
    if (!starts_lunge(s, -2, 45)) {
        lunge(s, 1, 2);
    }
}

// The speed has the opposite sign to that of tackle(), so the picture first moves the other way.
void beta_pursuit(BgStep& s) {
    if (!starts_lunge(s, 2)) {
        lunge(s, 1, 2);
    }
}

void vital_throw(BgStep& s) {
    // In stage 2 the picture stays away until the script calls it back.
    if (!starts_lunge(s, 2)) {
        // With 3 as the return stage, stage 2 matches no branch of lunge(), which then leaves the
        // lines and the offset alone.
        lunge(s, 1, 3);
    }
}

void wobble_mon(BgStep& s) {
    if (takes_picture(s)) {
        s.effect.param = 0;
    } else if (s.effect.stage != 1) {
        s.release_lines();
    } else {
        s.screen.fill_window(s.sine(s.effect.param, 8));
        s.effect.param += 4;
    }
}

void flail(BgStep& s) {
    AnimBgEffect& effect = s.effect;
    if (takes_picture(s)) {
        effect.turn = effect.param = 0;
    } else if (effect.stage != 1) {
        s.release_lines();
    } else {
        // Adds a small swing to a large one. Its angle, kept in turn, grows by 8 instead of 2, so
        // it goes four times as fast.
        s.screen.fill_window(s.sine(effect.param, 6) + s.sine(effect.turn, 2));
        effect.turn += 8;
        effect.param += 2;
    }
}

void vibrate_mon(BgStep& s) {
    AnimBgEffect& effect = s.effect;
    if (takes_picture(s)) {
        effect.turn = 1;
        effect.param = 32;
    } else if (effect.param == 0) {
        s.release_lines();
    } else if (effect.param-- % 2 == 0) {
        // The test uses the value before the decrement: 32, 30 and so on down to 2 flip the sign,
        // which makes 16 flips in 32 frames. In the odd frames the lines keep their offset.
        effect.turn = static_cast<std::uint8_t>(-effect.turn);
        s.screen.fill_window(effect.turn);
    }
}

void wobble_player(BgStep& s) {
    AnimBgEffect& effect = s.effect;
    if (takes_picture(s)) {
        // Replaces the window that takes_picture() has just set up, so this has to come after it.
        s.screen.first_line = 0;
        s.screen.end_line = 55;
        effect.param = 0;
    } else if (effect.stage != 1 || effect.param >= 64) {
        s.release_lines();
    } else {
        s.screen.fill_window(s.sine(effect.param, 6));
        // Steps of 2 reach 64 after 32 frames, and the effect then ends even if the script has not
        // moved the stage.
        effect.param += 2;
    }
}

void wobble_screen(BgStep& s) {
    // From 64 on the scroll is held at 0 and param stands still. The effect is not ended here, so
    // it lasts until something else ends it.
    const bool sways = s.effect.param < 64;
    s.screen.scx = sways ? s.sine(s.effect.param, 6) : 0;
    s.effect.param += sways ? 2 : 0;
}

} // namespace tavrel::BgRoutines
