/*
 * Builds one small third-generation game and checks that Gen3FieldData turns its stored sections
 * into maps, instructions and graphics. field() writes records that point at one another by
 * offset, so that a layout_offset of 100 finds the blocks stored under "100", and the tests follow
 * those links. A few offsets lead nowhere, such as tileset 300 and weather entry 62, to show what
 * a broken link gives.
 */
#include <gtest/gtest.h>

#include "game/data/world/gen3_field_data.h"
#include "game/data/world/map_data.h"
#include "test_game/test_game.h"
#include "tests/data/stored_values.h"

namespace tavrel {
namespace {

/// A metatile definition whose first entry is `tile`.
List definition(int tile) {
    // Eight little-endian words of two bytes, all zero but the first: 0x1805 is stored as 5, 24.
    List bytes(16, Value(0));
    bytes[0] = tile & 255;
    bytes[1] = tile >> 8;
    return bytes;
}

Record run(List bytes) {
    return {{"bytes", std::move(bytes)}};
}

TestGame field(const char* id) {
    // The table holds one metatile and the tail a second one right after it, so the numbers 0 and
    // 1 exist and 2 does not.
    const Record tileset{{"metatile_offset", 0},
                         {"metatile_count", 1},
                         {"attribute_size", 2},
                         {"metatiles", run(definition(5 | 0x800 | 0x1000))},
                         {"attributes", run({35, 0x12})},
                         {"metatile_tail", run(definition(6))},
                         {"attribute_tail", run({7, 0})},
                         {"animation", parsed(R"({"length": -1, "rows": [{"every": 8, "tile": 4,
                              "table": [640]}], "frames": {"640": {"bytes": [3]}}})")}};
    const Record graphics{
        {"layouts", Record{{"100", Record{{"blocks", run({1, 2})}}}}},
        {"tilesets", Record{{"200", tileset}}},
        {"sprite_images", Record{{"40", run({1, 2, 3, 4})}}},
        {"object_palettes", Record{{"50", run({9})}}},
        {"weather", Record{{"60", run({6})}, {"61", run({7})}}},
        {"field_move_streaks", Record{{"70", run({1})}, {"71", run({2})}}},
    };
    // Here the keys are offsets as well: berries, objects and grass share the sprite images under
    // 7, which take the first 2 bytes of run 40 in the graphics above.
    const Record scripts = parsed_record(R"({
        "instructions": {
            "900": {"command": "applymovement_at", "operands": [255, 134217728], "bytes": [1, 2],
                    "next_offset": 902},
            "80": {"command": "special"}},
        "movements": {"30": {"bytes": [8, 254]}},
        "standard": [900], "native": {"heal": 80},
        "berries": [{"stage_minutes": 60, "berry_images": 7}],
        "surfable_behaviors": [16], "movement_types": [{"ranged": true, "facing": 3}],
        "object_graphics": [{"anims": 3, "images": 7, "width": 16, "subsprite_tables": 8,
                             "oam": {"shape": 2, "size": 2}}],
        "sprite_anims": {"3": [[1048576, 65535]]}, "step_anims": {"3": [1, 3, 0, 2]},
        "sprite_images": {"7": [[40, 2]]},
        "subsprite_tables": {"8": [[{"x": -8, "shape": 1, "size": 0}]]},
        "object_palettes": {"rows": [[4352, 50]], "special_reflections": {"4352": [1, 2]}},
        "grass_templates": {"4": {"images": 7, "palette_offset": 50, "anims": [[65535]]}},
        "shadow_templates": [{"images": 7}],
        "weather": {"palette": 60, "drought": [61, 62], "sheets": {"rain": 61}, "summed": true},
        "field_move_streaks": [70, 71]})");
    return TestGameBuilder(id)
        .section(RomCache::WORLD_MAPS, parsed_record(R"({"0:3": {
                    "group": 0, "number": 3, "layout_offset": 100, "primary_tileset_offset": 200,
                    "secondary_tileset_offset": 300,
                    "connections": [{"direction": 2, "offset": -3, "group": 0, "number": 4}],
                    "events": {"objects": [{"local_id": 2, "x": 5, "y": 6, "script_offset": 900}]},
                    "map_scripts": [{"type": 2, "conditions": [{"variable": 7}]}]}})"))
        .section(RomCache::WORLD_TILESETS, graphics)
        .section(RomCache::WORLD_SCRIPTS, scripts)
        .build();
}

TEST(Gen3FieldData, ReadsMapsAndTheirBlocks) {
    const TestGame game = field("falvik");
    const Gen3FieldData& data = game->gen3_field();
    EXPECT_EQ(game->maps().map_count(), 1);
    // The map's connection names 0:4, which is not stored; the lookup gives null and the
    // connection stays readable.
    EXPECT_EQ(data.map({0, 4}), nullptr);
    const Gen3Map* map = data.map({0, 3});
    ASSERT_NE(map, nullptr);
    EXPECT_EQ(map->connections.at(0).side, Gen3Side::NORTH);
    EXPECT_EQ(map->connections.at(0).offset, -3);
    EXPECT_EQ(map->objects.at(0).cell, (Cell{5, 6}));
    EXPECT_EQ(map->objects.at(0).script, 900);
    EXPECT_EQ(map->scripts.at(0).conditions.at(0).variable, 7);
    // Blocks are little-endian words: the bytes 1 and 2 make 1 + 2 * 256 = 0x201.
    EXPECT_EQ(data.blocks(*map).blocks, (std::vector<std::uint16_t>{0x201}));

    const Gen3Tileset& tileset = data.tileset(*map, false);
    const auto first = Gen3World::metatile(tileset, 0);
    ASSERT_TRUE(first);
    // The word 0x1805 splits into tile 5 in the low bits, 0x800 for the last flag, and 1 in the
    // top four bits.
    EXPECT_EQ(first->tiles[0], (Gen3Metatile::Tile{5, 1, false, true}));
    // The attribute bytes 35 and 0x12 make 0x1223: the low byte, 0x23, is the behavior 35, and the
    // top four bits are the layer type 1.
    EXPECT_EQ(first->behavior, 35);
    EXPECT_EQ(first->layer_type, 1);
    EXPECT_EQ(Gen3World::metatile(tileset, 1)->tiles[0].tile, 6) << "what follows the table counts";
    EXPECT_FALSE(Gen3World::metatile(tileset, 2));
    EXPECT_EQ(copied(tileset.animation.frames.at(640)), Bytes{3});
    EXPECT_FALSE(Gen3World::metatile(data.tileset(*map, true), 0)) << "not stored";
}

