#pragma once

#include <cstdint>
#include <span>

#include "game/core/bytes.h"
#include "game/core/record.h"

namespace tavrel::Gen1Layout {

/// The palette of every cell of the screen, row by row, as the rows of an attribute-block packet
/// paint it: rectangles by their corners, the later ones over the earlier. Each row says which
/// palettes lie inside of it, on its line and outside, and which of the three it paints.
///
/// `blocks` holds lists of control, palettes, left, top, right and bottom. Shorter ones count for
/// nothing. Cells that nobody paints have palette 0.
Bytes cell_palettes(const List& blocks);

} // namespace tavrel::Gen1Layout
