#pragma once

#include "game/gen3/field/weather/veil.h"

namespace tavrel {

/// Three clouds of a sunny sky, which are seen in still water. They have their places on the map,
/// where they drift to the west.
class Gen3Clouds : public Gen3Veil {
public:
    explicit Gen3Clouds(Gen3WeatherStage& stage) : Gen3Veil(stage, {{12, 8}, 1, 1, false, false}) {}

private:
    class Cloud;

    void put_up() override;
    void take_down() override;
};

} // namespace tavrel
