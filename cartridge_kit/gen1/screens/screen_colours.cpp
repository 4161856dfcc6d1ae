#include "cartridge_kit/gen1/gen1_kit.h"
#include "game/gen1/layout/attribute_blocks.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/palettes.h"

namespace tavrel {

namespace {

using namespace Gen1Layout;

/// A rectangle of cells by its corners, and its palette.
struct Area {
    int palette, left, top, right, bottom;
};

enum Editions { ALL, FIRST_TWO, THIRD };

/// Four palettes by their numbers, and what they are for. A screen may have only one of both.
struct ScreenColours {
    const char* name; ///< as the layout's packets have it
    Editions editions;
    std::vector<int> palettes;
    std::vector<Area> areas;
    int window_row = 0; ///< where on the screen the second map's first row is shown
};

std::vector<ScreenColours> all_screens() {
    constexpr Area SCREEN{0, 0, 0, 19, 17}, LAND{2, 0, 0, 19, 17};
    return {
        // A starry night over the studio's name.
        {"splash", ALL, {25, 24, 17, 25}, {SCREEN, {1, 5, 9, 14, 11}, {2, 0, 12, 19, 17}}},
        // Two who fight.
        {"intro", ALL, {25, 14, 25, 25}, {SCREEN, {1, 0, 4, 9, 13}, {1, 10, 4, 19, 13}}},
        // The name, the edition, and those below.
        {"title",
         FIRST_TWO,
         {14, 13, 16, 25},
         {{0, 0, 0, 19, 7}, {1, 0, 8, 19, 9}, {2, 0, 10, 19, 17}}},
        {"title",
         THIRD,
         {14, 25, 27, 25},
         {{0, 0, 0, 19, 7}, {2, 0, 8, 19, 16}, {1, 0, 17, 19, 17}},
         8},
        {"generic", FIRST_TWO, {16, 16, 16, 16}, {SCREEN}},
        // The companion's colours. Its film goes on to the beach and leaves the land in palette 2.
        {"generic", THIRD, {27, 27, 27, 27}, {LAND}},
        // The player's bar, the foe's, the player's creature, the foe's.
        {"battle",
         ALL,
         {},
         {SCREEN, {1, 0, 0, 10, 3}, {2, 0, 5, 8, 11}, {3, 11, 0, 19, 6}, {0, 0, 12, 19, 17}}},
        {"slots",
         ALL,
         {26, 27, 28, 29},
         {SCREEN, {1, 4, 4, 15, 9}, {2, 4, 2, 15, 3}, {2, 4, 10, 15, 11}, {3, 0, 12, 19, 17}}},
        // Whoever rides, the sea, and a bar below. Objects always take the first palette.
        {"surfing_title", THIRD, {27, 37, 25, 25}, {SCREEN, {1, 0, 0, 19, 15}, {2, 0, 16, 19, 17}}},
        {"surfing", THIRD, {}, {LAND}},
        {"beach", THIRD, {27, 27, 37, 25}, {}},
    };
}

void place_palettes(Gen1Kit& kit, const ScreenColours& screen) {
    constexpr std::size_t SIZE = 16;
    KitBlock packet;
    packet.add(PAL_SET_COMMAND);
    for (const int palette : screen.palettes) {
        packet.add_word(palette);
    }
    packet.fill_to(SIZE);
    kit.place(std::string("@pal_packet_") + screen.name, std::move(packet));
}

/// Rows of what they paint, their palettes and their corners.
List rows_of(const ScreenColours& screen) {
    constexpr int INSIDE_AND_EDGE = 3, BOTH = 5;
    List rows;
    for (const auto& [palette, left, top, right, bottom] : screen.areas) {
        rows.push_back(List{INSIDE_AND_EDGE, palette * BOTH, left, top, right, bottom});
    }
    return rows;
}

void place_areas(Gen1Kit& kit, const ScreenColours& screen) {
    constexpr int BLOCKS = 0x22;
    constexpr std::size_t UNIT = 16;
    KitBlock packet;
    packet.add({BLOCKS, static_cast<int>(screen.areas.size())});
    for (const Value& row : rows_of(screen)) {
        for (const Value& number : as_list(row)) {
            packet.add(as_small_int(number));
        }
    }
    packet.fill_to((packet.size() + UNIT - 1) / UNIT * UNIT);
    kit.place(std::string("@blk_packet_") + screen.name, std::move(packet));
}

/// The same for hardware with colours, cell by cell, for both of its maps: a length, where the
/// second map lies, and the rows.
KitBlock attribute_map(const ScreenColours& screen) {
    constexpr int ROW = 32, HALF = SCREEN_HEIGHT_TILES * ROW;
    const Bytes cells = cell_palettes(rows_of(screen));
    KitBlock map;
    map.add(HALF / BG_MAP_ATTRIBUTES_DMA_UNIT - 1);
    map.add_word(BG_MAP_ATTRIBUTES_ROWS_AT + HALF - BG_MAP_ATTRIBUTES_OFFSET_AT);
    map.fill_to(BG_MAP_ATTRIBUTES_ROWS_AT);
    for (int cell = 0; cell < 2 * HALF; ++cell) {
        const int first = cell < HALF ? 0 : screen.window_row;
        const int row = std::min(cell / ROW % SCREEN_HEIGHT_TILES + first, SCREEN_HEIGHT_TILES - 1),
                  column = std::min(cell % ROW, SCREEN_WIDTH_TILES - 1);
        map.add(cells[static_cast<std::size_t>(row * SCREEN_WIDTH_TILES + column)]);
    }
    return map;
}

} // namespace

void Gen1Topics::write_screen_colours(Gen1Kit& kit) {
    std::vector<ScreenColours> screens = all_screens();
    std::erase_if(screens, [&kit](const ScreenColours& screen) {
        return screen.editions == (kit.third() ? FIRST_TWO : THIRD);
    });
    for (const ScreenColours& screen : screens) {
        if (!screen.palettes.empty()) {
            place_palettes(kit, screen);
        }
        if (!screen.areas.empty()) {
            place_areas(kit, screen);
        }
    }
    if (!kit.third()) {
        return;
    }
    // The tables stand in the reverse order of the packets.
    std::erase_if(screens, [](const ScreenColours& screen) { return screen.areas.empty(); });
    KitBlock packets, tables, maps;
    packets.add(std::ssize(screens));
    for (const ScreenColours& screen : screens) {
        packets.add_address(std::string("@blk_packet_") + screen.name);
    }
    for (auto screen = screens.rbegin(); screen != screens.rend(); ++screen) {
        const std::string label = std::string("colours.") + screen->name;
        tables.add_near(label);
        maps.mark(label);
        maps.add(attribute_map(*screen));
    }
    tables.add(maps);
    kit.place("@pal_packet_pointers", std::move(packets));
    kit.place("@bg_map_attributes_pointers", std::move(tables));
}

} // namespace tavrel
