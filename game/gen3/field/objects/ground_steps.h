#pragma once

#include "game/gen3/field/objects/effect_steps.h"

namespace tavrel {

/// Shows what the feet of objects do to the ground, and puts who stands there at its height.
class Gen3GroundSteps {
public:
    enum class Moment { SPAWN, STEP_BEGIN, STEP_END };

    /// Without covering, the feet are in the air. A landing splashes, or raises dust.
    struct Feet {
        bool covering = true, landing = false;
    };

    Gen3GroundSteps(Gen3ObjectStage& stage, Gen3ObjectSprites& sprites, Gen3EffectSteps& effects,
                    Gen3Requests& requests)
        : stage_(stage), sprites_(sprites), effects_(effects), requests_(requests) {}

    void run(Gen3Object& object, Moment moment, Feet feet);
    void run(Gen3Object& object, Moment moment) { run(object, moment, Feet()); }

private:
    void start(const Gen3Object& object, int effect, bool follow);
    void take_height(Gen3Object& object, bool covering);
    void leave_tracks(const Gen3Object& object);
    void land(const Gen3Object& object);
    bool has_grass_here(const Gen3Object& object) const;
    bool is_seen(const Gen3Object& object) const;
    int flow(int behavior) const;

    Gen3ObjectStage& stage_;
    Gen3ObjectSprites& sprites_;
    Gen3EffectSteps& effects_;
    Gen3Requests& requests_;
};

} // namespace tavrel
