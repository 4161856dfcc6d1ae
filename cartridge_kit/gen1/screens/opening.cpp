#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen1/screens/movie_parts.h"
#include "cartridge_kit/terminators.h"
#include "game/core/handheld.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen1Topics {

namespace {

constexpr int NEXT_ROW = 0x4E, BLANK = 0x7F;

/// Signs by their tiles. The title shows the first five, of which the last stands before the last
/// nine; what lies between is for the notice alone.
constexpr std::string_view SIGNS = "    cDBYTHFIRLGW   MOONCANOE";
constexpr std::size_t COPYRIGHT = 4;
constexpr const char* NOTICE[] = {"MADE BY THE FIRE", "IN ONE LONG WET", "WINTER AT HOME"};

} // namespace

PixelBuffer copyright_sign() {
    return draw({
        "  ####  ",
        " #    # ",
        "#  ### #",
        "# #    #",
        "# #    #",
        "#  ### #",
        " #    # ",
        "  ####  ",
    });
}

void write_notice(Gen1Kit& kit, const ScreenArt& art) {
    constexpr int FIRST_CODE = 96;
    PixelBuffer sheet((kit.third() ? 30 : 28) * TILE, TILE);
    for (std::size_t i = COPYRIGHT + 1; i < SIGNS.size(); ++i) {
        if (SIGNS[i] != ' ') {
            art.write(sheet, static_cast<int>(i) * TILE, 0, SIGNS.substr(i, 1));
        }
    }
    sheet.blit(copyright_sign(), COPYRIGHT * TILE, 0);
    kit.place("@copyright_tiles", VellTiles::encode_tiles(sheet));

    Bytes text;
    for (const std::string_view line : NOTICE) {
        for (const char letter : line) {
            // The first match counts, so a letter that stands more than once in SIGNS has one
            // code: O is found at 20 and becomes 96 + 20 = 116. The result goes straight into the
            // code, so a letter of NOTICE must occur in SIGNS after place 4.
            const std::size_t tile = SIGNS.find(letter, COPYRIGHT + 1);
            text.push_back(static_cast<std::uint8_t>(
                letter == ' ' ? BLANK : FIRST_CODE + static_cast<int>(tile)));
        }
        text.push_back(NEXT_ROW);
    }
    // The loop closes the last line with NEXT_ROW too; that byte becomes the end mark, so no empty
    // row follows.
    text.back() = END_OF_TEXT;
    kit.place("@copyright_text", std::move(text));
}

