/*
 * Rebuilds one frame of the opening movie from a snapshot of video memory. picture() decodes the
 * palettes, draws the scrolled background cell by cell and then paints the objects over it, using
 * the background's shades and priority marks to decide what hides what. Objects come from
 * figures(), a fixed list of tile arrangements that the snapshot refers to by number. Tile sheets
 * are fetched by name through sheet(), which keeps them for later frames.
 */
#include "game/render/page/films/intro_movie_page.h"

#include <array>
#include <optional>

#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/render/page/films/scrolled_map.h"
#include "game/render/picture/object_painter.h"

namespace tavrel {

namespace {

constexpr int HIGH_TILE = 128, PALETTES = 8, COLOURS = 4;
constexpr int SCREEN_COLUMNS = 20, SCREEN_ROWS = 18;
constexpr int PALETTE_BITS = 7, FLIPPED_X = 32, FLIPPED_Y = 64,
              IN_FRONT = 128; ///< of a cell's look

// A figure's number is its position in this list, so the order must stay and new ones belong at
// the end. The runner has 0 to 3, the next four drawings 4 to 7, the arc 8 to 10, the unfolding
// letter 11 to 15 and the zigzag 16.
std::vector<Figure> make_figures() {
    constexpr std::string_view RUNNING[][6] = {
        {".....###", ".#######", "########", "#######.", "########", "##.....#"},
        {"....###.", ".######.", ".######.", "######..", "..####..", "...###.."},
        {"....##..", ".#######", "#######.", "######..", "..####..", "..####.."},
        {"........", ".#######", "########", "#######.", ".#####..", ".##.##.."}};
    std::vector<Figure> figures;
    // The grids are 8 x 6 tiles, so the offset of -32, -24 puts the figure's origin in their
    // middle.
    for (int step = 0; const int tile : {0, 8, 96, 104}) {
        figures.push_back(Figure(tile).add({-32, -24}, RUNNING[step++]));
    }
    // Three drawings of 5 x 5 tiles lie side by side in the sheet, hence first tiles five apart
    // and a step of a full sheet row between lines.
    for (const int zibbet : {0, 5, 10}) {
        figures.push_back(
            Figure(zibbet).add({-20, -20}, Size{5, 5}, 0, Figure::SHEET_COLUMNS, {.palette = 1}));
    }
    figures.push_back(Figure(80).add({-20, -16}, Size{4, 4}, 0, 4, {.palette = 2}));

    // An arc that bursts from a letter, growing.
    figures.push_back(Figure(0).add({{-4, -4}, 0}));
    figures.push_back(Figure(1).add({{-8, 0}, 0}).add({{-8, -8}, 1}).add({{0, -8}, 2}));
    // The three stages use consecutive tiles: one from 0, three from 1, seven from 4.
    Figure arc(4);
    for (int tile = 0;
         const Point at :
         {Point{-16, 8}, {-16, 0}, {-16, -8}, {-8, -8}, {-8, -16}, {0, -16}, {8, -16}}) {
        arc.add({at, tile++});
    }
    figures.push_back(arc);

    // A letter that unfolds from a flash.
    figures.push_back(Figure(0).add_mirrored({1, 1}, std::array{0}));
    figures.push_back(Figure(1).add_mirrored({2, 1}, std::array{0, 1}));
    figures.push_back(Figure(3).add_mirrored({1, 3}, std::array{0, 1, 2}));
    // Each letter has 4 x 5 = 20 tiles, so the second begins at 8 + 20 = 28.
    for (const int letter : {8, 28}) {
        figures.push_back(Figure(letter).add({-16, -20}, Size{4, 5}, 0, 4));
    }

    // What falls past the beast as it leaves: a zigzag across the screen.
    constexpr int ZIGZAG[] = {0, 8, 16, 24, 32, 24, 16, 8};
    Figure mask(128);
    // Twenty pieces, one to a column, from x = 8 to x = 160. The heights repeat after eight, so
    // piece 8 is back at 0.
    for (int i = 0; i < SCREEN_COLUMNS; ++i) {
        mask.add({{(i + 1) * TILE, ZIGZAG[i % 8]}, 0, {}, {.palette = 1, .behind = true}});
    }
    figures.push_back(mask);
    return figures;
}

} // namespace

std::span<const Figure> Gen2IntroMoviePage::figures() {
    // Built at the first call and kept, so the returned span stays valid.
    static const std::vector<Figure> FIGURES = make_figures();
    return FIGURES;
}

std::unique_ptr<Gen2IntroMoviePage> Gen2IntroMoviePage::from_data(const GameData& data) {
    return data.cinema().has_intro_movie()
               ? std::unique_ptr<Gen2IntroMoviePage>(new Gen2IntroMoviePage(data))
               : nullptr;
}

// Loads a sheet at its first use and keeps it under the name without the prefix. An empty name
// means that nothing is loaded and gives an empty strip.
TileStrip Gen2IntroMoviePage::sheet(std::string_view name) {
    if (name.empty()) {
        return {};
    }
    auto found = sheets_.find(name);
    if (found == sheets_.end()) {
        const std::string stored = std::string("intro_").append(name);
        found = sheets_.emplace(name, TileStrip(data_.pictures().tile_indices(stored))).first;
    }
    return found->second;
}

Picture Gen2IntroMoviePage::picture(const IntroMovieView& movie) {
    std::array<Palette, 2 * PALETTES> palettes;
    for (std::size_t i = 0; i < palettes.size(); ++i) {
        // Needs 16 x 4 = 64 colours, as subspan() does not check its range. Palette 8, the first
        // for objects, starts at colour 32.
        palettes[i] = palette_of(movie.colours.subspan(i * COLOURS, COLOURS));
    }
    const TileStrip low = sheet(movie.sheets.low), high = sheet(movie.sheets.high);
    const TileStrip overlay = sheet(movie.overlay.sheet);
    const auto replaced = [&](int tile) {
        return tile >= movie.overlay.first && tile < movie.overlay.first + movie.overlay.count;
    };

    ScrolledMap map;
    // A shorter map leaves the background undrawn; the objects are still painted.
    if (movie.map.size() >= ScrolledMap::CELLS) {
        map.draw(
            [&](Point at) {
                const auto cell = static_cast<std::size_t>(at.y * ScrolledMap::SIDE + at.x);
                // The two maps have different widths: cell (3, 2) is entry 67 of the map but 43 of
                // the screen's. This index is used only once by_screen has confirmed that the cell
                // lies on the screen.
                const auto on_screen = static_cast<std::size_t>(at.y * SCREEN_COLUMNS + at.x);
                const bool by_screen =
                    !movie.screen_map.empty() && at.x < SCREEN_COLUMNS && at.y < SCREEN_ROWS;
                const int tile = by_screen ? movie.screen_map[on_screen] : movie.map[cell];
                const int look = cell < movie.looks.size() ? movie.looks[cell] : 0;
                // A look of 163 is 128 + 32 + 3: in front, flipped sideways, palette 3.
                MapCell shown{.palette = look & PALETTE_BITS,
                              .flips = {(look & FLIPPED_X) != 0, (look & FLIPPED_Y) != 0},
                              .in_front = (look & IN_FRONT) != 0};
                // Replaced tiles are tested first, so an overlay wins over both sheets. Otherwise
                // tile 130 is tile 2 of the high sheet.
                if (replaced(tile)) {
                    shown.sheet = overlay;
                    shown.tile = tile - movie.overlay.first;
                } else if (tile >= HIGH_TILE) {
                    shown.sheet = high;
                    shown.tile = tile - HIGH_TILE;
                } else {
                    shown.sheet = low;
                    shown.tile = tile + movie.sheets.low_first;
                }
                return shown;
            },
            [&](int line) {
                // Lines may differ in their sideways scroll, but share the vertical one.
                return Point{on_line(movie.line_scrolls, line, movie.scroll_x), movie.scroll_y};
            },
            std::span(palettes).first(PALETTES));
    }

    // Has to follow the map's drawing, whose shades and front marks it consults for objects that
    // go behind.
    ObjectPainter painter(map.picture, map.shades, &map.front);
    for (const ScreenObject& object : objects_of(movie.figures, figures())) {
        TileStrip tiles =
            sheet(object.second_bank ? movie.sheets.second_bank : movie.sheets.objects);
        int tile = object.tile;
        // The overlay and the high sheet apply to the first bank alone. If no high sheet is named,
        // a tile from 128 on keeps its number in the ordinary object sheet.
        if (!object.second_bank && replaced(tile)) {
            tiles = overlay;
            tile -= movie.overlay.first;
        } else if (!object.second_bank && tile >= HIGH_TILE && !movie.sheets.high_objects.empty()) {
            tiles = sheet(movie.sheets.high_objects);
            tile -= HIGH_TILE;
        }
        // Object palettes follow the eight of the background, so a figure's palette 1 is entry 9.
        painter.draw(tiles, tile, object.at,
                     palettes[static_cast<std::size_t>(PALETTES + object.look.palette)],
                     object.flips, object.look.behind);
    }
    return map.picture;
}

} // namespace tavrel
