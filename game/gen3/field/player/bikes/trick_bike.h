#pragma once

#include "game/gen3/field/player/bikes/bike_frame.h"

namespace tavrel {

/// Tolquay's trick bike: stands and rides on its back wheel, hops, jumps to the side and turns in
/// the air.
///
/// Each step first decides what the rider is up to, from its state and the buttons; its states run
/// on within a frame until one has decided. Then the trick is done, as far as the way allows.
class Gen3TrickBike {
public:
    explicit Gen3TrickBike(Gen3BikeFrame& frame) : frame_(frame) {}

    void move(const Gen3Ride& ride, Gen3Requests& requests);

    /// Once a frame, also while the rider is in a movement: how long the buttons have been held.
    void watch(Gen3Direction direction, int buttons);

    /// Where a jump goes that has been asked for just now, or NOWHERE.
    Gen3Direction jump_direction() const;

    void get_on();

    /// On a bumpy slope only the back wheel touches the ground.
    void rise_on_bumpy_slope();
    bool on_bumpy_slope() const;

private:
    enum class State {
        NORMAL,
        TURNING,
        WHEELIE_STANDING,
        BUNNY_HOP,
        WHEELIE_MOVING,
        SIDE_JUMP,
        TURN_JUMP
    };
    using Trick = void (Gen3TrickBike::*)(Gen3Direction, Gen3Requests&);

    // What the rider is up to; these may change where it goes.

    Trick decide(Gen3Ride& ride);
    Trick ride_on(Gen3Ride& ride);
    Trick turn(Gen3Ride& ride);
    Trick balance(Gen3Ride& ride);
    Trick hop(Gen3Ride& ride);
    Trick ride_on_wheel(Gen3Ride& ride);

    // The tricks.

    void face(Gen3Direction direction, Gen3Requests& requests);
    void face_if_possible(Gen3Direction direction, Gen3Requests& requests);
    void roll(Gen3Direction direction, Gen3Requests& requests);
    void raise_wheel(Gen3Direction direction, Gen3Requests& requests);
    void lower_wheel(Gen3Direction direction, Gen3Requests& requests);
    void keep_balance(Gen3Direction direction, Gen3Requests& requests);
    void hop_in_place(Gen3Direction direction, Gen3Requests& requests);
    void hop_on(Gen3Direction direction, Gen3Requests& requests);
    void jump_aside(Gen3Direction direction, Gen3Requests& requests);
    void jump_round(Gen3Direction direction, Gen3Requests& requests);
    void roll_on_wheel(Gen3Direction direction, Gen3Requests& requests);
    void roll_raising_wheel(Gen3Direction direction, Gen3Requests& requests);
    void roll_lowering_wheel(Gen3Direction direction, Gen3Requests& requests);

    void roll_wheelie(Gen3Action standing, Gen3Action moving, Gen3Direction direction,
                      Gen3Requests& requests);
    void hop_with(Gen3Action action, Gen3Direction direction, int copied, Gen3Requests& requests);
    Gen3Direction possible(Gen3Direction direction) const;
    Gen3Direction moving() const { return frame_.body.object().movement_direction; }

    /// What is held, and for how many frames already.
    struct Held {
        int what = 0;
        Clamped<0, 255> frames;
    };
    bool note(Held& held, int what);

    Gen3BikeFrame& frame_;
    State state_ = State::NORMAL;
    Gen3Direction new_direction_ = NOWHERE;
    Held pad_, buttons_;
};

} // namespace tavrel
