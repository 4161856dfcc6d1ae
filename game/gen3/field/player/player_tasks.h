#pragma once

#include <array>

#include "game/gen3/field/player/player_body.h"

namespace tavrel {

/// What the player does by itself, over many frames: it pushes a boulder, gets onto the water and
/// off it, poses for a field move, climbs a waterfall, is thrown about by a mat.
///
/// One task runs at a time, and a new one takes the place of another. As long, the player takes no
/// steps; most tasks lock the controls too.
class Gen3PlayerTasks {
public:
    explicit Gen3PlayerTasks(Gen3PlayerBody& body) : body_(body) {}

    /// One frame of the task, and of the shows that the player waits for.
    void step(Gen3Requests& requests);

    // Begun by where the player goes.

    void push(int boulder, Gen3Direction direction);
    void dismount(Gen3Direction direction, Gen3Requests& requests);
    void jump_on_mat(Gen3Requests& requests);
    void spin_on_mat(Gen3Requests& requests);

    // Begun by scripts and menus, for a creature that helps.

    /// Onto the water ahead.
    void surf(const Gen3Helper& helper, Gen3Requests& requests);

    /// Gen3Effect names what is used: cutting, breaking rocks, strength, opening a secret base.
    /// False for anything else, and for what the edition lacks.
    bool use_move(int effect, const Gen3Helper& helper);

    void climb_waterfall(const Gen3Helper& helper);

    /// With an arm in the air.
    void pose();

    bool settles_next = false; ///< a mat has let go: see Gen3Travel::settled

private:
    using Task = void (Gen3PlayerTasks::*)(Gen3Requests&);

    void begin_push(Gen3Requests& requests);
    void end_push(Gen3Requests& requests);
    void jump_ashore(Gen3Requests& requests);
    void land(Gen3Requests& requests);

    void turn_to_water(Gen3Requests& requests);
    void pose_for_surfing(Gen3Requests& requests);
    void show_surfer(Gen3Requests& requests);
    void jump_onto_water(Gen3Requests& requests);
    void begin_surfing(Gen3Requests& requests);

    void pose_for_move(Gen3Requests& requests);
    void show_after_pose(Gen3Requests& requests);
    void lower_arm(Gen3Requests& requests);
    void carry_out_move(Gen3Requests& requests);
    void use_strength(Gen3Requests& requests);

    void show_climber(Gen3Requests& requests);
    void begin_climb(Gen3Requests& requests);
    void climb(Gen3Requests& requests);

    void jump_in_place(Gen3Requests& requests);
    void turn_on_mat(Gen3Requests& requests);
    void wait_on_mat(Gen3Requests& requests);
    void leave_mat(Gen3Requests& requests);

    bool is_moving() const {
        return Gen3ObjectEvents::held_status(body_.object()) == Gen3Held::RUNNING;
    }
    void take_over();
    void let_go();
    void end() { task_ = nullptr; }

    Gen3PlayerBody& body_;
    Task task_ = nullptr;
    Gen3Direction direction_ = NOWHERE;
    int boulder_ = -1;
    Gen3Helper helper_;
    Cell water_;
    int effect_ = -1;
    int turns_ = 0; ///< whole ones on a mat, or jumps
};

} // namespace tavrel
