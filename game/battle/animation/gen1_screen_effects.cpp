/*
 * Builds the lists of steps for effects that change the background's palette, scroll the screen,
 * or move, hide and scale a picture. Nothing is shown here: each function works out a whole effect
 * in advance, and whoever plays the steps applies them in order. special_effect() first translates
 * numbers that mean another effect on the foe, then looks in the tables of palettes and slides,
 * then in its own cases, and hands what is left to sprite_effect(). A step's values are absolute,
 * so an effect that should leave no trace has to end by setting them back.
 */
#include <algorithm>
#include <iterator>

#include "game/battle/animation/gen1_anim_steps.h"
#include "game/core/handheld.h"

namespace tavrel::Gen1AnimEffects {

namespace {

// A palette holds two bits for each of four colours, the first in the lowest bits. 27 is binary 00
// 01 10 11, so colour 0 gets shade 3 and colour 3 gets shade 0.
constexpr int IDENTITY = Gen2BattleAnimBackground::IDENTITY, INVERTED = 27, ALL_WHITE = 0;

/// Effects that are others, done to the foe.
constexpr std::pair<int, int> ON_THE_FOE[] = {
    {219, 244}, {220, 221}, {222, 243}, {223, 239}, {224, 245}};

// Effect number and background palette. The palette stays until another step sets one.
constexpr std::pair<int, int> PALETTES[] = {{253, 111}, {252, IDENTITY}, {249, 244}, {240, 144}};

// The distance is per step, downward if positive; sideways it counts towards the picture's own
// edge. 244 makes 8 steps of 8 pixels, 3 frames each: 64 pixels in 24 frames.
struct Slide {
    int effect, steps, pixels, frames;
    bool sideways, hides;
};
// An index into SLIDES, used by bounce(), so the order of the entries matters.
constexpr int SLIDE_DOWN = 1;
constexpr Slide SLIDES[] = {
    {247, 7, -8, 2, false, false}, {246, 7, 8, 3, false, true}, {244, 8, 8, 3, true, true},
    {229, 4, 8, 4, true, false},   {233, 2, 8, 8, false, true},
};

/// Sideways, a picture goes towards the edge of its own side.
int outward(const Gen1AnimMoment& moment, bool foe) {
    return moment.side(foe) == Side::PLAYER ? -1 : 1;
}

void add(Gen1AnimSteps& steps, const Gen1AnimSteps& more) {
    steps.insert(steps.end(), more.begin(), more.end());
}

Gen1AnimSteps slide(const Gen1AnimMoment& moment, const Slide& way, bool foe) {
    Gen1AnimSteps steps;
    for (int i = 1; i <= way.steps; ++i) {
        // Measured from the picture's place, not from the step before: 247 gives -8, -16 and so on
        // to -56.
        const int pixels = i * way.pixels;
        steps.push_back({.frames = way.frames,
                         .foe = foe,
                         .shift = way.sideways ? TileCell{pixels * outward(moment, foe), 0}
                                               : TileCell{0, pixels}});
    }
    if (way.hides) {
        steps.push_back({.foe = foe, .visible = false});
    }
    return steps;
}

// Three passes through 12 palettes at 2, 1 and 1 frames take 48 frames.
Gen1AnimSteps long_flash() {
    static constexpr int COLORS[] = {47, 63, 255, 63, 47, 27, 6, 1, 0, 1, 6, 27};
    Gen1AnimSteps steps;
    for (const int frames : {2, 1, 1}) {
        for (const int color : COLORS) {
            steps.push_back({.frames = frames, .bgp = color});
        }
    }
    steps.push_back({.bgp = IDENTITY});
    return steps;
}

Gen1AnimSteps slow_shake(int width) {
    Gen1AnimSteps steps;
    for (int step = 0; step < 4 * width; ++step) {
        // With width 3 the offsets run -1, -2, -3, -2, -1, 0, twice over. Both rounds end at 0, so
        // no step is needed to set the scroll back.
        const int out = step % (2 * width);
        steps.push_back({.frames = 2, .scx = out < width ? -(out + 1) : -(2 * width - out - 1)});
    }
    return steps;
}

Gen1AnimSteps blink(bool foe) {
    Gen1AnimSteps steps;
    for (int half = 0; half < 12; ++half) {
        // Even halves hide the picture and odd ones show it; an even number of halves leaves it
        // visible at the end.
        steps.push_back({.frames = 5, .foe = foe, .visible = half % 2 != 0});
    }
    return steps;
}

Gen1AnimSteps wavy_screen() {
    Gen1AnimSteps steps;
    for (int phase = 0; phase < 255; ++phase) {
        steps.push_back({.frames = 1, .wavy = phase});
    }
    steps.push_back({.wavy = -1});
    return steps;
}

/// The enemy's status trembles.
Gen1AnimSteps shake_status() {
    Gen1AnimSteps steps;
    for (int half = 0; half < 16; ++half) {
        steps.push_back({.frames = 2, .rows = half % 2 == 0 ? 2 : -2});
    }
    steps.push_back({.rows = 0});
    return steps;
}

Gen1AnimSteps shake_back_and_forth(bool foe) {
    Gen1AnimSteps steps;
    for (int half = 0; half < 32; ++half) {
        steps.push_back(
            {.frames = 3, .foe = foe, .shift = TileCell{half % 2 == 0 ? -TILE : TILE, 0}});
    }
    // The picture ends up hidden and needs a later step to show it.
    steps.push_back({.foe = foe, .visible = false, .shift = TileCell{}});
    return steps;
}

Gen1AnimSteps squish(bool foe) {
    Gen1AnimSteps steps;
    constexpr int STEPS = 8;
    for (int step = 1; step <= STEPS; ++step) {
        // The scale falls from 7/8 to 0 while the direction changes with every step.
        steps.push_back({.frames = 3,
                         .foe = foe,
                         .squish = step % 2 == 0,
                         .scale = 1 - static_cast<double>(step) / STEPS});
    }
    // The picture is hidden before its scale returns to 1, since fields are applied in their
    // order; so the full size doesn't flash up.
    steps.push_back({.foe = foe, .visible = false, .scale = 1});
    return steps;
}

Gen1AnimSteps bounce(const Gen1AnimMoment& moment, bool foe) {
    // Hidden after the first time, so only one fall is seen.
    Gen1AnimSteps steps;
    // Each slide takes 7 steps of 3 frames, so all five last 105 frames, though the picture is
    // gone after 21.
    for (int time = 0; time < 5; ++time) {
        add(steps, slide(moment, SLIDES[SLIDE_DOWN], foe));
    }
    steps.push_back({.foe = foe, .visible = true, .shift = TileCell{}});
    return steps;
}

} // namespace

// Ends with the palette that the scene had when the steps were built, not with IDENTITY, so a
// palette set by an earlier effect survives the flash.
Gen1AnimSteps dark_flash(const Gen1AnimMoment& moment) {
    return {{.frames = 2, .bgp = INVERTED},
            {.frames = 2, .bgp = ALL_WHITE},
            {.bgp = moment.scene.background.bgp}};
}

Gen1AnimSteps shake_screen(int width, bool vertical) {
    Gen1AnimSteps steps;
    const auto move = [&](int frames, int offset) {
        Gen1AnimStep step{.frames = frames};
        (vertical ? step.scy : step.scx) = offset;
        steps.push_back(std::move(step));
    };
    // The XOR switches between 0 and the current width, which shrinks by 1 each round. Width 2,
    // sideways, gives -2 for 5 frames, 0 for 4, 0 for 5, -1 for 4, and then the closing 0. A width
    // of 0 leaves just that last step.
    for (int offset = 0; width > 0; offset = --width) {
        offset ^= width;
        move(vertical ? 3 : 5, -offset);
        offset ^= width;
        move(vertical ? 3 : 4, -offset);
    }
    move(0, 0);
    return steps;
}

Gen1AnimSteps applying(int type) {
    switch (type) {
        case 1:
            return shake_screen(8, true);
        case 2:
            return shake_screen(8);
        case 3:
            return slow_shake(6);
        case 4:
            return blink(true);
        case 5:
            return shake_screen(2);
        case 6:
            return slow_shake(3);
        default:
            return {};
    }
}

Gen1AnimSteps special_effect(const Gen1AnimMoment& moment, int effect) {
    const auto* other = std::ranges::find(ON_THE_FOE, effect, &std::pair<int, int>::first);
    const bool foe = other != std::end(ON_THE_FOE);
    // The translation has to come before the lookups: 219 becomes 244 with foe set, which SLIDES
    // then turns into a slide towards the foe's edge.
    effect = foe ? other->second : effect;
    if (const auto* palette = std::ranges::find(PALETTES, effect, &std::pair<int, int>::first);
        palette != std::end(PALETTES)) {
        return {{.bgp = palette->second}};
    }
    if (const auto* way = std::ranges::find(SLIDES, effect, &Slide::effect);
        way != std::end(SLIDES)) {
        return slide(moment, *way, foe);
    }
    // Shows the picture in its place; the cases for the doll and the small picture add their
    // change to it.
    const Gen1AnimStep home{.foe = foe, .visible = true, .shift = TileCell{}};
    switch (effect) {
        case 216:
            return wavy_screen();
        case 217: {
            Gen1AnimStep doll = home;
            doll.substitute = true;
            return {doll};
        }
        case 218:
            return shake_back_and_forth(foe);
        case 221:
        case 232:
        case 241:
        case 245:
            return {home};
        case 225:
            return {{.frames = 10}};
        case 227:
        case 228:
            return shake_status();
        case 234: {
            Gen1AnimStep small = home;
            small.minimize = true;
            return {small};
        }
        case 235:
            return bounce(moment, foe);
        case 238:
            return squish(foe);
        case 239:
            return {{.foe = foe, .visible = false}};
        case 242:
            // Away from its own edge, so the player's picture moves a tile to the right. It stays
            // there, as no step takes it back.
            return {{.frames = 3, .foe = foe, .shift = TileCell{-TILE * outward(moment, foe), 0}}};
        case 243:
            return blink(foe);
        case 248:
            return long_flash();
        case 251:
            return shake_screen(8);
        case 254:
            return dark_flash(moment);
        default:
            return sprite_effect(moment, effect);
    }
}

} // namespace tavrel::Gen1AnimEffects
