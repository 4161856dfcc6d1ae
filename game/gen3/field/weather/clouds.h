#pragma once

#include "game/gen3/field/weather/veil.h"

namespace tavrel {

/// Three clouds over a sunny map. They have their places on it, where they drift to the west.
class Gen3Clouds : public Gen3Veil {
public:
    explicit Gen3Clouds(Gen3WeatherStage& stage) : Gen3Veil(stage, {{12, 8}, 1, 1, false, false}) {}

private:
    class Cloud;

    void put_up() override;
    void take_down() override;
};

} // namespace tavrel
