#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "game/core/picture.h"
#include "game/gen3/field/map/map_grid.h"
#include "game/gen3/field/video/palette.h"
#include "game/gen3/field/video/sprite_part.h"
#include "game/gen3/field/video/tile_word.h"
#include "game/gen3/field/video/tileset_anims.h"

namespace tavrel {

/// Draws the field from the tiles of its map, the shared colours and the list of sprites, as the
/// handheld does it: three layers of the map, one for what lies over the field, windows, and
/// sprites that may be half transparent.
///
/// It is made for the two tilesets of a map, which have to live on. Call step() once a frame,
/// whether or not anybody looks.
class Gen3FieldVram {
public:
    static constexpr Size SCREEN{240, 160};

    /// Without a palette store it makes its own.
    Gen3FieldVram(const Gen3Tileset& primary, const Gen3Tileset& secondary,
                  std::shared_ptr<Gen3Palette> palette = nullptr);

    /// Takes up the secondary tileset of a map that has been crossed into. Its colours are shown as
    /// they are: the weather has to colour them again.
    void change_secondary(const Gen3Tileset& secondary);

    /// One frame of the tilesets' animations.
    void step();

    /// Cells of the grid, without anything on them.
    Picture draw(const Gen3MapGrid& grid, Rect cells) const;

    struct View {
        Point origin; ///< what the corner shows, in pixels of the grid
        Size size = SCREEN;
        std::span<const Gen3SpritePart> sprites = {}; ///< the first is in front
        int blend = 0; ///< the shares of half transparent sprites and of what is behind them
        const Gen3Overlay* overlay = nullptr;
    };
    Picture draw_screen(const Gen3MapGrid& grid, const View& view) const;

private:
    /// What lies over the field, then the map's three layers: by their priorities. A byte is a
    /// colour of the backgrounds; 0 is nothing.
    using Layers = std::array<PixelBuffer, 4>;

    /// Eight rows of eight colour indexes.
    using Tile = std::array<std::uint64_t, 8>;

    struct Block {
        bool exists = false;
        std::array<Gen3TileWord, 8> words{};
    };

    void load(const Gen3Tileset& tileset);
    void copy_tiles(ByteView tiles, int first);
    void draw_block(const Block& block, int layer_type, Layers& layers, Point corner) const;
    void draw_tile(Gen3TileWord word, PixelBuffer& layer, Point corner) const;

    std::shared_ptr<Gen3Palette> palette_;
    Gen3TilesetAnims anims_;
    std::vector<Tile> tiles_;
    std::vector<Block> blocks_; ///< by their numbers
};

} // namespace tavrel
