/*
 * Rides a bike whose pace builds up from cell to cell and dies away once the pad is let go. move()
 * sorts each step into speeding up, rolling on, standing or turning; speed_up() and slow_down()
 * both lead to ride(), which tries the next cell and starts the movement. frame_.counter picks the
 * pace of the next cell, while frame_.speed holds for how many cells the bike would still roll.
 */
#include "game/gen3/field/player/bikes/fast_bike.h"

#include <algorithm>

namespace tavrel {

using Running = Gen3Player::Running;

namespace {

constexpr int FULL_SPEED = 2; ///< of the counter
constexpr Gen3Action PACES[] = {Gen3Action::WALK, Gen3Action::WALK_FAST, Gen3Action::WALK_FASTER};

} // namespace

void Gen3FastBike::move(const Gen3Ride& ride, Gen3Requests& requests) {
    Gen3PlayerBody& body = frame_.body;
    const Gen3Direction direction = ride.direction, moving = body.object().movement_direction;
    const bool rolling = frame_.speed != 0;
    // A rider who is MOVING needs no turn first: another direction goes straight to speed_up() and
    // keeps the counter.
    if (direction != NOWHERE && (direction == moving || body.running == Running::MOVING)) {
        body.running = Running::MOVING;
        speed_up(direction, requests);
    } else if (rolling) {
        body.running = Running::MOVING;
        slow_down(requests);
    } else if (direction == NOWHERE) {
        body.running = Running::NOT_MOVING;
        stop_facing(moving);
    } else {
        body.running = Running::TURN_DIRECTION;
        if (frame_.can_face(direction)) {
            body.act(Gen3Action::STEP_FAST, direction, Gen3Copied::FACE);
            frame_.stop();
        } else {
            stop_facing(body.object().facing);
        }
    }
}

void Gen3FastBike::speed_up(Gen3Direction direction, Gen3Requests& requests) {
    // A rail that bars the direction doesn't turn the bike: it rolls on as it went, or stands if
    // it has no speed left.
    if (!frame_.can_face(direction)) {
        frame_.speed != 0 ? slow_down(requests)
                          : stop_facing(frame_.body.object().movement_direction);
    } else if (ride(direction, requests)) {
        // From a stand, the first three cells are ridden with the counter at 0, 1 and 2 and leave
        // speed at 0, 1 and 3.
        frame_.speed = frame_.counter + frame_.counter / 2;
        frame_.counter = std::min(frame_.counter + 1, FULL_SPEED);
    }
}

void Gen3FastBike::slow_down(Gen3Requests& requests) {
    // With speed at 3 the bike rolls three more cells, at counter 2, 1 and 0. After a single cell
    // speed is still 0, so it stops at once.
    frame_.counter = --frame_.speed;
    ride(frame_.body.object().movement_direction, requests);
}

void Gen3FastBike::stop_facing(Gen3Direction direction) {
    frame_.body.face(direction);
    frame_.stop();
}

/// Whether the bike is on its way into the next cell. It keeps its speed over a ledge.
bool Gen3FastBike::ride(Gen3Direction direction, Gen3Requests& requests) {
    const Gen3Collision collision = frame_.enter(direction, requests);
    if (stops_bike(collision)) {
        if (collision != Gen3Collision::LEDGE_JUMP) {
            frame_.stop();
        }
        frame_.run_into(collision, direction, requests);
        return false;
    }
    frame_.body.act(PACES[frame_.counter], direction, Gen3Copied::WALK);
    return true;
}

} // namespace tavrel
