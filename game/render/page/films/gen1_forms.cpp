/*
 * Builds three printed forms by way of a simulated handheld screen. Each form loads its tile
 * sheets into a Gen1Lcd, writes character codes into a CellMap and hands both to print(), which
 * adds the printer's message and the font, copies the cells to the screen's map and renders it.
 * The codes in the cells therefore mean whatever tiles were loaded under them by then. portrait()
 * goes one step further and lays the creature's picture over the rendered page as a second layer.
 */
#include "game/render/page/films/gen1_forms.h"

#include <algorithm>

#include "game/core/screen_frame.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/reading.h"
#include "game/data/screens/cinema_data.h"
#include "game/data/screens/link_data.h"
#include "game/data/screens/minigame_data.h"
#include "game/data/text/number_text.h"
#include "game/gen1/layout/font.h"
#include "game/gen1/layout/pages.h"
#include "game/gen1/layout/palettes.h"
#include "game/gen1/layout/surfing.h"
#include "game/gen2/layout/graphics/font.h"
#include "game/import/text/gen1_text.h"
#include "game/render/gen1/gen1_colors.h"
#include "game/render/gen1/gen1_lcd.h"
#include "game/render/page/cells/cartridge_text.h"
#include "game/render/picture/front_picture.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int COLUMNS = CellMap::COLUMNS, ROWS = CellMap::ROWS;
constexpr Rect STATUS{0, 5, COLUMNS, 12};

/// The cartridge's own words.
void write(const GameData& data, CellMap& cells, Point at, ByteView codes, int line_step = 2) {
    put_cartridge_text(cells, at, codes, Lettering::of(data), line_step);
}

void write(CellMap& cells, Point at, std::string_view text) {
    cells.put(at, Gen1Text::encode(text));
}

/// The last digits of a number that is too long.
std::string digits_of(int number, int count, char fill = ' ') {
    // Relies on padded_number() giving at least count characters, as a shorter text would make the
    // offset wrap around. With a count of 3, 1234 becomes "234", and 7 filled with '0' becomes
    // "007".
    const std::string text = padded_number(number, count, fill);
    return text.substr(text.size() - static_cast<std::size_t>(count));
}

/// An edge whose tiles take turns.
void alternate(CellMap& cells, Rect edge, int even, int odd) {
    for (int y = edge.y; y < edge.y + edge.height; ++y) {
        for (int x = edge.x; x < edge.x + edge.width; ++x) {
            // The turn is counted from the corner of the edge and not from the screen, so an edge
            // starts with the even tile wherever it lies.
            cells.set({x, y}, (x - edge.x + y - edge.y) % 2 == 0 ? even : odd);
        }
    }
}

} // namespace

std::unique_ptr<Gen1Forms> Gen1Forms::from_data(const GameData& data) {
    const auto colors = Gen1Colors::of_scene(data.cinema().opening(), "generic");
    // The number of strings has to match because diploma() uses a string's index to look up its
    // place in DIPLOMA_STRINGS_AT. Colours are checked here too, since front() on an empty list is
    // undefined.
    const bool ready = data.generation() == RomRegistry::GEN1 && !colors.empty() &&
                       data.link().gen1_diploma_strings().size() == Gen1Layout::DIPLOMA_STRINGS;
    return ready ? std::unique_ptr<Gen1Forms>(new Gen1Forms(data, colors.front())) : nullptr;
}

// Puts a whole sheet where the background finds it under the given code. Codes below BLOCK_TILES
// are read from SIGNED_BASE onwards, the others from the tile of their own number, which leaves
// the first block free for the sprites of add_player().
void Gen1Forms::load(Gen1Lcd& lcd, const char* sheet, int code) const {
    const TileStrip tiles(data_.pictures().tile_indices(sheet));
    lcd.load_tiles(code < Gen1Lcd::BLOCK_TILES ? Gen1Lcd::SIGNED_BASE + code : code, tiles, 0,
                   tiles.tiles);
}

