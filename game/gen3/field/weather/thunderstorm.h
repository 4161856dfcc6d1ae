#pragma once

#include "game/gen3/field/weather/raindrops.h"

namespace tavrel {

/// Rain with lightning: some short bolts, perhaps a long one, then quiet for a while. Thunder
/// follows in its own time.
class Gen3Thunderstorm : public Gen3WeatherShow {
public:
    Gen3Thunderstorm(Gen3WeatherStage& stage, Gen3Raindrops& drops)
        : Gen3WeatherShow(stage), drops_(drops) {}

    void run() override;
    bool wind_down() override;

private:
    void prepare(Gen3Weather weather) override;
    bool time_is_up() { return --timer_ == 0; }
    void start_short_bolt();
    void expect_thunder(int most_frames);
    void step_thunder();

    Gen3Raindrops& drops_;
    int timer_ = 0;
    int short_bolts_ = 0;
    bool long_bolt_ = false;
    bool may_end_ = false;
    bool thunder_comes_ = false;
    int thunder_timer_ = 0;
};

} // namespace tavrel
