#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/data/game_topic.h"

namespace tavrel {

struct Gen2WorldMap;

struct Landmark {
    int x = 0, y = 0; ///< on the town map, in pixels
    Bytes codes;      ///< its name in the cartridge's characters
    int packed = -1;  ///< first generation: its place as the cartridge writes it
};

/// The town map, its landmarks, and the cards of the gear that shows it. Landmarks count from 0;
/// the first generation has one for each map.
class TownMapData : GameTopic {
public:
    explicit TownMapData(const GameData& data) : GameTopic(data) {}

    int landmark_count() const;
    std::optional<Landmark> landmark(int index) const;
    std::string landmark_name(int index) const;

    /// The landmark that stands for a place. In the first generation maps that share place and name
    /// share the number of the first of them.
    int area_landmark(int index) const;
    int map_landmark(const Gen2WorldMap* map) const; ///< 0 without a map

    /// The same where some maps of the second generation belong to the one that leads into them.
    int map_landmark(const Gen2WorldMap* map, const Gen2WorldMap* entered_from) const;

    Bytes town_map_region(std::string_view region) const; ///< "quessaly" or "durnholt"
    int town_map_palette_of(int tile) const;
    Palette town_map_palette(int slot, bool female = false) const;
    std::vector<int> town_map_order() const; ///< first generation: maps in the cursor's order

    Bytes vellgear_card(std::string_view card) const; ///< "radio", "phone" or "clock"
    std::string vellgear_text(std::string_view name) const;

private:
    mutable std::optional<std::vector<int>> areas_;
};

} // namespace tavrel
