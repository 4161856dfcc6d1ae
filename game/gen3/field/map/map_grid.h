#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "game/data/world/gen3_field_data.h"
#include "game/gen3/field/points.h"

namespace tavrel {

/// The blocks of the map that the player is on, with a margin that shows the edges of its
/// neighbours. Whoever asks what lies under a cell asks the grid; whoever changes the ground
/// changes it here.
///
/// All cells are grid cells: the map's own first cell is (7, 7).
class Gen3MapGrid {
public:
    static constexpr int MAP_OFFSET = 7;
    static constexpr Cell CORNER{MAP_OFFSET, MAP_OFFSET}; ///< the map's own first cell
    static constexpr int OFFSET_W = 15, OFFSET_H = 14; ///< what the margin adds to the map's size

    // A block word: metatile, collision, elevation.
    static constexpr int METATILE_MASK = 0x3FF, COLLISION_MASK = 0xC00, ELEVATION_MASK = 0xF000;
    static constexpr int UNDEFINED = 0x3FF; ///< a cell of the margin without any map

    /// Null where there is no such map. Thessol's maps without connections take over the sides of
    /// the grid before.
    static std::shared_ptr<Gen3MapGrid> open(const Gen3FieldData& data, MapId map,
                                             const Gen3MapGrid* previous = nullptr);

    int width() const { return width_; }
    int height() const { return height_; }
    bool in_bounds(Cell cell) const;

    int block_at(Cell cell) const; ///< outside the grid the border's
    int border_block_at(Cell cell) const;

    int metatile_id_at(Cell cell) const;
    int collision_at(Cell cell) const; ///< 0 can be walked on
    int elevation_at(Cell cell) const;
    int behavior_at(Cell cell) const; ///< the low eight bits: see Gen3Behavior
    int layer_type_at(Cell cell) const;
    int terrain_at(Cell cell) const; ///< only Hadrune and Wenthal know terrains

    std::optional<Gen3Metatile> metatile(int id) const;

    // Changes, inside the grid only.

    void set_metatile_id(Cell cell, int word);    ///< keeps the elevation
    void set_metatile_entry(Cell cell, int word); ///< the whole word
    void set_impassable(Cell cell, bool impassable);

    /// While the view comes in from the west it still shows a column of the map before, which lies
    /// just outside the grid: its words from a row on. Nobody walks there.
    void keep_west(int row, std::vector<std::uint16_t> column);

    /// NONE inside the map, INVALID where no neighbour lies.
    Gen3Side side_at(Cell cell) const;

private:
    Gen3MapGrid(const Gen3FieldData& data, const Gen3Map& map);
    std::size_t place_of(Cell cell) const;
    void copy(const std::vector<std::uint16_t>& words, int columns, Cell from, Cell to, Size size);
    void fill(const Gen3FieldData& data, const Gen3Connection& connection);

    const Gen3Map& map_;
    const Gen3Tileset &primary_, &secondary_;
    Gen3Group group_;
    int width_, height_;
    int split_; ///< the first metatile of the secondary tileset
    std::vector<std::uint16_t> blocks_;
    const std::vector<std::uint16_t>& border_;
    std::array<bool, 5> connected_{}; ///< by the sides SOUTH to EAST
    int west_row_ = 0;
    std::vector<std::uint16_t> west_;

    struct Ground {
        std::uint8_t behavior = 0, layer_type = 0, terrain = 0;
    };
    const Ground& ground_at(Cell cell) const;
    std::array<Ground, METATILE_MASK + 1> grounds_; ///< by metatile
};

} // namespace tavrel
