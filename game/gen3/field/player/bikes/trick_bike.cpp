/*
 * Turns the pad and the B button into tricks in two stages: decide() goes by the state that the
 * last step left and returns one method, which move() then runs with a direction. Beside this,
 * watch() notes for how long pad and buttons have stayed the same, which jump_direction() needs.
 * From NORMAL, ride_on() leads to turns and wheelies, long balancing leads to hopping, and letting
 * go of B brings the wheel down except on a bumpy slope. frame_.counter counts the steps of a turn
 * or of balancing, while frame_.speed is only a flag that holds back another wheelie.
 */
#include "game/gen3/field/player/bikes/trick_bike.h"

#include "game/gen3/world/behaviors.h"

namespace tavrel {

using Running = Gen3Player::Running;

namespace {

// In frames.
constexpr int TRICK_WINDOW = 4;   ///< how fresh both buttons of a jump are
constexpr int TURN_DELAY = 6;     ///< as long a turn may still become a jump
constexpr int HOPPING_AFTER = 40; ///< of balancing

constexpr int WHEEL_UP_ANIM = 20, WHEEL_IS_UP = 1;

} // namespace

void Gen3TrickBike::get_on() {
    state_ = State::NORMAL;
    new_direction_ = NOWHERE;
    pad_ = buttons_ = Held();
}

bool Gen3TrickBike::on_bumpy_slope() const {
    return frame_.body.object().current_behavior == Gen3Behavior::TOLQUAY_BUMPY_SLOPE;
}

// Puts the wheel up through the animation alone, without an action. WHEELIE_STANDING sends the
// next step to balance(), which keeps the wheel up on this ground even without B.
void Gen3TrickBike::rise_on_bumpy_slope() {
    Gen3PlayerBody& body = frame_.body;
    if (body.travel.by == Gen3PlayerState::TRICK_BIKE &&
        body.behavior_here() == Gen3Behavior::TOLQUAY_BUMPY_SLOPE) {
        state_ = State::WHEELIE_STANDING;
        body.look_like(Gen3PlayerState::TRICK_BIKE);
        body.object().anim.set_and_start(WHEEL_UP_ANIM + anim_offset(moving()), WHEEL_IS_UP);
    }
}

// The buttons.

void Gen3TrickBike::watch(Gen3Direction direction, int buttons) {
    const bool pad_changed = note(pad_, direction), buttons_changed = note(buttons_, buttons);
    if (pad_changed || buttons_changed) {
        // Any change on the pad or the buttons lets ride_on() raise the wheel again, which it does
        // only while speed is 0.
        frame_.speed = 0;
    }
}

bool Gen3TrickBike::note(Held& held, int what) {
    const bool changed = held.what != what;
    // The frame of the change counts as 1, so a limit of 4 covers that frame and the three after
    // it.
    held.frames = changed ? 1 : held.frames + 1;
    held.what = what;
    return changed;
}

// B must be the only one of the watched buttons that is held, and both it and the pad must be
// fresh. With the pad held for 3 frames and B for 1 this gives the pad's direction; with the pad
// held for 5 it gives NOWHERE.
Gen3Direction Gen3TrickBike::jump_direction() const {
    return buttons_.what == Gen3Key::B && buttons_.frames <= TRICK_WINDOW &&
                   pad_.frames <= TRICK_WINDOW
               ? gen3_direction(pad_.what)
               : NOWHERE;
}

// What the rider is up to.

void Gen3TrickBike::move(const Gen3Ride& wanted, Gen3Requests& requests) {
    // decide() works on a copy because it rewrites the direction. It puts a real one in place of
    // NOWHERE, so the tricks needn't deal with a pad that was let go.
    Gen3Ride ride = wanted;
    const Trick trick = decide(ride);
    (this->*trick)(ride.direction, requests);
}

Gen3TrickBike::Trick Gen3TrickBike::decide(Gen3Ride& ride) {
    switch (state_) {
        case State::TURNING:
            return turn(ride);
        case State::WHEELIE_STANDING:
            return balance(ride);
        case State::BUNNY_HOP:
            return hop(ride);
        case State::WHEELIE_MOVING:
            return ride_on_wheel(ride);
        case State::SIDE_JUMP: {
            Gen3Object& player = frame_.body.object();
            // jump_aside() locked the facing and moved the player sideways. Setting the direction
            // back to the facing keeps the rider from going on that way.
            player.facing_locked = false;
            Gen3ObjectEvents::set_direction(player, player.facing);
            break;
        }
        default:
            break;
    }
    // Both jumps last for one step, so they end here and the pad is read as in ordinary riding.
    state_ = State::NORMAL;
    return ride_on(ride);
}

Gen3TrickBike::Trick Gen3TrickBike::ride_on(Gen3Ride& ride) {
    Running& running = frame_.body.running;
    // Turning and balancing both count up from here, so what an earlier trick left must go.
    frame_.counter = 0;
    if (ride.direction == NOWHERE) {
        ride.direction = moving();
        running = Running::NOT_MOVING;
        if (ride.brake_pressed) {
            state_ = State::WHEELIE_STANDING;
            return &Gen3TrickBike::raise_wheel;
        }
        return &Gen3TrickBike::face;
    }
    // Speed at 1 marks that this hold of B has had its wheelie. Without it a rider who keeps B
    // held after a jump would go up on one wheel at once.
    if (ride.direction == moving() && ride.brake_held && frame_.speed == 0) {
        frame_.speed = 1;
        state_ = State::WHEELIE_MOVING;
        return &Gen3TrickBike::roll_raising_wheel;
    }
    // A turn from a stand is put off, since it may still become a jump. A rider who is MOVING
    // turns without delay.
    if (ride.direction != moving() && running != Running::MOVING) {
        state_ = State::TURNING;
        new_direction_ = ride.direction;
        running = Running::NOT_MOVING;
        return turn(ride);
    }
    running = Running::MOVING;
    return &Gen3TrickBike::roll;
}

Gen3TrickBike::Trick Gen3TrickBike::turn(Gen3Ride& ride) {
    // The direction that began the turn stays in force, even if the pad has been let go or moved
    // since.
    ride.direction = new_direction_;
    frame_.counter = frame_.counter + 1;
    // The step that begins the turn makes the counter 1, so steps 1 to 6 may still become a jump
    // and the 7th turns the bike.
    if (frame_.counter > TURN_DELAY) {
        frame_.body.running = Running::TURN_DIRECTION;
        state_ = State::NORMAL;
        frame_.stop();
        return &Gen3TrickBike::face_if_possible;
    }
    // Until the buttons for a jump come, the bike goes on facing its old way.
    if (ride.direction != jump_direction()) {
        ride.direction = moving();
        return &Gen3TrickBike::face;
    }
    frame_.stop();
    frame_.speed = 1;
    // Facing north, a fresh south with B jumps round on the spot, while east or west jumps aside
    // into the next cell.
    if (ride.direction == opposite(moving())) {
        state_ = State::TURN_JUMP;
        return &Gen3TrickBike::jump_round;
    }
    frame_.body.running = Running::MOVING;
    state_ = State::SIDE_JUMP;
    return &Gen3TrickBike::jump_aside;
}

Gen3TrickBike::Trick Gen3TrickBike::balance(Gen3Ride& ride) {
    Running& running = frame_.body.running;
    running = Running::NOT_MOVING;
    // Only an unbroken hold of B counts towards hopping. Letting go on a bumpy slope starts again
    // from 0 but leaves the wheel up.
    frame_.counter = ride.brake_held ? frame_.counter + 1 : 0;
    if (!ride.brake_held && !on_bumpy_slope()) {
        ride.direction = moving();
        state_ = State::NORMAL;
        frame_.stop();
        return &Gen3TrickBike::lower_wheel;
    }
    // Checked before the pad, so the 40th step of holding B starts the hopping even if the rider
    // wants to go ahead.
    if (frame_.counter >= HOPPING_AFTER) {
        ride.direction = moving();
        state_ = State::BUNNY_HOP;
        frame_.stop();
        return &Gen3TrickBike::hop_in_place;
    }
    if (ride.direction == moving()) {
        running = Running::MOVING;
        state_ = State::WHEELIE_MOVING;
        frame_.stop();
        return &Gen3TrickBike::roll_on_wheel;
    }
    if (ride.direction == NOWHERE) {
        ride.direction = moving();
    } else {
        // The rider stays on one wheel and turns on the spot, as far as the rails allow.
        running = Running::TURN_DIRECTION;
    }
    return &Gen3TrickBike::keep_balance;
}

Gen3TrickBike::Trick Gen3TrickBike::hop(Gen3Ride& ride) {
    Running& running = frame_.body.running;
    if (!ride.brake_held) {
        frame_.stop();
        if (on_bumpy_slope()) {
            state_ = State::WHEELIE_STANDING;
            // Without B the slope still holds the wheel up, so balance() takes over within the
            // same step and no frame is lost.
            return balance(ride);
        }
        ride.direction = moving();
        running = Running::NOT_MOVING;
        state_ = State::NORMAL;
        return &Gen3TrickBike::lower_wheel;
    }
    if (ride.direction == NOWHERE) {
        ride.direction = moving();
        running = Running::NOT_MOVING;
        return &Gen3TrickBike::hop_in_place;
    }
    // The first hop towards another side is made on the spot. Once MOVING, hops go wherever the
    // pad points.
    if (ride.direction != moving() && running != Running::MOVING) {
        running = Running::TURN_DIRECTION;
        return &Gen3TrickBike::hop_in_place;
    }
    running = Running::MOVING;
    return &Gen3TrickBike::hop_on;
}

Gen3TrickBike::Trick Gen3TrickBike::ride_on_wheel(Gen3Ride& ride) {
    Running& running = frame_.body.running;
    const Gen3Direction facing = frame_.body.object().facing;
    const bool stands = ride.direction == NOWHERE;
    // Unlike a rider who is already MOVING, one who isn't turns on the spot first, with the wheel
    // up or coming down depending on B.
    const bool turns = !stands && ride.direction != facing && running != Running::MOVING;
    if (!ride.brake_held) {
        frame_.stop();
        if (on_bumpy_slope()) {
            state_ = State::WHEELIE_STANDING;
            // balance() sends a pad that points ahead back to WHEELIE_MOVING, so on the slope the
            // bike can climb on one wheel without B.
            return balance(ride);
        }
        state_ = State::NORMAL;
    } else if (stands) {
        state_ = State::WHEELIE_STANDING;
        // Balancing must count its steps to the first hop from 0.
        frame_.stop();
    }
    ride.direction = stands ? facing : ride.direction;
    running = stands || turns ? Running::NOT_MOVING : Running::MOVING;
    if (running == Running::MOVING) {
        return ride.brake_held ? &Gen3TrickBike::roll_on_wheel
                               : &Gen3TrickBike::roll_lowering_wheel;
    }
    return ride.brake_held ? &Gen3TrickBike::keep_balance : &Gen3TrickBike::lower_wheel;
}

// The tricks.

Gen3Direction Gen3TrickBike::possible(Gen3Direction direction) const {
    return frame_.can_face(direction) ? direction : moving();
}

void Gen3TrickBike::hop_with(Gen3Action action, Gen3Direction direction, int copied,
                             Gen3Requests& requests) {
    requests.push_back(Gen3Request::sound("bike_hop"));
    frame_.body.act(action, direction, copied);
}

void Gen3TrickBike::face(Gen3Direction direction, Gen3Requests&) {
    frame_.body.face(direction);
}

void Gen3TrickBike::face_if_possible(Gen3Direction direction, Gen3Requests&) {
    frame_.body.face(possible(direction));
}

void Gen3TrickBike::raise_wheel(Gen3Direction direction, Gen3Requests&) {
    frame_.body.act(Gen3Action::WHEELIE_RISE, possible(direction), Gen3Copied::FACE);
}

void Gen3TrickBike::lower_wheel(Gen3Direction direction, Gen3Requests&) {
    frame_.body.act(Gen3Action::WHEELIE_LOWER, possible(direction), Gen3Copied::FACE);
}

void Gen3TrickBike::keep_balance(Gen3Direction direction, Gen3Requests&) {
    frame_.body.act(Gen3Action::WHEELIE_FACE, possible(direction), Gen3Copied::FACE);
}

void Gen3TrickBike::hop_in_place(Gen3Direction direction, Gen3Requests& requests) {
    hop_with(Gen3Action::WHEELIE_HOP_IN_PLACE, possible(direction), Gen3Copied::FACE, requests);
}

void Gen3TrickBike::roll(Gen3Direction direction, Gen3Requests& requests) {
    // The rail under the bike is asked before enter(), so a refused direction neither tries the
    // next cell nor counts as a collision.
    if (!frame_.can_face(direction)) {
        frame_.body.face(moving());
        return;
    }
    const Gen3Collision collision = frame_.enter(direction, requests);
    if (stops_bike(collision)) {
        frame_.run_into(collision, direction, requests);
    } else {
        frame_.body.act(Gen3Action::RIDE_CURRENT, direction, Gen3Copied::WALK);
    }
}

void Gen3TrickBike::hop_on(Gen3Direction direction, Gen3Requests& requests) {
    if (!frame_.can_face(direction)) {
        hop_in_place(direction, requests);
        return;
    }
    const Gen3Collision collision = frame_.enter(direction, requests);
    if (collision == Gen3Collision::LEDGE_JUMP) {
        hop_with(Gen3Action::WHEELIE_HOP_FAR, direction, Gen3Copied::JUMP_FAR, requests);
    } else if (!stops_bike(collision) || collision == Gen3Collision::WHEELIE_HOP) {
        hop_with(Gen3Action::WHEELIE_HOP, direction, Gen3Copied::WALK, requests);
    } else if (is_bump(collision)) {
        hop_in_place(direction, requests);
    }
}

// Doesn't ask can_face() first, unlike roll() and hop_on(), which lets a bike leave a vertical
// rail to the east or west by jumping.
void Gen3TrickBike::jump_aside(Gen3Direction direction, Gen3Requests& requests) {
    const bool across = direction == WEST || direction == EAST;
    const Gen3Collision collision = frame_.enter(direction, requests);
    switch (collision) {
        case Gen3Collision::PUSHED_BOULDER:
            return;
        case Gen3Collision::NONE:
            break;
        case Gen3Collision::ISOLATED_VERTICAL_RAIL:
        case Gen3Collision::VERTICAL_RAIL:
            // A rail ahead can be jumped onto only from its side: a vertical one from the west or
            // east, but not along its length.
            if (!across) {
                return frame_.body.face(possible(direction));
            }
            break;
        case Gen3Collision::ISOLATED_HORIZONTAL_RAIL:
        case Gen3Collision::HORIZONTAL_RAIL:
            if (across) {
                return frame_.body.face(possible(direction));
            }
            break;
        default:
            return frame_.body.face(possible(direction));
    }
    // Must be set before the jump starts, so that the player moves aside without turning. decide()
    // lifts it in the next step.
    frame_.body.object().facing_locked = true;
    hop_with(Gen3Action::JUMP, direction, Gen3Copied::WALK, requests);
}

void Gen3TrickBike::jump_round(Gen3Direction direction, Gen3Requests& requests) {
    // The action takes the direction to turn away from: with the bike facing north and the pad
    // south, it gets north.
    hop_with(Gen3Action::JUMP_TURN_AWAY, opposite(direction), Gen3Copied::FACE, requests);
}

void Gen3TrickBike::roll_on_wheel(Gen3Direction direction, Gen3Requests& requests) {
    roll_wheelie(Gen3Action::WHEELIE_FACE, Gen3Action::WHEELIE_RIDE, direction, requests);
}

void Gen3TrickBike::roll_raising_wheel(Gen3Direction direction, Gen3Requests& requests) {
    roll_wheelie(Gen3Action::WHEELIE_RISE, Gen3Action::WHEELIE_RIDE_UP, direction, requests);
}

void Gen3TrickBike::roll_wheelie(Gen3Action standing, Gen3Action riding, Gen3Direction direction,
                                 Gen3Requests& requests) {
    Gen3PlayerBody& body = frame_.body;
    if (!frame_.can_face(direction)) {
        // A rail that bars the direction leaves the bike in place, with the wheel still being
        // raised or already up, as the caller chose.
        body.act(standing, moving(), Gen3Copied::FACE);
        return;
    }
    const Gen3Collision collision = frame_.enter(direction, requests);
    if (!stops_bike(collision)) {
        body.act(riding, direction, Gen3Copied::WALK);
        // ride_on() starts a wheelie without setting this. Otherwise ride_on_wheel() could take a
        // new direction for a turn on the spot.
        body.running = Running::MOVING;
    } else if (collision == Gen3Collision::LEDGE_JUMP) {
        hop_with(Gen3Action::WHEELIE_HOP_FAR, direction, Gen3Copied::JUMP_FAR, requests);
    } else if (collision == Gen3Collision::WHEELIE_HOP ||
               (collision <= Gen3Collision::OBJECT_EVENT && on_bumpy_slope())) {
        body.act(Gen3Action::WHEELIE_FACE, direction, Gen3Copied::FACE);
    } else if (collision <= Gen3Collision::OBJECT_EVENT) {
        requests.push_back(Gen3Request::sound("wall_hit"));
        body.act(Gen3Action::WHEELIE_STEP, direction, Gen3Copied::WALK);
    }
}

/// On both wheels again, also against a wall.
void Gen3TrickBike::roll_lowering_wheel(Gen3Direction direction, Gen3Requests& requests) {
    Gen3PlayerBody& body = frame_.body;
    if (!frame_.can_face(direction)) {
        body.act(Gen3Action::WHEELIE_LOWER, moving(), Gen3Copied::FACE);
        return;
    }
    const Gen3Collision collision = frame_.enter(direction, requests);
    if (!stops_bike(collision)) {
        body.act(Gen3Action::WHEELIE_RIDE_DOWN, direction, Gen3Copied::WALK);
    } else if (collision == Gen3Collision::LEDGE_JUMP) {
        // The wheel is on its way down and the state is already NORMAL, so this is the plain jump
        // and not the far hop of a wheelie.
        body.jump_ledge(direction, requests);
    } else if (is_bump(collision)) {
        body.act(Gen3Action::WHEELIE_LOWER, direction, Gen3Copied::FACE);
    }
}

} // namespace tavrel
