/*
 * Builds the data for four screens: a gift exchange, a diploma, a printer and a room for trades.
 * write_links() opens the pictures and the spoken texts once and lends them to one writer after
 * another. The gifts, the diploma and the third edition's trade room are drawn whole first and cut
 * into tiles afterwards, so whatever shall show must be drawn before the cut. A tile gets its
 * number either from put(), where the code fixes it, or from lay(), whose returned map tells which
 * tile stands where.
 */
#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen2/screens/screen_art.h"
#include "cartridge_kit/gen2/texts/spoken_texts.h"
#include "cartridge_kit/terminators.h"
#include "game/core/handheld.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

// Eight rows of two bytes each.
constexpr int TILE_BYTES = 16;
constexpr Size SCREEN{160, 144};

/// What may be in a parcel: items by their numbers, and things for a room.
constexpr int GIFTS[] = {173, 78,  84,  80,  79,  74,  41, 51, 49, 83,  44, 53, 33,
                         185, 186, 188, 109, 174, 39,  4,  42, 43, 65,  63, 24, 22,
                         34,  23,  64,  21,  40,  140, 26, 62, 32, 187, 189};
constexpr int FURNITURE[] = {22, 26, 27, 28, 29, 30, 31, 32, 33, 34, 13, 14, 16,
                             35, 37, 38, 8,  9,  15, 17, 23, 25, 1,  2,  4,  5,
                             6,  7,  10, 18, 41, 12, 42, 20, 3,  36, 39};

/// Tiles that the gift screen finds at some place: so many side by side from a number on.
struct Run {
    // The tile at column + i of the row gets number + i, so {32, 8, 0, 4} puts columns 8 to 11 of
    // the top row into tiles 32 to 35.
    int number, column, row, count;
};
// The runs cover 0 to 61 without a gap, which is why the book has 62 tiles. Their order matters,
// because the tiles are later split by number into three ranges.
constexpr Run GIFT_RUNS[] = {
    {0, 3, 1, 15}, {15, 3, 2, 15}, {30, 0, 0, 2},  {32, 8, 0, 4},   {36, 9, 3, 3},  {39, 9, 4, 1},
    {40, 6, 5, 1}, {41, 18, 5, 1}, {42, 18, 6, 1}, {43, 18, 16, 1}, {44, 2, 16, 1}, {45, 1, 16, 1},
    {46, 1, 3, 1}, {47, 2, 6, 1},  {48, 17, 6, 1}, {49, 17, 15, 1}, {50, 2, 15, 1}, {51, 0, 1, 2},
    {53, 2, 5, 4}, {57, 3, 6, 1},  {58, 17, 7, 1}, {59, 3, 15, 1},  {60, 2, 7, 1},  {61, 19, 17, 1},
};
// The highest number is 66, hence a book of 67 tiles. No run fills number 61.
constexpr Run THIRD_GIFT_RUNS[] = {
    {0, 0, 0, 2},   {2, 0, 1, 2},   {4, 1, 2, 1},   {5, 1, 3, 1},    {6, 1, 16, 1},
    {7, 2, 16, 1},  {8, 18, 16, 1}, {9, 18, 6, 1},  {10, 18, 5, 1},  {11, 8, 5, 1},
    {12, 7, 5, 1},  {13, 2, 5, 5},  {18, 7, 1, 5},  {23, 2, 2, 16},  {39, 2, 3, 16},
    {55, 9, 4, 2},  {57, 2, 6, 1},  {58, 3, 6, 1},  {59, 17, 6, 1},  {60, 2, 7, 1},
    {62, 17, 7, 1}, {63, 2, 15, 1}, {64, 3, 15, 1}, {65, 17, 15, 1}, {66, 19, 17, 1},
};

/// A dark screen with a window for words, and a bow on its heading.
void write_gifts(Gen2Kit& kit, const ScreenArt& art, SpokenTexts& texts) {
    const bool third = kit.third();
    // The bow sits one tile above the heading, so both move together: with a heading at 8 the bow
    // is in row 0, with 16 in row 1. The run tables expect them there.
    const int heading = third ? 16 : 8;
    PixelBuffer screen = art.scene("gift", SCREEN);
    overlay(screen, art.scene("bow", {32, TILE}), 64, heading - TILE);
    draw_letters(screen, 32, heading, "SURPRISE", 0, 3);
    TileBook tiles(third ? 67 : 62);
    for (const auto& [number, column, row, count] :
         third ? std::span<const Run>(THIRD_GIFT_RUNS) : std::span<const Run>(GIFT_RUNS)) {
        tiles.put(number, cut(screen, {column * TILE, row * TILE, count * TILE, TILE}));
    }

    // The first two editions keep what has only the two dark colours in half the room, and leave
    // out the last tile, which is black.
    constexpr std::size_t HALF = 32 * TILE_BYTES, FULL = 47 * TILE_BYTES, BLACK = 61 * TILE_BYTES;
    // In the first two editions 0 to 31 are stored as they are, 32 to 46 at half size and 47 to 60
    // as they are again.
    const Bytes stored = tiles.bytes();
    if (third) {
        kit.place("@mystery_gift.gfx", stored);
    } else {
        kit.place("@mystery_gift.gfx", Bytes(stored.begin(), stored.begin() + HALF));
        KitBlock half;
        // Takes the first byte of each pair, thus one byte for a row of pixels: fifteen tiles
        // shrink from 240 bytes to 120.
        for (std::size_t row = HALF; row < FULL; row += 2) {
            half.add(stored[row]);
        }
        kit.place("@mystery_gift.background", std::move(half));
        kit.place("@mystery_gift.gfx2", Bytes(stored.begin() + FULL, stored.begin() + BLACK));
    }

    KitBlock colours, gifts, furniture;
    colours.add_words({0x7FFF, 0x3F9F, 0x1D1C, 0x2866});
    if (third) {
        colours.add_words({0x7FFF, 0x2F7F, 0x1ADF, 0x2866});
    }
    for (const int item : GIFTS) {
        gifts.add(item);
    }
    for (const int thing : FURNITURE) {
        furniture.add(thing);
    }
    kit.place("@mystery_gift.palette", std::move(colours));
    kit.place("@mystery_gift.items", std::move(gifts));
    kit.place("@mystery_gift.decos", std::move(furniture));
    const std::string prompt = texts.take("gift prompt", 1)[0].text;
    kit.place("@mystery_gift.prompt", kit.rows(prompt));
    kit.expect_text("mystery_gift.prompt", opening_of(prompt));
}

