#pragma once

#include "game/gen3/field/player/moving_ground.h"

namespace tavrel {

/// The player's object under the player's buttons: on foot, on both bikes and on the water.
///
/// It lives for one map, at most as long as the object events that it was opened for.
class Gen3Avatar : public Gen3Player {
public:
    /// Stands on a grid cell of the camera's map. Null for a gender other than 0 and 1, a diagonal
    /// direction, or if there is no room for another object.
    static std::unique_ptr<Gen3Avatar> open(Gen3ObjectEvents& objects, Cell at,
                                            Gen3Direction direction, int gender);

    std::unique_ptr<Gen3Player> arrive(Gen3ObjectEvents& objects, Cell at,
                                       bool afoot) const override;

    /// The camera follows it: it goes no further than the view can.
    void track_camera() { object().tracked_by_camera = true; }

    // A frame.

    void update_tile_state() override;
    Gen3Requests step(Gen3Direction direction, int new_keys, int held_keys) override;
    Gen3Requests step_movement_tasks() override;

    // How it goes.

    Gen3Object& object() override { return body_.object(); }
    int slot() const { return body_.slot; }
    int gender() const { return body_.gender; }
    Tile tile_state() const override { return tile_state_; }
    Running running_state() const override { return body_.running; }
    bool dashing() const override { return body_.travel.dashing; }
    bool accepts_field_buttons() const override;
    bool on_forced_tile() const override;
    bool faces_fishable_water() const { return collisions_.faces_fishable_water(); }

    // Scripts hold it still.

    void freeze_for_script() override;
    void stop_for_script() override;

    // What nobody on the field asks for by itself.

    /// On another way to travel. What the edition lacks changes nothing, but that a trick bike
    /// becomes a fast one.
    void change_to(Gen3PlayerState state);

    /// Onto a bike, or off the one that it rides.
    Gen3Requests get_on_off(Gen3PlayerState bike);

    /// See Gen3PlayerTasks for these three.
    Gen3Requests surf(const Gen3Helper& helper);
    bool use_move(int effect, const Gen3Helper& helper) { return tasks_.use_move(effect, helper); }
    void climb_waterfall(const Gen3Helper& helper) { tasks_.climb_waterfall(helper); }

    /// The gates of the camera's map, once its variables have been cleared for it.
    Gen3RotatingGates& gates() { return collisions_.gates(); }

    Gen3BikeFrame::Challenge& cycling_challenge() { return bike_.challenge(); }

    // For who takes the player over, such as a trainer or a bird.

    void cancel_forced_movement() { ground_.let_go(); }
    void pose() { tasks_.pose(); }
    Gen3PlayerBody& body() { return body_; }

private:
    Gen3Avatar(Gen3ObjectEvents& objects, int slot, int gender);

    bool is_free(Gen3Direction direction);
    void clear_movement();
    void walk(Gen3Direction direction, bool hurries, Gen3Requests& requests);
    bool may_run() const;

    Gen3PlayerBody body_;
    Gen3PlayerTasks tasks_{body_};
    Gen3PlayerCollisions collisions_{body_, tasks_};
    Gen3Bike bike_{body_, collisions_};
    Gen3MovingGround ground_{body_, collisions_, tasks_, bike_};
    Tile tile_state_ = Tile::NOT_MOVING;
};

} // namespace tavrel
