#pragma once

#include <memory>
#include <string>
#include <vector>

#include "cartridge_kit/gen3/world/ground_set.h"
#include "cartridge_kit/gen3/world/tileset_motion.h"
#include "cartridge_kit/land/scenery.h"

namespace tavrel {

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
