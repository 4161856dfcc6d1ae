/*
 * Builds the tile sheets for letters, frames, battles and the town map. Strips one tile high are
 * read from a sheet shared with the second generation and from one of the first generation's own,
 * then rearranged tile by tile into the order that the cartridge's codes expect. The text box is
 * made before the battle sheet, which borrows its frame. Finished strips are stored with one or
 * two bits for each pixel, as their place requires.
 */
#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/gen2/graphics/sheet_parts.h"
#include "game/core/handheld.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr int ONE_BIT = 1, TWO_BITS = 2;

Bytes stored(const PixelBuffer& strip, int bits = TWO_BITS) {
    return VellTiles::encode_tiles(strip, VellTiles::TileOrder::ROWS, bits);
}

/// Puts strips together tile by tile.
class StripBuilder {
public:
    explicit StripBuilder(int tiles) : strip_(tiles * TILE, TILE) {}

    // Positions and counts are in tiles, not in pixels. Later copies cover earlier ones, and
    // several sheets here rely on that.
    void copy(const PixelBuffer& from, int tile, int to, int count = 1) {
        strip_.blit(from, {tile * TILE, 0, count * TILE, TILE}, to * TILE, 0);
    }

    /// The same a pixel lower; the topmost row stays.
    void copy_lower(const PixelBuffer& from, int tile, int to) {
        // The whole tile is copied first so that its top row is there; then its upper seven rows
        // go in from row 1 on. The top row thus shows twice and the lowest is lost.
        copy(from, tile, to);
        strip_.blit(from, {tile * TILE, 0, TILE, TILE - 1}, to * TILE, 1);
    }
    const PixelBuffer& strip() const { return strip_; }

private:
    PixelBuffer strip_;
};

/// The letters have the codes of the second generation, but for these. The codes between the small
/// letters and the signs are blank.
struct Code {
    int first, second;
};
// The first number is the code here, the second the code whose picture it takes: 0xBA shows tile
// 106 of the letters, 0xEA less 0x80.
constexpr Code OTHER_CODES[] = {{0xBA, 0xEA}, {0xBB, 0xD0}, {0xBC, 0xD1}, {0xBD, 0xD4},
                                {0xBE, 0xD5}, {0xBF, 0xD6}, {0xE4, 0xD3}, {0xE5, 0xD2}};
constexpr int FONT_CODE = 0x80, BLANK_CODE = 0xC0, SIGN_CODE = 0xE0, FONT_TILES = 128;

void write_font(Gen1Kit& kit, const PixelBuffer& letters) {
    StripBuilder font(FONT_TILES);
    // Codes 80 to BF and E0 to FF come over unchanged. C0 to DF are left out and stay blank.
    font.copy(letters, 0, 0, BLANK_CODE - FONT_CODE);
    font.copy(letters, SIGN_CODE - FONT_CODE, SIGN_CODE - FONT_CODE, 0x20);
    // This must follow the two copies above, since all eight codes lie in the ranges that they
    // fill.
    for (const auto& [first, second] : OTHER_CODES) {
        font.copy(letters, second - FONT_CODE, first - FONT_CODE);
    }
    kit.place("@font", stored(font.strip(), ONE_BIT));
}

/// Codes 60 to 7F: bold letters, quotation marks, the frame, and a blank.
PixelBuffer text_box(const PixelBuffer& letters, const PixelBuffer& signs,
                     const PixelBuffer& frame) {
    constexpr int FIRST = 0x60, QUOTES = 0x72, FRAME = 0x79;
    StripBuilder box(32);
    // Thirteen letters take codes 60 to 6C, so the colon follows at 6D.
    for (int code = FIRST; const char letter : std::string_view("ABCDEFGHIVSLM")) {
        box.copy(letters, letter - 'A', code++ - FIRST);
    }
    box.copy(letters, 0x9C - FONT_CODE, 0x6D - FIRST);    // a colon
    box.copy(letters, 0xE9 - FONT_CODE, 0x6E - FIRST, 2); // two signs that no text uses
    box.copy(signs, QUOTES - FIRST, 0x70 - FIRST, 2);     // single marks look like double ones
    box.copy(signs, QUOTES - FIRST, QUOTES - FIRST, 4);
    box.copy(letters, 0xE9 - FONT_CODE, 0x76 - FIRST, 3);
    // Six tiles of frame reach from 79 to 7E, which leaves 7F as the blank.
    box.copy(frame, 0, FRAME - FIRST, 6);
    return box.strip();
}

