/*
 * Plays the banner of a field move one frame at a time and checks the window registers, map
 * entries and colours that it leaves, then checks the picture that is drawn for a creature. Shown
 * puts a field, a banner on its objects and one list of requests together. Each frame() runs the
 * banner's task, then its animation, and counts, so the sums in the tests are its stages one after
 * another. The overlay is read only after start().
 */
#include "game/gen3/field/effects/field_move_banner.h"

#include "game/gen3/field/effects/helper_picture.h"
#include "tests/gen3_field/field_fixture.h"

namespace tavrel {
namespace {

constexpr Gen3Helper HELPER{25, 1, 2};

/// What a banner looks like in each frame.
struct Shown {
    explicit Shown(std::string_view edition = "thessol")
        : field(edition, {meadow()}), banner(*field.game, field.objects) {}

    int frame() {
        banner.run_task(told);
        banner.animate(told);
        return ++frames;
    }
    // The creature is looked up as the first picture, and at() throws when there is none, so this
    // works only while the banner has one up.
    int creature_x() { return field.objects.sprites().pics.at(0)->position.x; }

    // Declared before the banner, which is built from its game and objects and must be destroyed
    // first.
    TestField field;
    Gen3FieldMoveBanner banner;
    Gen3Requests told;
    int frames = 0;
};

TEST(Gen3FieldMoveBanner, OpensLikeAWindowOutdoors) {
    Shown shown;
    EXPECT_FALSE(shown.banner.overlay());
    ASSERT_TRUE(shown.banner.start({.helper = HELPER, .outdoors = true}, shown.told));
    const Gen3Overlay& overlay = *shown.banner.overlay();
    shown.frame();
    EXPECT_EQ(overlay.win0h, 240 << 8 | 241);
    EXPECT_EQ(overlay.win0v, 80 << 8 | 81);
    EXPECT_EQ(overlay.winin, 63);
    shown.frame();
    // Entry 160 is row 5 of 32 columns and 160 + 319 the last of row 14, ten rows in all. The top
    // four bits choose palette 15, whose first colour is 15 * 16 = 240; the low bits count the
    // tiles.
    EXPECT_EQ(overlay.map[160], 0xF000);
    EXPECT_EQ(overlay.map[160 + 319], 0xF01F);
    EXPECT_EQ(shown.field.objects.stage().palette->faded[240], 0x0707);

    while (overlay.win0v != (40 << 8 | 120)) {
        shown.frame();
    }
    EXPECT_EQ(shown.frames, 2 + 20);
    EXPECT_EQ(overlay.scroll.x, -16 * 20);
    while (shown.told.empty()) {
        EXPECT_LT(shown.frame(), 100);
    }
    EXPECT_EQ(shown.frames, 22 + 9) << "it has come in with the last streak";
    EXPECT_EQ(shown.creature_x(), 120);
    EXPECT_EQ(shown.told[0].kind, Gen3Request::Kind::CRY);
    EXPECT_EQ(shown.told[0].species, 25);
    while (shown.banner.active()) {
        EXPECT_LT(shown.frame(), 200);
    }
    EXPECT_EQ(shown.frames, 31 + 30 + 11 + 1 + 7 + 2);
    EXPECT_TRUE(shown.field.objects.sprites().pics.empty());
    EXPECT_EQ(shown.told.size(), 1U);

    // The next one finds the registers as this one has left them.
    shown.banner.start({.helper = HELPER}, shown.told);
    // No frame has run since start(), so a whole banner's last values still stand: 241 is left 0
    // and right 241, 161 is top 0 and bottom 161.
    EXPECT_EQ(shown.banner.overlay()->win0h, 241);
    EXPECT_EQ(shown.banner.overlay()->win0v, 161);
    EXPECT_EQ(shown.banner.overlay()->winin, 0x1F1F);
}

TEST(Gen3FieldMoveBanner, ComesInFromTheSideIndoors) {
    for (const std::string_view edition : {"thessol", "hadrune"}) {
        Shown shown(edition);
        ASSERT_TRUE(shown.banner.start({.helper = HELPER}, shown.told));
        const Gen3Overlay& overlay = *shown.banner.overlay();
        const auto streaks = [&] {
            return std::ranges::count_if(overlay.map, [](int word) { return (word & 0x3FF) != 0; });
        };
        shown.frame();
        shown.frame();
        EXPECT_EQ(streaks(), 0);
        shown.frame();
        shown.frame();
        // Two frames draw four columns of ten rows, and column 0 has tile 0, which streaks()
        // leaves out: 3 * 10.
        EXPECT_EQ(streaks(), 3 * 10) << "two columns a frame, the very first is empty";
        while (overlay.win1v == 0xFFFF) {
            shown.frame();
        }
        EXPECT_EQ(shown.frames, 2 + 17);
        EXPECT_EQ(streaks(), 31 * 10);
        for (int column = 0; column < 32; ++column) {
            EXPECT_EQ(overlay.map[static_cast<std::size_t>(160 + column)] & 31, column);
        }
        EXPECT_EQ(overlay.winin, edition == "thessol" ? 0x1F1F : 0x111F);
        while (shown.banner.active()) {
            ASSERT_LT(shown.frame(), 200);
        }
        EXPECT_EQ(shown.frames, 19 + 9 + 30 + 11 + 1 + 1 + 17 + 1);
    }
}

TEST(Gen3FieldMoveBanner, NeedsItsStreaks) {
    TestGameBuilder cartridge = field_cartridge("thessol", {meadow()});
    cartridge.record(RomCache::WORLD_SCRIPTS).erase("field_move_streaks");
    const TestGame game = cartridge.build();
    Shown shown;
    // The banner reads the game without streaks but would put its picture among the objects of a
    // complete one, so the empty list shows that start() gave up before it made any.
    Gen3FieldMoveBanner banner(*game, shown.field.objects);
    EXPECT_FALSE(banner.start({.helper = HELPER}, shown.told));
    EXPECT_FALSE(banner.active());
    EXPECT_TRUE(shown.field.objects.sprites().pics.empty());
}

TEST(Gen3HelperPicture, FollowsThePersonality) {
    constexpr int CELL = 64, ROW = 16 * CELL;
    // Of every letter the corner tells which it is; the spotted creature has one shade all over.
    Bytes letters(2 * CELL * ROW, 0), creatures(CELL * ROW, 2);
    for (int letter = 0; letter < 28; ++letter) {
        // The mark is at x = 1, which is the high half of the first byte once two pixels share
        // one. Letter 25 is marked 9 in the second row of cells.
        letters[static_cast<std::size_t>(letter / 16 * CELL * ROW + letter % 16 * CELL + 1)] =
            static_cast<std::uint8_t>(letter % 16);
    }
    const auto atlas = [&](int height) {
        return Record{
            {"width", ROW}, {"height", height}, {"cell", CELL}, {"columns", 16}, {"decoded", 32}};
    };
    List spots;
    for (int spot = 0; spot < 4; ++spot) {
        spots.push_back(8 + 10 * spot);
        spots.push_back(8);
        spots.insert(spots.end(), {1, 0});
        spots.insert(spots.end(), 32, Value(0));
    }
    TestGameBuilder cartridge = field_cartridge("thessol", {meadow()});
    Record looks{{"front_tiles", List{8, 8}}, {"pic_frames", Record{{"front", 1}, {"back", 1}}}};
    Record spotted = looks;
    spotted["index"] = 308;
    cartridge.species(201, looks)
        .species(10, spotted)
        .manifest("atlases", Record{{"front", atlas(CELL)},
                                    {"back", atlas(CELL)},
                                    {"glyvane_front", atlas(2 * CELL)}})
        .file(RomCache::pic("front"), creatures)
        .file(RomCache::pic("glyvane_front"), letters);
    cartridge.record(RomCache::WORLD_SCRIPTS)["wobrelle_spots"] = 1;
    cartridge.record(RomCache::WORLD_TILESETS)["wobrelle_spots"] =
        Record{{"1", Record{{"bytes", spots}}}};
    const TestGame game = cartridge.build();

    struct Letter {
        std::uint32_t personality;
        int letter;
    };
    // The two low bits of each byte join into one number, taken modulo 28: 0x20000 gives 2 << 4 =
    // 32, hence 4, and 0x03000001 gives 3 << 6 | 1 = 193, hence 25.
    for (const Letter& c : {Letter{0, 0}, Letter{3, 3}, Letter{0x100, 4}, Letter{0x20000, 4},
                            Letter{0x03000001, 193 % 28}}) {
        const Bytes tiles = gen3_helper_picture(*game, 201, c.personality);
        ASSERT_EQ(tiles.size(), 2048U);
        EXPECT_EQ(tiles[0] >> 4, c.letter % 16) << c.personality;
    }

    // A byte for each spot: the low half moves it right, the high half down.
    const Bytes tiles = gen3_helper_picture(*game, 10, 0x00000021);
    std::vector<Point> found;
    for (int i = 0; i < 64 * 64; ++i) {
        const int x = i % 64, y = i / 64;
        // Tiles are 8 by 8 in 32 bytes, with the left pixel in the low half. Pixel (10, 0) is in
        // tile 1, the low half of byte 32 + 1.
        const int byte =
            tiles[static_cast<std::size_t>((y / 8 * 8 + x / 8) * 32 + y % 8 * 4 + x % 8 / 2)];
        if ((x % 2 != 0 ? byte >> 4 : byte & 15) == 6) {
            found.push_back({x, y});
        }
    }
    // Only the first spot has a byte that is not zero, 0x21, so it alone moves, by (1, 2). Rows
    // are searched first, which puts it last.
    EXPECT_EQ(found, (std::vector<Point>{{10, 0}, {20, 0}, {30, 0}, {1, 2}}));
}

} // namespace
} // namespace tavrel
