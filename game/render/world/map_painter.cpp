/*
 * Turns places on a map into coloured tiles and paints the ground of a picture with them. The
 * constructor prepares a look (tileset, strips and colours) for the current map and for the other
 * maps among the scene's blocks. Then tile_at picks a tile and its look, and paint goes block by
 * block, copying a block it has already painted or calling paint_block, which hands the stamps to
 * put. The looks stay as they were built, while blocks and written tiles are looked up at each
 * painting. Scene and look are held by reference and must outlive the painter.
 */
#include "game/render/world/map_painter.h"

#include <algorithm>
#include <map>
#include <set>

#include "game/core/handheld.h"
#include "game/core/wrapped.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/records/gen2_world_tileset.h"
#include "game/gen2/layout/world/tilesets.h"
#include "game/render/world/effects/effects.h"
#include "game/render/world/world_animation.h"

namespace tavrel {
namespace {

constexpr int BLOCK_TILES = 4;
constexpr Pixel PAPER{0xF5, 0xF1, 0xD8, 0xFF}; ///< where a map has no colours

/// Of two palettes of a battle that takes over, the flood wins; flashes shade both.
Palette wiped(const Palette& palette, const WorldLook& look) {
    if (!look.wipe) {
        return palette;
    }
    // A palette that the wipe brings replaces the given one and still has to go through the
    // light's fade order; the given one comes from map_palettes, which was already handed that
    // light. The wipe's own order is applied last to either.
    const BattleWipe& wipe = *look.wipe;
    return Gen2WorldPalette::fade_palette(
        wipe.palette.empty() ? palette
                             : Gen2WorldPalette::fade_palette(wipe.palette, look.light.fade_order),
        wipe.order);
}

/// Copies a part of the picture to another place of the same size, as far as that lies inside.
void repeat(Picture& picture, Point from, const Rect& place) {
    // What is cut off at the left or top is skipped in the source too: a place at x = -8 is seen
    // from 0 on, so reading starts at from.x + 8. The source itself must lie wholly inside the
    // picture, which paint makes sure of.
    const Rect seen = overlap(place, {0, 0, picture.width, picture.height});
    const auto row = [&picture](int x, int y) {
        return picture.pixels.data() + std::ptrdiff_t{y} * picture.width + x;
    };
    for (int y = seen.y; y < seen.y + seen.height; ++y) {
        std::copy_n(row(from.x + seen.x - place.x, from.y + y - place.y), seen.width,
                    row(seen.x, y));
    }
}

} // namespace

// The order counts. PAPER is set first because look_of already passes the background to shades_of;
// the current map's look then takes index 0, where tile_at expects it, and its first colour
// becomes the background for the looks of the other maps.
MapPainter::MapPainter(const WorldScene& scene, const WorldLook& look,
                       const Gen2WorldAnimation* animation, std::vector<Cell> hidden_trees)
    : scene_(scene),
      look_(look),
      animation_(animation),
      hidden_trees_(std::move(hidden_trees)),
      background_(PAPER) {
    looks_.push_back(look_of(scene.map));
    if (looks_[0].tiles.tiles > 0) {
        background_ = looks_[0].colors[0][0];
    }
    for (const WorldScene::Block& block : scene.blocks) {
        if (block.map && !find_look(block.map)) {
            looks_.push_back(look_of(block.map));
        }
    }
}

// Without a tileset the look stays empty, and tile_at answers with a stamp that draws nothing.
MapPainter::Look MapPainter::look_of(const Gen2WorldMap* map) const {
    Look look{map};
    const MapGraphicsData& tilesets = scene_.data->tilesets();
    look.tileset = map == scene_.map ? scene_.tileset : tilesets.world_tileset(map->tileset);
    if (!look.tileset) {
        return look;
    }
    look.tiles = TileStrip(tilesets.map_tile_indices(map, look.tileset));
    // A neighbour with the same tileset number moves along with the current map. The moving strip
    // replaces the still one, which is kept as `roofs` if the map has any, so that stamp() can
    // still take those tiles from it.
    if (animation_ && look.tileset->number == scene_.tileset->number) {
        const PixelBuffer& moving = animation_->current_indices();
        if (moving.width > 0) {
            const bool roofed = tilesets.map_roof(map, look.tileset) >= 0;
            look.roofs = roofed ? look.tiles : TileStrip();
            look.tiles = TileStrip(moving.pixels, moving.width / TILE);
        }
    }
    const auto palettes = Gen2WorldPalette::map_palettes(
        *scene_.data, Gen2WorldPalette::colored_like(*scene_.data, *map, *scene_.map), look_.light);
    for (std::size_t slot = 0; slot < palettes.size(); ++slot) {
        // The poison flash takes the place of the palette altogether, even during a wipe.
        const Palette colors = look_.poison_flash ? Gen2WorldPalette::poison_flash_palette()
                                                  : wiped(palettes[slot], look_);
        look.colors[slot] = shades_of(colors, background_);
    }
    return look;
}

const MapPainter::Look* MapPainter::find_look(const Gen2WorldMap* map) const {
    const auto look = std::ranges::find(looks_, map, &Look::map);
    return look == looks_.end() ? nullptr : &*look;
}

Stamp MapPainter::stamp(const Look& look, int tile) const {
    constexpr int FIRST_ROOF = Gen2Layout::ROOF_VRAM_TILE, ROOFS = Gen2Layout::ROOF_TILES;
    const bool roof = look.roofs.tiles > 0 && tile >= FIRST_ROOF && tile < FIRST_ROOF + ROOFS;
    Stamp stamp = Stamp::of(roof ? look.roofs : look.tiles, tile);
    stamp.colors = look.colors[static_cast<std::size_t>(look.tileset->palette_index(tile))];
    return stamp;
}

// Tiles written one by one win over hidden trees, and both win over the map's blocks. These two
// are drawn in the current map's look.
Stamp MapPainter::tile_at(Cell tile) const {
    if (scene_.written_tiles && !scene_.written_tiles->empty()) {
        const auto written = scene_.written_tiles->find(tile);
        if (written != scene_.written_tiles->end()) {
            return stamp(looks_[0], written->second);
        }
    }
    if (!hidden_trees_.empty() &&
        std::ranges::find(hidden_trees_, block_of(tile)) != hidden_trees_.end()) {
        return stamp(looks_[0], Gen2WorldEffects::HEADBUTT_TREE_HIDDEN_TILE);
    }
    // The first block_of leads from a tile to the cell by which hidden trees are listed, the
    // second from the cell to its block.
    const WorldScene::Block block = scene_.block_at(block_of(block_of(tile)));
    const Look* look = block.map == scene_.map ? &looks_[0] : find_look(block.map);
    if (!look || !look->tileset) {
        return {};
    }
    // A number beyond the tileset shows its last block: 200 of 128 blocks becomes 127. Inside a
    // block the tiles count row by row, so tile (6, 9) is place 1 * 4 + 2 = 6.
    const int number = std::min(block.number, std::max(look->tileset->block_count - 1, 0));
    const int place = wrapped(tile.y, BLOCK_TILES) * BLOCK_TILES + wrapped(tile.x, BLOCK_TILES);
    return stamp(*look, look->tileset->tile_index(number, place));
}

void MapPainter::paint(Picture& picture, Point corner, int side) const {
    constexpr int BLOCK = BLOCK_TILES * TILE;
    std::set<Cell> altered; // blocks that differ from others of their number
    for (const Cell cell : hidden_trees_) {
        altered.insert(block_of(cell));
    }
    if (scene_.written_tiles) {
        for (const auto& [tile, number] : *scene_.written_tiles) {
            altered.insert(block_of(block_of(tile)));
        }
    }
    // Most of a wide land is the same few blocks: each is painted once and then copied.
    std::map<std::pair<const Gen2WorldMap*, int>, Point> painted;
    // A block is 32 pixels wide. The shift rounds down below zero too, where a division would not:
    // with a corner at x = -10 the first block is -1, and it starts at offset -22.
    const Cell first{corner.x >> 5, corner.y >> 5};
    const Cell last{(corner.x + picture.width * side - 1) >> 5,
                    (corner.y + picture.height * side - 1) >> 5};
    for (int y = first.y; y <= last.y; ++y) {
        for (int x = first.x; x <= last.x; ++x) {
            const Point offset{x * BLOCK - corner.x, y * BLOCK - corner.y};
            const Rect place{offset.x / side, offset.y / side, BLOCK / side, BLOCK / side};
            // Where the offset is no multiple of `side`, the block's edge falls inside a pixel of
            // the picture, so the block can be neither copied nor a source. The same holds for
            // altered blocks, whose number does not tell their whole content.
            const bool usual =
                offset.x % side == 0 && offset.y % side == 0 && !altered.contains({x, y});
            const WorldScene::Block block = scene_.block_at({x, y});
            const auto known = painted.find({block.map, block.number});
            if (usual && known != painted.end()) {
                repeat(picture, known->second, place);
                continue;
            }
            paint_block(picture, corner, {x, y}, side);
            // A block cut off by the picture's edge would be an incomplete source, so it is not
            // remembered.
            if (usual && overlap(place, {0, 0, picture.width, picture.height}) == place) {
                painted[{block.map, block.number}] = {place.x, place.y};
            }
        }
    }
}

void MapPainter::paint_block(Picture& picture, Point corner, Cell block, int side) const {
    for (int y = block.y * BLOCK_TILES; y < (block.y + 1) * BLOCK_TILES; ++y) {
        for (int x = block.x * BLOCK_TILES; x < (block.x + 1) * BLOCK_TILES; ++x) {
            Stamp tile = tile_at({x, y});
            tile.at = {x * TILE, y * TILE};
            // The ground's lightest shade has to cover what the picture held before.
            tile.opaque = true;
            put(picture, corner, tile, side);
        }
    }
}

} // namespace tavrel
