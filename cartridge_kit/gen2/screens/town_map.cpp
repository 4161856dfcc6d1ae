/*
 * Makes the region maps, the landmarks and the pages of the gear from drawings in the code and
 * from town_map.txt. write_town_map first sorts the text file into cells and places by region,
 * then places the blocks one after another. The list of map tiles is the shared key: region_cells
 * looks letters up in it, map_sheet draws it and palette_map colours it, so that a changed tile
 * number or colour reaches all three. The gear's tiles are numbered on from the map's, and
 * palette_map covers both.
 */
#include <algorithm>
#include <array>
#include <map>

#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen2/gen2_kit.h"
#include "cartridge_kit/script/text_lines.h"
#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_palette.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr int COLUMNS = 20, ROWS = 18;
// Map tiles have the numbers 0 to 47 and the gear's 48 to 93. The sprites have a sheet and numbers
// of their own: four tiles for the arrow, four for the cursor, one for the needle.
constexpr int MAP_TILES = 48, GEAR_TILES = 46, SPRITE_TILES = 9, SHEET_COLUMNS = 16;

// Colours: text and frames, sea, meadows, hills, towns and roads, the gear.
enum Colours { PLAIN, SEA, GREEN, BROWN, RED, BLUE };

/// Every palette opens with the same pale green.
constexpr int PAPER = 0x53FC;
// Rows stand in the order of Colours, as palettes() compares a row's index with BLUE. Each row
// holds the three colours that follow PAPER, as red, green and blue of eight bits.
constexpr std::array<std::array<int, 3>, 6> PALETTES = {{
    {0xB0B8A0, 0x607060, 0x101810},
    {0x9CD4F0, 0x5CA4DC, 0x101810}, // a frame beside the sea is as dark as any
    {0xB8E088, 0x78B850, 0x38703C},
    {0xDCC088, 0xA8845C, 0x604430},
    {0xF0DCA0, 0xD87858, 0x803030},
    {0xA8C8E0, 0x6888B8, 0x304878},
}};

/// A tile of the region maps. The drawn frame round the screen's header has fixed numbers.
struct MapTile {
    // Place in the sheet of 48 tiles, and the value that a cell of the map holds. Two tiles with
    // one number would be drawn over each other.
    int number;
    char letter; ///< in town_map.txt; a blank for none
    Colours colours;
    PixelBuffer picture;
};

std::vector<MapTile> map_tiles() {
    // The sea is drawn once and used twice: as a tile of its own, and below the upright line of
    // the frame. That is why the upright tiles take the sea's colours and not the plain ones.
    const PixelBuffer sea = draw({"oooooooo", "oooooooo", "oo..oooo", "o.oo.ooo", "oooooooo",
                                  "oooooo..", ".oooo.oo", "oooooooo"});
    PixelBuffer rule(TILE, TILE), upright = sea;
    rule.fill({0, TILE - 2, TILE, 2}, 3);
    upright.fill({TILE - 2, 0, 2, TILE}, 3);
    return {
        {0, '~', SEA, sea},
        {1, '.', GREEN,
         draw({"........", "..o.....", "........", "......o.", "........", ".o......", "........",
               "....o..."})},
        {2, 'f', GREEN,
         draw({"...o....", "..ooo.o.", ".ooooooo", "..o#oo#o", ".o.#.o#.", "ooo.o...", "o#ooooo.",
               ".#..o#.."})},
        {3, '^', BROWN,
         draw({"...oo...", "..o..o..", ".o...#o.", "o...##.o", "...###..", "..o.###.", ".o.####o",
               "o.#####."})},
        {4, '=', RED,
         draw({"........", "........", "oooooooo", "        ", "        ", "oooooooo", "........",
               "........"})},
        {5, '|', RED,
         draw({"..o  o..", "..o  o..", "..o  o..", "..o  o..", "..o  o..", "..o  o..", "..o  o..",
               "..o  o.."})},
        {8, '+', RED,
         draw({"..o  o..", "..o  o..", "ooo  ooo", "        ", "        ", "ooo  ooo", "..o  o..",
               "..o  o.."})},
        {9, 'O', RED,
         draw({"########", "#oooooo#", "#o    o#", "#o ## o#", "#o ## o#", "#o    o#", "#oooooo#",
               "########"})},
        // The rule below the header is one with the map: its left end, the rule and its right end,
        // then what leads down from there, and on to the right.
        {6, ' ', PLAIN, rule},
        {7, ' ', PLAIN, rule},
        {23, ' ', PLAIN, rule},
        {22, ' ', SEA, upright},
        {38, ' ', SEA, upright},
    };
}

