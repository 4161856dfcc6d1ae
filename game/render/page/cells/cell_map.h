#pragma once

#include <vector>

#include "game/core/bytes.h"
#include "game/core/handheld.h"
#include "game/core/picture.h"
#include "game/gen2/layout/graphics/font.h"
#include "game/import/text/gen2_text.h"
#include "game/render/picture/tile_strip.h"

namespace tavrel {

/// A screen, or a part of one, laid out in cells of 8 x 8 pixels with a tile code in each: the way
/// in which the cartridge's own screens are made. What leaves the map is cut off.
class CellMap {
public:
    static constexpr int COLUMNS = 20, ROWS = 18; ///< of the screen
    static constexpr int CLEAR = -1;              ///< draws nothing

    // Pieces of a frame in the user's style.
    static constexpr int TOP_LEFT = Gen2Layout::FRAME_FIRST_CODE + Gen2Layout::FRAME_TOP_LEFT,
                         HORIZONTAL = Gen2Layout::FRAME_FIRST_CODE + Gen2Layout::FRAME_HORIZONTAL,
                         TOP_RIGHT = Gen2Layout::FRAME_FIRST_CODE + Gen2Layout::FRAME_TOP_RIGHT,
                         VERTICAL = Gen2Layout::FRAME_FIRST_CODE + Gen2Layout::FRAME_VERTICAL,
                         BOTTOM_LEFT = Gen2Layout::FRAME_FIRST_CODE + Gen2Layout::FRAME_BOTTOM_LEFT,
                         BOTTOM_RIGHT =
                             Gen2Layout::FRAME_FIRST_CODE + Gen2Layout::FRAME_BOTTOM_RIGHT,
                         BLANK = Gen2Text::SPACE;
    static constexpr bool is_frame(int code) { return code >= TOP_LEFT && code <= BOTTOM_RIGHT; }

    explicit CellMap(int code = CLEAR, Size cells = {COLUMNS, ROWS});

    bool operator==(const CellMap&) const = default;

    Size size() const { return size_; }
    int at(Point cell) const; ///< CLEAR outside
    void set(Point cell, int code);
    void fill(Rect cells, int code);

    /// Codes from left to right, as the letters of a text.
    void put(Point cell, ByteView codes);

    /// Consecutive codes, row by row: a picture whose tiles follow each other.
    void count_up(Rect cells, int first);

    /// A frame with a blank inside.
    struct Frame {
        int top_left = TOP_LEFT, top = HORIZONTAL, top_right = TOP_RIGHT;
        int left = VERTICAL, right = VERTICAL;
        int bottom_left = BOTTOM_LEFT, bottom = HORIZONTAL, bottom_right = BOTTOM_RIGHT;
    };
    void frame(Rect cells, const Frame& pieces);
    void frame(Rect cells) { frame(cells, Frame()); }

    /// Asks for each cell that is not clear: `draw(code, corner)`, the corner in pixels.
    template <typename Draw>
    void draw(Draw draw) const {
        for (int i = 0; i < size_.width * size_.height; ++i) {
            if (codes_[static_cast<std::size_t>(i)] != CLEAR) {
                draw(codes_[static_cast<std::size_t>(i)],
                     Point{i % size_.width * TILE, i / size_.width * TILE});
            }
        }
    }

private:
    bool contains(Point cell) const {
        return cell.x >= 0 && cell.y >= 0 && cell.x < size_.width && cell.y < size_.height;
    }

    Size size_;
    std::vector<int> codes_;
};

/// Which tiles stand behind which codes, taken from any number of sheets. The sheet that was added
/// first wins.
class CodeTiles {
public:
    /// `count` tiles of a sheet from its tile `first` on, for codes from `code` on. Without a count
    /// all that follow.
    CodeTiles& add(int code, TileStrip sheet, int first = 0, int count = ALL);

    bool holds(int code) const;
    bool empty() const { return parts_.empty(); }

    /// Replaces a cell by the code's tile. False if there is none.
    bool draw(int code, PixelBuffer& into, Point at) const;

private:
    static constexpr int ALL = 1 << 20;
    struct Part {
        int code, first, count;
        TileStrip sheet;
    };
    const Part* part_of(int code) const;

    std::vector<Part> parts_;
};

/// Lays a tile over what is there: its lightest shade stays clear.
struct TileFlips {
    bool x = false, y = false;
    bool operator==(const TileFlips&) const = default;
};
void blend_tile(const TileStrip& sheet, int tile, PixelBuffer& into, Point at,
                TileFlips flips = {});

/// A tile of a cursor or an icon, at its place in pixels.
struct TileSprite {
    Point at;
    int tile = 0;
    TileFlips flips;
    bool operator==(const TileSprite&) const = default;
};

constexpr Point pixels_of_cell(Point cell) {
    return {cell.x * TILE, cell.y * TILE};
}

} // namespace tavrel
