/*
 * Draws maps as numbered grounds made of softened 8-bit scenery, and writes the tilesets that they
 * need. The constructor reads the looks, takes the moving pictures from the first look's scenery
 * and fills the common tileset with grounds of fixed numbers. After that blocks_of asks a look for
 * the habit and the tiles of each cell, and the look's tileset grows by whatever ground is new. So
 * write has to come last, when all maps are drawn.
 */
#include "cartridge_kit/gen3/world/land_painter.h"

#include <algorithm>

#include "cartridge_kit/gen3/graphics/land_tiles.h"
#include "cartridge_kit/gen3/world/land_look.h"
#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/gen3/world/behaviors.h"

namespace tavrel {

namespace {

/// What the 8-bit handhelds' words for a cell mean here.
struct Habit {
    std::string_view word;
    int tolquay, other;
};
// Ice is the one word whose number differs between the groups. A word that is missing here gives 0
// in behaviour_of.
constexpr Habit HABITS[] = {{"grass", 2, 2},       {"ice", 32, 35},        {"water", 21, 21},
                            {"pit", 97, 97},       {"mat_down", 101, 101}, {"door", 105, 105},
                            {"mat_left", 99, 99},  {"mat_up", 100, 100},   {"stairs", 96, 96},
                            {"cave", 96, 96},      {"mat_right", 98, 98},  {"counter", 128, 128},
                            {"hop_right", 56, 56}, {"hop_left", 57, 57},   {"hop_down", 59, 59}};
// Doors and counters stand here and among the habits: such a cell blocks the way and still has a
// behaviour.
constexpr std::string_view WALLS[] = {"wall",  "beyond", "cut",     "headbutt", "counter",
                                      "books", "pc",     "radio",   "map",      "shelf",
                                      "tv",    "window", "incense", "door",     "whirlpool"};

bool is_wall(int walk) {
    return std::ranges::any_of(WALLS,
                               [walk](std::string_view word) { return walk_code(word) == walk; });
}

int behaviour_of(const Gen3Kit& kit, int walk) {
    const auto* habit = std::ranges::find_if(
        HABITS, [walk](const Habit& candidate) { return walk_code(candidate.word) == walk; });
    return habit == std::end(HABITS) ? 0 : kit.is(Gen3Group::HAWE) ? habit->other : habit->tolquay;
}

/// A picture of two by two tiles that goes on at the other side, moved along.
PixelBuffer drifting(const PixelBuffer& tile, int x, int y) {
    constexpr int SIDE = 2 * TILE;
    PixelBuffer picture(SIDE, SIDE);
    for (int row = 0; row < SIDE; ++row) {
        for (int column = 0; column < SIDE; ++column) {
            picture.set(column, row, tile.at((column + x) % TILE, (row + y) % TILE));
        }
    }
    return picture;
}

LandMotion motion_of(const Scenery& scenery) {
    const auto tile = [&](std::string_view name) {
        const int number = scenery.tile_named(name);
        return number < 0 ? PixelBuffer(TILE, TILE)
                          : softened(scenery.tiles()[static_cast<std::size_t>(number)]);
    };
    LandMotion motion;
    for (int i = 0; i < TILE; ++i) {
        // Frame i lies i pixels further right, and from the fifth frame on one pixel higher. For i
        // = 5 the offsets are 3 and 1.
        motion.water.push_back(drifting(tile("sea"), TILE - i, i / 4));
    }
    for (int i = 0; i < TILE; i += 2) {
        motion.waterfall.push_back(drifting(tile("fall_a"), 0, TILE - i));
    }
    // TILE - 1 is one step the other way, so the flower stands, leans left, stands and leans
    // right.
    for (const int lean : {0, 1, 0, TILE - 1}) {
        PixelBuffer flower = drifting(tile("flower"), 0, 0);
        const PixelBuffer bent = drifting(tile("flower"), lean, 0);
        for (const int top : {0, TILE}) {
            flower.blit(bent, {0, top, 2 * TILE, TILE / 2}, 0, top);
        }
        motion.flower.push_back(flower);
    }
    return motion;
}

/// How many palettes and tiles the common tileset has; those of a look follow.
int common_palettes(const Gen3Kit& kit) {
    return kit.is(Gen3Group::HAWE) ? 7 : 6;
}
// The tiles and grounds of a look begin at this number and have what is left up to 1024.
int common_tiles(const Gen3Kit& kit) {
    return kit.is(Gen3Group::HAWE) ? 640 : 512;
}

} // namespace

/// A look with the tileset that grows as its maps are drawn.
struct LandPainter::Painted {
    // The set takes its name from look, so look must stay declared before it: members are made in
    // the order of their declaration.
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

    // Gives one entry of a ground, with the tile's number in the low bits and the palette from bit
    // 12 on. Tile 515 with palette 7 is 515 + 28672 = 29187.
    int entry(GroundSet& into, int tile, int quarter, bool clear) {
        const LandTile& drawn = scenery.tiles()[static_cast<std::size_t>(tile)];
        const int palette = (palettes + land_palette_of(drawn.colours)) << 12;
        const MovingTiles moving = moving_tiles(kit_);
        if (drawn.name == "sea") {
            return (moving.water + quarter) | palette;
        }
        if (drawn.name == "fall_a" || drawn.name == "fall_b") {
            return (moving.waterfall + quarter) | palette;
        }
        // The moving flower is drawn without regard to clear, so a flower that lies over another
        // tile becomes a still tile of the set instead.
        if (drawn.name == "flower" && !clear) {
            return (moving.flower + quarter) | palette;
        }
        return into.tile(softened(drawn, clear)) | palette;
    }