void write_diploma(Gen2Kit& kit, const ScreenArt& art) {
    // The book's size and the colon's number are fixed, so the two screens together have to fit
    // into what is left of the 112 tiles.
    constexpr int TILES = 112, COLON = 103;
    TileBook tiles(TILES);
    PixelBuffer colon(TILE, TILE);
    art.write(colon, 0, 0, ":");
    tiles.put(0, PixelBuffer(TILE, TILE));
    tiles.put(COLON, colon); // between hours and minutes
    // The second screen is copied before the seal goes on, so only the first one bears it. What
    // the scene itself holds is on both.
    PixelBuffer words = art.scene("diploma", SCREEN), friends = words;
    overlay(words, art.scene("seal", {32, 32}), 112, 104);
    overlay(friends, art.picture("HEDGELING", {40, 40}), 16, 56);
    overlay(friends, art.picture("KILNKIT", {40, 40}), 64, 56);
    overlay(friends, art.picture("PUDDLEPUP", {32, 40}), 112, 56);
    // Both screens share one book. They must be laid before its bytes are taken, or the packed
    // tiles would lack what the maps refer to.
    const Bytes first = tiles.lay(kit, words), second = tiles.lay(kit, friends);
    // Only the tiles are packed. The two maps follow as plain bytes, 20 by 18 or 360 for each
    // screen.
    KitBlock block(lz_encode(tiles.bytes()));
    block.add(first);
    block.add(second);
    kit.place("@diploma", std::move(block));
}

void write_printer(Gen2Kit& kit, const ScreenArt& art, SpokenTexts& texts) {
    KitBlock block;
    // A lone terminator makes an empty text that comes before the seven real ones.
    block.add(END_OF_TEXT);
    for (const SpokenText& text : texts.take("printer", 7)) {
        if (text.name == "checking_link") {
            kit.expect_text("printer_strings.checking_link", opening_of(text.text));
        }
        block.add(kit.rows(text.text));
    }
    kit.place("@printer_strings", std::move(block));
    PixelBuffer signs(2 * TILE, TILE); // the buttons that print and leave
    art.write(signs, 0, 0, "AB");
    kit.place("@glyvane_printer_glyphs",
              VellTiles::encode_tiles(signs, VellTiles::TileOrder::ROWS, 1));
}

void write_trade_room(Gen2Kit& kit, const ScreenArt& art) {
    const PixelBuffer& frame = art.tiles("link_frame");
    // The first two editions need just the frame's tiles. The third replaces them under the same
    // name with a whole book and adds maps.
    if (!kit.third()) {
        kit.place("@link_border", VellTiles::encode_tiles(frame));
        return;
    }
    constexpr int NAME_END = 20, CURSOR = 31, FRAME = 48, TOP = 40;
    // The place in this list is the tile's distance from FRAME, the value its column in the sheet:
    // tile 48 gets column 2, tile 52 column 1 and tile 54 column 0.
    constexpr int FRAME_ORDER[] = {2, 3, 4, 5, 1, 6, 0, 7};
    const PixelBuffer& signs = art.tiles("link_signs");
    TileBook tiles(70);
    tiles.put(NAME_END, cut(signs, {0, 0, TILE, TILE}));
    tiles.put(CURSOR, cut(signs, {TILE, 0, TILE, TILE}));
    for (int i = 0; i < 8; ++i) {
        tiles.put(FRAME + i, cut(frame, {FRAME_ORDER[i] * TILE, 0, TILE, TILE}));
    }
    const Bytes map = tiles.lay(kit, art.scene("link", SCREEN));
    // The whole map comes first with 360 bytes, then its top two rows and its bottom two rows once
    // more. As TOP is two rows of 20 tiles, the copies begin at 360 and 400.
    KitBlock maps(map);
    maps.add(ByteView(map).first(TOP));
    maps.add(ByteView(map).last(TOP));
    kit.place("@link_trade_tilemaps", std::move(maps));
    kit.place("@link_border", tiles.bytes());
}

} // namespace

void write_links(Gen2Kit& kit) {
    const ScreenArt art(kit);
    SpokenTexts texts(kit, "screens.txt");
    write_gifts(kit, art, texts);
    write_diploma(kit, art);
    write_printer(kit, art, texts);
    write_trade_room(kit, art);
    // Closed only after the gifts and the printer have taken their texts.
    texts.close();
}

} // namespace tavrel
