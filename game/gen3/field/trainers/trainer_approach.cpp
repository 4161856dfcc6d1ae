/*
 * Brings one trainer to the player, or only out of the ash, as a state machine that is stepped
 * once a frame. stage_ points to the method for the current stage, which sets the next one and
 * returns true if that shall run in the same frame. give() hands out movements, and is_ready()
 * tells when an object can take another. The normal way ends with ending_, upon which step() sends
 * the request that lets the script go on; a reveal runs through step_reveal() and sends no such
 * request.
 */
#include "game/gen3/field/trainers/trainer_approach.h"

#include "game/gen3/field/objects/movement_types.h"
#include "game/gen3/world/effects.h"

namespace tavrel {

namespace {

// An object that nobody sees, for the camera to follow.
constexpr int CAMERA = 127, CAMERA_GRAPHICS = 18, CAMERA_ELEVATION = 3;

/// From how many cells to go the camera looks first.
constexpr int FAR_AWAY = 3;

/// The command of the ash's animation at which somebody jumps out of it.
constexpr int ASH_IS_OPEN = 2;

/// Whether an object can take another movement; a finished one makes room.
bool is_ready(Gen3Object& object) {
    Gen3ObjectEvents::clear_held_if_finished(object);
    return !Gen3ObjectEvents::is_overridden(object);
}

} // namespace

std::shared_ptr<Gen3TrainerApproach> Gen3TrainerApproach::reveal(Gen3ObjectEvents& objects,
                                                                 Gen3Avatar& player, int slot) {
    auto task = std::make_shared<Gen3TrainerApproach>(objects, player, slot, 1);
    task->is_reveal_ = true;
    // With a stage set from the start, is_waiting() is false and the task runs without begin().
    task->stage_ = &Gen3TrainerApproach::turn_in_ash;
    return task;
}

void Gen3TrainerApproach::begin(Gen3Requests& requests) {
    has_begun_ = true;
    stage_ = &Gen3TrainerApproach::notice;
    step(requests);
}

void Gen3TrainerApproach::step(Gen3Requests& requests) {
    if (is_reveal_) {
        step_reveal(requests);
    } else if (ending_) {
        // ending_ was set in an earlier frame, so the script goes on one frame after the last
        // stage.
        over_ = true;
        requests.push_back({Gen3Request::Kind::SCRIPT_ENABLE});
    } else if (!trainer().active) {
        // A trainer that vanishes on its way still ends the approach, or the script would wait for
        // ever. One that has not begun just stays waiting.
        ending_ = has_begun_;
    } else {
        // Before begin() there is no stage, and nothing happens.
        while (stage_ && (this->*stage_)(requests)) {
        }
    }
}

void Gen3TrainerApproach::give(Gen3Object& object, Gen3Action action, Gen3Direction direction) {
    objects_.hold_next(object, gen3_action(objects_.group(), action, direction));
}

void Gen3TrainerApproach::show_mark(Gen3Requests& requests) {
    objects_.start_effect_sprite(trainer(), Gen3Effect::EXCLAMATION_MARK,
                                 Gen3ObjectEvents::ICON_FRAMES, true, requests);
}

/// It stays as it has come, also when the player returns.
void Gen3TrainerApproach::keep_facing() {
    const int type = Gen3MovementTypes::facing(trainer().facing);
    Gen3ObjectEvents::set_trainer_movement_type(trainer(), type);
    objects_.override_template_movement_type(trainer(), type);
}

// The way to the player.

bool Gen3TrainerApproach::notice(Gen3Requests& requests) {
    // From the ash a trainer sees all round, whichever way it faces.
    const Cell player = player_.object().current - trainer().current;
    // way_ is one less than the distance, so the camera goes first from four cells on: 4 - 1 = 3,
    // which is FAR_AWAY.
    const bool calls_down = trainer().facing == SOUTH && player.x == 0 && player.y > 0;
    if (objects_.group() == Gen3Group::HAWE && calls_down && way_ >= FAR_AWAY) {
        stage_ = &Gen3TrainerApproach::send_camera;
        return true;
    }
    show_mark(requests);
    give(trainer(), Gen3Action::FACE, trainer().facing);
    stage_ = &Gen3TrainerApproach::wait_for_mark;
    return true;
}

bool Gen3TrainerApproach::wait_for_mark(Gen3Requests&) {
    if (is_effect_shown(Gen3Effect::EXCLAMATION_MARK)) {
        return false;
    }
    const int type = trainer().movement_type;
    // A trainer in disguise or in the ash has to come out first; both of these ways lead back to
    // walk_up().
    stage_ = Gen3MovementTypes::is_disguise(type) ? &Gen3TrainerApproach::throw_off_disguise
             : type == Gen3MovementTypes::BURIED  ? &Gen3TrainerApproach::turn_in_ash
                                                  : &Gen3TrainerApproach::walk_up;
    return true;
}

bool Gen3TrainerApproach::walk_up(Gen3Requests&) {
    if (!is_ready(trainer())) {
        return false;
    }
    // One step is given each time the last has ended. Seen from 4 cells away, way_ starts at 3,
    // and after three steps the trainer stands on the cell next to the player.
    if (way_ > 0) {
        --way_;
        give(trainer(), Gen3Action::WALK, trainer().facing);
    } else {
        give(trainer(), Gen3Action::FACE_PLAYER);
        stage_ = &Gen3TrainerApproach::face_player;
    }
    return false;
}

bool Gen3TrainerApproach::face_player(Gen3Requests&) {
    if (!is_ready(trainer())) {
        return false;
    }
    keep_facing();
    objects_.override_template_coords(trainer());
    // While the player is still busy the stage stays, and the lines above are run again in the
    // next frame.
    if (is_ready(player_.object())) {
        player_.cancel_forced_movement();
        // In HAWE the player is not turned, so wait_for_player() can be through at its first look.
        if (objects_.group() != Gen3Group::HAWE) {
            give(player_.object(), Gen3Action::FACE, opposite(trainer().facing));
        }
        stage_ = &Gen3TrainerApproach::wait_for_player;
    }
    return false;
}

bool Gen3TrainerApproach::wait_for_player(Gen3Requests&) {
    ending_ = is_ready(player_.object());
    return false;
}

// Out of a disguise.

bool Gen3TrainerApproach::throw_off_disguise(Gen3Requests&) {
    if (is_ready(trainer())) {
        give(trainer(), Gen3Action::REVEAL);
        stage_ = &Gen3TrainerApproach::wait_for_disguise;
    }
    return false;
}

bool Gen3TrainerApproach::wait_for_disguise(Gen3Requests&) {
    if (Gen3ObjectEvents::clear_held_if_finished(trainer()) != Gen3Held::RUNNING) {
        stage_ = &Gen3TrainerApproach::walk_up;
    }
    return false;
}

// Out of the ash.

bool Gen3TrainerApproach::turn_in_ash(Gen3Requests&) {
    if (is_ready(trainer())) {
        give(trainer(), Gen3Action::FACE_PLAYER);
        stage_ = &Gen3TrainerApproach::stir_ash;
    }
    return false;
}

bool Gen3TrainerApproach::stir_ash(Gen3Requests& requests) {
    // This only asks for the status and leaves the finished turn in place, unlike is_ready(),
    // which clears it.
    if (Gen3ObjectEvents::held_status(trainer()) != Gen3Held::RUNNING) {
        ash_ = objects_.start_effect_sprite(trainer(), Gen3Effect::ASH_PUFF, -1, false, requests);
        // If no effect could be started, the stage stays and tries again in the next frame,
        // because jump_out() needs ash_ to be set.
        stage_ = ash_ ? &Gen3TrainerApproach::jump_out : stage_;
    }
    return false;
}

bool Gen3TrainerApproach::jump_out(Gen3Requests&) {
    // The second condition catches a puff that ends without being seen at that command; the
    // trainer would otherwise never jump.
    if (ash_->anim.cmd_index() == ASH_IS_OPEN || !is_effect_shown(Gen3Effect::ASH_PUFF)) {
        trainer().fixed_priority = false;
        give(trainer(), Gen3Action::JUMP_IN_PLACE, trainer().facing);
        stage_ = &Gen3TrainerApproach::wait_for_ash;
    }
    return false;
}

bool Gen3TrainerApproach::wait_for_ash(Gen3Requests&) {
    // A reveal stays in this stage, by which step_reveal() recognises that it is done.
    if (!is_reveal_ && !is_effect_shown(Gen3Effect::ASH_PUFF)) {
        stage_ = &Gen3TrainerApproach::walk_up;
    }
    return false;
}

/// The script's own movement is not over before the trainer stands there.
void Gen3TrainerApproach::step_reveal(Gen3Requests& requests) {
    over_ = !trainer().active;
    if (over_) {
        return;
    }
    // Only the first frame drops the movement that the trainer holds, so that turn_in_ash() can
    // give it another.
    if (!std::exchange(has_begun_, true)) {
        Gen3ObjectEvents::clear_held(trainer());
    }
    (this->*stage_)(requests);
    // Tested after the stage has run, so the reveal can end in the very frame in which jump_out()
    // moves on.
    if (stage_ == &Gen3TrainerApproach::wait_for_ash && !is_effect_shown(Gen3Effect::ASH_PUFF)) {
        keep_facing();
        over_ = true;
    } else {
        // Reset after each frame of the reveal, so that a movement that ended within it does not
        // pass for the end of the script's own.
        trainer().held_movement_finished = false;
    }
}

// The long look up.

bool Gen3TrainerApproach::send_camera(Gen3Requests& requests) {
    camera_slot_ = objects_.spawn({.local_id = CAMERA,
                                   .graphics_id = CAMERA_GRAPHICS,
                                   .cell = objects_.camera().pos,
                                   .elevation = CAMERA_ELEVATION,
                                   .movement_type = Gen3MovementTypes::FACE_NORTH},
                                  objects_.camera().map_id());
    // Without an object the approach goes on all the same: has_camera_arrived() then says yes at
    // once, and only the look itself is left out.
    if (Gen3Object* const object = camera()) {
        object->invisible = true;
        requests.push_back(Gen3Request::of_object(Gen3Request::Kind::CAMERA_FOLLOW, camera_slot_));
    }
    stage_ = &Gen3TrainerApproach::look_up;
    return false;
}

/// The object that the camera follows; null if there was no room for it. Beyond a seam its map is
/// no longer the current one.
Gen3Object* Gen3TrainerApproach::camera() {
    // The slot may have been given to another object by now, so the local id is compared, too.
    const bool there = camera_slot_ >= 0 && objects_.object(camera_slot_).active &&
                       objects_.object(camera_slot_).local_id == CAMERA;
    return there ? &objects_.object(camera_slot_) : nullptr;
}

/// Sends the camera on, cell by cell, until it has the trainer in its middle or the player again.
bool Gen3TrainerApproach::has_camera_arrived(Gen3Direction direction) {
    Gen3Object* const object = camera();
    if (object && !is_ready(*object)) {
        return false;
    }
    // With way_ at 4 the camera goes three cells. The count starts again at 0 on arrival, so the
    // way back has the same length.
    if (!object || camera_steps_ == way_ - 1) {
        camera_steps_ = 0;
        return true;
    }
    ++camera_steps_;
    give(*object, Gen3Action::WALK_FAST, direction);
    return false;
}

bool Gen3TrainerApproach::look_up(Gen3Requests& requests) {
    if (has_camera_arrived(NORTH)) {
        show_mark(requests);
        stage_ = &Gen3TrainerApproach::look_down;
    }
    return false;
}

bool Gen3TrainerApproach::look_down(Gen3Requests& requests) {
    // The order matters: has_camera_arrived() also moves the camera, which must stay where it is
    // while the mark is shown.
    if (!is_effect_shown(Gen3Effect::EXCLAMATION_MARK) && has_camera_arrived(SOUTH)) {
        requests.push_back(
            Gen3Request::of_object(Gen3Request::Kind::CAMERA_FOLLOW, player_.slot()));
        // Removed by the map that the object itself names, since that may differ from the current
        // one.
        if (const Gen3Object* const object = camera()) {
            objects_.remove(CAMERA, object->map);
        }
        // The mark has already been shown and is gone, so this stage goes straight on to choosing
        // how the trainer comes.
        stage_ = &Gen3TrainerApproach::wait_for_mark;
    }
    return false;
}

} // namespace tavrel
