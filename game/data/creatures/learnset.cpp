/*
 * Walks a learnset to find which moves a creature knows or gains, keeping each list free of
 * repeated moves and the known moves from oldest to newest.
 */
#include "game/data/creatures/learnset.h"

#include <algorithm>

namespace tavrel {

namespace {

bool holds(const std::vector<int>& moves, int move) {
    return std::find(moves.begin(), moves.end(), move) != moves.end();
}

} // namespace

void Gen2Learnset::fill_moves(std::span<const LearnsetMove> learnset, std::vector<int>& known,
                              int level, int lower_level) {
    // Taken once, before the walk: a list that only grows to four on the way is not searched for
    // free slots.
    const bool padded = known.size() == MOVE_SLOTS;
    for (const LearnsetMove& row : learnset) {
        if (row.level > level) {
            return;
        }
        // A move already known keeps its place and does not become the newest.
        if ((lower_level > 0 && row.level <= lower_level) || holds(known, row.move)) {
            continue;
        }
        // With {5, 0, 0, 0} known, move 9 gives {5, 9, 0, 0}; with {1, 2, 3, 4}, move 5 gives {2,
        // 3, 4, 5}.
        const auto free = padded ? std::find(known.begin(), known.end(), 0) : known.end();
        if (free != known.end()) {
            *free = row.move;
            continue;
        }
        if (known.size() == MOVE_SLOTS) {
            known.erase(known.begin());
        }
        known.push_back(row.move);
    }
}

std::vector<int> Gen2Learnset::moves_at_level(std::span<const LearnsetMove> learnset, int level) {
    std::vector<int> moves;
    fill_moves(learnset, moves, level);
    return moves;
}

std::vector<int> Gen2Learnset::moves_learned_at(std::span<const LearnsetMove> learnset, int level,
                                                bool first_only) {
    std::vector<int> moves;
    for (const LearnsetMove& row : learnset) {
        // Rows above the level do not end this walk, so a list that does not ascend is still read
        // whole.
        if (row.level == level && !holds(moves, row.move)) {
            moves.push_back(row.move);
            if (first_only) {
                break;
            }
        }
    }
    return moves;
}

} // namespace tavrel
