#include <gtest/gtest.h>

#include "game/data/world/gen3_field_data.h"
#include "game/data/world/map_data.h"
#include "test_game/test_game.h"
#include "tests/data/stored_values.h"

namespace tavrel {
namespace {

/// A metatile definition whose first entry is `tile`.
List definition(int tile) {
    List bytes(16, Value(0));
    bytes[0] = tile & 255;
    bytes[1] = tile >> 8;
    return bytes;
}

Record run(List bytes) {
    return {{"bytes", std::move(bytes)}};
}

TestGame field(const char* id) {
    const Record tileset{
        {"metatile_offset", 0},          {"metatile_count", 1},
        {"attribute_size", 2},           {"metatiles", run(definition(5 | 0x800 | 0x1000))},
        {"attributes", run({35, 0x12})}, {"metatile_tail", run(definition(6))},
        {"attribute_tail", run({7, 0})}};
    Record secondary = tileset;
    secondary["metatile_offset"] = 512;
    const Record graphics{
        {"layouts", Record{{"100", Record{{"blocks", run({1, 2})}}}}},
        {"tilesets", Record{{"200", tileset}, {"300", secondary}}},
        {"sprite_images", Record{{"40", run({1, 2, 3, 4})}}},
        {"object_palettes", Record{{"50", run({9})}}},
        {"weather", Record{{"60", run({6})}, {"61", run({7})}}},
        {"field_move_streaks", Record{{"70", run({1})}, {"71", run({2})}}},
    };
    const Record scripts = parsed_record(R"({
        "instructions": {"900": {"bytes": [1, 2], "next_offset": 902}, "80": {}},
        "standard": [900], "native": {"heal": 80}, "berries": [{"name": "FIRST"}],
        "surfable_behaviors": [16], "movement_types": [{"ranged": true}],
        "object_graphics": [{"anims": 3, "images": 7, "width": 16}],
        "sprite_anims": {"3": [[1, 2]]}, "sprite_images": {"7": [[40, 2]]},
        "object_palettes": {"rows": [[4352, 50]]},
        "grass_templates": {"4": {"images": 7, "palette_offset": 50}},
        "surf_blob_template": {"8": {"images": 7}},
        "weather": {"palette": 60, "drought": [61, 62], "sheets": {"rain": 61}, "summed": true},
        "field_move_streaks": [70, 71]})");
    return TestGameBuilder(id)
        .section(RomCache::WORLD_MAPS,
                 parsed_record(R"({"0:3": {"layout_offset": 100, "primary_tileset_offset": 200,
                            "secondary_tileset_offset": 300, "events": {"warps": []}}})"))
        .section(RomCache::WORLD_TILESETS, graphics)
        .section(RomCache::WORLD_SCRIPTS, scripts)
        .build();
}

TEST(Gen3FieldData, ReadsMapsAndTheirBlocks) {
    const TestGame game = field("falvik");
    EXPECT_EQ(game->maps().map_count(), 1);
    EXPECT_EQ(game->gen3_field().world_map_headers().size(), 1u);
    EXPECT_TRUE(has(game->gen3_field().world_map_events(0, 3), "warps"));
    const Record& layout = game->gen3_field().world_map_layout(0, 3);
    EXPECT_EQ(copied(game->gen3_field().world_graphics_bytes(record_of(layout, "blocks"))),
              (Bytes{1, 2}));

    const auto first = game->gen3_field().world_metatile(0, 3, 0);
    ASSERT_TRUE(first);
    EXPECT_EQ(first->tiles[0], (Gen3Metatile::Tile{5, 1, false, true}));
    EXPECT_EQ(first->behavior, 35);
    EXPECT_EQ(first->layer_type, 1);
    EXPECT_EQ(game->gen3_field().world_metatile(0, 3, 1)->tiles[0].tile, 6)
        << "what follows the table counts";
    EXPECT_FALSE(game->gen3_field().world_metatile(0, 3, 2));
    EXPECT_EQ(game->gen3_field().world_metatile(0, 3, 512)->behavior, 35)
        << "the secondary tileset";
    EXPECT_FALSE(field("hadrune")->gen3_field().world_metatile(0, 3, 512))
        << "which begins later here";
}

TEST(Gen3FieldData, ReadsScriptTables) {
    const TestGame game = field("falvik");
    EXPECT_EQ(game->gen3_field().world_script_offsets(), (std::vector{80, 900}));
    const Record& instruction = game->gen3_field().world_script_instruction(900);
    EXPECT_EQ(int_of(instruction, "next_offset"), 902);
    EXPECT_EQ(copied(game->gen3_field().world_script_bytes(instruction)), (Bytes{1, 2}));
    EXPECT_EQ(game->gen3_field().world_standard_script_offset(0), 900);
    EXPECT_EQ(game->gen3_field().world_standard_script_offset(1), -1);
    EXPECT_EQ(game->gen3_field().world_native_script_offset("heal"), 80);
    EXPECT_EQ(game->gen3_field().world_native_script_offset("none"), -1);
    EXPECT_EQ(text_of(game->gen3_field().world_berry(1), "name"), "FIRST");
    EXPECT_TRUE(game->gen3_field().world_berry(0).empty());
    EXPECT_TRUE(game->gen3_field().world_surfable(16));
    EXPECT_FALSE(game->gen3_field().world_surfable(17));
}

TEST(Gen3FieldData, GathersGraphics) {
    const TestGame game = field("falvik");
    const SharedRecord object = game->gen3_field().world_object_graphics(0);
    EXPECT_EQ(int_of(*object, "width"), 16);
    EXPECT_EQ(list_of(*object, "anims").size(), 1u);
    EXPECT_TRUE(as_list(object->at("affine_anims")).empty());
    EXPECT_EQ(object->at("images"), (Value(List{List{40, 2}})));
    EXPECT_TRUE(game->gen3_field().world_object_graphics(0, true)->empty());
    EXPECT_EQ(copied(game->gen3_field().world_sprite_image(40, 2)), (Bytes{1, 2}));
    EXPECT_EQ(copied(game->gen3_field().world_object_palette(4352)), (Bytes{9}));

    const Gen3EffectGraphics grass = game->gen3_field().world_grass_graphics(4);
    EXPECT_EQ(grass.images.size(), 1u);
    EXPECT_EQ(copied(grass.palette), (Bytes{9}));
    EXPECT_FALSE(game->gen3_field().world_surf_blob_graphics().row.empty());
    EXPECT_TRUE(game->gen3_field().world_ash_graphics().row.empty());

    const auto weather = game->gen3_field().world_weather();
    ASSERT_TRUE(weather);
    EXPECT_EQ(copied(weather->palette), (Bytes{6}));
    ASSERT_EQ(weather->drought.size(), 2u);
    EXPECT_TRUE(weather->drought[1].empty());
    EXPECT_EQ(copied(weather->sheets.at("rain")), (Bytes{7}));
    EXPECT_TRUE(weather->summed);
    EXPECT_EQ(copied(game->gen3_field().world_field_move_streaks(true)), (Bytes{2}));
    EXPECT_EQ(copied(game->gen3_field().world_field_move_streaks(false)), (Bytes{1}));
}

TEST(Gen3FieldData, IsEmptyInOtherGenerations) {
    const TestGame game = field("belvan");
    EXPECT_TRUE(game->gen3_field().world_map_header(0, 3).empty());
    EXPECT_TRUE(game->gen3_field().world_script_offsets().empty());
    EXPECT_FALSE(game->gen3_field().world_metatile(0, 3, 0));
    EXPECT_FALSE(game->gen3_field().world_weather());
}

} // namespace
} // namespace tavrel
