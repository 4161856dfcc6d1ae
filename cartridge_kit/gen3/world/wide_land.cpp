/*
 * Makes wide land out of 8-bit scenery: its colours, softened tiles, tilesets and maps. Each look
 * that read_looks finds becomes a Painted, which turns a cell into eight tile entries and a
 * behaviour, while GroundSet gives equal tiles and equal grounds a shared number. The constructor
 * of LandPainter claims the fixed numbers of the common set first; then blocks_of draws map after
 * map and lets the sets of the looks grow. write comes after the last map, and only there is the
 * size of a set checked against its room.
 */
#include "cartridge_kit/gen3/world/wide_land.h"

#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/drawing.h"
#include "cartridge_kit/gen3/graphics/wide_graphics.h"
#include "game/core/handheld.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

constexpr const char* FILE_NAME = "wide/grounds.txt";

/// What the 8-bit handhelds' words for a cell mean here.
struct Habit {
    std::string_view word;
    int tolquay, other;
};
// Each word is compared by its walk code and not by its text. Stairs and caves both become 96, and
// ice alone depends on the group.
constexpr Habit HABITS[] = {{"grass", 2, 2},       {"ice", 32, 35},        {"water", 21, 21},
                            {"pit", 97, 97},       {"mat_down", 101, 101}, {"door", 105, 105},
                            {"mat_left", 99, 99},  {"mat_up", 100, 100},   {"stairs", 96, 96},
                            {"cave", 96, 96},      {"mat_right", 98, 98},  {"counter", 128, 128},
                            {"hop_right", 56, 56}, {"hop_left", 57, 57},   {"hop_down", 59, 59}};
// These words block the way. A door or a counter does so too, although behaviour_of gives it a
// number as well.
constexpr std::string_view WALLS[] = {"wall",  "beyond", "cut",     "headbutt", "counter",
                                      "books", "pc",     "radio",   "map",      "shelf",
                                      "tv",    "window", "incense", "door",     "whirlpool"};

bool is_wall(int walk) {
    return std::ranges::any_of(WALLS,
                               [walk](std::string_view word) { return walk_code(word) == walk; });
}

// A walk code without a habit, such as that of plain floor or of a wall, gives behaviour 0.
int behaviour_of(const Gen3Kit& kit, int walk) {
    const auto* habit = std::ranges::find_if(
        HABITS, [walk](const Habit& candidate) { return walk_code(candidate.word) == walk; });
    return habit == std::end(HABITS) ? 0 : kit.is(Gen3Group::HAWE) ? habit->other : habit->tolquay;
}

/// Two kinds of land share a palette: four shades each, and what lies between those.
constexpr int KINDS = 8, SHADES = 4, RAMP = 7;

int palette_of(int kind) {
    // Kinds 4 and 5 share palette 2. The odd one of a pair has its colours seven places further
    // on, as softened and land_palettes both reckon.
    return kind / 2;
}

/// A tile of four shades, of which neighbours melt into each other. With `clear`, the meadow is
/// left out.
PixelBuffer softened(const LandTile& tile, bool clear) {
    PixelBuffer picture(TILE, TILE);
    // Place 0 is kept free for what is clear, so an even kind begins at 1 and an odd one at 8.
    const int first = 1 + tile.colours % 2 * RAMP;
    const auto shade = [&](int x, int y) {
        // Beyond the edge the nearest pixel is repeated. It has the same shade as the pixel that
        // asks, so an edge never makes a pixel melt by itself.
        return tile.picture.at(std::clamp(x, 0, TILE - 1), std::clamp(y, 0, TILE - 1));
    };
    for (int y = 0; y < TILE; ++y) {
        for (int x = 0; x < TILE; ++x) {
            const int own = shade(x, y);
            // A pixel melts if at least two of its four neighbours are exactly one shade further
            // on. The last shade has none after it and stays as it is.
            const bool melts = own + 1 < SHADES &&
                               (shade(x - 1, y) == own + 1) + (shade(x + 1, y) == own + 1) +
                                       (shade(x, y - 1) == own + 1) + (shade(x, y + 1) == own + 1) >
                                   1;
            // The blends lie behind the four shades in the palette. In an odd kind, shade 2
            // between pixels of shade 3 becomes 8 + 4 + 2 = 14, where land_palettes has put the
            // mixture of those two.
            const int colour = melts ? SHADES + own : own;
            // Clear goes by the pixel's own shade, so a pixel of shade 1 is left out even where it
            // would melt. Colour 0 lets the lower layer show.
            picture.set(x, y, static_cast<std::uint8_t>(clear && own == 1 ? 0 : first + colour));
        }
    }
    return picture;
}

