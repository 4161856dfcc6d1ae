#pragma once

#include <functional>
#include <string_view>

#include "game/gen3/field/objects/object_events.h"
#include "game/gen3/field/weather/sprite_shares.h"
#include "game/gen3/field/weather/weather_colors.h"
#include "game/gen3/field/weather/weather_sprites.h"

namespace tavrel {

/// What all that the weather shows shares.
struct Gen3WeatherStage {
    explicit Gen3WeatherStage(Gen3ObjectEvents& objects)
        : objects(objects),
          graphics(objects.stage().data.weather()),
          colors(objects.stage().palette, graphics, objects.group()),
          sprites(objects.sprites()) {}

    Gen3ObjectEvents& objects;
    const Gen3WeatherGraphics* const graphics; ///< null for none
    Gen3WeatherColors colors;
    Gen3SpriteShares shares;
    Gen3WeatherSprites sprites;

    Gen3Weather next = Gen3Weather::NONE; ///< what the weather is changing to, or what it is

    Point map_offset;  ///< of sprites that follow the map, in the last frame
    Gen3Requests told; ///< in this frame

    std::function<bool()> is_sound_playing; ///< thunder waits for its end

    Gen3Random& random() { return objects.events().random; }

    /// A picture or a palette; empty where it is missing.
    ByteView sheet(std::string_view name) const;
};

/// One kind of weather: how it builds up, goes on and winds down, step by step.
///
/// prepare() comes first and again when the weather turns back to it, leave() when another one is
/// to follow. What it shows stays until wind_down() is through.
class Gen3WeatherShow {
public:
    explicit Gen3WeatherShow(Gen3WeatherStage& stage) : stage_(stage) {}
    virtual ~Gen3WeatherShow() = default;
    Gen3WeatherShow(const Gen3WeatherShow&) = delete;

    void begin(Gen3Weather weather) {
        step_ = 0;
        built_ = false;
        prepare(weather);
    }
    void leave() { last_step_ = 0; }

    bool is_built() const { return built_; } ///< it is as it will be

    /// One frame.
    virtual void run() = 0;

    /// One frame on its way out; whether it has gone.
    virtual bool wind_down() = 0;

    /// All steps until it is as it will be, within one frame.
    virtual void build() {
        while (!built_) {
            run();
        }
    }

protected:
    virtual void prepare(Gen3Weather weather) = 0;

    Gen3WeatherStage& stage_;
    int step_ = 0, last_step_ = 0;
    bool built_ = false;
};

} // namespace tavrel
