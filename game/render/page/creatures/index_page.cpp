/*
 * Draws the screens of the second-generation index: list, search results, entry, options, search
 * form, letters and the printer's status. All but the last fill a CellMap with codes, which draw()
 * turns into pixels, and screen() stacks page, portrait and sprites into a frame. The list and the
 * results also have a second map for the names, laid over a background that is shifted to the
 * left, so their portrait is shifted with it. The tile sheets are loaded once in the constructor,
 * and from_data() gives null if an essential one is absent.
 */
#include "game/render/page/creatures/index_page.h"

#include <algorithm>
#include <array>

#include "game/core/handheld.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/data/text/number_text.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/gen2/layout/graphics/sheets.h"
#include "game/render/menu/menu_page.h"
#include "game/render/page/films/diploma_page.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

// Palettes must have exactly this many colours, one for each pixel value from 0 to 3.
constexpr int COLORS = 4;
constexpr Size SCREEN{160, 144};

// Codes of the index's own sheet.
constexpr int SHEET = 49, BACKGROUND = 50, TITLE_START = 59, TITLE_END = 60;
constexpr int ARROW_LEFT = 61, ARROW_RIGHT = 62, WINDOW_JOINT = 63, WINDOW_JOINT_BOTTOM = 64;
constexpr int CAUGHT = 79, SPLIT_TOP = 83, SPLIT_BOTTOM = 84;
constexpr int PAGE_MARK_TOP = 85, PAGE_MARK = 86, PAGE_NUMBER = 87, NUMBER_SIGN = 92;
constexpr int SIDEBAR_TOP = 89, SIDEBAR = 90, SIDEBAR_BOTTOM = 91;
constexpr int FEET = 94, INCHES = 95, DIVIDER = 97, FOOTPRINT = 98;
constexpr int RESULTS_SPLIT_TOP = 105, RESULTS_SPLIT_BOTTOM = 106;
constexpr CellMap::Frame FRAME{51, 52, 53, 54, 55, 56, 57, 58};
constexpr auto SELECT_OPTION = std::to_array<std::uint8_t>({59, 72, 73, 74, 68, 69, 70, 71});
constexpr auto START_SEARCH = std::to_array<std::uint8_t>({60, 59, 65, 66, 67, 75, 76, 77, 78, 60});

/// The right edge of the window, with a scroll bar or without: top, middle and bottom.
struct Edge {
    int top, middle, bottom;
};
// The numbered list and the search results have no scroll bar and take the plain edge.
constexpr Edge SCROLL_BAR{80, 81, 82}, PLAIN_EDGE{102, 103, 104};

// Twelve columns are 96 pixels, so a window at 64 ends exactly at the screen's edge, 160. At 67
// its last three pixels fall outside.
constexpr int WINDOW_COLUMNS = 12, WINDOW_X = 64, NUMBERED_WINDOW_X = 67;
constexpr int BACKGROUND_SHIFT = 5; ///< pixels to the left, where a window lies over it
constexpr Rect PORTRAIT_BOX{0, 0, 9, 9};
constexpr Point PORTRAIT{8, 8};

// These are the blanks before each word of the entry's menu line, which starts at column 1. A
// change to that text has to be matched here.
constexpr int ENTRY_CURSOR_COLUMNS[] = {1, 6, 11, 15};
constexpr int OPTION_ROWS[] = {4, 6, 8, 10}, SEARCH_ROWS[] = {4, 6, 13, 15};

// Sprites.
constexpr int SCROLL_THUMB = 15, CURSOR_SIDE = 48, CURSOR_EDGE = 49, CURSOR_FIRST_EDGE = 52;
constexpr Point CREATURE{64, 72};
constexpr int CREATURE_SIDE = 3, SHEET_COLUMNS = 16;

// The cursor's code follows directly after the last letter form, so its tile comes from the same
// sheet as the letters.
constexpr int LETTER_CODE = Gen2Layout::GLYVANE_FONT_FIRST_TILE,
              LETTER_CURSOR = LETTER_CODE + Gen2Layout::GLYVANE_FORMS;

