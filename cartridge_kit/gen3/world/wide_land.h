#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "cartridge_kit/gen3/gen3_kit.h"
#include "cartridge_kit/gen3/world/tileset_motion.h"
#include "cartridge_kit/land/scenery.h"

namespace tavrel {

/// A kind of land, as country/wide/grounds.txt tells it.
struct LandLook {
    /// What the letters of the 8-bit handhelds' files cannot say.
    struct Ground {
        int behaviour = 0;
        bool is_wall = false;
        std::string below; ///< what lies below it, where it hides whoever goes there
        int level = 3;
        std::vector<int> numbers; ///< those that the game itself looks for
    };
    std::string name, colours;
    std::vector<std::string> files;
    std::map<char, Ground> grounds;
};
std::vector<LandLook> read_looks(Gen3Kit& kit);

/// Tiles and the ground that is made of them: two layers of two by two tiles each, of which people
/// stand on both unless the upper one hides them.
class GroundSet {
public:
    struct Ground {
        std::array<int, 8> tiles{}; ///< with their palettes, as the cartridge stores them
        int behaviour = 0;
        bool hides = false;
        auto operator<=>(const Ground&) const = default;
    };

    /// Numbers of tiles and grounds begin with `first`, and there is room for so many.
    GroundSet(Gen3Kit& kit, std::string name, int first, int room);

    int tile(const PixelBuffer& picture);
    void set_tile(int number, const PixelBuffer& picture);

    /// Any number that is free, or the one that it has already.
    int number_of(const Ground& ground);
    void set(int number, const Ground& ground);

    /// Puts it in under "tileset.NAME", with all palettes of the cartridge.
    void write(const Bytes& palettes, const std::string& motion);

private:
    Gen3Kit& kit_;
    std::string name_;
    int first_, room_;
    std::vector<Bytes> tiles_;
    std::map<Bytes, int> tile_numbers_;
    std::vector<Ground> grounds_;
    std::vector<bool> taken_;
    std::map<Ground, int> numbers_;
};

/// Draws the lands of all looks, and puts in their tilesets at the end.
class LandPainter {
public:
    explicit LandPainter(Gen3Kit& kit);
    ~LandPainter();

    /// A map as the cartridge stores it, two bytes a cell.
    Bytes blocks_of(const std::string& look, const Land& land);

    /// How high a cell lies.
    int level_of(const std::string& look, const Land& land, int x, int y);

    void write();

private:
    struct Painted;
    Painted& painted(const std::string& look);
    void paint_common();

    Gen3Kit& kit_;
    GroundSet common_;
    LandMotion motion_;
    std::vector<std::unique_ptr<Painted>> looks_;
};

} // namespace tavrel
