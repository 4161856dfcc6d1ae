/*
 * Plays the opening film frame by frame as a chain of numbered scenes, some of which load a
 * setting while others move what is in it. advance_frame() first waits out delay_, then hold_, and
 * otherwise lets run_scene() take one step. A setting comes from a row of SETUPS through set_up(),
 * which starts the delay; the scene after it counts with counter_ and calls next() at its end. The
 * actors are given counter_ and timer_, so a scene steers them through these two values. The last
 * scene counts down to 0 and sets finished_.
 */
#include "game/world/cutscenes/intro_movie.h"

#include <algorithm>
#include <string>

#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/gen2/layout/screens/cutscenes.h"
#include "game/import/codecs/vell_palette.h"

namespace tavrel {

namespace {

using Actor = IntroMovieActors::Object;

constexpr int OPENING_MUSIC = 98, SILENCE = 0;
constexpr int LONG = 128, LONGER = 192; ///< values at which scenes end

/// What a scene loads before it begins. What a row does not name stays as it is.
struct Setup {
    int scene;
    // Becomes delay_: the screen keeps the blank colours of set_up() for this long.
    int frames; ///< that it takes
    std::string_view map, palette;
    IntroMovieView::Sheets sheets;
    IntroMovieView::Overlay overlay{};
};
constexpr std::string_view GRASS_BLANK = Gen2Layout::INTRO_GRASS_BLANK;
// Each scene from which run_scene() calls set_up() needs a row, as the lookup has no fallback.
// Scenes 0, 16 and 25 get there through the default case.
constexpr Setup SETUPS[] = {
    {0, 64, "glyvane_a", "glyvanes_palette", {.low = "glyvanes", .objects = "pulse"}},
    {2, 44, "background", "background_palette", {.low = "background"}},
    {4, 65, "glyvane_hi", "glyvanes_palette", {.low = "glyvanes", .objects = "pulse"}},
    {6,
     102,
     "background",
     "background_palette",
     {.low = "background", .objects = "haldrith_run", .second_bank = "zibbet_blupwen"}},
    {10, 48, "glyvanes", "glyvanes_palette", {.low = "glyvanes"}},
    {12, 82, "background", "background_palette", {.low = "background", .objects = "haldrith_run"}},
    {14,
     66,
     "haldrith_jump",
     "haldrith_palette",
     {.low = "haldrith_jump", .objects = "glyvane_back"},
     {128, 1, GRASS_BLANK}},
    {16,
     65,
     "haldrith_close",
     "haldrith_close_palette",
     {.low = "haldrith_close", .low_first = 128, .high = "haldrith_close"}},
    {18,
     70,
     "haldrith_back",
     "haldrith_palette",
     {.low = "haldrith_back", .high = "glyvanes", .high_objects = "glyvanes"},
     {255, 1, GRASS_BLANK}},
    {25, 46, "quenloe_glyvanes", "quenloe_glyvanes_palette", {.low = "quenloe_glyvanes"}},
};
constexpr int NAME_SETUP = 25; ///< on white

/// Steps that the handheld does not finish in their frame.
bool is_late(int scene, int counter) {
    // The counter is looked at after a step. From 68 on, the face scene is late at multiples of 4,
    // the counts at which haldrith_face() swaps the picture.
    constexpr int FACE_SCENE = 15;
    if (scene == FACE_SCENE) {
        return counter == 0 || counter == 32 || counter == 44 || counter == 56 ||
               (counter >= 68 && counter <= LONG && counter % 4 == 0);
    }
    // Counter 0 is met right after the set-up, so the late frame comes behind the delay and before
    // the scene's first step.
    return counter == 0 && (scene == 7 || scene == 13 || scene == 19);
}

} // namespace

Gen2IntroMovie::Gen2IntroMovie(const GameData* data, Wave wave) : data_(data), actors_(wave) {}

bool Gen2IntroMovie::cancel() {
    // Tells whether the film was over already, so a second call, or one after the end, leaves the
    // music alone.
    if (std::exchange(finished_, true)) {
        return false;
    }
    play_music(SILENCE);
    return true;
}

void Gen2IntroMovie::advance_frame() {
    if (finished_) {
        return;
    }
    ++frame_;
    if (delay_ > 0) {
        // clear() has emptied the list of actors but not what is shown, so the old figures go
        // here. Newly spawned ones are not touched: they are first shown when the delay ends.
        if (hide_in_ > 0 && --hide_in_ == 0) {
            actors_.hide();
        }
        if (--delay_ == 0) {
            // The name is emptied as it is used. A later delay without a set-up, as in scenes 8
            // and 20, then loads nothing and keeps the colours.
            load_palette(std::exchange(coming_palette_, {}));
            actors_.advance_frame(counter_, timer_);
        }
        return;
    }
    if (hold_ > 0) {
        --hold_;
        return;
    }
    run_scene();
    // If the step has begun a delay, the actors wait for the end of it.
    if (delay_ == 0) {
        actors_.advance_frame(counter_, timer_);
    }
    // A hold that the step has set itself, such as the four frames in end(), is not shortened to
    // one.
    if (hold_ == 0 && is_late(scene_, counter_)) {
        hold_ = 1;
    }
}

void Gen2IntroMovie::run_scene() {
    const int value = counter_;
    // The counter goes up before the scene runs, so a scene can still set counter_ for its
    // successor, as fade_to_white() does. The scene's argument is the value before that.
    const auto step = [&](void (Gen2IntroMovie::*scene)(int)) {
        ++counter_;
        (this->*scene)(value);
    };
    switch (scene_) {
        case 1:
            return step(&Gen2IntroMovie::glyvane_a);
        case 2:
            // set_up() has to come first in these cases: it clears actors, scrolls and screen map,
            // and would undo whatever was put there before. It also moves on to the next scene.
            set_up();
            upper_ = lower_ = 0;
            return set_lines(0, 0);
        case 3:
            return perspective_scroll();
        case 4:
        case 10:
            set_up();
            lines_differ_ = false;
            return;
        case 5:
            return step(&Gen2IntroMovie::glyvane_hi);
        case 6:
            set_up();
            upper_ = lower_ = 0;
            set_lines(0, 0);
            actors_.spawn(Actor::HALDRITH, {216, 108});
            // Added to 216 in a byte, this starts the runner at 200.
            actors_.offset_x = 240;
            return;
        case 7:
            return step(&Gen2IntroMovie::haldrith_runs_in);
        case 8:
            return color_bands();
        case 9:
            return step(&Gen2IntroMovie::zibbet_and_blupwen);
        case 11:
            return step(&Gen2IntroMovie::many_glyvane);
        case 12:
            set_up();
            actors_.spawn(Actor::HALDRITH, {88, 108});
            return play_music(OPENING_MUSIC);
        case 13:
            return step(&Gen2IntroMovie::haldrith_jumps);
        case 14:
            set_up();
            load_screen_map();
            scroll_y_ = 144;
            actors_.spawn(Actor::GLYVANE_F, {40, 64});
            return actors_.spawn(Actor::HALDRITH_AWAY, {0, 96});
        case 15:
            return step(&Gen2IntroMovie::haldrith_face);
        case 17:
            return step(&Gen2IntroMovie::haldrith_close);
        case 18:
            set_up();
            load_screen_map();
            // haldrith_away() adds 1 in each of its first 40 steps, and 216 + 40 wraps to 0.
            scroll_y_ = 216;
            return actors_.spawn(Actor::HALDRITH_AWAY, {0, 96}, 127);
        case 19:
            return step(&Gen2IntroMovie::haldrith_away);
        case 20:
            swap_face();
            delay_ = 3;
            counter_ = timer_ = 0;
            return next();
        case 21:
            // Takes nine steps, for counts 0 to 8; the actors leave with the last.
            if (counter_++ == 8) {
                actors_.clear();
                next();
            }
            return;
        case 22:
            counter_ = 0;
            return next();
        case 23:
            return step(&Gen2IntroMovie::fade_to_white);
        case 24:
            // Uses up the 64 left by fade_to_white(): 63 steps count down to 1, and one more goes
            // on.
            if (counter_ == 1) {
                return next();
            }
            --counter_;
            return;
        case 26:
            return step(&Gen2IntroMovie::spell_quenloe);
        case 27:
            return end();
        default:
            return set_up();
    }
}

void Gen2IntroMovie::set_up() {
    const Setup& setup = *std::ranges::find(SETUPS, scene_, &Setup::scene);
    if (data_) {
        map_ = data_->cinema().intro_map(std::string(setup.map) + "_map");
        looks_ = data_->cinema().intro_map(std::string(setup.map) + "_attr");
    }
    const auto load = [](std::string_view& sheet, std::string_view loaded) {
        if (!loaded.empty()) {
            sheet = loaded;
        }
    };
    // The low sheet and the overlay are replaced by every row. The other sheets stay if the row
    // leaves them empty, so a scene may rely on what an earlier one loaded.
    sheets_.low = setup.sheets.low;
    sheets_.low_first = setup.sheets.low_first;
    load(sheets_.high, setup.sheets.high);
    load(sheets_.objects, setup.sheets.objects);
    load(sheets_.second_bank, setup.sheets.second_bank);
    load(sheets_.high_objects, setup.sheets.high_objects);
    overlay_ = setup.overlay;
    screen_map_.clear();
    own_looks_.clear();
    scroll_x_ = scroll_y_ = 0;

    const bool white = scene_ == NAME_SETUP;
    // 0x7FFF has 31 in all three five-bit channels, which is white. The blank colours cover the
    // loading until the palette arrives.
    fill_colours(white ? 0x7FFF : 0);
    coming_palette_ = setup.palette;
    hide_in_ = white ? 4 : 2;
    actors_.clear();
    actors_.offset_x = 0;
    delay_ = setup.frames;
    counter_ = timer_ = 0;
    next();
}

// The letter pulses twice in 128 counts. The burst comes at the second peak: 96 & 63 is 32, for
// which glow() gives the full light of 31.
void Gen2IntroMovie::glyvane_a(int value) {
    if (value == LONG) {
        return next();
    }
    timer_ = static_cast<std::uint8_t>(value);
    glow(0, value);
    if (value == 96) {
        actors_.burst({88, 88});
        play_effect(Gen2Sfx::SFX_INTRO_GLYVANE_1);
    }
}

void Gen2IntroMovie::perspective_scroll() {
    // This scene counts for itself, so the last scroll is at 128 and brings the lines back to what
    // has been counted.
    const bool last = counter_ == LONG;
    scroll(counter_, !last);
    if (last) {
        return next();
    }
    ++counter_;
}

void Gen2IntroMovie::glyvane_hi(int value) {
    if (value == LONG) {
        return next();
    }
    timer_ = static_cast<std::uint8_t>(value);
    // Counts 0 to 63 light letter 0, the rest letter 1. Both bursts, at 32 and 96, meet the peak
    // of their letter.
    glow(value / 64, value);
    if (value == 32) {
        actors_.burst({120, 56});
        play_effect(Gen2Sfx::SFX_INTRO_GLYVANE_2);
    } else if (value == 96) {
        actors_.burst({48, 112});
        play_effect(Gen2Sfx::SFX_INTRO_GLYVANE_1);
    }
}

void Gen2IntroMovie::haldrith_runs_in(int value) {
    constexpr int RUNS_AT = 64;
    if (value < RUNS_AT) {
        return scroll(value + 1, value + 1 < RUNS_AT);
    }
    if (value == RUNS_AT) {
        play_effect(Gen2Sfx::SFX_INTRO_HALDRITH_3);
    }
    // The scene ends by the offset and not by a count: 240 takes 30 steps of 8, counts 64 to 93,
    // and at 94 the runner is cleared.
    if (actors_.offset_x != 0) {
        actors_.offset_x -= 8;
        return;
    }
    play_effect(Gen2Sfx::SFX_INTRO_HALDRITH_2);
    actors_.clear();
    next();
}

/// Hills, grass and ground in colours of their own.
void Gen2IntroMovie::color_bands() {
    constexpr int ROW = 32, GRASS = 12 * ROW, GROUND = 15 * ROW, ALL = 32 * ROW;
    lines_differ_ = false;
    // Each shorter stretch is written over the start of the longer one, so this order matters.
    // Rows 0 to 11 end up with 1, rows 12 to 14 with 2 and the others with 3.
    own_looks_.assign(ALL, 3);
    std::fill_n(own_looks_.begin(), GROUND, std::uint8_t{2});
    std::fill_n(own_looks_.begin(), GRASS, std::uint8_t{1});
    actors_.hide();
    actors_.offset_x = 0;
    delay_ = 6;
    counter_ = 0;
    next();
}

void Gen2IntroMovie::zibbet_and_blupwen(int value) {
    if (value == LONGER) {
        return next();
    }
    rustle_grass(value);
    if (value == 32) {
        actors_.spawn(Actor::BLUPWEN, {48, 176});
        play_effect(Gen2Sfx::SFX_INTRO_ZIBBET);
    } else if (value == 64) {
        actors_.spawn(Actor::ZIBBET, {128, 169});
        play_effect(Gen2Sfx::SFX_INTRO_ZIBBET);
    }
}

void Gen2IntroMovie::many_glyvane(int value) {
    constexpr struct {
        int value, effect;
    } SOUNDS[] = {{0, Gen2Sfx::SFX_INTRO_GLYVANE_3},   {32, Gen2Sfx::SFX_INTRO_GLYVANE_2},
                  {64, Gen2Sfx::SFX_INTRO_GLYVANE_1},  {96, Gen2Sfx::SFX_INTRO_GLYVANE_2},
                  {128, Gen2Sfx::SFX_INTRO_GLYVANE_3}, {144, Gen2Sfx::SFX_INTRO_GLYVANE_2},
                  {160, Gen2Sfx::SFX_INTRO_GLYVANE_1}, {176, Gen2Sfx::SFX_INTRO_GLYVANE_2}};
    for (const auto& [at, effect] : SOUNDS) {
        if (at == value) {
            play_effect(effect, true);
        }
    }
    if (value == LONGER) {
        return next();
    }
    // Four letters in their time, then four at twice the speed.
    const bool fast = value >= LONG;
    // Both speeds run the timer through one pulse of glow(). Count 40 gives letter 1 and timer 16;
    // count 150 gives letter 5 and timer 24.
    timer_ = static_cast<std::uint8_t>(fast ? value % 16 * 4 : value % 32 * 2);
    glow(fast ? 4 + (value - LONG) / 16 : value / 32, timer_);
}

void Gen2IntroMovie::haldrith_jumps(int value) {
    constexpr int GATHERS_AT = 64, JUMPS_AT = 96, GONE = 136;
    scroll_x_ -= 10;
    if (value == LONG) {
        return next();
    }
    if (value >= GATHERS_AT && value < JUMPS_AT) {
        actors_.offset_x -= 2;
    } else if (value >= JUMPS_AT) {
        if (value == JUMPS_AT) {
            play_effect(Gen2Sfx::SFX_INTRO_HALDRITH_4);
        }
        timer_ = 1;
        // The offset is a byte that started at 0, so 32 steps of 2 have brought it to 192. Steps
        // of 8 take it to 128 at count 103, and at 104 the actor is cleared.
        if (actors_.offset_x < GONE) {
            actors_.clear();
        } else {
            actors_.offset_x -= 8;
        }
    }
}

void Gen2IntroMovie::haldrith_face(int value) {
    if (value == LONG) {
        return next();
    }
    // counter_ is one ahead of value here, so the first swap comes at value 3.
    if (counter_ % 4 == 0) {
        swap_face();
    }
    // 144 reaches 256, and so 0, after 14 steps; from then on the picture rests.
    if (scroll_y_ != 0) {
        scroll_y_ += 8;
    }
}

void Gen2IntroMovie::haldrith_close(int value) {
    constexpr int END = 96, EYE = 96;
    if (value == END) {
        return next();
    }
    if (scroll_x_ != EYE) {
        scroll_x_ += 8;
    }
}

void Gen2IntroMovie::haldrith_away(int value) {
    constexpr int END = 152, STILL_AT = 40, LETTERS_AT = 67, LETTERS_END = 88, FIRST_LETTER = 2;
    if (value == END) {
        return next();
    }
    if (value < STILL_AT) {
        ++scroll_y_;
    } else if (value >= LETTERS_AT && value < LETTERS_END && (value - LETTERS_AT) % 4 == 0) {
        // Counts 67, 71 and so on up to 87 show palettes 2 to 7, one letter each.
        timer_ = static_cast<std::uint8_t>(FIRST_LETTER + (value - LETTERS_AT) / 4);
        show_letter(timer_);
    }
}

void Gen2IntroMovie::fade_to_white(int value) {
    constexpr int END = 32, WAIT = 64;
    if (value == END) {
        counter_ = WAIT;
        return next();
    }
    if (value % 4 != 0 || !data_) {
        return;
    }
    // The movie's own fade has the four colours of each step one after another.
    const Palette fade = data_->cinema().intro_palette("fade");
    // Count 8 repeats fade[8] to fade[11] over the first 32 colours. If the palette is too short
    // for a step, the colours stay as they are.
    if (static_cast<std::size_t>(value) + 4 <= fade.size()) {
        for (std::size_t i = 0; i < colours_.size() / 2; ++i) {
            colours_[i] = VellPalette::to_packed(fade[static_cast<std::size_t>(value) + i % 4]);
        }
    }
}

void Gen2IntroMovie::spell_quenloe(int value) {
    if (value == LONG) {
        // step() has already made this 129, and end() is to count down from 128.
        counter_ = LONG;
        return next();
    }
    timer_ = static_cast<std::uint8_t>(value % 16);
    darken_letter(value / 16, timer_);
}

void Gen2IntroMovie::end() {
    constexpr int FLASH_AT = 24, WHOOSH_AT = 8;
    const int value = counter_;
    if (value == 0) {
        finished_ = true;
        return;
    }
    --counter_;
    if (value == FLASH_AT) {
        fill_colours(0x7FFF);
        // The white stays for four more frames, in which neither the countdown nor the actors
        // move.
        hold_ = 4;
    } else if (value == WHOOSH_AT) {
        play_effect(Gen2Sfx::SFX_INTRO_WHOOSH);
    }
}

} // namespace tavrel