/// The ring of letters goes up on the left, along the top and down on the right. The cursor runs
/// round it.
Point letter_cell(int place) {
    // Place 0 is at {4, 11}, and the left side climbs to the corner {4, 3} at place 8. The top
    // runs to {14, 3} at place 18, and from there places go down again: 19 is at {14, 4}.
    return place <= 8    ? Point{4, 11 - place}
           : place <= 18 ? Point{place - 4, 3}
                         : Point{14, place - 15};
}
Point letter_cursor(int place) {
    // The cursor stands one cell outside its letter: left of it, above it or right of it. The
    // limits for x and y differ so that the corners get a diagonal cell: place 8 gives {3, 2} and
    // place 18 gives {15, 2}, while place 9 gives {5, 2}.
    return {place <= 8    ? 3
            : place <= 17 ? place - 4
                          : 15,
            place <= 7    ? 11 - place
            : place <= 18 ? 2
                          : place - 15};
}

/// White letters on black, as the index's own tiles are.
void invert(PixelBuffer& page, Point at) {
    for (int y = at.y; y < at.y + TILE; ++y) {
        for (int x = at.x; x < at.x + TILE; ++x) {
            // Not a full reversal of the shades: 3 becomes 0, and 0, 1 and 2 all become 3.
            page.set(x, y, page.at(x, y) == 3 ? 0 : 3);
        }
    }
}

// Builds the empty window: borders above and below, joints at column 5 and the given edge in the
// last column. The joints replace border cells, so they are set after the fills. There is no
// border on the left, where the window meets the background's sidebar.
CellMap window(int rows, const Edge& edge) {
    const int bottom = rows - 1, right = WINDOW_COLUMNS - 1;
    CellMap map(CellMap::BLANK, {WINDOW_COLUMNS, rows});
    map.fill({0, 0, right, 1}, FRAME.top);
    map.fill({0, bottom, right, 1}, FRAME.bottom);
    map.set({5, 0}, WINDOW_JOINT);
    map.set({5, bottom}, WINDOW_JOINT_BOTTOM);
    map.fill({right, 1, 1, rows - 2}, edge.middle);
    map.set({right, 0}, edge.top);
    map.set({right, bottom}, edge.bottom);
    return map;
}

} // namespace

/// The frame around a row of a list: of so many tiles on each side, with a gap between them.
struct Gen2IndexPage::CursorFrame {
    int tiles, left, right, down; ///< the last three in pixels
    // Differs only for a frame at the very top of the screen; the lower half uses the usual edge
    // regardless.
    int top_edge = CURSOR_EDGE;
};

Gen2IndexPage::Gen2IndexPage(const GameData& data, std::shared_ptr<const Gen2Font> font,
                             int frame_style)
    : data_(data),
      font_(std::move(font)),
      frame_style_(frame_style),
      sheet_(data.pictures().tile_indices("velldex")),
      footprints_(data.pictures().tile_indices("footprints")),
      sprites_(data.pictures().tile_indices("velldex_drummock")),
      letters_(data.pictures().tile_indices("glyvane_font")),
      colors_(data.palettes().velldex_palette("interface")),
      sprite_colors_(data.palettes().velldex_palette("cursor")),
      portrait_colors_(data.palettes().velldex_palette("question_mark")) {
    // Prepares the picture shown for species without one to show. If its tiles or its palette are
    // missing, unseen_ stays null and the frame simply has no portrait layer.
    constexpr int SIDE = Gen2PicImage::FRONTPIC_TILES;
    const TileStrip unseen(data.pictures().tile_indices("velldex_question_mark"));
    if (portrait_colors_.size() == COLORS && unseen.tiles > 0) {
        PixelBuffer box(SIDE * TILE, SIDE * TILE);
        for (int tile = 0; tile < SIDE * SIDE; ++tile) {
            // The tiles run down the columns: tile 1 lies below tile 0, and tile SIDE starts the
            // second column.
            unseen.draw(tile, box, pixels_of_cell({tile / SIDE, tile % SIDE}));
        }
        unseen_ = share(Gen2PicImage::from_indices(box, portrait_colors_));
    }
}

