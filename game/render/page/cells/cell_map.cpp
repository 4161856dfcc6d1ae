/*
 * Stores tile codes row by row in one vector and finds the tiles behind them through CodeTiles.
 * The methods that write cells go through set(), which drops what lies outside the map, so a
 * rectangle may hang over an edge. CodeTiles maps runs of codes to sheets, while blend_tile()
 * draws a single tile straight into a buffer without using either class.
 */
#include "game/render/page/cells/cell_map.h"

#include <algorithm>

#include "game/core/handheld.h"

namespace tavrel {

CellMap::CellMap(int code, Size cells)
    : size_(cells), codes_(static_cast<std::size_t>(cells.width) * cells.height, code) {}

int CellMap::at(Point cell) const {
    return contains(cell) ? codes_[static_cast<std::size_t>(cell.y) * size_.width + cell.x] : CLEAR;
}

void CellMap::set(Point cell, int code) {
    if (contains(cell)) {
        codes_[static_cast<std::size_t>(cell.y) * size_.width + cell.x] = code;
    }
}

void CellMap::fill(Rect cells, int code) {
    for (int y = cells.y; y < cells.y + cells.height; ++y) {
        for (int x = cells.x; x < cells.x + cells.width; ++x) {
            set({x, y}, code);
        }
    }
}

void CellMap::put(Point cell, ByteView codes) {
    for (const int code : codes) {
        set(cell, code);
        ++cell.x;
    }
}

void CellMap::count_up(Rect cells, int first) {
    for (int y = 0; y < cells.height; ++y) {
        // The code also goes up for a cell that is cut off, so the visible rest of a picture keeps
        // its right tiles.
        for (int x = 0; x < cells.width; ++x) {
            set({cells.x + x, cells.y + y}, first++);
        }
    }
}

void CellMap::frame(Rect cells, const Frame& pieces) {
    const int right = cells.x + cells.width - 1, bottom = cells.y + cells.height - 1;
    // Blank first, then edges, then corners: each step overwrites the ends of what was laid
    // before.
    fill(cells, BLANK);
    fill({cells.x, cells.y, cells.width, 1}, pieces.top);
    fill({cells.x, bottom, cells.width, 1}, pieces.bottom);
    fill({cells.x, cells.y, 1, cells.height}, pieces.left);
    fill({right, cells.y, 1, cells.height}, pieces.right);
    set({cells.x, cells.y}, pieces.top_left);
    set({right, cells.y}, pieces.top_right);
    set({cells.x, bottom}, pieces.bottom_left);
    set({right, bottom}, pieces.bottom_right);
}

CodeTiles& CodeTiles::add(int code, TileStrip sheet, int first, int count) {
    // Without a count this cuts ALL down to what the sheet has left: a sheet of 16 tiles taken
    // from tile 4 on gives 12. A start at or past the end adds nothing.
    count = std::min(count, sheet.tiles - first);
    if (count > 0) {
        parts_.push_back({code, first, count, sheet});
    }
    return *this;
}

const CodeTiles::Part* CodeTiles::part_of(int code) const {
    const auto found = std::ranges::find_if(parts_, [code](const Part& part) {
        return code >= part.code && code < part.code + part.count;
    });
    return found == parts_.end() ? nullptr : &*found;
}

bool CodeTiles::holds(int code) const {
    return part_of(code) != nullptr;
}

bool CodeTiles::draw(int code, PixelBuffer& into, Point at) const {
    const Part* part = part_of(code);
    if (part) {
        // For a part with code 96 and first 4, code 98 draws tile 4 + 98 - 96 = 6.
        part->sheet.draw(part->first + code - part->code, into, at);
    }
    return part != nullptr;
}

void blend_tile(const TileStrip& sheet, int tile, PixelBuffer& into, Point at, TileFlips flips) {
    constexpr int LAST = TILE - 1;
    if (!sheet.holds(tile)) {
        return;
    }
    for (int y = 0; y <= LAST; ++y) {
        const ByteView row = sheet.row(tile, flips.y ? LAST - y : y);
        for (int x = 0; x <= LAST; ++x) {
            if (const std::uint8_t shade = row[static_cast<std::size_t>(flips.x ? LAST - x : x)]) {
                into.set(at.x + x, at.y + y, shade);
            }
        }
    }
}

} // namespace tavrel
