#pragma once

namespace tavrel {

struct WorldStage;

/// Moves that help on the map: cut, surf, fly and so on.

/// Uses the move of a member of the party, or of a machine that lends it (-1). Says on the map what
/// happens; when that has been read the move does its work. If it cannot be, the party says why.
void use_field_move(WorldStage& stage, int move, int member = -1);

/// The player has answered yes to whoever asked on the map. What is impossible by now is left
/// alone.
void use_confirmed_move(WorldStage& stage, int move, int member);

} // namespace tavrel