std::unique_ptr<Gen2IndexPage> Gen2IndexPage::from_data(const GameData& data, int frame_style) {
    auto font = Gen2Font::from_data(&data);
    if (!font) {
        return nullptr;
    }
    std::unique_ptr<Gen2IndexPage> page(new Gen2IndexPage(data, std::move(font), frame_style));
    // The letters and the picture for the unseen are not part of this test, so the page is built
    // even without them.
    const bool ready = page->sheet_.tiles > 0 && page->footprints_.tiles > 0 &&
                       page->sprites_.tiles > 0 && page->colors_.size() == COLORS &&
                       page->sprite_colors_.size() == COLORS;
    return ready ? std::move(page) : nullptr;
}

void Gen2IndexPage::text(CellMap& map, Point cell, std::string_view text) const {
    map.put(cell, font_->encode(text));
}

void Gen2IndexPage::title(CellMap& map, std::string_view label) const {
    const Bytes letters = font_->encode(label);
    map.set({0, 1}, TITLE_START);
    map.set({1, 1}, CellMap::BLANK);
    map.put({2, 1}, letters);
    // The end comes from the number of codes and not of characters. "OPTION" gives six codes in
    // columns 2 to 7, a blank at 8 and the end mark at 9.
    const int end = 2 + static_cast<int>(letters.size());
    map.set({end, 1}, CellMap::BLANK);
    map.set({end + 1, 1}, TITLE_END);
}

// The box takes rows 12 to 17 of the map, so it has to be called after whatever it should cover.
// Lines beyond the second are dropped.
void Gen2IndexPage::message(CellMap& map, std::string_view message) const {
    constexpr std::size_t LINES = 2;
    map.frame({0, 12, 20, 6}, FRAME);
    const auto lines = font_->lines(message);
    for (std::size_t i = 0; i < std::min(lines.size(), LINES); ++i) {
        text(map, {1, 14 + static_cast<int>(i)}, lines[i]);
    }
}

void Gen2IndexPage::portrait_box(CellMap& map) const {
    map.frame(PORTRAIT_BOX, FRAME);
    // The frame's right side is replaced by the sidebar that divides the panel from the window, so
    // the frame must be set first.
    map.set({8, 0}, SIDEBAR_TOP);
    map.fill({8, 1, 1, 7}, SIDEBAR);
    map.set({8, 8}, SPLIT_TOP);
}

void Gen2IndexPage::list(CellMap& map, std::span<const IndexRow> rows, bool numbered) const {
    int line = 2;
    for (const IndexRow& row : rows) {
        if (numbered) {
            // The number goes on the line above the name, so the first one is on row 1 and its
            // name on row 2.
            text(map, {0, line - 1}, padded_number(row.species, 3, '0'));
        }
        // The mark for a caught species depends on the seen flag too: a row that is caught but not
        // seen shows just the dashes.
        if (row.seen) {
            if (row.caught) {
                map.set({0, line}, CAUGHT);
            }
            text(map, {1, line}, data_.creatures().species(row.species).name);
        } else {
            text(map, {1, line}, "-----");
        }
        line += 2;
    }
}

PixelBuffer Gen2IndexPage::draw(const CellMap& map, const CodeTiles& own) const {
    PixelBuffer page(map.size().width * TILE, map.size().height * TILE);
    map.draw([&](int code, Point at) {
        // A screen's own tiles come first and so win over sheet tiles with the same code; the font
        // is the last resort. Sheet tiles leave early because they are already light on dark,
        // while own tiles and letters fall through to the inversion.
        if (!own.draw(code, page, at)) {
            if (sheet_.holds(code - SHEET)) {
                sheet_.draw(code - SHEET, page, at);
                return;
            }
            font_->draw_code(code, page, at);
        }
        invert(page, at);
    });
    return page;
}

PixelBuffer Gen2IndexPage::draw_with_window(const CellMap& map, const CellMap& window,
                                            int window_x) const {
    const PixelBuffer background = draw(map);
    PixelBuffer page(SCREEN.width, SCREEN.height);
    page.blit(background, -BACKGROUND_SHIFT, 0);
    // The second copy fills the strip of five pixels that the shift leaves open on the right with
    // the background's left edge, so it wraps round. The results need this: their window covers 11
    // rows, and the box below it spans the whole width.
    page.blit(background, SCREEN.width - BACKGROUND_SHIFT, 0);
    page.blit(draw(window), window_x, 0);
    return page;
}

