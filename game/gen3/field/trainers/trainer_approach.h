#pragma once

#include <memory>

#include "game/gen3/field/player/avatar.h"

namespace tavrel {

/// A trainer who comes up to the player, from the mark over its head until the two face each other;
/// or one who only comes out of the ash, because a script wants it to.
///
/// In Hadrune and Wenthal the camera first goes to see who has called from far above.
class Gen3TrainerApproach {
public:
    /// Who has seen the player so many cells away. It waits until it is begun.
    Gen3TrainerApproach(Gen3ObjectEvents& objects, Gen3Avatar& player, int slot, int distance)
        : objects_(objects), player_(player), slot_(slot), way_(distance - 1) {}

    /// Whoever is buried there comes out.
    static std::shared_ptr<Gen3TrainerApproach> reveal(Gen3ObjectEvents& objects,
                                                       Gen3Avatar& player, int slot);

    void begin(Gen3Requests& requests);

    /// One frame. At the end the waiting script may go on.
    void step(Gen3Requests& requests);

    bool is_waiting() const { return !stage_ && !ending_; }
    bool is_reveal() const { return is_reveal_; }
    bool is_over() const { return over_; }

private:
    /// Whether the next stage begins in the same frame.
    using Stage = bool (Gen3TrainerApproach::*)(Gen3Requests&);

    bool notice(Gen3Requests& requests);
    bool wait_for_mark(Gen3Requests& requests);
    bool walk_up(Gen3Requests& requests);
    bool face_player(Gen3Requests& requests);
    bool wait_for_player(Gen3Requests& requests);

    bool throw_off_disguise(Gen3Requests& requests);
    bool wait_for_disguise(Gen3Requests& requests);

    bool turn_in_ash(Gen3Requests& requests);
    bool stir_ash(Gen3Requests& requests);
    bool jump_out(Gen3Requests& requests);
    bool wait_for_ash(Gen3Requests& requests);
    void step_reveal(Gen3Requests& requests);

    bool send_camera(Gen3Requests& requests);
    bool look_up(Gen3Requests& requests);
    bool look_down(Gen3Requests& requests);
    bool has_camera_arrived(Gen3Direction direction);
    Gen3Object* camera();

    Gen3Object& trainer() const { return objects_.object(slot_); }
    bool is_effect_shown(int effect) const { return objects_.field_effect_active(effect); }
    void show_mark(Gen3Requests& requests);
    void give(Gen3Object& object, Gen3Action action, Gen3Direction direction = NOWHERE);
    void keep_facing();

    Gen3ObjectEvents& objects_;
    Gen3Avatar& player_;
    int slot_;
    int way_; ///< cells still to go
    Stage stage_ = nullptr;
    bool is_reveal_ = false, has_begun_ = false, ending_ = false, over_ = false;
    int camera_slot_ = -1, camera_steps_ = 0;
    Gen3ObjectEvents::Effect ash_;
};

} // namespace tavrel
