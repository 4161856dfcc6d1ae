/*
 * Effects that bend, sink or shade a picture by giving each screen line its own value for one
 * video register, mostly a scroll position. An effect's first frame, at stage 0, claims a window
 * of lines and often fills it; later frames change the values in the backup lines. Stage 1 is
 * usually the running state, and a later stage, often set by the script, leads to release_lines().
 * Turn and param serve as depth, angle, height or counter, differently in each effect.
 */
#include <algorithm>
#include <iterator>

#include "game/battle/animation/bg_routine.h"

namespace tavrel::BgRoutines {

namespace {

using Screen = BgStep::Screen;
constexpr int SCX = Screen::SCX, SCY = Screen::SCY;

/// The first frame of an effect: the lines of one picture become its own.
bool takes_picture(BgStep& s, int line_register, int player_top = 47, int more_lines = 0) {
    if (s.effect.stage != 0) {
        return false;
    }
    // Moved on at once, so that this returns true a single time and callers can do their setup
    // behind it.
    s.effect.stage = 1;
    s.screen.set_lines(0);
    s.take_lines(line_register, player_top);
    // Only after take_lines(), which sets the end anew.
    s.screen.end_line += more_lines;
    return true;
}

/// The same for lines from the top of the screen.
bool takes_screen(BgStep& s, int line_register, int lines) {
    if (!takes_picture(s, line_register)) {
        return false;
    }
    // The window that was chosen by side is replaced, so both sides get the same lines.
    s.screen.first_line = 0;
    s.screen.end_line = static_cast<std::uint8_t>(lines);
    return true;
}

/// A wave through the lines of the window.
void deform(BgStep& s, int height, int step) {
    for (int line = 0; line < 128; ++line) {
        if (line > s.screen.first_line && line <= s.screen.end_line) {
            // The angle depends on the line's number on the screen, not on its place in the
            // window. The first line itself is left out, the end line is included.
            s.screen.backup[static_cast<std::size_t>(line)] = s.sine(line * step, height);
        }
    }
}

/// The wave moves up by a line.
void roll(Screen& screen) {
    const int length = screen.window_length();
    if (length == 0) {
        return;
    }
    // Kept because the loop overwrites it first. It comes back at the end line, so the wave runs
    // on without being calculated again.
    const std::uint8_t first = screen.backup[screen.first_line];
    for (int i = 0; i < length; ++i) {
        const std::uint8_t line = static_cast<std::uint8_t>(screen.first_line + i);
        screen.backup[line] = screen.backup[static_cast<std::uint8_t>(line + 1)];
    }
    screen.backup[screen.end_line] = first;
}

void roll_or_release(BgStep& s) {
    if (s.effect.stage == 1) {
        roll(s.screen);
    } else {
        s.release_lines();
    }
}

/// Every other line goes the other way. The count is a byte that is tested at its end.
void spread_lines(Screen& screen, int spread) {
    std::uint8_t line = screen.first_line,
                 pairs = static_cast<std::uint8_t>(screen.window_length() / 2);
    do {
        screen.backup[line++] = static_cast<std::uint8_t>(spread);
        screen.backup[line++] = static_cast<std::uint8_t>(-spread);
    } while (--pairs != 0);
    if (screen.window_length() % 2 != 0) {
        screen.backup[line] = static_cast<std::uint8_t>(spread);
    }
}

void dig_step(BgStep& s) {
    std::uint8_t& depth = s.effect.turn;
    // Once the depth has passed the window, the picture stays sunk until the script moves the
    // stage on.
    if (static_cast<std::uint8_t>(s.screen.window_length() - 1) < depth) {
        return;
    }
    // The depth runs 2, 4, 6, 8, so every fourth step leads to a rest. This step is still carried
    // out.
    if (depth % 8 == 0) {
        s.effect.stage = 1; // a rest
    }
    s.screen.sink_window(depth);
    depth += 2;
}

void fill_every_other_line(Screen& screen, int value) {
    std::uint8_t line = screen.first_line,
                 count = static_cast<std::uint8_t>(screen.window_length() / 2);
    do {
        screen.backup[line] = static_cast<std::uint8_t>(value);
        line += 2;
    } while (--count != 0);
}

} // namespace

void surf(BgStep& s) {
    // The wave itself is an object, which also chooses the lines. The sea behind it lies still.
    if (s.effect.stage == 2) {
        s.release_lines();
        return;
    }
    // Only stage 0 is moved on; a stage that the script has set stays.
    s.effect.stage += s.effect.stage == 0 ? 1 : 0;
    if (s.screen.line_register != Screen::NO_REGISTER) {
        std::fill_n(s.screen.backup.begin(), 95, 0);
    }
}

void whirlpool(BgStep& s) {
    if (takes_screen(s, SCY, 94)) {
        deform(s, 2, 2);
    } else {
        roll_or_release(s);
    }
}

void teleport(BgStep& s) {
    if (takes_picture(s, SCX)) {
        deform(s, 6, 5);
    } else {
        roll_or_release(s);
    }
}

void night_shade(BgStep& s) {
    if (takes_picture(s, SCY)) {
        // The parameter sets how quickly the angle changes from line to line. It is read here
        // only; later frames just roll the finished wave.
        deform(s, 2, s.effect.param);
    } else {
        roll_or_release(s);
    }
}

void psychic(BgStep& s) {
    if (takes_screen(s, SCX, 95)) {
        deform(s, 6, 5);
        // From here on the parameter counts frames, and the wave rolls in every fourth. The count
        // wraps at 256, a multiple of 4, so the rhythm holds.
        s.effect.param = 0;
    } else if (s.effect.stage != 1 || s.effect.param++ % 4 == 0) {
        roll_or_release(s);
    }
}

void double_team(BgStep& s) {
    AnimBgEffect& effect = s.effect;
    if (takes_picture(s, SCX, 47, 1)) {
        effect.turn = 0;
        return;
    }
    switch (effect.stage) {
        case 1:
            // The halves part by one more in each frame until 16, where the swaying begins.
            if (effect.param >= 16) {
                effect.stage = 2;
            } else {
                spread_lines(s.screen, effect.param++);
            }
            break;
        case 2:
            // Sways around the spread that was reached, while turn serves as the angle.
            spread_lines(s.screen, s.sine(effect.turn, 2) + effect.param);
            effect.turn += 4;
            break;
        case 3:
            // The spread of 0 is still drawn, then the byte wraps to 255 and ends the closing.
            // Stage 4 only waits, with the lines together again.
            if (effect.param == 255) {
                effect.stage = 4;
            } else {
                spread_lines(s.screen, effect.param--);
            }
            break;
        case 5:
            s.release_lines();
            break;
        default:
            break;
    }
}

void acid_armor(BgStep& s) {
    auto& lines = s.screen.backup;
    // Read before the window is taken, so in the first frame these are old values; that is why the
    // setup below asks the screen again.
    const std::uint8_t last = s.screen.end_line, above = static_cast<std::uint8_t>(last - 1);
    if (takes_picture(s, SCY)) {
        deform(s, 2, s.effect.param);
        lines[s.screen.end_line] = lines[static_cast<std::uint8_t>(s.screen.end_line - 1)] = 0;
        return;
    }
    if (s.effect.stage != 1) {
        s.release_lines();
        return;
    }
    // From the bottom up, so each line gets the old value of the one above. With a line off the
    // screen entering at the top in each frame, the picture melts downwards.
    for (std::uint8_t line = last; line != s.screen.first_line; --line) {
        lines[line] = lines[static_cast<std::uint8_t>(line - 1)];
    }
    lines[s.screen.first_line] = Screen::OFF_SCREEN;
    // A scroll value at the bottom would show what lies below the window. One line above the end,
    // a value of 1 still reaches only the end line, so it may stay there.
    if (lines[last] != Screen::OFF_SCREEN) {
        lines[last] = 0;
    }
    if (lines[above] >= 2 && lines[above] != Screen::OFF_SCREEN) {
        lines[above] = 0;
    }
}

void withdraw(BgStep& s) {
    AnimBgEffect& effect = s.effect;
    if (takes_picture(s, SCY, 47, 1)) {
        effect.turn = 1;
    } else if (effect.stage != 1) {
        s.release_lines();
    } else if (effect.turn < (effect.param & 63)) {
        s.screen.sink_window(effect.turn);
        effect.turn += effect.param >> 6;
    }
}

void bounce_down(BgStep& s) {
    AnimBgEffect& effect = s.effect;
    if (takes_picture(s, SCY, s.stage.tables.third_edition ? 45 : 47, 1)) {
        effect.turn = 1;
        effect.param = 32;
    } else if (effect.stage != 1) {
        s.release_lines();
    } else {
        // Adding 16 keeps the swinging cosine from giving a negative depth, and the 1 keeps the
        // picture sunk by at least a line.
        s.screen.sink_window(1 + static_cast<std::uint8_t>(s.cosine(effect.param, 16) + 16));
        effect.param += 2;
    }
}

void dig(BgStep& s) {
    AnimBgEffect& effect = s.effect;
    if (takes_picture(s, SCY, 47, 1)) {
        effect.turn = 2;
        effect.param = 0;
    } else if (effect.stage == 1 && effect.param != 0) {
        --effect.param;
    } else if (effect.stage <= 2) {
        // Coming from stage 1, the next rest is loaded already. Stage 2 then keeps digging until
        // dig_step() sets stage 1 again.
        effect.param = effect.stage == 1 ? 16 : effect.param;
        effect.stage = 2;
        dig_step(s);
    } else {
        s.release_lines();
    }
}

void wave_deform_mon(BgStep& s) {
    AnimBgEffect& effect = s.effect;
    if (takes_picture(s, SCX)) {
        return;
    }
    if (effect.stage == 1) {
        // The height grows by one in each frame and the wave of 31 then stays. When the script
        // moves the stage on, it shrinks from 32 to 1 and the lines are released.
        if (effect.param < 32) {
            deform(s, effect.param++, 4);
        }
    } else if (effect.param == 0) {
        s.release_lines();
    } else {
        deform(s, effect.param--, 4);
    }
}

void start_water(BgStep& s) {
    s.screen.set_lines(0);
    s.take_lines(SCY);
    // It ends at once but leaves the window in place, because water() works in it. end_water() has
    // to follow to give the lines back.
    s.effect.end();
}

void water(BgStep& s) {
    // A ripple spreads from one line, up and down.
    AnimBgEffect& effect = s.effect;
    Screen& screen = s.screen;
    const int reach = effect.turn;
    int angle = effect.param;
    effect.param += 4;
    if (reach >= 32) {
        // The ripple's lines are smoothed, but the window remains for another ripple.
        screen.set_lines(0);
        effect.end();
        return;
    }
    effect.turn += 2;
    // Stage is no stage here but the line, counted from the top of the window, where the ripple
    // begins.
    std::uint8_t down = static_cast<std::uint8_t>(screen.first_line + effect.stage), up = down;
    for (int i = 0; i < reach; ++i, angle += 4) {
        // The height is 3 while the reach is below 16 and 2 from there on, so the ripple flattens
        // as it spreads.
        const std::uint8_t value = s.sine(angle, 3 - (reach >> 4));
        // Each direction stops at its own edge of the window while the other goes on.
        if (screen.end_line >= down) {
            screen.backup[down++] = value;
        }
        if (screen.first_line < up) {
            screen.backup[up--] = value;
        }
    }
}

void end_water(BgStep& s) {
    s.release_lines();
}

void beta_send_out_1(BgStep& s) {
    static constexpr int PALETTES[] = {0, 64, 144, 228};
    AnimBgEffect& effect = s.effect;
    if (takes_picture(s, Screen::BGP, 47, 1)) {
        // The zeros from takes_picture() mean no shift for a scroll register, but they are a
        // palette here. The lines outside the window therefore need the normal one.
        s.screen.set_lines(Screen::IDENTITY);
        s.screen.fill_window(0);
        effect.param = 0;
        return;
    }
    if (effect.stage == 5) {
        s.screen.reset_video();
    }
    if (effect.stage != 2 && effect.stage != 3) {
        return;
    }
    // Eight frames for each palette, so a pass over the four takes 32 frames.
    const int step = effect.param++ / 8;
    if (step < static_cast<int>(std::size(PALETTES))) {
        fill_every_other_line(s.screen, PALETTES[step]);
        if (effect.stage == 3) {
            s.screen.backup[static_cast<std::uint8_t>(s.screen.end_line - 1)] =
                static_cast<std::uint8_t>(PALETTES[step]);
        }
    } else {
        effect.param = 0;
        // The second pass begins a line lower and so reaches the lines that the first one left
        // out.
        s.screen.first_line += effect.stage == 2 ? 1 : 0;
        ++effect.stage;
    }
}

void beta_send_out_2(BgStep& s) {
    AnimBgEffect& effect = s.effect;
    if (takes_picture(s, SCX)) {
        effect.turn = 64;
    } else if (effect.turn == 0) {
        s.release_lines();
    } else {
        // The number is both the height and the step of the wave. It is 8 for one frame, then 7
        // for eight frames and so on down to 0, so the wave calms down.
        const int height = effect.turn-- / 8 % 16;
        deform(s, height, height);
    }
}

} // namespace tavrel::BgRoutines
