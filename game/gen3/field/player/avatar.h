#pragma once

#include "game/gen3/field/player/moving_ground.h"

namespace tavrel {

/// The player's object under the player's buttons: on foot, on both bikes and on the water.
///
/// It lives for one map, at most as long as the object events that it was opened for. In each frame
/// update_tile_state() comes first, then step() unless something else has taken the frame, then
/// step_movement_tasks(); the object events follow.
class Gen3Avatar {
public:
    /// Stands on a grid cell of the camera's map. Null for a gender other than 0 and 1, a diagonal
    /// direction, or if there is no room for another object.
    static std::unique_ptr<Gen3Avatar> open(Gen3ObjectEvents& objects, Cell at,
                                            Gen3Direction direction, int gender);

    /// The same player on a grid cell of the next map, followed by its camera: on foot and facing
    /// south or, without `afoot`, as it left.
    std::unique_ptr<Gen3Avatar> arrive(Gen3ObjectEvents& objects, Cell at, bool afoot) const;

    /// The camera follows it: it goes no further than the view can.
    void track_camera() { object().tracked_by_camera = true; }

    // A frame.

    void update_tile_state();

    /// One step of control: where the pad points, and the Gen3Key bits of this frame.
    Gen3Requests step(Gen3Direction direction, int new_keys, int held_keys);

    /// What it does by itself: gets onto the water, pushes a boulder.
    Gen3Requests step_movement_tasks();

    // How it goes.

    Gen3Object& object() { return body_.object(); }
    int slot() const { return body_.slot; }
    int gender() const { return body_.gender; }
    Gen3Player::Tile tile_state() const { return tile_state_; }
    Gen3Player::Running running_state() const { return body_.running; }
    bool dashing() const { return body_.travel.dashing; } ///< runs: more trainers notice it
    bool accepts_field_buttons() const;                   ///< whether A may talk to somebody now
    bool on_forced_tile() const;                          ///< the ground moves it
    bool whirls() const { return ground_.spins(); }       ///< on, over ordinary ground, too
    bool is_carried() const { return tile_state_ == Gen3Player::Tile::CENTER && on_forced_tile(); }
    bool faces_fishable_water() const { return collisions_.faces_fishable_water(); }

    // Scripts hold it still.

    void freeze_for_script(); ///< not between two cells
    void stop_for_script();   ///< when all stand still

    // What nobody on the field asks for by itself.

    /// On another way to travel. What the edition lacks changes nothing, but that a trick bike
    /// becomes a fast one.
    void change_to(Gen3PlayerState state);

    bool may_get_on_bike() const;  ///< from foot, where bikes are allowed
    bool may_get_off_bike() const; ///< not where only the trick bike gets on

    /// Onto a bike, or off the one that it rides.
    Gen3Requests get_on_off(Gen3PlayerState bike);

    /// See Gen3PlayerTasks for these three. The player stands still first: who has slid here could
    /// not pose, who has jumped to the side would go on that way.
    Gen3Requests surf(const Gen3Helper& helper);
    bool use_move(int effect, const Gen3Helper& helper);
    void climb_waterfall(const Gen3Helper& helper);

    /// The gates of the camera's map, once its variables have been cleared for it.
    Gen3RotatingGates& gates() { return collisions_.gates(); }

    Gen3BikeFrame::Challenge& cycling_challenge() { return bike_.challenge(); }

    // For who takes the player over, such as a trainer or a bird.

    void cancel_forced_movement() { ground_.let_go(); }
    void stand_still(); ///< also in the middle of a step on the spot
    void pose() { tasks_.pose(); }
    Gen3PlayerBody& body() { return body_; }

private:
    Gen3Avatar(Gen3ObjectEvents& objects, int slot, int gender);

    bool is_free(Gen3Direction direction);
    void clear_movement();
    void end_bump();
    void walk(Gen3Direction direction, bool hurries, Gen3Requests& requests);
    bool may_run() const;

    Gen3PlayerBody body_;
    Gen3PlayerTasks tasks_{body_};
    Gen3PlayerCollisions collisions_{body_, tasks_};
    Gen3Bike bike_{body_, collisions_};
    Gen3MovingGround ground_{body_, collisions_, tasks_, bike_};
    Gen3Player::Tile tile_state_ = Gen3Player::Tile::NOT_MOVING;
};

} // namespace tavrel
