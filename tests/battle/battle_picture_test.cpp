/*
 * Checks the picture of a battle by counting and comparing pixels. A BattleView says what is to be
 * seen, Gen2BattlePicture shows it into a ScreenHost, and the layers of the host are flattened or
 * compared one by one. The tests change a single part of the view between two looks, such as a
 * tile, a scroll offset or a palette map, and expect just that to show. The sliding intro and the
 * choice of colours are tested on their own objects.
 */
#include <gmock/gmock.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/battle/screen/show/battle_colors.h"
#include "game/battle/screen/show/battle_picture.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

TEST(BattleIntro, HalvesSlideInLineByLine) {
    struct Case {
        const char* edition;
        int frame, top, middle, bottom, sprite_x;
    };
    // The top goes down by 2 a frame, 144 - 2 * 71 = 2, while the middle goes up by 2 and wraps at
    // 256: 114 + 2 * 71 = 256 is 0, and a frame later it is 2. In belvan the top starts two frames
    // later, 144 - 2 * 70 = 4 at frame 72, and the middle is at 110 + 2 * 72 = 254.
    const Case cases[] = {
        {"quenloe", 0, 144, 114, 0, 160}, {"quenloe", 71, 2, 0, 0, 18},
        {"quenloe", 72, 0, 2, 0, 16},     {"belvan", 0, 144, 144, 144, 160},
        {"belvan", 1, 144, 112, 0, 158},  {"belvan", 3, 142, 116, 0, 154},
        {"belvan", 72, 4, 254, 0, 16},    {"tarsel", 72, 0, 2, 0, 8},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << c.edition << " " << c.frame);
        const TestGame game = TestGameBuilder(c.edition).build();
        Gen2BattleIntro intro(*game);
        // A new intro already shows frame 0, so frame 72 is reached after 72 steps.
        for (int frame = 0; frame < c.frame; ++frame) {
            intro.advance_frame();
        }
        const std::vector<int> offsets = intro.offsets();
        // One line out of each of the three bands, which move differently: the first, one near the
        // middle and the last of 144.
        EXPECT_THAT((std::array{offsets[0], offsets[70], offsets[143]}),
                    ElementsAre(c.top, c.middle, c.bottom));
        EXPECT_EQ(intro.sprites().front().at.x, c.sprite_x);
    }
}

struct BattlePicture : testing::Test {
    BattlePicture() {
        view.map = BattleTileMap::with_battlers(false);
        for (const Side side : SIDES) {
            view.battlers[side].species = 1;
        }
    }
    Picture look() {
        // The host is new for each look but the picture stays, so whatever the picture remembers
        // from the look before is tested along with it.
        ScreenHost host;
        host.begin({ScreenHost::WIDTH, ScreenHost::HEIGHT}, false);
        picture.show(view, host);
        return flatten(host.frame());
    }
    /// How many pixels of a part of the screen are not white.
    int ink(const Rect& part) {
        const Picture look = this->look();
        int ink = 0;
        for (int y = part.y; y < part.y + part.height; ++y) {
            for (int x = part.x; x < part.x + part.width; ++x) {
                ink += look.at(x, y) == pixel_of(WHITE) ? 0 : 1;
            }
        }
        return ink;
    }

    // The places of both battlers in pixels: seven tiles square from column 12 for the enemy, six
    // tiles square from column 2 and row 6 for the player.
    static constexpr Rect ENEMY{96, 0, 56, 56}, PLAYER{16, 48, 48, 48};
    // Has to stand before the picture, which is built from it.
    const TestGame game{imported_cartridge("quenloe")};
    Gen2BattlePicture picture{*game};
    BattleView view;
};

TEST_F(BattlePicture, ShowsWhatTheTilesSay) {
    const int whole = ink(ENEMY);
    EXPECT_GT(whole, 300);
    EXPECT_GT(ink(PLAYER), 300);
    // Empties columns 12 to 18 in rows 0 to 4, which leaves the two lowest rows of the enemy's
    // seven.
    view.map.clear({12, 0}, 7, 5);
    EXPECT_LT(ink(ENEMY), whole) << "only its feet";
    view.map.clear_battler(Side::ENEMY, false);
    EXPECT_EQ(ink(ENEMY), 0);

    view.battlers[Side::PLAYER].substitute = true;
    const int doll = ink(PLAYER);
    EXPECT_GT(doll, 0);
    EXPECT_LE(doll, 256) << "a doll of four tiles";
    for (const Side side : SIDES) {
        view.battlers[side].substitute = false;
        view.battlers[side].minimized = true;
    }
    // The enemy's tiles were cleared above. Without a new map its ink would be 0 and the check for
    // one tile would prove nothing.
    view.map = BattleTileMap::with_battlers(false);
    EXPECT_LE(ink(PLAYER), 64) << "one tile";
    EXPECT_GT(ink(PLAYER), 0);
    EXPECT_LE(ink(ENEMY), 64);
    // The player's side is still minimized here, so more than 256 pixels can only come from the
    // person.
    view.player_backpic = "tovan";
    EXPECT_GT(ink(PLAYER), 256) << "a person is never replaced";
}