/// A picture of two by two tiles that goes on at the other side, moved along.
PixelBuffer drifting(const PixelBuffer& tile, int x, int y) {
    constexpr int SIDE = 2 * TILE;
    PixelBuffer picture(SIDE, SIDE);
    for (int row = 0; row < SIDE; ++row) {
        for (int column = 0; column < SIDE; ++column) {
            // The remainder wraps the tile on both axes. With x = 7, column 1 is read from column
            // 0, so the picture has moved one pixel to the right. The offsets must not be
            // negative, or the remainder could be too.
            picture.set(column, row, tile.at((column + x) % TILE, (row + y) % TILE));
        }
    }
    return picture;
}

// A tile that the scenery lacks is replaced by a blank one, so each list still gets its full
// number of frames.
LandMotion motion_of(const Scenery& scenery) {
    const auto tile = [&](std::string_view name) {
        const int number = scenery.tile_named(name);
        return number < 0 ? PixelBuffer(TILE, TILE)
                          : softened(scenery.tiles()[static_cast<std::size_t>(number)], false);
    };
    LandMotion motion;
    for (int i = 0; i < TILE; ++i) {
        motion.water.push_back(drifting(tile("sea"), TILE - i, i / 4));
    }
    for (int i = 0; i < TILE; i += 2) {
        // Each frame lies two pixels lower than the one before. After 0, 2, 4 and 6 the next step
        // would be 8, a whole tile, so the first frame follows without a jump.
        motion.waterfall.push_back(drifting(tile("fall_a"), 0, TILE - i));
    }
    for (const int lean : {0, 1, 0, TILE - 1}) {
        PixelBuffer flower = drifting(tile("flower"), 0, 0);
        const PixelBuffer bent = drifting(tile("flower"), lean, 0);
        for (const int top : {0, TILE}) {
            // Only the upper four rows of each tile come from the bent picture; the lower four
            // stay still, so the flower sways on its foot.
            flower.blit(bent, {0, top, 2 * TILE, TILE / 2}, 0, top);
        }
        motion.flower.push_back(flower);
    }
    return motion;
}

/// A figure of three by five pixels with room to read it.
PixelBuffer digit(int number) {
    // Fifteen signs for each digit, read row by row, three to a row. The number must be from 0 to
    // 9, as it is used as an index.
    constexpr std::string_view DIGITS[] = {"####.##.##.####", ".#.##..#..#.###", "##...#.#.#..###",
                                           "##...#.#...###.", "#.##.####..#..#", "####..##...###.",
                                           ".###..####.####", "###..#.#..#..#.", "####.#####.####",
                                           "####.####..###."};
    constexpr int LIGHT = 1, LINE = 4;
    PixelBuffer picture(TILE, TILE);
    // The light field reaches one pixel beyond the figure on each side, so the digit can be read
    // on any ground.
    picture.fill({1, 1, 5, 7}, LIGHT);
    for (int i = 0; i < 15; ++i) {
        if (DIGITS[number][static_cast<std::size_t>(i)] == '#') {
            picture.set(2 + i % 3, 2 + i / 3, LINE);
        }
    }
    return picture;
}

