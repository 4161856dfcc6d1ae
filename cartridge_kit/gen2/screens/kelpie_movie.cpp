#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen2/screens/movie_parts.h"
#include "game/core/handheld.h"

namespace tavrel {

namespace {

using Colours = std::array<int, 4>;
using Palettes = std::array<Colours, 16>; ///< eight for the background, eight for objects

constexpr int SHEET_COLUMNS = 16, MAP_SIDE = 32, SCREEN_COLUMNS = 20;

constexpr Colours NIGHT = {0x1861, 0x7F95, 0x6E2A, 0x0C20};  // the kelpie and all that is like it
constexpr Colours LETTER = {0x1861, 0x5EFF, 0x45FB, 0x0C20}; // letters that look on
constexpr Colours BLACK = {0, 0, 0, 0}, WHITE = {0x7FFF, 0x7FFF, 0x7FFF, 0x7FFF};

Palettes everywhere(const Colours& ground, const Colours& objects) {
    Palettes palettes;
    std::fill_n(palettes.begin(), 8, ground);
    std::fill_n(palettes.begin() + 8, 8, objects);
    return palettes;
}

/// A background of the movie: tiles and their palettes, as large as the screen's memory.
class Backdrop {
public:
    /// Shows a map that is so many tiles wide.
    void show(const Bytes& codes, int columns, int x, int y, int palette = 0, int add = 0) {
        for (int i = 0; const std::uint8_t code : codes) {
            const auto cell =
                static_cast<std::size_t>((y + i / columns) * MAP_SIDE + x + i % columns);
            map_.at(cell) = static_cast<std::uint8_t>(code + add);
            palettes_.at(cell) = static_cast<std::uint8_t>(palette);
            ++i;
        }
    }
    void add_to(MovieReel& reel) const {
        reel.add_packed(map_);
        reel.add_packed(palettes_);
    }

private:
    Bytes map_ = Bytes(MAP_SIDE * MAP_SIDE), palettes_ = Bytes(MAP_SIDE * MAP_SIDE);
};

/// The letters of the country's name, by their place in it. They show up one after another, first a
/// few large ones and then all.
struct Letters {
    TileBook tiles{128};
    std::vector<Bytes> maps;

    Letters(Gen2Kit& kit, const ScreenArt& art) {
        tiles.put(0, PixelBuffer(TILE, TILE));
        for (const char& letter : COUNTRY_NAME) {
            const int side = side_of(maps.size()) * TILE;
            maps.push_back(tiles.lay(kit, art.picture({&letter, 1}, {side, side})));
        }
    }
    static int side_of(std::size_t letter) { return letter < 3 ? 5 : 3; }

