/*
 * Tests the accessors for maps, tilesets, scripts, texts and the special places of the first
 * generation. Most tests write a few rows into a TestGameBuilder, build a game and compare what
 * the accessors give back; one reads a map row directly. The rows are often incomplete, of the
 * wrong kind or overlapping on purpose, as the answers for such input are part of the contract.
 * Addresses pair with a bank throughout, and as text they read like "5:4A2F", in hexadecimal.
 */
#include <gtest/gtest.h>

#include "game/data/graphics/map_graphics_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/world/gen1_special_data.h"
#include "game/data/world/gen3_field_data.h"
#include "game/data/world/map_data.h"
#include "game/import/text/gen2_text.h"
#include "game/import/text/gen2_text_stream.h"
#include "test_game/test_game.h"
#include "tests/data/stored_values.h"

namespace tavrel {
namespace {

/// A text of the cartridge: printed, then ended.
Bytes text_bytes(std::string_view text) {
    // The byte in front starts the printing and the one behind ends the text; both are added here,
    // around the encoded characters.
    Bytes bytes = {0x00};
    const Bytes codes = Gen2Text::encode(text);
    bytes.insert(bytes.end(), codes.begin(), codes.end());
    bytes.push_back(0x57);
    return bytes;
}

// The third row repeats group 1, number 1 with other music. It still counts as a map, but a lookup
// by number stops at the first match.
TEST(MapData, FindsMapsByNumberAndName) {
    const TestGame game = TestGameBuilder("belvan")
                              .map({{"group", 1}, {"number", 1}, {"music", 3}})
                              .map({{"group", 1}, {"number", 2}})
                              .map({{"group", 1}, {"number", 1}, {"music", 4}})
                              .build();
    EXPECT_EQ(game->maps().map_count(), 3);
    ASSERT_NE(game->maps().world_map(1, 1), nullptr);
    EXPECT_EQ(game->maps().world_map(1, 1)->music, 3) << "the first of two";
    // Compares addresses: a lookup hands out the stored row itself and no copy of it.
    EXPECT_EQ(game->maps().world_map(1, 1), &game->maps().world_maps()[0]);
    // The rows above set no name, so this relies on the builder giving each map one of its own. An
    // empty name finds nothing, as expected below.
    EXPECT_EQ(game->maps().world_map_named(game->maps().world_maps()[1].name),
              game->maps().world_map(1, 2));
    EXPECT_EQ(game->maps().world_map(2, 1), nullptr);
    EXPECT_EQ(game->maps().world_map_named(""), nullptr);
    EXPECT_TRUE(game->gen3_field().maps().empty());
}

// An object stands there unless its row says otherwise: 3 is switched off, 4 leaves the flag out,
// and 99 belongs to no object at all. Both of the latter count as on.
TEST(MapData, KnowsWhichObjectsStandAtTheStart) {
    const TestGame game =
        TestGameBuilder("tarsel")
            .map(parsed_record(R"({"events": {"objects": [{"toggle_index": 3, "toggle_on": false},
                                                   {"toggle_index": 4}, {"x": 1}]}})"))
            .build();
    EXPECT_FALSE(game->maps().world_maps()[0].name.empty());
    EXPECT_FALSE(game->maps().gen1_toggle_on(3));
    EXPECT_TRUE(game->maps().gen1_toggle_on(4));
    EXPECT_TRUE(game->maps().gen1_toggle_on(99));
}

// The scripts in bank 5 overlap: the first covers 0x4000 to 0x4007, the second 0x4002 to 0x4004
// and the third 0x4006 to 0x4009.
TEST(MapData, FindsScriptsFromTheMiddle) {
    const TestGame game = TestGameBuilder()
                              .script(5, 0x4000, {1, 2, 3, 4, 5, 6, 7, 8})
                              .script(5, 0x4002, {3, 4, 5})
                              .script(5, 0x4006, {7, 8, 9, 10})
                              .script(6, 0x4000, {42})
                              .build();
    struct Case {
        int bank, address;
        Bytes found;
    };
    // A script that starts at the address wins even if another reaches further: 0x4002 gives three
    // bytes, though the first script has six left there. Otherwise the longest rest counts. At
    // 0x4003 the first script leaves five bytes and the second two; at 0x4007 the first leaves one
    // and the third three.
    const Case cases[] = {
        {5, 0x4002, {3, 4, 5}},       // a script of its own
        {5, 0x4003, {4, 5, 6, 7, 8}}, // in two; the longer rest
        {5, 0x4007, {8, 9, 10}},      // likewise
        {5, 0x400A, {}},              // behind the last
        {5, 0x3FFF, {}},              // before the first
        {6, 0x4001, {}},
        {7, 0x4000, {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.address);
        EXPECT_EQ(copied(game->maps().world_script_at(c.bank, c.address)), c.found);
    }
}

TEST(MapData, ListsScriptsButNotTheDataOfEventsAndScripts) {
    TestGameBuilder builder;
    // Deliberately out of order, as the keys are expected sorted.
    for (const int address : {0x5000, 0x4010, 0x4020, 0x4030, 0x4040}) {
        builder.script(9, address, {1});
    }
    constexpr int GIVEVELLMAIL = 47;
    // The operand has its low byte first, so 0x00, 0x60 names 0x6000. The command uses that place
    // as data, which keeps 9:6000 out of the list although it was stored as a script.
    builder.script(9, 0x5010, {GIVEVELLMAIL, 0x00, 0x60}).script(9, 0x6000, {0xB5, 0x80, 0x50});
    // Background events from type 5 on and objects that are no people point at data.
    builder.map(parsed_record(R"({"events": {"bank": 9,
        "bg_events": [{"type": 4, "script": 16400}, {"type": 5, "script": 16416}],
        "objects": [{"object_type": 0, "script": 16432}, {"object_type": 2, "script": 16448}]}})"));
    // The decimal addresses in the map are 0x4010, 0x4020, 0x4030 and 0x4040. Type 5 takes out
    // 0x4020 and object type 2 takes out 0x4040. 0x5000 stays, although no event points at it.
    EXPECT_EQ(builder.build()->maps().world_script_keys(),
              (std::vector<std::string>{"9:4010", "9:4030", "9:5000", "9:5010"}));
}

