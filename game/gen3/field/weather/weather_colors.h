#pragma once

#include <memory>
#include <vector>

#include "game/gen3/field/video/palette.h"
#include "game/gen3/field/video/weather_view.h"
#include "game/gen3/field/weather/color_maps.h"
#include "game/gen3/world/weather_format.h"

namespace tavrel {

/// Shows the field's colours in the light of the weather. Loaded colours stay as they are until the
/// screen gets dark from such a light.
///
/// Palettes count from 0: 16 of the backgrounds, then 16 of sprites.
class Gen3WeatherColors {
public:
    static constexpr int PALETTES = 2 * Gen3Palette::PALETTES;

    enum class State {
        CHANGING, ///< towards the light of the weather
        FADING_IN,
        FADING_OUT, ///< and dark from then on
        IDLE
    };

    /// `graphics` may be null.
    Gen3WeatherColors(std::shared_ptr<Gen3Palette> palette, const Gen3WeatherGraphics* graphics,
                      Gen3Group group);

    Gen3Weather weather = Gen3Weather::NONE; ///< whose light it is

    void approach(Gen3Weather next); ///< says how the light goes there
    void change(Gen3Weather next);
    void appear(); ///< the light is there at once

    State state() const { return state_; }

    /// One frame, after the weather's own.
    void step();

    // Lightning and heat, which show only while nothing else changes the colours.

    void flash(int light);
    void flash_and_fade(int light, int target, int delay);

    // For whoever changes the colours itself.

    void apply_to_palette(int palette) { apply(palette, 1, light_); }
    void set_screen_fade_out() { state_ = State::FADING_OUT; }
    void set_pal_state_idle() { state_ = State::IDLE; }

    // Fades of the whole screen.

    void fade_screen(Gen3ScreenFade fade, int delay);

    /// Some weathers fade in by themselves, others leave it to the palettes.
    static bool fades_itself(Gen3Weather weather);

    // Palettes of the weather's own sprites.

    int sprite_slot = 12;  ///< of most of its sprites
    int picture_slot = 12; ///< of clouds and sand
    void load_picture_palette(ByteView colors);

    // Palettes that others load.

    void update_sprite_palette(int slot);
    void recolor_backgrounds() { recolor(Gen3Palette::PALETTES); } ///< after new ones of the map
    void preserve(int palette) { preserved_ = palette; }
    void reset_preserved() { preserved_ = -1; }

private:
    using Kind = Gen3ColorMaps::Kind;

    Kind kind_of(int palette) const;
    bool is_kept(int palette, int color) const;
    static int light_of(Gen3Weather weather);
    void apply(int first, int count, int light);
    void recolor(int count);
    void blend_all(int light, int coefficient);
    void blend_fog(int coefficient);

    void start_change();
    void step_change();
    void step_fade_in();
    void fade_in_to(int light);
    void end_fade_in(int light);

    std::shared_ptr<Gen3Palette> palette_;
    Gen3ColorMaps maps_;
    const Gen3Group group_;
    int preserved_ = -1;

    State state_ = State::IDLE;
    int light_ = 0, target_ = 0;
    Byte delay_, counter_;

    int fade_color_ = 0, fade_counter_ = 0;
    bool first_frame_ = false; ///< of a fade in, when palettes are still being loaded
    Byte fade_timer_;
    std::vector<int> lightened_; ///< palettes that the fog has made lighter
};

} // namespace tavrel
