/*
 * Keeps the tiles, blocks and colours of a map's two tilesets and composes pictures from them.
 * load() fills the stores and step() alters them as the tilesets move; drawing only reads them.
 * draw_screen() lays the blocks into layers of colour numbers, adds the overlay if there is one
 * and clears what its windows hide, and only then looks up the colours and puts the sprites in.
 * Number 0 is an empty place in a layer and lets the one behind show.
 */
#include "game/gen3/field/video/field_vram.h"

#include <algorithm>
#include <cstring>
#include <optional>

#include "game/core/handheld.h"
#include "game/gen3/field/video/overlay.h"
#include "game/gen3/field/video/sprite_plane.h"
#include "game/gen3/field/video/tile_row.h"
#include "game/import/codecs/vell_palette.h"

namespace tavrel {

namespace {

constexpr int TILE_COUNT = 1024, METATILES = 1024;

/// Tile 20 in palette 3: what shows through a block that has no ground of its own.
constexpr Gen3TileWord NORMAL_UNDERLAY{12308};

/// The map cell in which a pixel of the grid lies.
Cell cell_of(Point pixel) {
    // Rounds down on both sides of 0, where a plain division would put pixel -1 in cell 0: with
    // cells of 16 pixels, (-1 - 15) / 16 is -1.
    return {(pixel.x - modulo(pixel.x, CELL_PIXELS)) / CELL_PIXELS,
            (pixel.y - modulo(pixel.y, CELL_PIXELS)) / CELL_PIXELS};
}

/// The handheld's colours as the window takes them.
class Pixels {
public:
    // The reference is kept besides the converted pixels because mixing needs the five-bit
    // channels; the colours have to outlive this object.
    explicit Pixels(const Gen3Palette::Colors& colors) : colors_(colors) {
        std::ranges::transform(colors, pixels_.begin(), pixel);
    }

    Pixel operator[](int color) const { return pixels_[static_cast<std::size_t>(color)]; }

    /// Two colours by their shares, of which 16 make the whole.
    Pixel mixed(int first, int first_share, int second, int second_share) const {
        const int one = colors_[static_cast<std::size_t>(first)];
        const int other = colors_[static_cast<std::size_t>(second)];
        int color = 0;
        for (const int shift : {0, 5, 10}) {
            // The shares may add up to more than 16, hence the cap: 31 and 31 at 16 each give 62,
            // which becomes 31. At 8 each, 20 and 10 give 15.
            const int channel =
                ((one >> shift & 31) * first_share + (other >> shift & 31) * second_share) >> 4;
            color |= std::min(channel, 31) << shift;
        }
        return pixel(color);
    }

private:
    static Pixel pixel(int color) {
        static const std::array<std::uint8_t, 32> LEVELS = [] {
            std::array<std::uint8_t, 32> levels{};
            for (std::size_t level = 0; level < levels.size(); ++level) {
                levels[level] = pixel_of(VellPalette::from_packed(static_cast<int>(level))).r;
            }
            return levels;
        }();
        return {LEVELS[color & 31], LEVELS[color >> 5 & 31], LEVELS[color >> 10 & 31], 255};
    }

