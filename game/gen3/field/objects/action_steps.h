#pragma once

#include <vector>

#include "game/gen3/field/objects/actions.h"
#include "game/gen3/field/objects/disguises.h"
#include "game/gen3/field/objects/ground_steps.h"

namespace tavrel {

/// Carries out the movements of objects, frame by frame.
class Gen3ActionSteps {
public:
    Gen3ActionSteps(Gen3ObjectStage& stage, Gen3EffectSteps& effects, Gen3GroundSteps& ground,
                    Gen3Requests& requests)
        : stage_(stage), effects_(effects), ground_(ground), requests_(requests) {}

    /// One frame of the movement that an object is in; whether it is done.
    bool advance(Gen3Object& object);

    /// One frame after a held movement is done, for as long as it stays with its object.
    void keep_still(Gen3Object& object);

    /// One frame of all who hover.
    void levitate();

private:
    using Row = Gen3ActionRow;
    using Moment = Gen3GroundSteps::Moment;

    const Row* row_of(const Gen3Object& object) const;

    void start(Gen3Object& object, const Row& row);
    void start_state(Gen3Object& object, const Row& row);
    void start_walk(Gen3Object& object, const Row& row);
    void start_jump(Gen3Object& object, const Row& row);
    void start_anim(Gen3Object& object, const Row& row);
    void face_somebody(Gen3Object& object, int whom);
    void set_flag(Gen3Object& object, const Row& row);
    void set_affine(Gen3Object& object, bool on);

    bool walk(Gen3Object& object, const Row& row);
    bool step_in_place(Gen3Object& object, int frames);
    bool jump(Gen3Object& object, const Row& row);
    bool fly_figure_8(Gen3Object& object);
    static bool break_obstacle(Gen3Object& object);
    static bool fly(Gen3Object& object, bool down);
    static bool play(Gen3Object& object, const Row& row);
    bool change_levitation(Gen3Object& object, int what);
    bool reveal(Gen3Object& object);

    void finish_step(Gen3Object& object, bool landing);

    /// Takes up the sequence where the feet are.
    static void set_step_anim(Gen3Object& object, int sequence, bool alternating);

    // Objects whose pictures scripts have locked: they glide.
    bool is_locked(const Gen3Object& object) const;
    void lock_anim(Gen3Object& object);
    void unlock_anim(Gen3Object& object);

    struct Levitation {
        int slot = 0, local_id = 0;
        int timer = 0, delta = -1;
    };

    Gen3ObjectStage& stage_;
    Gen3EffectSteps& effects_;
    Gen3GroundSteps& ground_;
    Gen3Requests& requests_;
    std::vector<Levitation> levitations_;
    std::vector<int> locked_; ///< local ids
};

} // namespace tavrel
