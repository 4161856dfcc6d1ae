/*
 * Builds the pictures of the bag screen and of the creature storage screen, with their palettes.
 * For the bag, the pocket signs are cut into tiles first and claim places in a shared sheet; the
 * field pattern and the button bar then go to places kept free for them, and only after that is
 * the sheet encoded. The sign numbers, the sheet and the satchel pictures form one block at fixed
 * distances. The third edition gets a second bag with its own palettes.
 */
#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen2/graphics/screen_pictures.h"
#include "game/core/handheld.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

// The one-row sheet is shared out by tile number: signs from 0 to 35, the field pattern at 36, the
// header from 40 to 59, and further sign tiles from 60 to 79.
constexpr int MENU_TILES = 80, FIELD = 36, HEADER = 40, HEADER_TILES = 20;

/// Each pocket has its name in large letters, on a sign of 5 x 3 tiles. Signs have most of their
/// tiles in common; what is new goes to the sheet's next free place.
class PocketSigns {
public:
    // Keeps a reference and draws into the caller's sheet, which must outlive this object and be
    // encoded only after the last sign.
    explicit PocketSigns(PixelBuffer& sheet) : sheet_(sheet) {}

    /// The tile numbers of a sign.
    Bytes add(std::string_view name) {
        // LETTER is the step from one letter to the next, including a gap of one pixel.
        constexpr int COLUMNS = 5, ROWS = 3, LETTER = 7;
        PixelBuffer sign = draw({
            "  ####################################  ",
            " #oooooooooooooooooooooooooooooooooooo# ",
            "#oooooooooooooooooooooooooooooooooooooo#",
            "#oooooooooooooooooooooooooooooooooooooo#",
        });
        PixelBuffer picture(COLUMNS * TILE, ROWS * TILE, 2);
        picture.blit(sign, 0, 0);
        // The same drawing closes the sign at the bottom, so both ends have the same rounded
        // corners.
        picture.blit(upside_down(sign), 0, ROWS * TILE - sign.height);
        for (int y = 2; y < ROWS * TILE - 2; ++y) {
            picture.set(0, y, 3);
            picture.set(COLUMNS * TILE - 1, y, 3);
        }
        // The last letter needs no gap, hence the - 1. "ITEMS" takes 5 * 7 - 1 = 34 of the 40
        // pixels and starts at x = 3; "TM" takes 13 and starts at 13.
        const int width = static_cast<int>(name.size()) * LETTER - 1;
        for (int x = (COLUMNS * TILE - width) / 2; const char letter : name) {
            // Letters are drawn singly, so that the step between them is set here.
            draw_letters(picture, x, 7, {&letter, 1}, 0, 2);
            x += LETTER;
        }

        Bytes numbers;
        for (int cell = 0; cell < COLUMNS * ROWS; ++cell) {
            PixelBuffer tile(TILE, TILE);
            // Cells run row by row: cell 7 is column 2 of row 1, cut out at pixel 16, 8.
            tile.blit(picture, {cell % COLUMNS * TILE, cell / COLUMNS * TILE, TILE, TILE}, 0, 0);
            numbers.push_back(static_cast<std::uint8_t>(number_of(tile)));
        }
        return numbers;
    }

private:
    // Gives the number of an equal tile if the sheet has one, so repeated edges and plain areas
    // cost nothing. Otherwise the tile is drawn at next_ and that number is returned.
    int number_of(const PixelBuffer& tile) {
        for (int number = 0; number < next_; ++number) {
            if (VellTiles::strip_tile(sheet_, number) == tile) {
                return number;
            }
        }
        // Jumps over the field pattern and the header. Signs therefore have 36 + 20 = 56 places,
        // and all their different tiles together must not exceed that.
        if (next_ == FIELD) {
            next_ = HEADER + HEADER_TILES;
        }
        sheet_.blit(tile, next_ * TILE, 0);
        return next_++;
    }

    PixelBuffer& sheet_;
    // The next free tile; the search in number_of() covers the numbers below it.
    int next_ = 0;
};

/// What the buttons do, in light letters on a dark bar.
PixelBuffer header() {
    constexpr int HALF = 80;
    PixelBuffer strip(HEADER_TILES * TILE, TILE, 3);
    const PixelBuffer left = draw({"## #", "#  #", "   #", "#  #", "## #"});
    const PixelBuffer up = draw({"## ##", "#   #", "     "});
    // Each half is 80 pixels, ten tiles: two arrows, then the word from the 20th pixel on.
    for (const int half : {0, HALF}) {
        draw_letters(strip, half + 20, 1, half == 0 ? "POCKET" : "ITEM", 0);
    }
    strip.blit(left, 5, 1);
    strip.blit(mirrored(left), 11, 1);
    strip.blit(up, HALF + 4, 2);
    strip.blit(upside_down(up), HALF + 11, 2);
    return strip;
}