// Takes the cells by value, because the message box is written over them. It comes last in a form:
// tiles or cells changed afterwards would not be in the picture.
Picture Gen1Forms::print(Gen1Lcd& lcd, CellMap cells, const Status& status,
                         const Palette& colors) const {
    // Without a text there is no box, and the cancel line is left out as well.
    if (!status.text.empty()) {
        const TileStrip letters(data_.pictures().tile_indices("battle_font"));
        // Takes just the frame's pieces from the sheet, both ends included, hence the + 1. The
        // strip begins at BATTLE_FONT_FIRST_CODE, so a code's place in it is the code minus that.
        lcd.load_tiles(Gen1Lcd::SIGNED_BASE + CellMap::TOP_LEFT, letters,
                       CellMap::TOP_LEFT - Gen1Layout::BATTLE_FONT_FIRST_CODE,
                       CellMap::BOTTOM_RIGHT - CellMap::TOP_LEFT + 1);
        cells.frame(STATUS);
        // Lines stand on rows 7, 9, 11 and 13; a fifth would fall on row 15, which the cancel line
        // takes.
        Point line{1, 7};
        for (const std::string& text :
             split_text(fill_markers(status.text, {{"<NEXT>", "\n"}}), '\n')) {
            write(cells, line, text);
            line.y += 2;
        }
        write(cells, {2, 15}, status.cancel);
    }
    load(lcd, "font", Gen1Lcd::BLOCK_TILES);
    // A window that starts below the last line stays hidden.
    lcd.wy = Gen1Lcd::HEIGHT;
    // In pairs of bits this is 3, 2, 1, 0 from the top, so each colour index keeps its own shade.
    lcd.bgp = 0xE4;
    lcd.obp0 = Gen1Layout::DIPLOMA_OBP0;
    // draw() gives positions in pixels, while the screen's map counts in tiles.
    cells.draw([&](int code, Point at) {
        lcd.write_map(0, {at.x / TILE, at.y / TILE}, 1, 1, Bytes{static_cast<std::uint8_t>(code)});
    });
    return Gen1Colors::picture(lcd.render(), {}, {&colors, 1});
}

/// The player as on the title, behind the words.
void Gen1Forms::add_player(Gen1Lcd& lcd) const {
    constexpr Point CORNER{90 + Gen1Layout::DIPLOMA_PLAYER_SHIFT, 96};
    constexpr int WIDTH = 5, HEIGHT = 7;
    const TileStrip tiles(data_.pictures().tile_indices("title_player"));
    lcd.load_tiles(0, tiles, 0, tiles.tiles);
    // Makes 35 sprites, row by row, from consecutive tiles: tile 17 goes to row 3, column 2, which
    // is 24 pixels down and 16 to the right of the corner. That stays within the hardware's 40
    // sprites, and five side by side within its ten to a line.
    for (int tile = 0; tile < WIDTH * HEIGHT; ++tile) {
        lcd.set_sprite(tile, CORNER.y + TILE * (tile / WIDTH), CORNER.x + TILE * (tile % WIDTH),
                       tile, Gen1Lcd::OAM_PRIO);
    }
}

