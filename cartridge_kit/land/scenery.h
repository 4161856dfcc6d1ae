#pragma once

#include <array>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "cartridge_kit/kit_cartridge.h"
#include "game/core/picture.h"

namespace tavrel {

/// A map drawn with letters, one for each cell.
struct Land {
    std::vector<std::string> rows;

    int width() const { return rows.empty() ? 0 : static_cast<int>(rows[0].size()); }
    int height() const { return static_cast<int>(rows.size()); }

    /// The edge goes on for ever.
    char at(int x, int y) const;
};

/// Eight by eight pixels in the colours of one palette.
struct LandTile {
    std::string name;
    PixelBuffer picture;
    int colours = 0;
    int slot = -1; ///< where a tileset must keep it, if it matters
};

/// What a step is wide: two by two tiles, and what happens to those who stand there.
struct LandCell {
    std::array<int, 4> tiles{}; ///< numbers among Scenery::tiles()
    int walk = 0;
};

/// The code for a word that says how one walks on a cell: floor, wall, door and others, as
/// scenery.cpp lists them; -1 for none.
int walk_code(std::string_view word);

/// The palettes by what they are for, as tiles name them.
std::span<const std::string_view> land_colours();

/// The letters with which maps are drawn: what each looks like and how one walks on it. They stand
/// in files of our country; land/outdoors.txt tells how they are written.
class Scenery {
public:
    struct Motion {
        std::string operation;
        int tile = -1; ///< the one that moves, if the motion asks for one
    };
    struct Pinned {
        int number;
        Land land; ///< two by two cells
    };

    explicit Scenery(KitCartridge& kit) : kit_(kit) {}

    /// A file may use the tiles of those that were read before.
    void read(const std::string& file);

    LandCell cell(const Land& land, int x, int y) const;
    bool knows(char letter) const { return things_.contains(letter); }

    const std::vector<LandTile>& tiles() const { return tiles_; }
    const std::vector<Motion>& motions() const { return motions_; }
    const std::vector<Pinned>& pinned() const { return pinned_; }
    int tile_named(std::string_view name) const; ///< -1 for none

private:
    /// Tiles side by side, in rows.
    struct Grid {
        int width = 0;
        std::vector<int> tiles;
        int height() const { return width == 0 ? 0 : static_cast<int>(tiles.size()) / width; }
        int at(int x, int y) const { return tiles[static_cast<std::size_t>(y * width + x)]; }
    };
    struct Thing {
        Grid grid;             ///< a cell is two tiles wide
        Grid edges, bends;     ///< of grounds: three by three tiles, two by two
        std::vector<int> walk; ///< of each cell
        std::string joins;     ///< letters that are as good as its own
    };

    void complain(int line, const std::string& what);
    void read(const Statement& statement);
    void read_tiles(const Statement& statement);
    void add_letters(std::string_view colours);
    void read_thing(const Statement& statement);
    void read_walk(Thing& thing, int line, std::span<const SourceLine> rows);
    Grid read_picture(const Statement& statement, std::span<const std::string_view> colours);
    Grid read_names(std::span<const SourceLine> rows);
    int add_tile(LandTile tile);
    bool is_same(const Thing& thing, char letter, char other) const;

    KitCartridge& kit_;
    std::string file_;
    std::vector<LandTile> tiles_;
    std::map<char, Thing> things_;
    std::vector<Motion> motions_;
    std::vector<Pinned> pinned_;
};

} // namespace tavrel
