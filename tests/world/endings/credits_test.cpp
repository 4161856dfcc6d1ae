/*
 * Tests Credits, which runs a script of numbers and keeps a view of the moment, CreditsPage, which
 * draws such a view, and CreditsScreen, which plays the whole to a closed signal. The tests of
 * Credits build a game around a tiny script of their own, so that each expected frame can be
 * worked out by hand. The second generation moves on in rounds of 13 frames, and its expected
 * counts are written as multiples of that.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/world/endings/credits.h"
#include "game/world/endings/credits_screen.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

using Cue = Credits::Cue;

/// A game whose credits are this script, with strings of one letter each.
TestGame game_with(std::string_view edition, const List& script) {
    TestGameBuilder cartridge(edition);
    cartridge.manifest("credits", Record{{"script", script},
                                         {"strings", List{List{160, 161}, List{162}}},
                                         {"columns", List{8, 3}},
                                         {"copyright", 1},
                                         {"mons", List{25}},
                                         {"frames", List{0, 1, 2, 3, 4, 5, 6, 7}},
                                         {"scene_palettes", 1}});
    return cartridge.build();
}

/// Frames until something is heard, or -1.
int frames_until(Credits& credits, Cue cue, std::span<const Button> held = {}) {
    // Counts from 1, so 1 means the very next advance. Other cues on the way are passed over, and
    // the limit keeps a script that does not give the wanted cue from running for ever.
    for (int frame = 1; frame < 10000; ++frame) {
        if (credits.advance_frame(held) == cue) {
            return frame;
        }
    }
    return -1;
}

TEST(Credits, BringTheirTextsIntoSightByThirds) {
    const TestGame game = game_with("quenloe", {251, 253, 1, 0, 0, 1, 2, 254, 0, 254, 1, 255});
    const auto credits = Credits::make(*game, false);
    ASSERT_TRUE(credits);
    EXPECT_EQ(credits->advance_frame({}), Cue::MUSIC);
    // The music begins one frame before the first text is put down.
    EXPECT_EQ(credits->view().map.at({0, 6}), CellMap::BLANK);
    credits->advance_frame({});
    EXPECT_EQ(credits->view().map.at({1, 6}), 161);
    EXPECT_EQ(credits->view().map.at({2, 10}), 162) << "the notice stands further in";
    // Two frames are over, and these eleven complete the first round of 13.
    for (int frame = 2; frame < 13; ++frame) {
        credits->advance_frame({});
    }
    EXPECT_EQ(credits->view().scroll, 254);
    // The manifest lists eight pictures, four to a scene. The second scene begins at 4, so its
    // second picture is 5.
    EXPECT_EQ(credits->view().banner, 5) << "the second picture of the second scene";
    // The next screen waits one round more, and nothing but A ends the credits.
    EXPECT_EQ(frames_until(*credits, Cue::FADE_OVER), 2 * 13 + 1);
    EXPECT_FALSE(credits->may_finish(std::vector{Button::B}));
    EXPECT_TRUE(credits->may_finish(std::vector{Button::A}));
}

TEST(Credits, AreHurriedOnlyByWhoHasSeenThem) {
    // Fourteen bytes before the long wait.
    const List script{251, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 254, 99, 255};
    const TestGame game = game_with("belvan", script);
    const std::vector held{Button::B};
    const auto patient = Credits::make(*game, false), hasty = Credits::make(*game, true);
    // A wait of 99 lasts 100 rounds and the cue follows one frame later, which makes 1301 frames.
    // B is held for both, but only the credits made with true are hurried by it and have to be
    // through within 118.
    EXPECT_EQ(frames_until(*patient, Cue::FADE_OVER, held), 100 * 13 + 1);
    EXPECT_LE(frames_until(*hasty, Cue::FADE_OVER, held), 9 * 13 + 1);
}

TEST(Credits, OfTheFirstGenerationFadeAndSendACreatureBy) {
    const TestGame game = game_with("tarsel", {0, 255, 1, 252, 250});
    const auto credits = Credits::make(*game, true);
    ASSERT_TRUE(credits);
    // A reference and not a copy: the checks below rely on it changing with each advance.
    const CreditsView& view = credits->view();
    EXPECT_EQ(frames_until(*credits, Cue::MUSIC), 100);
    EXPECT_EQ(view.map.at({0, 3}), CreditsPage::BLACK_CELL);
    const auto frames = [&](int count) {
        while (count-- > 0) {
            credits->advance_frame({});
        }
    };
    frames(128);
    // The manifest gives the first string column 8 and the second column 3, which is where 160 is
    // found here and 162 further down.
    EXPECT_EQ(view.map.at({8, 6}), 160);
    // The fade goes through four orders of five frames each, and each is checked as its fifth
    // frame ends.
    for (const int order : {0xC0, 0xD0, 0xE0, 0xF0}) {
        frames(5);
        EXPECT_EQ(view.order, order);
    }
    frames(90 + 9);
    EXPECT_EQ(view.mon, 25);
    frames(26);
    // 208 is 26 frames of 8 each. One frame later the creature is gone and the next text stands in
    // its place.
    EXPECT_EQ(view.scroll, 208);
    frames(1);
    EXPECT_EQ(view.mon, 0);
    EXPECT_EQ(view.map.at({3, 6}), 162);

    const std::vector held{Button::B};
    // The last of these spans is one short of 600: after 599 frames B may not finish the credits
    // yet, and with one more it may.
    frames(140 + 16 + 20 + 599);
    EXPECT_EQ(view.sheet, CreditsView::Sheet::THE_END);
    EXPECT_FALSE(credits->may_finish(held));
    frames(1);
    EXPECT_TRUE(credits->may_finish(held));
}

TEST(CreditsScreen, RollsThroughOurCountry) {
    struct Ear : SilentPort {
        // Keeps only the latest sound that was faded to, which at the end has to be the closing
        // music.
        bool fade_to(const Sound& sound, int) override {
            last = sound.index;
            return true;
        }
        int last = 0;
    } ear;
    TestServices with{ear};
    for (const char* edition : {"quenloe", "belvan"}) {
        SCOPED_TRACE(edition);
        const TestGame game(imported_cartridge(edition));
        const auto credits = CreditsScreen::open(with.services, *game, false);
        ASSERT_TRUE(credits);
        bool closed = false;
        credits->closed.listen([&] { closed = true; });
        credits->handle_button(Button::A);
        int frames = 0;
        // The limit ends the loop if the credits do not close; the check of closed below then
        // fails.
        for (; !closed && frames < 20000; ++frames) {
            credits->advance_frame();
        }
        EXPECT_GT(frames, 1000) << "A that is held ends them only at their end";
        EXPECT_TRUE(closed);
        // Sets last back to 0, so that the second edition cannot pass on the music left by the
        // first.
        EXPECT_EQ(std::exchange(ear.last, 0), Credits::CLOSING_MUSIC);
    }
    EXPECT_FALSE(CreditsScreen::open(with.services, *TestGameBuilder().build(), false));
}

TEST(CreditsPage, GoesOnAroundThePictureButForItsWords) {
    const TestGame game(imported_cartridge("belvan"));
    const auto credits = Credits::make(*game, false);
    const auto page = CreditsPage::from_data(*game);
    ASSERT_TRUE(credits && page);
    // Moves on to the first frame with a banner, since the strip beside the picture is compared at
    // its height.
    for (int frame = 0; credits->view().banner == CreditsView::NO_BANNER; ++frame) {
        ASSERT_LT(frame, 5000);
        credits->advance_frame({});
    }
    constexpr Point AT{64, 32};
    const Picture middle = page->picture(credits->view());
    const Picture around = page->surroundings(credits->view(), {288, 208}, AT);
    const int creatures = 2 * 8, words = 8 * 8;
    for (int x = 0; x < 64; ++x) {
        // The strip goes round like a ring: column 63, just left of the picture, repeats the
        // picture's last column 159, and column 224, just right of it, repeats column 0.
        EXPECT_EQ(around.at(AT.x - 1 - x, AT.y + creatures), middle.at(159 - x, creatures));
        EXPECT_EQ(around.at(AT.x + 160 + x, AT.y + creatures), middle.at(x, creatures));
        // At the height of the words nothing is repeated; the sides are plain white there.
        EXPECT_EQ(around.at(x, AT.y + words), pixel_of(WHITE));
    }
}

TEST(CreditsPage, IsClearWhereItHasNoColours) {
    TestGameBuilder cartridge = TestGameBuilder::on_country("belvan");
    // An empty record takes the colours away but not the page: it is still made, and both drawings
    // leave their pixels at the default value.
    cartridge.manifest("credits", Record{});
    const TestGame game = cartridge.build();
    const auto page = CreditsPage::from_data(*game);
    ASSERT_TRUE(page);
    EXPECT_EQ(page->picture({}).at(0, 0), Pixel());
    EXPECT_EQ(page->surroundings({}, {288, 208}, {64, 32}).at(0, 100), Pixel());
}

} // namespace
} // namespace tavrel