/// A bag and, in front of it, what its open pocket holds. The second display shows 32 of these 40
/// columns, from the fifth on.
Bytes pocket_pictures(bool girl) {
    constexpr int WIDTH = 40, HEIGHT = 24;
    const PixelBuffer satchel = draw({
        "       ##########       ",
        "      #          #      ",
        "      # ######## #      ",
        "  ####################  ",
        " #oooooooooooooooooooo# ",
        " #oooooooooooooooooooo# ",
        " #oooooooooooooooooooo# ",
        " #oooooooo####oooooooo# ",
        " ########o#  #o######## ",
        " #      #o#  #o#      # ",
        " #oooooooo####oooooooo# ",
        " #oooooooooooooooooooo# ",
        " #ooo##############ooo# ",
        " #ooo#            #ooo# ",
        " #ooo#            #ooo# ",
        " #ooo##############ooo# ",
        " #oooooooooooooooooooo# ",
        "  ####################  ",
    });
    const PixelBuffer basket = draw({
        "       ##########       ",
        "     ##          ##     ",
        "    #  ##########  #    ",
        "   #  #          #  #   ",
        "   # #            # #   ",
        "   # #            # #   ",
        " ###################### ",
        "#oooooooooooooooooooooo#",
        "########################",
        " # oo  oo  oo  oo  oo # ",
        " # oo  oo  oo  oo  oo # ",
        " #o  oo  oo  oo  oo  o# ",
        " #o  oo  oo  oo  oo  o# ",
        "  #oo  oo  oo  oo  oo#  ",
        "  #oo  oo  oo  oo  oo#  ",
        "  #  oo  oo  oo  oo  #  ",
        "  #  oo  oo  oo  oo  #  ",
        "   ##################   ",
    });
    const PixelBuffer key = draw({
        "   ####     ",
        "  #oooo#    ",
        " #oo##oo#   ",
        " #oo##oo#   ",
        "  #oooo#    ",
        "   #oo#     ",
        "   #oo#     ",
        "   #oo###   ",
        "   #ooooo#  ",
        "   #oo###   ",
        "   #ooo#    ",
        "   ####     ",
    });
    const PixelBuffer bottle = draw({
        "    ####    ",
        "    #  #    ",
        "    ####    ",
        "   #    #   ",
        "  #      #  ",
        " #        # ",
        " #oooooooo# ",
        " #oooooooo# ",
        " #oo  oooo# ",
        " #oo  oooo# ",
        " #oooooooo# ",
        "  ########  ",
    });
    const PixelBuffer disc = draw({
        "    ####    ",
        "  ##    ##  ",
        " #  oooo  # ",
        " # o    o # ",
        "# o  ##  o #",
        "# o #  # o #",
        "# o #  # o #",
        "# o  ##  o #",
        " # o    o # ",
        " #  oooo  # ",
        "  ##    ##  ",
        "    ####    ",
    });
    const PixelBuffer ball = draw({
        "    ####    ",
        "  ##oooo##  ",
        " #oo  oooo# ",
        " #o oooooo# ",
        "#oooo##oooo#",
        "#####  #####",
        "#####  #####",
        "#    ##    #",
        " #        # ",
        " #        # ",
        "  ##    ##  ",
        "    ####    ",
    });
    Bytes tiles;
    // Each picture has 5 x 3 tiles, and the four follow each other in this order, which is not the
    // order of the pocket names.
    for (const PixelBuffer* thing : {&key, &bottle, &disc, &ball}) {
        PixelBuffer picture(WIDTH, HEIGHT);
        // The bag covers columns 4 to 27 and the thing 24 to 35, so together they just fill the 32
        // visible columns, 4 to 35. The thing comes second because it has to lie over the bag's
        // edge.
        picture.blit(girl ? basket : satchel, 4, 3);
        picture.blit(*thing, 24, 8);
        const Bytes pocket = VellTiles::encode_tiles(picture);
        tiles.insert(tiles.end(), pocket.begin(), pocket.end());
    }
    return tiles;
}