void Gen2IndexPage::draw_cursor(PixelBuffer& into, const CursorFrame& frame, int row) const {
    constexpr int ROW_HEIGHT = 16, ROWS = 8, BOTTOM = 3 * TILE;
    // Eight rows fit on the screen, and a higher row wraps: row 9 with a down of 3 gives 3 + 16 *
    // 1 = 19.
    const int top = frame.down + ROW_HEIGHT * (row % ROWS);
    // The frame is one corner drawn four times, mirrored across, down or both.
    for (const bool down : {false, true}) {
        for (const bool right : {false, true}) {
            // Column and line count inward from the corner, so the right and lower halves subtract
            // them. With left 63, right 144 and four tiles, the left half stands at 63, 71, 79 and
            // 87, the right one at 144, 136, 128 and 120, and the gap lies between.
            const auto piece = [&](int tile, int column, int line) {
                const int x = column * TILE, y = line * TILE;
                blend_tile(
                    sprites_, tile, into,
                    {right ? frame.right - x : frame.left + x, top + (down ? BOTTOM - y : y)},
                    {right, down});
            };
            const int edge = down ? CURSOR_EDGE : frame.top_edge;
            for (int column = 0; column < frame.tiles; ++column) {
                // The first column takes the corner piece, the last the piece that ends the run,
                // and those between repeat the middle one: four tiles give edge, edge + 1, edge +
                // 1, edge + 2.
                piece(column == 0                 ? edge
                      : column == frame.tiles - 1 ? edge + 2
                                                  : edge + 1,
                      column, 0);
            }
            piece(CURSOR_SIDE, 0, 1);
        }
    }
}

SharedPicture Gen2IndexPage::portrait(const Portrait& of, const Palette& palette) const {
    // A letter form takes precedence over the species. With neither, the reference is empty and
    // unseen_ is returned; that has its own colours already, so the palette passed in has no
    // effect on it.
    const PictureRef picture = of.letter_form >= 0 ? data_.pictures().glyvane_pic(of.letter_form)
                               : of.species > 0    ? data_.pictures().species_pic(of.species)
                                                   : PictureRef();
    return picture ? boxed_portrait(data_, picture, palette) : unseen_;
}

ScreenFrame Gen2IndexPage::screen(const PixelBuffer& page, SharedPicture portrait,
                                  Point portrait_at, const PixelBuffer& sprites) const {
    ScreenFrame frame{.width = SCREEN.width, .height = SCREEN.height};
    frame.layers.push_back({share(Gen2PicImage::from_indices(page, colors_))});
    // Layers go from back to front, so the portrait covers the page and the sprites cover both. A
    // null portrait or a buffer of no width adds no layer.
    if (portrait) {
        frame.layers.push_back({std::move(portrait), static_cast<double>(portrait_at.x),
                                static_cast<double>(portrait_at.y)});
    }
    if (sprites.width > 0) {
        frame.layers.push_back({share(Gen2PicImage::from_indices(sprites, sprite_colors_, true))});
    }
    return frame;
}

