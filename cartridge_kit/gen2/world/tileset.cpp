/*
 * Draws the kinds of land and writes what the cartridge needs to show them: pictures, colours,
 * blocks, walking rules and moving tiles. For each look, write_tilesets reads its land files into
 * a Scenery and lets a TilesetPlan give tiles their slots as they are asked for. That makes the
 * order matter: the train first, then the maps, and the tileset itself when the plan has seen them
 * all. Maps are turned into blocks on the way, and the block that surrounds each is returned to
 * the caller. train_ride repeats the start of this for the station and so gets the same slots.
 */
#include <algorithm>

#include "cartridge_kit/gen2/world/world_maps.h"
#include "cartridge_kit/land/tileset_plan.h"
#include "cartridge_kit/tile_sheets.h"
#include "game/core/handheld.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr int RUN = 96, SECOND_RUN = 128; ///< tiles of a run, and the slot where the second begins
// Motion programs, the records of the whirlpool and the moving pictures share this bank, because
// they refer to one another by address without a bank.
constexpr int MOTION_BANK = 63;
constexpr std::string_view STATION = "station", WHIRLPOOL = "whirlpool";

/// A kind of land with its number in the first two editions and in the third.
struct Look {
    std::string_view name;
    int number, third;
    std::vector<std::string> files;
};
// The list is built at the first call and lives as long as the program, so references and
// iterators into it stay valid.
const std::vector<Look>& looks() {
    static const std::vector<Look> LOOKS = {
        {"outdoors", 1, 1, {"land/nature.txt", "land/outdoors.txt", "land/tide.txt"}},
        {"market", 2, 2, {"land/nature.txt", "land/outdoors.txt"}},
        {"lakeside", 3, 3, {"land/nature.txt", "land/outdoors.txt"}},
        {"house", 4, 5, {"land/indoors.txt"}},
        {"home", 5, 6, {"land/indoors.txt"}},
        {"centre", 6, 7, {"land/indoors.txt"}},
        {"workshop", 9, 10, {"land/indoors.txt"}},
        {"shop", 11, 12, {"land/indoors.txt"}},
        {"arcade", 13, 14, {"land/indoors.txt", "land/arcade.txt"}},
        {STATION, 16, 17, {"land/nature.txt", "land/outdoors.txt", "land/station.txt"}},
        {"lighthouse", 18, 19, {"land/indoors.txt", "land/lighthouse.txt"}},
        {"bedroom", 19, 20, {"land/indoors.txt", "land/bedroom.txt"}},
        {"cave", 21, 24, {"land/nature.txt", "land/cave.txt"}},
        {"ruins", 23, 26, {"land/nature.txt", "land/cave.txt", "land/ruins.txt"}},
        {"ice_house", 26, 29, {"land/ice.txt"}},
        {"tunnel", 27, 30, {"land/nature.txt", "land/cave.txt"}},
    };
    return LOOKS;
}

int number_of(const Gen2Kit& kit, const Look& look) {
    return kit.third() ? look.third : look.number;
}

// This is both the limit given to the plan and the length to which write_tileset fills the block
// tables.
int block_count(const Gen2Kit& kit, const Look& look) {
    return kit.layout.tileset_block_counts[static_cast<std::size_t>(number_of(kit, look))];
}

Scenery scenery_of(Gen2Kit& kit, const Look& look) {
    Scenery scenery(kit);
    for (const std::string& file : look.files) {
        scenery.read(file);
    }
    return scenery;
}

/// The cells of the train, and of what passes by above and below it, which goes on for ever. Their
/// tiles must have low numbers, so they are laid before all others.
TrainRide lay_ride(const Scenery& scenery, TilesetPlan& plan) {
    // A cell is two tiles wide and two high. Tile x = 3, y = 1 lies in cell 1, 0 and is number 1 *
    // 2 + 1 = 3 of its four. Asking slot_of is what claims a slot for the tile.
    const auto tiles_of = [&](const Land& land) {
        Bytes tiles;
        for (int y = 0; y < 2 * land.height(); ++y) {
            for (int x = 0; x < 2 * land.width(); ++x) {
                const LandCell cell = scenery.cell(land, x / 2, y / 2);
                const int tile = cell.tiles[static_cast<std::size_t>(y % 2 * 2 + x % 2)];
                tiles.push_back(static_cast<std::uint8_t>(plan.slot_of(tile)));
            }
        }
        return tiles;
    };
    const std::string wagon(10, 'Z');
    // The wagon is ten cells by two, which gives 20 * 4 = 80 tiles; the strip is one cell by nine,
    // 2 * 18 = 36. Values in braces are worked out from left to right, so the wagon claims its
    // slots first.
    return {tiles_of({{wagon, wagon}}), tiles_of({{"j", "b", "f", ".", ".", "x", ".", "g", "j"}})};
}

