#pragma once

#include "game/gen3/field/weather/veil.h"

namespace tavrel {

/// Fog that drifts to the west. Thinner and in other water it is the murk under the sea, where
/// bubbles may rise.
class Gen3HorizontalFog : public Gen3TiledVeil {
public:
    explicit Gen3HorizontalFog(Gen3WeatherStage& stage);

    void run() override;
    bool wind_down() override;

private:
    class Bubble;

    void prepare(Gen3Weather weather) override;
    void reset_drift() override { x_ = drifted_ = frames_ = 0; }
    void drift() override;
    Cloth cloth() const override;
    void move(Tile& tile) override;

    void add_bubbles();

    int x_ = 0, drifted_ = 0, frames_ = 0;

    bool bubbles_ = false;
    int bubble_count_ = 0, bubble_timer_ = 0;
    std::size_t next_delay_ = 0, next_place_ = 0;
};

/// Fog that drifts to the south-west.
class Gen3DiagonalFog : public Gen3TiledVeil {
public:
    explicit Gen3DiagonalFog(Gen3WeatherStage& stage) : Gen3TiledVeil(stage, {{12, 8}, 8, 1}) {}

private:
    void reset_drift() override { x_ = y_ = drifted_x_ = drifted_y_ = frames_x_ = frames_y_ = 0; }
    void drift() override;
    Cloth cloth() const override;
    void move(Tile& tile) override;

    int x_ = 0, y_ = 0;
    int drifted_x_ = 0, drifted_y_ = 0, frames_x_ = 0, frames_y_ = 0;
};

} // namespace tavrel
