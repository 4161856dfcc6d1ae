#pragma once

#include "game/gen3/field/player/bikes/bike.h"

namespace tavrel {

/// Ground that moves whoever stands on it: ice, currents, arrows, mats, a muddy slope. It takes the
/// player's step before the player does.
class Gen3MovingGround {
public:
    Gen3MovingGround(Gen3PlayerBody& body, Gen3PlayerCollisions& collisions, Gen3PlayerTasks& tasks,
                     Gen3Bike& bike)
        : body_(body), collisions_(collisions), tasks_(tasks), bike_(bike) {}

    /// Whether it took the step. Against what is in the way the player goes by itself.
    bool step(Gen3Requests& requests);

    /// In Hadrune and Wenthal a spinning player spins on over ordinary ground, until something
    /// stops it. Whether it took the step.
    bool spin_on(Gen3Requests& requests);

    bool spins() const { return spin_ && body_.travel.forced; }

    /// The player has solid ground under its feet.
    void let_go();

    /// It no longer spins.
    void stop_spinning() { spin_ = nullptr; }

    static bool moves(int behavior, Gen3Group group);

private:
    struct Row;

    static const Row* row_of(int behavior, Gen3Group group);
    bool carry(const Row& row, Gen3Requests& requests);
    bool push(Gen3Action action, Gen3Direction direction, Gen3Requests& requests);

    Gen3PlayerBody& body_;
    Gen3PlayerCollisions& collisions_;
    Gen3PlayerTasks& tasks_;
    Gen3Bike& bike_;
    const Row* spin_ = nullptr; ///< under which the player began to spin
};

} // namespace tavrel