/// The routines by which tiles move. In the cartridge they are code; here only their addresses
/// count.
struct Routine {
    std::string_view name;
    int address, third;
    // Whether the routine needs a tile to work on; motion_program refuses a motion that disagrees.
    bool moves_tile = false;
};
constexpr Routine ROUTINES[] = {
    {"done", 0x42A2, 0x42FB},
    {"wait", 0x42A5, 0x42FE},
    {"timer_8", 0x42A6, 0x42FF},
    {"scroll_horizontal", 0x42B0, 0x4309, true},
    {"scroll_vertical", 0x4311, 0x436A, true},
    {"water", 0x432E, 0x4402, true},
    {"flower", 0x4388, 0x456D},
    {"timer", 0x448E, 0x4673},
    {WHIRLPOOL, 0x4493, 0x4678, true},
    {"write_buffer", 0x44B1, 0x4696, true},
    {"read_buffer", 0x44BD, 0x46A2, true},
    {"water_palette", 0x44F2, 0x46D7},
    {"cave_palette", 0x452D, 0x471E},
};

// The program is a list of pairs of words, an operand and the address of a routine. The operand is
// the place of a tile in video memory, the address of a whirlpool record, or 0 for routines
// without a tile.
KitBlock motion_program(Gen2Kit& kit, const Scenery& scenery, TilesetPlan& plan,
                        const std::string& label) {
    constexpr int VIDEO_MEMORY = 0x9000, TILE_BYTES = 16, FRAMES = 4;
    std::vector<Scenery::Motion> motions = scenery.motions();
    // The closing entry is added here, so the land files need not name it.
    motions.push_back({"done"});
    KitBlock program;
    int whirling = 0;
    for (const Scenery::Motion& motion : motions) {
        const auto* const routine = std::ranges::find(ROUTINES, motion.operation, &Routine::name);
        // Both directions are checked: "water" without a tile is refused, and so is "timer" with
        // one.
        if (routine == std::end(ROUTINES) || routine->moves_tile != (motion.tile >= 0)) {
            kit.complain("No tile moves by \"" + motion.operation + "\".");
            return program;
        }
        // Slot 3, for instance, lies at 0x9000 + 3 * 16 = 0x9030.
        const int tile =
            routine->moves_tile ? VIDEO_MEMORY + plan.slot_of(motion.tile) * TILE_BYTES : 0;
        if (motion.operation == WHIRLPOOL) { // each of its tiles has pictures of its own
            const std::string target = label + ".whirl_" + std::to_string(whirling);
            KitBlock pictures;
            pictures.add_word(tile);
            // Four frames of 16 bytes belong to one tile, so the second whirling tile starts 64
            // bytes into the pictures. The 16 tiles that write_motions provides are enough for
            // four of them.
            pictures.add_address("@world_animation_assets.whirlpool.offset",
                                 whirling++ * FRAMES * TILE_BYTES);
            kit.place(target, std::move(pictures), Place::in_bank(MOTION_BANK));
            program.add_address(target);
        } else {
            program.add_word(tile);
        }
        program.add_word(kit.third() ? routine->third : routine->address);
    }
    return program;
}

void write_tileset(Gen2Kit& kit, const Scenery& scenery, TilesetPlan& plan,
                   const std::string& label, int block_count) {
    // The motion program comes before the strip is drawn, because it asks the plan for slots too,
    // and a tile that claims one here must still get its picture below.
    kit.place(label + ".motion", motion_program(kit, scenery, plan, label),
              Place::in_bank(MOTION_BANK));

    PixelBuffer strip(2 * RUN * TILE, TILE);
    // Colours take half a byte per slot, hence one byte for two slots.
    Bytes colours(plan.slots().size() / 2);
    bool second_run = false;
    for (int slot = 0; slot < std::ssize(plan.slots()); ++slot) {
        const int number = plan.slots()[static_cast<std::size_t>(slot)];
        // Nobody has claimed this slot; its picture and colours stay empty.
        if (number < 0) {
            continue;
        }
        const LandTile& tile = scenery.tiles()[static_cast<std::size_t>(number)];
        const bool later = slot >= SECOND_RUN;
        // The strip has no gap between the runs: slot 130 goes to column 130 - 128 + 96 = 98.
        // Slots 96 to 127 must therefore stay unclaimed, or they would share columns with the
        // second run.
        strip.blit(tile.picture, (later ? slot - SECOND_RUN + RUN : slot) * TILE, 0);
        // Even slots use the lower half of the byte and odd ones the upper: slot 5 goes into byte
        // 2, shifted by 4. The colours of a tile must fit into four bits.
        colours[static_cast<std::size_t>(slot / 2)] |=
            static_cast<std::uint8_t>(tile.colours << (slot % 2 * 4));
        second_run |= later;
    }
    Bytes tiles = VellTiles::encode_tiles(strip);
    // Without a second run the latter half of the strip is blank, and 96 tiles are stored instead
    // of 192.
    tiles.resize(second_run ? tiles.size() : tiles.size() / 2);
    kit.place(label + ".tiles", lz_encode(tiles));
    kit.place(label + ".colours", std::move(colours),
              Place::in_bank(kit.layout.tileset_palette_bank));

    KitBlock blocks, walk;
    for (const TilesetPlan::Block& block : plan.blocks()) {
        blocks.add(ByteView(block.tiles));
        walk.add(ByteView(block.walk));
    }
    // A block has 16 tiles and 4 walking values. Both tables are filled up to the full number of
    // blocks, however few the plan has made.
    blocks.fill_to(static_cast<std::size_t>(block_count) * 16);
    walk.fill_to(static_cast<std::size_t>(block_count) * 4);
    kit.place(label + ".blocks", std::move(blocks));
    kit.place(label + ".walk", std::move(walk));
}

} // namespace

