#pragma once

#include <string>
#include <vector>

namespace tavrel {

class GameData;
class Gen2WorldState;

/// What the professor thinks of the player's creature index.
struct IndexRating {
    int seen = 0, caught = 0;
    int sfx = -1;                   ///< to be heard with it, -1 for none: 0 is one
    std::vector<std::string> pages; ///< the counts, then his opinion; empty without ratings
};

/// A text with its two blanks filled: species seen, species caught.
std::string fill_index_counts(const std::string& text, const IndexRating& rating);

/// On a PC he says something before.
IndexRating rate_index(const GameData& data, const Gen2WorldState& state, bool on_pc = false);

} // namespace tavrel
