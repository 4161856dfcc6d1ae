/*
 * Reads the town map into one record: the picture of the region, its palettes, the order of the
 * places, a landmark for each map and the targets for flying. The landmarks are stored by map
 * number, so their order is the key by which they are found. Outdoor and indoor maps have tables
 * of different shape, which landmark_row brings down to one form for read_landmark.
 */
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/pages.h"
#include "game/gen1/layout/palettes.h"
#include "game/import/cache/rom_cache.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

/// The picture of the region, one tile code a cell. Its last run may lead beyond the screen.
List read_region(const RomFile& rom, const LayoutProfile& layout) {
    List codes;
    // A zero byte ends the picture, and so does a full screen.
    for (int at = layout.town_map_rle; codes.size() < WORLD_MAP_CELLS && rom.u8(at) != 0; ++at) {
        // The low half of a byte is the length of the run and the high half the tile. The byte $35
        // adds five cells of code WORLD_MAP_FIRST_CODE + 3.
        codes.insert(codes.end(), static_cast<std::size_t>(rom.u8(at) & 15),
                     WORLD_MAP_FIRST_CODE + (rom.u8(at) >> 4));
    }
    return codes;
}

/// Where the cell and name of a map stand. Indoors a row serves all maps below its number.
int landmark_row(const RomFile& rom, const LayoutProfile& layout, int map) {
    if (map < FIRST_INDOOR_MAP) {
        return layout.external_map_entries + map * EXTERNAL_MAP_ENTRY_SIZE;
    }
    int row = layout.internal_map_entries;
    // Skips rows whose number is not above the map. With rows numbered 41 and 50, map 40 takes the
    // first, while 41 and 45 take the second. The counter ends the walk after as many steps as the
    // map's number.
    for (int rows = map; rows > 0 && rom.u8(row) <= map; --rows) {
        row += INTERNAL_MAP_ENTRY_SIZE;
    }
    // Passes over the row's number, so that cell and name follow as they do outdoors.
    return row + 1;
}

// Column and row share a byte, the column in its low half: $4B is column 11, row 4, and so 88 and
// 32 before the icon's centre is added. The names of indoor maps are read from the bank of the
// outdoor table too.
Record read_landmark(const RomFile& rom, const LayoutProfile& layout, int map) {
    constexpr int LONGEST = 24, CELL = 8;
    const int row = landmark_row(rom, layout, map), packed = rom.u8(row);
    const int name = banked(RomFile::bank_of(layout.external_map_entries), rom.u16le(row + 1));
    return {{"x", (packed & 15) * CELL + TOWN_MAP_ICON_CENTRE.x},
            {"y", (packed >> 4) * CELL + TOWN_MAP_ICON_CENTRE.y},
            {"packed", packed},
            {"codes", number_list(Gen1Text::encode(Gen1Text::decode(rom, name, LONGEST)))}};
}

} // namespace

Value read_town_map(const RomFile& rom, const LayoutProfile& layout) {
    List landmarks, fly_warps;
    for (int map = 0; map < map_count(layout.id); ++map) {
        landmarks.push_back(read_landmark(rom, layout, map));
    }
    for (int row = 0; row < FLY_WARP_COUNT; ++row) {
        // A row begins with the map and later points to a record, whose third and fourth bytes are
        // y and x.
        const int at = layout.fly_warps + row * FLY_WARP_ROW_SIZE;
        const int warp = near_target(rom, at + FLY_WARP_RECORD_AT);
        fly_warps.push_back(
            Record{{"map", rom.u8(at)}, {"y", rom.u8(warp + 2)}, {"x", rom.u8(warp + 3)}});
    }
    return Record{{"durnholt", read_region(rom, layout)},
                  {"palettes", palette_row(rom, layout, PAL_TOWNMAP)},
                  {"order", numbers_at(rom, layout.town_map_order, TOWN_MAP_ORDER_COUNT)},
                  {"landmarks", std::move(landmarks)},
                  {"fly_warps", std::move(fly_warps)}};
}

} // namespace tavrel::Gen1Import
