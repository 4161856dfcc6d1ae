#pragma once

#include <span>

#include "game/gen3/field/objects/action_steps.h"
#include "game/gen3/field/objects/collision.h"
#include "game/gen3/field/objects/object_looks.h"

namespace tavrel {

/// Lets objects move by themselves, each as its type says: look round, wander, patrol, copy the
/// player, grow.
///
/// Each type is a small machine. Its states run on within a frame until one of them stops.
class Gen3MovementSteps {
public:
    Gen3MovementSteps(Gen3ObjectStage& stage, Gen3ObjectLooks& looks, Gen3EffectSteps& effects,
                      Gen3ActionSteps& actions, Gen3Requests& requests)
        : stage_(stage), looks_(looks), effects_(effects), actions_(actions), requests_(requests) {}

    /// What the frame is like for everybody: whether the player dashes past, and whether it has
    /// just arrived on a cell.
    bool player_dashing = false, player_centered = false;

    /// Once a frame, before the object does anything.
    void set_up(Gen3Object& object);

    void step(Gen3Object& object);

private:
    void look_around(Gen3Object& object);
    void wander(Gen3Object& object);
    void rotate(Gen3Object& object);
    void patrol(Gen3Object& object);
    void copy_player(Gen3Object& object);
    void stand(Gen3Object& object);
    void walk_in_place(Gen3Object& object);
    void grow(Gen3Object& object);

    // The pieces that the machines are made of.

    static void start_over(Gen3Object& object);
    static void give(Gen3Object& object, int action);
    bool advance(Gen3Object& object);
    void face(Gen3Object& object);
    void choose_delay(Gen3Object& object);
    static bool wait(Gen3Object& object);
    Gen3Collision ahead(const Gen3Object& object) const;
    Gen3Direction any_of(std::span<const Gen3Direction> directions);

    bool is_close(const Gen3Object& trainer) const;
    Gen3Direction toward_player(const Gen3Object& trainer,
                                std::span<const Gen3Direction> allowed) const;

    void go_back_and_forth(Gen3Object& object) const;
    void follow_route(Gen3Object& object) const;
    void copy(Gen3Object& object, const Gen3Object& player);

    bool is_berry_tree(const Gen3Object& object) const;
    void take_berry_graphics(Gen3Object& object);

    Gen3ObjectStage& stage_;
    Gen3ObjectLooks& looks_;
    Gen3EffectSteps& effects_;
    Gen3ActionSteps& actions_;
    Gen3Requests& requests_;
};

} // namespace tavrel