Picture Gen1Forms::diploma(std::string_view player, const Status& status) const {
    using namespace Gen1Layout;
    Gen1Lcd lcd;
    CellMap cells(Gen1Text::SPACE);
    if (data_.id() == RomRegistry::OSTRIN) {
        load(lcd, "diploma_gfx", 0);
        alternate(cells, {0, 0, COLUMNS, 1}, DIPLOMA_OSTRIN_TOP[0], DIPLOMA_OSTRIN_TOP[1]);
        // The sides run over both ends of the top row, so the corners get their tile after them.
        for (const int x : {0, COLUMNS - 1}) {
            alternate(cells, {x, 0, 1, ROWS}, DIPLOMA_OSTRIN_SIDE[0], DIPLOMA_OSTRIN_SIDE[1]);
            cells.set({x, 0}, 0);
        }
    } else {
        load(lcd, "trainer_card_box", DIPLOMA_BOX_TILES);
        // Loaded after the box, so that this single tile wins if the box's sheet reaches its code.
        lcd.load_tiles(Gen1Lcd::SIGNED_BASE + DIPLOMA_CIRCLE_CODE,
                       TileStrip(data_.pictures().tile_indices("trainer_card_names")),
                       DIPLOMA_CIRCLE_TILE, 1);
        const DiplomaBorder& border = DIPLOMA_BORDER;
        cells.frame({0, 0, COLUMNS, ROWS},
                    {border.top_left, border.top, border.top_right, border.left, border.right,
                     border.bottom_left, border.bottom, border.bottom_right});
        add_player(lcd);
    }
    const std::vector<Bytes> strings = data_.link().gen1_diploma_strings();
    for (std::size_t i = 0; i < strings.size(); ++i) {
        write(data_, cells, DIPLOMA_STRINGS_AT[i], strings[i]);
    }
    // Moves a long name to the left so that it ends before the right border. On 20 columns ten
    // letters give 20 - 1 - 10 = 9, which fills columns 9 to 18; a short name keeps its usual
    // place.
    const int fits = COLUMNS - 1 - Gen1Text::encoded_length(player);
    write(cells, {std::min(DIPLOMA_NAME_AT.x, fits), DIPLOMA_NAME_AT.y}, player);
    return print(lcd, std::move(cells), status, colors_);
}

Picture Gen1Forms::high_score(std::string_view player, int digits, const Status& status) const {
    constexpr int NAME_CELLS = 7, DIGITS = 4;
    const Record& form = record_of(data_.minigames().surfing(), "high_score");
    Gen1Lcd lcd;
    load(lcd, "high_score_gfx", 0);
    CellMap cells(Gen1Text::SPACE);
    // Rows first, then columns, then corners: each step overwrites the ends of the one before.
    for (const int y : {0, ROWS - 1}) {
        alternate(cells, {0, y, COLUMNS, 1}, 0, 1);
    }
    for (const int x : {0, COLUMNS - 1}) {
        alternate(cells, {x, 0, 1, ROWS}, 2, 3);
        cells.set({x, 0}, 4);
        cells.set({x, ROWS - 1}, 4);
    }
    struct Map {
        const char* name;
        Point at;
        Size size;
    };
    for (const Map& map : {Map{"tilemap_1", {10, 8}, Gen1Layout::HIGH_SCORE_TILEMAP_1},
                           Map{"tilemap_2", {2, 11}, Gen1Layout::HIGH_SCORE_TILEMAP_2}}) {
        const Bytes ids = byte_list_of(form, map.name);
        // The length of the list decides how many rows are filled; the width alone wraps it. At a
        // width of 6, entry 8 lands in column 2 of row 1.
        for (std::size_t i = 0; i < ids.size(); ++i) {
            const int cell = static_cast<int>(i);
            cells.set({map.at.x + cell % map.size.width, map.at.y + cell / map.size.width}, ids[i]);
        }
    }
    write(data_, cells, {3, 2}, byte_list_of(form, "beach"));
    write(data_, cells, {9, 4}, byte_list_of(form, "hi"));
    write(data_, cells, {12, 6}, byte_list_of(form, "points"));
    // Sets the name flush right in seven cells: three letters start at column 2 + 4 = 6 and end at
    // column 8. Longer names than seven start at column 2 and run on to the right.
    write(cells, {2 + std::max(NAME_CELLS - Gen1Text::encoded_length(player), 0), 4}, player);
    // Reads the highest four bits first and keeps leading zeros: 0x0250 is shifted by 12, 8, 4 and
    // 0 and shows as 0250 in columns 7 to 10.
    for (int digit = 0; digit < DIGITS; ++digit) {
        cells.set({7 + digit, 6},
                  Gen2Layout::FONT_DIGIT_ZERO_CODE + (digits >> 4 * (DIGITS - 1 - digit) & 0xF));
    }
    return print(lcd, std::move(cells), status, colors_);
}

