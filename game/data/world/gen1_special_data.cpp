/*
 * Answers questions about special places and names of the first generation from the manifest.
 * Nothing is kept here: each call reads the manifest again, and the searches walk a list from its
 * start and return the first row that fits. A search without a match gives an empty optional or
 * false.
 */
#include "game/data/world/gen1_special_data.h"

#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"

namespace tavrel {

namespace {

const Record& special_warps(const GameTables& tables) {
    return record_of(tables.manifest(), "special_warps");
}

// The fallback stands in for a missing coordinate. Searches that compare cells pass -1, so that a
// row without y, read as (5, -1), cannot match the cell (5, 0).
Point point_of(const Record& row, int fallback = 0) {
    return {small_int_of(row, "x", fallback), small_int_of(row, "y", fallback)};
}

std::optional<Gen1SpecialWarp> warp_of(const Record& row) {
    return row.empty() ? std::nullopt
                       : std::optional(
                             Gen1SpecialWarp{small_int_of(row, "map"), small_int_of(row, "x"),
                                             small_int_of(row, "y"), small_int_of(row, "tileset")});
}

} // namespace

std::optional<Point> Gen1SpecialData::gen1_fly_warp(int map) const {
    for (const Value& entry : list_of(record_of(tables().manifest(), "town_map"), "fly_warps")) {
        const Record& row = as_record(entry);
        // A row without a map reads as -1 and so fits no map number from 0 up.
        if (int_of(row, "map", -1) == map) {
            return point_of(row);
        }
    }
    return std::nullopt;
}

std::optional<Point> Gen1SpecialData::gen1_dungeon_warp(int map, int warp) const {
    for (const Value& entry : list_of(special_warps(tables()), "dungeon_warps")) {
        const Record& row = as_record(entry);
        // Both numbers must agree, since one map may have several warps.
        if (int_of(row, "map", -1) == map && int_of(row, "warp", -1) == warp) {
            return point_of(row);
        }
    }
    return std::nullopt;
}

bool Gen1SpecialData::gen1_forces_ride(int map, Point cell) const {
    for (const Value& entry : list_of(special_warps(tables()), "forced_bike_surf")) {
        const Record& row = as_record(entry);
        if (int_of(row, "map", -1) == map && point_of(row, -1) == cell) {
            return true;
        }
    }
    return false;
}

std::vector<Point> Gen1SpecialData::gen1_boulder_dust_offsets() const {
    std::vector<Point> offsets;
    for (const Value& entry : list_of(special_warps(tables()), "boulder_dust_offsets")) {
        // Every entry adds a point, which keeps the index in step with the facing.
        offsets.push_back(point_of(as_record(entry)));
    }
    return offsets;
}

std::optional<Gen1LummothFlute> Gen1SpecialData::gen1_lummoth_flute(int map, Point cell) const {
    for (const Value& entry : list_of(special_warps(tables()), "lummoth_flute")) {
        const Record& row = as_record(entry);
        if (int_of(row, "map", -1) != map) {
            continue;
        }
        // If no cell of this row fits, the search goes on, so a map may have several rows with
        // different cells and flags.
        for (const Value& place : list_of(row, "cells")) {
            if (point_of(as_record(place), -1) == cell) {
                return Gen1LummothFlute{small_int_of(row, "fight"), small_int_of(row, "beat")};
            }
        }
    }
    return std::nullopt;
}

std::optional<Gen1SpecialWarp> Gen1SpecialData::gen1_new_game_warp() const {
    return warp_of(record_of(special_warps(tables()), "new_game_warp"));
}

std::optional<Gen1SpecialWarp> Gen1SpecialData::gen1_cable_club_warp(std::string_view name) const {
    // The name is a key of the inner record; an empty record under it gives no warp.
    return warp_of(record_of(record_of(special_warps(tables()), "cable_club_warps"), name));
}

std::vector<int> Gen1SpecialData::gen1_special_warp_list(std::string_view name) const {
    return numbers_of(special_warps(tables()), name);
}

std::vector<std::string> Gen1SpecialData::gen1_default_names(bool rival) const {
    return texts_of(record_of(tables().manifest(), "intro_names"), rival ? "rival" : "player");
}

const Record& Gen1SpecialData::gen1_zumbrel() const {
    // The stored record itself is returned by reference, and the caller reads its fields.
    return record_of(tables().manifest(), "zumbrel");
}

} // namespace tavrel
