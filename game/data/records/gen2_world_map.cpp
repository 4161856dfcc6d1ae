/*
 * Builds a map record from a stored row and answers questions about single places of it.
 * from_cache reads the plain numbers first, since the collision sizes may be derived from the
 * block sizes, and then the byte lists and nested records. Sizes and lists come from the row
 * separately, so block_at and collision_at test a place against both. The members name and
 * has_environment are not read from the row and keep their defaults here.
 */
#include "game/data/records/gen2_world_map.h"

#include <algorithm>

#include "game/core/text.h"
#include "game/data/reading.h"
#include "game/data/records/map_environment.h"
#include "game/gen1/layout/field/map_rules.h"

namespace tavrel {

Gen2WorldMap Gen2WorldMap::from_cache(const Record& row) {
    Gen2WorldMap map;
    const struct {
        const char* key;
        int* place;
    } numbers[] = {
        {"group", &map.group},
        {"number", &map.number},
        {"tileset", &map.tileset},
        {"environment", &map.environment},
        {"location", &map.location},
        {"music", &map.music},
        {"music_bank", &map.music_bank},
        {"phone_flag", &map.phone_flag},
        {"palette", &map.palette},
        {"fish_group", &map.fish_group},
        {"border_block", &map.border_block},
        {"width_blocks", &map.width_blocks},
        {"height_blocks", &map.height_blocks},
        {"connection_flags", &map.connection_flags},
    };
    for (const auto& [key, place] : numbers) {
        *place = small_int_of(row, key);
    }
    // A map as wide as the memory is a garbled row; so held, places in it can be reckoned safely.
    constexpr int WIDEST = 0x1000;
    // Clamped before the collision sizes fall back on them. A negative size becomes 0, which puts
    // every place outside the map.
    map.width_blocks = std::clamp(map.width_blocks, 0, WIDEST);
    map.height_blocks = std::clamp(map.height_blocks, 0, WIDEST);
    // Without an entry of its own, a map 10 blocks wide is 20 cells wide.
    map.collision_width = std::clamp(
        small_int_of(row, "collision_width", map.width_blocks * BLOCK_CELLS), 0, 2 * WIDEST);
    map.collision_height = std::clamp(
        small_int_of(row, "collision_height", map.height_blocks * BLOCK_CELLS), 0, 2 * WIDEST);
    map.blocks = byte_list_of(row, "blocks");
    map.collision = byte_list_of(row, "collision");

    const Value& connections = value_of(row, "connections");
    if (connections.is_number()) { // an older form: the flags alone
        // Replaces what the connection_flags key gave above.
        map.connection_flags = as_small_int(connections);
    }
    map.connections = MapConnection::from_cache(as_list(connections));
    map.scripts = MapScripts::from_cache(record_of(row, "scripts"));
    map.events = MapEvents::from_cache(record_of(row, "events"));

    map.texts = list_of(row, "texts");
    for (const auto& [key, table] : record_of(row, "alternate_texts")) {
        // Record keys are text, so each is turned back into a number; of two keys that give the
        // same number the later one stays.
        map.alternate_texts[static_cast<int>(number_of_text(key))] = as_list(table);
    }
    for (const auto& [key, movement] : record_of(row, "movement_scripts")) {
        map.movement_scripts[static_cast<int>(number_of_text(key))] = movement;
    }
    return map;
}

bool Gen2WorldMap::is_outside() const {
    return has_environment ? MapEnvironment::is_open(environment)
                           : Gen1Layout::is_outside_tileset(tileset);
}

const Record& Gen2WorldMap::text_at(int id) const {
    // Text 1 lies at index 0. Widening before the subtraction keeps even the lowest int from
    // overflowing.
    return record_at(texts, std::int64_t{id} - 1);
}

int Gen2WorldMap::block_at(int x, int y) const {
    if (x < 0 || y < 0 || x >= width_blocks || y >= height_blocks) {
        return 0;
    }
    // In a map 10 blocks wide, (3, 2) is place 2 * 10 + 3 = 23. A list shorter than the sizes
    // promise gives 0 too.
    const auto place = static_cast<std::size_t>(y) * width_blocks + x;
    return place < blocks.size() ? blocks[place] : 0;
}

int Gen2WorldMap::collision_at(int x, int y) const {
    if (x < 0 || y < 0 || x >= collision_width || y >= collision_height) {
        return -1;
    }
    const auto place = static_cast<std::size_t>(y) * collision_width + x;
    return place < collision.size() ? collision[place] : -1;
}

} // namespace tavrel