/// The frame round a chosen creature, and the two ends of the line that shows where one will go.
/// The third edition makes its frame of two pieces, which it turns about, the others of six. There
/// is little room between the frame and the name in it, above all below.
PixelBuffer pc_cursor(bool third) {
    const PixelBuffer arrow = draw({"        ", "        ", "##      ", "####    ", "########",
                                    "########", "####    ", "##      "});
    PixelBuffer strip(8 * TILE, TILE);
    if (third) {
        // Only the last two rows of tile 0 are drawn, and the side piece follows in tile 1; tiles
        // 2 to 5 stay blank.
        strip.blit(draw({"########", "oooooooo"}), 0, TILE - 2);
        strip.blit(draw({" #o     ", "#o      ", "#o      ", "#o      ", "#o      ", "#o      ",
                         "#o      ", "#o      "}),
                   TILE, 0);
    } else {
        // The upper half of the frame fills tiles 0 to 2, the lower half tiles 3 to 5.
        strip.blit(draw({"", "", " oooooooooooooooooooooo ", "o                      o",
                         "o                      o", "o                      o",
                         "o                      o", "o                      o"}),
                   0, 0);
        strip.blit(draw({"o                      o", "o                      o",
                         "o                      o", "o                      o",
                         "o                      o", "o                      o",
                         "o                      o", " oooooooooooooooooooooo "}),
                   3 * TILE, 0);
    }
    // Either way the arrows are tiles 6 and 7, which is why the strip has the same length for all
    // editions.
    strip.blit(arrow, 6 * TILE, 0);
    strip.blit(mirrored(arrow), 7 * TILE, 0);
    return strip;
}

} // namespace

void write_pack_pictures(Gen2Kit& kit) {
    constexpr std::size_t NAMES_BEFORE_SHEET = 309;
    PixelBuffer sheet(MENU_TILES * TILE, TILE);
    PocketSigns signs(sheet);
    KitBlock pack;
    for (const char* pocket : {"ITEMS", "BALLS", "KEYS", "TM"}) {
        // Each sign adds 15 tile numbers, so the four make 60. This also draws their tiles into
        // the sheet and so has to come before it is encoded.
        pack.add(signs.add(pocket));
    }
    sheet.blit(draw({"........", "........", "..o.....", "........", "........", "........",
                     "......o.", "........"}),
               FIELD * TILE, 0);
    sheet.blit(header(), HEADER * TILE, 0);

    // Pads the 60 numbers, so that the sheet begins at the same distance from the names however
    // many there are.
    pack.fill_to(NAMES_BEFORE_SHEET);
    pack.mark("@pack.menu_gfx");
    pack.add(VellTiles::encode_tiles(sheet));
    pack.add(pocket_pictures(false));
    kit.place("@pack.pocket_names", std::move(pack));

    // Text and frames, both halves of the header, the cursor, the signs, the bag
    KitBlock colours;
    // Six palettes of four words each, in the order given above.
    colours.add_words({0x7FFF, 0x7DEF, 0x7C00, 0x0000, 0x7FFF, 0x7DEF, 0x7C00, 0x0000,
                       0x7D7F, 0x7DEF, 0x7C00, 0x0000, 0x7FFF, 0x7DEF, 0x7C00, 0x001F,
                       0x7FFF, 0x7DEF, 0x001F, 0x0000, 0x7FFF, 0x1E67, 0x1E67, 0x0000});
    kit.place("@pack.palettes", std::move(colours));
    if (kit.third()) {
        KitBlock girls;
        // Must keep the order of the palettes above, since the same parts of the screen use them.
        girls.add_words({0x7FFF, 0x7DDF, 0x7CFF, 0x0000, 0x7FFF, 0x7DDF, 0x7CFF, 0x0000,
                         0x7DEF, 0x7DDF, 0x7CFF, 0x0000, 0x7FFF, 0x7DDF, 0x7CFF, 0x001F,
                         0x7FFF, 0x7DDF, 0x001F, 0x0000, 0x7FFF, 0x1E67, 0x1E67, 0x0000});
        kit.place("@pack.female_palettes", std::move(girls));
        // A place of its own, whereas the satchel pictures lie right behind the sheet.
        kit.place("@pack.female_gfx", pocket_pictures(true));
    }
}

void write_pc_pictures(Gen2Kit& kit) {
    KitBlock pc(lz_encode(VellTiles::encode_tiles(pc_cursor(kit.third()))));
    // Marks the end of the compressed cursor, so this label moves with its length; the four tiles
    // behind it are not compressed.
    pc.mark("@pc.mail_gfx");
    // The marks of mail and of items, and two arrows
    pc.add(VellTiles::encode_tiles(draw({
        "################                ",
        "#......##oooooo#  ###      ###  ",
        "##....##########  ####    ####  ",
        "#.#..#.##o#..#o#  #####  #####  ",
        "#..##..##o####o#  #####  #####  ",
        "#......##oooooo#  ####    ####  ",
        "#......##oooooo#  ###      ###  ",
        "################                ",
    })));
    kit.place("@pc.select_gfx", std::move(pc));

    KitBlock orange;
    orange.add_words({0x01FF, 0x0197, 0x00EF, 0x0000});
    kit.place("@pc.orange_palette", std::move(orange));
}

} // namespace tavrel
