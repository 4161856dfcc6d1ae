#pragma once

#include <initializer_list>
#include <vector>

#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/tile_book.h"

namespace tavrel {

/// What moves by itself in the third edition's movie and on its beach: figures made of objects, how
/// they take turns, and the kinds of things that there are.
///
///     ObjectBook objects(kit, tiles);
///     const int up = objects.figure(gull_up), down = objects.figure(gull_down);
///     objects.kinds[3] = {objects.frameset({{up, 8}, {down, 8}})};
class ObjectBook {
public:
    ObjectBook(Gen1Kit& kit, TileBook& tiles) : kit_(kit), tiles_(&tiles) {}

    /// The next figures take their tiles from another sheet, which is loaded from this tile on.
    void draw_from(TileBook& tiles, int first_tile) {
        tiles_ = &tiles;
        first_tile_ = first_tile;
    }

    /// A figure round the place of whoever shows it. Its clear tiles take no object.
    int figure(const PixelBuffer& picture, Point shift = {});

    /// The same with something in other colours: the screen gives those to the objects with these
    /// numbers.
    int figure(const PixelBuffer& picture, const PixelBuffer& other, Point others_shift,
               std::initializer_list<int> others);

    enum Turn { AS_IT_IS = 0, MIRRORED = 0x40, UPSIDE_DOWN = 0x80, TURNED = 0xC0 };
    struct Frame {
        int figure, frames;
        int turn = AS_IT_IS;
    };
    enum End { GOES = 252, BEGINS_ANEW = 254, STAYS = 255 };
    int frameset(std::initializer_list<Frame> frames, End end = BEGINS_ANEW);

    struct Kind {
        int frameset = 0, behaviour = 0;
    };
    std::map<int, Kind> kinds;

    /// The three tables under their places in the layout, with as many entries as the game reads.
    struct Table {
        const char* place;
        std::size_t count;
    };
    KitBlock tables(const Table& kind_table, const Table& frame_table,
                    const Table& figure_table) const;

private:
    using Objects = std::vector<std::array<int, 4>>; ///< y, x, tile, attributes
    Objects objects_of(const PixelBuffer& picture, Point shift);

    Gen1Kit& kit_;
    TileBook* tiles_;
    int first_tile_ = 0;
    std::vector<Objects> figures_;
    std::vector<KitBlock> framesets_;
};

} // namespace tavrel
