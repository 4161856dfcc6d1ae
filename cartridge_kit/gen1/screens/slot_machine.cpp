#include <algorithm>

#include "cartridge_kit/gen1/screens/movie_parts.h"
#include "game/core/handheld.h"
#include "game/import/codecs/vell_tiles.h"
#include "game/import/text/gen1_text.h"

namespace tavrel {

namespace {

constexpr int COLUMNS = 20;

/// What the reels show, four tiles each: the lower half, then the upper one.
constexpr const char* SYMBOLS[] = {"seven", "luckyball", "cherry", "catface", "pupface", "star"};
enum Symbol { SEVEN, BALL, CHERRY, CAT, PUP, STAR };
constexpr int REELS[3][15] = {
    {SEVEN, CAT, CHERRY, STAR, PUP, CHERRY, BALL, CAT, STAR, CHERRY, PUP, CAT, SEVEN, CHERRY, STAR},
    {SEVEN, CHERRY, PUP, CAT, STAR, BALL, CHERRY, PUP, CAT, SEVEN, STAR, CHERRY, PUP, CAT, BALL},
    {SEVEN, PUP, CAT, CHERRY, STAR, PUP, CAT, BALL, CHERRY, STAR, PUP, CAT, CHERRY, STAR, BALL},
};

} // namespace

void Gen1Topics::write_slot_machine(Gen1Kit& kit) {
    constexpr int REPEATED = 3, TILES = 37, LIT = 20, UNLIT = 35;
    // The program knows the game by where its routine lies, and the routine by how it begins.
    constexpr int LD_A_FAR = 0xFA, RET = 0xC9;
    kit.place("@start_slot_machine", Bytes{LD_A_FAR, 0x00, 0xC0, RET});

    KitBlock reels;
    for (const auto& reel : REELS) {
        for (int i = 0; i < 15 + REPEATED; ++i) {
            const int lower = reel[i % 15] * 4;
            reels.add({lower, lower + 2});
        }
    }
    kit.place("@slots_wheels", std::move(reels));

    const ScreenArt art(kit);
    KitBlock symbols;
    for (const char* name : SYMBOLS) {
        const PixelBuffer symbol = art.scene(name, {2 * TILE, 2 * TILE});
        for (const int y : {TILE, 0}) {
            symbols.add(VellTiles::encode_tiles(cut(symbol, {0, y, 2 * TILE, TILE})));
        }
    }
    kit.place("@slots_tiles_2", std::move(symbols));

    // The front of the machine. The reels turn behind whatever is left white.
    TileBook tiles(TILES);
    tiles.put(LIT, cut(art.tiles("machine_lamps"), {0, 0, 2 * TILE, TILE}));
    tiles.put(UNLIT, cut(art.tiles("machine_lamps"), {2 * TILE, 0, 2 * TILE, TILE}));
    Bytes map = tiles.lay(kit, art.scene("machine", {COLUMNS * TILE, 12 * TILE}));
    for (const auto& [column, text] : {std::pair(4, "COINS"), {11, "WINS"}}) {
        std::ranges::copy(Gen1Text::encode(text), map.begin() + column);
    }
    for (const std::size_t row : {2, 4, 6, 8, 10}) { // no lamp burns before the first bet
        for (const std::size_t column : {3, 16}) {
            map[row * COLUMNS + column] = UNLIT;
            map[(row + 1) * COLUMNS + column] = UNLIT + 1;
        }
    }
    kit.place("@slots_tiles_1", tiles.bytes());
    kit.place("@slots_tilemap", std::move(map));
}

} // namespace tavrel
