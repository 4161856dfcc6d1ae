#pragma once

#include <cstdint>

#include "game/gen3/field/weather/veil.h"

namespace tavrel {

/// Ash that sinks slowly.
class Gen3Ash : public Gen3TiledVeil {
public:
    explicit Gen3Ash(Gen3WeatherStage& stage)
        : Gen3TiledVeil(stage, {{16, 0}, 1, 1, true, false}) {}

    void run() override;

private:
    void prepare(Gen3Weather weather) override;
    Cloth cloth() const override;
    void move(Tile& tile) override;
    void take_down() override;

    bool begun_ = false;
    int x_ = 0;
};

/// Sand that blows in waves, with whirls that rise through it.
class Gen3Sandstorm : public Gen3TiledVeil {
public:
    explicit Gen3Sandstorm(Gen3WeatherStage& stage) : Gen3TiledVeil(stage, {{16, 0}, 0, 0}) {}

    void run() override;

private:
    class Whirl;

    void reset_drift() override;
    void drift() override;
    Cloth cloth() const override;
    void move(Tile& tile) override;
    void put_up() override;
    void take_down() override;

    int x_ = 0, y_ = 0;
    std::uint32_t blown_x_ = 0, blown_y_ = 0; ///< in 1/256 of a pixel
    int wave_ = 0, frames_ = 0;               ///< the wind follows a sine
};

} // namespace tavrel
