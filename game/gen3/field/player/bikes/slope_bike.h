#pragma once

#include "game/gen3/field/player/bikes/bike_frame.h"

namespace tavrel {

/// The only bike of Hadrune and Wenthal. It rolls down the cycling road by itself.
class Gen3SlopeBike {
public:
    explicit Gen3SlopeBike(Gen3BikeFrame& frame) : frame_(frame) {}

    void move(const Gen3Ride& ride, Gen3Requests& requests);
    void get_on() { state_ = State::NORMAL; }

private:
    enum class State { NORMAL, SLOPE };

    bool is_pulled() const;
    void ride_slope(const Gen3Ride& ride, bool rolls, Gen3Requests& requests);
    void ride_on(const Gen3Ride& ride, bool may_turn, Gen3Requests& requests);
    void turn(Gen3Direction direction);
    void roll(Gen3Direction direction, Gen3Requests& requests);

    Gen3BikeFrame& frame_;
    State state_ = State::NORMAL;
};

} // namespace tavrel
