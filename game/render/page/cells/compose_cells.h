#pragma once

#include "game/core/handheld.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/text/font.h"

namespace tavrel {

/// The whole screen from its cells: the tiles of the page and, for codes that it has none for, the
/// letters of the font.
inline PixelBuffer compose_cells(const CellMap& map, const CodeTiles& tiles, const Gen2Font& font) {
    PixelBuffer page(CellMap::COLUMNS * TILE, CellMap::ROWS * TILE);
    map.draw([&](int code, Point at) {
        if (!tiles.draw(code, page, at)) {
            font.draw_code(code, page, at);
        }
    });
    return page;
}

} // namespace tavrel
