#pragma once

#include "game/gen3/field/player/bikes/bike_frame.h"

namespace tavrel {

/// Tolquay's fast bike: gets up speed over three cells and rolls on when it is let go.
class Gen3FastBike {
public:
    explicit Gen3FastBike(Gen3BikeFrame& frame) : frame_(frame) {}

    void move(const Gen3Ride& ride, Gen3Requests& requests);

private:
    void speed_up(Gen3Direction direction, Gen3Requests& requests);
    void slow_down(Gen3Requests& requests);
    void stop_facing(Gen3Direction direction);
    bool ride(Gen3Direction direction, Gen3Requests& requests);

    Gen3BikeFrame& frame_;
};

} // namespace tavrel
