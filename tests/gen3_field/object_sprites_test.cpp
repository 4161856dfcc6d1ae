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
    man.screen_position = {100, 100};
    EXPECT_EQ(corner(), (Point{92, 80}));

    man.screen_position.reset();
    field.run();
    EXPECT_FALSE(man.sprite_invisible);
    man.pixel_position.x += 144;
    field.run();
    EXPECT_TRUE(man.off_screen);
}

TEST(Gen3ObjectSprites, HandOutSlotsFromBothEnds) {
    TestField field("falvik", {meadow()});
    Sprites& sprites = field.objects.sprites();
    EXPECT_EQ(sprites.effect_slot(), 61);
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
    EXPECT_EQ(palette.faded[256 + 12 * 16], 0x707);

    const auto picture = std::make_shared<Gen3PictureSprite>();
    picture->palette = 12;
    sprites.pics.push_back(picture);
    sprites.free_effect_palette(12);
    EXPECT_EQ(palette.sprite_index(dust.palette_tag), 12) << "somebody still uses it";
    sprites.pics.clear();
    sprites.free_effect_palette(12);
    EXPECT_EQ(palette.sprite_index(dust.palette_tag), Gen3Palette::NO_SLOT);

    for (int tag = 1; tag <= 4; ++tag) {
        palette.alloc_sprite(tag);
    }
    EXPECT_EQ(sprites.load_effect_palette(dust), 15) << "there is none left";
}

} // namespace
} // namespace tavrel
