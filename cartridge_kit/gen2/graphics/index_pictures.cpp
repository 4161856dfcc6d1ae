/*
 * Draws the index's window tiles, its sprites and the picture for an unseen creature, and places
 * each of them compressed. Most of the art is small text drawings, turned or mirrored where a
 * shape has a counterpart, which sheet_of() lays out by tile number. packed() then cuts a sheet to
 * its tile count before compressing it. A piece's number thus decides where its tiles end up in
 * the data, and a change of its width touches its neighbours.
 */
#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen2/graphics/screen_pictures.h"
#include "game/core/handheld.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

/// A picture in a sheet of tiles, from the tile with this number on.
struct Piece {
    // Counted along the rows of the sheet, from 0.
    int number;
    PixelBuffer picture;
};

// A picture larger than a tile also covers the tiles to its right and in the rows below. With 16
// columns, a picture of 3 x 3 tiles at number 3 fills 3 to 5, 19 to 21 and 35 to 37. Whatever no
// piece covers keeps the colour back.
PixelBuffer sheet_of(std::initializer_list<Piece> pieces, int columns, int rows,
                     std::uint8_t back) {
    PixelBuffer sheet(columns * TILE, rows * TILE, back);
    for (const auto& [number, picture] : pieces) {
        sheet.blit(picture, number % columns * TILE, number / columns * TILE);
    }
    return sheet;
}

/// A word on a dark button; the caps at its ends are pieces of their own.
PixelBuffer button(int tiles, std::string_view word, int x) {
    PixelBuffer picture(tiles * TILE, TILE, 3);
    draw_letters(picture, x, 1, word, 0);
    return picture;
}