    const Gen3Palette::Colors& colors_;
    std::array<Pixel, Gen3Palette::COLORS> pixels_;
};

/// A pixel with a sprite on it. `grounds` are the layers there, by their priorities.
Pixel with_sprite(const Gen3SpritePlane::Dot& dot, const std::array<int, 4>& grounds, int blend,
                  const Pixels& pixels) {
    const int sprite = Gen3Palette::OBJ_OFFSET + dot.color;
    // Goes from the front to the back. For a dot of priority 2, grounds {0, 9, 5, 7} show 9, which
    // lies before it; {0, 0, 5, 7} show the sprite, or its mixture with 5 if it is half
    // transparent. With no ground behind it, even such a sprite is shown unmixed.
    for (int priority = 0; priority < static_cast<int>(grounds.size()); ++priority) {
        const bool is_reached = dot.priority <= priority;
        if (is_reached && !dot.blend) {
            break;
        }
        if (const int ground = grounds[static_cast<std::size_t>(priority)]; ground != 0) {
            // The low five bits are the sprite's share, those from bit 8 the ground's: 0x080A
            // gives 10 and 8.
            return is_reached ? pixels.mixed(sprite, std::min(blend & 31, 16), ground,
                                             std::min(blend >> 8 & 31, 16))
                              : pixels[ground];
        }
    }
    return pixels[sprite];
}

} // namespace

Gen3FieldVram::Gen3FieldVram(const Gen3Tileset& primary, const Gen3Tileset& secondary,
                             std::shared_ptr<Gen3Palette> palette)
    : palette_(palette ? std::move(palette) : std::make_shared<Gen3Palette>()),
      anims_(primary.animation, secondary.animation),
      tiles_(TILE_COUNT),
      blocks_(METATILES) {
    // The secondary tileset has to come last: load() rewrites the blocks from its tileset's offset
    // to the end of the table, so the primary one would undo the other's.
    load(primary);
    load(secondary);
}

void Gen3FieldVram::change_secondary(const Gen3Tileset& secondary) {
    load(secondary);
    anims_.restart_secondary(secondary.animation);
}

void Gen3FieldVram::load(const Gen3Tileset& tileset) {
    copy_tiles(tileset.tiles, tileset.tile_offset);
    const int first = tileset.palette_offset * Gen3Palette::PALETTE_COLORS;
    // Two bytes a colour, and no further than the sprites' colours, which lie in the same store.
    const int room = std::max(2 * (Gen3Palette::OBJ_OFFSET - first), 0);
    palette_->load(
        tileset.palettes.first(std::min(tileset.palettes.size(), static_cast<std::size_t>(room))),
        first);
    palette_->unfaded[0] = palette_->faded[0] = 0; // black lies behind all

    // Runs to the end of the table, so that numbers without a metatile are marked as missing and
    // no block of a former tileset stays behind.
    for (int number = std::max(tileset.metatile_offset, 0); number < METATILES; ++number) {
        const auto metatile = Gen3World::metatile(tileset, number);
        Block& block = blocks_[static_cast<std::size_t>(number)];
        block.exists = metatile.has_value();
        if (metatile) {
            std::ranges::transform(metatile->tiles, block.words.begin(), Gen3TileWord::of);
        }
    }
}

// Stops after the last tile or when less than a whole tile of data is left; the tiles beyond keep
// what they had.
void Gen3FieldVram::copy_tiles(ByteView tiles, int first) {
    for (int tile = std::max(first, 0);
         tile < TILE_COUNT && tiles.size() >= Gen3TileRow::TILE_BYTES; ++tile) {
        for (std::uint64_t& row : tiles_[static_cast<std::size_t>(tile)]) {
            row = Gen3TileRow::spread(tiles.data());
            tiles = tiles.subspan(Gen3TileRow::ROW_BYTES);
        }
    }
}

void Gen3FieldVram::step() {
    for (const Gen3TilesetAnims::Copy& copy : anims_.step()) {
        if (!copy.palette) {
            copy_tiles(copy.frame, copy.tile);
            continue;
        }
        const int first = *copy.palette % Gen3Palette::PALETTES * Gen3Palette::PALETTE_COLORS;
        // This writes the shown colours too. Without the blend after it, the palette would appear
        // unfaded in the middle of a fade.
        palette_->load(copy.frame, first);
        palette_->blend(first, Gen3Palette::PALETTE_COLORS, palette_->fade_y(),
                        palette_->fade_color());
    }
}

Picture Gen3FieldVram::draw(const Gen3MapGrid& grid, Rect cells) const {
    return draw_screen(grid, {.origin = pixels_of(Cell{cells.x, cells.y}),
                              .size = {cells.width * CELL_PIXELS, cells.height * CELL_PIXELS}});
}

Picture Gen3FieldVram::draw_screen(const Gen3MapGrid& grid, const View& view) const {
    const Size size = view.size;
    Picture picture(size.width, size.height);
    if (picture.pixels.empty()) {
        return picture;
    }
    // The layers hold whole cells; the picture's corner lies somewhere in the first.
    const Cell first = cell_of(view.origin);
    // Counts from the cell of the first pixel to that of the last. With cells of 16 pixels, an
    // origin at x = 10 and a width of 240 end at pixel 249 in cell 15: that takes 16 cells, and
    // corner.x is 10.
    const Cell cells =
        cell_of(view.origin + Point{size.width - 1, size.height - 1}) - first + Cell{1, 1};
    const Point corner = view.origin - pixels_of(first);
    Layers layers;
    layers.fill(PixelBuffer(cells.x * CELL_PIXELS, cells.y * CELL_PIXELS));
    for (int y = 0; y < cells.y; ++y) {
        for (int x = 0; x < cells.x; ++x) {
            const Cell cell = first + Cell{x, y};
            draw_block(blocks_[static_cast<std::size_t>(grid.metatile_id_at(cell))],
                       grid.layer_type_at(cell), layers, pixels_of(Cell{x, y}));
        }
    }
    std::optional<Gen3Windows> windows;
    if (view.overlay) {
        windows.emplace(*view.overlay);
        // The overlay goes in before the windows are applied, since they can hide it too. Clearing
        // the layers also keeps hidden ground out of the mixtures with sprites.
        draw_overlay(*view.overlay, {corner.x, corner.y, size.width, size.height}, layers[0]);
        for (int y = 0; y < size.height; ++y) {
            for (int x = 0; x < size.width; ++x) {
                const int shown = windows->shown_at(x, y);
                for (std::size_t i = 0; i < layers.size(); ++i) {
                    if ((shown >> i & 1) == 0) {
                        layers[i].set(corner.x + x, corner.y + y, 0);
                    }
                }
            }
        }
    }

    const Pixels pixels(palette_->faded);
    const Gen3SpritePlane sprites(size, view.sprites);
    for (int y = 0; y < size.height; ++y) {
        const std::ptrdiff_t start =
            static_cast<std::ptrdiff_t>(corner.y + y) * layers[0].width + corner.x;
        const std::uint8_t *over = layers[0].pixels.data() + start,
                           *top = layers[1].pixels.data() + start,
                           *middle = layers[2].pixels.data() + start,
                           *bottom = layers[3].pixels.data() + start;
        Pixel* out = picture.pixels.data() + static_cast<std::ptrdiff_t>(y) * size.width;
        for (int x = 0; x < size.width; ++x) {
            out[x] = pixels[over[x] != 0     ? over[x]
                            : top[x] != 0    ? top[x]
                            : middle[x] != 0 ? middle[x]
                                             : bottom[x]];
        }
        if (!sprites.has_row(y)) {
            continue;
        }
        for (int x = 0; const Gen3SpritePlane::Dot& dot : sprites.row(y)) {
            if (dot.color != 0 &&
                (!windows || (windows->shown_at(x, y) >> Gen3Windows::SPRITES & 1) != 0)) {
                // Decides the pixel anew from the colour numbers, as out[x] no longer tells which
                // layer it came from.
                out[x] =
                    with_sprite(dot, {over[x], top[x], middle[x], bottom[x]}, view.blend, pixels);
            }
            ++x;
        }
    }
    return picture;
}

void Gen3FieldVram::draw_block(const Block& block, int layer_type, Layers& layers,
                               Point corner) const {
    enum LayerType { NORMAL, COVERED, SPLIT };
    if (!block.exists || layer_type > SPLIT) {
        return;
    }
    constexpr Gen3TileWord EMPTY{0}; // tile 0, drawn like any other
    // Words 0 to 3 are the lower tiles and 4 to 7 the upper ones, row by row: with tiles of 8
    // pixels, quarter 3 lies at (8, 8) and takes words 3 and 7. From back to front, NORMAL gives
    // underlay, lower, upper; COVERED gives lower, upper, empty; SPLIT gives lower, empty, upper.
    for (int quarter = 0; quarter < 4; ++quarter) {
        const Gen3TileWord lower = block.words[static_cast<std::size_t>(quarter)];
        const Gen3TileWord upper = block.words[static_cast<std::size_t>(quarter) + 4];
        const Point at = corner + Point{quarter % 2 * TILE, quarter / 2 * TILE};
        draw_tile(layer_type == NORMAL ? NORMAL_UNDERLAY : lower, layers[3], at);
        draw_tile(layer_type == NORMAL    ? lower
                  : layer_type == COVERED ? upper
                                          : EMPTY,
                  layers[2], at);
        draw_tile(layer_type == COVERED ? EMPTY : upper, layers[1], at);
    }
}

// Writes whole rows of eight bytes without clipping, so the tile has to lie fully inside the
// layer. draw_screen() sees to that by making its layers of whole cells.
void Gen3FieldVram::draw_tile(Gen3TileWord word, PixelBuffer& layer, Point corner) const {
    const Tile& tile = tiles_[static_cast<std::size_t>(word.tile())];
    std::uint8_t* out =
        layer.pixels.data() + static_cast<std::ptrdiff_t>(corner.y) * layer.width + corner.x;
    for (std::size_t y = 0; y < tile.size(); ++y, out += layer.width) {
        std::uint64_t row = tile[word.v_flip() ? tile.size() - 1 - y : y];
        row = word.h_flip() ? Gen3TileRow::mirrored(row) : row;
        row = Gen3TileRow::colored(row, word.palette());
        std::memcpy(out, &row, sizeof row);
    }
}

} // namespace tavrel
