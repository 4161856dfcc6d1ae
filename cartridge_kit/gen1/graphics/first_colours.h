#pragma once

#include <string>
#include <vector>

#include "cartridge_kit/gen1/gen1_kit.h"
#include "game/core/picture.h"

namespace tavrel {

struct FirstPalette {
    Palette colours;
    std::vector<std::string> creatures; ///< who have it though another may come nearer
};

/// The palettes of the first generation by number, as country/first/colours.txt has them.
std::vector<FirstPalette> read_first_colours(Gen1Kit& kit);

} // namespace tavrel