TEST(MapData, ShowsTextsInTheWordsOfMods) {
    const TestGame game = TestGameBuilder().text(5, 0x4A2F, text_bytes("HELLO")).build();
    EXPECT_EQ(game->maps().world_text_string(5, 0x4A2F).text, "HELLO");
    // The patch reaches a game that is already built and whose text has been read once, so the old
    // words mustn't be kept. Its placeholders are filled from the context like those of a stored
    // text.
    ASSERT_TRUE(game.texts().patch("world", "5:4A2F", "mod", "HI <PLAYER>"));
    ASSERT_TRUE(game.texts().patch("world", "5:4000", "mod", "NEW"));
    TextContext context;
    context.player = "ANN";
    EXPECT_EQ(game->maps().world_text_string(5, 0x4A2F, context).text, "HI ANN");
    // A patch for an address without a stored text is accepted, yet it creates no text: the lookup
    // still fails with a reason, and the list of names stays as it was.
    const DecodedText missing = game->maps().world_text_string(5, 0x4000);
    EXPECT_FALSE(missing.ok);
    EXPECT_EQ(missing.reason, "missing_text");
    EXPECT_EQ(game->texts().world_text_names(), (std::vector<std::string>{"5:4A2F"}));
}

TEST(MapData, HandsOutStandardScriptsAndQueues) {
    const TestGame game =
        TestGameBuilder()
            .section(RomCache::WORLD_STANDARD_SCRIPTS,
                     parsed_record(R"({"0": {"bank": 3, "address": 5, "bytes": [1, 2]}, "1": 7})"))
            .section(RomCache::WORLD_COMMAND_QUEUES, parsed_record(R"({"3:4000": {"type": 2}})"))
            .movement(3, 0x4000, {71})
            .build();
    const auto script = game->maps().world_standard_script(0);
    ASSERT_TRUE(script);
    EXPECT_EQ(script->bank, 3);
    EXPECT_EQ(copied(script->data), (Bytes{1, 2}));
    // Entry 1 is a bare number where a record belongs, and reads as no script.
    EXPECT_FALSE(game->maps().world_standard_script(1));
    EXPECT_EQ(int_of(game->maps().world_command_queue(3, 0x4000), "type"), 2);
    EXPECT_EQ(copied(game->maps().world_movement(3, 0x4000)), (Bytes{71}));
}

// The row has 2 blocks across and two cells to a block, so a row of collision holds 4 cells. The
// cell (0, 1) is entry 4, the last one; (1, 1) would be entry 5, hence -1. A stored -1 comes back
// as the byte 255, so the two can be told apart.
TEST(WorldMap, ReadsItsRowTolerantly) {
    const Gen2WorldMap map = Gen2WorldMap::from_cache(parsed_record(R"({
        "width_blocks": 2, "height_blocks": 1, "blocks": [7, 8], "collision": [-1, 1, 2, 3, 4],
        "connections": 5, "events": {"bank": 3, "warps": [{"x": 1}], "other": 1}, "scripts": [],
        "texts": [{"command": 8}], "alternate_texts": {"16384": [{"command": 1}]}})"));
    EXPECT_EQ(map.block_at(1, 0), 8);
    EXPECT_EQ(map.block_at(2, 0), 0);
    EXPECT_EQ(map.collision_at(0, 0), 255);
    EXPECT_EQ(map.collision_at(0, 1), 4);
    EXPECT_EQ(map.collision_at(1, 1), -1) << "the row is too short";
    // A number in place of the connections is taken as their flags and leaves the list empty.
    EXPECT_EQ(map.connection_flags, 5);
    EXPECT_TRUE(map.connections.empty());
    EXPECT_EQ(map.events.bank, 3);
    ASSERT_EQ(map.events.warps.size(), 1u);
    EXPECT_EQ(map.events.warps[0].cell, (Cell{1, 0}));
    EXPECT_TRUE(map.scripts.scenes.empty());
    // Texts are numbered from 1. The keys of the alternate texts are decimal addresses: 16384 is
    // 0x4000.
    EXPECT_EQ(int_of(map.text_at(1), "command"), 8);
    EXPECT_TRUE(map.text_at(2).empty());
    EXPECT_EQ(map.alternate_texts.at(0x4000).size(), 1u);
}

