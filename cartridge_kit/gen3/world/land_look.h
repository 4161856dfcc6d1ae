#pragma once

#include <map>
#include <string>
#include <vector>

#include "cartridge_kit/gen3/gen3_kit.h"
#include "cartridge_kit/gen3/world/ground_set.h"

namespace tavrel {

/// A kind of land, as country/wide/grounds.txt tells it.
struct LandLook {
    /// What the letters of the 8-bit handhelds' files cannot say.
    struct Ground {
        int behaviour = 0;
        bool is_wall = false;
        int level = 3;
        GroundSet::Layers layers = GroundSet::FLAT;
        std::string below;        ///< the tile below it, where it has two layers
        std::vector<int> numbers; ///< those that the game itself looks for
    };
    std::string name, colours;
    std::vector<std::string> files;
    std::map<char, Ground> grounds;
};
std::vector<LandLook> read_looks(Gen3Kit& kit);

} // namespace tavrel