/// A picture somewhere in the gear's sheet, which is 16 tiles wide: what is two tiles high has its
/// lower half 16 numbers on.
struct GearPicture {
    // Counted from 48 in the list, as the cells of the cards count, and from 0 once gear_pictures
    // returns it.
    int number;
    PixelBuffer picture;
};

std::vector<GearPicture> gear_pictures() {
    // The same as MAP_TILES, because the gear's tiles follow the map's.
    constexpr int FIRST = 48;
    std::vector<GearPicture> pictures = {
        // before the name of the place: a flag
        {52, draw({" #      ", " ####   ", " #oooo# ", " #ooooo#", " ####o# ", " #   #  ",
                   " #      ", " #      "})},
        // the radio's scale
        {53, draw({"........", "........", "#.......", "#...#...", "#...#...", "########",
                   "........", "........"})},
        // reception
        {60, draw({"........", "........", "......##", "......##", "...##.##", "...##.##",
                   "##.##.##", "##.##.##"})},
        {61, draw({"...##...", "...##...", "...##...", "...##...", "...##...", "...##...",
                   "...##...", "...##..."})},
        {62, draw({"........", ".######.", "........", "..####..", "........", "...##...",
                   "........", "........"})},
        {63, draw({"........", "......#.", ".....##.", "....##..", "#..##...", "####....",
                   ".##.....", "........"})},
        // map, radio, phone, and the gear itself
        {64,
         draw({"................", ".##############.", ".#  ..oo  ooo #.", ".# ...oo  o.o #.",
               ".# ..ooo  ooo #.", ".# ..oo   o   #.", ".#  .oo  oo   #.", ".#   ooooo    #.",
               ".# ..   oo .. #.", ".#....  oo... #.", ".#.##.  oo .. #.", ".#.##..oo     #.",
               ".#.... o      #.", ".##############.", "................", "................"})},
        {66,
         draw({"............##..", "..........##....", "........##......", ".##############.",
               ".#oooooooooooo#.", ".#o    oo#o#oo#.", ".#o ## oooooooo.", ".#o ## oo#o#oo#.",
               ".#o    oooooo##.", ".#oooooooooooo#.", ".#o#o#o#o#o#oo#.", ".#oooooooooooo#.",
               ".##############.", "..##........##..", "................", "................"})},
        {68,
         draw({"................", "...##########...", "..#oooooooooo#..", ".#oo########oo#.",
               ".#o#........#o#.", ".###..####..###.", ".....#oooo#.....", "....#o#oo#o#....",
               "....#oooooo#....", "...#oo#oo#oo#...", "...#oooooooo#...", "...#oo#oo#oo#...",
               "...##########...", "................", "................", "................"})},
        {70,
         draw({"................", "...##########...", "...#oooooooo#...", "...#o      o#...",
               "...#o #  . o#...", "...#o ## . o#...", "...#o      o#...", "...#oooooooo#...",
               "...#oo.oo.oo#...", "...#oooooooo#...", "...#oo.oo.oo#...", "...#oooooooo#...",
               "...##########...", "................", "................", "................"})},
        // what lies behind every card
        {79, draw({"........", "........", "........", "...o....", "........", "........",
                   "........", "........"})},
    };
    // Turns numbers into places in the gear's own sheet. The map's icon goes from 64 to 16, which
    // is the first tile of the second row; its lower half then falls on 32 and 33, that is on 80
    // and 81 as the cards count.
    for (GearPicture& picture : pictures) {
        picture.number -= FIRST;
    }
    return pictures;
}

