#pragma once

#include <string>
#include <vector>

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/save/battery/sram_bytes.h"

namespace tavrel {

/// One import or export of a first-generation battery file.
///
/// An import leaves out what the game cannot hold, and says so. Whoever meets something in an
/// export that the file cannot hold refuses it and goes on; in the end the first refusal is the
/// answer and the bytes are dropped.
class Gen1SramContext : public SramBytes {
public:
    Gen1SramContext(ByteView file, const GameData& game_data) : SramBytes(file), data(game_data) {}

    const GameData& data;
    std::string refusal;               ///< empty: none so far
    std::vector<std::string> left_out; ///< see Gen2SramAdapter::Imported
    std::string player;                ///< to whom creatures without a trainer belong

    void refuse(std::string message) {
        if (refusal.empty()) {
            refusal = std::move(message);
        }
    }
    bool ok() const { return refusal.empty(); }
    void leave_out(std::string sentence) {
        if (!sentence.empty()) {
            left_out.push_back(std::move(sentence));
        }
    }

    // The cartridge numbers species in an order of its own. 0 stands for none.

    int dex_of(int index) const { return data.creatures().gen1_dex_of_index(index); }
    int index_of(int species) const { return data.creatures().species(species).index; }
};

} // namespace tavrel
