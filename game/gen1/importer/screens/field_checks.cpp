/*
 * Compares tables and routines at the profile's offsets with fixed counts, ranges and constants,
 * so that a wrong offset is refused instead of being read as data. The checks share no state. Each
 * returns a refusal at its first mismatch, and an empty result means that it passed. Some go
 * through tables row by row, others take addresses and operands out of machine code.
 */
#include "game/core/text.h"
#include "game/gen1/importer/layout_checks.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/importer/texts/field_reader.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/field_rules.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/script/opcodes.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

Result verify_overworld_coords(const RomFile& rom, const LayoutProfile& layout) {
    const Bytes tilesets = byte_list(rom, layout.bike_riding_tilesets);
    // A list that is not closed before its bank ends comes back empty, so it is caught by its
    // size.
    if (tilesets.size() != BIKE_RIDING_TILESET_COUNT) {
        return Result::refusal(format_text("BikeRidingTilesets holds %zu rows.", tilesets.size()));
    }
    for (const int tileset : tilesets) {
        if (tileset >= tileset_count(layout.id)) {
            return Result::refusal(format_text("BikeRidingTilesets names tileset %d.", tileset));
        }
    }
    const std::vector<MapCell> rides = read_forced_bike_surf(rom, layout);
    if (rides.size() != FORCED_BIKE_SURF_ROWS) {
        return Result::refusal(format_text("ForcedBikeOrSurfMaps holds %zu rows.", rides.size()));
    }
    for (const MapCell& cell : rides) {
        if (!is_real_map(cell.map)) {
            return Result::refusal(format_text("ForcedBikeOrSurfMaps names map %d.", cell.map));
        }
    }
    // The expected sizes go by the position of the list: 4 cells in the first, 2 in the second.
    constexpr std::size_t CELLS[] = {4, 2};
    const std::array<List, 2> flutes = read_lummoth_flute(rom, layout);
    for (std::size_t list = 0; list < flutes.size(); ++list) {
        if (flutes[list].size() != CELLS[list]) {
            return Result::refusal(
                format_text("Lummoth flute list %zu holds %zu cells.", list, flutes[list].size()));
        }
    }
    return {};
}

Result verify_field_moves(const RomFile& rom, const LayoutProfile& layout) {
    int at = layout.cut_tree_blocks;
    for (const auto& [block, cut] : CUT_BLOCK_SWAPS) {
        if (rom.u8(at) != block || rom.u8(at + 1) != cut) {
            return Result::refusal(format_text(
                "CutTreeBlockSwaps row $%02X reads $%02X, $%02X.", static_cast<unsigned>(block),
                static_cast<unsigned>(rom.u8(at)), static_cast<unsigned>(rom.u8(at + 1))));
        }
        at += CUT_BLOCK_SWAP_SIZE;
    }
    // The loop leaves the offset just behind the last row, where the end byte has to stand.
    if (rom.u8(at) != CUT_BLOCK_SWAP_END) {
        return Result::refusal(
            format_text("CutTreeBlockSwaps runs past its %zu rows.", std::size(CUT_BLOCK_SWAPS)));
    }
    constexpr int BIT_0_A = 71, BITS = 8;
    const int test = layout.pc_met_tobrix;
    // The load takes three bytes, opcode and address, so the bit test begins at +3 and its operand
    // is at +4.
    if (rom.u8(test) != SCRIPT_LD_A_MEM || rom.u8(test + 3) != SCRIPT_PREFIX) {
        return Result::refusal(
            format_text("DisplayPCMainMenu does not read an event flag at $%05X.",
                        static_cast<unsigned>(test)));
    }
    // The address gives the flag's byte and the operand its bit, as BIT n,A is coded 71 + 8n. An
    // address 2 bytes past the flags with operand 87 gives 2 * 8 + 16 / 8, event 18.
    const int event =
        (rom.u16le(test + 1) - layout.event_flags) * BITS + (rom.u8(test + 4) - BIT_0_A) / BITS;
    return event == EVENT_MET_TOBRIX
               ? Result()
               : Result::refusal(
                     format_text("DisplayPCMainMenu reads event %d, not EVENT_MET_TOBRIX.", event));
}

Result verify_gym_gates(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int GATES = 6, GATE_SIZE = 4, ROWS_AT = 12, GYM_BANK = 7;
    const int routine = layout.update_gym_gates;
    // The routine loads a bank into B and an address into HL, which together give the place of the
    // body.
    const int body = banked(rom.u8(routine + 1), rom.u16le(routine + 3));
    // A word in code names no bank, so the address of the gate rows is completed with bank 7
    // before it is compared.
    if (rom.u8(routine) != SCRIPT_LD_B || rom.u8(routine + 2) != SCRIPT_LD_HL ||
        rom.u8(body) != SCRIPT_LD_A || rom.u8(body + 1) != GATES ||
        rom.u8(body + ROWS_AT) != SCRIPT_LD_HL ||
        banked(GYM_BANK, rom.u16le(body + ROWS_AT + 1)) != layout.gym_gate_coords) {
        return Result::refusal(
            "UpdatePyrrholmGymGateTileBlocks does not address its six gate rows.");
    }
    constexpr int COLUMNS = 10, ROWS = 9, BLOCKS[] = {84, 95};
    for (int gate = 0; gate < GATES; ++gate) {
        const int at = layout.gym_gate_coords + gate * GATE_SIZE;
        // A gate is a column below 10, a row below 9, a block of 84 or 95, and a last byte of 0.
        if (rom.u8(at) >= COLUMNS || rom.u8(at + 1) >= ROWS || !lists(BLOCKS, rom.u8(at + 2)) ||
            rom.u8(at + 3) != 0) {
            return Result::refusal("PyrrholmGymGateCoords contains an invalid gate.");
        }
    }
    return {};
}

} // namespace tavrel::Gen1Import