ScreenFrame Gen2IndexPage::listing(const Listing& listing) const {
    // Numbered rows start a line earlier, so their frame has no offset downwards, and it reaches
    // further right to suit the window at 67.
    constexpr CursorFrame CURSOR{4, 63, 144, 3}, NUMBERED{5, 63, 150, 0},
        FIRST_NUMBERED{5, 63, 150, 0, CURSOR_FIRST_EDGE};
    constexpr int THUMB_X = 153, THUMB_Y = 4, THUMB_RANGE = 121;

    CellMap map(BACKGROUND);
    portrait_box(map);
    map.frame({0, 9, 9, 8}, FRAME);
    text(map, {1, 11}, "SEEN");
    text(map, {5, 12}, padded_number(listing.seen, 3));
    text(map, {1, 14}, "OWN");
    text(map, {5, 15}, padded_number(listing.caught, 3));
    map.put({1, 17}, SELECT_OPTION);
    map.set({8, 9}, SPLIT_BOTTOM);
    map.fill({8, 10, 1, 6}, SIDEBAR);
    map.set({8, 16}, SIDEBAR_BOTTOM);

    CellMap names(BACKGROUND, {WINDOW_COLUMNS, CellMap::ROWS});
    const CellMap framed = window(CellMap::ROWS - 1, listing.numbered ? PLAIN_EDGE : SCROLL_BAR);
    // The window is one row shorter than the map; copying it in leaves the bottom row as
    // background for the line about starting and searching. The names must be written after this,
    // or the blank cells would wipe them out.
    for (int y = 0; y < framed.size().height; ++y) {
        for (int x = 0; x < WINDOW_COLUMNS; ++x) {
            names.set({x, y}, framed.at({x, y}));
        }
    }
    names.put({0, 17}, START_SEARCH);
    list(names, listing.rows, listing.numbered);

    PixelBuffer sprites(SCREEN.width, SCREEN.height);
    if (listing.cursor >= 0) {
        draw_cursor(sprites,
                    !listing.numbered     ? CURSOR
                    : listing.cursor == 0 ? FIRST_NUMBERED
                                          : NUMBERED,
                    listing.cursor);
        // An empty list has no thumb, which also keeps the division below from dividing by zero.
        if (!listing.numbered && listing.end > 0) {
            // Whole-number division would never reach the end: of 251 entries, the last would give
            // 121 * 250 / 251 = 120. It is therefore set to 121 outright, while position 125 gives
            // 60 and puts the thumb at y = 64.
            const int way = listing.position == listing.end - 1
                                ? THUMB_RANGE
                                : THUMB_RANGE * listing.position / listing.end;
            blend_tile(sprites_, SCROLL_THUMB, sprites, {THUMB_X, THUMB_Y + way});
        }
    }
    return screen(draw_with_window(map, names, listing.numbered ? NUMBERED_WINDOW_X : WINDOW_X),
                  portrait(listing.portrait, portrait_colors_),
                  {PORTRAIT.x - BACKGROUND_SHIFT, PORTRAIT.y}, sprites);
}

ScreenFrame Gen2IndexPage::results(const Results& results) const {
    constexpr CursorFrame CURSOR{5, 63, 150, 3};
    constexpr int WINDOW_ROWS = 11;
    constexpr std::size_t TYPES_BEFORE_FOUND = 8;

    CellMap map(BACKGROUND);
    portrait_box(map);
    map.set({8, 9}, RESULTS_SPLIT_TOP);
    map.set({8, 10}, RESULTS_SPLIT_BOTTOM);
    map.frame({0, 11, 20, 7}, FRAME);
    text(map, {1, 12}, "SEARCH RESULTS");
    text(map, {1, 13}, "  TYPE");
    text(map, {1, 14}, results.types);
    // Two types take the whole line.
    const bool fits = font_->encode(results.types).size() <= TYPES_BEFORE_FOUND;
    text(map, fits ? Point{9, 14} : Point{5, 16}, "FOUND!");
    text(map, {1, 16}, padded_number(results.found, 3));

    CellMap names = window(WINDOW_ROWS, PLAIN_EDGE);
    list(names, results.rows, false);
    PixelBuffer sprites(SCREEN.width, SCREEN.height);
    if (results.cursor >= 0) {
        draw_cursor(sprites, CURSOR, results.cursor);
    }
    return screen(draw_with_window(map, names, NUMBERED_WINDOW_X),
                  portrait(results.portrait, portrait_colors_),
                  {PORTRAIT.x - BACKGROUND_SHIFT, PORTRAIT.y}, sprites);
}

