#pragma once

#include <memory>

#include "game/gen3/field/objects/object.h"
#include "game/gen3/field/request.h"

namespace tavrel {

class Gen3ObjectEvents;

/// Who walks the field for the player, as scripts and the field itself deal with it. One player
/// belongs to the object events of one map.
///
/// In each frame update_tile_state() comes first, then step() unless something else has taken the
/// frame, then step_movement_tasks(); the object events follow.
class Gen3Player {
public:
    enum class Tile {
        NOT_MOVING,
        TRANSITION, ///< between two cells
        CENTER      ///< has just arrived on a cell, or has just turned
    };
    enum class Running { NOT_MOVING, TURN_DIRECTION, MOVING };

    virtual ~Gen3Player() = default;

    virtual Gen3Object& object() = 0;

    virtual void update_tile_state() = 0;
    virtual Tile tile_state() const = 0;
    virtual Running running_state() const = 0;
    virtual bool dashing() const = 0; ///< runs: more trainers notice it

    /// One step of control: where the pad points, and the Gen3Key bits of this frame.
    virtual Gen3Requests step(Gen3Direction direction, int new_keys, int held_keys) = 0;

    /// What it does by itself: gets onto the water, pushes a boulder.
    virtual Gen3Requests step_movement_tasks() = 0;

    virtual bool accepts_field_buttons() const = 0; ///< whether A may talk to somebody now
    virtual bool on_forced_tile() const = 0;        ///< the ground moves it

    virtual void freeze_for_script() = 0; ///< not between two cells
    virtual void stop_for_script() = 0;   ///< when all stand still

    /// The same player on a grid cell of the next map, followed by its camera: on foot and facing
    /// south or, without `afoot`, as it left.
    virtual std::unique_ptr<Gen3Player> arrive(Gen3ObjectEvents& objects, Cell at,
                                               bool afoot) const = 0;
};

/// Where held keys point: one way at a time.
constexpr Gen3Direction gen3_pad_direction(int keys) {
    return (keys & Gen3Key::UP) != 0      ? NORTH
           : (keys & Gen3Key::DOWN) != 0  ? SOUTH
           : (keys & Gen3Key::LEFT) != 0  ? WEST
           : (keys & Gen3Key::RIGHT) != 0 ? EAST
                                          : NOWHERE;
}

} // namespace tavrel
