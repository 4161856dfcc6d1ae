/*
 * Tells a bike where it may face and what it meets in the next cell. can_face() goes by the rail
 * under the bike, while enter() takes the collision from collisions_ and adds what matters to
 * riders only. The bikes choose between riding, jumping and stopping by the result of enter().
 */
#include "game/gen3/field/player/bikes/bike_frame.h"

#include "game/gen3/world/behaviors.h"

namespace tavrel {

bool Gen3BikeFrame::can_face(Gen3Direction direction) const {
    const Gen3Collision track = Gen3PlayerCollisions::track_on(body.object().current_behavior);
    const bool across = direction == WEST || direction == EAST;
    return across ? track != Gen3Collision::ISOLATED_VERTICAL_RAIL &&
                        track != Gen3Collision::VERTICAL_RAIL
                  : track != Gen3Collision::ISOLATED_HORIZONTAL_RAIL &&
                        track != Gen3Collision::HORIZONTAL_RAIL;
}

Gen3Collision Gen3BikeFrame::enter(Gen3Direction direction, Gen3Requests& requests) {
    Gen3Collision collision = collisions_.ride_into(direction, requests);
    // Higher values already say what is special about the cell, so they skip the checks below and
    // the challenge doesn't count them.
    if (collision > Gen3Collision::OBJECT_EVENT) {
        return collision;
    }
    if (body.group == Gen3Group::HAWE &&
        body.behavior_ahead(direction) == Gen3Behavior::HAWE_CRACKED_ICE) {
        return Gen3Collision::CRACKED_ICE;
    }
    if (collision == Gen3Collision::NONE && body.refuses_running(body.behavior_ahead(direction))) {
        collision = Gen3Collision::IMPASSABLE;
    }
    // Cells that merely refuse running have become IMPASSABLE by now, so they count as well.
    if (challenge.on && is_tolquay(body.group) && collision != Gen3Collision::NONE) {
        challenge.collisions = challenge.collisions + 1;
    }
    return collision;
}

} // namespace tavrel
