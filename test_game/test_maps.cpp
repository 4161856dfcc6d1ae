/*
 * Turns maps drawn as letters into stored rows for a test cartridge. A TestMap checks its drawing
 * and works out its size in blocks, join() writes the connections of two neighbours, and add_map()
 * translates the cells and hands the builder a finished row. On the way add_block() finds or makes
 * a block for each square of four cells, so the tileset rows in the builder grow with the maps.
 * add_map() stores what the map holds at that moment, so joins and events have to be in place
 * before it. The cartridge's generation decides whether a letter becomes a tile or a collision
 * code.
 */
#include "test_game/test_maps.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "game/gen2/layout/world/maps.h"
#include "game/rom/rom_registry.h"
#include "test_game/test_scripts.h"

namespace tavrel {

namespace {

using Gen2Layout::MAP_CONNECTION_FLAG_EAST, Gen2Layout::MAP_CONNECTION_FLAG_NORTH,
    Gen2Layout::MAP_CONNECTION_FLAG_SOUTH, Gen2Layout::MAP_CONNECTION_FLAG_WEST;

// A block is two by two cells and four by four tiles, so a cell covers two by two tiles.
constexpr int BLOCK_TILES = 16, CELLS_IN_BLOCK = 4, ROUTE = 2;

// A letter whose tile stays -1 has no counterpart in the first generation, and code_of() refuses
// it there.
constexpr struct {
    char letter;
    int code;      ///< of the second generation
    int tile = -1; ///< of the first
} LETTERS[] = {
    {'.', 0x00, 44}, {'#', 0x07, 1}, {'~', 0x29, 20}, {'w', 0x18, 82}, {'W', 0x14}, {'i', 0x23},
    {'v', 0xA3, 55}, {'>', 0xA0},    {'_', 0x70},     {'D', 0x71, 27}, {'P', 0x60}, {'C', 0x90, 24},
    {'T', 0x12, 61}, {'H', 0x15},    {'F', 0x33},     {'@', 0x24},     {']', 0xB0}, {'p', 0x93},
};

// The same letter gives different numbers: 'D' is tile 27 in the first generation and code 0x71
// otherwise. An unknown letter throws, so a slip in a drawing ends the test at once.
int code_of(const TestGameBuilder& cartridge, char letter) {
    const bool gen1 = cartridge.generation() == RomRegistry::GEN1;
    for (const auto& row : LETTERS) {
        if (row.letter == letter && (!gen1 || row.tile >= 0)) {
            return gen1 ? row.tile : row.code;
        }
    }
    throw std::invalid_argument(std::string("A test's map has a cell that it cannot draw: ") +
                                letter);
}

int tileset_of(const TestGameBuilder& cartridge, int asked) {
    return asked != TestMap::USUAL_TILESET               ? asked
           : cartridge.generation() == RomRegistry::GEN1 ? 0
                                                         : 1;
}

// A field that is missing or no list becomes an empty list, so a tileset row needs no preparation
// before its first block.
List& bytes_in(Record& row, const char* key) {
    Value& value = row[key];
    return value.is_array() ? value.get_array() : value.emplace_array();
}

// Looks a tileset up by its "number" field, not by its place in the list, and appends a row if
// none matches. The tiles in that new row repeat LETTERS: 44 is '.', 82 is 'w', 27 is 'D' and 24
// is 'C'. Change them together, or a letter loses its meaning on the map.
Record& tileset_row(TestGameBuilder& cartridge, int number) {
    List& tilesets = cartridge.list(RomCache::WORLD_TILESETS);
    for (Value& tileset : tilesets) {
        if (tileset.is_object() && int_of(tileset.get_object(), "number", -1) == number) {
            return tileset.get_object();
        }
    }
    // What one may walk on in the first generation: land, grass and doors.
    tilesets.push_back(Record{{"number", number},
                              {"passable_tiles", List{44, 82, 27}},
                              {"counter_tiles", List{24}},
                              {"grass_tile", 82},
                              {"water", true}});
    return tilesets.back().get_object();
}

/// A block of one code for each cell. Where nothing is drawn it shows tiles of its own number or,
/// in the first generation, those that the cells mean.
void set_block(Record& tileset, int number, const std::array<int, CELLS_IN_BLOCK>& codes,
               bool gen1) {
    List& collision = bytes_in(tileset, "collision");
    List& meta = bytes_in(tileset, "meta");
    const auto first_cell = static_cast<std::size_t>(number) * CELLS_IN_BLOCK,
               first_tile = static_cast<std::size_t>(number) * BLOCK_TILES;
    // The lists grow but never shrink, so rewriting a low block leaves the later ones alone.
    collision.resize(std::max(collision.size(), first_cell + CELLS_IN_BLOCK));
    meta.resize(std::max(meta.size(), first_tile + BLOCK_TILES));
    for (std::size_t cell = 0; cell < CELLS_IN_BLOCK; ++cell) {
        collision[first_cell + cell] = codes[cell];
        // Tiles lie in rows of four, and a cell begins two tiles across or two rows down. Cell 3
        // of block 2 has its corner at 32 + 8 + 2 = 42 and fills 42, 43, 46 and 47.
        const std::size_t corner = first_tile + cell / 2 * 8 + cell % 2 * 2;
        for (const std::size_t tile : {0, 1, 4, 5}) {
            // In the first generation the four tiles of a cell are alike, so whichever of them is
            // read gives the letter's meaning.
            meta[corner + tile] = gen1 ? codes[cell] : number;
        }
    }
    tileset["block_count"] = std::max(small_int_of(tileset, "block_count"), number + 1);
}

// Takes a range of anything that has to_record(), which is why add_map() can use it for
// connections too.
List events_of(const auto& events) {
    List rows;
    for (const auto& event : events) {
        rows.push_back(event.to_record());
    }
    return rows;
}

Record events_record(const MapEvents& events, int bank) {
    List hidden, doors, holes;
    for (const HiddenEvent& event : events.hidden_events) {
        // The stored row starts as what the event carries, and its cell is written over that, so
        // the cell wins over an "x" or "y" already there.
        Record& row = hidden.emplace_back(event.row).as_object();
        row["x"] = event.cell.x;
        row["y"] = event.cell.y;
    }
    for (const CardKeyDoor& door : events.card_key) {
        doors.push_back(Record{{"x", door.block_cell.x},
                               {"y", door.block_cell.y},
                               {"block", door.block},
                               {"flag", door.flag}});
    }
    for (const DungeonHole& hole : events.dungeon_holes) {
        holes.push_back(
            Record{{"x", hole.cell.x}, {"y", hole.cell.y}, {"destination", hole.destination}});
    }
    return {{"bank", bank},
            {"address", events.address},
            {"warps", events_of(events.warps)},
            {"coord_events", events_of(events.coord_events)},
            {"bg_events", events_of(events.bg_events)},
            {"objects", events_of(events.objects)},
            {"hidden_events", std::move(hidden)},
            {"card_key", std::move(doors)},
            {"dungeon_holes", std::move(holes)}};
}

// The bank comes from the caller, because add_map() has already replaced a bank of 0.
Record scripts_record(const MapScripts& scripts, int bank) {
    List scenes, callbacks;
    for (const MapScripts::Scene& scene : scripts.scenes) {
        scenes.push_back(Record{{"id", scene.id}, {"script", scene.script}});
    }
    for (const MapScripts::Callback& callback : scripts.callbacks) {
        callbacks.push_back(Record{{"type", callback.type},
                                   {"script", callback.script},
                                   {"mask", callback.mask},
                                   {"nodes", callback.nodes}});
    }
    return {{"bank", bank},
            {"address", scripts.address},
            {"scenes", std::move(scenes)},
            {"callbacks", std::move(callbacks)},
            {"entry", scripts.entry},
            {"states", scripts.states}};
}

int flag_of_edge(Cell direction) {
    return direction == UP     ? MAP_CONNECTION_FLAG_NORTH
           : direction == DOWN ? MAP_CONNECTION_FLAG_SOUTH
           : direction == LEFT ? MAP_CONNECTION_FLAG_WEST
                               : MAP_CONNECTION_FLAG_EAST;
}

/// As cartridges have it: so much of the neighbour as shows within three blocks of the map.
MapConnection connection_to(const TestMap& map, const TestMap& other, Cell direction, int shift) {
    constexpr int SHOWN = 3;
    // A neighbour to the left or right shares an upright edge, so there heights are compared and
    // otherwise widths.
    const bool upright = direction.x != 0;
    const auto length_of = [&](const TestMap& side) {
        return upright ? side.height_blocks : side.width_blocks;
    };
    // From here on places along the edge count in blocks, while shift counts cells. With both
    // sides 10 blocks long, a shift of 4 gives 2 to 12, a length of 10. A shift of -10 gives -3 to
    // 5, a length of 8, because the neighbour's first two blocks lie out of sight.
    const int first = std::max(-SHOWN, shift / 2);
    const int last = std::min(length_of(map) + SHOWN, shift / 2 + length_of(other));
    // Going left one arrives in the neighbour's last column, going up in its last row; right and
    // down lead to 0. Along the edge the offset is -shift: with a shift of 4, cell 6 here is cell
    // 2 there.
    const int far_x = other.width_blocks * Gen2WorldMap::BLOCK_CELLS - 1,
              far_y = other.height_blocks * Gen2WorldMap::BLOCK_CELLS - 1;
    return {.direction = direction,
            .map = other.id(),
            .length = last - first,
            .target_width_blocks = other.width_blocks,
            .x_offset = !upright            ? -shift
                        : direction == LEFT ? far_x
                                            : 0,
            .y_offset = upright           ? -shift
                        : direction == UP ? far_y
                                          : 0};
}

} // namespace

TestMap::TestMap(MapId id, std::vector<std::string> rows) : cells(std::move(rows)) {
    group = id.group;
    number = id.number;
    tileset = USUAL_TILESET;
    environment = ROUTE;
    const std::size_t width = cells.empty() ? 0 : cells[0].size();
    // Reads cells, since rows has been moved from. An empty drawing passes as a map of no blocks.
    // The size is worked out just this once, so later edits to cells must keep it.
    if (cells.size() % 2 != 0 || width % 2 != 0 ||
        !std::ranges::all_of(cells, [&](const auto& row) { return row.size() == width; })) {
        throw std::invalid_argument("A test's map has an odd side or rows of several lengths.");
    }
    width_blocks = static_cast<int>(width) / Gen2WorldMap::BLOCK_CELLS;
    height_blocks = static_cast<int>(cells.size()) / Gen2WorldMap::BLOCK_CELLS;
}

void TestMap::join(Cell direction, TestMap& other, int shift) {
    // Checked before either map changes. A negative odd shift is refused as well, its remainder
    // being -1.
    if (shift % 2 != 0) {
        throw std::invalid_argument("A test's maps join half a block off.");
    }
    connections.push_back(connection_to(*this, other, direction, shift));
    // Seen from the other map, both the direction and the shift turn round: a shift of 4 here is
    // -4 there.
    other.connections.push_back(connection_to(other, *this, -direction, -shift));
}

// With number 0 it shares blocks: the lowest one that has these cells is returned, and a new one
// is made if there is none. With another number it writes that very block, even over an existing
// one, and maps that already use it change with it.
int add_block(TestGameBuilder& cartridge, std::string_view cells, int tileset, int number) {
    if (cells.size() != CELLS_IN_BLOCK) {
        throw std::invalid_argument("A block has four cells: " + std::string(cells));
    }
    const bool gen1 = cartridge.generation() == RomRegistry::GEN1;
    std::array<int, CELLS_IN_BLOCK> codes{}, walls{};
    std::ranges::transform(cells, codes.begin(),
                           [&](char letter) { return code_of(cartridge, letter); });
    walls.fill(code_of(cartridge, '#'));

    Record& row = tileset_row(cartridge, tileset_of(cartridge, tileset));
    int count = small_int_of(row, "block_count");
    if (number == 0) { // block 0 is a wall whatever it says
        const List& collision = list_of(row, "collision");
        for (int block = 1; block < count; ++block) {
            const auto at = static_cast<std::int64_t>(block) * CELLS_IN_BLOCK;
            if (int_at(collision, at) == codes[0] && int_at(collision, at + 1) == codes[1] &&
                int_at(collision, at + 2) == codes[2] && int_at(collision, at + 3) == codes[3]) {
                return block;
            }
        }
        // A new tileset has a count of 0, so its first block gets number 1 and the loop below
        // makes block 0 a wall.
        number = std::max(count, 1);
    }
    if (number > 0xFF) {
        throw std::invalid_argument("A tileset has no more than 256 blocks.");
    }
    // Numbers that were skipped become walls, so the lists have no gaps. Asking for block 5 in a
    // new tileset makes walls of 0 to 4 first.
    for (; count < number; ++count) {
        set_block(row, count, walls, gen1);
    }
    set_block(row, number, codes, gen1);
    return number;
}

// Collision gets an entry for each cell, blocks one for each square of four. Blocks are made on
// even rows, and the row below is sure to exist because the constructor insists on an even height.
void add_map(TestGameBuilder& cartridge, const TestMap& map) {
    List blocks, collision;
    for (std::size_t y = 0; y < map.cells.size(); ++y) {
        for (const char letter : map.cells[y]) {
            collision.push_back(code_of(cartridge, letter));
        }
        for (std::size_t x = 0; y % 2 == 0 && x < map.cells[y].size(); x += 2) {
            blocks.push_back(add_block(
                cartridge, map.cells[y].substr(x, 2) + map.cells[y + 1].substr(x, 2), map.tileset));
        }
    }
    // Flags that the test set itself stay; the connections add theirs.
    int flags = map.connection_flags;
    for (const MapConnection& connection : map.connections) {
        flags |= flag_of_edge(connection.direction);
    }
    // Bank 0 counts as not given. The same goes for border_block below, where 0 becomes a block of
    // four walls in the map's own tileset.
    const auto bank_of = [](const auto& part) { return part.bank != 0 ? part.bank : SCRIPT_BANK; };
    Record row{{"group", map.group},
               {"number", map.number},
               {"tileset", tileset_of(cartridge, map.tileset)},
               {"environment", map.environment},
               {"location", map.location},
               {"music", map.music},
               {"music_bank", map.music_bank},
               {"phone_flag", map.phone_flag},
               {"palette", map.palette},
               {"fish_group", map.fish_group},
               {"border_block", map.border_block != 0 ? map.border_block
                                                      : add_block(cartridge, "####", map.tileset)},
               {"width_blocks", map.width_blocks},
               {"height_blocks", map.height_blocks},
               {"blocks", std::move(blocks)},
               {"collision", std::move(collision)},
               {"connection_flags", flags},
               {"connections", events_of(map.connections)},
               {"scripts", scripts_record(map.scripts, bank_of(map.scripts))},
               {"events", events_record(map.events, bank_of(map.events))},
               {"texts", map.texts}};
    // Comes last, so that a field in more replaces one written above.
    for (const auto& [key, value] : map.more) {
        row[key] = value;
    }
    cartridge.map(row);
}

// Outside the first generation nothing is added, so the cartridge must already hold the map that
// is named. The meadow is 12 by 12 cells of land, which leaves room around {8, 8}.
MapId place_to_stand(TestGameBuilder& cartridge) {
    if (cartridge.generation() != RomRegistry::GEN1) {
        return {24, 4};
    }
    const MapId meadow{0, 1};
    add_map(cartridge, TestMap(meadow, std::vector<std::string>(12, std::string(12, '.'))));
    return meadow;
}

} // namespace tavrel