ScreenFrame Gen2IndexPage::entry(const Entry& entry) const {
    const Species& species = data_.creatures().species(entry.species);
    const DexEntry& told = species.dex ? *species.dex : DexEntry();

    CellMap map(BACKGROUND);
    map.frame({0, 0, 20, 17}, FRAME);
    // Takes the right side off the frame again, so that the page looks open towards that edge.
    map.set({19, 0}, FRAME.top);
    map.fill({19, 1, 1, 15}, CellMap::BLANK);
    map.set({19, 16}, FRAME.bottom);
    map.fill({1, 10, 19, 1}, DIVIDER);
    map.set({0, 17}, TITLE_START);
    map.fill({1, 17, 18, 1}, CellMap::BLANK);
    if (entry.menu) {
        text(map, {1, 17}, " PAGE AREA CRY PRNT");
        if (entry.cursor >= 0 && entry.cursor < std::ssize(ENTRY_CURSOR_COLUMNS)) {
            map.set({ENTRY_CURSOR_COLUMNS[entry.cursor], 17}, Gen2MenuPage::CURSOR_CODE);
        }
    }
    text(map, {9, 3}, species.name);
    text(map, {9, 5}, told.category);
    map.set({2, 8}, NUMBER_SIGN);
    map.set({3, 8}, NUMBER_SIGN + 1);
    text(map, {4, 8}, padded_number(entry.species, 3, '0'));
    // These codes have no picture until the footprint's tiles are attached to them further down,
    // starting from the same first code.
    map.count_up({18, 1, 2, 2}, FOOTPRINT);

    text(map, {9, 7}, entry.caught ? "HT" : "HT  ?");
    text(map, {9, 9}, entry.caught ? "WT      lb" : "WT   ???lb");
    text(map, {15, 7}, entry.caught ? padded_number(told.height % 100, 2, '0') : "??");
    map.set({14, 7}, FEET);
    map.set({17, 7}, INCHES);
    if (entry.caught) {
        text(map, {12, 7}, padded_number(told.height / 100, 2));
        // Weight is kept in tenths, so 1523 becomes 152, a point and 3, filling columns 11 to 16
        // of the gap left in the line above. Height splits at the hundreds into feet and inches.
        text(map, {11, 9},
             padded_number(told.weight / 10, 4) + "." + std::to_string(told.weight % 10));
        map.fill({1, 9, 2, 1}, PAGE_MARK_TOP);
        map.set({1, 10}, PAGE_MARK);
        // Pages count from 0, and there are codes for two of them: 87 and 88. The next code, 89,
        // is already the top of the sidebar, so entry.page must be 0 or 1.
        map.set({2, 10}, PAGE_NUMBER + entry.page);
        for (int y = 11; const std::string& line : index_text(*font_, told, entry.page, 5)) {
            text(map, {2, y++}, line);
        }
    }

    CodeTiles footprint;
    for (int code = FOOTPRINT; const int tile : data_.pictures().footprint_tiles(entry.species)) {
        footprint.add(code++, footprints_, tile, 1);
    }
    // Nothing is shifted here, unlike in the list, so the portrait stands at its full offset of 8
    // pixels.
    return screen(
        draw(map, footprint),
        portrait({entry.species, entry.letter_form}, data_.creatures().palette(entry.species)),
        PORTRAIT);
}

ScreenFrame Gen2IndexPage::options(std::span<const std::string> modes, int cursor,
                                   std::string_view description) const {
    CellMap map(BACKGROUND);
    title(map, "OPTION");
    map.frame({0, 2, 20, 10}, FRAME);
    // There are four rows to put modes on; any more are left out, which also keeps the index into
    // OPTION_ROWS in range.
    const auto shown = modes.first(std::min(modes.size(), std::size(OPTION_ROWS)));
    int column = 3; // or further left, where the frame would cut off a long one
    for (const std::string& mode : shown) {
        // All modes share one column, set by the longest. Sixteen cells still fit from column 3 up
        // to 18, just inside the frame; seventeen move the whole list to column 2.
        column = std::min(column, CellMap::COLUMNS - 1 - font_->cells_of(mode));
    }
    for (int i = 0; const std::string& mode : shown) {
        text(map, {column, OPTION_ROWS[i]}, mode);
        if (i == cursor) {
            map.set({column - 1, OPTION_ROWS[i]}, Gen2MenuPage::CURSOR_CODE);
        }
        ++i;
    }
    message(map, description);
    return screen(draw(map));
}