// Moving marks: the arrow over an open card, the cursor on the map, the radio's needle.
const PixelBuffer& card_arrow() {
    // Drawn at the first call and kept, so that the reference stays good for as long as the
    // program runs.
    static const PixelBuffer ARROW =
        draw({"                ", "                ", "                ", "                ",
              "                ", "   ##########   ", "    #oooooo#    ", "     #oooo#     ",
              "      #oo#      ", "       ##       ", "                ", "                ",
              "                ", "                ", "                ", "                "});
    return ARROW;
}
const PixelBuffer& map_cursor() {
    static const PixelBuffer CURSOR =
        draw({"####        ####", "#oo#        #oo#", "#o##        ##o#", "###          ###",
              "                ", "                ", "                ", "                ",
              "                ", "                ", "                ", "                ",
              "###          ###", "#o##        ##o#", "#oo#        #oo#", "####        ####"});
    return CURSOR;
}

/// Two pictures of the ferry, as it rocks.
PixelBuffer ferry(int lean) {
    const PixelBuffer ship =
        draw({"                ", "       ##       ", "       #o#      ", "     ####       ",
              "     #..#       ", "   ########     ", "   #.#.#.##     ", " ############## ",
              " #oooooooooooo# ", "  #oooooooooo#  ", "   ##########   ", "  ..  ..  ..    "});
    // The ship is 12 rows high in a box of 16 and starts at row 2 + lean. With 0 it fills rows 2
    // to 13, with 1 it sits a row lower; a lean from -2 to 2 keeps it whole.
    PixelBuffer box(16, 16);
    box.blit(ship, 0, 2 + lean);
    return box;
}

// Tiles go along the rows, unlike those of eight by sixteen objects. A tile takes 16 bytes with
// two bits a pixel and 8 bytes with one.
Bytes tiles_of(const PixelBuffer& picture, int bits = 2) {
    return VellTiles::encode_tiles(picture, VellTiles::TileOrder::ROWS, bits);
}

Bytes map_sheet() {
    // One row of 48 tiles, so that a tile's number is also its column. Numbers that the list
    // leaves out keep their room in the sheet, and the tiles after them do not move.
    PixelBuffer strip(MAP_TILES * TILE, TILE);
    for (const MapTile& tile : map_tiles()) {
        strip.blit(tile.picture, tile.number * TILE, 0);
    }
    return tiles_of(strip);
}

Bytes gear_sheet() {
    PixelBuffer sheet(SHEET_COLUMNS * TILE, 3 * TILE);
    for (const auto& [number, picture] : gear_pictures()) {
        // Number 31, the pattern behind the cards, goes to column 15 of row 1. A picture of 16 by
        // 16 pixels also covers the next column and the next row, so those numbers must stay free
        // in the list.
        sheet.blit(picture, number % SHEET_COLUMNS * TILE, number / SHEET_COLUMNS * TILE);
    }
    Bytes tiles = tiles_of(sheet);
    // The sheet is drawn as three full rows, 48 tiles, and the last two are cut off here. No
    // picture reaches them: the highest tile in use is 39, the lower right of the gear's icon.
    tiles.resize(GEAR_TILES * 16);
    return tiles;
}

Bytes sprite_sheet() {
    // Arrow, cursor and needle follow one another without gaps, so the cursor begins at tile 4 and
    // the needle is tile 8. These nine tiles fill the 144 bytes exactly.
    Bytes tiles = tiles_of(card_arrow());
    for (const Bytes& more : {tiles_of(map_cursor()),
                              tiles_of(draw({"   ##   ", "   #o#  ", "   #o#  ", "   #o#  ",
                                             "   #o#  ", "   #o#  ", "   #o#  ", "   ##   "}))}) {
        tiles.insert(tiles.end(), more.begin(), more.end());
    }
    tiles.resize(SPRITE_TILES * 16);
    return tiles;
}

