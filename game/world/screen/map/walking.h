#pragma once

#include "game/data/records/map_place.h"

namespace tavrel {

struct MoveResult;
struct WorldStage;

/// The player's steps, from the held direction to all that a step brings about.

/// Once in a pass: the direction that is held, or was tapped since the last pass.
void follow_held_direction(WorldStage& stage);

/// Ice, currents and ledges take the player along.
void follow_the_ground(WorldStage& stage);

/// Tries one step; whether anything began.
bool move_player(WorldStage& stage, Cell direction);

/// The step has landed.
void complete_step(WorldStage& stage, const MoveResult& move);

} // namespace tavrel
