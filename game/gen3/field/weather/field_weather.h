#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/gen3/field/objects/object_events.h"
#include "game/gen3/field/video/weather_view.h"
#include "game/gen3/field/weather/saved_weather.h"

namespace tavrel {

/// The weather of one map: its sprites, its light, and how one kind follows another.
///
///     weather = Gen3FieldWeather::open(objects, saved); // after each warp, while it is dark
///     weather->fade_screen(Gen3ScreenFade::FROM_BLACK);
///     weather->step();                                  // once a frame, after the camera
///
/// What is seen of it comes with the objects' sprites.
class Gen3FieldWeather : public Gen3WeatherView {
public:
    /// The weather of the objects' map, which draw it from then on. Nothing happens before a fade
    /// or appear(). Both arguments have to live on.
    static std::shared_ptr<Gen3FieldWeather> open(Gen3ObjectEvents& objects,
                                                  Gen3SavedWeather& saved);
    ~Gen3FieldWeather() override;

    /// Without a fade it is there at once.
    void appear();

    /// One frame; thunder is told.
    Gen3Requests step();

    /// As scripts number it. The old weather winds down first.
    void set(int number);

    /// After the camera has crossed into another map.
    void enter_map();

    Gen3Weather current() const;
    bool is_changing() const; ///< to another weather
    bool is_building() const; ///< the current one is not yet seen as it will be

    /// Whether the screen still comes out of the dark. The weather may do that by itself, without
    /// the fade of the palettes.
    bool fades_in() const;

    // For whoever changes the colours itself.

    void apply_to_palette(int palette); ///< colours one anew, 16 and up are of sprites
    void set_screen_fade_out();         ///< the screen counts as dark until a fade from it
    void set_pal_state_idle();          ///< the weather colours it again

    /// The shares of half transparent sprites and of what is behind them.
    int blend_word() const;

    /// Thunder waits while a sound is playing. Without anybody to ask none ever is.
    void ask_for_sounds(std::function<bool()> is_playing);

    void fade_screen(Gen3ScreenFade fade, int delay = 0) override;
    void preserve_sprite_palette(int slot) override;
    void reset_preserved() override;
    void update_sprite_palette(int slot) override;
    bool holds_sprite_slot(int slot) const override;
    bool draws_with_palette(int slot) const override;
    std::vector<Entry> sprites() const override;

private:
    struct Shows;

    Gen3FieldWeather(Gen3ObjectEvents& objects, Gen3SavedWeather& saved);

    bool load_palettes();
    void change_to(Gen3Weather weather);
    void begin(Gen3Weather weather);
    void build();
    void run();
    void restore_palette();
    bool waits_for_light() const;
    int map_weather() const;

    Gen3SavedWeather& saved_;
    std::unique_ptr<Shows> shows_;
    bool has_palettes_ = false; ///< without them there is no weather
    bool wanted_ = false;       ///< it is to be built in the next frame
    bool running_ = false;
};

} // namespace tavrel
