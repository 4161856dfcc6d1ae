/*
 * Lists the figures of an opening movie and draws single moments of it. The constructor loads the
 * tile sheets of each cutscene and cuts up three species pictures, which picture() then only
 * reads. For a moment it draws the scrolled background from the movie's map first, because the
 * painter is given its shades, and then lays the figures' tiles over it. The starters' figures
 * carry tile numbers that picture() looks up in the cut pictures instead of the object sheet, so
 * both places share the constants below.
 */
#include "game/render/page/films/belvan_corrith_intro_page.h"

#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/render/page/films/scrolled_map.h"
#include "game/render/picture/object_painter.h"

namespace tavrel {

namespace {

constexpr int STARTERS[] = {152, 155, 158};
// Twenty-five tiles for each starter, numbered on from 16: 16 to 40, 41 to 65 and 66 to 90.
constexpr int STARTER_SIDE = 5, STARTER_TILES = STARTER_SIDE * STARTER_SIDE,
              FIRST_STARTER_TILE = 16;
constexpr int HIGH_TILES = 128;

// The place in this list is the number by which a PlacedFigure names its figure, so a new one in
// the middle would renumber those after it. The starters come last, as 24 to 26.
std::vector<Figure> make_figures() {
    constexpr ObjectLook SECOND{.palette = 1}, BEHIND{.behind = true};
    std::vector<Figure> figures;
    for (const int bubble : {76, 92}) {
        figures.push_back(Figure(bubble).add({-4, -4}, Size{1, 1}));
    }
    for (const int shellfish : {108, 110}) {
        figures.push_back(Figure(shellfish).add({-8, -8}, Size{2, 2}));
    }
    for (const int fish : {45, 77}) {
        figures.push_back(
            Figure(fish).add({-12, -8}, Size{3, 2}, 0, Figure::SHEET_COLUMNS, SECOND));
    }
    // The serpent, whose lower half is under water.
    constexpr std::string_view BODY[] = {"#####", "######", "######"};
    constexpr std::string_view LOW_BODY[] = {"#####", "######", ".#####"};
    constexpr std::string_view HEAD[] = {"###", "###", "####"},
                               HIGH_HEAD[] = {"####", "####", "#####"};
    constexpr int COLUMNS = Figure::SHEET_COLUMNS;
    // The head's three rows take sheet rows 0 to 2, so the body goes on at tile 48, three rows of
    // 16 further.
    figures.push_back(
        Figure(0).add({-24, -24}, HEAD).add({-24, 0}, BODY, 3 * COLUMNS, COLUMNS, BEHIND));
    figures.push_back(Figure(0)
                          .add({-24, -24}, Size{3, 2}, 13)
                          .add({-24, -8}, Size{4, 1}, 2 * COLUMNS)
                          .add({-24, 0}, BODY, 3 * COLUMNS, COLUMNS, BEHIND));
    figures.push_back(
        Figure(6).add({-24, -24}, HIGH_HEAD).add({-24, 0}, LOW_BODY, 3 * COLUMNS, COLUMNS, BEHIND));
    figures.push_back(Figure(12).add({-4, -8}, Size{1, 2}));
    figures.push_back(Figure(13).add({-4, -4}, Size{1, 1}));
    for (const int singer_or_mascot : {0, 4, 8, 64, 68, 72, 76}) {
        figures.push_back(Figure(singer_or_mascot).add({-16, -16}, Size{4, 4}));
    }
    for (const int tail : {128, 133, 138}) {
        Figure figure(tail);
        // These five tiles follow each other in the sheet, unlike the rectangles above, whose rows
        // lie 16 tiles apart.
        for (int tile = 0;
             const Point at : {Point{24, -16}, {32, -16}, {16, -8}, {24, -8}, {16, 0}}) {
            figure.add({at, tile++});
        }
        figures.push_back(figure);
    }
    figures.push_back(Figure(0).add_mirrored({1, 1}, std::array{0}));
    figures.push_back(Figure(1).add_mirrored({2, 2}, std::array{0, 1, 2, 3}));
    // The nine places of the quarter share seven tiles, and the four quarters make 36 objects.
    figures.push_back(Figure(9).add_mirrored({3, 3}, std::array{0, 1, 2, 3, 4, 5, 6, 5, 5}));
    for (std::size_t starter = 0; starter < std::size(STARTERS); ++starter) {
        Figure figure(FIRST_STARTER_TILE + static_cast<int>(starter) * STARTER_TILES);
        for (int tile = 0; tile < STARTER_TILES; ++tile) {
            // Counted down the columns, as in starter_tiles(): tile 7 is in column 1, row 2, so at
            // -12, -4.
            figure.add(
                {{-20 + tile / STARTER_SIDE * TILE, -20 + tile % STARTER_SIDE * TILE}, tile});
        }
        figures.push_back(figure);
    }
    return figures;
}

/// The tiles of a picture's upper left in one row, column by column.
PixelBuffer starter_tiles(const GameData& data, int species) {
    const PixelBuffer picture =
        data.pictures().picture_pixels(data.pictures().species_pic(species));
    PixelBuffer tiles(STARTER_TILES * TILE, TILE);
    for (int tile = 0; tile < STARTER_TILES; ++tile) {
        // Tile 7 is read at 8, 16 and written at 56, 0.
        tiles.blit(picture, {tile / STARTER_SIDE * TILE, tile % STARTER_SIDE * TILE, TILE, TILE},
                   tile * TILE, 0);
    }
    return tiles;
}

} // namespace

std::span<const Figure> Gen2BelvanCorrithIntroPage::figures() {
    // Built at the first call and then kept, so the span stays valid.
    static const std::vector<Figure> FIGURES = make_figures();
    return FIGURES;
}

std::unique_ptr<Gen2BelvanCorrithIntroPage> Gen2BelvanCorrithIntroPage::from_data(
    const GameData& data) {
    // The constructor is private and so out of reach for std::make_unique.
    return data.cinema().has_bc_intro()
               ? std::unique_ptr<Gen2BelvanCorrithIntroPage>(new Gen2BelvanCorrithIntroPage(data))
               : nullptr;
}

Gen2BelvanCorrithIntroPage::Gen2BelvanCorrithIntroPage(const GameData& data) {
    const auto sheet = [&](const char* name) {
        return TileStrip(data.pictures().tile_indices(name));
    };
    // In the order of Cutscene, which is the index; NONE has no tiles, and only FIRE has a high
    // sheet.
    sheets_ = {{{},
                {sheet("bc_intro_water1"), {}, sheet("bc_intro_water2")},
                {sheet("bc_intro_grass1"), {}, sheet("bc_intro_grass2")},
                {sheet("bc_intro_fire1"), sheet("bc_intro_fire2"), sheet("bc_intro_fire3")}}};
    std::ranges::transform(STARTERS, starters_.begin(),
                           [&](int species) { return starter_tiles(data, species); });
}

Picture Gen2BelvanCorrithIntroPage::picture(const BelvanCorrithIntroView& movie) const {
    const Sheets& sheets = sheets_[static_cast<std::size_t>(movie.cutscene)];
    ScrolledMap map;
    map.draw(
        [&](Point cell) -> MapCell {
            const int tile =
                movie.map[static_cast<std::size_t>(cell.y * ScrolledMap::SIDE + cell.x)];
            // Tile 130 is tile 2 of the high sheet.
            return tile < HIGH_TILES ? MapCell{sheets.low, tile}
                                     : MapCell{sheets.high, tile - HIGH_TILES};
        },
        [&](int line) {
            // Only the vertical scroll can change from line to line.
            return Point{movie.scroll_x, on_line(movie.line_scrolls, line, movie.scroll_y)};
        },
        std::array{palette_of(movie.background)});

    const std::array palettes = {palette_of(movie.objects[0]), palette_of(movie.objects[1])};
    ObjectPainter painter(map.picture, map.shades);
    for (const ScreenObject& object : objects_of(movie.figures, figures())) {
        // Tile 50 is 34 past the first: 34 / 25 gives the second starter, 34 % 25 its tile 9. In
        // the other cutscenes the same numbers mean the object sheet.
        const int starter = object.tile - FIRST_STARTER_TILE;
        const bool is_starter = movie.cutscene == BelvanCorrithIntroView::Cutscene::FIRE &&
                                starter >= 0 && starter < STARTER_TILES * std::ssize(starters_);
        const TileStrip sheet =
            is_starter
                ? TileStrip(starters_[static_cast<std::size_t>(starter / STARTER_TILES)].pixels)
                : sheets.objects;
        painter.draw(sheet, is_starter ? starter % STARTER_TILES : object.tile, object.at,
                     palettes[static_cast<std::size_t>(object.look.palette)], object.flips,
                     object.look.behind);
    }
    return map.picture;
}

} // namespace tavrel
