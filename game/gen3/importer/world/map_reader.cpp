/*
 * Reads a map from its header: the layout with its blocks, the connections, the events and the
 * scripts. read_map_group gives the header offsets of a group, and read_map takes one of them and
 * joins all parts in one row, or returns nothing if any part is broken. The layout is also kept
 * beside the row, because it holds views of the border and blocks. What differs between the groups
 * is the size of the layout, its border and the flag bytes of the header.
 */
#include "game/gen3/importer/world/map_reader.h"

#include "game/gen3/importer/world/event_reader.h"
#include "game/gen3/layout/maps.h"
#include "game/gen3/layout/pointers.h"

namespace tavrel::Gen3Import {

using namespace Gen3Layout;

namespace {

constexpr int HEADER_SIZE = 28, EVENT_TABLE_SIZE = 20, TILESET_SIZE = 24;
// Even the largest map, 2 * 32767 * 32767 = 2147352578 bytes, has a size that still fits in an
// int.
constexpr std::uint32_t LONGEST_SIDE = 32767;

constexpr int CONNECTION_SIZE = 12, MOST_CONNECTIONS = 255;
constexpr int FIRST_DIRECTION = 1, LAST_DIRECTION = 6;

// A null pointer means no connections and gives an empty list. A table that exists but counts 0 is
// refused.
std::optional<List> read_connections(const RomFile& rom, const LayoutProfile& layout, int pointer) {
    List connections;
    if (rom.u32le(pointer) == 0) {
        return connections;
    }
    // The count and the pointer to the list, 4 bytes each.
    const int head = read_pointer(rom, pointer, 8);
    // Unsigned, so a count of FFFFFFFF is far above the limit instead of being -1.
    const std::uint32_t count = rom.u32le(head);
    const int list = head < 0 || count == 0 || count > MOST_CONNECTIONS
                         ? -1
                         : read_pointer(rom, head + 4, std::int64_t{count} * CONNECTION_SIZE);
    if (list < 0) {
        return std::nullopt;
    }
    for (std::uint32_t i = 0; i < count; ++i) {
        const int at = list + static_cast<int>(i) * CONNECTION_SIZE;
        const int direction = rom.u8(at), group = rom.u8(at + 8), number = rom.u8(at + 9);
        // One connection with a bad direction or map refuses the whole list.
        if (direction < FIRST_DIRECTION || direction > LAST_DIRECTION ||
            !valid_map(layout, group, number)) {
            return std::nullopt;
        }
        // The offset can be negative: FFFFFFF6 becomes -10.
        connections.push_back(Record{{"direction", direction},
                                     {"offset", static_cast<std::int32_t>(rom.u32le(at + 4))},
                                     {"group", group},
                                     {"number", number}});
    }
    return connections;
}

/// Three bytes of the header that each group uses in its own way.
void add_flags(const RomFile& rom, Gen3Group group, int header, Record& row) {
    // For THESSOL only `last` counts: 0x0D sets cycling, running and the map name, but not
    // escaping. HAWE has its bits in `flags`, where 6 sets running and the map name, and keeps
    // cycling in a byte of its own.
    const int flags = rom.u8(header + 25), last = rom.u8(header + 26);
    switch (group) {
        case Gen3Group::FP:
            row["flags"] = last;
            row["escape_rope"] = flags;
            row["show_map_name"] = last != 0;
            break;
        case Gen3Group::THESSOL:
            row["allow_cycling"] = (last & 1) != 0;
            row["allow_escaping"] = (last & 2) != 0;
            row["allow_running"] = (last & 4) != 0;
            row["show_map_name"] = (last & 8) != 0;
            break;
        case Gen3Group::HAWE:
            row["allow_cycling"] = rom.u8(header + 24) != 0;
            row["allow_escaping"] = (flags & 1) != 0;
            row["allow_running"] = (flags & 2) != 0;
            row["show_map_name"] = (flags & 4) != 0;
            // Signed, so FF is floor -1.
            row["floor_number"] = rom.s8(header + 26);
            break;
    }
}

} // namespace

// The offset must already be known to have the whole layout behind it, as read_map() checks. A
// failure gives an empty result, which shows by its empty `blocks`.
MapLayoutRead read_map_layout(const RomFile& rom, const LayoutProfile& layout, int offset) {
    const std::uint32_t width = rom.u32le(offset), height = rom.u32le(offset + 4);
    if (width < 1 || height < 1 || width > LONGEST_SIDE || height > LONGEST_SIDE) {
        return {};
    }
    // Two by two is the border of the groups that do not store its size, which makes 8 bytes.
    MapLayoutRead read{.offset = offset,
                       .width = static_cast<int>(width),
                       .height = static_cast<int>(height),
                       .border_width = 2,
                       .border_height = 2};
    if (layout.group == Gen3Group::HAWE) {
        read.border_width = rom.u8(offset + 24);
        read.border_height = rom.u8(offset + 25);
    }
    // Each block takes two bytes. The product is made in 64 bits, so it cannot overflow before
    // read_pointer() checks it against the dump.
    const std::int64_t border = std::int64_t{2} * read.border_width * read.border_height;
    const std::int64_t blocks = std::int64_t{2} * read.width * read.height;
    read.border_offset = read_pointer(rom, offset + 8, border, 2);
    read.blocks_offset = read_pointer(rom, offset + 12, blocks, 2);
    read.primary_tileset = read_pointer(rom, offset + 16, TILESET_SIZE);
    read.secondary_tileset = read_pointer(rom, offset + 20, TILESET_SIZE);
    // HAWE's border sides come from the dump and may be 0, which would leave nothing to draw
    // around the map.
    if (border == 0 || read.border_offset < 0 || read.blocks_offset < 0 ||
        read.primary_tileset < 0 || read.secondary_tileset < 0) {
        return {};
    }
    read.border = rom.view(read.border_offset, border);
    read.blocks = rom.view(read.blocks_offset, blocks);
    return read;
}

std::optional<MapRead> read_map(const RomFile& rom, const LayoutProfile& layout, int group,
                                int number, int header, std::vector<int>& scripts) {
    // HAWE's layout has four more bytes, with the sides of the border at 24 and 25.
    const int layout_size = layout.group == Gen3Group::HAWE ? 28 : 24;
    const int layout_offset = read_pointer(rom, header, layout_size);
    const int events_offset = read_pointer(rom, header + 4, EVENT_TABLE_SIZE);
    // A map may do without scripts, so null becomes 0, for which read_map_scripts() gives an empty
    // list. The layout and the events have no such way out.
    const int scripts_offset = rom.u32le(header + 8) == 0 ? 0 : read_pointer(rom, header + 8, 1, 1);
    if (layout_offset < 0 || events_offset < 0 || scripts_offset < 0) {
        return std::nullopt;
    }
    MapRead map{{}, read_map_layout(rom, layout, layout_offset)};
    std::optional<List> connections = read_connections(rom, layout, header + 12);
    std::optional<Record> events = read_events(rom, layout, events_offset, scripts);
    std::optional<List> map_scripts = read_map_scripts(rom, layout, scripts_offset, scripts);
    // A layout that was read has at least one block, so empty blocks can only mean that it failed.
    // By now `scripts` may have grown even if the map is refused.
    if (map.layout.blocks.empty() || !connections || !events || !map_scripts) {
        return std::nullopt;
    }
    map.row = Record{{"group", group},
                     {"number", number},
                     {"header_offset", header},
                     {"layout_offset", layout_offset},
                     {"events_offset", events_offset},
                     {"scripts_offset", scripts_offset},
                     {"music", rom.u16le(header + 16)},
                     {"layout_id", rom.u16le(header + 18)},
                     {"region_map_section", rom.u8(header + 20)},
                     {"requires_flash", rom.u8(header + 21) != 0},
                     {"weather", rom.u8(header + 22)},
                     {"map_type", rom.u8(header + 23)},
                     {"battle_scene", rom.u8(header + 27)}};
    map.row["connections"] = std::move(*connections);
    map.row["events"] = std::move(*events);
    map.row["map_scripts"] = std::move(*map_scripts);
    map.row["width"] = map.layout.width;
    map.row["height"] = map.layout.height;
    map.row["border_width"] = map.layout.border_width;
    map.row["border_height"] = map.layout.border_height;
    map.row["border_offset"] = map.layout.border_offset;
    map.row["blocks_offset"] = map.layout.blocks_offset;
    map.row["primary_tileset_offset"] = map.layout.primary_tileset;
    map.row["secondary_tileset_offset"] = map.layout.secondary_tileset;
    add_flags(rom, layout.group, header, map.row);
    return map;
}

// The index in the result is the map's number, so a bad header cannot just be skipped: later maps
// would move down by one. The result is empty instead, as it is for a group without maps. `group`
// must be a valid index of map_group_sizes.
std::vector<int> read_map_group(const RomFile& rom, const LayoutProfile& layout, int group) {
    const int count = layout.map_group_sizes[static_cast<std::size_t>(group)];
    const int list = read_pointer(rom, layout.map_groups + std::int64_t{group} * POINTER_SIZE,
                                  std::int64_t{count} * POINTER_SIZE);
    std::vector<int> headers;
    for (int number = 0; list >= 0 && number < count; ++number) {
        const int header = read_pointer(rom, list + number * POINTER_SIZE, HEADER_SIZE);
        if (header < 0) {
            return {};
        }
        headers.push_back(header);
    }
    return headers;
}

// The colon keeps pairs apart that would otherwise run together: 1 and 23 give "1:23", 12 and 3
// give "12:3". read_encounters() looks maps up by the same key, so the form must stay the same for
// both.
std::string map_key(int group, int number) {
    return std::to_string(group) + ":" + std::to_string(number);
}

} // namespace tavrel::Gen3Import
