/*
 * Turns byte tables about special map cells, warps, a vending machine and prize menus into lists
 * and records. read_special_warps gathers the warp rows, the forced cells, the flute cells, three
 * tileset or map lists and the dust offsets into one record; the readers of forced cells and flute
 * cells are also declared in field_reader.h for use elsewhere. read_vending and read_prizes stand
 * apart: they compare their tables with other data in the ROM and give an empty list when the two
 * do not fit. Nothing is kept between calls, as every function works from the ROM and the layout
 * alone.
 */
#include "game/gen1/layout/facilities.h"

#include "game/core/text.h"
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/importer/texts/field_reader.h"
#include "game/gen1/layout/cable_club.h"
#include "game/gen1/layout/cutscenes.h"
#include "game/gen1/layout/field_rules.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/pages.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

std::vector<MapCell> read_forced_bike_surf(const RomFile& rom, const LayoutProfile& layout) {
    const Bytes bytes = byte_list(rom, layout.forced_bike_surf);
    std::vector<MapCell> cells;
    // A last piece shorter than a full row is dropped, so the three reads below stay inside the
    // list.
    for (std::size_t at = 0; at + FORCED_BIKE_SURF_ROW_SIZE <= bytes.size();
         at += FORCED_BIKE_SURF_ROW_SIZE) {
        cells.push_back({bytes[at], bytes[at + 1], bytes[at + 2]});
    }
    return cells;
}

std::array<List, 2> read_lummoth_flute(const RomFile& rom, const LayoutProfile& layout) {
    std::array<List, 2> lists;
    int at = layout.lummoth_flute_coords;
    for (List& cells : lists) {
        const Bytes bytes = byte_list(rom, at);
        // A row counts only if its y and its x are both there.
        for (std::size_t cell = 0; cell + 1 < bytes.size(); cell += LUMMOTH_FLUTE_ROW_SIZE) {
            cells.push_back(Record{{"y", bytes[cell]}, {"x", bytes[cell + 1]}});
        }
        // The second list follows the first without an address of its own. byte_list leaves out
        // the end byte, hence the + 1: a list of 8 bytes at 100 puts the next one at 109.
        at += static_cast<int>(bytes.size()) + 1;
    }
    return lists;
}

namespace {

// Picks four bytes out of a longer row: the map opens it, and the bytes between the map and y and
// between x and the tileset are passed over.
Record read_special_warp(const RomFile& rom, int row) {
    constexpr int Y = 3, X = 4, TILESET = 7;
    return {{"map", rom.u8(row)},
            {"y", rom.u8(row + Y)},
            {"x", rom.u8(row + X)},
            {"tileset", rom.u8(row + TILESET)}};
}

/// Maps and warps up to the end byte, then a record for each with its cell.
List read_dungeon_warps(const RomFile& rom, const LayoutProfile& layout) {
    const Bytes rows = byte_list(rom, layout.dungeon_warps);
    // The cells begin right behind the end byte of the list of maps and warps, so this holds only
    // while rows is the whole list.
    const int data = layout.dungeon_warps + static_cast<int>(rows.size()) + 1;
    List warps;
    for (std::size_t at = 0; at + 1 < rows.size(); at += DUNGEON_WARP_ROW_SIZE) {
        // Both tables run in the same order, so the number of warps stored so far is the index of
        // the data row. The + 2 skips what stands before y: for the fourth warp the cell is at
        // data + 3 * DUNGEON_WARP_DATA_SIZE + 2.
        const int cell = data + static_cast<int>(warps.size()) * DUNGEON_WARP_DATA_SIZE + 2;
        warps.push_back(Record{{"map", rows[at]},
                               {"warp", rows[at + 1]},
                               {"y", rom.u8(cell)},
                               {"x", rom.u8(cell + 1)}});
    }
    return warps;
}

List read_flutes(const RomFile& rom, const LayoutProfile& layout) {
    List rows;
    std::array<List, 2> cells = read_lummoth_flute(rom, layout);
    // The lists carry no map of their own. They are matched with LUMMOTH_FLUTES by position, so
    // that table must keep the order of the ROM.
    for (std::size_t i = 0; i < cells.size(); ++i) {
        rows.push_back(Record{{"map", LUMMOTH_FLUTES[i].map},
                              {"cells", std::move(cells[i])},
                              {"fight", LUMMOTH_FLUTES[i].fight},
                              {"beat", LUMMOTH_FLUTES[i].beat}});
    }
    return rows;
}

} // namespace