/// Windows are dark, with a light line above and below, on a background of its own. They have none
/// at their sides, since an entry goes on to the screen's edge. Everything that lies in a window is
/// light on dark, since the page turns the font round as well.
PixelBuffer window_sheet() {
    // Tiles are listed below by numbers that start at 49, so FIRST is taken off each: 49 becomes 0
    // and 106 becomes 57, the last of the 58.
    constexpr int TILES = 58, FIRST = 49;
    // Its flipped copy serves as the lower edge, so a change here alters both edges.
    const PixelBuffer top = draw({"oooooooo", "        ", "########", "########", "########",
                                  "########", "########", "########"});
    const PixelBuffer inside(TILE, TILE, 3);
    const PixelBuffer joint = draw({"oooooooo", "        ", "#      #", "##    ##", "###  ###",
                                    "########", "########", "########"});
    // The left end of a button; mirrored, it is the right end.
    const PixelBuffer cap = draw({"oooo####", "ooo#####", "oo######", "oo######", "oo######",
                                  "oo######", "ooo#####", "oooo####"});
    const PixelBuffer arrow = draw({"########", "#### ###", "###  ###", "##   ###", "###  ###",
                                    "#### ###", "########", "########"});
    // Its last rows equal those of track, so that the end runs on into the middle without a break.
    const PixelBuffer track_end = draw({"oooooooo", "        ", "# oooooo", "# o....o", "# .    .",
                                        "# .    .", "# .    .", "# .    ."});
    const PixelBuffer track = draw({"# .    .", "# .    .", "# .    .", "# .    .", "# .    .",
                                    "# .    .", "# .    .", "# .    ."});
    // The edge between the left panel and the list, which covers most of it.
    const PixelBuffer spine = draw({"#### ooo", "#### ooo", "#### ooo", "#### ooo", "#### ooo",
                                    "#### ooo", "#### ooo", "#### ooo"});
    // From the third row on this is the same as spine, and flipped it closes the spine at the
    // bottom.
    const PixelBuffer spine_end = draw({"oooooooo", "     ooo", "#### ooo", "#### ooo", "#### ooo",
                                        "#### ooo", "#### ooo", "#### ooo"});
    // Begins like spine and ends in the dark and light lines of a window's edge; the flipped copy
    // takes up the spine again below it.
    const PixelBuffer spine_split = draw({"#### ooo", "#### ooo", "#### ooo", "#### ooo",
                                          "#### ooo", "#### ooo", "     ooo", "oooo ooo"});
    const PixelBuffer spine_alone = draw({"oooo ooo", "oooo ooo", "oooo ooo", "oooo ooo",
                                          "oooo ooo", "oooo ooo", "oooo ooo", "oooo ooo"});
    // All tiles lie in one row, so a button occupies as many numbers as it has tiles: START takes
    // 65 to 67, and OPTION has to begin at 68. Numbers without a piece, such as 49, 96 and 98 to
    // 101, stay in solid colour 3.
    return sheet_of(
        {
            {50 - FIRST, draw({"oooooooo", "oooooooo", "ooo.oooo", "oooooooo", "oooooooo",
                               "oooooooo", "ooooooo.", "oooooooo"})},
            {51 - FIRST, top},
            {52 - FIRST, top},
            {53 - FIRST, top},
            {54 - FIRST, inside},
            {55 - FIRST, inside},
            {56 - FIRST, upside_down(top)},
            {57 - FIRST, upside_down(top)},
            {58 - FIRST, upside_down(top)},
            {59 - FIRST, cap},
            {60 - FIRST, mirrored(cap)},
            {61 - FIRST, arrow},
            {62 - FIRST, mirrored(arrow)},
            {63 - FIRST, joint},
            {64 - FIRST, upside_down(joint)},
            {65 - FIRST, button(3, "START", 2)},
            {68 - FIRST, button(4, "OPTION", 4)},
            {72 - FIRST, button(3, "SELECT", 0)},
            {75 - FIRST, button(4, "SEARCH", 4)},
            {79 - FIRST, draw({"########", "##....##", "#......#", "#      #", "#      #",
                               "#oooooo#", "##oooo##", "########"})},
            {80 - FIRST, track_end},
            {81 - FIRST, track},
            {82 - FIRST, upside_down(track_end)},
            {83 - FIRST, spine_split},
            {84 - FIRST, upside_down(spine_split)},
            // The tab that tells an entry's page; it stands on the rule, and the text begins right
            // below
            {85 - FIRST, draw({"########", "########", "########", "########", "########",
                               "########", "        ", "        "})},
            {86 - FIRST, draw({"  ###   ", "  #  #  ", "  ###   ", "  #     ", "  #   # ",
                               "        ", "########", "########"})},
            {87 - FIRST, draw({"   #    ", "  ##    ", "   #    ", "   #    ", "  ###   ",
                               "        ", "########", "########"})},
            {88 - FIRST, draw({"  ##    ", " #  #   ", "   #    ", "  #     ", " ####   ",
                               "        ", "########", "########"})},
            {89 - FIRST, spine_end},
            {90 - FIRST, spine},
            {91 - FIRST, upside_down(spine_end)},
            // Number, feet and inches
            {92 - FIRST, draw({"########", " ## ####", "  # ####", "  # #   ", " #  # # ",
                               " ## # # ", " ## #   ", "########"})},
            {93 - FIRST, draw({"########", "########", "########", "########", "########",
                               "##  ####", "##  ####", "########"})},
            {94 - FIRST, draw({"###  ###", "##  ####", "## #####", "########", "########",
                               "########", "########", "########"})},
            {95 - FIRST, draw({"##  #  #", "#  #  ##", "# ## ###", "########", "########",
                               "########", "########", "########"})},
            {97 - FIRST, draw({"########", "########", "########", "########", "oooooooo",
                               "        ", "########", "########"})},
            {102 - FIRST, top},
            {103 - FIRST, inside},
            {104 - FIRST, upside_down(top)},
            {105 - FIRST, spine_alone},
            {106 - FIRST, spine_alone},
        },
        TILES, 1, 3);
}

/// Somebody lives in the well, and looks out while the index searches: up in five frames.
PixelBuffer well(int frame) {
    constexpr int RISE[] = {0, 3, 7, 9, 4};
    constexpr int WATER_LINE = 13, SIDE = 24;
    const PixelBuffer mole = draw({
        "     ######     ",
        "   ##oooooo##   ",
        "  #oooooooooo#  ",
        " #oooooooooooo# ",
        " #oo##oooo##oo# ",
        "#ooo# oooo #ooo#",
        "#oooooo##oooooo#",
        "#ooooo####ooooo#",
        "#ooo..o##o..ooo#",
        "#oooo......oooo#",
        "#oooooooooooooo#",
        "#oooooooooooooo#",
    });
    const PixelBuffer stones = draw({
        " ###################### ",
        "#......................#",
        "########################",
        " #....#......#.....#..# ",
        " #....#......#.....#..# ",
        " ###################### ",
        " #..#......#....#.....# ",
        " #..#......#....#.....# ",
        " ###################### ",
        " #.....#.....#.....#..# ",
        "  #################### ",
    });
    PixelBuffer picture(SIDE, SIDE);
    // Frame 0 puts the mole's top at row 13, level with the stones; frame 3 puts it at 13 - 9 = 4,
    // which leaves nine rows in sight.
    const int top = WATER_LINE - RISE[frame];
    picture.blit(mole, 4, top);
    // Drawn after the mole, since the stones have to hide whatever of it is below the rim.
    picture.blit(stones, 0, WATER_LINE);
    return picture;
}