    // What the look says of a letter goes before what the walk code of the cell says, but either
    // of them can make a wall. Without a row for the letter, level 3 and a single layer remain
    // from the defaults.
    LandLook::Ground habit(const Land& land, int x, int y) const {
        const int walk = scenery.cell(land, x, y).walk;
        LandLook::Ground ground;
        const auto own = look.grounds.find(land.at(x, y));
        if (own != look.grounds.end()) {
            ground = own->second;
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
        GroundSet::Ground ground{{}, own.behaviour, own.layers};
        // A name that is not found gives a negative number, which is no index, so tile 0 is taken
        // for it.
        const int below = std::max(scenery.tile_named(own.below), 0);
        const Gen3Group group = kit_.layout.group;
        // Reflections lie above the lower layer, so only what shows them is drawn there.
        const std::size_t flat = Gen3Behavior::is_water_mirror(own.behaviour, group) ||
                                         Gen3Behavior::is_ice_mirror(own.behaviour, group)
                                     ? 0
                                     : 4;
        for (std::size_t quarter = 0; quarter < 4; ++quarter) {
            const int tile = cell.tiles[quarter], part = static_cast<int>(quarter);
            if (own.layers == GroundSet::FLAT) {
                ground.tiles[quarter + flat] = entry(into, tile, part, false);
            } else {
                // With two layers, entries 0 to 3 show the tile below and 4 to 7 the cell's own,
                // drawn clear so that the lower one can be seen through it.
                ground.tiles[quarter] = entry(into, below, part, false);
                ground.tiles[quarter + 4] = entry(into, tile, part, true);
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
        // The list is asked whether it is empty before the new look goes in, so the answer is true
        // for the first look alone.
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
        return *looks_.front();
    }
    return **found;
}

/// What all lands share: ground that the game itself looks for, moving tiles, and one ground for
/// each behaviour, with its number on it, for whoever tries them out.
void LandPainter::paint_common() {
    constexpr int UNDERLAY = 20, FIRST_BEHAVIOUR = 64, BEHAVIOURS = 240;
    // Fixed tiles go in before any ground is drawn. GroundSet::tile takes the first empty place,
    // and would otherwise settle on numbers that are needed here.
    common_.set_tile(0, PixelBuffer(TILE, TILE));
    common_.set_tile(UNDERLAY, PixelBuffer(TILE, TILE, 1));
    const MovingTiles moving = moving_tiles(kit_);
    for (const auto& [first, pictures] :
         {std::pair(moving.water, &motion_.water), std::pair(moving.waterfall, &motion_.waterfall),
          std::pair(moving.flower, &motion_.flower)}) {
        for (int quarter = 0; quarter < 4; ++quarter) {
            PixelBuffer tile(TILE, TILE);
            tile.blit(pictures->front(), {quarter % 2 * TILE, quarter / 2 * TILE, TILE, TILE}, 0,
                      0);
            common_.set_tile(first + quarter, tile);
        }
    }
    Painted& outdoors = *looks_.front();
    std::map<int, char> letters;
    for (const auto& [letter, ground] : outdoors.look.grounds) {
        letters.try_emplace(ground.behaviour, letter);
    }
    for (const auto& painted : looks_) {
        for (const auto& [letter, ground] : painted->look.grounds) {
            for (const int number : ground.numbers) {
                const bool is_common = number < common_tiles(kit_);
                // Common numbers are drawn by the first look alone, as its entries use the common
                // palettes. Another look would replace the ground with one that points to palettes
                // of its own.
                if (!is_common || painted == looks_.front()) {
                    GroundSet& set = is_common ? common_ : painted->set;
                    set.set(number, painted->ground(set, {{std::string(1, letter)}}, 0, 0));
                }
            }
        }
    }
    for (int behaviour = 0; behaviour < BEHAVIOURS; ++behaviour) {
        const auto letter = letters.find(behaviour);
        const char drawn = letter == letters.end() ? '.' : letter->second;
        GroundSet::Ground ground = outdoors.ground(common_, {{std::string(1, drawn)}}, 0, 0);
        // The drawing may come from a letter with another habit, such as '.', so the behaviour is
        // set afterwards.
        ground.behaviour = behaviour;
        const std::string digits = format_text("%03d", behaviour);
        for (std::size_t i = 0; i < digits.size(); ++i) {
            // Three digits take the first three entries of the upper layer: 105 shows 1 and 0 side
            // by side and 5 below the 1. Without palette bits they use palette 0.
            ground.tiles[4 + i] = common_.tile(digit_tile(digits[i] - '0'));
        }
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
            // Grounds with fixed numbers were put in by paint_common. Others get a number at their
            // first use and keep it for all later maps of this look.
            const int number = habit.numbers.empty()
                                   ? painter.set.number_of(painter.ground(painter.set, land, x, y))
                                   : habit.numbers.front();
            // The ground fills the low ten bits, the wall is bit 10 and the level begins at bit
            // 12. Ground 520 as a wall at level 3 gives 520 + 1024 + 12288 = 13832.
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
    // Brought to the exact size of the common palettes, so that a look's own colours begin at the
    // palette number that Painted adds to its entries.
    shared.resize(common);
    common_.write(shared, GENERAL_MOTION);
    for (const auto& look : looks_) {
        Bytes palettes = shared;
        const Bytes own = land_palettes(kit_, look->look.colours);
        palettes.insert(palettes.end(), own.begin(), own.end());
        palettes.resize(ALL_PALETTES * COLOURS);
        // The tiles that move lie in the common tileset, which names the routine, so a look names
        // none.
        look->set.write(palettes, "");
    }
    write_motion(kit_, motion_);
}

} // namespace tavrel
