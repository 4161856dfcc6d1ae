/*
 * Checks the fixed rules of the layouts, nearly all without a cartridge: how banked addresses
 * become offsets, where a species' data lie, which palettes, tiles and movements follow from other
 * numbers, and what addresses and bits mean to scripts. The layouts are blank profiles of an
 * edition, or empty ones in which a test sets just the fields it needs. Where a table has to be
 * read, a small dump is filled by hand. Many rules are asked for two editions, because the third
 * often answers differently.
 */
#include <gtest/gtest.h>

#include <set>

#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/field/hidden_objects.h"
#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/field/sprites.h"
#include "game/gen1/layout/field/wild.h"
#include "game/gen1/layout/items.h"
#include "game/gen1/layout/layout_fields.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/script/address_names.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/routines.h"
#include "game/gen1/layout/tilesets.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen1Layout {
namespace {

constexpr std::string_view TARSEL = RomRegistry::TARSEL, OSTRIN = RomRegistry::OSTRIN;

// An address below 0x4000 lies in the fixed bank and is the offset itself, whatever bank is given.
// Others count from the start of their bank: 5 * 0x4000 + 0x4000 - 0x4000 = 0x14000. For bank 1
// address and offset are the same.
TEST(Gen1Offsets, TheFixedBankIsAlwaysThere) {
    EXPECT_EQ(banked(5, 0x3C49), 0x3C49);
    EXPECT_EQ(banked(5, 0x4000), 0x14000);
    EXPECT_EQ(banked(5, 0x7FFF), 0x17FFF);
    EXPECT_EQ(banked(1, 0x4000), 0x4000);
}

TEST(Gen1Offsets, OneSpeciesMayLieApart) {
    const LayoutProfile tarsel = blank_profile(TARSEL), ostrin = blank_profile(OSTRIN);
    // In TARSEL the last species has a place of its own; in OSTRIN it follows in the table as row
    // 150, counted from 0, of 28 bytes.
    EXPECT_EQ(base_stats_offset(tarsel, 151), tarsel.quibb_base_stats);
    EXPECT_EQ(base_stats_offset(ostrin, 151), ostrin.base_stats + 150 * 28);
    // Palettes take eight bytes and count from 0, so number 3 lies 24 bytes in. The table itself
    // depends on the edition.
    EXPECT_EQ(color_palette_offset(ostrin, 3), ostrin.cvk_base_palettes + 24);
    EXPECT_EQ(color_palette_offset(tarsel, 3), tarsel.super_palettes + 24);

    struct Case {
        int index, tarsel, ostrin;
    };
    // Pairs such as 30 and 31 or 152 and 153 stand on both sides of a change of bank. Index 21
    // lies apart in TARSEL only, while 182 leaves the order of its neighbours in both editions.
    const Case cases[] = {{21, 1, 9},    {30, 9, 9},    {31, 10, 10}, {152, 12, 12},
                          {153, 13, 13}, {182, 11, 11}, {183, 13, 13}};
    for (const Case& c : cases) {
        EXPECT_EQ(pic_bank(tarsel, c.index), c.tarsel) << c.index;
        EXPECT_EQ(pic_bank(ostrin, c.index), c.ostrin) << c.index;
    }
    EXPECT_EQ(pic_load_frames(49, 300), 40);
}

// The table opens at 100 with index 1, so index i stands at 100 + i - 1. Species 7 stands there
// twice, and the later index 42 has to win over 1.
TEST(Gen1Offsets, TheLastIndexOfASpeciesCounts) {
    Bytes dump(400);
    LayoutProfile layout;
    layout.dex_order = 100;
    dump[100] = 7;       // index 1
    dump[100 + 41] = 7;  // index 42
    dump[100 + 189] = 1; // index 190
    dump[100 + 190] = 2; // beyond the table
    // One more than the last species number, 151, so the lookup has to cope with a species that
    // does not exist.
    dump[100 + 50] = 152;
    const RomFile rom = RomFile::from_bytes(dump);
    const auto indexes = index_of_dex(rom, layout);
    EXPECT_EQ(indexes[7], 42);
    EXPECT_EQ(indexes[1], 190);
    // The 2 lies behind the 190 rows of the table, so species 2 has no index and gets 0.
    EXPECT_EQ(indexes[2], 0);
    // Index 191 would read that 2 and index 0 the byte before the table; both answer 0 instead.
    EXPECT_EQ(dex_of_index(rom, layout, 191), 0);
    EXPECT_EQ(dex_of_index(rom, layout, 0), 0);
}

TEST(Gen1Rules, MachinesCountTheOthersFirst) {
    // There and back for all 55 machines: 1 to 50 are the items 201 to 250, and 51 to 55 are the
    // items 196 to 200, although these come first among the items.
    for (int number = 1; number <= 55; ++number) {
        EXPECT_EQ(machine_number(machine_item(number)), number);
    }
    EXPECT_EQ(machine_number(201), 1);
    EXPECT_EQ(machine_number(196), 51);
    // The numbers just outside the ranges; each should answer 0, and so the sum is 0.
    EXPECT_EQ(machine_number(195) + machine_number(251) + machine_item(56) + machine_item(0), 0);
}

TEST(Gen1Rules, PalettesFollowTheMapOrTheLastTown) {
    struct Case {
        const char* what;
        std::string_view id;
        int map, tileset, last_map, palette;
    };
    // A town's palette is its map number plus 1, so map 5 gives 6, and a house takes that of the
    // last town, 3 + 1 = 4. Without a last town it is 0. The cemetery's tileset wins even on a
    // town's map, and map 245 gives 1 in spite of the last town. The link room follows the town in
    // TARSEL but has 25 in OSTRIN.
    const Case cases[] = {
        {"a town", TARSEL, 5, 0, -1, 6},
        {"a route", TARSEL, 20, 0, -1, 0},
        {"a house in a town", TARSEL, 40, 5, 3, 4},
        {"a house out of nowhere", TARSEL, 40, 5, -1, 0},
        {"a cemetery before all", TARSEL, 5, 15, -1, 25},
        {"a room of the last four", TARSEL, 245, 7, 3, 1},
        {"a link room", TARSEL, 240, 0, 3, 4},
        {"a link room of the third edition", OSTRIN, 240, 0, 3, 25},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(overworld_palette(c.id, c.map, c.tileset, c.last_map), c.palette) << c.what;
    }
    EXPECT_EQ(vk_palette(0, 0), 228);
    EXPECT_EQ(vk_palette(0, 1), 208);
    EXPECT_EQ(vk_palette(9, 0), 255);
    // The values 12, -15 and the smallest int give the same 228 as 0 does. The last is tried
    // because negating it would overflow.
    EXPECT_EQ(vk_palette(12, 0), 228);
    EXPECT_EQ(vk_palette(-15, 0), 228);
    EXPECT_EQ(vk_palette(std::numeric_limits<int>::min(), 0), 228);
}

TEST(Gen1Rules, MapsAndTilesAllowWhatTheyShould) {
    // The maps 61 and 228 are each followed by one that is no dungeon, so these lines hold the
    // upper ends of the ranges.
    EXPECT_TRUE(is_dungeon_map(61) && is_dungeon_map(228) && is_dungeon_map(192));
    EXPECT_FALSE(is_dungeon_map(62) || is_dungeon_map(229));
    EXPECT_TRUE(is_safari_map(225) && !is_safari_battle_map(221));

    EXPECT_FALSE(warp_wants_carpet(97, 0));
    EXPECT_TRUE(warp_wants_carpet(82, 17));
    EXPECT_FALSE(warp_wants_carpet(40, 5));

    // The answer is the tile itself if it can be cut in this tileset, otherwise -1; tile 0 could
    // be a real one.
    EXPECT_EQ(cut_tile(7, 80), 80);
    EXPECT_EQ(cut_tile(7, 61), -1);
    EXPECT_EQ(cut_tile(0, 82), 82);
    EXPECT_EQ(cut_tile(3, 61), -1);

    // With the last argument set, tile 72 no longer counts, but tile 20 still does.
    EXPECT_TRUE(is_shore_or_water(7, true, 72));
    EXPECT_FALSE(is_shore_or_water(7, true, 72, true));
    EXPECT_TRUE(is_shore_or_water(7, true, 20, true));
    EXPECT_FALSE(is_shore_or_water(0, false, 20));

    EXPECT_EQ(object_movement(255, 16), 25);
    // The unlisted 99 falls back to 3.
    EXPECT_EQ(object_movement(255, 99), 3);
    EXPECT_EQ(object_movement(254, 2), 5);
    EXPECT_EQ(object_movement(254, 208), 2);

    // A block is four tiles wide and a cell two by two. The first cell's lower left tile is in row
    // 1, column 0, hence 1 * 4 + 0 = 4. For encounters the lower right tile counts: cell 1, 1 ends
    // in row 3, column 3, which is 3 * 4 + 3 = 15.
    EXPECT_EQ(cell_tile_index(0, 0), 4);
    EXPECT_EQ(cell_encounter_tile_index(1, 1), 15);
    EXPECT_EQ(mon_icon_quadrant(2, 3), std::pair(3, false));
    // For icon 5, quadrant 3 is taken from quadrant 2 and the flag is set; icon 2 uses its own.
    EXPECT_EQ(mon_icon_quadrant(5, 3), std::pair(2, true));
    EXPECT_EQ(rod_slots("old_rod").size(), 1U);
    EXPECT_EQ(rod_slots("good_rod").size(), 2U);
}

TEST(Gen1Rules, EveryMapOfAnEditionHasANameOfItsOwn) {
    for (const std::string_view id : {TARSEL, OSTRIN}) {
        std::set<std::string> names;
        for (int map = 0; map < map_count(id); ++map) {
            const std::string name = map_name(id, map);
            // A number without a real map still gets a name, made from its two hexadecimal digits,
            // so 11 is UNUSED_MAP_0B.
            EXPECT_EQ(name.starts_with("UNUSED_MAP_"), !is_real_map(map)) << map;
            names.insert(name);
        }
        // A set keeps equal names once, so its size reaches the count only if no two maps share a
        // name.
        EXPECT_EQ(names.size(), static_cast<std::size_t>(map_count(id)));
        // Numbers just outside, at both ends, give an empty name and must not read past the table.
        EXPECT_EQ(map_name(id, map_count(id)), "");
        EXPECT_EQ(map_name(id, -1), "");

        std::set<std::string> tilesets;
        for (int tileset = 0; tileset < tileset_count(id); ++tileset) {
            tilesets.insert(tileset_name(id, tileset));
        }
        EXPECT_EQ(tilesets.size(), tileset_blocks(id).size());
        EXPECT_FALSE(tilesets.contains(""));
        EXPECT_EQ(tileset_name(id, tileset_count(id)), "");
    }
    EXPECT_EQ(map_name(TARSEL, ROUTE_23), "ROUTE_23");
    EXPECT_EQ(map_name(TARSEL, 11), "UNUSED_MAP_0B");
}

TEST(Gen1Rules, TheThirdEditionAnswersForItself) {
    EXPECT_EQ(bike_sprite(TARSEL), 73);
    EXPECT_EQ(bike_sprite(OSTRIN), 83);
    EXPECT_EQ(bike_sprite(RomRegistry::BELVAN), 73);
    EXPECT_EQ(escape_refused_maps(OSTRIN).size(), 3U);
    EXPECT_EQ(text_predef(OSTRIN, "reset"), 64);
    EXPECT_EQ(text_predef(TARSEL, "nothing"), -1);
    // The same address means different routines from edition to edition: 0x6634 is known in
    // TARSEL, while OSTRIN has its routine at 0x66CA and knows nothing at 0x6634.
    EXPECT_EQ(trainer_ai_routine(TARSEL, 0x6634), "shenro");
    EXPECT_EQ(trainer_ai_routine(OSTRIN, 0x66CA), "shenro_ostrin");
    EXPECT_EQ(trainer_ai_routine(OSTRIN, 0x6634), "");
    EXPECT_EQ(script_starters(TARSEL, "player").size(), 3U);
    EXPECT_EQ(script_starters(OSTRIN, "player").size(), 1U);
    EXPECT_EQ(script_starters(TARSEL, "trainer").size(), 0U);
    EXPECT_EQ(script_starters(RomRegistry::BELVAN, "player").size(), 0U);
    // Only species 64 in OSTRIN has a stored rate of its own; the others hand back the 5 that was
    // passed in.
    EXPECT_EQ(stored_catch_rate(OSTRIN, 64, 5), 96);
    EXPECT_EQ(stored_catch_rate(OSTRIN, 63, 5), 5);
    EXPECT_EQ(stored_catch_rate(TARSEL, 64, 5), 5);

    // Stands in for the game's event flags, with event 47 as the only one that is set.
    const auto trained = [](int event) { return event == 47; };
    EXPECT_TRUE(tutorial_ball_lands(TARSEL, 1, trained));
    EXPECT_FALSE(tutorial_ball_lands(OSTRIN, 1, trained));
    EXPECT_TRUE(tutorial_ball_lands(OSTRIN, 4, trained));

    LayoutProfile layout;
    // Two pictures at the same place are still two entries; the names whose fields are not set
    // stay out.
    layout.pic_player_back = layout.pic_prof_hollick_back = 5;
    EXPECT_EQ(player_backpics(layout), (std::vector<std::string_view>{"player", "prof_hollick"}));
}

TEST(Gen1Scripts, EveryNameHasAPlace) {
    const LayoutProfile layout; // an unknown name answers like a place that is absent
    std::set<std::string_view> places;
    for (const PlaceRow& row : place_rows()) {
        places.insert(row.name);
    }
    // A name that is misspelt would never match an address, and scripts would quietly lose that
    // meaning. A new list of names has to be added here to be covered.
    const std::span<const std::string_view> lists[] = {
        SCRIPT_CALLS,          SCRIPT_BANKED_CALLS,    SCRIPT_SILENT_CALLS,
        SCRIPT_SILENT_STORES,  SCRIPT_STORED_BYTES,    SCRIPT_SILENT_BANKED_CALLS,
        SCRIPT_RANDOM_SOURCES, SCRIPT_SCRATCH_BYTES,   SCRIPT_RUNTIME_SCRATCH,
        SCRIPT_TEMP_BYTES,     SCRIPT_ZERO_SOURCES,    SCRIPT_COORD_SOURCES,
        SCRIPT_BCD_BUFFERS,    SCRIPT_ALTERNATE_MUSIC, SCRIPT_SILENT_WORDS,
        HIDDEN_TABLE_ROUTINES, SCRIPT_FIRST_BOX_ROWS};
    for (const auto& names : lists) {
        for (const std::string_view name : names) {
            EXPECT_TRUE(places.contains(name)) << name;
        }
    }
    for (const EngineFlagRun& run : ENGINE_FLAG_BYTES) {
        EXPECT_TRUE(places.contains(run.name)) << run.name;
    }
}

TEST(Gen1Scripts, AddressesAreFoundByTheFirstNameOfTheList) {
    LayoutProfile layout;
    layout.print_text = 0x3C49;
    // Two fields share one address. Neither is in SCRIPT_CALLS, so the lookup there finds nothing.
    layout.cur_item = layout.cur_party_species = 0xCF91;
    const AddressNames calls(layout, SCRIPT_CALLS);
    EXPECT_EQ(calls.name_at(0x3C49), "print_text");
    EXPECT_EQ(calls.name_at(0xCF91), "");
    // Nearly all fields of this layout are absent, and ABSENT must not be taken for the address of
    // one of them.
    EXPECT_EQ(calls.name_at(ABSENT), "");
    // The order of the list decides between names with the same address, not the order of the
    // fields in the layout.
    constexpr std::string_view SHARED[] = {"cur_party_species", "cur_item"};
    EXPECT_EQ(AddressNames(layout, SHARED).name_at(0xCF91), "cur_party_species");
}

TEST(Gen1Scripts, BytesAndBitsMeanWhatTheyDid) {
    LayoutProfile layout;
    // The fields get different small numbers, so an address below can mean only one of them.
    layout.obtained_badges = 100;
    layout.status_flags_3 = 101;
    layout.status_flags_5 = 102;
    layout.status_flags_6 = 103;
    layout.is_in_battle = 104;
    layout.battle_result = 105;
    layout.simulated_joypad_index = 106;
    layout.which_dungeon_warp = 107;
    layout.sprite_state_data = 0xC100;
    EXPECT_EQ(script_flag_alias(layout, 100, 7), 42);
    // A byte has the bits 0 to 7, so 8 belongs to no badge.
    EXPECT_EQ(script_flag_alias(layout, 100, 8), -1);
    EXPECT_EQ(script_flag_alias(layout, 103, 5), 25);
    EXPECT_EQ(script_flag_alias(layout, 103, 4), -1);
    EXPECT_EQ(script_flag_alias(layout, ABSENT, 0), -1);

    // The meaning hangs on the byte and its value together: 2 is "escaped" in battle_result and
    // nothing in is_in_battle.
    EXPECT_EQ(script_battle_outcome(layout, 104, 255), "lost");
    EXPECT_EQ(script_battle_outcome(layout, 105, 2), "escaped");
    EXPECT_EQ(script_battle_outcome(layout, 104, 2), "");
    EXPECT_TRUE(script_zero_source(layout, 107));
    EXPECT_FALSE(script_zero_source(layout, ABSENT));

    EXPECT_TRUE(script_silent_flag(layout, 101, 4));
    EXPECT_FALSE(script_silent_flag(layout, 101, 5));
    // Must be refused before it is used as a shift, since shifting an int by 99 is undefined.
    EXPECT_FALSE(script_silent_flag(layout, 101, 99));
    EXPECT_EQ(script_movement_test(layout, 102, 0), "object");
    EXPECT_EQ(script_movement_test(layout, 102, 7), "player");
    // With -1 in place of a bit the byte counts as a whole; its single bits mean nothing.
    EXPECT_EQ(script_movement_test(layout, 106, -1), "player");
    EXPECT_EQ(script_movement_test(layout, 106, 0), "");

    EXPECT_EQ(player_dir_facing(12), FACING_DOWN);
    EXPECT_EQ(player_dir_facing(0), -1);
    struct Case {
        int at, slot;
    };
    // A sprite takes 16 bytes with the facing at + 9, and slots count from the second sprite: 25 =
    // 16 + 9 is slot 0 and 249 = 15 * 16 + 9 is slot 14. The first sprite at 9, the neighbouring
    // byte at 26 and a seventeenth sprite at 265 have none.
    for (const Case& c : {Case{9, -1}, Case{25, 0}, Case{26, -1}, Case{249, 14}, Case{265, -1}}) {
        EXPECT_EQ(sprite_facing_slot(layout, 0xC100 + c.at), c.slot) << c.at;
    }
    EXPECT_EQ(engine_flag_base("obtained_hidden_coins"), 376);
    EXPECT_EQ(engine_flag_base("zumbrel_map_script_flags"), 432);
    EXPECT_EQ(engine_flag_base("event_flags"), -1);
}

TEST(Gen1Scripts, OddNumbersOfTheField) {
    // The amount is looked up from the distance to the coin item and does not grow with it: 40
    // gives 20 coins, but 30 gives 100.
    EXPECT_EQ(hidden_coin_amount(ITEM_COIN + 40), 20);
    EXPECT_EQ(hidden_coin_amount(ITEM_COIN + 30), 100);
    EXPECT_EQ(zumbrel_cry_frames(0), 3);
    EXPECT_EQ(zumbrel_cry_frames(50), 5);
    EXPECT_EQ(
        battle_type_values(4),
        (Record{
            {"battle_type", 3}, {"gen1_battle_type", 4}, {"tutorial", true}, {"can_lose", false}}));
    EXPECT_EQ(battle_type_values(2).size(), 2U);
    // Type 0 adds no fields at all, so a record it is merged into stays as it was.
    EXPECT_TRUE(battle_type_values(0).empty());
}

} // namespace
} // namespace tavrel::Gen1Layout