/// The colours of land/colours.txt for a time and place, four palettes of two kinds each.
Bytes land_palettes(Gen3Kit& kit, std::string_view place) {
    std::array<std::array<Color, SHADES>, KINDS> kinds{};
    // The second file is read over the first, so a kind that both of them tell takes its shades
    // from wide/land_colours.txt.
    for (const char* file : {"land/colours.txt", "wide/land_colours.txt"}) {
        const std::vector<SourceLine> lines = kit.country(file);
        for (const Statement& section : statements_of(lines)) {
            for (const Statement& row : statements_of(section.below)) {
                const std::vector<std::string_view> words = words_of(row);
                const auto kind = std::ranges::find(land_colours(), words[0]);
                // A row counts only under the wanted place, with a known kind and exactly four
                // colours. Others are passed over without a complaint, since most sections belong
                // to other places.
                if (section.text == place && kind != land_colours().end() &&
                    words.size() == SHADES + 1) {
                    std::transform(
                        words.begin() + 1, words.end(),
                        kinds[static_cast<std::size_t>(kind - land_colours().begin())].begin(),
                        colour_word);
                }
            }
        }
    }
    Bytes bytes;
    for (std::size_t first = 0; first < KINDS; first += 2) {
        WidePalette palette;
        // The two kinds fill places 1 to 14. What they leave over, place 0 among it, stays black.
        palette.fill(BLACK);
        for (std::size_t kind = 0; kind < 2; ++kind) {
            const auto& shades = kinds[first + kind];
            for (std::size_t i = 0; i < SHADES; ++i) {
                palette[1 + kind * RAMP + i] = shades[i];
                if (i + 1 < SHADES) {
                    // Four shades have three gaps between them, which makes RAMP 4 + 3 = 7. The
                    // blend of shades i and i + 1 must lie at SHADES + i, where softened looks for
                    // it.
                    palette[1 + kind * RAMP + SHADES + i] = mixed(shades[i], shades[i + 1], 0.45F);
                }
            }
        }
        const Bytes colours = wide_colours(palette);
        bytes.insert(bytes.end(), colours.begin(), colours.end());
    }
    return bytes;
}

/// How many palettes and tiles the common tileset has; those of a look follow.
int common_palettes(const Gen3Kit& kit) {
    return kit.is(Gen3Group::HAWE) ? 7 : 6;
}
// The bound between the common set and that of a look, for tiles and for grounds alike. A number
// below it belongs to the common set.
int common_tiles(const Gen3Kit& kit) {
    return kit.is(Gen3Group::HAWE) ? 640 : 512;
}

void read_ground(Gen3Kit& kit, const Statement& row, LandLook& look) {
    const std::vector<std::string_view> words = words_of(row);
    LandLook::Ground ground;
    if (words.size() < 3 || words[0].size() != 1) {
        kit.complain(FILE_NAME, row.line, "A ground has a letter and two numbers.");
        return;
    }
    // The row has a number for each group of editions, and the words that may follow begin at the
    // fourth place either way.
    ground.behaviour = number_word(words[kit.is(Gen3Group::HAWE) ? 2 : 1]);
    for (std::size_t i = 3; i < words.size(); ++i) {
        if (words[i] == "wall") {
            ground.is_wall = true;
        } else if (words[i] == "over" && i + 1 < words.size()) {
            // The name of the lower tile is taken along with the word, and its presence is what
            // later gives the ground two layers.
            ground.below = words[++i];
        } else if (i + 1 < words.size() && (words[i] == "level" || words[i] == "as")) {
            const int number = number_word(words[++i]);
            if (words[i - 1] == "level") {
                ground.level = number;
            } else {
                // The word "as" may stand more than once. Each number gets the ground in
                // paint_common, but maps use the first.
                ground.numbers.push_back(number);
            }
        } else {
            kit.complain(FILE_NAME, row.line, "No ground is " + std::string(words[i]) + ".");
        }
    }
    look.grounds[words[0][0]] = ground;
}

} // namespace

