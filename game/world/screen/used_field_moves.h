#pragma once

namespace tavrel {

struct WorldStage;

/// Moves that help on the map: cut, surf, fly and so on.

/// Uses the move of a member of the party, or of a machine that lends it (-1). Says on the map what
/// happens, or why it cannot; when that has been read the move does its work.
void use_field_move(WorldStage& stage, int move, int member = -1);

/// Lands at a place that the player has visited.
void fly_to(WorldStage& stage, int spawn);

} // namespace tavrel
