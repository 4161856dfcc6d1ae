#pragma once

#include <vector>

#include "game/gen3/field/weather/weather_show.h"

namespace tavrel {

/// Flakes that come one by one. Each falls once.
class Gen3Snow : public Gen3WeatherShow {
public:
    using Gen3WeatherShow::Gen3WeatherShow;

    void run() override;
    bool wind_down() override;

    /// The flakes have already been falling for a while.
    void build() override;

private:
    class Flake;

    void prepare(Gen3Weather weather) override;
    bool adjust();
    void add();

    std::vector<Flake*> flakes_;
    int target_ = 0, counter_ = 0;
    bool crowded_ = false; ///< there was no room for the last one
};

} // namespace tavrel