void write_splash(Gen1Kit& kit, const ScreenArt& art) {
    constexpr int LOGO_TILE = 128, STAR_TILE = 160, MIRRORED = 0x20, SECOND_SHADES = 0x10;
    constexpr int LOGO_COLUMNS = 8, LOGO_X = 56, LOGO_Y = 92;
    constexpr std::size_t LOGO_BYTES = 20 * 16;
    PixelBuffer logo(LOGO_COLUMNS * TILE, 2 * TILE);
    art.write(logo, 2 * TILE, 0, "MOON");
    art.write(logo, 12, TILE, "CANOE");
    KitBlock tiles(VellTiles::encode_tiles(logo));
    tiles.fill_to(LOGO_BYTES);
    kit.place("@splash_logo_tiles", std::move(tiles));

    KitBlock placed, shooting, small;
    for (int tile = 0; tile < 2 * LOGO_COLUMNS; ++tile) {
        // An object is y, x, tile and attributes. The division picks the row and the remainder the
        // column: tile 9 gives 92 + 8 = 100, 56 + 8 = 64 and tile 137.
        placed.add({LOGO_Y + tile / LOGO_COLUMNS * TILE, LOGO_X + tile % LOGO_COLUMNS * TILE,
                    LOGO_TILE + tile, 0});
    }
    kit.place("@splash_logo_oam", std::move(placed));
    // Four objects from two tiles: the right half at 168 is the left half at 160 with the flip bit
    // set, so the star has to be symmetric.
    shooting.add({0, 160, STAR_TILE, SECOND_SHADES, 0, 168, STAR_TILE, SECOND_SHADES | MIRRORED, 8,
                  160, STAR_TILE + 1, SECOND_SHADES, 8, 168, STAR_TILE + 1,
                  SECOND_SHADES | MIRRORED});
    kit.place("@splash_shooting_star_oam", std::move(shooting));
    small.add({0, 0, STAR_TILE + 2, SECOND_SHADES});
    kit.place("@splash_small_star_oam", std::move(small));
    kit.place("@splash_falling_star", VellTiles::encode_tiles(draw({
                                          "        ",
                                          "   #    ",
                                          "   #    ",
                                          " #####  ",
                                          "   #    ",
                                          "   #    ",
                                          "        ",
                                          "        ",
                                      })));

    // Where the small stars come from below the name, four at a time.
    constexpr int WAVES[4][4] = {
        {60, 78, 92, 110}, {66, 84, 100, 116}, {58, 74, 96, 112}, {70, 82, 104, 118}};
    // Pointers and waves are gathered apart and joined at the end, so that the table comes first.
    // A fifth pointer leads to the closing 0xFF, so the number after the last wave finds the end
    // mark instead of columns.
    KitBlock pointers, waves;
    for (int wave = 0; const auto& columns : WAVES) {
        const std::string label = "splash.wave." + std::to_string(wave++);
        pointers.add_near(label);
        waves.mark(label);
        for (const int column : columns) {
            waves.add({LOGO_Y + 2 * TILE, column});
        }
    }
    pointers.add_near("splash.waves.end");
    waves.mark("splash.waves.end");
    waves.add(0xFF);
    pointers.add(waves);
    kit.place("@splash_small_star_waves", std::move(pointers));
}

/// One stands on the background in three poses, the other hops about in front of it.
void write_fight(Gen1Kit& kit, const ScreenArt& art, std::vector<TileList>& lists) {
    constexpr int POSES = 3, FIRST_LIST = 3, SIDE = 7, TILES = 96, FIGHTER = 48;
    TileBook tiles(TILES);
    tiles.put(0, PixelBuffer(TILE, TILE));
    tiles.put(1, PixelBuffer(TILE, TILE, 3)); // the bars above and below
    for (int pose = 0; pose < POSES; ++pose) {
        // The creature stands one tile from the left and on the bottom edge, as 16 + 40 = 56.
        // Whole tiles as offsets keep a pose within 25 tiles, so three poses and the two tiles
        // above need at most 77 of the 96; the blank cells have to share tile 0.
        PixelBuffer picture(SIDE * TILE, SIDE * TILE);
        picture.blit(art.picture("CRACKLYNX", {40, 40}, pose), TILE, 2 * TILE);
        lists.push_back({FIRST_LIST + pose, SIDE, SIDE, tiles.lay(kit, picture)});
    }
    if (kit.third()) {
        return; // which only keeps the lists
    }
    kit.place("@intro_back_mon", tiles.bytes());
    Bytes fighter;
    for (int pose = 0; pose < POSES; ++pose) {
        PixelBuffer fox = mirrored(art.picture("KILNFOX", {FIGHTER, FIGHTER}, pose));
        for (std::uint8_t& shade : fox.pixels) { // both share their colours, and one is the redder
            // Swaps the two middle shades: 1 becomes 2 and 2 becomes 1, while 0 and 3 stay.
            shade = shade == 1 || shade == 2 ? 3 - shade : shade;
        }
        const Bytes picture =
            VellTiles::encode_tiles(solid(std::move(fox)), VellTiles::TileOrder::COLUMNS);
        fighter.insert(fighter.end(), picture.begin(), picture.end());
    }
    kit.place("@intro_front_mon", std::move(fighter));

    // Its hops, down and to the right: two to and fro, one back from a blow, two more, a crouch and
    // a leap.
    const std::vector<int> HOPS[] = {
        {0, 0, -2, 2, -1, 2, 1, 2, 2, 2},     {0, 0, -2, -2, -1, -2, 1, -2, 2, -2},
        {0, 0, -12, 6, -8, 6, 8, 6, 12, 6},   {0, 0, -8, -4, -4, -4, 4, -4, 8, -4},
        {0, 0, -8, 4, -4, 4, 4, 4, 8, 4},     {0, 0, 2, 0, 2, 0, 0, 0},
        {-8, -16, -7, -14, -6, -12, -4, -10},
    };
    KitBlock hops;
    for (const auto& hop : HOPS) {
        for (const int pixels : hop) {
            hops.add(pixels);
        }
        // The mark lets hops differ in length, so no step may have its value.
        hops.add(END_OF_TEXT);
    }
    kit.place("@intro_kessaran_anims", std::move(hops));
}