ScreenFrame Gen2IndexPage::search(const Search& search) const {
    constexpr std::size_t TYPE_CELLS = 8;
    CellMap map(BACKGROUND);
    title(map, "SEARCH");
    map.frame({0, 2, 20, 16}, FRAME);
    for (int i = 0; i < 2; ++i) {
        const int row = SEARCH_ROWS[i];
        const Bytes type = font_->encode(search.types[i].empty() ? "----" : search.types[i]);
        // Centres the name in the eight cells between the arrows: "----" gets a margin of 2 and
        // starts at column 11. The min matters because the sizes are unsigned, and a longer name
        // would make the difference wrap to a huge number.
        const auto margin = (TYPE_CELLS - std::min(type.size(), TYPE_CELLS)) / 2;
        text(map, {3, row}, i == 0 ? "TYPE1" : "TYPE2");
        map.set({8, row}, ARROW_LEFT);
        map.put({9 + static_cast<int>(margin), row}, type);
        map.set({17, row}, ARROW_RIGHT);
    }
    text(map, {3, SEARCH_ROWS[2]}, "BEGIN SEARCH!!");
    text(map, {3, SEARCH_ROWS[3]}, "CANCEL");
    if (search.cursor >= 0 && search.cursor < std::ssize(SEARCH_ROWS)) {
        map.set({2, SEARCH_ROWS[search.cursor]}, Gen2MenuPage::CURSOR_CODE);
    }
    // The message comes last since its box lies over rows 12 to 17, where the two commands stand.
    if (!search.message.empty()) {
        message(map, search.message);
    }

    PixelBuffer sprites(SCREEN.width, SCREEN.height);
    for (int y = 0; y < CREATURE_SIDE; ++y) {
        for (int x = 0; x < CREATURE_SIDE; ++x) {
            // The sheet is 16 tiles wide and holds the creatures side by side, three tiles each.
            // Creature 1 at x = 2, y = 1 is tile 16 + 3 + 2 = 21. Numbers 0 to 4 stay within a
            // line of the sheet.
            blend_tile(sprites_, SHEET_COLUMNS * y + CREATURE_SIDE * search.creature + x, sprites,
                       {CREATURE.x + x * TILE, CREATURE.y + y * TILE});
        }
    }
    return screen(draw(map), nullptr, {}, sprites);
}

ScreenFrame Gen2IndexPage::letters(std::span<const int> forms, int cursor,
                                   std::string_view word) const {
    constexpr int PLACES = Gen2Layout::GLYVANE_FORMS;
    constexpr Point PORTRAIT_CELL{6, 5};
    CellMap map(BACKGROUND);
    map.frame({2, 1, 15, 12}, FRAME);
    map.frame({2, 14, 15, 3}, FRAME);
    map.set({2, 15}, ARROW_LEFT);
    map.set({16, 15}, ARROW_RIGHT);
    text(map, {4, 15}, word);
    int chosen = 0;
    for (int place = 0; place < std::min<int>(PLACES, std::ssize(forms)); ++place) {
        const int form = forms[place];
        // Forms count from 1, and the first one that is zero or less ends the list. Hence the
        // subtraction of 1 for the tile here and for the picture below.
        if (form <= 0) {
            break;
        }
        map.set(letter_cell(place), LETTER_CODE + form - 1);
        if (place == cursor) {
            map.set(letter_cursor(place), LETTER_CURSOR);
            // Stays 0 if the cursor is on no filled place, and then the frame has no portrait.
            chosen = form;
        }
    }
    return screen(draw(map, CodeTiles().add(LETTER_CODE, letters_)),
                  chosen > 0
                      ? boxed_portrait(data_, data_.pictures().glyvane_pic(chosen - 1),
                                       data_.creatures().palette(Gen2Layout::GLYVANE_SPECIES))
                      : nullptr,
                  pixels_of_cell(PORTRAIT_CELL));
}

Picture Gen2IndexPage::printing(std::string_view status) const {
    constexpr float PAPER = 248 / 255.0f;
    PixelBuffer page(SCREEN.width, SCREEN.height);
    draw_printer_status(*font_, frame_style_, page, status);
    const Color paper{PAPER, PAPER, PAPER};
    // Pixel values 0 and 1 come out black, 2 and 3 as the slightly grey paper.
    return Gen2PicImage::from_indices(page, Palette{BLACK, BLACK, paper, paper});
}

} // namespace tavrel
