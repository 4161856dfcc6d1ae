#pragma once

#include <vector>

#include "game/render/world/draw_rows.h"

namespace tavrel {

class Gen2WorldAnimation;

/// Knows which tile the map shows where, and in which colours.
class MapPainter {
public:
    MapPainter(const WorldScene& scene, const WorldLook& look, const Gen2WorldAnimation* animation,
               std::vector<Cell> hidden_trees);

    /// A tile of the map, wherever it lies; places of tiles are the map's.
    Stamp tile_at(Cell tile) const;

    /// Paints the ground over a whole picture whose corner is a pixel of the map. Each of its
    /// pixels may stand for 2 x 2 or 4 x 4 of the map's; a corner at a multiple of that gives no
    /// seams.
    void paint(Picture& picture, Point corner, int side = 1) const;

    /// Where nothing can be drawn.
    Pixel background() const { return background_; }

private:
    /// How the tiles of one map look.
    struct Look {
        const Gen2WorldMap* map = nullptr;
        const Gen2WorldTileset* tileset = nullptr;
        TileStrip tiles, roofs; ///< the animation knows no town's roofs
        std::array<ShadeColors, Gen2WorldPalette::SLOTS> colors{};
    };
    Look look_of(const Gen2WorldMap* map) const;
    const Look* find_look(const Gen2WorldMap* map) const;
    Stamp stamp(const Look& look, int tile) const;
    void paint_block(Picture& picture, Point corner, Cell block, int side) const;

    const WorldScene& scene_;
    const WorldLook& look_;
    const Gen2WorldAnimation* animation_;
    const std::vector<Cell> hidden_trees_;
    Pixel background_;
    std::vector<Look> looks_; ///< the current map's first
};

} // namespace tavrel