    void show(Backdrop& backdrop, std::size_t letter, int x, int y, int palette,
              int add = 0) const {
        backdrop.show(maps.at(letter), side_of(letter), x, y, palette, add);
    }
};

/// Hills that pass slowly, and a heath in front that passes faster; both go round without a seam.
void add_heath(Gen2Kit& kit, const ScreenArt& art, MovieReel& reel) {
    constexpr int FIRST_TUFT = 9, BANDS[] = {0, 12, 15, MAP_SIDE};
    TileBook tiles(128);
    tiles.put(FIRST_TUFT, art.scene("tuft.0", {16, 16}));
    const PixelBuffer heath = art.scene("heath", {256, 144});
    PixelBuffer whole(256, 256);
    whole.blit(heath, 0, 0);
    for (int x = 0; x < whole.width; x += 4 * TILE) {
        whole.blit(art.scene("tuft.0", {16, 16}), x, 128);
    }
    const Bytes map = tiles.lay(kit, whole);
    Backdrop backdrop;
    for (int band = 0; band < 3; ++band) {
        const auto first = BANDS[band] * MAP_SIDE, end = BANDS[band + 1] * MAP_SIDE;
        backdrop.show(Bytes(map.begin() + first, map.begin() + end), MAP_SIDE, 0, BANDS[band],
                      band + 1);
    }
    reel.add_packed(tiles.bytes());
    backdrop.add_to(reel);
    Palettes palettes = everywhere(NIGHT, NIGHT);
    palettes[1] = {0x2CA2, 0x5ED6, 0x3D25, 0x2483};               // sky and hills
    palettes[2] = palettes[3] = {0x1DE8, 0x1DE8, 0x1564, 0x0CE2}; // heath
    palettes[9] = {0x7FFF, 0x43B1, 0x1E27, 0x0842};               // the hedge pup
    palettes[10] = {0x7FFF, 0x7F2F, 0x5E09, 0x0842};              // the puddle pup
    reel.add_palettes(palettes);
}

void add_letters(const Letters& letters, const ScreenArt& art, MovieReel& reel) {
    reel.add_packed(letters.tiles.bytes());

    // What bursts from a letter: an arc on its way to the upper left, in three pictures.
    TileBook burst(16);
    burst.put(0, art.scene("arc.0", {TILE, TILE}));
    const PixelBuffer small = art.scene("arc.1", {16, 16}), large = art.scene("arc.2", {32, 32});
    for (int tile = 1; const auto& [x, y] : {Point{0, 8}, {0, 0}, {8, 0}}) {
        burst.put(tile++, cut(small, {x, y, TILE, TILE}));
    }
    for (int tile = 4;
         const auto& [x, y] : {Point{0, 24}, {0, 16}, {0, 8}, {8, 8}, {8, 0}, {16, 0}, {24, 0}}) {
        burst.put(tile++, cut(large, {x, y, TILE, TILE}));
    }
    reel.add_packed(burst.bytes());

    Backdrop one, two, all;
    letters.show(one, 0, 8, 6, 0);
    letters.show(two, 1, 11, 2, 0);
    letters.show(two, 2, 3, 10, 1);
    constexpr Point PLACES[] = {{1, 1}, {13, 3},  {7, 11}, {8, 2},
                                {2, 8}, {15, 13}, {9, 7},  {1, 13}};
    for (std::size_t letter = 0; letter < std::size(PLACES); ++letter) {
        letters.show(all, letter, PLACES[letter].x, PLACES[letter].y, static_cast<int>(letter));
    }
    one.add_to(reel);
    two.add_to(reel);
    all.add_to(reel);
    // The movie makes them glow out of the dark.
    reel.add_palettes(everywhere(BLACK, {0x0000, 0x7FFF, 0x7F32, 0x5DE6}));
}

/// The name at the end, a letter for each palette; the movie darkens them on white.
void add_name(Gen2Kit& kit, const ScreenArt& art, MovieReel& reel) {
    TileBook tiles(32);
    tiles.put(0, PixelBuffer(TILE, TILE));
    Backdrop backdrop;
    for (int i = 0; const char& letter : COUNTRY_NAME) {
        backdrop.show(tiles.lay(kit, art.picture({&letter, 1}, {16, 16})), 2, 2 + 2 * i, 8, i);
        ++i;
    }
    reel.add_packed(tiles.bytes());
    backdrop.add_to(reel);
    reel.add_palettes(everywhere(WHITE, WHITE));
}

/// Its eye, larger than the screen. The sheet's halves change places there.
void add_close_up(Gen2Kit& kit, const ScreenArt& art, MovieReel& reel) {
    constexpr int HALF = 128;
    TileBook tiles(256);
    Backdrop backdrop;
    backdrop.show(tiles.lay(kit, art.scene("eye", {256, 144})), MAP_SIDE, 0, 0, 0, HALF);
    reel.add_packed(tiles.bytes());
    backdrop.add_to(reel);
    reel.add_palettes(everywhere(NIGHT, NIGHT));
}

/// Two pictures that take turns, in the middle of the screen.
struct Mover {
    TileBook tiles{128};
    Backdrop backdrop;

