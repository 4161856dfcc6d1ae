#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/data/game_topic.h"

namespace tavrel {

/// Screens that reach another handheld or the printer: the link's frame, mystery gift, diploma.
class LinkData : GameTopic {
public:
    explicit LinkData(const GameData& data) : GameTopic(data) {}

    bool has_link_border() const;
    ByteView link_border_indices() const;
    Bytes link_border_tilemap(
        std::string_view name) const;           ///< "screen", "cable_top", "cable_bottom"
    int other_player_link_mode_address() const; ///< in memory, or -1

    bool has_mystery_gift() const;
    ByteView mystery_gift_indices() const;
    Palette mystery_gift_palette() const;
    std::string mystery_gift_prompt() const;
    const List& mystery_gift_table(bool decorations) const;

    bool has_diploma() const;
    ByteView diploma_indices() const;
    Bytes diploma_tilemap(int page) const; ///< pages count from 1
    Palette diploma_palette() const;
    std::vector<Bytes> gen1_diploma_strings() const;

    std::string printer_status_string(std::string_view name) const;
};

} // namespace tavrel
