#pragma once

namespace tavrel {

struct WorldStage;

/// How the player is seen to leave a map and to come onto the next one. Each generation has ways of
/// its own.

/// Through the warp under him. He falls through a pit or a hole.
void leave_map(WorldStage& stage, bool fall = false);

/// Carries out the escape that waits in the world.
void leave_by_escape(WorldStage& stage);

/// Lands at a place that the player has visited: a spawn, in the first generation a town.
void fly_to(WorldStage& stage, int place);

} // namespace tavrel