TEST(Gen3FieldData, ReadsScripts) {
    const TestGame game = field("falvik");
    const Gen3FieldData& data = game->gen3_field();
    const Gen3Instruction* instruction = data.instruction(900);
    ASSERT_NE(instruction, nullptr);
    EXPECT_EQ(instruction->command, Gen3Command::APPLYMOVEMENTAT);
    EXPECT_EQ(instruction->operands[1], 0x8000000u);
    EXPECT_EQ(instruction->next, 902);
    EXPECT_EQ(copied(instruction->bytes), (Bytes{1, 2}));
    // A command without a value of its own still yields an instruction, marked OTHER, even with
    // its operands, bytes and next offset absent; an offset that is not stored gives null.
    EXPECT_EQ(data.instruction(80)->command, Gen3Command::OTHER);
    EXPECT_EQ(data.instruction(81), nullptr);
    EXPECT_EQ(copied(*data.movement(30)), (Bytes{8, 254}));
    EXPECT_FALSE(data.text(30));
    EXPECT_EQ(data.standard_script(0), 900);
    // Past the end of the list the answer is -1, as for an unknown native name.
    EXPECT_EQ(data.standard_script(1), -1);
    EXPECT_EQ(data.native_script("heal"), 80);
    EXPECT_EQ(data.native_script("none"), -1);
    EXPECT_EQ(gen3_command("warpwhitefade"), Gen3Command::WARPWHITEFADE);
    EXPECT_EQ(name_of(Gen3Command::WARPWHITEFADE), "warpwhitefade");
}

TEST(Gen3FieldData, GathersGraphics) {
    const TestGame game = field("falvik");
    const Gen3FieldData& data = game->gen3_field();
    const Gen3ObjectGraphics& object = data.object_graphics(0);
    EXPECT_EQ(object.size.width, 16);
    // On the hardware shape 2 is upright, and its size 2 is 16 by 32 pixels; shape 1 further down
    // is wide, with 16 by 8 as size 0.
    EXPECT_EQ(object.oam_size, (Size{16, 32}));
    // 1048576 is 16 * 65536, so 16 stands in the upper half of the word.
    EXPECT_EQ(object.program->anims.at(0).at(0).value(), 16);
    EXPECT_EQ(copied(object.program->images.at(0)), (Bytes{1, 2}));
    EXPECT_EQ(object.program->step_positions, (std::vector{1, 3, 0, 2}));
    EXPECT_TRUE(object.affine_program->empty());
    EXPECT_EQ(object.subsprites.at(0).at(0).size, (Size{16, 8}));
    // A missing entry comes back as an object whose exists is false, not as null.
    EXPECT_FALSE(data.object_graphics(0, true).exists);
    EXPECT_EQ(copied(data.object_palettes().colors.at(4352)), (Bytes{9}));
    EXPECT_EQ(data.object_palettes().special_reflections.at(4352), (std::vector{1, 2}));
    EXPECT_EQ(data.movement_types().at(0).facing, WEST);
    // Berries count from 1, so number 1 is the first row and 0 is none.
    EXPECT_EQ(data.berry(1).images.size(), 1u);
    EXPECT_FALSE(data.berry(0).exists);
    EXPECT_TRUE(data.surfable(16));
    EXPECT_FALSE(data.surfable(17));

    const Gen3EffectGraphics* grass = data.effect_graphics(4);
    ASSERT_NE(grass, nullptr);
    EXPECT_EQ(grass->program->images.size(), 1u);
    EXPECT_EQ(copied(grass->palette), (Bytes{9}));
    EXPECT_EQ(data.effect_graphics(49), nullptr);
    EXPECT_EQ(data.shadow_graphics(0)->program->images.size(), 1u);

    ASSERT_NE(data.weather(), nullptr);
    EXPECT_EQ(copied(data.weather()->palette), (Bytes{6}));
    ASSERT_EQ(data.weather()->drought.size(), 2u);
    // Run 62 is not stored, but its place stays as an empty view, so the positions in the list
    // still fit.
    EXPECT_TRUE(data.weather()->drought[1].empty());
    EXPECT_EQ(copied(data.weather()->sheets.at("rain")), (Bytes{7}));
    EXPECT_EQ(copied(data.field_move_streaks(true)), (Bytes{2}));
    EXPECT_EQ(copied(data.field_move_streaks(false)), (Bytes{1}));
}

TEST(Gen3FieldData, IsEmptyInOtherGenerations) {
    // The sections are the same as for falvik, so it is the edition alone that leaves everything
    // empty.
    const TestGame game = field("belvan");
    EXPECT_TRUE(game->gen3_field().maps().empty());
    EXPECT_EQ(game->gen3_field().instruction(900), nullptr);
    EXPECT_EQ(game->gen3_field().weather(), nullptr);
}

} // namespace
} // namespace tavrel
