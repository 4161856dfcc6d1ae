/*
 * Turns the stored records of maps, layouts and tilesets into typed rows. Small readers each make
 * one kind of row, and rows_of runs such a reader over a stored list, nested ones included. A
 * header becomes a Gen3Map that names its layout and tilesets by offset, while blocks_of and
 * tileset_of are called apart from it and fetch their bytes through the caller's function. Nothing
 * is kept between calls.
 */
#include "game/data/world/gen3_map_rows.h"

#include "game/core/text.h"
#include "game/data/reading.h"

namespace tavrel {

namespace {

Cell cell_of(const Record& row) {
    return {small_int_of(row, "x"), small_int_of(row, "y")};
}

// The keys are parameters because an object's target map stands under other names than the map of
// a header, warp or connection. A missing half becomes -1, so it is not taken for group or number
// 0.
MapId map_id_of(const Record& row, std::string_view group = "group",
                std::string_view number = "number") {
    return {small_int_of(row, group, -1), small_int_of(row, number, -1)};
}

int script_of(const Record& row) {
    return small_int_of(row, "script_offset");
}

Gen3Connection connection_of(const Record& row) {
    // Kept wide until the range is checked, so that a huge stored value cannot be cut down to one
    // that looks valid. Sides 1 to 6 are cast to the enum; 0, 7 or a negative number gives
    // INVALID.
    const std::int64_t side = int_of(row, "direction");
    return {side >= 1 && side <= 6 ? static_cast<Gen3Side>(side) : Gen3Side::INVALID,
            small_int_of(row, "offset"), map_id_of(row)};
}

Gen3ObjectTemplate object_of(const Record& row) {
    Gen3ObjectTemplate object;
    object.local_id = small_int_of(row, "local_id");
    object.graphics_id = small_int_of(row, "graphics_id");
    object.kind = small_int_of(row, "kind");
    object.cell = cell_of(row);
    object.elevation = small_int_of(row, "elevation");
    object.movement_type = small_int_of(row, "movement_type");
    object.movement_range = {small_int_of(row, "movement_range_x"),
                             small_int_of(row, "movement_range_y")};
    object.trainer_type = small_int_of(row, "trainer_type");
    object.sight_or_berry_tree = small_int_of(row, "trainer_sight_or_berry_tree_id");
    object.script = script_of(row);
    object.flag = small_int_of(row, "flag");
    object.target = map_id_of(row, "target_group", "target_number");
    object.target_row = small_int_of(row, "target_local_id");
    return object;
}

// The values go in by position, here and in the readers below that return a braced list, so their
// order has to follow the fields of the struct. Two swapped numbers would still compile.
Gen3WarpEvent warp_of(const Record& row) {
    return {cell_of(row), small_int_of(row, "elevation"), map_id_of(row),
            small_int_of(row, "warp_id")};
}

Gen3CoordEvent coord_of(const Record& row) {
    return {cell_of(row), small_int_of(row, "elevation"), small_int_of(row, "variable"),
            small_int_of(row, "value"), script_of(row)};
}

Gen3BackgroundEvent background_of(const Record& row) {
    return {cell_of(row), small_int_of(row, "elevation"), small_int_of(row, "kind"), script_of(row),
            int_of(row, "secret_base_id")};
}

Gen3MapScript::Condition condition_of(const Record& row) {
    return {small_int_of(row, "variable"), small_int_of(row, "value"), script_of(row)};
}

// Makes one row for each stored entry and keeps the order, so a position in the stored list is the
// same position in the result. The maker is a plain function pointer, so it cannot carry state;
// animation_of therefore reads its frames, which need the bytes function, in a loop of its own.
template <typename Row>
std::vector<Row> rows_of(const Record& record, std::string_view key, Row (*make)(const Record&)) {
    std::vector<Row> rows;
    for (const Value& row : list_of(record, key)) {
        rows.push_back(make(as_record(row)));
    }
    return rows;
}

Gen3MapScript script_row_of(const Record& row) {
    return {small_int_of(row, "type"), script_of(row), rows_of(row, "conditions", condition_of)};
}

// Copies the bytes into words of its own, so the result does not depend on how long the view
// lasts. The size is halved rounding down: five bytes give two words, and the last byte is
// dropped.
std::vector<std::uint16_t> words_of(ByteView bytes) {
    std::vector<std::uint16_t> words(bytes.size() / 2);
    for (std::size_t i = 0; i < words.size(); ++i) {
        // Low byte first: 0x34 followed by 0x12 gives 0x1234.
        words[i] = static_cast<std::uint16_t>(bytes[2 * i] | bytes[2 * i + 1] << 8);
    }
    return words;
}

Gen3TilesetAnim::Row animation_row_of(const Record& row) {
    Gen3TilesetAnim::Row made;
    // A stored 0 or negative number is raised to 1, as for div below, so neither can reach a
    // division or a count of steps as 0.
    made.every = std::max(small_int_of(row, "every", 1), 1);
    made.at = small_int_of(row, "at");
    made.div = std::max(small_int_of(row, "div", 1), 1);
    made.sub = small_int_of(row, "sub");
    made.add = small_int_of(row, "add");
    // The fallback is the value that a new Row starts with, so a missing key leaves the struct's
    // own default, here and for below and tile.
    made.from = small_int_of(row, "from", made.from);
    made.below = small_int_of(row, "below", made.below);
    made.table = numbers_of(row, "table");
    made.bytes = small_int_of(row, "bytes");
    made.tile = small_int_of(row, "tile", made.tile);
    // Set only where the key is stored, so a row without a palette keeps what a new Row has.
    if (has(row, "palette")) {
        made.palette = small_int_of(row, "palette");
    }
    return made;
}

Gen3TilesetAnim animation_of(const Record& row, const Gen3MapRows::BytesOf& bytes) {
    Gen3TilesetAnim animation;
    animation.name = text_of(row, "name");
    animation.length = small_int_of(row, "length");
    animation.sync = flag_of(row, "sync");
    animation.rows = rows_of(row, "rows", animation_row_of);
    for (const auto& [key, frame] : record_of(row, "frames")) {
        // Frames are found by number, not by position, so the numbers may have gaps. A key that is
        // no number falls to -1, and a second one of that kind would replace the first.
        animation.frames[static_cast<int>(number_of_text(key, -1))] = bytes(as_record(frame));
    }
    return animation;
}

} // namespace

Gen3Map Gen3MapRows::map_of(const Record& header) {
    Gen3Map map;
    map.id = map_id_of(header);
    map.width = small_int_of(header, "width");
    map.height = small_int_of(header, "height");
    map.border_width = small_int_of(header, "border_width");
    map.border_height = small_int_of(header, "border_height");
    map.layout_id = small_int_of(header, "layout_id");
    map.music = small_int_of(header, "music");
    map.type = small_int_of(header, "map_type");
    map.region_section = small_int_of(header, "region_map_section");
    map.weather = static_cast<Gen3Weather>(small_int_of(header, "weather"));
    map.allow_running = flag_of(header, "allow_running");
    map.allow_cycling = flag_of(header, "allow_cycling");
    map.allow_escaping = flag_of(header, "allow_escaping");
    map.show_name = flag_of(header, "show_map_name");
    map.connections = rows_of(header, "connections", connection_of);
    // Objects, warps, coords and backgrounds are nested one level deeper, under events;
    // connections and map scripts stand in the header itself.
    const Record& events = record_of(header, "events");
    map.objects = rows_of(events, "objects", object_of);
    map.warps = rows_of(events, "warps", warp_of);
    map.coords = rows_of(events, "coords", coord_of);
    map.backgrounds = rows_of(events, "backgrounds", background_of);
    map.scripts = rows_of(header, "map_scripts", script_row_of);
    // Just the places are noted here, with -1 for none. Several maps can name the same layout or
    // tileset, whose contents are made separately.
    map.layout = small_int_of(header, "layout_offset", -1);
    map.primary_tileset = small_int_of(header, "primary_tileset_offset", -1);
    map.secondary_tileset = small_int_of(header, "secondary_tileset_offset", -1);
    return map;
}

Gen3MapBlocks Gen3MapRows::blocks_of(const Record& layout, const BytesOf& bytes) {
    return {words_of(bytes(record_of(layout, "blocks"))),
            words_of(bytes(record_of(layout, "border")))};
}

Gen3Tileset Gen3MapRows::tileset_of(const Record& tileset, const BytesOf& bytes) {
    // Each part is a nested record that names its bytes, not the bytes themselves. The lambda
    // holds references to both arguments, so it must not outlive this call.
    const auto part = [&](std::string_view key) { return bytes(record_of(tileset, key)); };
    Gen3Tileset made;
    made.secondary = flag_of(tileset, "secondary");
    made.tile_offset = small_int_of(tileset, "tile_offset");
    made.metatile_offset = small_int_of(tileset, "metatile_offset");
    made.metatile_count = small_int_of(tileset, "metatile_count");
    made.attribute_size = small_int_of(tileset, "attribute_size");
    made.palette_offset = small_int_of(tileset, "palette_offset");
    made.tiles = part("tiles");
    made.metatiles = part("metatiles");
    made.attributes = part("attributes");
    made.palettes = part("palettes");
    made.metatile_tail = part("metatile_tail");
    made.attribute_tail = part("attribute_tail");
    made.animation = animation_of(record_of(tileset, "animation"), bytes);
    return made;
}

} // namespace tavrel
