/*
 * Builds figures out of single tiles and turns placed figures into objects on the screen. The
 * other ways to add tiles all end in the one that takes a FigurePart, so parts stand in the order
 * of the calls, which objects_of() keeps.
 */
#include "game/render/page/films/figure.h"

#include "game/render/picture/object_painter.h"

namespace tavrel {

Figure& Figure::add(FigurePart part) {
    parts_.push_back(part);
    return *this;
}

// A mark other than # adds nothing but still counts as a column: with first tile 48, the mark in
// row 1, column 2 is tile 66, at 16, 8 from the corner.
Figure& Figure::add(Point corner, std::span<const std::string_view> rows, int tile,
                    int sheet_columns, ObjectLook look) {
    for (int y = 0; const std::string_view row : rows) {
        for (int x = 0; const char mark : row) {
            if (mark == '#') {
                add({{corner.x + x * TILE, corner.y + y * TILE},
                     tile + y * sheet_columns + x,
                     {},
                     look});
            }
            ++x;
        }
        ++y;
    }
    return *this;
}

Figure& Figure::add(Point corner, Size tiles, int tile, int sheet_columns, ObjectLook look) {
    const std::string row(static_cast<std::size_t>(tiles.width), '#');
    // All rows view the one string, which outlives the call below.
    const std::vector<std::string_view> rows(static_cast<std::size_t>(tiles.height), row);
    return add(corner, rows, tile, sheet_columns, look);
}

Figure& Figure::add_mirrored(Size tiles, std::span<const int> quarter, ObjectLook look) {
    const auto [columns, rows] = tiles;
    for (const TileFlips flips : {TileFlips{}, {true, false}, {false, true}, {true, true}}) {
        for (int y = 0; y < rows; ++y) {
            for (int x = 0; x < columns; ++x) {
                // The figure's place is the centre. In a quarter three tiles wide, the flipped
                // column at 0 shows column 2, as does the one at -8.
                const int from_x = flips.x ? columns - 1 - x : x;
                const int from_y = flips.y ? rows - 1 - y : y;
                add({{(flips.x ? x : x - columns) * TILE, (flips.y ? y : y - rows) * TILE},
                     quarter[static_cast<std::size_t>(from_y * columns + from_x)],
                     flips,
                     look});
            }
        }
    }
    return *this;
}

std::vector<ScreenObject> objects_of(std::span<const PlacedFigure> placed,
                                     std::span<const Figure> figures) {
    constexpr int BYTE = 0xFF;
    constexpr Point ORIGIN{8, 16};
    std::vector<ScreenObject> objects;
    for (const PlacedFigure& actor : placed) {
        // An unknown number shows nothing.
        if (actor.figure < 0 || actor.figure >= std::ssize(figures)) {
            continue;
        }
        const Figure& figure = figures[static_cast<std::size_t>(actor.figure)];
        for (const FigurePart& part : figure.parts()) {
            // The limit can fall in the middle of a figure, whose later parts are then dropped.
            if (objects.size() == ObjectPainter::MOST_OBJECTS) {
                return objects;
            }
            // Mirrored, a tile's right edge becomes its left one, so a part at -24 goes to 16, not
            // 24.
            const Point offset{actor.flips.x ? -TILE - part.at.x : part.at.x,
                               actor.flips.y ? -TILE - part.at.y : part.at.y};
            // Places wrap as bytes before the origin comes off, so x runs from -8 to 247 and y
            // from -16 to 239. Tile numbers wrap too, and two flips cancel each other.
            objects.push_back({{((actor.at.x + offset.x) & BYTE) - ORIGIN.x,
                                ((actor.at.y + offset.y) & BYTE) - ORIGIN.y},
                               (actor.tile + figure.first_tile() + part.tile) & BYTE,
                               {part.flips.x != actor.flips.x, part.flips.y != actor.flips.y},
                               part.look,
                               actor.second_bank});
        }
    }
    return objects;
}

} // namespace tavrel
