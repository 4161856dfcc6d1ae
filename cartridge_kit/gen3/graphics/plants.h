#pragma once

#include <vector>

#include "cartridge_kit/gen3/graphics/wide_pictures.h"

namespace tavrel {

/// A berry tree, 16 by 32: two pictures for each of its five stages, between which it sways.
std::vector<PixelBuffer> plant_pictures(const WidePictures& things);

} // namespace tavrel
