/*
 * Changes the palettes of the screen or of one battler's picture over several frames, for effects
 * that flash, fade or cycle. The routines pair a list of palette bytes with one of the helpers,
 * which take one step per call and keep their place in the effect's own fields. What `stage`,
 * `turn` and `param` mean therefore depends on the helper: a wait or a phase, a speed or a side, a
 * count or a place in the list. A list that closes with AGAIN runs until something else stops the
 * effect.
 */
#include "game/battle/animation/bg_routine.h"

namespace tavrel::BgRoutines {

namespace {

using Palettes = std::span<const int>;

constexpr int IDENTITY = Gen2BattleAnimBackground::IDENTITY;

/// Where a list ends for good or begins again.
constexpr int END = 255, AGAIN = 254;

// flash() picks from this pair by the lowest bit of its count and does not look for an end mark,
// so both entries are needed.
constexpr int INVERTED[] = {IDENTITY, 27};
constexpr int ALL_WHITE[] = {IDENTITY, 0};
constexpr int WHITE_HUES[] = {IDENTITY, 224, 208, END};
constexpr int BLACK_HUES[] = {IDENTITY, 244, 248, END};
constexpr int ALTERNATE_HUES[] = {IDENTITY, 248, 252, 248, IDENTITY, 144, 64, 144, AGAIN};
constexpr int GRAY_YELLOW[] = {IDENTITY, 144, AGAIN};
constexpr int MID_GRAY_YELLOW[] = {IDENTITY, 216, AGAIN};
constexpr int BG_INVERTED[] = {27, 99, 135, AGAIN};
constexpr int RAPID_FLASH[] = {IDENTITY, 108, AGAIN};
constexpr int TO_LIGHT[] = {IDENTITY, 144, 64, END};
constexpr int TO_BLACK[] = {IDENTITY, 248, 252, END};
constexpr int TO_LIGHT_REPEATING[] = {IDENTITY, 144, 64, 144, AGAIN};
constexpr int TO_BLACK_REPEATING[] = {IDENTITY, 248, 252, 248, AGAIN};
constexpr int FLASH_MON[] = {IDENTITY, 252, IDENTITY, 0, AGAIN};
constexpr int TO_WHITE_AND_BACK[] = {IDENTITY, 144, 64, 0, 0, 0,  0,   0,        0,
                                     0,        0,   0,  0, 0, 64, 144, IDENTITY, END};
constexpr int FROM_WHITE[] = {0, 64, 144, IDENTITY, END};

/// The palette at a place of the list, or END.
int palette_at(AnimBgEffect& effect, Palettes list, int place) {
    // A place past the list counts as END, so a list without a mark stops instead of being read
    // out of bounds.
    const int palette =
        static_cast<std::size_t>(place) < list.size() ? list[static_cast<std::size_t>(place)] : END;
    if (palette == AGAIN) {
        // The first palette is returned with the place at 0, so next_palette() gives it once more
        // on its next call: a list of A and B runs A, B, A, A, B.
        effect.param = 0;
        return list[0];
    }
    return palette;
}

int next_palette(AnimBgEffect& effect, Palettes list) {
    // Advanced before the lookup, because palette_at() may set it back to 0 and that must not be
    // undone.
    const int place = effect.param++;
    return palette_at(effect, list, place);
}

/// Each palette is held as long as the turn byte says.
int held_palette(AnimBgEffect& effect, Palettes list) {
    // The place was already advanced when the wait began, so waiting frames show the coming
    // palette. With turn 2 the first palette lasts one frame and the second three: two waiting
    // frames and the one that reloads the wait.
    if (effect.stage != 0) {
        --effect.stage;
        return palette_at(effect, list, effect.param);
    }
    effect.stage = effect.turn;
    return next_palette(effect, list);
}

// Switches between two palettes `param` times, turn + 1 frames apart. The count is lowered before
// its lowest bit chooses, so the last switch takes list[0]: param 3 gives 2, 1, 0 and so list[0],
// list[1], list[0].
void flash(BgStep& s, Palettes list) {
    AnimBgEffect& effect = s.effect;
    if (effect.stage != 0) {
        --effect.stage;
        return;
    }
    effect.stage = effect.turn;
    if (effect.param == 0) {
        effect.end();
        return;
    }
    --effect.param;
    s.screen.bgp = static_cast<std::uint8_t>(list[effect.param & 1]);
}

void hues(BgStep& s, Palettes list) {
    const int palette = held_palette(s.effect, list);
    if (palette == END) {
        s.effect.end();
    } else {
        s.screen.bgp = static_cast<std::uint8_t>(palette);
    }
}

/// One battler's picture goes through a list of palettes, at a speed that the script gives, until
/// the script moves the stage on.
void fade(BgStep& s, Palettes list) {
    AnimBgEffect& effect = s.effect;
    if (effect.stage == 0) {
        // side() reads turn, which the next line overwrites with the speed. From here on the stage
        // holds the side: 1 and 2 are the player, 3 and 4 the enemy, and an even one means that
        // the script wants the end.
        effect.stage = s.side() == Side::PLAYER ? 1 : 3;
        effect.turn = effect.param;
        effect.param = 0;
        return;
    }
    const Side side = effect.stage <= 2 ? Side::PLAYER : Side::ENEMY;
    if (effect.stage % 2 == 0) {
        s.screen.set_battler_palettes(side, IDENTITY);
        effect.end();
    } else if ((effect.turn & 15) != 0) {
        --effect.turn;
    } else {
        // The low half of turn counts frames and the high half reloads it. A speed of 32 becomes
        // 34, then 33 and 32, so the palette changes every third frame.
        effect.turn |= effect.turn >> 4;
        const int palette = next_palette(effect, list);
        if (palette == END) {
            --effect.param; // the last palette stays
        } else {
            s.screen.set_battler_palettes(side, palette);
        }
    }
}

} // namespace

void flash_inverted(BgStep& s) {
    flash(s, INVERTED);
}

void flash_white(BgStep& s) {
    flash(s, ALL_WHITE);
}

void white_hues(BgStep& s) {
    hues(s, WHITE_HUES);
}

void black_hues(BgStep& s) {
    hues(s, BLACK_HUES);
}

void alternate_hues(BgStep& s) {
    hues(s, ALTERNATE_HUES);
    s.screen.obp1 = s.screen.bgp;
}

// The lists of the three cycles must close with AGAIN; an END would be stored as palette 255,
// since nothing here tests for it.
void cycle_ob_pals(BgStep& s) {
    s.screen.obp0 = static_cast<std::uint8_t>(held_palette(s.effect, GRAY_YELLOW));
}

void cycle_mid_ob_pals(BgStep& s) {
    s.screen.obp0 = static_cast<std::uint8_t>(held_palette(s.effect, MID_GRAY_YELLOW));
}

void cycle_bg_pals(BgStep& s) {
    s.screen.bgp = static_cast<std::uint8_t>(held_palette(s.effect, BG_INVERTED));
}

void rapid_flash(BgStep& s) {
    fade(s, RAPID_FLASH);
}

void fade_to_light(BgStep& s) {
    fade(s, TO_LIGHT);
}

void fade_to_black(BgStep& s) {
    fade(s, TO_BLACK);
}

void fade_to_light_repeating(BgStep& s) {
    fade(s, TO_LIGHT_REPEATING);
}

void fade_to_black_repeating(BgStep& s) {
    fade(s, TO_BLACK_REPEATING);
}

void light_dark_repeating(BgStep& s) {
    fade(s, ALTERNATE_HUES);
}

void flash_mon_repeating(BgStep& s) {
    fade(s, FLASH_MON);
}

void fade_to_white_and_back(BgStep& s) {
    fade(s, TO_WHITE_AND_BACK);
}

void fade_from_white(BgStep& s) {
    fade(s, FROM_WHITE);
}

// Darkens the picture of side() and lightens the other, moving one place in both lists per eight
// frames, so a round takes 32. Frame 16 takes entry 2, which is 252 and 64. The turn byte is left
// alone, which keeps side() valid in later frames.
void fade_mons_to_black(BgStep& s) {
    static constexpr int DARKER[] = {IDENTITY, 248, 252, 248};
    static constexpr int LIGHTER[] = {IDENTITY, 144, 64, 144};
    AnimBgEffect& effect = s.effect;
    if (effect.stage == 0) {
        effect.stage = 1;
        effect.param = 0;
    } else if (effect.stage == 1) {
        const int frame = effect.param++;
        if (frame % 8 == 0) {
            s.screen.set_battler_palettes(s.side(), DARKER[frame / 8 % 4]);
            s.screen.set_battler_palettes(opponent_of(s.side()), LIGHTER[frame / 8 % 4]);
        }
    } else {
        // Reached when the stage has been moved past 1 from outside.
        for (const Side side : SIDES) {
            s.screen.set_battler_palettes(side, IDENTITY);
        }
        effect.end();
    }
}

} // namespace tavrel::BgRoutines
