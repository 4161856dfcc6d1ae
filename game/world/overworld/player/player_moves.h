#pragma once

#include "game/world/overworld/player/move_result.h"
#include "game/world/rules/field/collision.h"

namespace tavrel {

/// What a pressed direction does: the player turns, steps, hops, pushes, leaves the map, or bumps.

/// For every pass in which a direction is held and nothing else holds the player.
MoveResult player_input_move(Overworld& world, Cell direction);

/// The same without the turn that comes first.
MoveResult move_result(Overworld& world, Cell direction);

/// For callers outside the screen: a hop over a ledge of the first generation happens at once.
MoveResult move_action(Overworld& world, Cell direction);

/// For every pass in which no direction is held and none is in effect.
void note_standing_still(Overworld& world);

// Cells that take the player along

/// What the cell under the player does with him now.
Gen2WorldCollision::ForcedAction forced_movement(const Overworld& world);

/// Once in a pass, before the player's input: none() if nothing moves him.
MoveResult advance_forced_movement(Overworld& world);

/// He slides on, whatever is held.
bool standing_on_ice(const Overworld& world);
Cell effective_input_direction(const Overworld& world, Cell held);

/// A, START and SELECT do nothing now.
bool player_buttons_refused(const Overworld& world);

// For the other moves of the player

/// The passes of an ordinary step, as he gets about now.
int step_passes(const Overworld& world);

/// Notes a step or turn in a direction; the next one needs no turn. Standing in place forgets it.
void note_step(Overworld& world, Cell direction);
void stand_in_place(Overworld& world);

/// Walking again after riding or surfing, in the sprite of his gender.
void walk_on_foot(Overworld& world);

} // namespace tavrel
