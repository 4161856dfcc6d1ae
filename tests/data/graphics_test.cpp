/*
 * Checks the lookups for graphics: battle animation programs, overworld sprites and icons, roofs
 * and palettes of tilesets, and pictures cut from atlases. The tests build tiny games whose stored
 * numbers differ from their neighbours, so that an expected value tells which entry was read.
 * Pictures take two steps: a lookup gives a PictureRef with atlas, slot and size, and
 * picture_pixels() fetches the pixels for it. Graphics that mods bring go ahead of the stored
 * ones.
 */
#include <gtest/gtest.h>

#include "game/data/creatures/trainer_data.h"
#include "game/data/graphics/battle_anim_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/import/codecs/vell_palette.h"
#include "game/rom/rom_registry.h"
#include "test_game/test_game.h"
#include "tests/data/stored_values.h"

namespace tavrel {
namespace {

Color color(int packed) {
    return VellPalette::from_packed(packed);
}

/// Lists of one number each, from 0.
List numbered_palettes(int count) {
    // Row i holds only the number i, so an expected color(25) means that row 25 was read.
    List palettes;
    for (int i = 0; i < count; ++i) {
        palettes.push_back(List{i});
    }
    return palettes;
}

TEST(BattleAnimData, ReadsProgramsAndObjects) {
    const TestGame game = TestGameBuilder()
                              .section(RomCache::BATTLE_ANIMS, parsed(R"({
                "scripts": {"bank": 50, "address": 16382, "table": 16384, "count": 3,
                            "bytes": [7, 7, 4, 64, 9, 65]},
                "objects": {"count": 2, "bytes": [1, 2, 3, 4, 5, 6, 7]},
                "sine": {"bytes": [0, 1]}, "tables": {"subanims": 99}, "falling_deltas": [1, -2],
                "object_gfx": [{"tiles": 4, "bank": 2, "address": 3, "sheet": true}]})"))
                              .file(RomCache::battle_anim_gfx(7), {1, 2, 3})
                              .build();
    // The bytes start at address 16382 and the table at 16384, so two bytes are skipped. Entry 0
    // is then 4, 64 and entry 1 is 9, 65, low byte first: 65 * 256 + 9 = 0x4109.
    EXPECT_EQ(game->animations().battle_anim_address(1), 0x4109);
    EXPECT_EQ(game->animations().battle_anim_address(2), -1) << "its word lies past the data";
    EXPECT_EQ(game->animations().battle_anim_address(3), -1);
    EXPECT_EQ(game->animations().battle_anim_object(0), (BattleAnimObject{1, 2, 3, 4, 5, 6}));
    // An object takes six bytes. Seven are stored, so the second is cut short and gives nothing,
    // although the count says 2.
    EXPECT_FALSE(game->animations().battle_anim_object(1));
    EXPECT_EQ(copied(game->animations().battle_anim_sine()), (Bytes{0, 1}));
    EXPECT_EQ(game->animations().battle_anim_table("subanims"), 99);
    EXPECT_EQ(game->animations().battle_anim_table("none"), -1);
    EXPECT_EQ(game->animations().battle_anim_falling_deltas(), (std::vector{1, -2}));
    EXPECT_EQ(game->animations().battle_anim_gfx(0), (BattleAnimGfx{4, 2, 3, true}));
    EXPECT_EQ(copied(game->animations().battle_anim_gfx_indices(7)), (Bytes{1, 2, 3}));
}

TEST(SpriteData, ReadsSpritesAndEffects) {
    const TestGame game =
        TestGameBuilder()
            .section(RomCache::OVERWORLD_SPRITES,
                     parsed(R"([{"number": 1, "bytes": 200, "palette": 2}, 5])"))
            .section(RomCache::OVERWORLD_SPRITE_PALETTES, numbered_palettes(32))
            .section(RomCache::OVERWORLD_EFFECTS,
                     parsed(R"([{"name": "heart", "tiles": 4, "vtile": 248, "bytes": [1, 2]}])"))
            .file(RomCache::overworld_sprite(1), {3})
            .build();
    const auto sprite = game->sprites().overworld_sprite(1);
    ASSERT_TRUE(sprite);
    // A tile takes 16 bytes; 200 / 16 leaves a half tile, which is dropped.
    EXPECT_EQ(sprite->tiles, 12);
    EXPECT_EQ(sprite->sprite_type, Gen2WorldSprite::TYPE_STILL);
    // The second entry is the number 5 and not a record. Sprites count from 1, so 0 has none
    // either.
    EXPECT_FALSE(game->sprites().overworld_sprite(2));
    EXPECT_FALSE(game->sprites().overworld_sprite(0));
    EXPECT_EQ(copied(game->sprites().overworld_sprite_indices(1)), (Bytes{3}));
    // The 32 palettes are four rows of eight. Palette 9 wraps round to 1, and the second argument,
    // 7, ends in the last row, 3, which gives 3 * 8 + 1 = 25.
    EXPECT_EQ(game->sprites().overworld_sprite_palette(9, 7), (Palette{color(25)}))
        << "the second palette of the dark";
    ASSERT_NE(game->sprites().overworld_effect("heart"), nullptr);
    EXPECT_EQ(copied(game->sprites().overworld_effect("heart")->indices), (Bytes{1, 2}));
    EXPECT_EQ(game->sprites().overworld_effect("none"), nullptr);
}

TEST(SpriteData, ChoosesTheMenuIcon) {
    const TestGame game = TestGameBuilder()
                              .species(1)
                              .species(2, {{"icon", 5}})
                              .file(RomCache::MON_MENU_ICONS, {7, 8, 9})
                              .file(RomCache::overworld_icon(7), {1})
                              .build();
    // The icon file has one byte for each species from 1 on. Species 2 names an icon of its own,
    // so its 5 goes before the 8 in the file.
    EXPECT_EQ(game->sprites().mon_menu_icon(1), 7);
    EXPECT_EQ(game->sprites().mon_menu_icon(2), 5);
    EXPECT_EQ(game->sprites().mon_menu_icon(3), 9);
    EXPECT_EQ(game->sprites().mon_menu_icon(4), 0);
    EXPECT_EQ(game->sprites().mon_menu_icon(2, true), 28) << "an egg is an egg";
    EXPECT_TRUE(game->sprites().overworld_icon(38));
    EXPECT_FALSE(game->sprites().overworld_icon(39));

    EXPECT_EQ(*game->sprites().species_icon_indices(1), (Bytes{1}));
    const Record icon{{"icon", Record{{"indices", List(512, Value(2))}}}};
    ASSERT_TRUE(game.content().patch("species", "mod", 1, icon));
    const SharedBytes own = game->sprites().species_icon_indices(1);
    // After the reset the species falls back to icon 7 of the cartridge, while the shared bytes
    // fetched before stay alive with their holder.
    game.content().reset();
    EXPECT_EQ(*own, Bytes(512, 2)) << "whoever holds it keeps it";
    EXPECT_EQ(*game->sprites().species_icon_indices(1), (Bytes{1}));
}

TEST(MapGraphicsData, PutsRoofsOverATileset) {
    TestGameBuilder builder("quenloe");
    builder.section(
        RomCache::WORLD_TILESETS,
        parsed(R"([{"number": 4, "tile_count": 20}, {"number": 9, "tile_count": 20}])"));
    // The groups list gives a roof for each map group: 255 means none, so group 0 has no roof and
    // group 1 has roof 0. A roof is nine tiles of 64 pixels, 576 in all.
    builder.section(RomCache::WORLD_ROOFS,
                    Record{{"groups", List{255, 0}},
                           {"tiles", List(1, List(576, Value(3)))},
                           {"palettes", List{List{1, 2, 3, 4}, List{1, 2}}}});
    builder.file(RomCache::world_tile(4), Bytes(20 * 64, 1));
    const TestGame game = builder.build();
    Gen2WorldMap map;
    map.group = 1;
    const Gen2WorldTileset* tileset = game->tilesets().world_tileset(4);
    EXPECT_EQ(game->tilesets().map_roof(&map, tileset), 0);
    EXPECT_EQ(game->tilesets().map_roof(&map, game->tilesets().world_tileset(9)), -1);
    const ByteView tiles = game->tilesets().map_tile_indices(&map, tileset);
    ASSERT_EQ(tiles.size(), 20u * 64);
    const auto at = [&tiles](int x, int y) {
        return int{tiles[static_cast<std::size_t>(y) * 160 + x]};
    };
    // The nine roof tiles replace tiles 10 to 18, which are the pixels 80 to 151 across; the
    // columns on either side still belong to the tileset.
    EXPECT_EQ(at(79, 7), 1);
    EXPECT_EQ(at(80, 7), 3);
    EXPECT_EQ(at(151, 0), 3);
    EXPECT_EQ(at(152, 0), 1);
    EXPECT_EQ(game->tilesets().map_tile_indices(&map, tileset).data(), tiles.data()) << "made once";

    map.group = 0;
    EXPECT_EQ(game->tilesets().map_roof(&map, tileset), -1);
    EXPECT_EQ(game->tilesets().map_tile_indices(&map, tileset).data(),
              game->tilesets().world_tileset_indices(4).data());
    EXPECT_TRUE(game->tilesets().map_tile_indices(nullptr, tileset).empty());
    // A roof reaches up to tile 18, so it needs 19 tiles; with 18 the pixels come back unchanged.
    EXPECT_EQ(game->tilesets().roofed_tile_indices(tiles, 0, 18), copied(tiles))
        << "no room for a roof";
    // A row holds two colors for each state of the flag, and true takes the second pair. Row 1 has
    // only two of the four numbers and gives nothing, even for the first pair.
    EXPECT_EQ(game->tilesets().roof_palette(0, true), (Palette{color(3), color(4)}));
    EXPECT_TRUE(game->tilesets().roof_palette(1, false).empty());

    Gen2WorldTileset fourth;
    fourth.number = 4;
    // Group 1 had a roof above, so the -1 below comes from the edition and not from the group.
    map.group = 1;
    const TestGame older = TestGameBuilder("belvan")
                               .section(RomCache::WORLD_ROOFS, Record{{"groups", List{255, 0}}})
                               .build();
    EXPECT_EQ(older->tilesets().map_roof(&map, &fourth), -1) << "the first editions leave it open";
}

TEST(MapGraphicsData, KnowsTilesetsWithPalettesOfTheirOwn) {
    const TestGame game =
        TestGameBuilder()
            .section(RomCache::WORLD_PALETTES, numbered_palettes(42 + 5 * 8))
            .section(RomCache::WORLD_ANIMATION_ASSETS, parsed(R"({"water": [1]})"))
            .build();
    EXPECT_EQ(game->tilesets().world_palette(3), (Palette{color(3)}));
    EXPECT_TRUE(game->tilesets().world_palette(99).empty());
    // Palettes from 42 on form sets of eight. Tileset 29 has the third set, 42 + 2 * 8 = 58; the
    // five sets stored end at 81, before the one that tileset 13 would need.
    const auto ice = game->tilesets().special_map_palettes(29, 2);
    ASSERT_EQ(ice.size(), 8u);
    EXPECT_EQ(ice[0], (Palette{color(58)}));
    EXPECT_TRUE(game->tilesets().special_map_palettes(29, 11).empty()) << "indoors";
    EXPECT_TRUE(game->tilesets().special_map_palettes(13, 2).empty()) << "not stored";
    EXPECT_TRUE(game->tilesets().special_map_palettes(1, 2).empty());
    EXPECT_EQ(copied(game->tilesets().world_animation_asset("water")), (Bytes{1}));
}

// An atlas of one row with sixteen cells, each `cell` pixels square; `decoded` limits the numbers
// that player_frontpic() accepts.
Record atlas(int cell, int decoded = 16) {
    return {{"width", 16 * cell},
            {"height", cell},
            {"cell", cell},
            {"columns", 16},
            {"decoded", decoded}};
}

// The checks are not fatal, so one call reports each of the four fields that differs; a failure
// names these lines and not the caller's.
void expect_picture(const PictureRef& picture, const char* name, int slot, int width, int height) {
    EXPECT_EQ(picture.atlas, name);
    EXPECT_EQ(picture.slot, slot);
    EXPECT_EQ(picture.width, width);
    EXPECT_EQ(picture.height, height);
}

TEST(PictureData, FindsPicturesOfCreatures) {
    Bytes pixels(16 * 16 * 16, 0);
    pixels[16 * 2 + 1] = 3; // second cell, one pixel in
    const TestGame game =
        TestGameBuilder("quenloe")
            .manifest("atlases", Record{{"front", atlas(56)},
                                        {"back", atlas(16)},
                                        {"glyvane_front", atlas(56)},
                                        {"trainers", atlas(56)},
                                        {"egg_front", atlas(56)},
                                        {"player_back", atlas(48)}})
            .manifest("egg_pic", parsed(R"({"tiles": 5, "palette": {"normal": [1, 2]}})"))
            .file(RomCache::pic("back"), pixels)
            .species(2, {{"front_tiles", List{5, 6}}})
            .species(201, {{"front_tiles", List{7, 7}}})
            .trainer(1)
            .section(RomCache::PIC_ANIMS, parsed(R"({
                "species": {"2": {"height": 5, "script": {"bytes": [1, 2]}, "idle": {"bytes": []},
                                  "frames": [{"bytes": [3]}, {"bytes": [4, 5]}]}, "201": {"height": 7}},
                "glyvane": [{"height": 1}, {"height": 2}]})"))
            .build();
    // The slot is the number less one. Width and height come from front_tiles, 5 and 6 tiles of
    // eight pixels, and not from the 56-pixel cell.
    expect_picture(game->pictures().species_pic(2), "front", 1, 40, 48);
    expect_picture(game->pictures().species_pic(2, true), "back", 1, 16, 16);
    EXPECT_FALSE(game->pictures().species_pic(3));
    // Forms count from 0, and this edition has 26 of them.
    expect_picture(game->pictures().glyvane_pic(25), "glyvane_front", 25, 56, 56);
    EXPECT_FALSE(game->pictures().glyvane_pic(26));
    EXPECT_FALSE(game->pictures().glyvane_pic(0, true)) << "no such atlas";
    expect_picture(game->pictures().egg_pic(), "egg_front", 0, 40, 40);
    EXPECT_EQ(game->pictures().egg_palette(), (Palette{WHITE, color(1), color(2), BLACK}));
    expect_picture(game->pictures().trainer_pic(1), "trainers", 0, 56, 56);
    EXPECT_FALSE(game->pictures().trainer_pic(2));
    expect_picture(game->pictures().player_backpic("nerra"), "player_back", 1, 48, 48);
    EXPECT_FALSE(game->pictures().player_backpic("old_man"));

    const PixelBuffer back = game->pictures().picture_pixels(game->pictures().species_pic(2, true));
    EXPECT_EQ(back.at(1, 0), 0);
    PictureRef beyond = game->pictures().species_pic(2, true);
    beyond.slot = 99;
    EXPECT_EQ(game->pictures().picture_pixels(beyond), PixelBuffer(16, 16))
        << "blank beyond the atlas";

    const auto animation = game->pictures().pic_animation(2);
    ASSERT_TRUE(animation);
    EXPECT_EQ(copied(animation->script), (Bytes{1, 2}));
    EXPECT_EQ(copied(animation->frames.at(1)), (Bytes{4, 5}));
    // Without a form, species 201 has its entry under species; with one, counted from 1, the
    // glyvane list answers, so form 2 is its second entry.
    EXPECT_EQ(game->pictures().pic_animation(201)->height, 7);
    EXPECT_EQ(game->pictures().pic_animation(201, 2)->height, 2);
    EXPECT_FALSE(game->pictures().pic_animation(201, 3));
    expect_picture(game->pictures().species_pic_animation(201, 2), "glyvane_front_anim", 1, 56, 56);
    EXPECT_FALSE(game->pictures().egg_pic_animation_cell());
}

TEST(PictureData, CutsCellsOutOfAnAtlas) {
    // Two rows of sixteen cells, each eight pixels wide; every pixel tells its cell's row.
    Bytes pixels(128 * 16, 1);
    std::fill(pixels.begin() + 128 * 8, pixels.end(), std::uint8_t{2});
    pixels[128 * 9 + 8] = 3;
    const TestGame game =
        TestGameBuilder()
            .manifest("atlases",
                      Record{{"back", Record{{"width", 128}, {"height", 16}, {"cell", 8}}}})
            .file(RomCache::pic("back"), pixels)
            .species(18)
            .build();
    // Species 18 is slot 17, which is row 1 and column 1 of sixteen, so the cell starts at pixel
    // 8, 8.
    const PixelBuffer cell =
        game->pictures().picture_pixels(game->pictures().species_pic(18, true));
    EXPECT_EQ(cell.width, 8);
    EXPECT_EQ(cell.at(7, 0), 2);
    EXPECT_EQ(cell.at(0, 1), 3);
}

TEST(PictureData, ShowsPicturesThatModsBring) {
    const TestGame game =
        TestGameBuilder("quenloe")
            .manifest("atlases", Record{{"front", atlas(56)}, {"trainers", atlas(56)}})
            .species(201, {{"front_tiles", List{7, 7}}})
            .build();
    const Record pic{{"tiles", 2}, {"indices", List(256, Value(3))}};
    ASSERT_TRUE(game.content().patch("species", "mod", 201, {{"pics", Record{{"front", pic}}}}));
    ASSERT_TRUE(game.content().define("trainer", "mod", 300, {{"pic", pic}}));
    ASSERT_TRUE(game.content().define("trainer", "mod", 301, {{"name", "X"}}));
    const PictureRef picture = game->pictures().species_pic(201);
    // No atlas is involved: the name is empty, the slot -1, and the pixels travel in indices.
    expect_picture(picture, "", -1, 16, 16);
    EXPECT_EQ(game->pictures().picture_pixels(picture), PixelBuffer(16, 16, 3));
    EXPECT_EQ(game->pictures().glyvane_pic(4).indices, picture.indices)
        << "it stands for every form";
    EXPECT_TRUE(game->pictures().trainer_pic(300).indices);
    // This trainer brings no picture and falls back to the atlas, at slot 301 - 1. Trainers from
    // mods are left out of the count below.
    expect_picture(game->pictures().trainer_pic(301), "trainers", 300, 56, 56);
    EXPECT_EQ(game->trainers().trainer_count(), 0);
}

TEST(PictureData, ChoosesFramesInTheThirdGeneration) {
    const TestGame game =
        TestGameBuilder("thessol")
            .manifest(
                "atlases",
                Record{{"front", atlas(64)}, {"front_1", atlas(64)}, {"glyvane_front", atlas(64)}})
            .species(1, {{"front_tiles", List{8, 8}},
                         {"pic_frames", Record{{"front", 2}}},
                         {"pic_default_frames", Record{{"front", 1}}}})
            .species(201, {{"front_tiles", List{8, 8}}, {"pic_frames", Record{{"front", 1}}}})
            .build();
    // Species 1 has two frames and names 1 as the default, so a call without a frame takes
    // front_1. Frame 0 is the atlas without a suffix, and frame 2 is past the end.
    expect_picture(game->pictures().species_pic(1), "front_1", 0, 64, 64);
    expect_picture(game->pictures().species_pic(1, false, 0), "front", 0, 64, 64);
    EXPECT_FALSE(game->pictures().species_pic(1, false, 2));
    // Form 27 exists here, while the quenloe test above refuses 26.
    expect_picture(game->pictures().glyvane_pic(27), "glyvane_front", 27, 64, 64);
}

TEST(PictureData, KnowsTheFirstGenerationsPictures) {
    const TestGame game = TestGameBuilder("miravo")
                              .manifest("atlases", Record{{"player_front", atlas(56, 3)},
                                                          {"player_back", atlas(32)},
                                                          {"special_front", atlas(56)}})
                              .build();
    EXPECT_TRUE(game->pictures().player_frontpic(2));
    EXPECT_FALSE(game->pictures().player_frontpic(3));
    expect_picture(game->pictures().player_backpic("old_man"), "player_back", 1, 32, 32);
    expect_picture(game->pictures().gen1_special_pic("fossil_pterask"), "special_front", 1, 56, 56);
    // Footprints are two by two tiles on a sheet sixteen tiles wide, eight to a row. Number 9
    // opens the second row, at tile 32, and its lower half is 16 further, at 48.
    EXPECT_EQ(game->pictures().footprint_tiles(9), (std::vector{32, 33, 48, 49}));
    EXPECT_TRUE(game->pictures().footprint_tiles(252).empty());
}

} // namespace
} // namespace tavrel