TEST(WorldTileset, AnswersForBlocksAndTiles) {
    const TestGame game =
        TestGameBuilder("quenloe")
            .section(RomCache::WORLD_TILESETS,
                     List{parsed_record(R"({"number": 3, "block_count": 2, "tile_count": 8,
                         "meta": [0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0, 1,9,7],
                         "collision": [9,9,9,9, 1,2,3,4], "palette_map": [0, 0, 179]})")})
            .build();
    // Found by its number 3, not by its place in the list, where it stands at 0.
    const Gen2WorldTileset* tileset = game->tilesets().world_tileset(3);
    ASSERT_NE(tileset, nullptr);
    EXPECT_EQ(game->tilesets().world_tileset(0), nullptr);
    EXPECT_EQ(game->tilesets().world_tileset_named(tileset->name), tileset);
    // A block has 16 tiles, so tile 2 of block 1 is entry 18, which holds 7. The entry before
    // holds 9, beyond the 8 tiles there are, and reads as 0.
    EXPECT_EQ(tileset->tile_index(1, 2), 7);
    EXPECT_EQ(tileset->tile_index(1, 1), 0) << "no such tile";
    // Four cells to a block, in rows of two: block 1 starts at entry 4, and the cell (0, 1) is
    // entry 6.
    EXPECT_EQ(tileset->collision_index(1, 0, 1), 3);
    EXPECT_EQ(tileset->collision_index(0, 0, 0), -1) << "block 0 is a wall";
    EXPECT_EQ(tileset->collision_index(1, 2, 0), -1);
    // One byte serves two tiles, the low half first. 179 is 0xB3: tile 4 gets 3, and tile 5 gets
    // 11, of which the lower three bits leave 3.
    EXPECT_EQ(tileset->palette_index(4), 3);
    EXPECT_EQ(tileset->palette_index(5), 3);
}

TEST(Gen1SpecialData, MatchesMapsAndCells) {
    const TestGame game =
        TestGameBuilder("ostrin")
            .manifest("town_map", parsed_record(R"({"fly_warps": [{"map": 1, "x": 2, "y": 3}]})"))
            .manifest("special_warps", parsed_record(R"({
                "dungeon_warps": [{"map": 5, "warp": 1, "x": 6, "y": 7}],
                "forced_bike_surf": [{"map": 5, "x": 1, "y": 2}, {"map": 6}],
                "boulder_dust_offsets": [{"x": -1, "y": 2}],
                "lummoth_flute": [{"map": 5, "cells": [{"x": 1, "y": 1}], "fight": 8, "beat": 9}],
                "new_game_warp": {"map": 3, "x": 4, "y": 5, "tileset": 6},
                "cable_club_warps": {"colosseum": {"map": 1}}, "rest_houses": [4, 5]})"))
            .manifest("intro_names", parsed_record(R"({"player": ["A"], "rival": ["B", "C"]})"))
            .build();
    EXPECT_EQ(game->gen1_places().gen1_fly_warp(1), (Point{2, 3}));
    EXPECT_FALSE(game->gen1_places().gen1_fly_warp(2));
    EXPECT_EQ(game->gen1_places().gen1_dungeon_warp(5, 1), (Point{6, 7}));
    EXPECT_FALSE(game->gen1_places().gen1_dungeon_warp(5, 2));
    EXPECT_TRUE(game->gen1_places().gen1_forces_ride(5, {1, 2}));
    // The missing coordinates mustn't be read as 0, or the corner of map 6 would match.
    EXPECT_FALSE(game->gen1_places().gen1_forces_ride(6, {0, 0}))
        << "a row without a cell is nowhere";
    EXPECT_EQ(game->gen1_places().gen1_boulder_dust_offsets(), (std::vector{Point{-1, 2}}));
    // Map and cell must both match; the answer carries the numbers of "fight" and "beat", in that
    // order.
    EXPECT_EQ(game->gen1_places().gen1_lummoth_flute(5, {1, 1}), (Gen1LummothFlute{8, 9}));
    EXPECT_FALSE(game->gen1_places().gen1_lummoth_flute(5, {1, 2}));
    EXPECT_EQ(game->gen1_places().gen1_new_game_warp(), (Gen1SpecialWarp{3, 4, 5, 6}));
    EXPECT_TRUE(game->gen1_places().gen1_cable_club_warp("colosseum"));
    EXPECT_FALSE(game->gen1_places().gen1_cable_club_warp("elsewhere"));
    EXPECT_EQ(game->gen1_places().gen1_special_warp_list("rest_houses"), (std::vector{4, 5}));
    EXPECT_EQ(game->gen1_places().gen1_default_names(true), (std::vector<std::string>{"B", "C"}));
}

} // namespace
} // namespace tavrel
