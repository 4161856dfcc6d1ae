/*
 * Gathers what belongs to a map's scripts but is kept apart from them: alternate texts, walks of
 * movement scripts, card key doors and holes in the floor. The walks come from tables the layout
 * points to, the doors from callbacks that are already translated, and the holes from matching the
 * raw bytes of the map's script. Nothing here refuses a ROM; what is not found gives an empty list
 * or record. card_key_doors also changes the callbacks, so it must run before they are written
 * out.
 */
#include <map>
#include <set>

#include "game/gen1/importer/world/map_reader.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

// Limits a list whose end mark does not come. It counts entries, so a run of many steps is still
// one.
constexpr int LONGEST_WALK = 48;

/// A step of the player by the button that leads there.
Value leg(int button, int steps) {
    return Node::row(
        {{Node::DIRECTION, value_for(PAD_DIRECTIONS, button, MOVE_NONE)}, {Node::STEPS, steps}});
}

// The meaning of `byte` depends on the list: a button for the player, a movement byte for the
// other one.
struct Run {
    int byte, count;
};
// Reads pairs of byte and count up to the end mark, which stands in the place of a byte. Running
// into the limit or the end of the ROM also ends the list, without an error.
std::vector<Run> read_runs(const RomFile& rom, int at) {
    std::vector<Run> runs;
    for (; std::ssize(runs) < LONGEST_WALK && rom.in_bounds(at, RLE_PAIR_SIZE) &&
           rom.u8(at) != RLE_END;
         at += RLE_PAIR_SIZE) {
        runs.push_back({rom.u8(at), rom.u8(at + 1)});
    }
    return runs;
}

/// How the city's guides come to the player. Walks are stored from their end.
List read_approaches(const RomFile& rom, const LayoutProfile& layout, int table) {
    const int bank = RomFile::bank_of(layout.ossard_guys_coords);
    // Table numbers start at MOVEMENT_SCRIPT_MUSEUM here, so that one uses the first pointer and
    // the next number the second.
    const int pointer = layout.ossard_guys_coords + (table - MOVEMENT_SCRIPT_MUSEUM) * POINTER_SIZE;
    int row = banked(bank, rom.u16le(pointer));
    List approaches;
    // A row holds y, x and a pointer to the presses, all in the same bank.
    for (int i = 0; i < value_for(OSSARD_GUY_ROWS, table, 0); ++i, row += OSSARD_GUY_ROW_SIZE) {
        List presses;
        for (int at = banked(bank, rom.u16le(row + 2));
             std::ssize(presses) < LONGEST_WALK && rom.in_bounds(at) && rom.u8(at) != RLE_END;
             ++at) {
            // Each press goes to the front, which turns the stored order around: A, B, C becomes
            // C, B, A.
            presses.insert(presses.begin(), leg(rom.u8(at), 1));
        }
        approaches.push_back(
            Record{{"y", rom.u8(row)}, {"x", rom.u8(row + 1)}, {"presses", std::move(presses)}});
    }
    return approaches;
}

/// Where the holes of a floor lead: by hole, counted from 1, or all the same under 0.
std::map<int, int> hole_destinations(const RomFile& rom, const LayoutProfile& layout, int list) {
    // SKIPS is the distance of the jump, the two bytes of LD A,n. PICK_WINDOW is how many starting
    // places are tried behind the list.
    constexpr int JR_NZ = SCRIPT_JR_NZ, PICK_WINDOW = 32, SKIPS = 2;
    const auto stores = [&](int at) {
        return rom.u8(at) == SCRIPT_LD_MEM_A &&
               rom.u16le(at + 1) == layout.dungeon_warp_destination;
    };
    // In front of the list: LD A,map; LD (destination),A
    if (const int before = list - SCRIPT_SHORT_SIZE - SCRIPT_LONG_SIZE;
        rom.u8(before) == SCRIPT_LD_A && stores(before + SCRIPT_SHORT_SIZE)) {
        return {{0, rom.u8(before + 1)}};
    }
    // Behind it: CP hole; LD A,map; JR NZ over LD A,other map; LD (destination),A
    const int behind = list + 2 * SCRIPT_LONG_SIZE;
    // The compare need not follow directly, so each byte in the window is tried as the start of
    // the whole pattern.
    for (int at = behind; at < behind + PICK_WINDOW; ++at) {
        if (rom.u8(at) == SCRIPT_CP_N && rom.u8(at + 2) == SCRIPT_LD_A && rom.u8(at + 4) == JR_NZ &&
            rom.u8(at + 5) == SKIPS && rom.u8(at + 6) == SCRIPT_LD_A && stores(at + 8)) {
            // LD leaves the flags alone, so the jump still depends on CP. Any other hole jumps and
            // keeps the first map; the named hole falls through and gets the second. CP 3; LD
            // A,10; JR NZ; LD A,11 gives 10 under 0 and 11 under 3.
            return {{0, rom.u8(at + 3)}, {rom.u8(at + 1), rom.u8(at + 7)}};
        }
    }
    return {};
}

} // namespace

Record alternate_texts(const MapDraft& map) {
    Record tables;
    for (const auto& [table, texts] : map.alternate_texts) {
        List rows;
        for (const TextRow& text : texts) {
            rows.push_back(text.to_record());
        }
        // The key is the table's address, written as a decimal number.
        tables[std::to_string(table)] = std::move(rows);
    }
    return tables;
}

