#pragma once

#include <array>
#include <string>

#include "cartridge_kit/gen2/gen2_kit.h"

namespace tavrel {

/// What a creature of our country can do, as country/moves.txt tells it. Left as it is, it is the
/// one that fills every number without a move.
struct Move {
    std::string name = "UNINVENTED", description = "Somebody has yet\nto invent it.";
    int type = 0, power = 40;
    int accuracy = 100; ///< in percent, like the chance
    int uses = 20;
    int effect = 0, chance = 0;
};

struct MoveBook {
    std::array<Move, 251> moves;
    std::array<int, 60> machines{}; ///< the move of each: TMs, HMs, the third edition's tutor
};

/// Also makes the moves' names known to scripts.
MoveBook read_moves(KitCartridge& kit);

} // namespace tavrel