std::vector<LandLook> read_looks(Gen3Kit& kit) {
    std::vector<LandLook> looks;
    const std::vector<SourceLine> lines = kit.country(FILE_NAME);
    for (const Statement& block : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(block);
        if (words[0] != "look" || words.size() < 4) {
            kit.complain(FILE_NAME, block.line, "A look has a name, colours and files.");
            // The rows below a bad block are skipped with it, so one mistake brings one complaint.
            continue;
        }
        LandLook& look = looks.emplace_back();
        look.name = words[1];
        look.colours = words[2];
        look.files.assign(words.begin() + 3, words.end());
        for (const Statement& row : statements_of(block.below)) {
            read_ground(kit, row, look);
        }
    }
    return looks;
}

GroundSet::GroundSet(Gen3Kit& kit, std::string name, int first, int room)
    : kit_(kit), name_(std::move(name)), first_(first), room_(room) {}

// Pictures are compared by their bytes as the cartridge stores them, so the same drawing from two
// places shares one tile.
int GroundSet::tile(const PixelBuffer& picture) {
    const Bytes bytes = wide_tiles(picture);
    const auto [known, is_new] = tile_numbers_.try_emplace(bytes, 0);
    if (is_new) {
        std::size_t number = 0;
        // Takes the first empty place, which may be a gap that set_tile has left, or else the
        // place behind the last. With 512 as the first number and three tiles there, the next one
        // is 515.
        while (number < tiles_.size() && !tiles_[number].empty()) {
            ++number;
        }
        known->second = first_ + static_cast<int>(number);
        set_tile(known->second, picture);
    }
    return known->second;
}

// The number must not be below first_. A place beyond the end leaves empty ones before it, which
// tile fills later. The picture is not entered among the known ones, so tile can give the same
// drawing a second number.
void GroundSet::set_tile(int number, const PixelBuffer& picture) {
    const auto place = static_cast<std::size_t>(number - first_);
    tiles_.resize(std::max(tiles_.size(), place + 1));
    tiles_[place] = wide_tiles(picture);
}

int GroundSet::number_of(const Ground& ground) {
    const auto [known, is_new] = numbers_.try_emplace(ground, 0);
    if (is_new) {
        // If nothing is free, the search ends behind the last ground, and set makes the list one
        // longer.
        const auto free = std::ranges::find(taken_, false);
        known->second = first_ + static_cast<int>(free - taken_.begin());
        set(known->second, ground);
    }
    return known->second;
}

void GroundSet::set(int number, const Ground& ground) {
    const auto place = static_cast<std::size_t>(number - first_);
    grounds_.resize(std::max(grounds_.size(), place + 1));
    // Both lists must have the same length, as number_of finds its place in one and uses it in the
    // other. New places begin as not taken.
    taken_.resize(grounds_.size());
    grounds_[place] = ground;
    taken_[place] = true;
}

