/*
 * Draws the picture puzzle, the printer's two screens and the word on the wall. On loading, the
 * puzzle turns its stored picture into one strip of doubled, edged tiles; a tile map then places
 * pieces by their codes, and the cursor or the held piece is laid over the coloured page. The
 * printer collects boxes, text and a form as shades and colours them at the end. The wall copies
 * four map tiles per letter into a menu box. Missing data is turned away before drawing starts,
 * with null or an empty result.
 */
#include "game/render/page/games/glyvane_pages.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/minigame_data.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/gen2/layout/screens/minigames.h"
#include "game/gen2/layout/world/tilesets.h"
#include "game/import/text/gen2_text.h"
#include "game/render/menu/menu_page.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

constexpr Size SCREEN{CellMap::COLUMNS * TILE, CellMap::ROWS* TILE};

// The puzzle

constexpr auto& PICTURES = Gen2Layout::GLYVANE_PUZZLE_PICTURES;

// In tiles. A stored picture is shown doubled.
constexpr int STORED_SIDE = Gen2Layout::GLYVANE_PUZZLE_PICTURE_TILES, SIDE = 2 * STORED_SIDE;
constexpr int PIECE = 3, PIECES_ACROSS = GlyvanePuzzleView::PIECES_ACROSS;

// The pieces' tiles are numbered from 0, so SIDE * SIDE must not exceed 224.
constexpr int CURSOR = 224, BOX = 237; ///< the first codes of their sheets
constexpr int BORDER = 238, VOID = 239, BOX_TOP_LEFT = 240, BOX_EDGE = 241, BOX_TOP_RIGHT = 242,
              BOX_SIDE = 243, BOX_BOTTOM_LEFT = 244, BOX_BOTTOM_RIGHT = 245, BOX_TEXT = 246;
constexpr Rect START_BOX{4, 15, 12, 3};

/// Where the piece's own tiles begin.
constexpr int corner_of(int piece) {
    // Pieces count from 1, since 0 means an empty cell; callers test for 0 first. The neighbour on
    // the right begins three tiles later, the next row of pieces PIECE * SIDE tiles later.
    return (piece - 1) / PIECES_ACROSS * PIECE * SIDE + (piece - 1) % PIECES_ACROSS * PIECE;
}

/// The screen's cell at which a cell of the board begins.
constexpr Point cell_of_board(int cell) {
    // The 1 leaves the screen's leftmost column to the border.
    return {1 + PIECE * (cell % GlyvanePuzzleView::SIDE), PIECE * (cell / GlyvanePuzzleView::SIDE)};
}

// The board has a ring of cells around the square where the picture is put together; this tells
// the two apart.
constexpr bool lies_inside(int cell) {
    const int x = cell % GlyvanePuzzleView::SIDE, y = cell / GlyvanePuzzleView::SIDE;
    return x >= 1 && x <= PIECES_ACROSS && y >= 1 && y <= PIECES_ACROSS;
}

/// The picture doubled, as tiles side by side, with an edge laid into every piece.
PixelBuffer puzzle_tiles(const TileStrip& picture, const TileStrip& edges) {
    PixelBuffer tiles(SIDE * SIDE * TILE, TILE);
    for (int y = 0; y < SIDE * TILE; ++y) {
        for (int x = 0; x < SIDE * TILE; ++x) {
            // Halving the coordinates doubles the picture: x = 17 reads stored pixel 8, which is
            // pixel 0 of tile 1.
            const int from = y / 2 / TILE * STORED_SIDE + x / 2 / TILE;
            int shade = picture.row(from, y / 2 % TILE)[static_cast<std::size_t>(x / 2 % TILE)];
            // Round the middle of each piece lie eight tiles, numbered row by row.
            const int place = y / TILE % PIECE * PIECE + x / TILE % PIECE;
            // The middle, place 4, has no edge tile, so the places after it move down by one:
            // place 5 uses edge 4.
            const int edge = place < 4 ? place : place - 1;
            if (place != 4 && edges.holds(edge) && edge < Gen2Layout::GLYVANE_PUZZLE_BORDER_TILES) {
                // With OR, an edge pixel of 0 leaves the picture as it is, and an edge of 3 gives
                // the darkest shade whatever lies below.
                shade |= edges.row(edge, y % TILE)[static_cast<std::size_t>(x % TILE)];
            }
            // Tiles are numbered along the rows of the whole picture, not piece by piece. That is
            // why one row down inside a piece is SIDE codes further on.
            tiles.set((y / TILE * SIDE + x / TILE) * TILE + x % TILE, y % TILE,
                      static_cast<std::uint8_t>(shade));
        }
    }
    return tiles;
}