/// The nest icon, then the border of the box that names a place to fly to: a corner in four
/// directions, and an arrow twice.
KitBlock behind_the_maps() {
    // The icon has two bits a pixel, but the corners and arrows after it have one. The block is
    // thus 16 + 4 * 8 + 2 * 8 = 64 bytes long, and a picture of the other depth would move all
    // that follows.
    KitBlock block(tiles_of(draw({"   ##   ", "  #oo#  ", " #o..o# ", "#o.  .o#", "#o.  .o#",
                                  " #o..o# ", "  #oo#  ", "   ##   "})));
    const PixelBuffer corner = draw({"        ", "  ######", " #######", " ##     ", " ##     ",
                                     " ##     ", " ##     ", " ##     "});
    // The order is top left, top right, bottom left, bottom right. The drawing is the top left
    // corner; the others read it mirrored, so that with right set the pixel at x = 5 comes from x
    // = 2.
    for (const auto& [right, down] :
         {std::pair(false, false), {true, false}, {false, true}, {true, true}}) {
        PixelBuffer turned(TILE, TILE);
        for (int y = 0; y < TILE; ++y) {
            for (int x = 0; x < TILE; ++x) {
                turned.set(x, y, corner.at(right ? TILE - 1 - x : x, down ? TILE - 1 - y : y));
            }
        }
        block.add(tiles_of(turned, 1));
    }
    const Bytes arrow = tiles_of(draw({"   ##   ", "  ####  ", " ###### ", "        ", "        ",
                                       " ###### ", "  ####  ", "   ##   "}),
                                 1);
    block.add(arrow);
    block.add(arrow);
    return block;
}

// Turns the drawn letters of a region into tile numbers, all lines run together: "~.+" becomes 0,
// 1, 8. After a complaint it still returns the cells it has.
Bytes region_cells(Gen2Kit& kit, const Statement& land) {
    const std::vector<MapTile> tiles = map_tiles();
    Bytes cells;
    for (const SourceLine& line : land.below) {
        for (const char letter : line.text) {
            // The first tile with the letter counts, so a letter for the map should belong to one
            // tile only.
            const auto tile = std::ranges::find(tiles, letter, &MapTile::letter);
            if (tile == tiles.end()) {
                kit.complain("town_map.txt", line.number,
                             format_text("nothing on the map looks like %c.", letter));
                // Leaves at once, so that one unknown letter does not bring on the complaint about
                // the size as well.
                return cells;
            }
            cells.push_back(static_cast<std::uint8_t>(tile->number));
        }
    }
    // The sum over all lines is what is compared: 20 * 18 = 360.
    if (cells.size() != COLUMNS * ROWS) {
        kit.complain("town_map.txt", land.line,
                     format_text("a region is %d letters wide and %d high.", COLUMNS, ROWS));
    }
    return cells;
}

struct Spot {
    // The middle of the place's cell in pixels, plus the 8 across and 16 down by which sprite
    // positions are shifted from the screen's corner.
    int x = 0, y = 0; ///< as sprites are placed
    std::string name;
};

// Reads a column, a row and a name from each line. The order of the lines matters, since
// write_landmarks numbers the places by it.
std::vector<Spot> places_of(Gen2Kit& kit, const Statement& places) {
    std::vector<Spot> spots;
    for (const SourceLine& line : places.below) {
        const std::vector<std::string_view> words = words_of(line.text);
        if (words.size() < 3) {
            kit.complain("town_map.txt", line.number, "a place has a column, a row and a name.");
            // A line that is too short takes no place in the list, so those after it move up by
            // one.
            continue;
        }
        const auto cell = [&](std::size_t word) {
            // Cells count from 0 and are aimed at their middle: column 5 gives 5 * 8 + 4 = 44 and,
            // with the 8 added below, x = 52; row 3 gives 28 + 16 = 44 for y.
            return static_cast<int>(number_of_text(words[word])) * TILE + TILE / 2;
        };
        // The name is the rest of the line from the third word on, with its blanks. Its start is
        // found by subtracting pointers, which works only because the words are views into
        // line.text itself.
        spots.push_back(
            {cell(0) + 8, cell(1) + 16,
             line.text.substr(static_cast<std::size_t>(words[2].data() - line.text.data()))});
    }
    return spots;
}

