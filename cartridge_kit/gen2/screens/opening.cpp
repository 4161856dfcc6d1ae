/*
 * Makes what is seen first: the legal notice and the studio's screen. The notice becomes tiles and
 * a string of codes that point to them, and the codes are also returned for later use. The studio
 * screen is one block with named places in it, whose contents depend on the edition; the third
 * also gets a packed sheet of frames with its own colours.
 */
#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen2/screens/movie_parts.h"
#include "cartridge_kit/terminators.h"
#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr const char* STUDIO_NAME = "MOONCAE"; ///< without the letters that come again
constexpr const char* STUDIO_WORD = "PRESENTS";

/// "MOON CANOE", whose letters the screen puts together, then the small word below it.
PixelBuffer studio_words(const ScreenArt& art) {
    constexpr int FIRST_WORD = 7, SECOND_WORD = 6, SMALL_LETTER = 6;
    PixelBuffer words((FIRST_WORD + SECOND_WORD) * TILE, TILE);
    art.write(words, 0, 0, STUDIO_NAME);
    // The small letters start at 57, 63 and so on up to 99. The last one thus has five pixels
    // before the edge at 104.
    int x = FIRST_WORD * TILE + 1;
    for (const char letter : std::string_view(STUDIO_WORD)) {
        draw_letters(words, x, 2, {&letter, 1}, 3);
        x += SMALL_LETTER;
    }
    return words;
}

/// A shape shifter that becomes the studio's sign: three small frames, then eight large ones.
TileBook shape_shifter(const ScreenArt& art) {
    constexpr int COLUMNS = 16, TILES = 256;
    // Tile numbers in a sheet of 16 columns. Large frames are four tiles by six, so four fill rows
    // 0 to 5 and four rows 6 to 11, from the last frame back to the first; the small ones start in
    // row 13.
    constexpr int PLACES[] = {208, 211, 214, 108, 104, 100, 96, 12, 8, 4, 0};
    TileBook tiles(TILES);
    for (int frame = 0; const int place : PLACES) {
        const Size size = frame < 3 ? Size{24, 24} : Size{32, 48};
        tiles.put(place, art.scene("clay." + std::to_string(frame), size), COLUMNS);
        ++frame;
    }
    return tiles;
}

} // namespace

/// Three short lines. They stand in their own tiles, a letter each.
Bytes write_notice(Gen2Kit& kit, const ScreenArt& art, SpokenTexts& texts) {
    constexpr int FIRST_CODE = 96, NEXT_ROW = 78, WIDTH = 16;
    const int count = kit.third() ? 29 : 30;
    TileBook tiles(count);
    Bytes codes;
    for (const SpokenText& row : texts.take("legal notice", 3)) {
        PixelBuffer line(static_cast<int>(character_count(row.text)) * TILE, TILE);
        art.write(line, 0, 0, row.text);
        for (const std::uint8_t tile : tiles.lay(kit, line)) {
            // Tile 5 becomes code 101.
            codes.push_back(static_cast<std::uint8_t>(FIRST_CODE + tile));
        }
        codes.push_back(NEXT_ROW);
        if (line.width > WIDTH * TILE) {
            kit.complain("A line of the legal notice is too long.");
        }
    }
    // Each line has added a row break; the last one turns into the end of the text.
    codes.back() = END_OF_TEXT;
    kit.place("@copyright.gfx", tiles.bytes());
    kit.place("@copyright.string", codes);
    KitBlock colours;
    colours.add_words({0x0000, 0x2D68, 0x56B5, 0x7FFF});
    kit.place("@copyright.palette", std::move(colours));
    return codes;
}

void write_studio(Gen2Kit& kit, const ScreenArt& art) {
    constexpr Size SIGN{24, 40};
    KitBlock block;
    if (kit.third()) {
        // From pink to orange, in sixteen steps.
        block.mark("@kestrune_presents.morvip_fade");
        for (int step = 0; step < 16; ++step) {
            // All three stay within five bits: step 0 gives 23, 12, 28 and step 15 gives 30, 19,
            // 2.
            const int red = 23 + step / 2, green = 12 + step / 2, blue = 28 - step * 7 / 4;
            block.add_word(red | green << 5 | blue << 10);
        }
    }
    // A mark names the place where the next bytes begin, so it has to come before them.
    block.mark("@kestrune_presents.gfx");
    block.add(VellTiles::encode_tiles(studio_words(art), VellTiles::TileOrder::ROWS, 1));
    block.add(VellTiles::encode_tiles(art.scene("sign", SIGN), VellTiles::TileOrder::ROWS, 1));
    if (!kit.third()) {
        block.mark("@kestrune_presents.stars");
        block.add(VellTiles::encode_tiles(art.tiles("stars")));
    }
    kit.place("studio", std::move(block));
    if (kit.third()) {
        kit.place("@kestrune_presents.morvip", lz_encode(shape_shifter(art).bytes()));
        KitBlock colours;
        colours.add_words({0x7FFF, 0x016D, 0x7197, 0x0000});
        kit.place("@kestrune_presents.morvip_palette", std::move(colours));
    }
}

} // namespace tavrel
