/*
 * Builds what the slot machine needs in the cartridge: one section of data, its palettes and its
 * spoken lines. The section is filled in a fixed order: the three reels, the cabinet's map and
 * tiles, the symbols, then the visitors. No marks are set between these parts, so their order and
 * sizes must hold. Reels name symbols by tile number, which ties the reel rows, the enum and the
 * order of the symbol pictures together.
 */
#include "cartridge_kit/gen2/screens/minigame_parts.h"
#include "game/core/handheld.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"
#include "game/import/text/gen2_text.h"

namespace tavrel {

namespace {

constexpr int COLUMNS = 20;

/// What the reels show. A symbol's number is that of its first tile.
constexpr const char* SYMBOLS[] = {"seven", "luckyball", "cherry", "catface", "pupface", "star"};
// A symbol is 16 by 16 pixels, which makes four tiles, so the numbers go up by four in the order
// of SYMBOLS: "cherry" is at index 2 there, and 2 * 4 = 8.
enum Symbol { SEVEN = 0, BALL = 4, CHERRY = 8, CAT = 12, PUP = 16, STAR = 20 };
constexpr int REELS[3][15] = {
    {SEVEN, CAT, CHERRY, STAR, PUP, CHERRY, BALL, CAT, STAR, CHERRY, PUP, CAT, SEVEN, CHERRY, STAR},
    {SEVEN, CHERRY, PUP, CAT, STAR, BALL, CHERRY, PUP, CAT, SEVEN, STAR, CHERRY, PUP, CAT, BALL},
    {SEVEN, PUP, CAT, CHERRY, STAR, PUP, CAT, BALL, CHERRY, STAR, PUP, CAT, CHERRY, STAR, BALL},
};

/// Objects are eight by sixteen pixels, so that tiles go down the columns.
Bytes object_tiles(const PixelBuffer& picture) {
    return VellTiles::encode_tiles(picture, VellTiles::TileOrder::COLUMNS);
}

/// The front of the machine. The reels turn behind whatever is left white.
void add_cabinet(Gen2Kit& kit, const ScreenArt& art, KitBlock& block) {
    // The unlit lamps take the last two tiles, 35 and 36, which is why the book holds 37. Both
    // pairs get their fixed numbers before the scene is laid into the same book.
    constexpr int TILES = 37, LIT = 20, UNLIT = 35;
    TileBook tiles(TILES);
    tiles.put(LIT, cut(art.tiles("machine_lamps"), {0, 0, 2 * TILE, TILE}));
    tiles.put(UNLIT, cut(art.tiles("machine_lamps"), {2 * TILE, 0, 2 * TILE, TILE}));
    Bytes map = tiles.lay(kit, art.scene("machine", {COLUMNS * TILE, 12 * TILE}));
    // Overwrites cells of the map with character codes, row by row at 20 cells a row. Callers must
    // stay inside the 240 cells: the last one written here is row 10, column 18, which is cell
    // 218.
    const auto write = [&map](int column, int row, std::string_view text) {
        std::ranges::copy(Gen2Text::encode(text), map.begin() + row * COLUMNS + column);
    };
    write(4, 0, "COINS");
    write(11, 0, "WINS");
    // Five stakes stand in rows 2, 4, 6, 8 and 10, the same on both sides.
    for (const int column : {1, 18}) {
        for (int row = 2; const char* coins : {"3", "2", "1", "2", "3"}) {
            write(column, row, coins);
            row += 2;
        }
    }
    block.add(map);
    block.add(lz_encode(tiles.bytes()));
}

/// Somebody who rolls in, and somebody who lays an egg: then its top once, its legs in four
/// pictures, itself as it lays, and the egg.
Bytes visitors(const ScreenArt& art) {
    constexpr Size SIZE{24, 32};
    // Room for 64 tiles of 16 bytes. The pictures fill 60 of them: 16 for the roller, 6 for the
    // top, 24 for the legs, 12 for the laying and 2 for the egg. The resize below fills the rest
    // with zeros; with more than 64 it would cut tiles off the end.
    constexpr std::size_t BYTES = 64 * 16;
    Bytes tiles;
    const auto add = [&tiles](const PixelBuffer& picture, Rect part) {
        const Bytes more = object_tiles(cut(picture, part));
        tiles.insert(tiles.end(), more.begin(), more.end());
    };
    for (const char* name : {"roller.0", "roller.1"}) {
        const PixelBuffer roller = art.scene(name, SIZE); // its right side is its left one
        // Cut into halves of 16 rows, since column order over all 32 rows would run four tiles
        // down instead of two.
        add(roller, {0, 0, 16, 16});
        add(roller, {0, 16, 16, 16});
    }
    add(solid(art.picture("GULLOP", SIZE)), {0, 0, 24, 16});
    for (int step = 0; step < 4; ++step) {
        add(solid(art.picture("GULLOP", SIZE, step)), {0, 16, 24, 16});
    }
    const PixelBuffer laying = solid(art.picture("GULLOP", SIZE, 1));
    add(laying, {0, 0, 24, 16});
    add(laying, {0, 16, 24, 16});
    add(solid(art.picture("EGG", {8, 10})), {0, 0, 8, 16});
    tiles.resize(BYTES);
    return tiles;
}

} // namespace

void write_slot_machine(Gen2Kit& kit, const ScreenArt& art, SpokenTexts& texts) {
    constexpr int REPEATED = 3;
    constexpr std::size_t SHEET_BYTES = 64 * 16;
    KitBlock block;
    for (const auto& reel : REELS) {
        // The first three entries come again after the fifteenth, 18 in all, so that reading on
        // from any of the 15 can pass the end by three without wrapping: entry 17 is entry 2.
        for (int i = 0; i < 15 + REPEATED; ++i) {
            block.add(reel[i % 15]);
        }
    }
    add_cabinet(kit, art, block);
    Bytes symbols;
    for (const char* name : SYMBOLS) {
        const Bytes tiles = object_tiles(art.scene(name, {16, 16}));
        symbols.insert(symbols.end(), tiles.begin(), tiles.end());
    }
    // Six symbols of four tiles are 24 tiles or 384 bytes; zeros fill the sheet up to 1024.
    symbols.resize(SHEET_BYTES);
    block.add(lz_encode(symbols));
    block.add(lz_encode(visitors(art)));
    kit.place("@slots.section", std::move(block));

    // The cabinet, its bar, its three pairs of panels, two more, the text; then what moves.
    KitBlock colours;
    colours.add_words({0x7FFF, 0x3F5F, 0x1D5A, 0x0C63});
    colours.add_words({0x7FFF, 0x2F9F, 0x0E3A, 0x0C63});
    colours.add_words({0x7FFF, 0x7F54, 0x6205, 0x0C63});
    colours.add_words({0x7FFF, 0x4FD4, 0x1E87, 0x0C63});
    colours.add_words({0x7FFF, 0x6F1F, 0x4C98, 0x0C63});
    for (int i = 0; i < 3; ++i) {
        colours.add_words({0x7FFF, 0x5294, 0x294A, 0x0000});
    }
    constexpr int OBJECTS[8][2] = {{0x2E7F, 0x001B}, {0x5E7F, 0x109C}, {0x2F75, 0x10DA},
                                   {0x2FBF, 0x0E3A}, {0x7F54, 0x6205}, {0x6F5B, 0x1F5F},
                                   {0x6FBF, 0x1E9F}, {0x7FFF, 0x4A52}};
    for (const auto& [light, middle] : OBJECTS) {
        colours.add_words({0x7FFF, light, middle, 0x0000});
    }
    kit.place("@slots.palettes", std::move(colours));

    struct Run {
        const char* place;
        std::size_t count;
    };
    KitBlock spoken;
    // Each run of stubs gets a place of its own, while the texts of all three gather in one block
    // that is placed last. The stubs therefore name labels before the block that marks them is
    // placed.
    for (const auto& [place, count] :
         {Run{"@slots_bet_text", 3}, {"@slots_play_again_text", 2}, {"@slots_result_text", 2}}) {
        KitBlock stubs;
        for (const SpokenText& text : texts.take("slot machine", count)) {
            const std::string label = "slots." + text.name;
            stubs.add_text_stub(label);
            spoken.mark(label);
            spoken.add(kit.text(text.text));
        }
        kit.place(place, std::move(stubs));
    }
    kit.place("slots.texts", std::move(spoken));
}

} // namespace tavrel