/// All numbers of a region lead somewhere: those beyond its places begin again with the first.
void write_landmarks(Gen2Kit& kit, const std::vector<Spot>& near, const std::vector<Spot>& far) {
    constexpr int NEW_LINE = 0x1F;
    // Number 0 is nowhere and the last one is the ferry. Between them the near region has 1 to 46
    // and the far one 47 to 94 in the third game; otherwise they have 1 to 45 and 46 to 93, so the
    // far region gets 48 numbers either way.
    const int count = kit.third() ? 96 : 95, far_first = kit.third() ? 47 : 46;
    KitBlock records, names;
    // Writes one landmark: its position and a pointer into records, its name under a label into
    // names. It also makes the number known to the kit by its digits and by its name.
    const auto add = [&](int number, const Spot& spot) {
        const std::string label = "town_map.place." + std::to_string(number);
        std::string spoken = spot.name;
        std::ranges::replace(spoken, '/', ' ');
        Bytes codes = kit.string(spoken);
        if (const std::size_t line = spot.name.find('/'); line != std::string::npos) {
            // A slash in the name stands for the line break. It is encoded as a blank first, then
            // that code is replaced at the same index, which requires that each character before
            // the slash becomes exactly one code.
            codes[line] = NEW_LINE;
        }
        records.add({spot.x, spot.y});
        records.add_near(label);
        names.mark(label);
        names.add(codes);
        kit.names.add("landmark", std::to_string(number), number);
        std::ranges::replace(spoken, ' ', '_');
        // Blanks become underscores, as in THE_FERRY. Names come round again when a region runs
        // out of places, and the first number keeps the name: with ten near places number 11 is
        // the first place again, but its name still leads to 1.
        if (!kit.names.find("landmark", spoken)) {
            kit.names.add("landmark", spoken, number);
        }
    };
    // The ferry's position is that of the cell in column 17 and row 15: 17 * 8 + 4 + 8 = 148 and
    // 15 * 8 + 4 + 16 = 140.
    const Spot nowhere{0, 0, "NOWHERE"}, ship{148, 140, "THE FERRY"};
    add(0, nowhere);
    for (int number = 1; number < count - 1; ++number) {
        const std::vector<Spot>& region = number < far_first ? near : far;
        const int index = number < far_first ? number - 1 : number - far_first;
        // A region without places would mean a division by zero here, so the ferry stands in for
        // all its numbers.
        add(number,
            region.empty() ? ship : region[static_cast<std::size_t>(index) % region.size()]);
    }
    add(count - 1, ship);
    // Names go behind the last record, so that the records stay one unbroken table that a number
    // can index.
    records.add(names);
    kit.place("@town_map.landmarks", std::move(records));
    kit.expect_text("first_landmark", nowhere.name);
    kit.expect_text("last_landmark", ship.name);
}

void write_gear_texts(Gen2Kit& kit, const Statement& gear) {
    constexpr int WINDOW = 320;
    KitBlock texts;
    // Each statement gives one text, made from the lines below it. Nothing marks where a text
    // begins, so the order in the file counts.
    for (const Statement& text : statements_of(gear.below)) {
        const DisplayLines lines = display_lines(text.below);
        if (!lines.ok) {
            kit.complain("town_map.txt", lines.line, lines.message);
        }
        texts.add(kit.text(lines.text));
    }
    texts.fill_to(WINDOW);
    kit.place("@town_map.card_texts", std::move(texts));
}

/// Radio, phone and clock: runs of one tile each. The pages draw nearly everything themselves; only
/// the radio's scale is ours.
KitBlock gear_cards() {
    constexpr int BACK = 79, SCALE = 53, CELLS = 240, SCALE_ROW = 2, SCALE_COLUMN = 9;
    // The scale starts in column 9 of row 2, at cell 2 * 20 + 9 = 49, and runs 11 cells to the
    // right edge.
    constexpr int BEFORE = SCALE_ROW * COLUMNS + SCALE_COLUMN, LENGTH = COLUMNS - SCALE_COLUMN;
    KitBlock cards;
    // Pairs of a tile and how often it comes, up to 0xFF. The three runs must cover the 240 cells
    // of the card: 49 + 11 + 180.
    cards.add({BACK, BEFORE, SCALE, LENGTH, BACK, CELLS - BEFORE - LENGTH, 0xFF});
    cards.add({BACK, CELLS, 0xFF});
    cards.add({BACK, CELLS, 0xFF});
    cards.fill_to(305);
    return cards;
}

