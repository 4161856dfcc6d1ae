#pragma once

#include <cstdint>
#include <vector>

#include "game/data/records/gen3_sprites.h"
#include "game/gen3/gen3_group.h"

namespace tavrel {

/// What becomes of a colour in the light of each weather.
///
/// The light is a number: 0 leaves the colours as they are, 1 to 3 are ever darker, 4 to 19 ever
/// brighter up to a flash, -1 to -6 ever hotter. Without a table for the heat colours stay as they
/// are.
class Gen3ColorMaps {
public:
    static constexpr int DARK = 3, FLASH = 19, HOTTEST = -6;

    /// How a palette takes the light.
    enum class Kind {
        NONE, ///< not at all
        DARK_CONTRAST,
        CONTRAST ///< only what is brighter than the day
    };

    /// `graphics` may be null.
    Gen3ColorMaps(const Gen3WeatherGraphics* graphics, Gen3Group group);

    int lit(int color, int light, Kind kind) const;

    /// Where a colour stands in the tables for the heat.
    static int heat_index(int color) {
        return (color >> 1 & 15) | (color >> 6 & 15) << 4 | (color >> 11 & 15) << 8;
    }

private:
    std::vector<std::vector<std::uint16_t>> heat_;
};

} // namespace tavrel