PixelBuffer sprite_sheet() {
    constexpr int COLUMNS = 16, ROWS = 4;
    // The cursor's lower edge lies on the letters below it: no line is to be thicker than a pixel.
    const PixelBuffer side = draw({"o", "o", "o", "o", "o", "o", "o", "o"});
    const PixelBuffer corner = draw({"", "", "", "", "", "", "", " ooooooo"});
    const PixelBuffer edge = draw({"", "", "", "", "", "", "", "oooooooo"});
    const PixelBuffer end = draw({"", "", "", "", "", "", "", "ooooooo"});
    // Five frames of three tiles fill columns 0 to 14 of the upper three rows, which leaves tile
    // 15 for a piece of its own. The cursor's pieces start the fourth row at 48. The last piece is
    // number 54, so the writer keeps 55 of the sheet's 64 tiles.
    return sheet_of({{0, well(0)},
                     {3, well(1)},
                     {6, well(2)},
                     {9, well(3)},
                     {12, well(4)},
                     {15, draw({" ###### ", "#oooooo#", "#o....o#", "#o....o#", "#o....o#",
                                "#o....o#", "#oooooo#", " ###### "})},
                     {48, side},
                     {49, corner},
                     {50, edge},
                     {51, end},
                     {52, corner},
                     {53, edge},
                     {54, end}},
                    COLUMNS, ROWS, 0);
}

/// Stands for a creature that nobody has seen: a question mark, and grass that moves.
PixelBuffer question_mark() {
    constexpr int SIDE = 56, CENTRE = 28, TOP = 20, OUTER = 14, INNER = 6;
    PixelBuffer mark(SIDE, SIDE);
    // Tells by arithmetic alone whether a point belongs to the mark, so the outline test may also
    // ask about points outside the picture.
    const auto ink = [&](int x, int y) {
        const int across = x - CENTRE, down = y - TOP;
        const int distance = across * across + down * down;
        // A ring between the radii 6 and 14, without its lower left quarter, where down is above 0
        // and across below 0.
        const bool bow =
            distance <= OUTER * OUTER && distance >= INNER * INNER && (down <= 0 || across >= 0);
        // Hangs below the middle of the ring, nine pixels wide, from y = 26 to y = 37.
        const bool stem = std::abs(across) <= 4 && down >= INNER && down <= 17;
        const bool dot = across * across + (y - 46) * (y - 46) <= 25;
        return bow || stem || dot;
    };
    for (int y = 0; y < SIDE; ++y) {
        for (int x = 0; x < SIDE; ++x) {
            // Ink that touches a blank point on one of its four sides becomes outline. At (28, 6)
            // the distance is 14 * 14, just within the ring, and the point above is blank, so the
            // colour is 3; (28, 10) has ink all round and gets 2.
            const bool edge = !ink(x - 1, y) || !ink(x + 1, y) || !ink(x, y - 1) || !ink(x, y + 1);
            mark.set(x, y, static_cast<std::uint8_t>(!ink(x, y) ? 0 : edge ? 3 : 2));
        }
    }
    const PixelBuffer grass = draw({
        "  #       #   ",
        "  ##  #  ##   ",
        " #.# ## #.#  #",
        " #.##.# #.# ##",
        "#..#..##..##.#",
        "#..#..#...#..#",
    });
    // The tuft is 14 pixels wide, so four fit exactly into 56. It starts at row 50 and so overlaps
    // the lowest two rows of the dot, which ends at row 51.
    for (int x = 0; x < SIDE; x += grass.width) {
        mark.blit(grass, x, SIDE - grass.height);
    }
    return mark;
}

Bytes packed(const PixelBuffer& sheet, std::size_t tiles) {
    Bytes bytes = VellTiles::encode_tiles(sheet);
    // Has to happen before compression, while a tile still has a fixed size. A longer sheet loses
    // its last tiles; a shorter one would be filled up with zeros.
    bytes.resize(tiles * VellTiles::TILE_BYTES);
    return lz_encode(bytes);
}

} // namespace

void write_index_pictures(Gen2Kit& kit) {
    kit.place("@velldex.gfx", packed(window_sheet(), 58));
    kit.place("@velldex.drummock", packed(sprite_sheet(), 55));
    // These 7 x 7 tiles are stored column by column, unlike the two sheets above.
    kit.place("@velldex.question_mark",
              lz_encode(VellTiles::encode_tiles(question_mark(), VellTiles::TileOrder::COLUMNS)));
}

} // namespace tavrel
