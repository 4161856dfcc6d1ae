/*
 * Checks the small pictures laid over the game or beside its text: signs and notices, their icons,
 * the page of moves, a creature in its box and the companion that runs a script. Most are drawn
 * once and read by cell or by pixel, from tiles numbered by letters() or from imported cartridges.
 * The companion is different, as its picture changes with each advance_frame(); its tests count
 * frames, and an expected colour holds just for the frame it is read in.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/graphics/picture_data.h"
#include "game/render/menu/party_page.h"
#include "game/render/page/creatures/companion_picture.h"
#include "game/render/page/creatures/move_page.h"
#include "game/render/page/services/sign_page.h"
#include "tests/render/page_cells.h"

namespace tavrel {
namespace {

// Four colours that differ from one another, so that a pixel tells which shade it was painted
// from.
const Palette COLORS{WHITE, {0.5F, 0, 0}, {0, 0.5F, 0}, BLACK};

TEST(SignPage, NamesAPlace) {
    const TestGame game = PageGame().letters("map_entry_sign", 1, 14).build();
    const auto sign = Gen2SignPage::from_data(*game, 0)->place("FERRY TOWN!!");
    ASSERT_TRUE(sign);
    // The strip takes the last four of the screen's eighteen rows.
    EXPECT_EQ(sign->cell, (Point{0, 14}));
    const PixelBuffer& strip = sign->shades;
    // The name has twelve letters and is centred in twenty columns, so it begins in column (20 -
    // 12) / 2 = 4.
    EXPECT_TRUE(reads(strip, {4, 2}, "FERRY"));
    // Tiles count from 0, their codes from 1.
    EXPECT_EQ(code_at(strip, {2, 0}), 4);
    EXPECT_EQ(code_at(strip, {3, 0}), 3);
    EXPECT_EQ(code_at(strip, {18, 3}), 10);
    EXPECT_EQ(code_at(strip, {19, 3}), 11);
    EXPECT_EQ(code_at(strip, {19, 2}), 13);
}

TEST(SignPage, FramesNoticesWhereNoPlaceIsNamed) {
    const TestGame game = PageGame("belvan").build();
    const auto page = Gen2SignPage::from_data(*game, 0);
    // This game has no sign for places, so place() gives nothing, while notice() on the same page
    // still draws.
    EXPECT_FALSE(page->place("FERRY TOWN"));
    const PixelBuffer strip = page->notice("ABCDEFGHIJKLMNOP", "B").shades;
    EXPECT_EQ(code_at(strip, {0, 0}), CellMap::TOP_LEFT);
    // Fifteen columns are free, from 4 to 18, before the frame in column 19. Sixteen letters do
    // not fit, so fourteen are kept and the dots take the last column.
    EXPECT_TRUE(reads(strip, {4, 1}, "ABCDEFGHIJKLMN…"));
    EXPECT_EQ(code_at(strip, {19, 1}), CellMap::VERTICAL);
}

TEST(NoticeIcon, ShowsAModsCreatureWithItsOwnIcon) {
    const TestGame game = TestGameBuilder::on_country().build();
    ASSERT_TRUE(game.content().define("species", "lamp", 300,
                                      {{"icon", Record{{"indices", List(512, 3)}}}}));
    EXPECT_TRUE((NoticeIcon{NoticeIcon::Kind::SPECIES, 300, {}}).picture(*game, 1, COLORS));
    EXPECT_FALSE((NoticeIcon{NoticeIcon::Kind::SPECIES, 301, {}}).picture(*game, 1, COLORS));
}

TEST(NoticeIcon, IsTakenFromTheFirstThingTold) {
    const TestGame game = PageGame().letters("card_badges", 0, 32).build();
    // The species is written first, yet the badge is what the icon shows: the order in the record
    // does not decide.
    const auto icon = NoticeIcon::from_record({{"species", 3}, {"badge", 1}});
    ASSERT_TRUE(icon);
    EXPECT_EQ(icon->kind, NoticeIcon::Kind::BADGE);
    const auto badge = icon->picture(*game, 0, COLORS);
    ASSERT_TRUE(badge);
    EXPECT_EQ(badge->size(), (Size{16, 16}));
    // The 32 tiles make four for each of eight badges, numbered from 0, so 8 is one too many.
    EXPECT_FALSE((NoticeIcon{NoticeIcon::Kind::BADGE, 8, {}}).picture(*game, 0, COLORS));

    PageGame pieces("tarsel");
    pieces.letters("badge_faces", 0, 64);
    // Forty palettes are enough for the badges' colours, whose numbers in the first generation go
    // up to 34.
    pieces.builder().section(RomCache::WORLD_PALETTES, List(40, List{0, 1, 2, 3}));
    const TestGame first = pieces.build();
    // In this game 11 has a picture and 3 has none: the numbers of its badges do not begin at 0.
    EXPECT_TRUE((NoticeIcon{NoticeIcon::Kind::BADGE, 11, {}}).picture(*first, 0, COLORS));
    EXPECT_FALSE((NoticeIcon{NoticeIcon::Kind::BADGE, 3, {}}).picture(*first, 0, COLORS));

    // A tile is 16 by 16, so it needs 256 shades. A shade of 7 is past the last colour and is
    // painted as the darkest, but one entry that is no number, or one too few, leaves no icon at
    // all.
    List shades(256, 7);
    const auto tile = NoticeIcon::from_record({{"tile", shades}});
    ASSERT_TRUE(tile);
    EXPECT_EQ(tile->picture(*game, 0, COLORS)->at(15, 15), pixel_of(BLACK)) << "the darkest";
    shades[9] = "dark";
    EXPECT_FALSE(NoticeIcon::from_record({{"tile", shades}}));
    EXPECT_FALSE(NoticeIcon::from_record({{"tile", List(255, 1)}}));
    EXPECT_FALSE(NoticeIcon::from_record({}));
}

TEST(NoticeIcon, ShowsWholeCreaturesInTheFirstGeneration) {
    const TestGame game(imported_cartridge("tarsel"));
    const NoticeIcon icon{NoticeIcon::Kind::SPECIES, 1, {}};
    const auto picture = icon.picture(*game, 0, COLORS);
    ASSERT_TRUE(picture);
    EXPECT_EQ(*picture, *Gen2PartyPage::icon(*game, 1, false)) << "as the party's list has them";
}

TEST(MovePage, TellsOfTheChosenMove) {
    const TestGame game(imported_cartridge("belvan"));
    const auto page = Gen2MoveScreenPage::from_data(*game, 0);
    ASSERT_TRUE(page);
    const auto font = Gen2Font::from_data(game.operator->());
    // Imported letters are not numbered tiles, so the text is drawn again with the same font and
    // the pixels are compared. Only the width of the text is copied from the page; the rest of
    // both lines stays blank and thus equal.
    const auto reads = [&](const PixelBuffer& drawn, Point cell, std::string_view text) {
        PixelBuffer line(160, 8), shown(160, 8);
        const int width = 8 * font->draw_text(text, line, {}, Gen2Text::FONT_BATTLE_EXTRA);
        shown.blit(drawn, {cell.x * 8, cell.y * 8, width, 8}, 0, 0);
        return shown == line;
    };
    Gen2MoveScreenPage::View view{.species = 1, .level = 100, .nickname = "PUP"};
    view.moves = {{"CUT", 3, 30}, {"SURF", 15, 15}};
    view.type = "WATER";
    view.power = 95;
    view.cursor = 1;
    PixelBuffer drawn = page->draw(view);
    EXPECT_TRUE(reads(drawn, {5, 1}, "PUP100"));
    EXPECT_TRUE(reads(drawn, {1, 5}, "▶SURF"));
    EXPECT_TRUE(reads(drawn, {11, 12}, "ATTK/ 95"));
    // A power of 1 is no real figure and is told as dashes.
    view.power = 1;
    EXPECT_TRUE(reads(page->draw(view), {16, 12}, "---"));

    // The first move has been picked up to change places. It keeps a hollow arrow, and the box
    // below asks for the other place instead of telling of a move.
    view.held = 0;
    drawn = page->draw(view);
    EXPECT_TRUE(reads(drawn, {1, 3}, "▷CUT"));
    EXPECT_TRUE(reads(drawn, {1, 12}, "Where?     "));

    const Picture still = page->picture(view);
    view.icon = Gen2MoveScreenPage::icon_after(1);
    const Picture first = page->picture(view);
    EXPECT_NE(first, still) << "the icon comes with the first frame";
    // The icon's pose stays the same from the first frame to the ninth and changes with the tenth.
    view.icon = Gen2MoveScreenPage::icon_after(9);
    EXPECT_EQ(page->picture(view), first);
    view.icon = Gen2MoveScreenPage::icon_after(10);
    EXPECT_NE(page->picture(view), first);
    EXPECT_FALSE(Gen2MoveScreenPage::from_data(*PageGame("tarsel").build(), 0));
}

TEST(PictureBox, StandsTheCreatureOnItsFloor) {
    const TestGame game = PageGame().build();
    PictureRef creature{.width = 40, .height = 40, .indices = share(Bytes(1600, 2))};
    const auto box = picture_box(*game, creature, 0);
    ASSERT_TRUE(box);
    EXPECT_EQ(box->shades.at(16, 24), 2);
    EXPECT_EQ(box->shades.at(15, 24), 0);
    EXPECT_EQ(box->shades.at(55, 63), 2);
    EXPECT_EQ(box->shades.at(55, 64), 0);
    EXPECT_FALSE(picture_box(*game, {}, 0));
}

/// A companion whose scripts are made of these commands.
class Companion {
public:
    // The game has to be ready before the picture is made from it, so the picture is filled in the
    // body, after the initialisers have run.
    explicit Companion(const List& commands) : game_(game(commands)) {
        picture = CompanionPicture::from_data(*game_, 99, COLORS, 0);
    }

    /// Frames until it is over; A is pressed in the given one.
    int frames(int pressed = -1) {
        int frame = 0;
        // The limit turns a script without an end into a wrong count instead of a test that hangs.
        // The companion is used up by this, so each count needs a new one.
        for (; picture->running() && frame < 10000; ++frame) {
            picture->advance_frame(frame == pressed);
        }
        return frame;
    }

    std::unique_ptr<CompanionPicture> picture;

private:
    static TestGame game(const List& commands) {
        PageGame pieces("ostrin");
        pieces.letters("zumpic_01", 1, 16);
        // Three cells in a row, the middle one a gap: 255 stands for no tile and lets the ground
        // show.
        const Record map{{"rows", 1}, {"columns", 3}, {"tiles", List{0, 255, 2}}};
        const Record tables{{"scripts", List(1, commands)},
                            {"framesets", List(1, List(1, List{1, 0}))},
                            {"tilemaps", List{Record(), map}},
                            {"gfx", List{25, 16}},
                            {"thunderbolt", List{List{2, 192}, List{1, 228}}}};
        pieces.builder().manifest("zumbrel", Record{{"zumpic", tables}});
        return pieces.build();
    }

    TestGame game_;
};

TEST(CompanionPicture, ClosesByItselfOrWhenAsked) {
    // The frames of each part in turn. Left alone, it takes 8 + 300 + 11 + 12 = 331.
    constexpr int OPEN = 8, LOOPS = 300, CLOSE = 11, GONE = 12;
    EXPECT_EQ(Companion({}).frames(), OPEN + LOOPS + CLOSE + GONE);
    EXPECT_EQ(Companion({}).frames(OPEN + 1), OPEN + LOOPS + CLOSE + GONE) << "not the last step";
    // Frames count from 0, so this press comes in the third frame after opening and ends the loop
    // there: 8 + 3 + 11 + 12 = 34. One frame earlier it has no effect.
    EXPECT_EQ(Companion({}).frames(OPEN + 2), OPEN + 3 + CLOSE + GONE);
    const Record end{{"cmd", "ret"}}, lightning{{"cmd", "thunderbolt"}};
    EXPECT_EQ(Companion({end}).frames(), OPEN + 3 + CLOSE + GONE);
    EXPECT_EQ(Companion({lightning, end}).frames(), OPEN + 3 + 3 + CLOSE + GONE)
        << "time stands still while it flashes";
    const Record again{{"cmd", "jump"}, {"to", 0}};
    // The jump leads back to itself and never uses up a frame. The script must still give way, or
    // advance_frame() would not return.
    EXPECT_EQ(Companion({again}).frames(), OPEN + LOOPS + CLOSE + GONE) << "a loop without a rest";
}

TEST(CompanionPicture, ShowsItsObjects) {
    Companion companion({Record{{"cmd", "loadgfx"}, {"value", 1}},
                         Record{{"cmd", "loadgfx"}, {"value", 1}},
                         Record{{"cmd", "object"}, {"tile", 128}, {"x", 1}, {"y", 4}}});
    CompanionPicture& picture = *companion.picture;
    constexpr int OPEN = 8, LOAD = 3;
    for (int i = 0; i < 2; ++i) {
        picture.advance_frame(false);
    }
    EXPECT_FALSE(picture.box_shown());
    picture.advance_frame(false);
    EXPECT_TRUE(picture.box_shown());
    // Three frames have gone by, so the count goes on from 3, up to twelve in all.
    for (int i = 3; i < OPEN + 1 + LOAD; ++i) {
        picture.advance_frame(false);
    }
    const auto color = [&](Point cell) { return picture.picture().at(cell.x * 8, cell.y * 8); };
    EXPECT_EQ(color({2, 5}), pixel_of(WHITE)) << "the pictures were only just loaded";
    EXPECT_FALSE(picture.seen()) << "a press would end it";
    picture.advance_frame(false);
    EXPECT_TRUE(picture.seen());
    // The object at {1, 4} is drawn one cell further in, past the frame, at {2, 5}. Its tiles 0
    // and 2 were numbered 1 and 3, which are also the colours found here, with the gap between
    // them.
    EXPECT_EQ(color({2, 5}), pixel_of(COLORS[1]));
    EXPECT_EQ(color({3, 5}), pixel_of(WHITE));
    EXPECT_EQ(color({4, 5}), pixel_of(COLORS[3]));
}

} // namespace
} // namespace tavrel