void GroundSet::write(const Bytes& palettes, const std::string& motion) {
    constexpr std::size_t TILE_BYTES = 32;
    // Tiles and grounds have the same bound. When either passes it, nothing of this set is put in,
    // and the complaint names both counts.
    if (std::ssize(tiles_) > room_ || std::ssize(grounds_) > room_) {
        kit_.complain(format_text("%s has %zu tiles and %zu grounds, and there is room for %d.",
                                  name_.c_str(), tiles_.size(), grounds_.size(), room_));
        return;
    }
    const bool is_other = kit_.is(Gen3Group::HAWE);
    Bytes tiles;
    for (const Bytes& tile : tiles_) {
        tiles.insert(tiles.end(), tile.begin(), tile.end());
        // Rounds up to whole tiles of 32 bytes, so 40 bytes would become 64. Every number depends
        // on the tiles before it having their full size.
        tiles.resize((tiles.size() + TILE_BYTES - 1) / TILE_BYTES * TILE_BYTES);
        // An empty place still takes up a tile, or all tiles behind it would move to lower
        // numbers.
        if (tile.empty()) {
            tiles.resize(tiles.size() + TILE_BYTES);
        }
    }
    // How many grounds there are shows only in the distance of their habits from their tiles.
    KitBlock grounds, habits;
    for (const Ground& ground : grounds_) {
        for (const int entry : ground.tiles) {
            grounds.add_word(entry);
        }
        // A ground that hides people has layers 0, and any other has 1.
        const int layers = ground.hides ? 0 : 1;
        if (is_other) {
            constexpr int GRASS = 1, WATER = 2;
            const int behaviour = ground.behaviour;
            const bool is_water =
                (behaviour >= 16 && behaviour <= 21) || (behaviour >= 80 && behaviour <= 83);
            const int terrain = behaviour == 2 || behaviour == 209 ? GRASS : is_water ? WATER : 0;
            // HAWE takes four bytes with the terrain from bit 9 and the layers from bit 29.
            // Behaviour 21 is water, so without hiding it gives 21 + 1024 + 0x20000000 =
            // 0x20000415.
            habits.add_long(behaviour | terrain << 9 | layers << 29);
        } else {
            // Here two bytes are enough, without a terrain: behaviour 21 that does not hide is
            // 0x1015.
            habits.add_word(ground.behaviour | layers << 12);
        }
    }
    const std::string label = "tileset." + name_;
    grounds.mark(label + ".habits");
    // The habits must follow the last ground directly, in the same block, as the distance between
    // the two labels tells the count.
    grounds.add(habits);

    KitBlock header;
    // The second byte is 0 for the common set and 1 for a set whose numbers begin further on.
    header.add({1, first_ > 0 ? 1 : 0, 0, 0});
    header.add_pointer(kit_.label_of("tiles", wide_pack(tiles)));
    header.add_pointer(kit_.label_of("colours", palettes));
    header.add_pointer(label + ".grounds");
    const auto add_motion = [&] {
        if (motion.empty()) {
            header.add_long(0);
        } else {
            header.add_pointer(motion, 1); // as the processor jumps to short code
        }
    };
    // The two groups of editions have the last two pointers in opposite order: HAWE wants the
    // motion before the habits, the others after them.
    if (is_other) {
        add_motion();
    }
    header.add_pointer(label + ".habits");
    if (!is_other) {
        add_motion();
    }
    kit_.place(label + ".grounds", std::move(grounds));
    kit_.place(label, std::move(header));
}

/// A look with the tileset that grows as its maps are drawn.
struct LandPainter::Painted {
    Painted(Gen3Kit& kit, LandLook its_look, bool is_first)
        : look(std::move(its_look)),
          scenery(kit),
          set(kit, look.name, common_tiles(kit), 1024 - common_tiles(kit)),
          palettes(is_first ? 0 : common_palettes(kit)),
          kit_(kit) {
        for (const std::string& file : look.files) {
            scenery.read(file);
        }
    }

    int entry(GroundSet& into, int tile, int quarter, bool clear) {
        const LandTile& drawn = scenery.tiles()[static_cast<std::size_t>(tile)];
        const int palette = (palettes + palette_of(drawn.colours)) << 12;
        const MovingTiles moving = moving_tiles(kit_);
        // Water, falls and flowers point to fixed tiles of the common set, so they add nothing to
        // the set that is being filled. The quarter picks one of the four tiles that make up the
        // moving picture.
        if (drawn.name == "sea") {
            return (moving.water + quarter) | palette;
        }
        if (drawn.name == "fall_a" || drawn.name == "fall_b") {
            return (moving.waterfall + quarter) | palette;
        }
        if (drawn.name == "flower" && !clear) {
            return (moving.flower + quarter) | palette;
        }
        // The same tile under another kind of colours needs no copy if the pixels are equal, as
        // the palette is added outside the set.
        return into.tile(softened(drawn, clear)) | palette;
    }