Record movement_scripts(const RomFile& rom, const LayoutProfile& layout, int map) {
    Record scripts;
    for (const MovementScript& script : MOVEMENT_SCRIPT_LISTS) {
        // Besides scripts of other maps, this passes over those for which the layout has no
        // address.
        if (script.map != map || layout.*script.player <= 0) {
            continue;
        }
        List player, object;
        for (const Run& run : read_runs(rom, layout.*script.player)) {
            // Stored from the end like the approaches, but as runs: two steps A, then three steps
            // B become three B, then two A.
            player.insert(player.begin(), leg(run.byte, run.count));
        }
        for (const Run& run : read_runs(rom, layout.*script.object)) {
            // Unlike the player's walk, this one keeps the order of the ROM and has one entry for
            // each step: a count of 3 appends the same movement three times. Bytes with any of the
            // low bits set are left out.
            if (!(run.byte & NPC_MOVEMENT_LOW_BITS)) {
                object.insert(object.end(), static_cast<std::size_t>(run.count),
                              Value(run.byte >> NPC_MOVEMENT_SHIFT));
            }
        }
        Record row{{"player", std::move(player)}, {"object", std::move(object)}};
        if (script.table != MOVEMENT_SCRIPT_BRISBY) {
            row["approaches"] = read_approaches(rom, layout, script.table);
        }
        scripts[std::to_string(script.table)] = std::move(row);
    }
    return scripts;
}

// Takes the marks out of all callbacks and returns the doors, but only if as many were found as
// the mark has cells.
List card_key_doors(MapDraft& map) {
    std::size_t cells = 0;
    // Their marks stand anywhere among the nodes, and are not for the game.
    const std::function<void(NodeList&)> take = [&](NodeList& nodes) {
        std::erase_if(nodes, [&](const NodePtr& node) {
            if (node->op != NodeOp::CARD_KEY_DOORS) {
                return false;
            }
            cells = node->get(Node::CELLS).size();
            return true;
        });
        for (const NodePtr& node : nodes) {
            for (const Arm name :
                 {Arm::THEN, Arm::ELSE, Arm::YES, Arm::NO, Arm::OK, Arm::FULL, Arm::DONE}) {
                if (const NodeList* arm = node->arm(name)) {
                    // The arm is only readable through arm(), so a copy is cleaned and put back in
                    // its place.
                    NodeList rest = *arm;
                    take(rest);
                    node->set_arm(name, std::move(rest));
                }
            }
        }
    };
    for (MapDraft::Callback& callback : map.callbacks) {
        take(callback.nodes);
    }
    List doors;
    const std::function<void(const NodeList&)> find = [&](const NodeList& nodes) {
        for (const NodePtr& node : nodes) {
            // A door is a block replaced in the ELSE arm of a branch, and it takes the flag of
            // that branch. The search goes on into branches within that arm, never into the THEN
            // arm.
            const NodeList* shut = node->op == NodeOp::BRANCH ? node->arm(Arm::ELSE) : nullptr;
            if (!shut) {
                continue;
            }
            for (const NodePtr& door : *shut) {
                if (door->op == NodeOp::REPLACE_BLOCK) {
                    doors.push_back(Node::row({{Node::X, door->get(Node::X)},
                                               {Node::Y, door->get(Node::Y)},
                                               {Node::BLOCK, door->get(Node::BLOCK)},
                                               {Node::FLAG, node->get(Node::FLAG)}}));
                }
            }
            find(*shut);
        }
    };
    for (const MapDraft::Callback& callback : map.callbacks) {
        // Only callbacks that run for this one bit and no other are searched, and none at all if
        // no mark was found.
        if (cells > 0 && callback.mask == 1 << MAP_LOADED_1_BIT) {
            find(callback.nodes);
        }
    }
    // A partial match is dropped as a whole: with 5 cells and 4 doors the list is empty.
    return doors.size() == cells ? doors : List();
}

List dungeon_holes(const RomFile& rom, const LayoutProfile& layout, const MapDraft& map,
                   int script_end) {
    // LD HL,cells, and a jump or call to a routine that begins with XOR A; LD (which hole),A
    const auto clears_hole = [&](int routine) {
        const int at = banked(map.bank, routine);
        return rom.u8(at) == SCRIPT_XOR_A && rom.u8(at + 1) == SCRIPT_LD_MEM_A &&
               rom.u16le(at + 2) == layout.which_dungeon_warp;
    };
    // Tries every byte as a start, since the script is not decoded here. The limit keeps both
    // instructions in front of script_end, so that code of the next map is not matched.
    for (int pc = map.script; pc < script_end - 2 * SCRIPT_LONG_SIZE; ++pc) {
        const int list = banked(map.bank, pc), jump = list + SCRIPT_LONG_SIZE;
        if (rom.u8(list) != SCRIPT_LD_HL ||
            (rom.u8(jump) != SCRIPT_JP && rom.u8(jump) != SCRIPT_CALL) ||
            !clears_hole(rom.u16le(jump + 1))) {
            continue;
        }
        const std::map<int, int> destinations = hole_destinations(rom, layout, list);
        // A destination of the hole's own goes before the common one under 0; -1 means that
        // neither was found.
        const auto destination = [&](int hole) {
            const auto own = destinations.find(hole), all = destinations.find(0);
            return own != destinations.end()   ? own->second
                   : all != destinations.end() ? all->second
                                               : -1;
        };
        List holes;
        for (int cell = banked(map.bank, rom.u16le(list + 1));
             rom.in_bounds(cell, MAP_COORD_SIZE) && rom.u8(cell) != MAP_COORD_END;
             cell += MAP_COORD_SIZE) {
            // The size is read before the append, so the first cell is hole 1. With 10 under 0 and
            // 11 under 3, holes 1 and 2 lead to map 10 and hole 3 to map 11.
            holes.push_back(
                Record{{"y", rom.u8(cell)},
                       {"x", rom.u8(cell + 1)},
                       {"destination", destination(static_cast<int>(holes.size()) + 1)}});
        }
        return holes;
    }
    return {};
}

} // namespace tavrel::Gen1Import
