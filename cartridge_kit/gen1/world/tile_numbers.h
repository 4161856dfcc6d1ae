#pragma once

#include <map>
#include <string>
#include <vector>

#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/land/scenery.h"

namespace tavrel {

/// What first/tilesets.txt says of a tileset.
struct TilesetRules {
    int line = 0, number = 0;
    std::vector<std::string> files, maps;
    std::vector<int> ways;                           ///< tiles of doors, caves and stairs
    std::vector<int> blocks;                         ///< those with fixed numbers
    std::map<std::string, int, std::less<>> tiles;   ///< those with fixed numbers
    std::map<int, std::vector<std::uint8_t>> shades; ///< by palette, if they change
};

/// Gives a number to every tile that the maps of a tileset show. The game asks the lower left tile
/// of a cell how one walks there, so a picture that says different things there has several
/// numbers.
///
/// First all lands are added, then numbers are chosen.
class TileNumbers {
public:
    static constexpr int COUNT = 96;

    TileNumbers(Gen1Kit& kit, const Scenery& scenery, const TilesetRules& rules);

    void add(const Land& land, const Scenery& scenery);
    void choose();

    int of(const LandCell& cell, int quarter) const;

    /// The tiles that say how one walks, by Scenery's word for it.
    std::vector<int> saying(std::string_view walk) const;

    /// The lower right of a cell with grass; 255 for none.
    int grass() const;

    /// All pictures in a row.
    PixelBuffer strip() const;

private:
    struct Tile {
        int walk, picture;
        auto operator<=>(const Tile&) const = default;
    };
    static constexpr int LOWER_LEFT = 2, SAYS_NOTHING = -1;

    Tile tile_of(const LandCell& cell, int quarter) const;
    int number_for(const Tile& tile);
    int nearest(const Tile& tile) const;

    const TilesetRules& rules_;
    std::vector<PixelBuffer> pictures_;
    std::vector<int> picture_of_; ///< by the scenery's tile
    std::map<int, int> fixed_;    ///< number by picture
    std::map<Tile, int> numbers_;
    std::vector<int> taken_; ///< the picture of each number; -1 for none
    std::size_t next_way_ = 0;
    Tile grass_tile_{SAYS_NOTHING, -1};
};

} // namespace tavrel