    LandLook::Ground habit(const Land& land, int x, int y) const {
        const int walk = scenery.cell(land, x, y).walk;
        LandLook::Ground ground;
        const auto own = look.grounds.find(land.at(x, y));
        if (own != look.grounds.end()) {
            ground = own->second;
            // A row for the letter can add a wall but cannot take away the one that the walk code
            // brings.
            ground.is_wall = ground.is_wall || is_wall(walk);
        } else {
            ground.behaviour = behaviour_of(kit_, walk);
            ground.is_wall = is_wall(walk);
        }
        return ground;
    }

    GroundSet::Ground ground(GroundSet& into, const Land& land, int x, int y) {
        const LandCell cell = scenery.cell(land, x, y);
        const LandLook::Ground own = habit(land, x, y);
        // Naming a lower tile is what makes a ground hide people. The entries begin as 0, so
        // without one the upper layer shows tile 0, which paint_common leaves blank.
        GroundSet::Ground ground{{}, own.behaviour, !own.below.empty()};
        const int below = std::max(scenery.tile_named(own.below), 0);
        for (std::size_t quarter = 0; quarter < 4; ++quarter) {
            const int tile = cell.tiles[quarter], part = static_cast<int>(quarter);
            if (ground.hides) {
                ground.tiles[quarter] = entry(into, below, part, false);
                ground.tiles[quarter + 4] = entry(into, tile, part, true);
            } else {
                ground.tiles[quarter] = entry(into, tile, part, false);
            }
        }
        return ground;
    }

    LandLook look;
    Scenery scenery;
    GroundSet set;
    int palettes; ///< the first of its own

private:
    Gen3Kit& kit_;
};

LandPainter::LandPainter(Gen3Kit& kit) : kit_(kit), common_(kit, "common", 0, common_tiles(kit)) {
    for (LandLook& look : read_looks(kit)) {
        // Each look lives behind a pointer of its own, so references to it remain good while the
        // list grows.
        looks_.push_back(std::make_unique<Painted>(kit, std::move(look), looks_.empty()));
    }
    if (!looks_.empty()) {
        motion_ = motion_of(looks_.front()->scenery);
        paint_common();
    }
}

LandPainter::~LandPainter() = default;

LandPainter::Painted& LandPainter::painted(const std::string& look) {
    const auto found = std::ranges::find_if(
        looks_, [&](const auto& painted) { return painted->look.name == look; });
    if (found == looks_.end()) {
        kit_.complain("No land looks like " + look + ".");
        // The complaint is kept by the kit, and drawing goes on with the first look.
        return *looks_.front();
    }
    return **found;
}

