/*
 * Derives the shown colours from the loaded ones through a light number, where 0 leaves them as
 * loaded. A change needs approach() first, for target and delay, and then change(); after that
 * step() moves the light by one at a time. Fades of the screen use the same state, so a light
 * change, a fade and lightning exclude each other. Sprite palettes that are loaded meanwhile are
 * fitted to that state by update_sprite_palette().
 */
#include "game/gen3/field/weather/weather_colors.h"

#include <algorithm>
#include <utility>

#include "game/core/numbers.h"

namespace tavrel {

namespace {

using enum Gen3Weather;

constexpr int CHANGE_DELAY = 20;

constexpr int COLORS = Gen3Palette::PALETTE_COLORS, SPRITES = Gen3Palette::PALETTES;

/// Background palettes that take the light; the others are of windows.
constexpr int LIT_PALETTES = 14, LIT_PALETTES_HAWE = 13;

/// Sprite palettes that the dark leaves alone.
constexpr int BRIGHT_SLOTS[] = {0, 2, 3, 4, 5, 10};

/// A red of the first editions that no light changes in some palettes.
constexpr int KEPT_RED = 31 | 12 << 5 | 11 << 10;
// Counted over both halves: 16 is sprite slot 0, and 28 to 31 are slots 12 to 15.
constexpr int KEPT_RED_PALETTES[] = {16, 28, 29, 30, 31};

constexpr int DARKNESS = 0, GLARE = 0xFFFF, FADED = 16;

// Red, green and blue take 5 bits each, from the lowest up. The share is out of 16.
constexpr int FOG = 28 | 31 << 5 | 28 << 10, FOG_SHARE = 12;
constexpr std::size_t MOST_LIGHTENED = 6;

} // namespace

Gen3WeatherColors::Gen3WeatherColors(std::shared_ptr<Gen3Palette> palette,
                                     const Gen3WeatherGraphics* graphics, Gen3Group group)
    : palette_(std::move(palette)), maps_(graphics, group), group_(group) {}

bool Gen3WeatherColors::fades_itself(Gen3Weather weather) {
    return light_of(weather) != 0 || weather == FOG_HORIZONTAL;
}

// The light.

Gen3WeatherColors::Kind Gen3WeatherColors::kind_of(int palette) const {
    // This comes first, so preserving wins over slot and group in both halves.
    if (palette == preserved_) {
        return Kind::NONE;
    }
    if (palette >= SPRITES) {
        return is_one_of(palette - SPRITES, BRIGHT_SLOTS) ? Kind::CONTRAST : Kind::DARK_CONTRAST;
    }
    return palette < (group_ == Gen3Group::HAWE ? LIT_PALETTES_HAWE : LIT_PALETTES)
               ? Kind::DARK_CONTRAST
               : Kind::NONE;
}

bool Gen3WeatherColors::is_kept(int palette, int color) const {
    return group_ == Gen3Group::FP && color == KEPT_RED && is_one_of(palette, KEPT_RED_PALETTES);
}

void Gen3WeatherColors::apply(int first, int count, int light) {
    if (light == 0) {
        // The copy also brings back colours that the loop below would leave out.
        return palette_->copy_unfaded(first * COLORS, count * COLORS);
    }
    for (int palette = first; palette < first + count; ++palette) {
        Kind kind = kind_of(palette);
        // With slot 12, palette 28 would be DARK_CONTRAST by kind_of() and becomes CONTRAST here.
        // A preserved one stays NONE.
        if (kind != Kind::NONE && palette == SPRITES + sprite_slot) {
            kind = Kind::CONTRAST;
        }
        for (int i = palette * COLORS; i < (palette + 1) * COLORS; ++i) {
            const auto place = static_cast<std::size_t>(i);
            const int color = palette_->unfaded[place];
            // A kept colour is not written at all, so whatever is shown there stays.
            if (kind == Kind::NONE || !is_kept(palette, color)) {
                palette_->faded[place] = static_cast<std::uint16_t>(maps_.lit(color, light, kind));
            }
        }
    }
}

void Gen3WeatherColors::blend_all(int light, int coefficient) {
    // Each frame starts again from the loaded colours, so rounding does not add up. The light
    // comes first, then the fade colour on top.
    for (int i = 0; i < Gen3Palette::COLORS; ++i) {
        const auto place = static_cast<std::size_t>(i);
        const int color = maps_.lit(palette_->unfaded[place], light, kind_of(i / COLORS));
        palette_->faded[place] = Gen3Palette::blend_color(color, coefficient, fade_color_);
    }
}

void Gen3WeatherColors::blend_fog(int coefficient) {
    palette_->blend(0, Gen3Palette::COLORS, coefficient, fade_color_);
    // These are done over from their loaded colours, first with the fog and then with the fade. At
    // coefficient 0 they are just as pale as update_sprite_palette() makes a palette in idle fog.
    for (const int palette : lightened_) {
        for (int i = palette * COLORS; i < (palette + 1) * COLORS; ++i) {
            const auto place = static_cast<std::size_t>(i);
            const int color = Gen3Palette::blend_color(palette_->unfaded[place], FOG_SHARE, FOG);
            palette_->faded[place] = Gen3Palette::blend_color(color, coefficient, fade_color_);
        }
    }
}

int Gen3WeatherColors::light_of(Gen3Weather weather) {
    switch (weather) {
        case RAIN:
        case SNOW:
        case RAIN_THUNDERSTORM:
        case SHADE:
        case DOWNPOUR:
            return Gen3ColorMaps::DARK;
        case DROUGHT:
            return Gen3ColorMaps::HOTTEST;
        default:
            return 0;
    }
}

void Gen3WeatherColors::approach(Gen3Weather next) {
    target_ = next == DROUGHT ? 0 : light_of(next); // heat rises by itself
    // With a delay of 0 the light moves in every frame, with 20 in every 20th.
    delay_ = next == NONE || next == DROUGHT ? 0 : CHANGE_DELAY;
}

void Gen3WeatherColors::change(Gen3Weather next) {
    if (weather == FOG_HORIZONTAL) {
        recolor(PALETTES); // what has come into the fog is still pale
    }
    weather = next;
    if (state_ == State::FADING_OUT) {
        light_ = target_; // nobody sees how it gets there
    } else {
        start_change();
    }
}

void Gen3WeatherColors::start_change() {
    counter_ = 0;
    state_ = State::CHANGING;
}

void Gen3WeatherColors::appear() {
    // This has to come first, since it sets the light_ that is applied next.
    end_fade_in(light_of(weather));
    apply(0, PALETTES, light_);
}

void Gen3WeatherColors::step() {
    if (state_ == State::CHANGING) {
        step_change();
    } else if (state_ == State::FADING_IN) {
        step_fade_in();
    }
}

void Gen3WeatherColors::step_change() {
    if (light_ == target_) {
        // Idle comes one frame after the last step: three steps at a delay of 20 take 60 frames,
        // and the 61st ends the change.
        return set_pal_state_idle();
    }
    counter_ = counter_ + 1;
    if (counter_ >= delay_) {
        counter_ = 0;
        light_ += light_ < target_ ? 1 : -1;
        apply(0, PALETTES, light_);
    }
}

void Gen3WeatherColors::flash(int light) {
    if (state_ == State::IDLE) {
        light_ = light;
        apply(0, PALETTES, light_);
    }
}

void Gen3WeatherColors::flash_and_fade(int light, int target, int delay) {
    if (state_ == State::IDLE) {
        light_ = light;
        target_ = target;
        delay_ = delay;
        start_change();
    }
}

// Fades of the whole screen.

void Gen3WeatherColors::fade_screen(Gen3ScreenFade fade, int delay) {
    const bool bright = fade == Gen3ScreenFade::FROM_WHITE || fade == Gen3ScreenFade::TO_WHITE;
    const int color = bright ? GLARE : DARKNESS;
    if (fade == Gen3ScreenFade::TO_BLACK || fade == Gen3ScreenFade::TO_WHITE) {
        if (fades_itself(weather) || light_ != 0) { // also while it still changes
            // What is seen becomes the loaded colours, so that the fade starts from the lit ones.
            // The colours from before are gone until they are loaded again.
            palette_->unfaded = palette_->faded;
        }
        palette_->begin_fade(Gen3Palette::ALL, delay, 0, FADED, color);
        return set_screen_fade_out();
    }
    fade_color_ = color;
    // Weathers that fade by themselves pay no heed to `delay`; step_fade_in() counts 16 steps for
    // them, one a frame.
    if (fades_itself(weather)) {
        fade_counter_ = 0;
    } else {
        palette_->begin_fade(Gen3Palette::ALL, delay, FADED, 0, color);
    }
    state_ = State::FADING_IN;
    first_frame_ = true;
    fade_timer_ = 0;
}

void Gen3WeatherColors::step_fade_in() {
    fade_timer_ = fade_timer_ + 1;
    // True from the start of the fade until its second step, and not again before another fade.
    first_frame_ = first_frame_ && fade_timer_ <= 1;
    const int light = light_of(weather);
    if (light != 0) {
        fade_in_to(light);
    } else if (weather == FOG_HORIZONTAL && fade_counter_ < FADED) {
        // The coefficients run from 15 down to 0, and the 17th frame ends the fade.
        blend_fog(FADED - ++fade_counter_);
    } else if (weather == FOG_HORIZONTAL || !palette_->fade_active()) {
        end_fade_in(light);
    }
}

void Gen3WeatherColors::fade_in_to(int light) {
    if (fade_counter_ < FADED) {
        ++fade_counter_;
        if (fade_counter_ < FADED) {
            // Fifteen frames blend with 15 down to 1. The 16th applies the light instead, which
            // also heeds sprite_slot and the kept red, and ends the fade in the same frame.
            return blend_all(light, FADED - fade_counter_);
        }
        apply(0, PALETTES, light);
    }
    end_fade_in(light);
}

void Gen3WeatherColors::end_fade_in(int light) {
    // From here on recolor() and apply_to_palette() work with the light that the fade has led to.
    light_ = light;
    set_pal_state_idle();
}

// Palettes that are loaded meanwhile.

void Gen3WeatherColors::update_sprite_palette(int slot) {
    const int palette = SPRITES + slot, first = palette * COLORS;
    const auto shown = palette_->faded.begin() + first;
    switch (state_) {
        case State::FADING_IN:
            if (first_frame_) {
                if (weather == FOG_HORIZONTAL && lightened_.size() < MOST_LIGHTENED) {
                    // blend_fog() will then mix fog into this palette through the whole fade. No
                    // more than six are noted.
                    lightened_.push_back(palette);
                }
                // Otherwise the new palette would show at full strength while the rest of the
                // screen is still hidden.
                std::fill_n(shown, COLORS, static_cast<std::uint16_t>(fade_color_));
            }
            return;
        case State::FADING_OUT:
            // The colours just loaded become the base, then are blended as far as the screen's
            // fade has come, so that the palette goes dark along with the others.
            std::copy_n(shown, COLORS, palette_->unfaded.begin() + first);
            palette_->blend(first, COLORS, palette_->fade_y(), palette_->fade_color());
            return;
        default:
            if (weather == FOG_HORIZONTAL) {
                // Fog has no light of its own, so new sprites are made pale here instead.
                palette_->blend(first, COLORS, FOG_SHARE, FOG);
            } else {
                apply_to_palette(palette);
            }
    }
}

void Gen3WeatherColors::load_picture_palette(ByteView colors) {
    // Loading comes first, since the update works on the colours that it puts there.
    palette_->load(colors, Gen3Palette::OBJ_OFFSET + picture_slot * COLORS);
    update_sprite_palette(picture_slot);
}

void Gen3WeatherColors::recolor(int count) {
    // During a fade this would put fully lit colours over the faded ones.
    if (state_ == State::IDLE || state_ == State::CHANGING) {
        apply(0, count, light_);
    }
}

} // namespace tavrel