void write_title(Gen1Kit& kit, const ScreenArt& art) {
    constexpr Size LOGO{128, 56};
    PixelBuffer logo(LOGO.width, LOGO.height);
    logo.blit(art.creature_word("FENMOUTH", {LOGO.width, 48}), 0, 4);
    kit.place("@title_logo_tiles", VellTiles::encode_tiles(logo));
    // The edition's word: ten tiles on the first edition, eight in their middle on the second.
    constexpr int FIRST_CODE = 0x60;
    const bool first = kit.id() == "tarsel";
    const int tiles = first ? 10 : 8;
    PixelBuffer word(tiles * TILE, TILE);
    draw_letters(word, 6, 1, first ? "TARSEL EDITION" : "MIRAVO EDITION", 3);
    kit.place("@title_version_tiles", VellTiles::encode_tiles(word, VellTiles::TileOrder::ROWS, 1));
    KitBlock codes;
    for (int tile = 0; tile < tiles; ++tile) {
        // The codes run from 0x60 to 0x69 on the first edition and from 0x61 to 0x68 on the
        // second, which leaves out one cell at either end.
        codes.add(FIRST_CODE + (first ? 0 : 1) + tile);
    }
    codes.add(END_OF_TEXT);
    kit.place("@title_version_text", std::move(codes));

    // The player, down to his feet, with a ball in the place that the title lifts.
    constexpr Rect PLAYER{8, 0, 40, 56};
    constexpr int BALL = 10, COLUMNS = 5;
    const SketchBook people(kit, "people.sketch.txt");
    const Sketch* boy = people.find("BOY");
    // Without the sketch the player is an empty picture of the same size, so the block keeps its
    // length. Tile 10 in rows of five lies at x 0, y 16, where the middle of the ball's picture
    // goes.
    PixelBuffer player = boy ? cut(boy->front(PLAYER.height), PLAYER) : PixelBuffer(40, 56);
    player.blit(cut(art.scene("ball.0", {16, 16}), {4, 4, TILE, TILE}), BALL % COLUMNS * TILE,
                BALL / COLUMNS * TILE);
    kit.place("@title_player_tiles", VellTiles::encode_tiles(player));

    constexpr const char* GUESTS[] = {"HEDGELING", "KILNKIT",    "PUDDLEPUP", "CRUMBLET",
                                      "DOZEMOUSE", "NETTLEBUG",  "PEBBLET",   "FIZZCAT",
                                      "VANECROW",  "SHANTYCRAB", "LULLAMB",   "BLOTTLE",
                                      "GLOAMLET",  "TURNIPPER",  "KNITTEN",   "LANTERNEWT"};
    Bytes guests;
    for (const char* guest : GUESTS) {
        // An unknown species becomes 0 rather than being left out, so the list keeps its 16
        // entries.
        guests.push_back(static_cast<std::uint8_t>(kit.names.find("species", guest).value_or(0)));
    }
    kit.place("@title_mons", std::move(guests));
}

} // namespace tavrel::Gen1Topics