/// Battles number the same bars and marks in another order, and the edges of their boxes stand a
/// pixel lower.
void write_battle(Gen1Kit& kit, const TileSheets& sheets, const TileSheets& own,
                  const PixelBuffer& box) {
    constexpr int FIRST = 98, LAST_BAR = 108, LABEL = 113, PLACES = 118, FRAME = 121, SHIFT = 97,
                  MARKS = 96;
    const PixelBuffer& bars = tile_strip(kit, sheets, "battle_font");
    StripBuilder font(30);
    // Codes 98 to 108 take tiles 1 to 11 of the bars and 109 to 120 take tiles 13 to 24, so tile
    // 12 is skipped. Code 113 is the exception and takes tile 0.
    for (int code = FIRST; code < FRAME; ++code) {
        font.copy(bars, code == LABEL ? 0 : code - (code <= LAST_BAR ? SHIFT : MARKS),
                  code - FIRST);
    }
    // Covers codes 118 and 119, which the loop has just filled, so it has to come after it.
    font.copy(tile_strip(kit, own, "places"), 0, PLACES - FIRST, 2);
    // Tiles 25 to 31 of the text box are codes 79 to 7F: the frame and the blank. They end the
    // sheet at code 127.
    font.copy(box, FRAME - MARKS, FRAME - FIRST, 7);
    kit.place("@battle_font", stored(font.strip()));

    const PixelBuffer &foe = tile_strip(kit, sheets, "enemy_box"),
                      &player = tile_strip(kit, sheets, "player_box");
    StripBuilder ends(3), edges(6);
    ends.copy(foe, 0, 0);
    ends.copy(foe, 2, 1);
    ends.copy_lower(foe, 3, 2);
    for (int tile = 0; tile < 6; ++tile) {
        edges.copy_lower(player, tile, tile);
    }
    // Both boxes have the same side here, so the foe's corner stands below it.
    constexpr int LEVEL_LINE = 3, FOES_CORNER = 1;
    PixelBuffer corner(TILE, TILE);
    // The corner is the level line without its leftmost column, with a stub of the upright, two
    // pixels wide and three high, laid over it.
    corner.blit(player, {LEVEL_LINE * TILE + 1, 0, TILE - 1, TILE}, 1, 0);
    corner.blit(player, {1, 0, 2, 3}, 1, 0);
    // Replaces the tile that the loop put there, and is lowered like the others so that the lines
    // meet.
    edges.copy_lower(corner, 0, FOES_CORNER);
    kit.place("@battle_hud_1", stored(ends.strip(), ONE_BIT));
    kit.place("@battle_hud_2", stored(edges.strip(), ONE_BIT));
    kit.place("@ball_tiles", stored(tile_strip(kit, sheets, "balls")));
    kit.place("@minimized_mon_sprite", Bytes{24, 60, 126, 60, 36});
}

} // namespace

void Gen1Topics::write_sheets(Gen1Kit& kit) {
    const TileSheets shared = read_tile_sheets(kit, "tiles.txt"),
                     own = read_tile_sheets(kit, "first/tiles.txt");
    const PixelBuffer& letters = tile_strip(kit, shared, "font");
    // Kept in a variable because it is placed as a sheet and also lends its frame to the battles.
    const PixelBuffer box =
        text_box(letters, tile_strip(kit, shared, "signs"), tile_strip(kit, own, "frame"));
    write_font(kit, letters);
    kit.place("@text_box", stored(box));
    write_battle(kit, shared, own, box);

    StripBuilder p(1);
    p.copy(letters, 'P' - 'A', 0);
    kit.place("@stats_p", stored(p.strip(), ONE_BIT));
    kit.place("@intro_ed_tile", stored(tile_strip(kit, own, "end_key"), ONE_BIT));
    kit.place("@velldex_tiles", stored(tile_strip(kit, own, "index")));
    kit.place("@spinner_arrow_tiles", stored(tile_strip(kit, own, "spinners")));

    // One sheet holds three things that the layout wants apart: tiles 0 to 3 are the cursor, 4 the
    // nest and 5 the arrow.
    const PixelBuffer& marks = tile_strip(kit, own, "map_marks");
    StripBuilder cursor(4), nest(1), arrow(1);
    cursor.copy(marks, 0, 0, 4);
    nest.copy(marks, 4, 0);
    arrow.copy(marks, 5, 0);
    kit.place("@town_map_cursor", stored(cursor.strip(), ONE_BIT));
    kit.place("@town_map_nest", stored(nest.strip(), ONE_BIT));
    kit.place("@town_map_arrow", stored(arrow.strip(), ONE_BIT));
}

} // namespace tavrel
