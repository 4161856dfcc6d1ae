#pragma once

#include "game/gen3/field/objects/movement_types.h"
#include "game/gen3/field/objects/object_events.h"
#include "game/gen3/field/player.h"

namespace tavrel {

/// What the player looks like. The first five are ways to travel.
enum class Gen3PlayerState {
    ON_FOOT,
    FAST_BIKE,
    TRICK_BIKE, ///< not in Hadrune and Wenthal, nor is the next but one
    SURFING,
    UNDERWATER,
    FIELD_MOVE,
    FISHING,
    WATERING,      ///< not in Hadrune and Wenthal,
    REMATCH_FINDER ///< and this only there
};

/// How the player travels at the moment.
struct Gen3Travel {
    Gen3PlayerState by = Gen3PlayerState::ON_FOOT;
    bool settled = true; ///< the ground does not carry the player off before it has moved by itself
    bool forced = false; ///< the ground did the last step
    bool dashing = false;
};

/// The player's object and what all that moves it shares: on foot, on bikes, on moving ground, and
/// where it moves by itself.
class Gen3PlayerBody {
public:
    Gen3PlayerBody(Gen3ObjectEvents& field_objects, int object_slot, int player_gender)
        : objects(field_objects),
          group(field_objects.group()),
          slot(object_slot),
          gender(player_gender) {}

    Gen3ObjectEvents& objects;
    const Gen3Group group;
    const int slot, gender;

    Gen3Travel travel;
    Gen3Player::Running running = Gen3Player::Running::NOT_MOVING;
    bool prevent_step = false; ///< somebody else moves the player

    Gen3Object& object() const { return objects.object(slot); }
    Gen3EventData& events() const { return objects.events(); }
    const Gen3MapGrid& grid() const { return *objects.camera().grid; }

    bool on_bike() const {
        return travel.by == Gen3PlayerState::FAST_BIKE || travel.by == Gen3PlayerState::TRICK_BIKE;
    }

    // The ground.

    Cell ahead(Gen3Direction direction) const { return next_cell(object().current, direction); }
    int behavior_here() const { return grid().behavior_at(object().current); }
    int behavior_ahead(Gen3Direction direction) const {
        return grid().behavior_at(ahead(direction));
    }
    bool refuses_running(int behavior) const; ///< nor do bikes ride there
    bool on_rock_stairs(Gen3Direction direction) const;

    /// Whether the shy creature of the isle is just leaving the cell ahead.
    bool bumps_into_isle_creature(Gen3Direction direction) const;

    // Movements. All but the last do nothing while the player is busy.

    /// `copied` tells objects that copy the player: see Gen3Copied.
    void act(Gen3Action action, Gen3Direction direction, int copied);
    void face(Gen3Direction direction) { act(Gen3Action::FACE, direction, Gen3Copied::FACE); }
    void jump_ledge(Gen3Direction direction, Gen3Requests& requests);

    /// The same for who has taken the player over: nobody copies it, and a finished one makes room.
    void act_alone(Gen3Action action, Gen3Direction direction = NOWHERE) {
        objects.hold_next(object(), gen3_action(group, action, direction));
    }

    /// What is heard of a wall: nothing at a way out.
    void sound_bump(Gen3Direction direction, Gen3Requests& requests) const;

    // Looks.

    /// -1 where the edition has none.
    static int graphics(Gen3Group group, Gen3PlayerState state, int gender);
    void look_like(Gen3PlayerState state) {
        objects.set_graphics_id(object(), graphics(group, state, gender));
    }
    void bob(Gen3Bob how) const; ///< of the creature that carries the player

    /// The banner of a creature that is about to help, for as long as is_helper_shown().
    void show_helper(const Gen3Helper& helper, bool no_ducking, Gen3Requests& requests) const;
    bool is_helper_shown() const;
};

} // namespace tavrel
