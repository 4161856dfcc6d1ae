#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "cartridge_kit/gen3/graphics/wide_pictures.h"

namespace tavrel {

/// Those of country/wide/people.txt, put together from their parts.
struct WidePerson {
    std::string name, colours;

    /// 16 by 32: standing and looking down, up and left, then two steps for each way.
    std::array<PixelBuffer, 9> pictures;
};

std::vector<WidePerson> read_people(Gen3Kit& kit, const WidePictures& parts);

} // namespace tavrel