Picture Gen1Forms::portrait(const Portrait& mon, const Status& status) const {
    constexpr int LEVEL = 110, HP = 113, NUMBER = 116, DOT = 242;
    constexpr Point PICTURE{8, 8};
    const Record& words = record_of(data_.minigames().surfing(), "portrait");
    Gen1Lcd lcd;
    // The sheets for level and HP follow the battle font, so that their tiles stand under codes
    // 110 and 113 even where the font covers these.
    load(lcd, "battle_font", Gen1Layout::BATTLE_FONT_FIRST_CODE);
    load(lcd, "portrait_lv", LEVEL);
    load(lcd, "portrait_hp", HP);
    CellMap cells(Gen1Text::SPACE);
    cells.frame({0, 0, COLUMNS, ROWS});
    // Covers rows 12 to 17, so its corners and upper edge replace parts of the outer frame's
    // sides.
    cells.frame({0, 12, COLUMNS, 6});
    cells.set({2, 10}, LEVEL);
    write(cells, {4, 10}, std::to_string(mon.level));
    cells.set({2, 11}, HP);
    write(cells, {4, 11}, digits_of(mon.max_hp, 3));
    write(cells, {8, 2}, mon.nickname);
    write(cells, {9, 3}, mon.species_name);
    cells.set({2, 8}, NUMBER);
    cells.set({3, 8}, DOT);
    write(cells, {4, 8}, digits_of(mon.species, 3, '0'));
    write(data_, cells, {8, 4}, byte_list_of(words, "ot"));
    write(cells, {9, 5}, mon.ot_name);
    write(data_, cells, {9, 6}, byte_list_of(words, "id"));
    write(cells, {13, 6}, digits_of(mon.ot_id, 5, '0'));
    write(data_, cells, {9, 8}, byte_list_of(words, "stats"), 1);
    // One pass fills two lists, the stats on rows 8 to 11 and the moves on rows 13 to 16. A move
    // number of 0 is an empty slot and gets the cartridge's own word for it.
    for (int i = 0; i < 4; ++i) {
        write(cells, {16, 8 + i}, digits_of(mon.stats[static_cast<std::size_t>(i)], 3));
        const int move = mon.moves[static_cast<std::size_t>(i)];
        if (move > 0) {
            write(cells, {1, 13 + i}, data_.moves().move(move).name);
        } else {
            write(data_, cells, {1, 13 + i}, byte_list_of(words, "blank"));
        }
    }
    ScreenFrame print_out{Gen1Lcd::WIDTH, Gen1Lcd::HEIGHT, pixel_of(WHITE), {}};
    const Palette paper = data_.tilesets().world_palette(Gen1Layout::PAL_BROWNMON);
    // The cells are moved away here, so every write to them has to come before this line.
    print_out.layers.push_back({share(print(lcd, std::move(cells), status, paper))});
    // A species without a picture still gets its page, just without the second layer.
    if (const PictureRef picture = data_.pictures().species_pic(mon.species)) {
        const PixelBuffer shades =
            Gen2PicImage::x_flipped_indices(data_.pictures().picture_pixels(picture));
        const Point at = Gen2PicImage::frontpic_origin(data_, shades, true);
        // What the printer says hides the creature's feet.
        const int bottom = status.text.empty() ? Gen1Lcd::HEIGHT : STATUS.y * TILE;
        // With a message the picture is cut at pixel row 40, where the box begins: at at.y = 0
        // that leaves 40 - 8 = 32 rows. Without one the limit is the bottom of the screen, and
        // min() keeps the picture's own height if that is smaller.
        PixelBuffer seen(shades.width, std::min(bottom - PICTURE.y - at.y, shades.height));
        seen.blit(shades, 0, 0);
        const Palette colors = Gen2PicImage::on_page(data_.creatures().palette(mon.species), paper);
        print_out.layers.push_back({share(Gen2PicImage::from_indices(seen, colors)),
                                    static_cast<double>(PICTURE.x + at.x),
                                    static_cast<double>(PICTURE.y + at.y)});
    }
    return flatten(print_out);
}

} // namespace tavrel
