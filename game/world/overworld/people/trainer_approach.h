#pragma once

#include <vector>

#include "game/core/result.h"
#include "game/data/records/map_place.h"

namespace tavrel {

struct Overworld;

/// A trainer who has seen the player walks up to him. The screen shows the emote, waits, and then
/// takes a step of the path whenever the one before it has ended.

inline constexpr int TRAINER_SHOCK_EMOTE = 0, TRAINER_SHOCK_FRAMES = 60;

/// The steps from one cell to another, the longer way first.
std::vector<Cell> trainer_approach_path(Cell start, Cell target);

/// Fails with "invalid_trainer_object", "invalid_trainer_direction" or "not_a_trainer".
struct TrainerApproach : Result {
    int object_index = -1;
    Cell start, target;
    std::vector<Cell> path; ///< directions; empty for who stands beside the player
};

/// `direction` is where the trainer looks, `distance` how many cells away the player stands.
TrainerApproach trainer_approach_plan(const Overworld& world, int object_index, Cell direction,
                                      int distance);

/// The same, and shows the trainer's surprise.
TrainerApproach start_trainer_approach(Overworld& world, int object_index, Cell direction,
                                       int distance);

/// Also fails with "movement_blocked" at the edge of the map; the trainer has turned then.
Result advance_trainer_approach_step(Overworld& world, int object_index, Cell direction);

/// Both look at each other.
Result finish_trainer_approach(Overworld& world, int object_index);

/// Where to look to see another cell: along the longer way, up or down if both are as long.
int facing_toward(Cell from, Cell to);

} // namespace tavrel
