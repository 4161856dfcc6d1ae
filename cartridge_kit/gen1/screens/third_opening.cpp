/*
 * Makes the third edition's opening film and title screen. write_third_movie places the actors and
 * the scenery, each with a tile book of its own, and then the tables for speed bars, sine waves
 * and fades. write_third_title places the logo and the bubble, then the companion, then the
 * objects over its eyes, which are found by comparing two of its poses. Tiles with fixed numbers
 * go into a book before maps are laid, and a book's bytes are read out after the maps or figures
 * that add to it.
 */
#include <cmath>
#include <numbers>

#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen1/screens/movie_parts.h"
#include "cartridge_kit/gen1/screens/object_book.h"
#include "game/core/handheld.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/import/codecs/vell_tiles.h"

/// The opening of the third edition: its companion runs, surfs and flies.
namespace tavrel::Gen1Topics {

namespace {

using namespace Gen1Layout;

constexpr const char* COMPANION = "BROLLYFROG";
constexpr int SHEET_COLUMNS = 16;
constexpr Size SMALL{32, 32}, LARGE{40, 40};

/// A board five tiles long, and six balloons.
PixelBuffer surfboard() {
    PixelBuffer board(40, TILE);
    for (int x = 0; x < board.width; ++x) {
        const int edge = x < 4 || x >= board.width - 4 ? 2 : 1;
        for (int y = edge; y < 7 - edge; ++y) {
            board.set(x, y, y == edge || y == 6 - edge ? 3 : 1);
        }
    }
    return board;
}

PixelBuffer balloons() {
    const PixelBuffer light = draw({"  ####  ", " #oo..# ", "#o.....#", "#......#", "#......#",
                                    " #....# ", "  ####  ", "   ##   "}),
                      dark = draw({"  ####  ", " #..oo# ", "#.ooooo#", "#oooooo#", "#oooooo#",
                                   " #oooo# ", "  ####  ", "   ##   "});
    PixelBuffer row(6 * TILE, TILE);
    for (int x = 0; x < row.width; x += 2 * TILE) {
        row.blit(light, x, 0);
        row.blit(dark, x + TILE, 0);
    }
    return row;
}

/// Who runs, rides and flies, by the numbers that the movie calls them.
void place_actors(Gen1Kit& kit, const ScreenArt& art) {
    constexpr int FLY_BY = 144, TILES = OSTRIN_INTRO_GFX_2_TILES;
    enum {
        RUNS_FIRST = 1,
        RUNS_SECOND,
        RUNS_THIRD,
        SURFS = 5,
        RISES,
        JUMPS,
        SPEED_BAR,
        COMES_CLOSE,
        BOLT
    };
    enum { STAYS_THERE, FROM_RIGHT = 2, FROM_BELOW = 4, PASSES };
    TileBook tiles(TILES);
    tiles.put(0, PixelBuffer(TILE, TILE));
    // The tile rows of this picture lie 16 numbers apart: its six rows start at 144, 160 and so
    // on, and the last tile is 144 + 5 * 16 + 5 = 229.
    tiles.put(FLY_BY, solid(art.picture(COMPANION, {48, 48}, 1)), SHEET_COLUMNS);
    ObjectBook objects(kit, tiles);
    const PixelBuffer stands = solid(art.picture(COMPANION, SMALL)),
                      wags = solid(art.picture(COMPANION, SMALL, 1));
    // The second pose sits three pixels higher, so changing between the two makes the companion
    // bob.
    const int down = objects.figure(stands), up = objects.figure(wags, {0, -3});
    const int rides = objects.figure(stands, surfboard(), {0, 18}, {8, 14, 16, 18, 19});
    const int flies = objects.figure(solid(art.picture(COMPANION, LARGE)), balloons(), {0, -24},
                                     {18, 19, 20, 25, 26, 28});
    const int bar = objects.figure([] {
        PixelBuffer line(2 * TILE, TILE);
        line.fill({0, 3, line.width, 2}, 3);
        return line;
    }());
    const int spark = objects.figure(solid(art.scene("flash.0", {16, 16})));
    const int nothing = objects.figure(PixelBuffer(TILE, TILE));

    const int runs = objects.frameset({{down, 5}, {up, 5}}),
              runs_back = objects.frameset(
                  {{down, 5, ObjectBook::MIRRORED}, {up, 5, ObjectBook::MIRRORED}});
    objects.kinds = {
        {RUNS_FIRST, {runs, STAYS_THERE}},
        {RUNS_SECOND, {runs_back, STAYS_THERE}},
        {RUNS_THIRD, {objects.frameset({{down, 3}, {up, 3}}), STAYS_THERE}},
        {SURFS, {objects.frameset({{rides, 32}}), FROM_RIGHT}},
        {RISES, {objects.frameset({{flies, 32}}), FROM_BELOW}},
        {JUMPS, {objects.frameset({{up, 8}, {down, 4}}), STAYS_THERE}},
        {SPEED_BAR, {objects.frameset({{bar, 32}}), PASSES}},
        {COMES_CLOSE, {objects.frameset({{nothing, 40}, {spark, 4}}), STAYS_THERE}},
        {BOLT, {objects.frameset({{spark, 4}, {nothing, 4}}), STAYS_THERE}},
    };
    kit.place("movies.actors",
              objects.tables({"@ostrin_intro_spawn_states", OSTRIN_INTRO_SPAWN_STATES},
                             {"@ostrin_intro_frames", OSTRIN_INTRO_FRAMESETS},
                             {"@ostrin_intro_oam", OSTRIN_INTRO_OAM_SETS}));
    kit.place("@ostrin_intro_gfx_2", tiles.bytes());
}

/// Where it happens: bars above and below, the sea, a beach below clouds, and the companion's face.
void place_scenery(Gen1Kit& kit, const ScreenArt& art) {
    constexpr int BAR = 1, SKY = 2, BESIDE_FACE = 3, FACE = 4, SEA = 16, FOAM = 32, CLOUDS = 96;
    const auto plain = [](int shade) {
        return PixelBuffer(TILE, TILE, static_cast<std::uint8_t>(shade));
    };
    TileBook tiles(OSTRIN_INTRO_GFX_1_TILES);
    tiles.put(0, plain(0));
    tiles.put(BAR, plain(3));
    tiles.put(SKY, plain(1));
    tiles.put(BESIDE_FACE, plain(0)); // the close-up shows it to the left of the face
    tiles.put(SEA, plain(1));
    const PixelBuffer& waves = art.tiles("waves");
    tiles.put(FOAM, cut(waves, {0, 0, 2 * TILE, TILE}));
    PixelBuffer face(96, 64);
    face.blit(art.picture(COMPANION, {64, 64}), 16, 0);
    // Twelve tiles by eight, with rows 16 numbers apart: the face takes columns 4 to 15 of the
    // sheet, up to tile 127. The fixed tiles at 0 to 3, 16, 32 and 96 lie in the first four
    // columns, which it leaves alone.
    tiles.put(FACE, face, SHEET_COLUMNS);

    // Clouds drift in two pictures of four tiles.
    PixelBuffer clouds(8 * TILE, TILE, 1);
    // The second cloud stands three pixels further right within its picture: it starts at 32 + 4 +
    // 3 = 39, so 7 pixels in, against 4 in the first.
    for (int i = 0; i < 2; ++i) {
        clouds.fill({i * 32 + 4 + i * 3, 2, 18, 4}, 0);
        clouds.fill({i * 32 + 8 + i * 3, 1, 9, 1}, 0);
    }
    tiles.put(CLOUDS, cut(clouds, {0, 0, 4 * TILE, TILE}));
    kit.place("@ostrin_intro_clouds", VellTiles::encode_tiles(clouds));

    const auto place_map = [&](std::size_t map, const PixelBuffer& picture) {
        kit.place("@ostrin_intro_tilemap_" + std::to_string(map + 1), tiles.lay(kit, picture));
    };
    const auto picture_for = [](std::size_t map) {
        return PixelBuffer(OSTRIN_INTRO_TILEMAPS[map].width * TILE,
                           OSTRIN_INTRO_TILEMAPS[map].height * TILE, 1);
    };
    PixelBuffer land = picture_for(0); // the sea, from the horizon to the white sand
    const PixelBuffer foam = cut(waves, {0, 0, 2 * TILE, TILE});
    for (int x = 0; x < land.width; x += 2 * TILE) {
        land.blit(foam, x, 0);
        land.fill({x + 3, 2 * TILE + 4, 5, 1}, 2);
        land.fill({x + 10, 3 * TILE + 5, 4, 1}, 2);
        // The lower foam lies five tiles down, so this map must be at least six tiles high.
        land.blit(upside_down(foam), x, 5 * TILE);
    }
    place_map(0, land);
    PixelBuffer sky = picture_for(1);
    sky.blit(cut(clouds, {0, 0, 4 * TILE, TILE}), 0, TILE);
    place_map(1, sky);
    PixelBuffer island = picture_for(2);
    for (int y = 5; y < island.height; ++y) {
        island.fill({8 - y / 2, y, y / 2 * 2, 1}, 2);
    }
    place_map(2, island);
    kit.place("@ostrin_intro_gfx_1", tiles.bytes());
}

} // namespace

void write_third_movie(Gen1Kit& kit, const ScreenArt& art) {
    place_actors(kit, art);
    place_scenery(kit, art);
    KitBlock bars, sine, words;
    for (int bar = 0; bar < OSTRIN_INTRO_SPEED_BARS; ++bar) { // where they begin, and how fast
        // Remainders scatter the bars without chance: bar 0 is 8, 40, 4, bar 1 is 61, 54, 7 and
        // bar 3 is 167, 82, 8. The first number stays within 8 to 167 and the last within 4 to 8.
        bars.add({bar * 53 % 160 + 8, 40 + bar * 14, 4 + bar * 3 % 5});
    }
    for (int i = 0; i < OSTRIN_INTRO_SINE_BYTES; ++i) {
        // The bytes swing by 2 and repeat after 16 entries, the words by 256 and after 64: entry 4
        // is 2 in the one and 98 in the other. One count governs the length of both tables.
        sine.add(std::lround(2 * std::sin(i * std::numbers::pi / 8)));
        words.add_word(std::lround(256 * std::sin(i * std::numbers::pi / 32)));
    }
    kit.place("@ostrin_intro_speed_bars", std::move(bars));
    kit.place("@ostrin_intro_sine", std::move(sine));
    kit.place("@ostrin_intro_sine_words", std::move(words));
    kit.place("@ostrin_intro_pal_flash", Bytes{0xE4, 0x90, 0x40, 0x00, 0x40, 0x90, 0xE4, 0x90, 0x40,
                                               0x00, 0x40, 0x90, 0xE4, OSTRIN_INTRO_PAL_END});
    kit.place("@ostrin_intro_pal_fade",
              Bytes{0xE4, 0xE4, 0x90, 0x90, 0x40, 0x40, 0x00, OSTRIN_INTRO_PAL_END});
}

namespace {

/// The logo, which leaves room for the bubble that opens below it, and what the bubble says.
void place_name(Gen1Kit& kit, const ScreenArt& art) {
    constexpr int BUBBLE_TAIL = 100, LINES = 3;
    constexpr Size LOGO = TITLE_LOGO_TILEMAP, BUBBLE = TITLE_BUBBLE_TILEMAP;
    TileBook tiles(TITLE_LOGO_TILES_OSTRIN);
    PixelBuffer tail(2 * TILE, TILE);
    for (int y = 0; y < TILE - 1; ++y) {
        tail.set(5, y, 3);
        tail.set(12 - y, y, 3);
    }
    tiles.put(BUBBLE_TAIL, tail);
    PixelBuffer name(LOGO.width * TILE, LOGO.height * TILE);
    name.blit(art.creature_word("FENMOUTH", {name.width, LINES * TILE}), 0, 0);
    kit.place("@title_logo_tilemap", tiles.lay(kit, name));

    PixelBuffer bubble(BUBBLE.width * TILE, BUBBLE.height * TILE);
    // A box of shade 3 and a smaller one of shade 0 inside it leave an outline one pixel wide,
    // which ends on the bubble's last line.
    bubble.fill({1, 3, bubble.width - 2, bubble.height - 3}, 3);
    bubble.fill({2, 4, bubble.width - 4, bubble.height - 5}, 0);
    art.write(bubble, TILE, 2 * TILE, "CROAK");
    kit.place("@title_bubble_tilemap", tiles.lay(kit, bubble));
    kit.place("@title_logo_tiles", tiles.bytes());
}

/// Objects that cover the companion's eyes: four tiles while they are open, half open and shut. The
/// right one mirrors the left.
void place_eyes(Gen1Kit& kit, const PixelBuffer& open, const PixelBuffer& shut, Point corner) {
    constexpr int FIRST_TILE = 240, HALF = 4, SHUT = 8, MIRRORED = 0x20, SIDE = 2 * TILE;
    // The eyes are where the two poses differ: left and top mark the corner of the left one, right
    // the outer edge of the other. The poses must have one size and differ somewhere, or left and
    // top keep the picture's width and height.
    int left = open.width, right = 0, top = open.height;
    for (int y = 0; y < open.height; ++y) {
        for (int x = 0; x < open.width; ++x) {
            if (open.at(x, y) != shut.at(x, y)) {
                left = std::min(left, x);
                right = std::max(right, x);
                top = std::min(top, y);
            }
        }
    }
    constexpr int MARGIN = 5;
    const Rect eye{left - MARGIN, top - MARGIN, SIDE, SIDE};
    PixelBuffer lid(SIDE, SIDE); // a line over the pupil: objects have no colour for skin
    lid.fill({MARGIN - 2, MARGIN + 1, 6, 1}, 3);
    TileBook tiles(TITLE_ZUMBREL_OB_TILES);
    // Half open and shut share one lid. Tiles 0 to 3, for the open eyes, are not drawn.
    tiles.put(HALF, lid);
    tiles.put(SHUT, lid);
    kit.place("@title_zumbrel_ob", tiles.bytes());
    KitBlock objects;
    for (int i = 0; i < TITLE_EYES_SPRITES; ++i) {
        const bool other = i >= HALF;
        const int x = i % 2 * TILE;
        // Objects count from 16 lines above and 8 pixels left of the screen, hence the additions.
        // The left eye covers left - 5 to left + 10, the right one right - 10 to right + 5. There
        // column 0 goes to right - 2 and column 1 to right - 10: flipped tiles must also change
        // places.
        objects.add({corner.y + eye.y + i % HALF / 2 * TILE + 16,
                     corner.x + (other ? right + MARGIN + 1 - TILE - x : eye.x + x) + 8,
                     FIRST_TILE + i % HALF, other ? MIRRORED : 0});
    }
    kit.place("@title_eyes_oam", std::move(objects));
}

} // namespace

void write_third_title(Gen1Kit& kit, const ScreenArt& art) {
    constexpr int FIRST_TILE = 128, BLINKS = 2, BESIDE[] = {22, 29, 39, 49};
    constexpr Size MAP = TITLE_ZUMBREL_TILEMAP, SIZE{56, 56};
    constexpr Point SCREEN{4 * TILE, 8 * TILE}, PLACE{20, 16};
    place_name(kit, art);
    // Round brackets make this a count of zero bytes; braces would make a list of one value.
    kit.place("@title_logo_corner", Bytes(TITLE_LOGO_CORNER_TILES * VellTiles::TILE_BYTES));
    kit.place("@title_nine_tile", VellTiles::encode_tiles(copyright_sign()));

    const PixelBuffer companion = art.picture(COMPANION, SIZE);
    PixelBuffer picture(MAP.width * TILE, MAP.height * TILE);
    picture.blit(companion, PLACE.x, PLACE.y);
    TileBook tiles(TITLE_ZUMBREL_BG_TILES);
    // Claimed before the map is laid, so that the companion's tiles take other numbers.
    for (const int tile : BESIDE) { // the screen puts these to the right of it
        tiles.put(tile, PixelBuffer(TILE, TILE));
    }
    Bytes map = tiles.lay(kit, picture);
    for (std::uint8_t& tile : map) {
        // The book counts from 0 and the map from 128, so a book number must stay below 128 to fit
        // the byte.
        tile += FIRST_TILE;
    }
    kit.place("@title_zumbrel_tilemap", std::move(map));
    kit.place("@title_zumbrel_bg", tiles.bytes());
    // The corner is the map's place on the screen plus the picture's place in the map: 32 + 20 =
    // 52 and 64 + 16 = 80. Moving the companion through PLACE therefore moves its eyes too.
    place_eyes(kit, companion, art.picture(COMPANION, SIZE, BLINKS),
               {SCREEN.x + PLACE.x, SCREEN.y + PLACE.y});
}

} // namespace tavrel::Gen1Topics
