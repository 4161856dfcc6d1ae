#pragma once

#include <span>

#include "game/core/picture.h"

namespace tavrel {

/// Bends a picture line by line, as the handheld's scroll registers do when they change while it
/// draws. The picture lies at the corner of a map that wraps round; the rest of the map is clear.
/// With fewer offsets than lines, or a map without size, the picture comes back as it was.
namespace VellRaster {

/// Each line moves to the left by its offset, on a map of that many columns.
Picture scroll(Picture picture, std::span<const int> offsets, int map_width);

/// Each line shows the line its offset further down, on a map of that many lines.
Picture scroll_rows(Picture picture, std::span<const int> offsets, int map_height);

/// Bent both ways, on a picture that is larger by `margin` on every side: there one sees what has
/// left it. Offsets count towards the nearer end of the map.
Picture spread(const Picture& picture, std::span<const int> columns, std::span<const int> lines,
               int map_size, int margin);

} // namespace VellRaster

} // namespace tavrel