TrainRide train_ride(Gen2Kit& kit) {
    const Look& look = *std::ranges::find(looks(), STATION, &Look::name);
    // Nothing may claim a slot between here and lay_ride, here or in write_tilesets. Otherwise the
    // tile numbers returned would not be those of the station's tileset.
    const Scenery scenery = scenery_of(kit, look);
    TilesetPlan plan(kit, scenery, block_count(kit, look));
    return lay_ride(scenery, plan);
}

int look_number(const Gen2Kit& kit, std::string_view look) {
    const auto found = std::ranges::find(looks(), look, &Look::name);
    // Gives -1 for a look that is not in the list. write_world leaves out maps with such a look
    // before it comes to this.
    return found == looks().end() ? -1 : number_of(kit, *found);
}

std::map<std::string, int, std::less<>> write_tilesets(Gen2Kit& kit, std::span<const KitMap> maps) {
    const std::vector<int>& block_counts = kit.layout.tileset_block_counts;
    std::map<std::string, int, std::less<>> beyond;
    std::vector<std::string> labels(block_counts.size(), "land.outdoors");
    for (const Look& look : looks()) {
        const int number = number_of(kit, look);
        const std::string label = "land." + std::string(look.name);
        labels[static_cast<std::size_t>(number)] = label;

        const Scenery scenery = scenery_of(kit, look);
        TilesetPlan plan(kit, scenery, block_count(kit, look));
        if (look.name == STATION) {
            // The result is not needed here; the call claims the slots that train_ride reports.
            lay_ride(scenery, plan);
        }
        for (const KitMap& map : maps) {
            if (map.look == look.name) {
                kit.place("maps." + map.name + ".blocks", plan.blocks_of(map.land, map.name));
                const Bytes block = plan.blocks_of(map.outside(), "beyond " + map.name);
                // The first block of the land outside stands for all that surrounds the map. If
                // the plan gives no blocks, 0 is used. A map whose look is not in the list gets no
                // entry at all, by which write_world recognises it.
                beyond[map.name] = block.empty() ? 0 : block[0];
            }
        }
        write_tileset(kit, scenery, plan, label, block_count(kit, look));
    }
    KitBlock records;
    for (const std::string& label : labels) { // numbers that nobody uses look like the outdoors
        // The order of these parts is the layout of a record: three far addresses, then the
        // motion, an empty word and the colours. The last two addresses carry no bank, so
        // write_tileset puts their data into fixed ones.
        for (const char* part : {".tiles", ".blocks", ".walk"}) {
            records.add_far(label + part);
        }
        records.add_address(label + ".motion");
        records.add_word(0);
        records.add_address(label + ".colours");
    }
    kit.place("@tilesets", std::move(records));
    return beyond;
}

void write_motions(Gen2Kit& kit) {
    struct Asset {
        const char* name;
        int tiles;
        bool third_only = false;
    };
    constexpr Asset ASSETS[] = {{"water", 4},        {"flower", 4}, {"fountain", 5, true},
                                {"forest", 4, true}, {"lava", 4},   {"tower", 50},
                                {"whirlpool", 16}};
    const TileSheets sheets = read_tile_sheets(kit, "land/moving.txt");
    for (const Asset& asset : ASSETS) {
        const auto sheet = sheets.find(asset.name);
        // This is asked before the sheet is looked for, so the first two editions do not complain
        // about pictures that they do not use.
        if (asset.third_only && !kit.third()) {
            continue;
        }
        if (sheet == sheets.end()) {
            kit.complain("land/moving.txt: There is no " + std::string(asset.name) + ".");
            continue;
        }
        const Bytes drawn = VellTiles::encode_tiles(sheet->second);
        Bytes tiles; // what is not drawn begins again
        // Water needs 4 * 16 = 64 bytes. If one tile of 16 bytes is drawn, it is repeated four
        // times; a drawing with more than 64 bytes is cut.
        while (tiles.size() < static_cast<std::size_t>(asset.tiles) * 16) {
            tiles.push_back(drawn[tiles.size() % drawn.size()]);
        }
        kit.place("@world_animation_assets." + std::string(asset.name) + ".offset",
                  std::move(tiles), Place::in_bank(MOTION_BANK));
    }
}

} // namespace tavrel
