#pragma once

#include <optional>

#include "game/world/overworld/player/move_result.h"

namespace tavrel {

/// Boulders that the player pushes while strength is on.

/// Pushes what lies where the player wanted to go, or does nothing. The first generation needs a
/// second try.
std::optional<MoveResult::Boulder> try_push_boulder(Overworld& world, Cell direction, Cell cell);

/// First generation: one has been pushed, and has not yet raised its dust.
bool boulder_on_its_way(const Overworld& world);

} // namespace tavrel
