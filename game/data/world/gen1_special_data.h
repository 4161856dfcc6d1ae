#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/data/game_topic.h"

namespace tavrel {

/// A place that the game puts the player without a door.
struct Gen1SpecialWarp {
    int map = 0, x = 0, y = 0, tileset = 0;
    bool operator==(const Gen1SpecialWarp&) const = default;
};

/// The event flags of a creature that blocks a road until the flute wakes it.
struct Gen1LummothFlute {
    int fight = 0, beat = 0; ///< the flute sets the first unless the second is set
    bool operator==(const Gen1LummothFlute&) const = default;
};

/// Rules that the first generation keeps in lists of maps and cells. Other generations have none.
class Gen1SpecialData : GameTopic {
public:
    explicit Gen1SpecialData(const GameData& data) : GameTopic(data) {}

    std::optional<Point> gen1_fly_warp(int map) const;
    std::optional<Point> gen1_dungeon_warp(int map, int warp) const;
    bool gen1_forces_ride(int map, Point cell) const;
    std::vector<Point> gen1_boulder_dust_offsets() const; ///< by facing
    std::optional<Gen1LummothFlute> gen1_lummoth_flute(int map, Point cell) const;

    std::optional<Gen1SpecialWarp> gen1_new_game_warp() const;

    /// "trade_center", "trade_center_friend", "colosseum" or "colosseum_friend".
    std::optional<Gen1SpecialWarp> gen1_cable_club_warp(std::string_view name) const;

    /// "escape_rope_tilesets", "rest_houses" or "bike_riding_tilesets".
    std::vector<int> gen1_special_warp_list(std::string_view name) const;

    std::vector<std::string> gen1_default_names(bool rival) const;

    /// The walking companion of the third edition.
    const Record& gen1_zumbrel() const;
};

} // namespace tavrel
