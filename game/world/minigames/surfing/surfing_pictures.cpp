/*
 * Sets up what the title, the race and the results show, and holds the writers of text and numbers
 * that the counting uses. Title and results are composed in cells, while the race is written
 * straight into the hardware's maps, with transfer off until draw_results turns it on again.
 * draw_course also starts course and rider afresh and fills the ripple. draw_results takes over
 * the rider's points, so it has to run before the lines are written.
 */
#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/reading.h"
#include "game/data/screens/cinema_data.h"
#include "game/data/screens/minigame_data.h"
#include "game/gen1/layout/surfing.h"
#include "game/import/cache/rom_cache.h"
#include "game/render/gen1/gen1_colors.h"
#include "game/world/minigames/surfing/surfing_game.h"

/// What stands on the screens of the surfing game.
namespace tavrel {
namespace {

constexpr int RIDER = 1, TITLE_RIDER = 12;
constexpr Point RIDER_AT = {88, SurfingCourse::FLAT};
constexpr int EMPTY = 255;

/// Where sheets lie among the hardware's tiles.
constexpr int TITLE_SHEET = 128, SEA_SHEET = 256, SPRITE_SHEET = 0;

/// Sprites that stay: the strength in four digits, the mark of progress, two clouds.
struct FixedSprites {
    int first, count, y, x, tile;
};
// Together the rows fill sprites 0 to 13. Their places are shared with the race: digits at 0 to 3,
// MARK at 4, clouds from FIRST_CLOUD to just before CLOUDS_END.
constexpr FixedSprites FIXED[] = {
    {0, 4, 151, 128, 1}, {4, 1, 150, 80, 0}, {5, 5, 20, 32, 5}, {10, 4, 32, 128, 10}};

/// The rest of the bar at the bottom, in map 1.
struct BarTile {
    Point cell;
    std::uint8_t tile;
};
constexpr BarTile BAR[] = {{{1, 0}, 21}, {{2, 0}, 22}, {{12, 1}, 27}, {{13, 1}, 28}};
// Of the picture's 144 lines this leaves 18: two full rows of map 1 and two lines of the third.
constexpr int BAR_LINE = 126;

constexpr CellMap::Frame RESULTS_FRAME = {.top_left = 59,
                                          .top = 64,
                                          .top_right = 60,
                                          .left = 63,
                                          .right = 63,
                                          .bottom_left = 61,
                                          .bottom = 64,
                                          .bottom_right = 62};

} // namespace

void SurfingGame::take_colors(std::string_view scene) {
    const Record& opening = data().cinema().opening();
    palettes_ = Gen1Colors::of_scene(opening, scene);
    const Record& all = record_of(opening, "attributes");
    // A scene without attributes keeps those loaded before, though its palettes change.
    if (has(all, scene)) {
        lcd.load_attributes(packed_bytes(value_of(all, scene)));
    }
}

void SurfingGame::write_tiles(std::string_view part, std::string_view name, Point at, int columns) {
    write_cells(at, columns, byte_list_of(record_of(record_, part), name));
}

void SurfingGame::draw_title() {
    clear_sprites();
    lcd.clear_oam();
    transfer = false;
    objects_.remove_all();
    load_sheet("surfing_gfx_3", TITLE_SHEET);
    objects_.spawn(TITLE_RIDER, RIDER_AT);
    cells = CellMap(EMPTY);
    const auto write = [this](std::string_view name, Point at, int columns) {
        write_tiles("tilemaps", name, at, columns);
    };
    write("beach_intro", {0, 6}, Gen1Layout::SURFING_BEACH_INTRO.width);
    write("title", {4, 0}, Gen1Layout::SURFING_TITLE_TILEMAP.width);
    // Clears room in the pictures just written, so it must come after them and before the two
    // texts, which start in its rows 7 and 9.
    cells.fill({3, 7, 15, 3}, EMPTY);
    write("use_control_pad", {3, 7}, Gen1Layout::SURFING_USE_CONTROL_PAD_TILES);
    write("to_surf_rad", {4, 9}, Gen1Layout::SURFING_TO_SURF_RAD_TILES);
    scroll_x = scroll_y = 0;
    window_y = WINDOW_OFF;
    take_colors("surfing");
}

void SurfingGame::draw_course() {
    constexpr int SEA_ROW = 6, ROWS_OF_SEA = 12;
    cells = CellMap(0);
    clear_sprites();
    lcd.clear_oam();
    transfer = false;
    objects_.remove_all();
    load_sheet("surfing_gfx_1", SEA_SHEET);
    load_sheet("surfing_gfx_2", SPRITE_SHEET);
    lcd.fill_map(0, 0);
    lcd.fill_map(1, 0);
    // Calm water in rows 6 to 17 over the whole width of the map, so there is sea before the
    // course brings its first slice.
    const Bytes sea(std::size_t{Gen1Lcd::MAP_SIDE} * ROWS_OF_SEA, SurfingCourse::WATER);
    lcd.write_map(0, {0, SEA_ROW}, Gen1Lcd::MAP_SIDE, ROWS_OF_SEA, sea);

    course_.begin();
    rider_.begin();
    objects_.spawn(RIDER, RIDER_AT);
    const std::vector<int> sways = numbers_of(record_, "ly_sine");
    // The list repeats down all 256 entries. An empty one is skipped, as the remainder would
    // divide by zero.
    for (std::size_t line = 0; line < ripple_.size() && !sways.empty(); ++line) {
        ripple_[line] = static_cast<std::uint8_t>(sways[line % sways.size()]);
    }
    ripples_ = true;
    scroll_x = scroll_y = 0;
    window_y = BAR_LINE;

    const Bytes tiles = byte_list_of(record_, "static_tiles");
    for (const FixedSprites& row : FIXED) {
        for (int i = 0; i < row.count; ++i) {
            const auto tile = static_cast<std::size_t>(row.tile + i);
            // The first row puts entries 1 to 4 of the list at x = 128, 136, 144 and 152;
            // advance_race then replaces them with digits. An index past the end of the list gives
            // tile 0.
            sprites[static_cast<std::size_t>(row.first + i)] = {
                .y = static_cast<std::uint8_t>(row.y),
                .x = static_cast<std::uint8_t>(row.x + TILE * i),
                .tile = tile < tiles.size() ? tiles[tile] : std::uint8_t{0}};
        }
    }
    const Bytes bar = byte_list_of(record_, "status_bar");
    lcd.write_map(1, {1, 1}, static_cast<int>(bar.size()), 1, bar);
    // Written after the bar, so these tiles win where both cover a cell.
    for (const auto& [cell, tile] : BAR) {
        lcd.write_map(1, cell, 1, 1, {&tile, 1});
    }
}

void SurfingGame::draw_results() {
    cells = CellMap(0);
    write_tiles("tilemaps", "beach_outro", {0, 6}, Gen1Layout::SURFING_BEACH_OUTRO.width);
    cells.frame({1, 1, 18, 9}, RESULTS_FRAME);
    // The inside spans rows 2 to 8: the three lines take rows 2, 4 and 6, and the text for a new
    // best score takes row 8.
    cells.fill({2, 2, 16, 7}, EMPTY);
    // The rider's speed is 0 since come_home, so move_clouds no longer shifts these blank sprites.
    std::fill(sprites.begin() + FIRST_CLOUD, sprites.begin() + CLOUDS_END, Gen1Lcd::Sprite());
    transfer = true;
    // A copy, because count_into_total uses it up while the rider keeps his own number.
    radness_ = rider_.radness();
}

void SurfingGame::write_line(int line) {
    struct Line {
        std::string_view name;
        int number;
    };
    // Read at the time of the call, so the lines have to be written before the counting takes
    // strength_ and radness_ down to 0. The line must be 0, 1 or 2.
    const Line lines[] = {{"hp_left", strength_}, {"radness", radness_}, {"total", total_}};
    const int row = 2 + 2 * line;
    write_tiles("texts", lines[line].name, {2, row}, COLUMNS);
    write_number(row, lines[line].number);
}

void SurfingGame::write_number(int row, int number) {
    constexpr std::uint8_t POINTS[] = {33, 37, 38};
    // From right to left and always four digits: 350 becomes 0350, in tiles 208, 211, 213 and 208.
    // Higher digits are lost.
    for (int column = 13; column >= 10; --column, number /= 10) {
        cells.set({column, row}, ZERO_TILE + number % 10);
    }
    cells.put({15, row}, POINTS);
}

} // namespace tavrel