// The wall

constexpr std::pair<char, std::array<int, 4>> OWN_TILES[] = {
    {'Y', {91, 92, 77, 93}}, {'Z', {78, 79, 94, 95}}, {'-', {2, 3, 3, 2}}};
// The map's tiles are numbered in rows of 16, so the lower half of a letter lies 16 further on.
constexpr int TILES_ACROSS = 16;

} // namespace

std::unique_ptr<Gen2GlyvanePuzzlePage> Gen2GlyvanePuzzlePage::from_data(const GameData& data,
                                                                        int puzzle) {
    const MinigameData& games = data.minigames();
    if (!games.has_glyvane_puzzle()) {
        return nullptr;
    }
    const auto sheet = [&](std::string_view name) {
        return TileStrip(games.glyvane_puzzle_indices(name));
    };
    // The cast to unsigned before the modulo gives a valid index for negative numbers too, and
    // large ones wrap round.
    const TileStrip picture = sheet(PICTURES[static_cast<unsigned>(puzzle) % std::size(PICTURES)]),
                    edges = sheet("tile_borders"), cursor = sheet("cursor"),
                    box = sheet("start_cancel");
    const Palette palette = games.glyvane_puzzle_palette();
    // puzzle_tiles() reads every stored tile without checking, and picture() replaces a palette
    // entry, so both sizes must be sure by now.
    if (picture.tiles < STORED_SIDE * STORED_SIDE || edges.tiles == 0 || cursor.tiles == 0 ||
        box.tiles == 0 || palette.size() < 4) {
        return nullptr;
    }
    return std::unique_ptr<Gen2GlyvanePuzzlePage>(
        new Gen2GlyvanePuzzlePage(puzzle_tiles(picture, edges), cursor, box, palette));
}

Gen2GlyvanePuzzlePage::Gen2GlyvanePuzzlePage(PixelBuffer pieces, TileStrip cursor, TileStrip box,
                                             Palette palette)
    : pieces_(std::move(pieces)), palette_(std::move(palette)) {
    // The strip has to be made from the member `pieces_`, since the parameter has been moved from.
    tiles_.add(0, TileStrip(pieces_.pixels)).add(CURSOR, cursor).add(BOX, box);
}

CellMap Gen2GlyvanePuzzlePage::tilemap(const GlyvanePuzzleView& view) {
    CellMap map(BORDER);
    for (int cell = 0; cell < std::ssize(view.pieces); ++cell) {
        const int piece = view.pieces[static_cast<std::size_t>(cell)];
        const Point at = cell_of_board(cell);
        if (piece == 0) {
            // An empty cell shows the hollow inside the square and plain border in the ring around
            // it.
            map.fill({at.x, at.y, PIECE, PIECE}, lies_inside(cell) ? VOID : BORDER);
            continue;
        }
        for (int row = 0; row < PIECE; ++row) {
            // Codes run on within a row of three, and the next row starts SIDE later, following
            // the numbering of puzzle_tiles().
            map.count_up({at.x, at.y + row, PIECE, 1}, corner_of(piece) + row * SIDE);
        }
    }
    const auto [left, top, width, height] = START_BOX;
    const int right = left + width - 1, bottom = top + height - 1;
    // The box is set after the pieces because it overwrites the board's cells at rows 15 to 17.
    // The fill lays the edge everywhere; corners, sides and inside then replace it.
    map.fill(START_BOX, BOX_EDGE);
    map.set({left, top}, BOX_TOP_LEFT);
    map.set({right, top}, BOX_TOP_RIGHT);
    map.set({left, top + 1}, BOX_SIDE);
    map.set({right, top + 1}, BOX_SIDE);
    map.set({left, bottom}, BOX_BOTTOM_LEFT);
    map.set({right, bottom}, BOX_BOTTOM_RIGHT);
    if (view.box_text_visible) {
        // The ten inner cells take codes 246 to 255, the end of the byte range.
        map.count_up({left + 1, top + 1, width - 2, 1}, BOX_TEXT);
    } else {
        map.fill({left + 1, top + 1, width - 2, 1}, VOID);
    }
    return map;
}

