/*
 * Plays the opening movie as a list of scene routines, run in the order of SCENES. Each frame
 * first moves the actors and then runs the current scene, which goes on by calling next, in the
 * same frame if it answers true. Scenes hand work on through counter_ and second_counter_: many
 * rely on the value that the one before left, so they can't be reordered alone. While delay_ runs,
 * both actors and scenes stand still. Loading, drawing and colours are the screen's part of the
 * same class.
 */
#include "game/world/cutscenes/belvan_corrith_intro.h"

#include "game/core/sound/gen2_sfx.h"
#include "game/gen2/layout/screens/cutscenes.h"

namespace tavrel {

namespace {

constexpr int OPENING_MUSIC = 82, FIRE_MUSIC = 83, SILENCE = 0;
// An order holds two bits for each shade, the lowest for shade 0, and they name the colour shown.
// 0xE4 gives each shade its own colour, 0x3F turns shades 0 to 2 into colour 3 and shade 3 into
// colour 0, and 0xFF makes all of them colour 3.
constexpr int PLAIN = 0xE4, SILHOUETTE = 0x3F, ALL_DARK = 0xFF, UNDER_WATER = 0xE0;
// Each step moves the shades towards colour 0: with 0x90 shades 0 to 3 show colours 0, 0, 1 and 2,
// with 0x00 all show colour 0. Repeated entries only hold a step for longer.
constexpr int FADE_WATER[] = {0xE4, 0xE4, 0x90, 0x40, 0x00};
constexpr int FADE_GRASS[] = {0xE4, 0xE4, 0xE4, 0xE4, 0xE4, 0x90, 0x40, 0x00};
constexpr int FADE_FIRE[] = {0xE4, 0x90, 0x40, 0x00};
constexpr int VORTAXEN_ORDERS[] = {0x6A, 0xA5, 0xE4};

constexpr Point CLAMRITS[] = {{56, 144}, {80, 112}, {120, 128}};
constexpr Point BUBBLES[] = {{48, 116}, {112, 148}, {80, 132}, {96, 120},
                             {32, 104}, {64, 136},  {17, 63},  {64, 240}};
constexpr Point SHOALS[][3] = {{{224, 232}, {0, 208}, {192, 0}},
                               {{240, 224}, {192, 248}, {224, 16}}};
constexpr Point LEFT_STARTER{8, 176}, RIGHT_STARTER{160, 176};
constexpr int FENNISA = 152, EMBRISK = 155, GNASHLET = 158;

} // namespace

const Gen2BelvanCorrithIntro::Scene Gen2BelvanCorrithIntro::SCENES[] = {
    &Gen2BelvanCorrithIntro::set_up_water,
    &Gen2BelvanCorrithIntro::clamrits,
    &Gen2BelvanCorrithIntro::rise_to_surface,
    &Gen2BelvanCorrithIntro::gondrave_surfs,
    &Gen2BelvanCorrithIntro::fade_water,
    &Gen2BelvanCorrithIntro::set_up_grass,
    &Gen2BelvanCorrithIntro::scroll_to_bawlinet,
    &Gen2BelvanCorrithIntro::zumbrel_attacks,
    &Gen2BelvanCorrithIntro::fade_grass,
    &Gen2BelvanCorrithIntro::set_up_fire,
    &Gen2BelvanCorrithIntro::scroll_to_vortaxen,
    &Gen2BelvanCorrithIntro::vortaxen_appears,
    &Gen2BelvanCorrithIntro::mouth_opens,
    &Gen2BelvanCorrithIntro::breathes_fire,
    &Gen2BelvanCorrithIntro::fireballs,
    &Gen2BelvanCorrithIntro::fade_fire,
    &Gen2BelvanCorrithIntro::end,
};

Gen2BelvanCorrithIntro::Gen2BelvanCorrithIntro(const GameData* data, Wave wave)
    : data_(data), actors_(wave) {
    for (std::size_t line = 0; line < swell_.size(); ++line) {
        swell_[line] = wave.sine(static_cast<int>(line), 4);
    }
}

void Gen2BelvanCorrithIntro::advance_frame() {
    if (finished_) {
        return;
    }
    ++frame_;
    if (delay_ > 0) {
        // The last scene leaves scene_ one past the list. This has to end the movie as the delay
        // runs out, or the next frame would read beyond SCENES.
        finished_ = --delay_ == 0 && scene_ == std::ssize(SCENES);
        return;
    }
    actors_.advance_frame();
    // The actors have moved once by now, however many scenes run in this frame; whoever is spawned
    // here first moves in a later one.
    for (bool at_once = true; at_once;) {
        const auto scene = SCENES[scene_]; // GCC's sanitizers lose a member called in place
        at_once = (this->*scene)();
    }
}

// The sea

bool Gen2BelvanCorrithIntro::set_up_water() {
    // Loading resets scrolling, actors and the second counter, so it has to come before the values
    // set below.
    load(Cutscene::WATER, "water", Gen2Layout::BC_INTRO_WATER_FIRST_ROW);
    scroll_x_ = 88;
    counter_ = 128;
    lines_differ_ = true;
    load_palettes("clamrit_gondrave");
    set_orders(PLAIN, UNDER_WATER);
    for (const Point at : CLAMRITS) {
        actors_.spawn(Object::CLAMRIT, at);
    }
    play_music(OPENING_MUSIC);
    delay_ = 9;
    return next();
}

bool Gen2BelvanCorrithIntro::clamrits() {
    constexpr int ROWS_TO_RISE = 16;
    move_lines();
    if (counter_ == 0) {
        counter_ = ROWS_TO_RISE;
        return next(true);
    }
    // The 128 frames give eight bubbles, at 112, 96 and so on down to 0, so the list is used from
    // its last entry to its first.
    if (--counter_ % 16 == 0) {
        actors_.spawn(Object::BUBBLE, BUBBLES[counter_ >> 4 & 7]);
    }
    return false;
}

bool Gen2BelvanCorrithIntro::rise_to_surface() {
    rise();
    if (!scroll_up()) {
        return false;
    }
    // The way up ends with scroll_y_ at 15; one more makes 16, the edge of a block, and hides the
    // row drawn last.
    lines_.fill(0);
    ++scroll_y_;
    return next(true);
}

// Chooses by counter_, the rows still to come, and is called before scroll_up changes it. A row
// lasts 32 frames, so a test for a multiple of 32 holds once in it.
void Gen2BelvanCorrithIntro::rise() {
    constexpr int SWELL_ENDS = 10, NEW_COLOURS = 9, GONDRAVE_COMES = 3;
    if (counter_ > SWELL_ENDS) {
        move_lines();
    } else if (counter_ == SWELL_ENDS) {
        lines_differ_ = false;
    } else if (counter_ == NEW_COLOURS) {
        if (second_counter_ % 32 == 0) {
            load_palettes("flundrel");
        }
    } else {
        // Within rows 8 to 6 a multiple of 64 comes twice, at 256 and 320. Cut to a byte these are
        // 0 and 64, which choose the first shoal and then the second.
        if (counter_ >= 6 && second_counter_ % 64 == 0) {
            for (const Point at : SHOALS[second_counter_ >> 6 & 1]) {
                actors_.spawn(Object::FLUNDREL, at);
            }
        } else if (counter_ == GONDRAVE_COMES) {
            if (second_counter_ % 32 == 0) {
                actors_.spawn(Object::GONDRAVE, {192, 128});
            }
            object_orders_.fill(PLAIN);
        }
        draw_waves();
    }
}

// The view goes up a pixel in every second frame, and the actors go down by as much to stay with
// the water. Answers true once the last row is drawn.
bool Gen2BelvanCorrithIntro::scroll_up() {
    if (++second_counter_ % 4 == 0) {
        --scroll_x_;
    }
    if (second_counter_ % 2 != 0) {
        return false;
    }
    ++actors_.offset_y;
    // Tested on the value before the step: at 0 a new row is needed at once, since 255 shows the
    // bottom of the map above the top line. After that it is 240, 224 and so on.
    if (scroll_y_-- % 16 == 0) {
        draw_row_above();
        --counter_;
    }
    return counter_ == 0;
}

bool Gen2BelvanCorrithIntro::gondrave_surfs() {
    if (actors_.cue) {
        counter_ = 0;
        return next(true);
    }
    if (++second_counter_ % 16 == 0) {
        scroll_x_ -= 2;
    }
    draw_waves();
    return false;
}

bool Gen2BelvanCorrithIntro::fade_water() {
    // Five steps of 16 frames. It needs counter_ to start at 0, which the scene before sees to.
    const int step = counter_++ / 16;
    if (step >= std::ssize(FADE_WATER)) {
        return next();
    }
    background_order_ = static_cast<std::uint8_t>(FADE_WATER[step]);
    draw_waves();
    scroll_x_ -= 2;
    return false;
}

// The grass

bool Gen2BelvanCorrithIntro::set_up_grass() {
    load(Cutscene::GRASS, "grass");
    scroll_x_ = 96;
    // Together with scroll_x_ this makes 256, and scrolling keeps the sum, so both reach 0 at
    // once. The singer at x 48 is therefore drawn at 208 first and at 48 in the end.
    actors_.offset_x = 160;
    load_palettes("bawlinet_zumbrel_bg", "bawlinet_zumbrel_ob");
    set_orders(PLAIN, PLAIN);
    actors_.spawn(Object::BAWLINET, {48, 112});
    return next();
}

bool Gen2BelvanCorrithIntro::scroll_to_bawlinet() {
    spawn_note();
    // It scrolls in three frames of four, so the 96 pixels take 128 frames.
    if (second_counter_++ % 4 == 0) {
        return false;
    }
    if (scroll_x_ != 0) {
        --scroll_x_;
        ++actors_.offset_x;
        return false;
    }
    // Long enough for the mascot's whole way of about 190 frames, and it leaves 0 for the fade
    // that follows.
    counter_ = 255;
    actors_.spawn(Object::ZUMBREL, {192, 112});
    actors_.spawn(Object::ZUMBREL_TAIL, {192, 112});
    return next();
}

bool Gen2BelvanCorrithIntro::zumbrel_attacks() {
    if (counter_ == 0) {
        return next();
    }
    --counter_;
    spawn_note();
    ++second_counter_;
    return false;
}

void Gen2BelvanCorrithIntro::spawn_note() {
    // A note comes every 64 frames until the cue: the invisible one at 0 and 128, the other at 64
    // and 192.
    if (!actors_.cue && second_counter_ % 64 == 0) {
        const bool heard_only = second_counter_ % 128 == 0;
        actors_.spawn(heard_only ? Object::INVISIBLE_NOTE : Object::NOTE,
                      {48, heard_only ? 84 : 92});
    }
}

bool Gen2BelvanCorrithIntro::fade_grass() {
    const int step = counter_++ / 8;
    if (step >= std::ssize(FADE_GRASS)) {
        return next();
    }
    background_order_ = static_cast<std::uint8_t>(FADE_GRASS[step]);
    // The view moves down and the actors up by the same pixel, so they stay on the ground.
    ++scroll_y_;
    --actors_.offset_y;
    return false;
}

// The fire

bool Gen2BelvanCorrithIntro::set_up_fire() {
    next(); // what it plays belongs to the next scene
    load(Cutscene::FIRE);
    draw_vortaxen(0);
    scroll_y_ = 128;
    load_palettes("pack", "starters_transition");
    set_orders(SILHOUETTE, ALL_DARK);
    play_music(SILENCE);
    play_music(FIRE_MUSIC);
    // Set after draw_vortaxen, which sets a shorter delay of its own.
    delay_ = 4;
    return false;
}

bool Gen2BelvanCorrithIntro::scroll_to_vortaxen() {
    // Leaving early in every second frame lets starters_leap see each scroll_y_ from 128 on just
    // once, so its cases don't fire twice.
    if (second_counter_++ % 2 == 0) {
        return false;
    }
    starters_leap();
    if (scroll_y_ != 0) {
        ++scroll_y_;
        return false;
    }
    counter_ = 0;
    return next(true);
}

/// Each leaps through a flash; its colours are loaded in the dark before.
void Gen2BelvanCorrithIntro::starters_leap() {
    // A flash lasts 16 values, or 32 frames, as from 136 to 152. All three starters use the same
    // object palette, so a new one is loaded only after the flash of the one before.
    switch (scroll_y_) {
        case 134:
            return load_species_palette(FENNISA);
        case 135:
            return appear(Object::FENNISA, LEFT_STARTER);
        case 153:
        case 233: // the dragon's fire has the same
            return load_species_palette(EMBRISK);
        case 175:
            return appear(Object::EMBRISK, RIGHT_STARTER);
        case 193:
            return load_species_palette(GNASHLET);
        case 215:
            return appear(Object::GNASHLET, LEFT_STARTER);
        case 136:
        case 176:
        case 216:
            return set_orders(0, PLAIN);
        case 152:
        case 192:
        case 232:
            return set_orders(SILHOUETTE, ALL_DARK);
        default:
            return;
    }
}

void Gen2BelvanCorrithIntro::appear(Object starter, Point at) {
    play_effect(Gen2Sfx::SFX_BC_INTRO_MIRELK_APPEARS);
    actors_.spawn(starter, at);
}

bool Gen2BelvanCorrithIntro::vortaxen_appears() {
    const int step = counter_++ / 4;
    if (step >= std::ssize(VORTAXEN_ORDERS)) {
        // How long the dragon stands before its mouth opens.
        counter_ = 128;
        return next();
    }
    set_orders(VORTAXEN_ORDERS[step], VORTAXEN_ORDERS[step]);
    return false;
}

bool Gen2BelvanCorrithIntro::mouth_opens() {
    if (counter_ != 0) {
        --counter_;
        return false;
    }
    draw_vortaxen(1);
    counter_ = 4;
    return next();
}

bool Gen2BelvanCorrithIntro::breathes_fire() {
    if (counter_ != 0) {
        --counter_;
        return false;
    }
    draw_vortaxen(2);
    counter_ = 64;
    second_counter_ = 0;
    next();
    play_effect(Gen2Sfx::SFX_BC_INTRO_VORTAXEN_FIREBALL);
    // The first fireball is spawned in this very frame, and then waits through the delay that
    // draw_vortaxen has set.
    return true;
}

bool Gen2BelvanCorrithIntro::fireballs() {
    spawn_fireball();
    if (counter_ == 0) {
        return next();
    }
    --counter_;
    return false;
}

bool Gen2BelvanCorrithIntro::fade_fire() {
    spawn_fireball();
    const int step = counter_++ / 16;
    if (step >= std::ssize(FADE_FIRE)) {
        return next();
    }
    set_orders(FADE_FIRE[step], FADE_FIRE[step]);
    return false;
}

void Gen2BelvanCorrithIntro::spawn_fireball() {
    if (second_counter_++ % 4 == 0) {
        actors_.spawn(Object::FIREBALL, {84, 100});
        // The dragon and its fire shift to the right together, a pixel with each fireball.
        --scroll_x_;
        ++actors_.offset_x;
    }
}

bool Gen2BelvanCorrithIntro::end() {
    // The screen stays as the fade left it for 64 frames, and advance_frame then ends the movie.
    delay_ = 64;
    return next();
}

} // namespace tavrel
