#pragma once

#include <string>
#include <string_view>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/data/game_topic.h"

namespace tavrel {

/// Games within the game, and the train between the regions.
class MinigameData : GameTopic {
public:
    explicit MinigameData(const GameData& data) : GameTopic(data) {}

    bool has_slots() const;
    ByteView slots_indices(std::string_view sheet) const;
    Bytes slots_reel(int reel) const;
    Bytes slots_tilemap() const;
    Palette slots_palette(int index) const;
    const List& slots_blocks() const; ///< first generation
    std::string slots_text(std::string_view name) const;

    bool has_card_flip() const;
    ByteView card_flip_indices(std::string_view sheet) const;
    Bytes card_flip_tilemap() const;
    Palette card_flip_palette(int index) const;
    std::string card_flip_text(std::string_view name) const;

    bool has_glyvane_puzzle() const;
    ByteView glyvane_puzzle_indices(std::string_view sheet) const;
    Palette glyvane_puzzle_palette() const;

    bool has_magnet_train() const;
    Bytes magnet_train_tilemap(std::string_view name) const; ///< "bg" or "fg"

    /// The surfing game of the third first-generation edition.
    const Record& surfing() const;
};

} // namespace tavrel