Color Gen2GlyvanePuzzlePage::ground() const {
    PixelBuffer stone(TILE, TILE);
    // Taken from the drawn border tile, so the colour follows both the sheet and the palette. It
    // relies on field_color() finding one there.
    tiles_.draw(BORDER, stone, {0, 0});
    const Picture colored = Gen2PicImage::from_indices(stone, palette_);
    return color_of_pixel(*Gen2PicImage::field_color(colored, 1));
}

Picture Gen2GlyvanePuzzlePage::picture(const GlyvanePuzzleView& view) const {
    PixelBuffer page(SCREEN.width, SCREEN.height);
    tilemap(view).draw([&](int code, Point at) { tiles_.draw(code, page, at); });
    Picture picture = Gen2PicImage::from_indices(page, palette_);
    if (!view.cursor_visible) {
        return picture;
    }
    // Objects are gathered apart from the page, because they get another order of colours and
    // their shade 0 is transparent.
    PixelBuffer objects(SCREEN.width, SCREEN.height);
    const Point corner = pixels_of_cell(cell_of_board(view.cursor));
    for (int row = 0; row < PIECE; ++row) {
        for (int column = 0; column < PIECE; ++column) {
            // A quarter of the cursor's frame is stored; the rest mirrors it.
            const bool flip_x = column == 2, flip_y = row == 2;
            // A held piece is shown in place of the frame, with its own nine tiles. The frame
            // needs four codes: 224 for corners, 225 for top and bottom, 226 for the sides and 227
            // for the middle. The lower right corner is 224 flipped both ways.
            const int code = view.held != 0 ? corner_of(view.held) + row * SIDE + column
                                            : CURSOR + (row == 1 ? 2 : 0) + (column == 1 ? 1 : 0);
            PixelBuffer tile(TILE, TILE);
            tiles_.draw(code, tile, {0, 0});
            const TileFlips flips =
                view.held != 0 ? TileFlips() : TileFlips{.x = flip_x, .y = flip_y};
            blend_tile(TileStrip(tile.pixels), 0, objects,
                       {corner.x + column * TILE, corner.y + row * TILE}, flips);
        }
    }
    // Objects have their own order of colours, whose last is red.
    constexpr int OBJECT_ORDER = 36;
    constexpr Color RED{1, 0, 0, 1};
    // Order 36 is binary 00 10 01 00, read from shade 3 down to shade 0: shades 1 and 2 keep their
    // colours and shade 3 takes colour 0. Putting red there turns the last shade red. Shade 0
    // would be red as well, but the loop below skips it.
    Palette colours = palette_;
    colours[0] = RED;
    const Gen2PicImage::ColorTable table =
        Gen2PicImage::lookup(Gen2WorldPalette::fade_palette(colours, OBJECT_ORDER), true);
    // Both buffers have the size of the screen, so one index serves both.
    for (std::size_t i = 0; i < objects.pixels.size(); ++i) {
        if (objects.pixels[i] != 0) {
            picture.pixels[i] = table[objects.pixels[i]];
        }
    }
    return picture;
}

