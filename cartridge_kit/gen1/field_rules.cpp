#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/terminators.h"

namespace tavrel {

namespace {

// The processor's instructions of which the game recognises some routines.
constexpr int LD_BC = 0x01, LD_B = 0x06, LD_HL = 0x21, LD_A = 0x3E, BIT = 0xCB, LD_A_FAR = 0xFA,
              RET = 0xC9;

Bytes closed(std::initializer_list<int> bytes) {
    Bytes list(bytes.begin(), bytes.end());
    list.push_back(END_OF_LIST);
    return list;
}

/// Wild creatures appear in ten slots, and rods know who lives in the water.
void write_wild_rules(Gen1Kit& kit) {
    KitBlock chances;
    for (int slot = 0; const int chance : {50, 101, 140, 165, 190, 215, 228, 241, 252, 255}) {
        chances.add({chance, 2 * slot++});
    }
    kit.place("@wild_chances", std::move(chances));

    KitBlock good_rod, old_rod;
    good_rod.add({10, Gen1Kit::index_of(118), 10, Gen1Kit::index_of(60)});
    kit.place("@good_rod", std::move(good_rod));
    old_rod.add({LD_BC, Gen1Kit::index_of(129), 5});
    kit.place("@old_rod", std::move(old_rod));
}

/// Where one rides, swims, falls and wakes sleepers. The rows hold maps, rows and columns.
void write_map_rules(Gen1Kit& kit) {
    kit.place("@bike_riding_tilesets", closed({0, 3, 14, 17, 23}), Place::in_bank(0));
    kit.place("@forced_bike_surf", closed({27,  10, 17, 27,  11, 17, 29,  8,  33, 29,  9,  33,
                                           161, 7,  18, 161, 7,  19, 162, 14, 4,  162, 14, 5}));
    kit.place("@escape_rope_tilesets", closed({3, 15, 16, 17, 22}));
    kit.place("@rest_houses", closed({43, 84, 90, 96, 184}));
    kit.place("@lummoth_flute_coords",
              Bytes{62, 9, 61, 10, 63, 10, 62, 11, END_OF_LIST, 10, 27, 10, 25, END_OF_LIST});
    kit.place("@boulder_dust_offsets", Bytes{8, 32, 8, 0, 0xF8, 16, 24, 16});

    KitBlock holes; // two floors with holes, and where one lands below
    holes.add({162, 0, 162, 1, END_OF_LIST});
    holes.add({162, 0, 7, 5, 1, 1, 162, 0, 7, 20, 1, 0});
    kit.place("@dungeon_warps", std::move(holes));

    kit.place("@cut_tree_blocks",
              closed({50, 109, 51, 108, 52, 111, 53, 76, 96, 110, 11, 10, 60, 53, 63, 53, 61, 54}));
}

/// Routines that the program knows by a few instructions.
void write_routines(Gen1Kit& kit) {
    constexpr int MET_INVENTOR = 1360, GATES = 6, GATE_ROWS = 12, GYM_BANK = 7;
    KitBlock test; // whether the storage system bears its inventor's name
    test.add(LD_A_FAR);
    test.add_word(kit.layout.event_flags + MET_INVENTOR / 8);
    test.add({BIT, 0x47 + MET_INVENTOR % 8 * 8, RET});
    kit.place("@pc_met_tobrix", std::move(test));

    KitBlock gates, body;
    gates.add(LD_B);
    gates.add_bank("field.gates");
    gates.add(LD_HL);
    gates.add_address("field.gates");
    gates.add(RET);
    kit.place("@update_gym_gates", std::move(gates), Place::in_bank(0));
    body.add({LD_A, GATES});
    body.fill_to(GATE_ROWS);
    body.add(LD_HL);
    body.add_near("@gym_gate_coords");
    body.add(RET);
    body.mark("@gym_gate_coords");
    for (const int gate : {0, 1, 2, 3, 4, 5}) { // column, row, block, nothing
        body.add({gate % 3 * 3 + 1, gate / 3 * 4 + 2, gate % 2 == 0 ? 84 : 95, 0});
    }
    kit.place("field.gates", std::move(body), Place::in_bank(GYM_BANK));
    if (kit.third()) { // which changes all gates at once
        kit.place("@gym_gates_replace", Bytes{RET});
    }
}

/// Where a new game begins, and the rooms at the long wire, which two enter by different doors.
void write_arrivals(Gen1Kit& kit) {
    struct Arrival {
        int map, row, column, tileset;
    };
    constexpr Arrival ARRIVALS[] = {
        {38, 3, 3, 4}, {239, 4, 3, 21}, {239, 4, 6, 21}, {240, 4, 3, 21}, {240, 4, 6, 21}};
    KitBlock rows;
    for (const auto& [map, row, column, tileset] : ARRIVALS) {
        rows.add({map, 0, 0, row, column, row % 2, column % 2, tileset});
    }
    kit.place("@new_game_warp", std::move(rows));
}

} // namespace

void Gen1Topics::write_field_rules(Gen1Kit& kit) {
    write_wild_rules(kit);
    write_map_rules(kit);
    write_routines(kit);
    write_arrivals(kit);
}

} // namespace tavrel
