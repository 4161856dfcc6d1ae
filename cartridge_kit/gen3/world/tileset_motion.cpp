/*
 * Builds the tables from which the program moves tiles, and fixes the numbers of the tiles that
 * move. write_motion goes through the names in the layout: tables of destinations are filled by
 * places, and all other tables get pointers to frames from frames_of. The pictures come from
 * LandMotion, which must be complete by then, and moving_tiles has to agree with the order of
 * tiles within a frame.
 */
#include "cartridge_kit/gen3/world/tileset_motion.h"

#include <algorithm>

#include "cartridge_kit/gen3/graphics/wide_graphics.h"

namespace tavrel {

namespace {

constexpr std::size_t TILE_BYTES = 32;

/// A table of frames, each of which the program copies to a place among the tiles.
struct Frames {
    std::string_view table, other_table; ///< in Falvik and Pellisk, and in Thessol
    const std::vector<PixelBuffer> LandMotion::*pictures;
    std::size_t count, tiles;
};
constexpr Frames FRAMES[] = {
    {"General0", "General_Flower", &LandMotion::flower, 4, 4},
    {"General1", "General_Water", &LandMotion::water, 8, 30},
    {"General3", "General_Waterfall", &LandMotion::waterfall, 4, 6},
};

/// Hadrune and Wenthal move all water at once.
constexpr std::string_view ALL_WATER = "General_Water_Current_LandWatersEdge",
                           OTHER_FLOWER = "General_Flower";
constexpr std::size_t ALL_WATER_TILES = 48, ALL_WATER_FRAMES = 8, OTHER_FLOWERS = 5;

// Begins again when the pictures run out, so a table may be longer than its motion. There must be
// at least one picture.
const PixelBuffer& frame(const std::vector<PixelBuffer>& pictures, std::size_t number) {
    return pictures[number % pictures.size()];
}

void add_frame(Gen3Kit& kit, KitBlock& table, Bytes tiles, std::size_t count) {
    // Brings each frame to the size that the program copies. Thirty tiles of water take 960 bytes,
    // and those behind the picture's own tiles are zero.
    tiles.resize(count * TILE_BYTES);
    table.add_pointer(kit.label_of("motion", std::move(tiles)));
}

/// Eight places in the handheld's picture memory, behind all tiles that a map shows.
KitBlock places() {
    constexpr int PICTURE_MEMORY = 0x06000000, LAST_TILES = 1016, PLACES = 8;
    KitBlock table;
    for (int i = 0; i < PLACES; ++i) {
        // The first place is 0x06000000 + 1016 * 32 = 0x06007F00, and each further one lies 32
        // bytes on.
        table.add_long(PICTURE_MEMORY + (LAST_TILES + i) * static_cast<int>(TILE_BYTES));
    }
    return table;
}

KitBlock frames_of(Gen3Kit& kit, std::string_view name, const LandMotion& motion) {
    constexpr std::size_t MOST_FRAMES = 12, MOST_TILES = 96;
    KitBlock table;
    for (const Frames& frames : FRAMES) {
        // HAWE passes over the whole list, though General_Flower stands in it too, because its
        // flower has five frames instead of four.
        if (name != (kit.is(Gen3Group::FP) ? frames.table : frames.other_table) ||
            kit.is(Gen3Group::HAWE)) {
            continue;
        }
        for (std::size_t i = 0; i < frames.count; ++i) {
            add_frame(kit, table, wide_tiles(frame(motion.*frames.pictures, i)), frames.tiles);
        }
        return table;
    }
    if (name == ALL_WATER) {
        for (std::size_t i = 0; i < ALL_WATER_FRAMES; ++i) {
            Bytes tiles = wide_tiles(frame(motion.water, i));
            const Bytes falling = wide_tiles(frame(motion.waterfall, i));
            // The falls follow the four tiles of water, which is why moving_tiles has them at 420
            // when water begins at 416.
            tiles.insert(tiles.end(), falling.begin(), falling.end());
            add_frame(kit, table, std::move(tiles), ALL_WATER_TILES);
        }
    } else if (name == OTHER_FLOWER) {
        for (std::size_t i = 0; i < OTHER_FLOWERS; ++i) {
            // The fifth frame is the first picture again, as 4 % 4 is 0.
            add_frame(kit, table, wide_tiles(frame(motion.flower, i)), 4);
        }
    } else {
        for (std::size_t i = 0; i < MOST_FRAMES; ++i) {
            // Tables with other names still get pointers, all to blank frames.
            add_frame(kit, table, Bytes(), MOST_TILES);
        }
    }
    return table;
}

} // namespace

MovingTiles moving_tiles(const Gen3Kit& kit) {
    return kit.is(Gen3Group::HAWE) ? MovingTiles{416, 420, 508} : MovingTiles{432, 496, 508};
}

void write_motion(Gen3Kit& kit, const LandMotion& motion) {
    for (const Gen3Layout::NamedPlace& routine : kit.layout.tileset_anims.routines) {
        KitBlock code;
        code.add_word(0x4770); // it returns at once: programs only know it by its place
        kit.place_table("tileset_anims.routines." + std::string(routine.name), std::move(code));
    }
    for (const Gen3Layout::NamedPlace& table : kit.layout.tileset_anims.tables) {
        kit.place_table(
            "tileset_anims.tables." + std::string(table.name),
            table.name.ends_with("Dests") || table.name.find("VDests") != table.name.npos
                ? places()
                : frames_of(kit, table.name, motion));
    }
}

} // namespace tavrel
