#include "cartridge_kit/gen2/screens/movie_parts.h"
#include "game/core/handheld.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

constexpr int BLOCK = 16, SHEET_COLUMNS = 16;

/// Cuts a picture into blocks of two by two tiles, for movies that are put together from them.
struct BlockMap {
    Bytes map, blocks;
};
BlockMap lay_blocks(Gen2Kit& kit, TileBook& tiles, const PixelBuffer& picture, std::size_t count) {
    std::vector<Bytes> known;
    BlockMap result;
    for (int y = 0; y < picture.height; y += BLOCK) {
        for (int x = 0; x < picture.width; x += BLOCK) {
            const Bytes block = tiles.lay(kit, cut(picture, {x, y, BLOCK, BLOCK}));
            const auto found = std::ranges::find(known, block);
            result.map.push_back(static_cast<std::uint8_t>(found - known.begin()));
            if (found == known.end()) {
                known.push_back(block);
            }
        }
    }
    if (known.size() > count) {
        kit.complain(
            format_text("A landscape has %zu different blocks, not %zu.", known.size(), count));
    }
    known.resize(count, Bytes(4));
    for (const Bytes& block : known) {
        result.blocks.insert(result.blocks.end(), block.begin(), block.end());
    }
    return result;
}

/// The same picture side by side.
PixelBuffer repeated(const PixelBuffer& picture, int width) {
    PixelBuffer result(width, picture.height);
    for (int x = 0; x < width; x += picture.width) {
        result.blit(picture, x, 0);
    }
    return result;
}

/// From the bottom of the sea up to its surface, where the waves take turns in four pictures.
void add_sea(Gen2Kit& kit, const ScreenArt& art, MovieReel& reel) {
    constexpr int WIDTH = 256, HEIGHT = 512, SURFACE = 104, FIRST_WAVE = 112;
    TileBook tiles(128);
    const PixelBuffer& waves = art.tiles("waves");
    tiles.put(FIRST_WAVE, waves);
    PixelBuffer sea = repeated(art.scene("deep", {128, HEIGHT}), WIDTH);
    overlay(sea, art.scene("horizon", {WIDTH, SURFACE}), 0, 0);
    sea.blit(repeated(cut(waves, {0, 0, 4 * TILE, TILE}), WIDTH), 0, SURFACE);
    const BlockMap map = lay_blocks(kit, tiles, sea, 68);
    reel.add_packed(tiles.bytes());
    reel.add(map.map);
    reel.add(map.blocks);

    // Who lives there. The serpent looks round in its second picture, and bobs in its third.
    TileBook life(128);
    life.put(0, solid(art.scene("serpent.0", {48, 48})), SHEET_COLUMNS);
    life.put(13, cut(solid(art.scene("serpent.1", {48, 48})), {0, 0, 24, 16}), SHEET_COLUMNS);
    life.put(6, solid(art.scene("serpent.2", {48, 48})), SHEET_COLUMNS);
    life.put(45, solid(art.picture("MINNOWT", {24, 16})), SHEET_COLUMNS);
    life.put(77, solid(art.picture("MINNOWT", {24, 16}, 1)), SHEET_COLUMNS);
    life.put(108, solid(art.scene("limpet.0", {16, 16})), SHEET_COLUMNS);
    life.put(110, solid(art.scene("limpet.1", {16, 16})), SHEET_COLUMNS);
    const PixelBuffer& bubbles = art.tiles("small_bubbles");
    life.put(76, cut(bubbles, {0, 0, TILE, TILE}));
    life.put(92, cut(bubbles, {TILE, 0, TILE, TILE}));
    reel.add_packed(life.bytes());
}

