/*
 * Supplies a player for field tests that turns a pad direction into one walking or turning action
 * at a time. step() gives its object a new action once the last has ended, and update_tile_state()
 * reads that action back to tell whether the player stands, is between cells or has just arrived.
 * The other queries answer from this state, so update_tile_state() has to run for them to be
 * current.
 */
#pragma once

#include <memory>

#include "game/gen3/field/objects/object_events.h"
#include "game/gen3/field/player.h"

namespace tavrel {

/// A player who does nothing but walk, for tests of what it sets off.
class WalkingPlayer : public Gen3Player {
public:
    // `at` counts from the corner of the bordered grid, while a template wants the cell on the map
    // itself, hence the subtraction.
    WalkingPlayer(Gen3ObjectEvents& objects, Cell at, Gen3Direction direction)
        : objects_(objects),
          slot_(objects.spawn({.local_id = Gen3Object::PLAYER,
                               .cell = at - Gen3MapGrid::CORNER,
                               .movement_type = 11},
                              objects.camera().map_id())) {
        object().is_player = object().tracked_by_camera = true;
        Gen3ObjectEvents::set_direction(object(), direction);
    }

    Gen3Object& object() override { return objects_.object(slot_); }
    void update_tile_state() override {
        // Turning on the spot is a held action too, so `walking_` is needed to keep it from
        // looking like a step.
        const bool still = Gen3ObjectEvents::held_status(object()) == Gen3Held::NONE || !walking_;
        tile_ = still                                                          ? Tile::NOT_MOVING
                : Gen3ObjectEvents::held_status(object()) == Gen3Held::RUNNING ? Tile::TRANSITION
                                                                               : Tile::CENTER;
    }
    Tile tile_state() const override { return tile_; }
    Running running_state() const override {
        return walking_ ? Running::MOVING : Running::NOT_MOVING;
    }
    bool dashing() const override { return false; }
    Gen3Requests step(Gen3Direction pad, int, int) override {
        // A step under way is left to finish; the pad is read again only afterwards.
        if (Gen3ObjectEvents::clear_held_if_finished(object()) != Gen3Held::RUNNING) {
            const Cell ahead = next_cell(object().current, pad);
            walking_ = pad != NOWHERE &&
                       objects_.collision_at(object(), ahead, pad) == Gen3Collision::NONE;
            // An action is held even with no direction pressed: the player then faces where it
            // already faces. A blocked way gives a turn towards the obstacle instead of a step.
            objects_.hold(object(), gen3_action(objects_.group(),
                                                walking_ ? Gen3Action::WALK : Gen3Action::FACE,
                                                pad == NOWHERE ? object().facing : pad));
        }
        return {};
    }
    Gen3Requests step_movement_tasks() override { return {}; }
    bool accepts_field_buttons() const override { return tile_ != Tile::TRANSITION; }
    bool on_forced_tile() const override { return false; }
    void freeze_for_script() override { stop_for_script(); }
    void stop_for_script() override { Gen3ObjectEvents::clear_held(object()); }
    std::unique_ptr<Gen3Player> arrive(Gen3ObjectEvents& objects, Cell at,
                                       bool afoot) const override {
        // Read from the old map's objects, before the new player exists.
        const Gen3Direction facing =
            objects_.stage().objects[static_cast<std::size_t>(slot_)].facing;
        return std::make_unique<WalkingPlayer>(objects, at, afoot ? SOUTH : facing);
    }

private:
    // Not owned: the object events must outlive the player.
    Gen3ObjectEvents& objects_;
    int slot_;
    Tile tile_ = Tile::NOT_MOVING;
    bool walking_ = false;
};

} // namespace tavrel