/// What all lands share: ground that the game itself looks for, moving tiles, and one ground for
/// each behaviour, with its number on it, for whoever tries them out.
void LandPainter::paint_common() {
    constexpr int UNDERLAY = 20, FIRST_BEHAVIOUR = 64, BEHAVIOURS = 240;
    // These numbers are claimed before anything calls tile, which would otherwise give them to the
    // first drawings that come along.
    common_.set_tile(0, PixelBuffer(TILE, TILE));
    common_.set_tile(UNDERLAY, PixelBuffer(TILE, TILE, 1));
    const MovingTiles moving = moving_tiles(kit_);
    for (const auto& [first, pictures] :
         {std::pair(moving.water, &motion_.water), std::pair(moving.waterfall, &motion_.waterfall),
          std::pair(moving.flower, &motion_.flower)}) {
        for (int quarter = 0; quarter < 4; ++quarter) {
            PixelBuffer tile(TILE, TILE);
            // Quarters run left to right and then down: quarter 3 is cut from 8, 8. The tiles
            // begin with the first frame, which is what shows until they are moved.
            tile.blit(pictures->front(), {quarter % 2 * TILE, quarter / 2 * TILE, TILE, TILE}, 0,
                      0);
            common_.set_tile(first + quarter, tile);
        }
    }
    Painted& outdoors = *looks_.front();
    std::map<int, char> letters;
    for (const auto& [letter, ground] : outdoors.look.grounds) {
        // The first letter with a behaviour keeps it, in the order of the letters, so each
        // behaviour has one drawing.
        letters.try_emplace(ground.behaviour, letter);
    }
    for (const auto& painted : looks_) {
        for (const auto& [letter, ground] : painted->look.grounds) {
            for (const int number : ground.numbers) {
                const bool is_common = number < common_tiles(kit_);
                if (!is_common || painted == looks_.front()) {
                    GroundSet& set = is_common ? common_ : painted->set;
                    // A land of one cell is enough to draw a letter. set puts the ground at the
                    // very number asked for, while number_of would choose one itself.
                    set.set(number, painted->ground(set, {{std::string(1, letter)}}, 0, 0));
                }
            }
        }
    }
    for (int behaviour = 0; behaviour < BEHAVIOURS; ++behaviour) {
        const auto letter = letters.find(behaviour);
        const char drawn = letter == letters.end() ? '.' : letter->second;
        GroundSet::Ground ground = outdoors.ground(common_, {{std::string(1, drawn)}}, 0, 0);
        // The drawn letter may have another behaviour, or none of its own, so the wanted one is
        // written over it.
        ground.behaviour = behaviour;
        const std::string digits = format_text("%03d", behaviour);
        for (std::size_t i = 0; i < digits.size(); ++i) {
            ground.tiles[4 + i] = common_.tile(digit(digits[i] - '0'));
        }
        // Behaviour 0 is ground 64 and behaviour 239 is ground 303, all within the common set.
        common_.set(FIRST_BEHAVIOUR + behaviour, ground);
    }
}

Bytes LandPainter::blocks_of(const std::string& look, const Land& land) {
    constexpr int WALL = 1 << 10;
    Painted& painter = painted(look);
    KitBlock blocks;
    for (int y = 0; y < land.height(); ++y) {
        for (int x = 0; x < land.width(); ++x) {
            const LandLook::Ground habit = painter.habit(land, x, y);
            // A letter with fixed numbers is not drawn again, since paint_common has put its
            // ground in already. For the rest, drawing also adds tiles to the look's set.
            const int number = habit.numbers.empty()
                                   ? painter.set.number_of(painter.ground(painter.set, land, x, y))
                                   : habit.numbers.front();
            // The number must fit into ten bits, below the wall at 1024. Ground 700 without a wall
            // at level 3 is 700 + 12288 = 12988.
            blocks.add_word(number | (habit.is_wall ? WALL : 0) | habit.level << 12);
        }
    }
    return std::move(blocks.bytes);
}

int LandPainter::level_of(const std::string& look, const Land& land, int x, int y) {
    return painted(look).habit(land, x, y).level;
}

void LandPainter::write() {
    constexpr std::size_t COLOURS = 32, ALL_PALETTES = 13;
    const std::size_t common = static_cast<std::size_t>(common_palettes(kit_)) * COLOURS;
    Bytes shared = land_palettes(kit_, looks_.front()->look.colours);
    // Four palettes of colours are fewer than the six or seven common ones, so zero bytes fill the
    // rest, and the look's own begin right behind them.
    shared.resize(common);
    common_.write(shared, GENERAL_MOTION);
    for (const auto& look : looks_) {
        Bytes palettes = shared;
        const Bytes own = land_palettes(kit_, look->look.colours);
        palettes.insert(palettes.end(), own.begin(), own.end());
        // Every set has thirteen palettes, 416 bytes. With six common ones, 192 shared and 128 own
        // bytes leave 96 to fill.
        palettes.resize(ALL_PALETTES * COLOURS);
        look->set.write(palettes, "");
    }
    // The common set points to the routine by its label, and the routine and its tables are put in
    // here.
    write_motion(kit_, motion_);
}

} // namespace tavrel
