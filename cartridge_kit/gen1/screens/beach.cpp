/*
 * Draws and lays out the surfing game, which only the third edition has. Three books of tiles
 * collect the pictures: one for the title, one for what moves, and one for the course and the
 * results. Objects are drawn first, into the books of the title and of what moves; the screens
 * then add their letters and backgrounds, and a book's bytes are taken only after the last drawing
 * into it. Maps, texts and object tables refer to tiles by number, so the numbers chosen here have
 * to agree between the functions.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen1/screens/object_book.h"
#include "cartridge_kit/gen1/screens/sea.h"
#include "cartridge_kit/gen2/screens/screen_art.h"
#include "game/core/handheld.h"
#include "game/gen1/layout/surfing.h"
#include "game/import/codecs/vell_tiles.h"

/// The surfing game of the third edition.
namespace tavrel {

namespace {

using namespace Gen1Layout;

constexpr const char* COMPANION = "BROLLYFROG";
constexpr int EMPTY = 255; ///< the cell that stays white, on all of its screens

PixelBuffer plain(int shade) {
    return {TILE, TILE, static_cast<std::uint8_t>(shade)};
}

/// Water on one side of a line that rises to the right, and foam along it.
PixelBuffer slope(int foam) {
    PixelBuffer tile = plain(1);
    for (int y = 0; y < TILE; ++y) {
        // The line starts at the right edge in the top row and reaches the left edge in the bottom
        // row, so row 0 has one pixel of water and row 7 has eight.
        const int edge = TILE - 1 - y;
        tile.fill({edge, y, TILE - edge, 1}, 2);
        // The foam is cut to the water that the row has: with a foam of 3, the rows from the top
        // get 1, 2 and then 3 pixels.
        tile.fill({edge, y, std::min(foam, TILE - edge), 1}, 0);
    }
    return tile;
}

/// The rider on his board, turned against the clock.
PixelBuffer rider(const ScreenArt& art, double degrees) {
    constexpr int SIDE = 32;
    PixelBuffer upright(SIDE, SIDE), turned(SIDE, SIDE);
    for (int y = 22; y < 29; ++y) {
        // The board is seven rows high, and its ends are rounded by drawing in three pixels on the
        // outer rows and one on the rows next to them.
        const int edge = y == 22 || y == 28 ? 3 : y == 23 || y == 27 ? 1 : 0;
        upright.fill({edge, y, SIDE - 2 * edge, 1}, y == 22 || y == 28 ? 3 : 1);
        upright.set(edge, y, 3);
        upright.set(SIDE - 1 - edge, y, 3);
    }
    // Drawn after the board, so the companion's lowest rows cover its upper edge.
    overlay(upright, solid(art.picture(COMPANION, {24, 24})), 4, 1);
    // The middle lies between two pixels, at 15.5, so that a turn keeps the picture centred.
    const double turn = degrees * std::numbers::pi / 180, middle = (SIDE - 1) / 2.0;
    for (int y = 0; y < SIDE; ++y) {
        for (int x = 0; x < SIDE; ++x) {
            const double right = x - middle, down = y - middle;
            // Goes from each pixel of the result back to its source, which leaves no holes. At 90
            // degrees the right side is fetched from the bottom, which is a turn against the
            // clock.
            const Point from{static_cast<int>(std::lround(middle + right * std::cos(turn) -
                                                          down * std::sin(turn))),
                             static_cast<int>(std::lround(middle + right * std::sin(turn) +
                                                          down * std::cos(turn)))};
            // Corners of a slanted picture have their source outside the square and stay blank.
            if (upright.contains(from.x, from.y)) {
                turned.set(x, y, upright.at(from.x, from.y));
            }
        }
    }
    return turned;
}

PixelBuffer word(const ScreenArt& art, std::string_view text) {
    PixelBuffer picture(static_cast<int>(text.size()) * TILE, TILE);
    art.write(picture, 0, 0, text);
    return picture;
}

/// Sand below the sea, and a sky on which the game writes.
PixelBuffer beach(const ScreenArt& art, Size size) {
    // The size comes in tiles. Rows 0 to 3 are sky, waves run along rows 4 and 7 with plain water
    // between them, and sand begins at row 8.
    constexpr int SEA = 4 * TILE, SHORE = 7 * TILE, WAVES = 4 * TILE;
    PixelBuffer picture(size.width * TILE, size.height * TILE, 1);
    picture.fill({0, 0, picture.width, SEA}, 0);
    for (int x = 0; x < picture.width; x += WAVES) {
        picture.blit(art.tiles("waves"), {0, 0, WAVES, TILE}, x, SEA);
        picture.blit(art.tiles("waves"), {0, 0, WAVES, TILE}, x, SHORE);
    }
    picture.fill({0, SHORE + TILE, picture.width, picture.height - SHORE - TILE}, 0);
    // One grain in each tile, always at the same spot, so that all tiles of sand are alike.
    for (int x = 5; x < picture.width; x += TILE) {
        for (int y = SHORE + TILE + 3; y < picture.height; y += TILE) {
            picture.set(x, y, 2);
        }
    }
    return picture;
}

/// Texts of this game are numbers of tiles, each letter a tile of its own.
class TileLetters {
public:
    TileLetters(const ScreenArt& art, TileBook& tiles, int first_place, int first_tile)
        : art_(art), tiles_(tiles), next_(first_place), shift_(first_tile) {}

    // Gives one code for each character, spaces included, so the spaces at the end of a text count
    // towards its length.
    Bytes write(std::string_view text) {
        Bytes codes;
        for (const char letter : text) {
            auto known = places_.find(letter);
            // A letter gets a tile when it first appears, and later texts written by the same
            // object use that tile again.
            if (known == places_.end() && letter != ' ') {
                tiles_.put(next_, word(art_, {&letter, 1}));
                known = places_.emplace(letter, next_++).first;
            }
            // The space is tested first because it is never entered in the map, and there would be
            // nothing to look up.
            codes.push_back(
                static_cast<std::uint8_t>(letter == ' ' ? EMPTY : known->second + shift_));
        }
        return codes;
    }

private:
    const ScreenArt& art_;
    TileBook& tiles_;
    std::map<char, int> places_;
    int next_;
    const int shift_; ///< of what a screen calls the first of them
};

/// The screen before the race: the name of the game, the beach, and how it is played.
void place_title(Gen1Kit& kit, const ScreenArt& art, TileBook& tiles) {
    constexpr int FIRST_TILE = 128, LETTERS = 104;
    const auto map_of = [&](const PixelBuffer& picture) {
        Bytes map = tiles.lay(kit, picture);
        for (std::uint8_t& tile : map) {
            // The title counts its tiles from 128, so tile 5 of the book is 133 in a map. Only
            // tiles up to 127 fit into the byte.
            tile += FIRST_TILE;
        }
        return map;
    };
    // The two texts need twelve different letters, which take places 104 to 115 and so have the
    // codes 232 to 243.
    TileLetters letters(art, tiles, LETTERS, FIRST_TILE);
    kit.place("@surfing_use_control_pad", letters.write("TURN THE BOARD "));
    kit.place("@surfing_to_surf_rad", letters.write("IN MIDAIR    "));
    kit.place("@surfing_beach_intro", map_of(beach(art, SURFING_BEACH_INTRO)));
    PixelBuffer name(SURFING_TITLE_TILEMAP.width * TILE, SURFING_TITLE_TILEMAP.height * TILE);
    name.blit(art.creature_word("SURF", {name.width, 40}), 0, 4);
    kit.place("@surfing_title_tilemap", map_of(name));
    // Comes last, when the book holds the letters, both maps and the rider that was drawn into it
    // earlier.
    kit.place("@surfing_gfx_3", tiles.bytes());
}

/// What the course and the results are made of, apart from what moves.
void place_course(Gen1Kit& kit, const ScreenArt& art, TileBook& moving) {
    constexpr int HOUSE = 21, STRENGTH = 27, POINTS[] = {33, 37, 38}, FRAME = 59, TRACK = 23;
    TileBook tiles(SURFING_GFX_1_TILES);
    PixelBuffer water = plain(1);
    water.fill({1, 2, 3, 1}, 2);
    water.fill({5, 6, 2, 1}, 2);
    PixelBuffer face = plain(2);
    face.fill({0, 0, TILE, 2}, 0);
    // The tile numbers are those of Sea, whose tables are placed apart, so that both speak of the
    // same pictures.
    for (const auto& [tile, picture] : {std::pair<int, PixelBuffer>{Sea::SKY, plain(0)},
                                        {Sea::WATER, water},
                                        {Sea::BODY, plain(2)},
                                        {Sea::RISING, slope(1)},
                                        {Sea::FALLING, mirrored(slope(1))},
                                        {Sea::CREST, slope(3)},
                                        {Sea::FACE, face}}) {
        tiles.put(tile, picture);
    }
    // The way home, from the right to the left, and what the digits beside it mean.
    PixelBuffer track = plain(0), home = plain(0);
    track.fill({0, 4, TILE, 1}, 3);
    home.fill({1, 3, 6, 5}, 3);
    home.fill({3, 1, 2, 2}, 3);
    tiles.put(HOUSE, plain(0));
    tiles.put(HOUSE + 1, plain(0));
    tiles.put(TRACK, home);
    tiles.put(TRACK + 1, track);
    // The round brackets matter: they make a bar of that many tiles, all of them track, whose
    // first tile then becomes the house.
    Bytes bar(SURFING_STATUS_BAR_TILES, TRACK + 1);
    bar.front() = TRACK;
    kit.place("@surfing_status_bar", std::move(bar));
    tiles.put(STRENGTH, word(art, "HP"));
    for (std::size_t i = 0; i < std::size(POINTS); ++i) {
        tiles.put(POINTS[i], word(art, std::string_view("pts").substr(i, 1)));
    }
    // The frame of the results: its corners, the upright and the level line.
    const auto lines = [](std::initializer_list<Rect> strokes) {
        PixelBuffer tile = plain(0);
        for (const Rect& stroke : strokes) {
            tile.fill(stroke, 3);
        }
        return tile;
    };
    // All four strokes cover the same square of two pixels in the middle, so any two of them join
    // without a gap.
    constexpr Rect RIGHT{3, 3, 5, 2}, LEFT{0, 3, 5, 2}, DOWN{3, 3, 2, 5}, UP{3, 0, 2, 5};
    for (int tile = FRAME;
         const PixelBuffer& piece : {lines({RIGHT, DOWN}), lines({LEFT, DOWN}), lines({RIGHT, UP}),
                                     lines({LEFT, UP}), lines({UP, DOWN}), lines({LEFT, RIGHT})}) {
        tiles.put(tile++, piece);
    }
    kit.place("@surfing_beach_outro", tiles.lay(kit, beach(art, SURFING_BEACH_OUTRO)));
    // The bytes are taken after the beach is laid, since laying it adds tiles to this book.
    kit.place("@surfing_gfx_1", tiles.bytes());

    // The letters go into the book of what moves, right behind the digits at 208 to 217, and need
    // no shift there.
    constexpr int LETTERS = 218;
    TileLetters letters(art, moving, LETTERS, 0);
    kit.place("@surfing_hi_score_text", letters.write("THE BEST!"));
    kit.place("@surfing_hp_left_text", letters.write("HP LEFT"));
    kit.place("@surfing_radness_text", letters.write("TRICKS "));
    kit.place("@surfing_total_text", letters.write("TOTAL"));
}

/// White within a line, since objects have no colour for the sky.
PixelBuffer cloud(int width) {
    constexpr int MARGINS[] = {14, 10, 4, 3, 4}; // from its top row on
    PixelBuffer picture(width, TILE);
    for (int y = 0; y < std::ssize(MARGINS); ++y) {
        // A row's line runs from its own margin to that of the row above, which closes the
        // outline. In a cloud 40 wide the second row starts at 10 and is 4 long, up to the 14 of
        // the first.
        const int from = MARGINS[y], next = y == 0 ? width / 2 : MARGINS[y - 1];
        // The lowest row runs to the middle and closes the cloud from below. Elsewhere a line has
        // at least one pixel, even where the margin grows no smaller.
        const int line = y + 1 == std::ssize(MARGINS) ? width / 2 - from : std::max(1, next - from);
        picture.fill({from, y + 2, line, 1}, 3);
        picture.fill({width - from - line, y + 2, line, 1}, 3);
    }
    return picture;
}

/// Digits, the mark of progress and two clouds, in the order in which the game puts them up.
void place_fixed_objects(Gen1Kit& kit, const ScreenArt& art, TileBook& tiles) {
    constexpr int DIGITS = 208, STRENGTH[] = {6, 0, 0, 0}, CLOUDS[] = {5, 4};
    for (int digit = 0; digit < 10; ++digit) {
        tiles.put(DIGITS + digit, word(art, std::to_string(digit)));
    }
    PixelBuffer mark = plain(0);
    mark.fill({2, 2, 4, 4}, 3);
    Bytes fixed = tiles.lay(kit, mark);
    // The strength starts as 6000, which gives the codes 214, 208, 208 and 208.
    for (const int digit : STRENGTH) {
        fixed.push_back(static_cast<std::uint8_t>(DIGITS + digit));
    }
    for (const int length : CLOUDS) {
        const Bytes codes = tiles.lay(kit, cloud(length * TILE));
        fixed.insert(fixed.end(), codes.begin(), codes.end());
    }
    kit.place("@surfing_static_tiles", std::move(fixed));
}

/// Everybody and everything that moves, by the numbers that the game calls them.
void place_objects(Gen1Kit& kit, const ScreenArt& art, TileBook& course, TileBook& title) {
    // The numbers are fixed by the game, which is why 3 and 7 are left out and nothing may be
    // renumbered.
    enum {
        RIDER = 1,
        START,
        PLUS_50 = 4,
        PLUS_150,
        PLUS_350,
        PLUS_180 = 8,
        PLUS_500,
        SPRAY,
        OH_NO,
        TITLE_RIDER
    };
    enum { NOTHING, RIDES, SLIDES, BOUNCES, CROSSES };
    // Fourteen angles make a full turn. Half a turn is seven of them, so seven drawings are enough
    // and the others are the same ones upside down.
    constexpr int ANGLES = 14, LEVEL = 4, DIFFERENT = ANGLES / 2, LONG = 32;
    ObjectBook objects(kit, course);
    std::vector<int> turned;
    for (int angle = 0; angle < DIFFERENT; ++angle) {
        turned.push_back(objects.figure(rider(art, angle * 360.0 / ANGLES)));
    }
    const auto frame_for = [&](int frameset) {
        // Frameset 4 is the level rider. Frameset 1 gives angle 11, which is drawing 4 turned
        // round.
        const int angle = (frameset - LEVEL + ANGLES) % ANGLES;
        return ObjectBook::Frame{turned[static_cast<std::size_t>(angle % DIFFERENT)], LONG,
                                 angle < DIFFERENT ? ObjectBook::AS_IT_IS : ObjectBook::TURNED};
    };
    // Framesets are numbered as they are added. This one fills number 0, so that the loop can give
    // 1 to 14 their own numbers; adding another before it would shift them all.
    objects.frameset({frame_for(LEVEL)});
    for (int frameset = 1; frameset <= ANGLES; ++frameset) {
        objects.frameset({frame_for(frameset)});
    }
    const int cheers = objects.figure(solid(art.picture(COMPANION, {24, 24}, 1)));
    const int swims =
        objects.figure(cut(solid(art.picture(COMPANION, {24, 24})), {0, 0, 24, 2 * TILE}));
    objects.frameset({{cheers, LONG}});                               // at home
    objects.frameset({{swims, 8}, {swims, 8, ObjectBook::MIRRORED}}); // in the water

    // Makes a figure and a frameset for a text and hands back the frameset's number for the table
    // of kinds.
    const auto caption = [&](std::string_view text, ObjectBook::End end) {
        return objects.frameset({{objects.figure(word(art, text)), LONG}}, end);
    };
    PixelBuffer drops = plain(0);
    drops.set(1, 3, 3);
    drops.set(4, 1, 3);
    drops.set(6, 4, 3);
    const int drop = objects.figure(drops);
    const int go = objects.figure(word(art, "GO!"));
    // Each kind has its frameset and then the number of what moves it. The captions made here get
    // numbers behind those of the rider.
    objects.kinds = {
        {RIDER, {LEVEL, RIDES}},
        {START, {objects.frameset({{go, LONG}, {go, LONG}, {go, LONG}}, ObjectBook::GOES), SLIDES}},
        {PLUS_50, {caption("50", ObjectBook::GOES), NOTHING}},
        {PLUS_150, {caption("150", ObjectBook::GOES), NOTHING}},
        {PLUS_350, {caption("350", ObjectBook::GOES), NOTHING}},
        {PLUS_180, {caption("180", ObjectBook::GOES), NOTHING}},
        {PLUS_500, {caption("500", ObjectBook::GOES), NOTHING}},
        {SPRAY,
         {objects.frameset({{drop, 4}, {drop, 4, ObjectBook::MIRRORED}}, ObjectBook::GOES),
          NOTHING}},
        {OH_NO, {caption("OH NO!", ObjectBook::BEGINS_ANEW), BOUNCES}},
    };
    constexpr int TITLE_SHEET = 128;
    // From here on figures are drawn into the book of the title, so everything for the course has
    // to be done before.
    objects.draw_from(title, TITLE_SHEET);
    objects.kinds[TITLE_RIDER] = {objects.frameset({{objects.figure(rider(art, 0)), LONG}}),
                                  CROSSES};
    kit.place("beach.objects", objects.tables({"@surfing_spawn_states", SURFING_SPAWN_STATES},
                                              {"@surfing_frames", SURFING_FRAMESETS},
                                              {"@surfing_oam", SURFING_OAM_SETS}));
}

} // namespace

void Gen1Topics::write_beach(Gen1Kit& kit) {
    if (!kit.third()) {
        return;
    }
    constexpr int CALL = 0xCD, RET = 0xC9, TITLE_BLANK = 127;
    // The program knows both routines by how they begin.
    kit.place("@surfing_minigame", Bytes{CALL, 0, 0, RET});
    kit.place("@surfing_callbacks", Bytes{RET});
    kit.place("beach.sea", Sea::tables());

    const ScreenArt art(kit);
    TileBook course(SURFING_GFX_2_TILES), title(SURFING_GFX_3_TILES);
    course.put(EMPTY, plain(0));
    // Tile 127 has the code 255 on the title, the same as EMPTY, so spaces in its texts show this
    // blank.
    title.put(TITLE_BLANK, plain(0));
    // Must come before place_title, which takes the bytes of the title's book with the rider in
    // it.
    place_objects(kit, art, course, title);
    place_fixed_objects(kit, art, course);
    place_title(kit, art, title);
    place_course(kit, art, course);
    // Waits for place_course, which still adds the letters of the results to this book.
    kit.place("@surfing_gfx_2", course.bytes());

    KitBlock ripples, sine, tempos;
    for (int i = 0; i < SURFING_LY_SINE_BYTES; ++i) {
        // Rounding leaves only -1, 0 and 1: in each sixteen steps, 2 to 6 give 1, 10 to 14 give
        // -1, and the rest give 0.
        ripples.add(std::lround(std::sin(i * std::numbers::pi / 8)));
        sine.add_word(std::lround(256 * std::sin(i * std::numbers::pi / SURFING_SINE_WORDS)));
    }
    tempos.add_words({117, 112, 107, 102, 97}); // the faster the rider, the faster the song
    kit.place("@surfing_ly_sine", std::move(ripples));
    kit.place("@surfing_sine_words", std::move(sine));
    kit.place("@surfing_tempos", std::move(tempos));
}

} // namespace tavrel