TEST_F(BattlePicture, LinesAndColoursFollowTheAnimation) {
    // On a map that wraps at 256, scrolling by 160 brings columns 0 to 55 into the enemy's place,
    // and the player's picture would show in its lowest lines.
    view.map.clear_battler(Side::PLAYER, false);
    const int whole = ink(ENEMY);
    view.scroll_x.assign(144, 160);
    EXPECT_EQ(ink(ENEMY), 0) << "scrolled away";
    view.scroll_x.clear();
    // Maps all four shades to shade 0, which is white. IDENTITY below maps each to itself again.
    view.bg_palette_maps[1] = 0;
    EXPECT_EQ(ink(ENEMY), 0) << "white in every shade";
    view.bg_palette_maps[1] = Gen2BattleAnimBackground::IDENTITY;
    EXPECT_EQ(ink(ENEMY), whole);
}

TEST_F(BattlePicture, AFilledWindowCutsNothingOff) {
    const auto ink_around = [this] {
        ScreenHost host;
        host.begin({320, 208}, true); // 80 pixels more on either side, 32 above and below
        picture.show(view, host);
        const Picture look = flatten(host.frame());
        return std::ranges::count_if(look.pixels,
                                     [](Pixel pixel) { return pixel != pixel_of(WHITE); });
    };
    for (const Side side : SIDES) {
        view.battlers[side].panel = {.name = "KILNKIT", .level = 5, .hp = 5, .max_hp = 10};
        view.battlers[side].panel_visible = true;
    }
    const auto whole = ink_around();
    // 24 to one side and, as 256 - 24, 24 the other way vertically. Both fit into the margins of
    // 80 and 32, so no pixel may get lost.
    view.scroll_x.assign(144, 24);
    view.scroll_y.assign(144, 256 - 24);
    EXPECT_EQ(ink_around(), whole) << "it shakes";
    view.scroll_x.clear();
    view.scroll_y.clear();

    // From here a trainer stands in the enemy's place, which changes the count, so it is taken
    // anew before he moves.
    view.enemy_trainer = 1;
    const auto standing = ink_around();
    view.battlers[Side::ENEMY].offset.x = 24;
    EXPECT_EQ(ink_around(), standing) << "a trainer leaves";
}

TEST_F(BattlePicture, DrawsNothingAnewThatHasNotChanged) {
    const auto layers = [this] {
        ScreenHost host;
        host.begin({ScreenHost::WIDTH, ScreenHost::HEIGHT}, false);
        picture.show(view, host);
        return host.frame();
    };
    view.battlers[Side::ENEMY].panel_visible = true;
    const ScreenFrame before = layers();
    // The same view shown twice has to give equal layers; only then does a difference further down
    // come from the HP.
    EXPECT_EQ(layers(), before);
    view.battlers[Side::ENEMY].panel.hp = 5;
    view.battlers[Side::ENEMY].panel.max_hp = 10;
    int changed = 0;
    const ScreenFrame after = layers();
    for (std::size_t i = 0; i < before.layers.size(); ++i) {
        changed += before.layers[i] == after.layers[i] ? 0 : 1;
    }
    EXPECT_EQ(changed, 1) << "the bar alone";
}

TEST_F(BattlePicture, AnimationsTakeTheColoursOfWhoeverTheyMean) {
    view.battlers[Side::ENEMY].species = 25;
    const Gen2BattleColors colors(*game);
    EXPECT_EQ(colors.sprite(view, 0, {}), game->creatures().palette(25)) << "the enemy";
    EXPECT_EQ(colors.sprite(view, 1, {}), game->creatures().palette(1)) << "the player's";
    EXPECT_EQ(colors.sprite(view, 4, {}), game->palettes().battle_object_palette(4));

    // In the first generation the place decides, where the handheld has no colours.
    const TestGame first{imported_cartridge("tarsel")};
    const Gen2BattleColors shades(*first);
    // Sprites go through this map in the first generation. With IDENTITY their shades stay as they
    // are and can be compared with those of the picture.
    view.obp0 = Gen2BattleAnimBackground::IDENTITY;
    for (const Side side : SIDES) {
        const Rect& where = side == Side::ENEMY ? ENEMY : PLAYER;
        // The point lies 20 pixels inside the place of a battler. Palette 0 is asked for both
        // times, so the place alone makes the difference.
        EXPECT_EQ(shades.sprite(view, 0, {where.x + 20, where.y + 20}), shades.picture(view, side));
    }
}

} // namespace
} // namespace tavrel
