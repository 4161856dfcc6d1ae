/*
 * Checks how objects on the map become sprites: where their corner lies, which slot and palette an
 * effect gets, and in which order the parts are drawn. Fields are often changed by hand after a
 * run, and corner() and oam() have to answer from the fields as they are then. The last test
 * builds its own cartridge data, because it needs a graphic made of parts and a reflecting cell.
 */
#include "tests/gen3_field/field_fixture.h"

namespace tavrel {
namespace {

using Sprites = Gen3ObjectSprites;

TEST(Gen3ObjectSprites, StandOnTheirCells) {
    EXPECT_EQ(Sprites::subpriority_at(152, 4, 1), 96);
    EXPECT_LT(Sprites::subpriority_at(60, 3, 0), Sprites::subpriority_at(40, 3, 0))
        << "who is further down is in front";
    TestField field("falvik", {meadow()}, {5, 5});
    Gen3Object& man = field.add({.local_id = 1, .cell = {5, 5}, .movement_type = 8});
    const auto corner = [&] {
        return Sprites::corner(man, field.objects.stage().graphics_of(man),
                               field.camera->screen_origin());
    };
    EXPECT_EQ(corner(), (Point{112, 56})) << "16 x 32 pixels, its feet on its cell";
    man.jump_y = -4;
    EXPECT_EQ(corner(), (Point{112, 52}));
    // A screen position is the middle of the sprite and replaces the place on the map. Half of 16
    // x 32 comes off, which gives {92, 84}, and the jump of -4 still counts, hence 80.
    man.screen_position = {100, 100};
    EXPECT_EQ(corner(), (Point{92, 80}));

    man.screen_position.reset();
    field.run();
    EXPECT_FALSE(man.sprite_invisible);
    // The left edge goes from 112 to 256, past the right side of the screen.
    man.pixel_position.x += 144;
    field.run();
    EXPECT_TRUE(man.off_screen);
}

TEST(Gen3ObjectSprites, HandOutSlotsFromBothEnds) {
    TestField field("falvik", {meadow()});
    Sprites& sprites = field.objects.sprites();
    EXPECT_EQ(sprites.effect_slot(), 61);
    // Asking reserves nothing: the same call gives 16 again below, until a listed picture holds
    // that slot.
    EXPECT_EQ(sprites.effect_slot(false), 16);
    const auto picture = std::make_shared<Gen3PictureSprite>();
    sprites.pics.push_back(picture);
    EXPECT_EQ(sprites.effect_slot(false), 16) << "a picture without a slot takes none";
    picture->sprite_slot = 16;
    EXPECT_EQ(sprites.effect_slot(false), 17);
}

TEST(Gen3ObjectSprites, ShareTheColoursOfEffects) {
    TestField field("falvik", {meadow()});
    Sprites& sprites = field.objects.sprites();
    Gen3Palette& palette = *field.objects.stage().palette;
    const Gen3EffectGraphics& dust = *field.game->gen3_field().effect_graphics(10);
    EXPECT_EQ(sprites.load_effect_palette(dust), 12);
    EXPECT_EQ(sprites.load_effect_palette(dust), 12);
    // Sprite colours start at 256 with 16 to a slot, so slot 12 begins at 448.
    EXPECT_EQ(palette.faded[256 + 12 * 16], 0x707);

    const auto picture = std::make_shared<Gen3PictureSprite>();
    // Naming slot 12 as its palette is enough for a listed picture to keep the colours loaded.
    picture->palette = 12;
    sprites.pics.push_back(picture);
    sprites.free_effect_palette(12);
    EXPECT_EQ(palette.sprite_index(dust.palette_tag), 12) << "somebody still uses it";
    sprites.pics.clear();
    sprites.free_effect_palette(12);
    EXPECT_EQ(palette.sprite_index(dust.palette_tag), Gen3Palette::NO_SLOT);

    // Slot 12 is free again, so four foreign tags fill 12 to 15. The effect then still gets a
    // slot, 15, and not NO_SLOT.
    for (int tag = 1; tag <= 4; ++tag) {
        palette.alloc_sprite(tag);
    }
    EXPECT_EQ(sprites.load_effect_palette(dust), 15) << "there is none left";
}

TEST(Gen3ObjectSprites, AreSortedByHeightAndThenByHowTheyWere) {
    TestField field("falvik", {meadow()}, {5, 5});
    const auto add = [&](Cell cell, int palette) -> Gen3Object& {
        Gen3Object& object = field.add({.local_id = palette, .cell = cell, .movement_type = 8});
        object.palette_num = palette;
        return object;
    };
    // The palette number serves as the name of an object, so the string lists the objects from
    // front to back.
    const auto order = [&] {
        std::string palettes;
        for (const Gen3SpritePart& part : field.objects.sprites().oam()) {
            palettes += std::to_string(part.palette);
        }
        return palettes;
    };
    Gen3Object& back = add({4, 4}, 1);
    Gen3Object& front = add({4, 6}, 2);
    add({6, 4}, 3);
    field.run();
    EXPECT_EQ(order(), "213");
    back.subpriority = 200;
    EXPECT_EQ(order(), "231");
    // Slot 2 holds the third object, which stands in the same row as back. With equal values oam()
    // goes by its previous order, 231, and does not return to 213.
    back.subpriority = field.objects.object(2).subpriority;
    EXPECT_EQ(order(), "231") << "equals keep the order of the last frame";
    front.subpriority = back.subpriority;
    EXPECT_EQ(order(), "231") << "who stands further down is in front";
    front.sprite_invisible = true;
    EXPECT_EQ(order(), "31");
}

TEST(Gen3ObjectSprites, AreDrawnInPartsAndMirrored) {
    TestFieldMap map({0, 0}, {"....", "....", "..r.", "...."});
    map.letters['r'] = {.behavior = 16};
    TestGameBuilder cartridge = field_cartridge("thessol", {map});
    Record& scripts = cartridge.record(RomCache::WORLD_SCRIPTS);
    const Record legs{{"x", -8},   {"y", 8},           {"shape", 1},
                      {"size", 0}, {"tile_offset", 0}, {"priority", 3}};
    scripts["subsprite_tables"] =
        Record{{"9", List{List{}, List{legs}, List{}, List{}, List{}, List{}}}};
    scripts["object_graphics"].as_array()[20].as_object()["subsprite_tables"] = 9;
    const TestGame game = cartridge.build();
    const auto camera = Gen3FieldCamera::open(game->gen3_field(), {0, 0}, {0, 0});
    Gen3ObjectEvents objects(camera, std::make_shared<Gen3EventData>("thessol"));
    Gen3Object& man = objects.object(objects.spawn(
        {.local_id = 1, .graphics_id = 20, .cell = {2, 1}, .elevation = 3, .movement_type = 8},
        {0, 0}));
    objects.step_movements();
    std::vector<Gen3SpritePart> parts = objects.sprites().oam();
    // The middle of the 16 x 32 sprite is 8 pixels into its cell and level with the cell's top
    // edge, since the feet stand on the cell.
    const Point middle = man.pixel_position + Point{8, 0} - camera->screen_origin();
    ASSERT_EQ(parts.size(), 2u);
    EXPECT_EQ((Point{parts[0].x, parts[0].y}), (Point{middle.x - 8, middle.y + 8}));
    EXPECT_EQ(parts[0].size, (Size{16, 8}));
    EXPECT_EQ(parts[0].priority, 3);

    // Its reflection hangs below it, upside down, and wobbles.
    EXPECT_EQ(parts[1].size, (Size{16, 32}));
    // From the man's top, 16 above the middle, one sprite height down and 2 back up.
    EXPECT_EQ(parts[1].y, middle.y - 16 + 32 - 2);
    ASSERT_TRUE(parts[1].matrix);
    // 256 stands for 1 in the matrix, so -256 turns the picture over without scaling it.
    EXPECT_EQ(parts[1].matrix->d, -256);
    man.anim.h_flip = true;
    parts = objects.sprites().oam();
    EXPECT_LT(parts[1].matrix->a, 0);
    man.jump_y = -4;
    EXPECT_EQ(objects.sprites().oam()[1].y, middle.y - 16 + 32 - 2 + 4) << "the other way";
}

} // namespace
} // namespace tavrel