Bytes palette_map() {
    std::map<int, int> colours; // by tile
    for (const MapTile& tile : map_tiles()) {
        colours[tile.number] = tile.colours;
    }
    // All of the gear's tiles share one palette, which is the one that changes for a girl.
    for (int tile = MAP_TILES; tile < MAP_TILES + GEAR_TILES; ++tile) {
        colours[tile] = BLUE;
    }
    Bytes pairs;
    for (int tile = 0; tile < 96; tile += 2) {
        // One byte serves two tiles, with the even one in the low four bits: tiles 0 and 1 are SEA
        // and GREEN, 1 and 2, which gives 0x21. Numbers without a tile are created as 0 by the
        // lookup and so become PLAIN.
        pairs.push_back(static_cast<std::uint8_t>(colours[tile] | colours[tile + 1] << 4));
    }
    return pairs;
}

KitBlock palettes(bool female) {
    KitBlock words;
    for (std::size_t number = 0; number < PALETTES.size(); ++number) {
        // PAPER is already packed and goes in as it is, while the three colours after it are
        // converted. Six palettes of four words make 24.
        words.add_word(PAPER);
        for (const int rgb : PALETTES[number]) {
            // A girl's gear is red where a boy's is blue.
            const bool swapped = female && number == BLUE;
            const auto channel = [&](int shift) {
                return static_cast<float>(rgb >> shift & 0xFF) / 255.0F;
            };
            // Swapping red and blue turns 0x6888B8 into 0xB88868 and leaves green alone. Only the
            // palette of the gear is touched, so both versions agree in the other five.
            words.add_word(VellPalette::to_packed(
                {channel(swapped ? 0 : 16), channel(8), channel(swapped ? 16 : 0)}));
        }
    }
    return words;
}

} // namespace

void write_town_map(Gen2Kit& kit) {
    // Filled from the whole file before either region is written, so the regions may come in any
    // order there.
    std::map<std::string, std::vector<Spot>, std::less<>> places;
    std::map<std::string, Bytes, std::less<>> regions;
    const std::vector<SourceLine> lines = kit.country("town_map.txt");
    for (const Statement& statement : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(statement);
        // A "gear" statement is written at once. Any other is taken as a region, named by its
        // second word.
        if (words[0] == "gear") {
            write_gear_texts(kit, statement);
            continue;
        }
        const std::string region(words.size() > 1 ? words[1] : "");
        for (const Statement& part : statements_of(statement.below)) {
            if (part.text == "land") {
                regions[region] = region_cells(kit, part);
            } else {
                // Whatever is not "land" is read as a list of places. A second list for the same
                // region replaces the first.
                places[region] = places_of(kit, part);
            }
        }
    }
    KitBlock maps;
    // These two names must be spelled as in town_map.txt. The lookup creates an empty entry for a
    // region that the file does not have, and then only the closing 0xFF follows its mark.
    for (const char* region : {"quessaly", "durnholt"}) {
        maps.mark(std::string("@town_map.") + region);
        maps.add(regions[region]);
        maps.add(0xFF);
    }
    // Has no mark of its own and sits directly behind the 0xFF of the second map, so nothing may
    // come between them.
    maps.add(behind_the_maps());
    kit.place("town_map.regions", std::move(maps));
    write_landmarks(kit, places["quessaly"], places["durnholt"]);

    kit.place("@town_map.gfx", lz_encode(map_sheet()));
    kit.place("@town_map.vellgear_gfx", lz_encode(gear_sheet()));
    kit.place("@town_map.sprites", lz_encode(sprite_sheet()));
    // Both pictures of the ferry lie in one block uncompressed, four tiles each, so the second
    // begins at tile 4.
    KitBlock ship(tiles_of(ferry(0)));
    ship.add(tiles_of(ferry(1)));
    kit.place("@town_map.fast_ship", std::move(ship));
    kit.place("@town_map.cards", gear_cards());
    kit.place("@town_map.palette_map", palette_map());
    kit.place("@town_map.palette", palettes(false));
    // Only the third game gets the second set of palettes; the first set is placed in every case.
    if (kit.third()) {
        kit.place("@town_map.palette_female", palettes(true));
    }
}

} // namespace tavrel