/// A lamb that sings, and a cat that cannot stand it.
void add_meadow(Gen2Kit& kit, const ScreenArt& art, MovieReel& reel) {
    TileBook tiles(48);
    const BlockMap map = lay_blocks(kit, tiles, repeated(art.scene("meadow", {64, 256}), 256), 28);
    reel.add_packed(tiles.bytes());
    reel.add(map.map);
    reel.add(map.blocks);

    constexpr Size SMALL{32, 32};
    TileBook actors(144);
    for (int i = 0; i < 3; ++i) {
        actors.put(4 * i, solid(art.picture("LULLAMB", SMALL, i)), SHEET_COLUMNS);
    }
    actors.put(12, art.scene("note", {8, 16}), SHEET_COLUMNS);
    for (int i = 0; i < 4; ++i) {
        actors.put(64 + 4 * i, solid(art.scene("cat." + std::to_string(i), SMALL)), SHEET_COLUMNS);
    }
    for (int wag = 0; wag < 3; ++wag) {
        constexpr Point PARTS[] = {{8, 0}, {16, 0}, {0, 8}, {8, 8}, {0, 16}};
        const PixelBuffer tail = art.scene("cat.tail." + std::to_string(wag), {24, 24});
        for (int tile = 128 + 5 * wag; const auto& [x, y] : PARTS) {
            actors.put(tile++, cut(tail, {x, y, TILE, TILE}));
        }
    }
    reel.add_packed(actors.bytes());
}

/// A fox out of the kiln, which opens its mouth, and what comes out of it.
void add_fire(const ScreenArt& art, MovieReel& reel) {
    constexpr int FIRST_SHEET = 128, TILE_BYTES = 16;
    PixelBuffer fox(64, 64); // its first tile is that of the empty screen
    fox.blit(art.picture("KILNFOX", {56, 56}), TILE, TILE);
    TileBook pictures(208);
    pictures.put(0, fox);
    for (int i = 0; i < 2; ++i) {
        PixelBuffer breath(72, 64);
        breath.blit(fox, TILE, 0);
        overlay(breath, art.scene("breath." + std::to_string(i), {72, 64}), 0, 0);
        pictures.put(64 + 72 * i, breath);
    }
    const Bytes tiles = pictures.bytes();
    reel.add_packed(ByteView(tiles).first(FIRST_SHEET * TILE_BYTES));
    reel.add_packed(ByteView(tiles).subspan(FIRST_SHEET * TILE_BYTES));

    // The upper left quarters of three balls; the largest has a core of one tile.
    TileBook balls(100);
    balls.put(0, art.scene("fire.0", {8, 8}));
    balls.put(1, art.scene("fire.1", {16, 16}));
    const PixelBuffer large = art.scene("fire.2", {24, 24});
    constexpr Point PARTS[] = {{0, 0}, {8, 0}, {16, 0}, {0, 8}, {8, 8}, {16, 16}, {0, 16}};
    for (int tile = 9; const auto& [x, y] : PARTS) {
        balls.put(tile++, cut(large, {x, y, TILE, TILE}));
    }
    reel.add_packed(balls.bytes());
}

} // namespace

void write_coast_movie(Gen2Kit& kit, const ScreenArt& art) {
    MovieReel reel;
    add_sea(kit, art, reel);
    add_meadow(kit, art, reel);
    add_fire(art, reel);
    kit.place("@bc_intro.section", std::move(reel.block));

    // Each begins with the water's colours, for the deep and for the surface.
    KitBlock deep, surface;
    deep.add_words({0x7FFF, 0x5EC6, 0x41E3, 0x2482, 0x7FFF, 0x2F7F, 0x0D9B, 0x0484, 0x7FFF, 0x7F0E,
                    0x6207, 0x1C62});
    surface.add_words({0x7FFF, 0x7B4C, 0x6A47, 0x4104, 0x7FFF, 0x6F6D, 0x3E88, 0x1462});
    kit.place("@bc_intro.clamrit_gondrave_palettes", std::move(deep));
    kit.place("@bc_intro.flundrel_palettes", std::move(surface));
}

} // namespace tavrel
