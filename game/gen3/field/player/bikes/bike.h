#pragma once

#include "game/gen3/field/player/bikes/fast_bike.h"
#include "game/gen3/field/player/bikes/slope_bike.h"
#include "game/gen3/field/player/bikes/trick_bike.h"

namespace tavrel {

/// Whatever the player rides on.
class Gen3Bike {
public:
    Gen3Bike(Gen3PlayerBody& body, Gen3PlayerCollisions& collisions) : frame_(body, collisions) {}

    /// The rider has just got on.
    void get_on();

    /// One step; the keys are Gen3Key bits.
    void move(Gen3Direction direction, int new_keys, int held_keys, Gen3Requests& requests);

    /// Once a frame, also while the rider is in a movement.
    void watch(int held_keys);

    Gen3Speed speed() const; ///< of the player, on foot too
    void stop() { frame_.stop(); }

    /// Whether only the back wheel touches the ground.
    bool on_bumpy_slope() const;
    void rise_on_bumpy_slope() { trick_.rise_on_bumpy_slope(); }

    Gen3BikeFrame::Challenge& challenge() { return frame_.challenge; }
    const Gen3BikeFrame::Challenge& challenge() const { return frame_.challenge; }

private:
    Gen3BikeFrame frame_;
    Gen3FastBike fast_{frame_};
    Gen3TrickBike trick_{frame_};
    Gen3SlopeBike slope_{frame_};
};

} // namespace tavrel
