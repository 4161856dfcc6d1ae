#pragma once

#include "game/gen3/field/weather/weather_show.h"

namespace tavrel {

/// Heat that makes all colours glow, ever stronger, and then flickers on.
class Gen3Drought : public Gen3WeatherShow {
public:
    using Gen3WeatherShow::Gen3WeatherShow;

    void run() override;
    bool wind_down() override { return true; }

private:
    void prepare(Gen3Weather) override {}
    void rise();
    void flicker();

    int tables_ = 0; ///< that have been made ready
    int heat_ = 0, shown_ = 0, timer_ = 0;
};

} // namespace tavrel