    Mover(Gen2Kit& kit, const PixelBuffer& first, const PixelBuffer& second) {
        constexpr int TURN = 8;
        tiles.put(0, PixelBuffer(TILE, TILE));
        const int columns = first.width / TILE;
        backdrop.show(tiles.lay(kit, first, second, TURN), columns, (SCREEN_COLUMNS - columns) / 2,
                      6);
    }
};

void add_leap(Gen2Kit& kit, const ScreenArt& art, const Letters& letters, MovieReel& reel) {
    constexpr Size SIZE{64, 56};
    constexpr int SECOND_SHEET = 128;
    const Mover leap(kit, art.picture("BROOKELPIE", SIZE), art.picture("BROOKELPIE", SIZE, 1));
    const PixelBuffer seen = cut(art.sketch("BROOKELPIE").back(56), {0, 0, 56, 56});
    Mover away(kit, seen, mirrored(seen));
    struct Watcher {
        std::size_t letter;
        int x, y;
    };
    constexpr Watcher WATCHERS[] = {{3, 1, 1},  {4, 16, 1}, {5, 0, 7},
                                    {6, 17, 7}, {7, 1, 13}, {4, 16, 13}};
    for (int palette = 2; const auto& [letter, x, y] : WATCHERS) {
        letters.show(away.backdrop, letter, x, y, palette++, SECOND_SHEET);
    }
    reel.add_packed(leap.tiles.bytes());
    reel.add_packed(away.tiles.bytes());
    leap.backdrop.add_to(reel);
    away.backdrop.add_to(reel);
    Palettes palettes = everywhere(NIGHT, LETTER);
    std::fill_n(palettes.begin() + 2, 6, Colours{NIGHT[0], NIGHT[0], NIGHT[0], NIGHT[0]});
    reel.add_palettes(palettes);
}

/// A letter that unfolds: quarters of three flashes, then the letter itself.
void add_unfolding(const ScreenArt& art, MovieReel& reel) {
    constexpr Size SIZE{32, 40};
    constexpr std::string_view FIRST = COUNTRY_NAME.substr(0, 1);
    TileBook tiles(48);
    tiles.put(0, art.scene("flash.0", {8, 8}));
    tiles.put(1, art.scene("flash.1", {16, 8}));
    tiles.put(3, art.scene("flash.2", {8, 24}));
    tiles.put(8, solid(art.picture(FIRST, SIZE, 1)));
    tiles.put(28, solid(art.picture(FIRST, SIZE)));
    reel.add_packed(tiles.bytes());
}

} // namespace

void write_kelpie_movie(Gen2Kit& kit, const ScreenArt& art) {
    MovieReel reel;
    TileBook running(192), pups(128);
    for (int step = 0; const int place : {0, 8, 96, 104}) {
        running.put(place, running_kelpie(art, step++), SHEET_COLUMNS);
    }
    for (int move = 0; move < 3; ++move) {
        pups.put(5 * move, solid(art.picture("HEDGELING", {40, 40}, move)), SHEET_COLUMNS);
    }
    pups.put(80, solid(art.picture("PUDDLEPUP", {32, 32})));
    reel.add_packed(running.bytes());
    reel.add_packed(pups.bytes());
    add_heath(kit, art, reel);
    const Letters letters(kit, art);
    add_letters(letters, art, reel);
    add_name(kit, art, reel);
    add_close_up(kit, art, reel);
    add_leap(kit, art, letters, reel);
    add_unfolding(art, reel);
    for (const char* tuft : {"tuft.0", "tuft.1", "tuft.2"}) {
        TileBook tiles(4);
        tiles.put(0, art.scene(tuft, {16, 16}));
        reel.add(tiles.bytes());
    }
    reel.add(TileBook(1).bytes());
    kit.place("@intro_movie.section", std::move(reel.block));

    // From the letters' colours to white, and those colours themselves.
    MovieReel fade, own;
    std::array<Colours, 8> steps;
    for (int step = 0; step < 8; ++step) {
        for (std::size_t i = 0; i < 4; ++i) {
            int colour = 0;
            for (int shift = 0; shift < 15; shift += 5) {
                const int from = LETTER[i] >> shift & 31;
                colour |= (from + (31 - from) * step / 7) << shift;
            }
            steps[static_cast<std::size_t>(step)][i] = colour;
        }
    }
    fade.add_palettes(steps);
    own.add_palettes(std::array{LETTER, NIGHT});
    kit.place("@intro_movie.fade", std::move(fade.block));
    kit.place("@intro_movie.glyvane_pals", std::move(own.block));
}

} // namespace tavrel
