/*
 * Builds one map's block grid, with a margin around it in which strips of the neighbouring maps
 * lie, and answers what is at a cell. Opening copies the map's own words first and then lays each
 * neighbour's strip over the margin. Cells that nothing covers stay UNDEFINED, and the readers
 * turn that into a border tile, a collision of 1 or elevation 0. The questions about ids,
 * collision, elevation and ground all go through block_at(), so they agree inside the grid and
 * beyond it. The setters change only this grid's words and ignore cells out of bounds.
 */
#include "game/gen3/field/map/map_grid.h"

#include <algorithm>
#include <utility>

#include "game/gen3/world/behaviors.h"

namespace tavrel {

namespace {

constexpr int ELEVATION_SHIFT = 12, COLLISION_SHIFT = 10;
constexpr int WEST_MARGIN = 7, EAST_MARGIN = 8, NORTH_MARGIN = 7, SOUTH_MARGIN = 7;

// Relies on the four sides being consecutive in the enum. Connections of another kind get neither
// a strip nor a flag in connected_.
constexpr bool is_edge(Gen3Side side) {
    return side >= Gen3Side::SOUTH && side <= Gen3Side::EAST;
}

} // namespace

std::shared_ptr<Gen3MapGrid> Gen3MapGrid::open(const Gen3FieldData& data, MapId id,
                                               const Gen3MapGrid* previous) {
    const Gen3Map* const map = data.map(id);
    if (!map || data.blocks(*map).blocks.empty()) {
        return nullptr;
    }
    std::shared_ptr<Gen3MapGrid> grid(new Gen3MapGrid(data, *map));
    // Without connections the loop below sets no flag, so in this group side_at() goes on
    // answering with the previous grid's flags.
    if (previous && map->connections.empty() && data.group() == Gen3Group::THESSOL) {
        grid->connected_ = previous->connected_;
    }
    // Strips are laid in the order of the list, so where two of them overlap the later one stays.
    // Gen3FieldCamera::was_of_either() counts on this when it looks only at connections after the
    // seam. A neighbour without a map has to be skipped here, since fill() dereferences it
    // unchecked.
    for (const Gen3Connection& connection : map->connections) {
        if (is_edge(connection.side) && data.map(connection.map)) {
            grid->connected_[static_cast<std::size_t>(connection.side)] = true;
            grid->fill(data, connection);
        }
    }
    return grid;
}

// The size of blocks_ is computed from width_ and height_, so both must be declared before it in
// the class.
Gen3MapGrid::Gen3MapGrid(const Gen3FieldData& data, const Gen3Map& map)
    : map_(map),
      primary_(data.tileset(map, false)),
      secondary_(data.tileset(map, true)),
      group_(data.group()),
      width_(map.width + OFFSET_W),
      height_(map.height + OFFSET_H),
      blocks_(static_cast<std::size_t>(width_) * static_cast<std::size_t>(height_), UNDEFINED),
      border_(data.blocks(map).border) {
    split_ = group_ == Gen3Group::HAWE ? 640 : 512;
    // Every id that the mask can yield gets its entry now, which lets ground_at() index without a
    // check. Ids from split_ on belong to the secondary tileset; a negative result leaves the
    // entry at its default.
    for (int id = 0; id <= METATILE_MASK; ++id) {
        const Gen3Tileset& tileset = id >= split_ ? secondary_ : primary_;
        const std::int64_t raw = Gen3World::metatile_attributes(tileset, id);
        if (raw >= 0) {
            grounds_[static_cast<std::size_t>(id)] = {
                static_cast<std::uint8_t>(Gen3World::behavior(raw, tileset.attribute_size)),
                static_cast<std::uint8_t>(Gen3World::layer_type(raw, tileset.attribute_size)),
                static_cast<std::uint8_t>(raw >> 9 & 31)};
        }
    }
    const std::vector<std::uint16_t>& words = data.blocks(map).blocks;
    copy(words, map.width, {0, 0}, {MAP_OFFSET, MAP_OFFSET}, {map.width, map.height});
}

/// Copies cells from a map's words; what lies outside either of them is left out.
void Gen3MapGrid::copy(const std::vector<std::uint16_t>& words, int columns, Cell from, Cell to,
                       Size size) {
    for (int y = 0; y < size.height; ++y) {
        for (int x = 0; x < size.width; ++x) {
            // Only the index into the whole list is checked, not the column: an x past the end of
            // a row would read the next row.
            const std::int64_t place = std::int64_t{from.y + y} * columns + from.x + x;
            const Cell cell = to + Cell{x, y};
            if (place >= 0 && place < static_cast<std::int64_t>(words.size()) && in_bounds(cell)) {
                blocks_[place_of(cell)] = words[static_cast<std::size_t>(place)];
            }
        }
    }
}

void Gen3MapGrid::fill(const Gen3FieldData& data, const Gen3Connection& connection) {
    const Gen3Map& other = *data.map(connection.map);
    const std::vector<std::uint16_t>& words = data.blocks(other).blocks;
    const bool along_rows =
        connection.side == Gen3Side::SOUTH || connection.side == Gen3Side::NORTH;
    // Where the neighbour begins along the seam, and how much of it lies beside this map.
    const int start = connection.offset + MAP_OFFSET;
    const int length = along_rows ? other.width : other.height;
    // A neighbour that begins before the grid loses its first cells. With start -3 and length 20,
    // 3 cells are skipped, first is 0 and span is 17, if the grid is that long. A span of zero or
    // less copies nothing.
    const int skipped = std::max(-start, 0), first = std::max(start, 0);
    const int span = std::min(start + length, along_rows ? width_ : height_) - first;
    // The strip is the part of the neighbour nearest to the seam: its last rows in the north, its
    // first in the south. Of a northern neighbour 20 high, rows 13 to 19 land in grid rows 0 to 6.
    switch (connection.side) {
        case Gen3Side::SOUTH:
            return copy(words, other.width, {skipped, 0}, {first, map_.height + MAP_OFFSET},
                        {span, SOUTH_MARGIN});
        case Gen3Side::NORTH:
            return copy(words, other.width, {skipped, other.height - NORTH_MARGIN}, {first, 0},
                        {span, NORTH_MARGIN});
        case Gen3Side::WEST:
            return copy(words, other.width, {other.width - WEST_MARGIN, skipped}, {0, first},
                        {WEST_MARGIN, span});
        default:
            return copy(words, other.width, {0, skipped}, {map_.width + MAP_OFFSET, first},
                        {EAST_MARGIN, span});
    }
}

bool Gen3MapGrid::in_bounds(Cell cell) const {
    return cell.x >= 0 && cell.y >= 0 && cell.x < width_ && cell.y < height_;
}

std::size_t Gen3MapGrid::place_of(Cell cell) const {
    return static_cast<std::size_t>(cell.y) * static_cast<std::size_t>(width_) +
           static_cast<std::size_t>(cell.x);
}

int Gen3MapGrid::border_block_at(Cell cell) const {
    const Cell own = cell - Cell{MAP_OFFSET, MAP_OFFSET};
    // At least 1 each, so that a border without a size cannot lead to a modulo by zero.
    const int columns = std::max(map_.border_width, 1), rows = std::max(map_.border_height, 1);
    // The pattern repeats from the map's own first cell, not the grid's. In a 2 x 2 border, own
    // cell (3, 1) takes word 1 + 1 * 2 = 3. A missing word counts as 0, and the collision bits are
    // always set.
    const auto place =
        static_cast<std::size_t>(modulo(own.x, columns) + modulo(own.y, rows) * columns);
    return (place < border_.size() ? border_[place] : 0) | COLLISION_MASK;
}

int Gen3MapGrid::block_at(Cell cell) const {
    if (in_bounds(cell)) {
        return blocks_[place_of(cell)];
    }
    // A row above west_row_ wraps to a huge number, so the one comparison with the size rejects
    // both ends.
    const auto row = static_cast<std::size_t>(cell.y - west_row_);
    return cell.x == -1 && row < west_.size() && west_[row] != UNDEFINED
               ? west_[row] | COLLISION_MASK
               : border_block_at(cell);
}

int Gen3MapGrid::metatile_id_at(Cell cell) const {
    const int block = block_at(cell);
    return (block == UNDEFINED ? border_block_at(cell) : block) & METATILE_MASK;
}

int Gen3MapGrid::collision_at(Cell cell) const {
    const int block = block_at(cell);
    return block == UNDEFINED ? 1 : (block & COLLISION_MASK) >> COLLISION_SHIFT;
}

int Gen3MapGrid::elevation_at(Cell cell) const {
    const int block = block_at(cell);
    // The top four bits of the word: 0x3456 gives 3.
    return block == UNDEFINED ? 0 : block >> ELEVATION_SHIFT;
}

const Gen3MapGrid::Ground& Gen3MapGrid::ground_at(Cell cell) const {
    return grounds_[static_cast<std::size_t>(metatile_id_at(cell))];
}

int Gen3MapGrid::behavior_at(Cell cell) const {
    return ground_at(cell).behavior;
}

int Gen3MapGrid::layer_type_at(Cell cell) const {
    return ground_at(cell).layer_type;
}

int Gen3MapGrid::terrain_at(Cell cell) const {
    return ground_at(cell).terrain;
}

std::optional<Gen3Metatile> Gen3MapGrid::metatile(int id) const {
    return Gen3World::metatile(id >= split_ ? secondary_ : primary_, id);
}

// Takes the id and the collision from the word but keeps the cell's elevation, unlike
// set_metatile_entry(), which replaces everything.
void Gen3MapGrid::set_metatile_id(Cell cell, int word) {
    if (in_bounds(cell)) {
        std::uint16_t& block = blocks_[place_of(cell)];
        block = static_cast<std::uint16_t>((block & ELEVATION_MASK) | (word & ~ELEVATION_MASK));
    }
}

void Gen3MapGrid::set_metatile_entry(Cell cell, int word) {
    if (in_bounds(cell)) {
        blocks_[place_of(cell)] = static_cast<std::uint16_t>(word);
    }
}

void Gen3MapGrid::set_impassable(Cell cell, bool impassable) {
    if (in_bounds(cell)) {
        std::uint16_t& block = blocks_[place_of(cell)];
        block = static_cast<std::uint16_t>(impassable ? block | COLLISION_MASK
                                                      : block & ~COLLISION_MASK);
    }
}

// The column is seen at x = -1 only, from this grid row downwards, and always as impassable. A new
// call replaces the former column.
void Gen3MapGrid::keep_west(int row, std::vector<std::uint16_t> column) {
    west_row_ = row;
    west_ = std::move(column);
}

Gen3Side Gen3MapGrid::side_at(Cell cell) const {
    if (block_at(cell) == UNDEFINED) {
        return Gen3Side::INVALID;
    }
    // Columns are tested before rows, so a corner counts as east or west. With a width_ of 35, x
    // from 27 on is east.
    const Gen3Side side = cell.x >= width_ - EAST_MARGIN     ? Gen3Side::EAST
                          : cell.x < WEST_MARGIN             ? Gen3Side::WEST
                          : cell.y >= height_ - SOUTH_MARGIN ? Gen3Side::SOUTH
                          : cell.y < NORTH_MARGIN            ? Gen3Side::NORTH
                                                             : Gen3Side::NONE;
    // A side without a connection is INVALID even where its cells hold blocks.
    return side == Gen3Side::NONE || connected_[static_cast<std::size_t>(side)] ? side
                                                                                : Gen3Side::INVALID;
}

} // namespace tavrel
