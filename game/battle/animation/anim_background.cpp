/*
 * Holds the scroll values, line tables and palettes that a running animation changes. Effects
 * write to backup within a window of lines, push_lines moves the result to lines, and
 * scrolled_lines and window_offset read it from there for drawing. Palette registers work in a
 * similar way: a new value reaches the maps when request_palettes finds that it differs from the
 * one applied last.
 */
#include "game/battle/animation/anim_background.h"

#include <algorithm>

namespace tavrel {

namespace {

constexpr int SHOWN_CLEARED = 153, BACKUP_CLEARED = 145;
constexpr int PLAYER_TOP = 45; ///< first line of the player's half

} // namespace

Gen2BattleAnimBackground::Gen2BattleAnimBackground() {
    bg_palette_maps.fill(IDENTITY);
    ob_palette_maps.fill(IDENTITY);
}

void Gen2BattleAnimBackground::set_lines(int value) {
    std::fill_n(lines.begin(), SHOWN_CLEARED, static_cast<std::uint8_t>(value));
    std::fill_n(backup.begin(), BACKUP_CLEARED, static_cast<std::uint8_t>(value));
}

void Gen2BattleAnimBackground::fill_window(int value) {
    std::uint8_t line = first_line;
    // Testing after the write makes equal bounds fill all 256 lines. The byte wraps, so a window
    // from 250 to 4 covers ten lines.
    do {
        backup[line++] = static_cast<std::uint8_t>(value);
    } while (line != end_line);
}

void Gen2BattleAnimBackground::sink_window(int depth) {
    // Both counts are bytes that are tested after the first line, so 0 means 256 lines.
    std::uint8_t line = first_line;
    std::uint8_t hidden = static_cast<std::uint8_t>(depth),
                 shown = static_cast<std::uint8_t>(window_length() - depth);
    const std::uint8_t moved = static_cast<std::uint8_t>(255 - hidden);
    do {
        backup[line++] = OFF_SCREEN;
    } while (--hidden != 0);
    do {
        backup[line++] = moved;
    } while (--shown != 0);
}

void Gen2BattleAnimBackground::push_lines() {
    if (line_register != NO_REGISTER) {
        // The first line is drawn before any prepared value can take hold, so it keeps the
        // register's own. backup[0] then lands in lines[1].
        lines[0] = line_register == SCX ? scx : line_register == SCY ? scy : bgp;
        std::copy_n(backup.begin(), SCREEN_LINES - 1, lines.begin() + 1);
    }
}

void Gen2BattleAnimBackground::request_palettes() {
    // Comparing with the applied value lets colours from set_battler_palettes last until the
    // register itself changes.
    if (bgp != applied_bgp_) {
        set_bg_palettes(bgp);
    }
    if (obp0 != applied_obp0_) {
        set_ob_palettes(obp0);
    }
}

void Gen2BattleAnimBackground::set_bg_palettes(int value) {
    applied_bgp_ = static_cast<std::uint8_t>(value);
    std::fill_n(bg_palette_maps.begin(), 7, applied_bgp_);
    std::fill_n(ob_palette_maps.begin(), 2, applied_bgp_);
}

void Gen2BattleAnimBackground::set_ob_palettes(int value) {
    applied_obp0_ = static_cast<std::uint8_t>(value);
    std::fill_n(ob_palette_maps.begin() + 2, 2, applied_obp0_);
}

void Gen2BattleAnimBackground::set_battler_palettes(Side side, int value) {
    const bool player = side == Side::PLAYER;
    // The two numberings are crossed: the player has background palette 0 but object palette 1.
    bg_palette_maps[player ? 0 : 1] = static_cast<std::uint8_t>(value);
    ob_palette_maps[player ? 1 : 0] = static_cast<std::uint8_t>(value);
}

void Gen2BattleAnimBackground::reset_lines() {
    first_line = end_line = 0;
    set_lines(0);
    line_register = NO_REGISTER;
}

void Gen2BattleAnimBackground::reset_video() {
    applied_bgp_ = bgp = obp1 = IDENTITY;
    reset_lines();
}

std::vector<int> Gen2BattleAnimBackground::scrolled_lines(int scroll_register) const {
    if (line_register == scroll_register) {
        return {lines.begin(), lines.begin() + SCREEN_LINES};
    }
    const std::uint8_t scroll = scroll_register == SCX ? scx : scy;
    return scroll == 0 ? std::vector<int>() : std::vector<int>(SCREEN_LINES, scroll);
}

PointF Gen2BattleAnimBackground::window_offset(Side side) const {
    const bool sideways = line_register == SCX;
    if ((!sideways && line_register != SCY) ||
        side != (first_line >= PLAYER_TOP ? Side::PLAYER : Side::ENEMY)) {
        return {};
    }
    int total = 0, counted = 0;
    for (int i = 0; i < window_length(); ++i) {
        // One further on, because push_lines has moved each prepared line down by one.
        const std::uint8_t line = static_cast<std::uint8_t>(first_line + i + 1);
        if (line < SCREEN_LINES && lines[line] != OFF_SCREEN) {
            // Read as signed, so 250 counts as -6.
            total += static_cast<std::int8_t>(lines[line]) - (sideways ? scx : scy);
            ++counted;
        }
    }
    if (counted == 0) {
        return {};
    }
    // Scrolling moves the view, and the picture goes the other way: an average of 4 shifts it by
    // -4.
    const double offset = -static_cast<double>(total) / counted;
    return sideways ? PointF{offset, 0} : PointF{0, offset};
}

} // namespace tavrel