// The printer

std::unique_ptr<Gen2GlyvanePrinterPage> Gen2GlyvanePrinterPage::from_data(const GameData& data,
                                                                          int frame_style) {
    auto font = Gen2Font::from_data(&data);
    const TileStrip signs(data.pictures().tile_indices("glyvane_printer_glyphs"));
    // Both the font and the signs are required, as the menu's rows use them side by side.
    return font && signs.tiles > 0
               ? std::unique_ptr<Gen2GlyvanePrinterPage>(
                     new Gen2GlyvanePrinterPage(data, std::move(font), frame_style, signs))
               : nullptr;
}

Gen2GlyvanePrinterPage::Gen2GlyvanePrinterPage(const GameData& data,
                                               std::shared_ptr<const Gen2Font> font,
                                               int frame_style, TileStrip signs)
    : data_(data),
      font_(std::move(font)),
      frame_style_(frame_style),
      signs_(signs),
      palette_(data.creatures().palette(Gen2Layout::GLYVANE_SPECIES)) {}

/// The page shows the printer's own signs in place of the two gender signs.
void Gen2GlyvanePrinterPage::text(PixelBuffer& page, Point cell, std::string_view text) const {
    using Gen2Text::MALE_CODE, Gen2Text::FEMALE_CODE;
    // Text runs to the right without wrapping, one cell per code. `cell` is a copy, so the
    // caller's position does not move.
    for (const int code : font_->encode(text)) {
        const Point at = pixels_of_cell(cell);
        if (code == MALE_CODE || code == FEMALE_CODE) {
            signs_.draw(code == MALE_CODE ? 0 : 1, page, at);
        } else {
            font_->draw_code(code, page, at);
        }
        ++cell.x;
    }
}

PixelBuffer Gen2GlyvanePrinterPage::form(int slot) const {
    // A slot outside the known forms gives an empty picture, which lets menu() and stamp() draw
    // without a check of their own.
    const PictureRef picture = slot >= 0 && slot < Gen2Layout::GLYVANE_FORMS
                                   ? data_.pictures().glyvane_pic(slot)
                                   : PictureRef();
    return picture ? data_.pictures().picture_pixels(picture) : PixelBuffer();
}

Picture Gen2GlyvanePrinterPage::menu(int slot) const {
    PixelBuffer page(SCREEN.width, SCREEN.height);
    for (const Rect box : {Rect{0, 0, 20, 5}, Rect{0, 5, 9, 9}, Rect{0, 14, 20, 4}}) {
        font_->draw_box(frame_style_, page, pixels_of_cell({box.x, box.y}),
                        {box.width, box.height});
    }
    text(page, {1, 2}, " " + data_.words().ruins + " RUINS STAMP");
    text(page, {1, 16}, "Do what?");
    // The two gender signs in these strings are placeholders that text() replaces with signs 0 and
    // 1.
    for (int y = 6; const char* row : {"♂ PRINT", "♀ CANCEL", "← PREVIOUS", "→ NEXT"}) {
        text(page, {10, y}, row);
        y += 2;
    }
    // The form for such a slot is empty, so the blit below leaves this word standing.
    if (slot >= Gen2Layout::GLYVANE_FORMS) {
        text(page, {1, 9}, "VACANT");
    }
    // Pixel (8, 48) is cell (1, 6), the first one inside the middle box.
    page.blit(form(slot), TILE, 6 * TILE);
    return Gen2PicImage::from_indices(page, palette_);
}