Value read_special_warps(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int FACINGS = 4;
    Record club;
    // The row starts on the new game's warp and moves on before each read, so the first name gets
    // the row after it. The order of CABLE_CLUB_WARP_ROWS decides which name gets which row.
    for (int row = layout.new_game_warp; const std::string_view name : CABLE_CLUB_WARP_ROWS) {
        club[name] = read_special_warp(rom, row += SPECIAL_WARP_SIZE);
    }
    List rides, dust;
    for (const MapCell& cell : read_forced_bike_surf(rom, layout)) {
        rides.push_back(Record{{"map", cell.map}, {"y", cell.y}, {"x", cell.x}});
    }
    // This table is read by count, not up to an end byte. The bytes are signed, so 252 becomes -4.
    for (int at = layout.boulder_dust_offsets; std::ssize(dust) < FACINGS; at += 2) {
        dust.push_back(Record{{"x", rom.s8(at)}, {"y", rom.s8(at + 1)}});
    }
    return Record{
        {"dungeon_warps", read_dungeon_warps(rom, layout)},
        {"new_game_warp", read_special_warp(rom, layout.new_game_warp)},
        {"cable_club_warps", std::move(club)},
        {"escape_rope_tilesets", number_list(byte_list(rom, layout.escape_rope_tilesets))},
        {"rest_houses", number_list(byte_list(rom, layout.rest_houses))},
        {"bike_riding_tilesets", number_list(byte_list(rom, layout.bike_riding_tilesets))},
        {"forced_bike_surf", std::move(rides)},
        {"lummoth_flute", read_flutes(rom, layout)},
        {"boulder_dust_offsets", std::move(dust)}};
}

/// The machine's menu is drawn as one text: it must name the items that the rows sell.
Value read_vending(const RomFile& rom, const LayoutProfile& layout) {
    const std::vector<std::string> names = read_item_names(rom, layout);
    const std::vector<std::string> menu = split_text(
        text_rows(rom, layout.vending_text + VENDING_DRINKS_AT, VENDING_DRINKS_LENGTH), '\n');
    // The drinks and the cancel row must make up the whole text. One row more or less, or another
    // last row, gives up the machine instead of returning part of it.
    if (menu.size() != VENDING_ROWS + 1 || menu.back() != layout.text("vending_cancel")) {
        return List();
    }
    List rows;
    for (std::size_t row = 0; row < VENDING_ROWS; ++row) {
        const int at =
            layout.vending_text + VENDING_PRICES_AT + static_cast<int>(row) * VENDING_ROW_SIZE;
        const auto item = static_cast<std::size_t>(rom.u8(at));
        // Item numbers count from 1 and the names from 0, so item 5 is names[4]. Both bounds are
        // tested before the name is looked up, because 0 would reach in front of the list.
        if (item == 0 || item > names.size() || names[item - 1] != menu[row]) {
            return List();
        }
        rows.push_back(
            Record{{"item", item}, {"price", read_decimal(rom, at + 1, ITEM_PRICE_SIZE)}});
    }
    return rows;
}

Value read_prizes(const RomFile& rom, const LayoutProfile& layout) {
    const auto level_of = [&](int species) {
        int level = 0;
        for (int row = 0; row < PRIZE_MON_LEVELS; ++row) {
            const int at = layout.prize_mon_levels + row * PRIZE_MON_LEVEL_SIZE;
            // The loop does not stop at a match, so of several rows for one species the last one
            // counts. A species without a row keeps level 0.
            level = dex_of_index(rom, layout, rom.u8(at)) == species ? rom.u8(at + 1) : level;
        }
        return level;
    };
    List menus;
    for (int menu = 0; menu < PRIZE_MENUS; ++menu) {
        const int pointers = layout.prize_menus + menu * PRIZE_POINTER_PAIR;
        const int entries = near_target(rom, pointers),
                  costs = near_target(rom, pointers + POINTER_SIZE);
        // Both lists must have the terminator right behind their last row, which shows that the
        // pointers led to tables of the expected length. One menu that fails empties the whole
        // result.
        if (rom.u8(entries + PRIZE_ROWS) != Gen1Text::TERMINATOR ||
            rom.u8(costs + PRIZE_ROWS * PRIZE_COST_SIZE) != Gen1Text::TERMINATOR) {
            return List();
        }
        const bool machines = menu == PRIZE_TM_MENU;
        List rows;
        for (int row = 0; row < PRIZE_ROWS; ++row) {
            const int stored = rom.u8(entries + row);
            // Machines are stored by their item number and kept as read. The other menus store an
            // index, which becomes the species number that level_of compares with.
            const int item = machines ? stored : dex_of_index(rom, layout, stored);
            rows.push_back(
                Record{{"item", item},
                       {"cost", read_decimal(rom, costs + row * PRIZE_COST_SIZE, PRIZE_COST_SIZE)},
                       {"level", machines ? 0 : level_of(item)}});
        }
        menus.push_back(Record{{"tms", machines}, {"rows", std::move(rows)}});
    }
    return menus;
}

} // namespace tavrel::Gen1Import
