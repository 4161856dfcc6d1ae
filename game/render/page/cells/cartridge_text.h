#pragma once

#include "game/core/bytes.h"
#include "game/data/text/lettering.h"
#include "game/render/page/cells/cell_map.h"

namespace tavrel {

/// Writes a string as the cartridge holds it. A code that stands for a word,
/// such as "PC", prints the word; lines lie so many rows apart.
void put_cartridge_text(CellMap& cells, Point at, ByteView string, const Lettering& lettering,
                        int line_step = 2);

} // namespace tavrel
