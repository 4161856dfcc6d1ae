#pragma once

#include <span>
#include <vector>

#include "game/core/handheld.h"
#include "game/data/creatures/creature_data.h"

namespace tavrel {

/// How a creature comes by its moves. A learnset ascends by level, and the walk through it ends at
/// the first row above the level asked for.
namespace Gen2Learnset {

/// Teaches what the levels up to this one bring, except those up to `lower_level`. With four moves
/// known the oldest goes.
///
/// A list of four may hold zeros, which are free slots and filled first; a shorter list grows.
void fill_moves(std::span<const LearnsetMove> learnset, std::vector<int>& known, int level,
                int lower_level = 0);

/// The moves known at a level by a creature that knew none.
std::vector<int> moves_at_level(std::span<const LearnsetMove> learnset, int level);

/// What reaching exactly this level teaches, each move once.
std::vector<int> moves_learned_at(std::span<const LearnsetMove> learnset, int level,
                                  bool first_only = false);

} // namespace Gen2Learnset

} // namespace tavrel
