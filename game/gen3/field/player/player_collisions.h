#pragma once

#include "game/gen3/field/player/player_tasks.h"
#include "game/gen3/field/player/rotating_gates.h"

namespace tavrel {

/// What the player meets on its way into the next cell, and what comes of it.
///
/// A test changes nothing. Who moves the player enters the cell: then a gate turns, a boulder
/// rolls, a surfer gets ashore. So enter it once a step.
class Gen3PlayerCollisions {
public:
    Gen3PlayerCollisions(Gen3PlayerBody& body, Gen3PlayerTasks& tasks)
        : body_(body), tasks_(tasks) {}

    Gen3Collision enter(Gen3Direction direction, Gen3Requests& requests);

    /// The same without the stairs of Hadrune and Wenthal, which bikes don't take.
    Gen3Collision ride_into(Gen3Direction direction, Gen3Requests& requests);

    /// Jumps down a ledge; other things it bumps into, with a step on the spot.
    void run_into(Gen3Collision collision, Gen3Direction direction, Gen3Action step,
                  Gen3Requests& requests);

    /// Whether anything but a way on lies ahead, for a player who only stands there.
    bool is_blocked(Gen3Direction direction) const;

    bool faces_fishable_water() const;

    Gen3RotatingGates& gates() { return gates_; }

    /// What ground of Tolquay is to a trick bike: a rail, a bumpy slope, or NONE.
    static Gen3Collision track_on(int behavior);

private:
    bool gets_ashore(Cell cell) const;
    int boulder_at(Cell cell, Gen3Direction direction) const;
    Gen3Collision base(Gen3Direction direction) const;
    Gen3Collision track_ahead(Gen3Direction direction) const;

    Gen3PlayerBody& body_;
    Gen3PlayerTasks& tasks_;
    Gen3RotatingGates gates_{body_.objects.camera(), body_.events()};
};

/// Whether the player bumps into it. It does not where something has begun to move, nor against
/// gates and stairs.
constexpr bool is_bump(Gen3Collision collision) {
    return collision < Gen3Collision::STOP_SURFING || collision > Gen3Collision::ROTATING_GATE;
}

} // namespace tavrel