Picture Gen2GlyvanePrinterPage::stamp(int slot, std::string_view status) const {
    constexpr Point STAMP{56, 88};
    PixelBuffer page(SCREEN.width, SCREEN.height);
    const PixelBuffer upright = form(slot);
    for (int y = 0; y < upright.width; ++y) { // it lies on its side
        for (int x = 0; x < upright.height; ++x) {
            // A quarter turn clockwise: the upright picture's left column becomes the top line,
            // and its bottom row the left edge. The outer loop therefore runs over the width and
            // the inner one over the height.
            page.set(STAMP.x + x, STAMP.y + y, upright.at(y, upright.height - 1 - x));
        }
    }
    font_->draw_box(frame_style_, page, pixels_of_cell({0, 5}), {20, 12});
    // Lines go to rows 7, 9, 11 and 13; a fifth would meet the cancel line on row 15.
    for (int y = 7; const std::string& line : split_text(status, '\n')) {
        text(page, {1, y}, line);
        y += 2;
    }
    text(page, {2, 15}, "Press B to Cancel");
    return Gen2PicImage::from_indices(page, palette_);
}

// The wall

std::optional<std::array<int, 4>> Gen2GlyvaneWall::letter_tiles(char letter) {
    // A letter must stand in the alphabet even if it has tiles of its own, because this lookup
    // comes first.
    const std::size_t index = Gen2Layout::GLYVANE_WALL_ALPHABET.find(letter);
    if (index == std::string_view::npos) {
        return std::nullopt;
    }
    // These letters lie outside the regular grid, so they are looked up before the formula is
    // used.
    const auto* const own =
        std::ranges::find_if(OWN_TILES, [letter](const auto& row) { return row.first == letter; });
    if (own != std::end(OWN_TILES)) {
        return own->second;
    }
    constexpr int ACROSS = Gen2Layout::GLYVANE_WALL_ROW_LETTERS;
    const int number = static_cast<int>(index);
    // Letters are two tiles wide, in rows of ACROSS letters, and each further row starts one
    // GLYVANE_WALL_BLOCK later. Letter 0 takes the tiles at the stride plus 0, 1, 16 and 17,
    // letter 1 those at plus 2, 3, 18 and 19.
    const int first = Gen2Layout::TILESET_BLOCK_STRIDE +
                      number / ACROSS * Gen2Layout::GLYVANE_WALL_BLOCK + number % ACROSS * 2;
    return std::array{first, first + 1, first + TILES_ACROSS, first + TILES_ACROSS + 1};
}

std::optional<Layer> Gen2GlyvaneWall::layer(const GameData& data, int frame_style,
                                            std::string_view word, const TileStrip& map_tiles,
                                            const Palette& palette) {
    const auto menu = Gen2MenuPage::from_data(data, frame_style);
    if (!menu || word.empty() || palette.size() < 4 ||
        map_tiles.tiles < Gen2Layout::TILESET_TILE_COUNT) {
        return std::nullopt;
    }
    constexpr int CENTRE = 9, TOP = 4, BOTTOM = 9;
    const int length = static_cast<int>(word.size());
    // Two columns per letter and one for each side of the frame: four letters reach from column 5
    // to 14, ten in all. Nine letters fill the screen's 20 columns.
    Layer layer = menu->layer(
        Gen2MenuBox::from_coords(CENTRE - length, TOP, CENTRE + 1 + length, BOTTOM, 0), {});
    // The layer's picture is shared, so the letters are drawn on a copy that replaces it at the
    // end.
    Picture picture = *layer.picture;
    const Gen2PicImage::ColorTable table = Gen2PicImage::lookup(palette);
    for (int x = 1; const char letter : word) {
        const auto tiles = letter_tiles(letter);
        if (!tiles) {
            // One unknown letter drops the whole word instead of leaving a gap.
            return std::nullopt;
        }
        for (int part = 0; part < 4; ++part) {
            // Parts 0 to 3 run from upper left to lower right, the order letter_tiles() returns:
            // part 2 lands at column x, row 3.
            Gen2PicImage::blit_tile(picture, map_tiles, (*tiles)[static_cast<std::size_t>(part)],
                                    pixels_of_cell({x + part % 2, 2 + part / 2}), table);
        }
        x += 2;
    }
    layer.picture = share(std::move(picture));
    return layer;
}

} // namespace tavrel
