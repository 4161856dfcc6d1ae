#pragma once

#include <array>
#include <span>
#include <string>

#include "cartridge_kit/gen2/gen2_kit.h"

namespace tavrel {

/// What a creature of our country can do, as country/moves.txt tells it. Without a name it is a
/// number that nobody uses.
struct KitMove {
    std::string name, description;
    int type = 0, power = 40;
    int accuracy = 100; ///< in percent, like the chance
    int uses = 20;
    int effect = 0, chance = 0;
    int repeated = 0; ///< the number of the move that this one repeats
};

struct MoveBook {
    std::array<KitMove, 251> moves;
    std::array<int, 60> machines{}; ///< the move of each: TMs, HMs, the third edition's tutor
};

/// Also makes the moves' names known to scripts.
MoveBook read_moves(KitCartridge& kit);

/// Has numbers that nobody uses repeat simple moves: whoever tosses a coin may draw any of them.
void fill_free_numbers(std::span<KitMove> moves);

} // namespace tavrel
