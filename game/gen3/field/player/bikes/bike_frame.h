#pragma once

#include "game/gen3/field/player/player_collisions.h"

namespace tavrel {

/// How fast the player is, as the ground and trainers see it.
enum class Gen3Speed { STANDING, NORMAL, FAST, FASTER, FASTEST };

/// What a rider does in a frame.
struct Gen3Ride {
    Gen3Direction direction = NOWHERE;
    bool brake_pressed = false, brake_held = false; ///< B
};

/// What all bikes are made of.
class Gen3BikeFrame {
public:
    Gen3BikeFrame(Gen3PlayerBody& player_body, Gen3PlayerCollisions& collisions)
        : body(player_body), collisions_(collisions) {}

    Gen3PlayerBody& body;

    /// How far the fast bike has got up speed, from 0 to 2; for the trick bike frames that it
    /// waits.
    Byte counter;
    int speed = 0; ///< 0 for one that stands

    void stop() { counter = speed = 0; }

    /// Rails hold a bike that would turn off them.
    bool can_face(Gen3Direction direction) const;

    /// Goes into the next cell, where bikes meet more than walkers do.
    Gen3Collision enter(Gen3Direction direction, Gen3Requests& requests);

    /// Down a ledge, or against whatever else it is.
    void run_into(Gen3Collision collision, Gen3Direction direction, Gen3Requests& requests) {
        collisions_.run_into(collision, direction, Gen3Action::STEP, requests);
    }

    /// A cycling challenge counts what the player runs into, up to 100.
    struct Challenge {
        bool on = false;
        Clamped<0, 100> collisions;
    };
    Challenge challenge;

private:
    Gen3PlayerCollisions& collisions_;
};

/// Whether a bike gets no further; long rails let it pass.
constexpr bool stops_bike(Gen3Collision collision) {
    return collision >= Gen3Collision::OUTSIDE_RANGE &&
           collision <= Gen3Collision::ISOLATED_HORIZONTAL_RAIL;
}

} // namespace tavrel
