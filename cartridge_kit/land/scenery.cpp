/*
 * Turns the country's drawings into numbered tiles and tells which four tiles and which walk code
 * a cell of a lettered map gets. Reading splits a file into statements, and the first word of each
 * decides which list it feeds: tiles, things by letter, motions or pinned blocks. A tile is known
 * by its place in a list that only grows, so numbers stored earlier stay valid. Names must be read
 * before the statements that use them, while cell() works from whatever has been read so far. Bad
 * statements are reported with their line, and reading goes on.
 */
#include "cartridge_kit/land/scenery.h"

#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/drawing.h"
#include "cartridge_kit/sketch/sketch_book.h"
#include "game/core/handheld.h"

namespace tavrel {

namespace {

// Tiles along one side of a cell. A pinned block also has this many rows of letters.
constexpr int CELL = 2;
constexpr std::string_view INSTEAD = "instead"; ///< in place of what another file says of a letter

/// Palettes by what they are for; the country's colours stand in land/colours.txt.
constexpr std::string_view COLOURS[] = {"stone", "bloom", "green", "water",
                                        "light", "path",  "roof",  "paper"};

/// How cartridges say what happens on a cell.
struct Walk {
    std::string_view word;
    int code;
};
constexpr Walk WALKS[] = {
    {"floor", 0x00},    {"wall", 0x07},      {"beyond", 0x0F},  {"cut", 0x12},
    {"headbutt", 0x15}, {"grass", 0x18},     {"ice", 0x23},     {"whirlpool", 0x24},
    {"water", 0x29},    {"fall", 0x33},      {"pit", 0x60},     {"mat_down", 0x70},
    {"door", 0x71},     {"mat_left", 0x76},  {"mat_up", 0x78},  {"stairs", 0x7A},
    {"cave", 0x7B},     {"mat_right", 0x7E}, {"counter", 0x90}, {"books", 0x91},
    {"pc", 0x93},       {"radio", 0x94},     {"map", 0x95},     {"shelf", 0x96},
    {"tv", 0x97},       {"window", 0x9D},    {"incense", 0x9F}, {"hop_right", 0xA0},
    {"hop_left", 0xA1}, {"hop_down", 0xA3},
};

// The place in COLOURS is the palette number that tiles carry, so reordering that list would
// recolour every tile. An unknown word gives -1, which callers must check before they store it.
int colours_word(std::string_view word) {
    const auto* const found = std::ranges::find(COLOURS, word);
    return found == std::end(COLOURS) ? -1 : static_cast<int>(found - std::begin(COLOURS));
}

} // namespace

int walk_code(std::string_view word) {
    const auto* const walk = std::ranges::find(WALKS, word, &Walk::word);
    return walk == std::end(WALKS) ? -1 : walk->code;
}

std::span<const std::string_view> land_colours() {
    return COLOURS;
}

// Clamps both coordinates, so a cell beyond the edge repeats the nearest one inside. The land
// needs at least one row and one column, and rows as long as the first, since the width is taken
// from that one.
char Land::at(int x, int y) const {
    return rows[static_cast<std::size_t>(std::clamp(y, 0, height() - 1))]
               [static_cast<std::size_t>(std::clamp(x, 0, width() - 1))];
}

void Scenery::read(const std::string& file) {
    // Set before anything is parsed, because complaints name this file.
    file_ = file;
    const std::vector<SourceLine> lines = kit_.country(file);
    for (const Statement& statement : statements_of(lines)) {
        read(statement);
    }
}

// Finds the first tile of that name. Tiles cut from pictures and those of the wall letters have no
// name, so they can't be asked for here.
int Scenery::tile_named(std::string_view name) const {
    const auto tile = std::ranges::find(tiles_, name, &LandTile::name);
    return tile == tiles_.end() ? -1 : static_cast<int>(tile - tiles_.begin());
}

// Joining goes one way: only the joins of the given thing count. For two grounds to run into each
// other without an edge, each must list the other's letter.
bool Scenery::is_same(const Thing& thing, char letter, char other) const {
    return other == letter || thing.joins.find(other) != thing.joins.npos;
}

LandCell Scenery::cell(const Land& land, int x, int y) const {
    const char letter = land.at(x, y);
    const auto found = things_.find(letter);
    if (found == things_.end()) {
        // A letter that nobody described gets tile 0 four times and walk code 0, so callers that
        // care ask knows() first.
        return {};
    }
    const Thing& thing = found->second;
    LandCell cell;
    // A ground picks each quarter of the cell by its neighbours on that quarter's side: the one
    // beside, the one above or below, and the one across the corner. Past the map's border the
    // land repeats itself, so no edge is drawn there.
    if (!thing.edges.tiles.empty()) {
        cell.walk = thing.walk.front();
        for (int quarter = 0; quarter < 4; ++quarter) {
            const int right = quarter % 2, down = quarter / 2;
            const int dx = right ? 1 : -1, dy = down ? 1 : -1;
            const bool beside = is_same(thing, letter, land.at(x + dx, y));
            const bool above = is_same(thing, letter, land.at(x, y + dy));
            int& tile = cell.tiles[static_cast<std::size_t>(quarter)];
            // Both sides go on but the corner between them doesn't: an inner corner, taken from
            // the two by two bends. Without bends the plain ground is used.
            if (beside && above && !is_same(thing, letter, land.at(x + dx, y + dy)) &&
                !thing.bends.tiles.empty()) {
                tile = thing.bends.at(right, down);
            } else if (beside && above) {
                // The remainder lets a ground be a single tile: with a grid one wide and one high,
                // all four quarters take tile 0, 0.
                tile = thing.grid.at(right % thing.grid.width, down % thing.grid.height());
            } else {
                // Column and row 1 of the edges are the middle, 0 and 2 the outer sides. For the
                // upper right quarter with other land to its right and its own above, this is
                // column 2, row 1.
                tile = thing.edges.at(beside ? 1 : right * 2, above ? 1 : down * 2);
            }
        }
        return cell;
    }
    // Which part of a larger thing it is: the same letters before it tell.
    const int width = thing.grid.width / CELL, height = thing.grid.height() / CELL;
    int left = 0, up = 0;
    // The check against x ends the loop at the border. Beyond it at() keeps returning the border's
    // own letter, so the count would never stop.
    while (left < x && land.at(x - left - 1, y) == letter) {
        ++left;
    }
    while (up < y && land.at(x, y - up - 1) == letter) {
        ++up;
    }
    // A longer run of one letter is the same thing repeated from where the run begins. With a
    // thing two cells wide, a cell with three like it to its left has 3 % 2 = 1 and shows the
    // right half.
    left %= width;
    up %= height;
    cell.walk = thing.walk[static_cast<std::size_t>(up * width + left)];
    for (int quarter = 0; quarter < 4; ++quarter) {
        // From cells to tiles: for left 1, up 0 and quarter 3 this is column 3, row 1 of the grid.
        cell.tiles[static_cast<std::size_t>(quarter)] =
            thing.grid.at(left * CELL + quarter % 2, up * CELL + quarter / 2);
    }
    return cell;
}

void Scenery::complain(int line, const std::string& what) {
    kit_.complain(file_, line, what);
}

void Scenery::read(const Statement& statement) {
    const std::vector<std::string_view> words = words_of(statement);
    if (words[0] == "tiles" && words.size() > 2) {
        read_tiles(statement);
    } else if ((words[0] == "land" || words[0] == INSTEAD) && words.size() > 2 &&
               words[1].size() == 1) {
        // The walk word may be left out; read_thing then takes code 0. Letters must be a single
        // character, as they are the keys of things_.
        read_thing(statement);
    } else if (words[0] == "block" && words.size() == 2 && statement.below.size() == CELL) {
        pinned_.push_back(
            {number_word(words[1]), {{statement.below[0].text, statement.below[1].text}}});
    } else if (words[0] == "letters" && words.size() == 2 && colours_word(words[1]) >= 0) {
        add_letters(words[1]);
    } else if (words[0] == "moves") {
        for (const Statement& motion : statements_of(statement.below)) {
            const std::vector<std::string_view> parts = words_of(motion);
            const int tile = parts.size() > 1 ? tile_named(parts[1]) : -1;
            if (parts.size() > 1 && tile < 0) {
                complain(motion.line, "There is no tile " + std::string(parts[1]) + ".");
            }
            // A motion is kept even after a complaint about its tile, with -1 as for one that
            // names none.
            motions_.push_back({std::string(parts[0]), tile});
        }
    } else {
        complain(statement.line, "That is neither tiles nor land, a block or what moves.");
    }
}

int Scenery::add_tile(LandTile tile) {
    // Name and slot don't count in the comparison, so a picture may share a tile that was read
    // under a name or with a fixed slot.
    const auto same = std::ranges::find_if(tiles_, [&](const LandTile& other) {
        return other.colours == tile.colours && other.picture == tile.picture;
    });
    if (same != tiles_.end()) {
        return static_cast<int>(same - tiles_.begin());
    }
    tiles_.push_back(std::move(tile));
    return static_cast<int>(tiles_.size()) - 1;
}

/// The creatures that look like letters, two tiles a side, where the game looks for the words on
/// the walls of ruins.
void Scenery::add_letters(std::string_view colours) {
    constexpr int FIRST = 128, ACROSS = 8, BAND = 32, ROW = 16;
    constexpr std::array<int, 4> OWN_PLACES[] = {{91, 92, 77, 93}, {78, 79, 94, 95}}; // Y and Z
    const SketchBook book(kit_, "letters.sketch.txt");
    for (int number = 0; number < 26; ++number) {
        const char letter = static_cast<char>('A' + number);
        const Sketch* sketch = book.find({&letter, 1});
        const PixelBuffer picture =
            sketch ? sketch->fitted({CELL * TILE, CELL * TILE}) : PixelBuffer();
        // The letters stand in bands of eight, each letter two slots wide and two rows high. J is
        // number 9: 128 + 32 + 2 = 162, so it takes 162, 163, 178 and 179. X ends at 223; Y would
        // start at 224, past the last slot of a tileset, hence the places of their own.
        const int first = FIRST + number / ACROSS * BAND + number % ACROSS * CELL;
        const std::array<int, 4> places =
            letter < 'Y' ? std::array{first, first + 1, first + ROW, first + ROW + 1}
                         : OWN_PLACES[letter - 'Y'];
        for (int part = 0; part < 4; ++part) {
            LandTile tile{.picture = PixelBuffer(TILE, TILE),
                          .colours = colours_word(colours),
                          .slot = places[static_cast<std::size_t>(part)]};
            tile.picture.blit(picture, {part % 2 * TILE, part / 2 * TILE, TILE, TILE}, 0, 0);
            // Not through add_tile: two parts that look alike would become one tile, and one of
            // their slots would stay unfilled.
            tiles_.push_back(std::move(tile));
        }
    }
}

/// "tiles COLOURS NAME NAME@SLOT ...", and the tiles side by side.
void Scenery::read_tiles(const Statement& statement) {
    const std::vector<std::string_view> words = words_of(statement);
    const int colours = colours_word(words[1]);
    std::vector<LandTile> row;
    for (std::size_t i = 2; i < words.size(); ++i) {
        // Without an @ the search finds nothing, and substr then takes the whole word, which is
        // how the next line knows that no slot was asked for. A word like "wall@5" gives the name
        // wall and slot 5.
        const std::string_view name = words[i].substr(0, words[i].find('@'));
        const int slot = name == words[i] ? -1 : number_word(words[i].substr(name.size() + 1));
        row.push_back({std::string(name), PixelBuffer(TILE, TILE), colours, slot});
    }
    // Eight lines are needed, each with one group of eight pixels per name. The tiles wait in row
    // until all of that holds, so a faulty statement adds none of them.
    bool sound = colours >= 0 && statement.below.size() == TILE;
    for (int y = 0; sound && y < TILE; ++y) {
        const std::vector<std::string_view> pixels =
            words_of(statement.below[static_cast<std::size_t>(y)].text);
        sound = pixels.size() == row.size();
        for (std::size_t i = 0; sound && i < row.size(); ++i) {
            sound = pixels[i].size() == TILE && draw_row(row[i].picture, 0, y, pixels[i]);
        }
    }
    if (!sound) {
        complain(statement.line, "These tiles are not drawn as their names say.");
        return;
    }
    for (LandTile& tile : row) {
        tiles_.push_back(std::move(tile)); // even if two look alike: names must find them
    }
}

/// With several colours each row of tiles takes the next, and the last one holds for the rest. Of a
/// row that says "bloom/light" the left half takes the first.
Scenery::Grid Scenery::read_picture(const Statement& statement,
                                    std::span<const std::string_view> colours) {
    Grid grid;
    const std::span<const SourceLine> rows = statement.below;
    const std::size_t width = rows.empty() ? 0 : rows[0].text.size();
    PixelBuffer picture(static_cast<int>(width), static_cast<int>(rows.size()));
    // Width and height must both be whole tiles, and the loop below also wants every row as long
    // as the first.
    bool sound = !rows.empty() && width % TILE == 0 && rows.size() % TILE == 0;
    for (std::size_t y = 0; y < rows.size(); ++y) {
        sound = sound && rows[y].text.size() == width &&
                draw_row(picture, 0, static_cast<int>(y), rows[y].text);
    }
    if (!sound) {
        complain(statement.line, "A picture is drawn with .-+# in whole tiles.");
        return grid;
    }
    grid.width = picture.width / TILE;
    for (int y = 0; y < picture.height; y += TILE) {
        // With two colours and four rows of tiles, the first row takes the first colour and the
        // other three the second.
        const std::string_view row =
            colours[std::min(static_cast<std::size_t>(y / TILE), colours.size() - 1)];
        const std::string_view left = row.substr(0, row.find('/'));
        const std::string_view right = left == row ? row : row.substr(left.size() + 1);
        for (int x = 0; x < picture.width; x += TILE) {
            // Compares the tile's left edge with the middle of the picture. In one three tiles
            // wide, x is 0, 8 and 16 of 24, so the middle tile still takes the left colour.
            const int tile_colours = colours_word(2 * x < picture.width ? left : right);
            if (tile_colours < 0) {
                complain(statement.line, "A picture takes colours that have a name.");
                // Tiles added before this stay in the list, but the empty grid makes read_thing
                // refuse the land.
                return {};
            }
            PixelBuffer tile(TILE, TILE);
            tile.blit(picture, {x, y, TILE, TILE}, 0, 0);
            grid.tiles.push_back(add_tile({{}, std::move(tile), tile_colours}));
        }
    }
    return grid;
}

Scenery::Grid Scenery::read_names(std::span<const SourceLine> rows) {
    Grid grid;
    for (const SourceLine& row : rows) {
        const std::vector<std::string_view> names = words_of(row.text);
        // A width of 0 means that no row has been read yet; the first one sets it for the rest.
        if (grid.width != 0 && grid.width != std::ssize(names)) {
            complain(row.number, "This row of tiles is shorter or longer than the others.");
            return {};
        }
        grid.width = static_cast<int>(names.size());
        for (const std::string_view name : names) {
            const int tile = tile_named(name);
            if (tile < 0) {
                complain(row.number, "There is no tile " + std::string(name) + ".");
                return {};
            }
            grid.tiles.push_back(tile);
        }
    }
    return grid;
}

void Scenery::read_walk(Thing& thing, int line, std::span<const SourceLine> rows) {
    std::vector<int> codes;
    for (const SourceLine& row : rows) {
        for (const std::string_view word : words_of(row.text)) {
            codes.push_back(walk_code(word));
        }
    }
    // Only the number of words is compared, not how they are split into rows. On a mismatch or an
    // unknown word the thing keeps the one code that read_thing gave to all its cells.
    if (codes.size() != thing.walk.size() || std::ranges::count(codes, -1) > 0) {
        complain(line, "There must be a word for how one walks on each cell.");
        return;
    }
    thing.walk = std::move(codes);
}

/// "land LETTER NAME WALK", and below it a picture or rows of tile names.
void Scenery::read_thing(const Statement& statement) {
    const std::vector<std::string_view> words = words_of(statement);
    Thing thing;
    const std::vector<Statement> parts = statements_of(statement.below);
    std::vector<SourceLine> names;
    for (const Statement& part : parts) {
        const std::vector<std::string_view> about = words_of(part);
        if (about[0] == "picture" && about.size() > 1) {
            thing.grid = read_picture(part, std::span(about).subspan(1));
        } else if (about[0] == "edges") {
            thing.edges = read_names(part.below);
        } else if (about[0] == "bends") {
            thing.bends = read_names(part.below);
        } else if (about[0] == "joins" && about.size() == 2) {
            thing.joins = about[1];
        } else if (about[0] != "walk") {
            // Whatever starts with no known word is taken as a row of tile names. A walk part is
            // left for later, as it can be checked only once the number of cells is known.
            names.push_back({part.line, 0, std::string(part.text)});
        }
    }
    // Rows of names win over a picture if both are given.
    if (!names.empty()) {
        thing.grid = read_names(names);
    }
    const bool ground = !thing.edges.tiles.empty();
    // Whole cells only: four by four tiles make 4, and a grid one tile wide makes 0. That is too
    // little for a thing, but enough for a ground, which needs nine edge tiles and at least one
    // tile in its grid.
    const int cells = thing.grid.width / CELL * (thing.grid.height() / CELL);
    const int walk = words.size() > 3 ? walk_code(words[3]) : 0;
    if (walk < 0 ||
        (ground ? thing.edges.tiles.size() != 9 || thing.grid.tiles.empty() : cells == 0)) {
        complain(statement.line, "This land is not whole.");
        return;
    }
    // A ground with a grid smaller than a cell still gets one code, since cell() reads the first.
    thing.walk.assign(static_cast<std::size_t>(std::max(cells, 1)), walk);
    for (const Statement& part : parts) {
        if (part.text == "walk") {
            read_walk(thing, part.line, part.below);
        }
    }
    if (words[0] == INSTEAD) {
        things_[words[1][0]] = std::move(thing);
    } else if (!things_.try_emplace(words[1][0], std::move(thing)).second) {
        complain(statement.line, "The letter " + std::string(words[1]) + " is taken.");
    }
}

} // namespace tavrel
