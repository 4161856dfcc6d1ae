#pragma once

#include <cstddef>
#include <vector>

#include "game/gen3/field/weather/weather_show.h"

namespace tavrel {

/// The drops of every kind of rain: they fall, burst on the ground and fall elsewhere. From one
/// kind of rain to the next they stay.
class Gen3Raindrops {
public:
    explicit Gen3Raindrops(Gen3WeatherStage& stage) : stage_(stage) {}
    Gen3Raindrops(const Gen3Raindrops&) = delete;

    static bool is_rain(Gen3Weather weather);

    void prepare(Gen3Weather rain);

    /// One more, which nobody sees yet; false when there are all.
    bool add();

    /// One frame on the way to as many as the rain should show, or to none; false when there.
    bool adjust();
    void stop() { target_ = 0; }

    void remove();

private:
    class Drop;

    /// How they fall; positions are in sixteenths of a pixel.
    struct Fall {
        Point movement;
        int falling, splashing; ///< frames
        int splash;             ///< its animation
    };
    static const Fall PLAIN, HEAVY;

    Gen3WeatherStage& stage_;
    std::vector<Drop*> drops_; ///< null for those without a slot
    const Fall* fall_ = &PLAIN;
    int shown_ = 0, target_ = 0;
    int delay_ = 0, counter_ = 0;
};

/// Rain without thunder.
class Gen3Rain : public Gen3WeatherShow {
public:
    Gen3Rain(Gen3WeatherStage& stage, Gen3Raindrops& drops)
        : Gen3WeatherShow(stage), drops_(drops) {}

    void run() override;
    bool wind_down() override;

private:
    void prepare(Gen3Weather weather) override { drops_.prepare(weather); }

    Gen3Raindrops& drops_;
};

} // namespace tavrel
