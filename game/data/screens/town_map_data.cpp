/*
 * Answers questions about the town map from the manifest's "town_map" record, which is looked up
 * again whenever a method needs it. What stays between calls is areas_, a table that area_landmark
 * fills on first use and map_landmark reads through it. The cartridge's habits decide whether a
 * map's number leads to its landmark or the map carries its location itself.
 */
#include "game/data/screens/town_map_data.h"

#include <map>

#include "game/data/cartridge_habits.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/data/records/gen2_world_map.h"

namespace tavrel {

namespace {

constexpr int COLORS = 4, PALETTES = 6, TILES = 96;

const Record& town_map(const GameTables& tables) {
    return record_of(tables.manifest(), "town_map");
}

} // namespace

int TownMapData::landmark_count() const {
    return static_cast<int>(list_of(town_map(tables()), "landmarks").size());
}

std::optional<Landmark> TownMapData::landmark(int index) const {
    // An empty row means that there is no such landmark, which keeps it apart from one at 0, 0.
    const Record& row = record_at(list_of(town_map(tables()), "landmarks"), index);
    return row.empty() ? std::nullopt
                       : std::optional(Landmark{small_int_of(row, "x"), small_int_of(row, "y"),
                                                byte_list_of(row, "codes"),
                                                small_int_of(row, "packed", -1)});
}

std::string TownMapData::landmark_name(int index) const {
    std::string name;
    if (const auto place = landmark(index)) {
        for (const std::uint8_t code : place->codes) {
            name += habits().letter(code, data_.words());
        }
    }
    return name;
}

int TownMapData::area_landmark(int index) const {
    if (!habits().maps_are_landmarks) {
        return index;
    }
    // The first map with a given place and name keeps its number, as try_emplace leaves an
    // existing entry alone: if maps 0 and 2 agree and 1 differs, areas_ holds 0, 1, 0. Equal names
    // at different places stay apart.
    if (!areas_) {
        auto& areas = areas_.emplace();
        std::map<std::pair<int, std::string>, int> first;
        for (int map = 0; map < landmark_count(); ++map) {
            const int packed = landmark(map).value_or(Landmark()).packed;
            areas.push_back(first.try_emplace({packed, landmark_name(map)}, map).first->second);
        }
    }
    return index >= 0 && index < static_cast<int>(areas_->size()) ? (*areas_)[index] : index;
}

int TownMapData::map_landmark(const Gen2WorldMap* map) const {
    if (map == nullptr) {
        return 0;
    }
    return habits().maps_are_landmarks ? area_landmark(map->number) : map->location;
}

int TownMapData::map_landmark(const Gen2WorldMap* map, const Gen2WorldMap* entered_from) const {
    constexpr int SPECIAL = 0;
    const int landmark = map_landmark(map);
    // Landmark 0 gives way to the location of the map entered from; without such a map it stays 0.
    return landmark == SPECIAL && !habits().maps_are_landmarks && entered_from
               ? entered_from->location
               : landmark;
}

Bytes TownMapData::town_map_region(std::string_view region) const {
    return byte_list_of(town_map(tables()), region);
}

int TownMapData::town_map_palette_of(int tile) const {
    if (tile < 0 || tile >= TILES) {
        return 0;
    }
    const std::int64_t pair = int_at(list_of(town_map(tables()), "palette_map"), tile / 2);
    // An entry holds two tiles, the even one in the low four bits, and the mask drops the top bit
    // of each four. From 0x52 the even tile gets 2 and the odd one 5.
    return static_cast<int>((tile % 2 == 0 ? pair : pair >> 4) & 7);
}

Palette TownMapData::town_map_palette(int slot, bool female) const {
    const Record& map = town_map(tables());
    const bool own = female && has(map, "palettes_female");
    return slot < 0 || slot >= PALETTES
               ? Palette()
               : colors_of(list_of(map, own ? "palettes_female" : "palettes"),
                           std::int64_t{slot} * COLORS, COLORS);
}

std::vector<int> TownMapData::town_map_order() const {
    return numbers_of(town_map(tables()), "order");
}

Bytes TownMapData::vellgear_card(std::string_view card) const {
    return byte_list_of(record_of(town_map(tables()), "cards"), card);
}

std::string TownMapData::vellgear_text(std::string_view name) const {
    return text_of(record_of(town_map(tables()), "card_texts"), name);
}

} // namespace tavrel
