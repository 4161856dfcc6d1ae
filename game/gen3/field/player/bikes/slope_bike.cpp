/*
 * Rides a bike that ordinary ground leaves to the pad and that certain slopes pull south. move()
 * compares state_, which tells whether the last step was on the pull, with the ground under the
 * bike now, and picks ride_slope() or ride_on(). Both ask frame_.enter() for the next cell before
 * they move the body. There is no build-up of speed: the pace follows from the ground and the pad
 * in each step.
 */
#include "game/gen3/field/player/bikes/slope_bike.h"

namespace tavrel {

using Running = Gen3Player::Running;

namespace {

constexpr int FIRST_SLOPE = 208, LAST_SLOPE = 209; ///< ground that pulls south

} // namespace

bool Gen3SlopeBike::is_pulled() const {
    const int behavior = frame_.body.object().current_behavior;
    return behavior >= FIRST_SLOPE && behavior <= LAST_SLOPE;
}

void Gen3SlopeBike::move(const Gen3Ride& ride, Gen3Requests& requests) {
    const bool rolls = ride.direction == NOWHERE || ride.direction == SOUTH;
    if (state_ == State::SLOPE && is_pulled()) {
        // Who lets go turns south.
        if (ride.direction != frame_.body.object().movement_direction) {
            // turn() also sets the state back to NORMAL, so the pull takes hold anew in the next
            // step.
            turn(ride.direction);
        } else {
            ride_slope(ride, rolls, requests);
        }
    } else if (state_ == State::SLOPE) {
        state_ = State::NORMAL;
        // The step off the slope may not turn on the spot, so the bike goes straight on where the
        // pad points.
        ride_on(ride, false, requests);
    } else if (is_pulled() && (!ride.brake_held || ride.direction != NOWHERE)) {
        state_ = State::SLOPE;
        ride_slope(ride, rolls && !ride.brake_held, requests);
    } else {
        ride_on(ride, true, requests);
    }
}

void Gen3SlopeBike::turn(Gen3Direction direction) {
    frame_.body.running = Running::TURN_DIRECTION;
    state_ = State::NORMAL;
    frame_.stop();
    frame_.body.face(direction);
}

void Gen3SlopeBike::ride_slope(const Gen3Ride& ride, bool rolls, Gen3Requests& requests) {
    const Gen3Direction direction = rolls ? SOUTH : ride.direction;
    frame_.body.running = Running::MOVING;
    const Gen3Collision collision = frame_.enter(direction, requests);
    // Anything but free ground, or a ledge while rolling, starts no movement here; the slope is
    // tried again in the next step.
    if (collision == Gen3Collision::NONE) {
        frame_.body.act(rolls ? Gen3Action::WALK_FASTER : Gen3Action::WALK, direction,
                        Gen3Copied::WALK);
    } else if (rolls && collision == Gen3Collision::LEDGE_JUMP) {
        frame_.body.jump_ledge(direction, requests);
    }
}

void Gen3SlopeBike::ride_on(const Gen3Ride& ride, bool may_turn, Gen3Requests& requests) {
    Gen3PlayerBody& body = frame_.body;
    const Gen3Direction moving = body.object().movement_direction;
    if (ride.direction == NOWHERE) {
        body.running = Running::NOT_MOVING;
        body.face(moving);
    } else if (may_turn && ride.direction != moving && body.running != Running::MOVING) {
        turn(ride.direction);
    } else {
        body.running = Running::MOVING;
        roll(ride.direction, requests);
    }
}

void Gen3SlopeBike::roll(Gen3Direction direction, Gen3Requests& requests) {
    const Gen3Collision collision = frame_.enter(direction, requests);
    if (stops_bike(collision)) {
        frame_.run_into(collision, direction, requests);
        return;
    }
    // enter() reports cracked ice as a collision of its own, which lets it slow the bike here
    // instead of passing for plain ground.
    const bool slow =
        collision == Gen3Collision::CRACKED_ICE || frame_.body.on_rock_stairs(direction);
    frame_.body.act(slow ? Gen3Action::WALK_FAST : Gen3Action::RIDE_CURRENT, direction,
                    Gen3Copied::WALK);
}

} // namespace tavrel
