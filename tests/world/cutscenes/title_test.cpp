#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/world/cutscenes/splash_screen.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

using Answer = Gen2TitleScene::Answer;

// Counts the frames of a title that nobody touches. No buttons are passed, so only the scene's own
// countdown can end the loop.
int frames_until_answer(std::string_view edition) {
    Gen2TitleScene title(edition);
    int frames = 0;
    while (!title.finished()) {
        title.advance_frame();
        ++frames;
    }
    EXPECT_EQ(title.answer(), Answer::RESTART);
    return frames;
}

TEST(TitleScene, GivesUpWhenNobodyComes) {
    EXPECT_EQ(frames_until_answer("belvan"), 5058);
    EXPECT_EQ(frames_until_answer("corrith"), 4418);
    EXPECT_EQ(frames_until_answer("quenloe"), 4447);
}

TEST(TitleScene, AnswersChordsBeforeStart) {
    struct Case {
        std::vector<Button> held;
        Answer answer;
    };
    using B = Button;
    // START is held in the first case and still yields the clock answer, so the chord is looked at
    // first. The second case holds DOWN, B and SELECT too, but with UP in place of START the
    // answer is another one.
    const Case cases[] = {{{B::DOWN, B::B, B::SELECT, B::START}, Answer::RESET_CLOCK},
                          {{B::UP, B::DOWN, B::B, B::SELECT}, Answer::DELETE_SAVE_DATA},
                          {{B::A}, Answer::MAIN_MENU},
                          {{B::B, B::SELECT}, Answer::NONE}};
    for (const Case& c : cases) {
        Gen2TitleScene title("belvan");
        title.advance_frame(c.held);
        EXPECT_EQ(title.answer(), Answer::NONE) << "the countdown has to begin";
        title.advance_frame(c.held);
        EXPECT_EQ(title.answer(), c.answer);
    }
}

TEST(TitleScene, EntersSwingsAndFlies) {
    Gen2TitleScene quenloe("quenloe");
    EXPECT_EQ(quenloe.view().line_offsets[1], -108);
    for (int i = 0; i < 28; ++i) {
        quenloe.advance_frame();
    }
    // After 28 frames the line offsets are gone while the entrance is still under way. The window
    // at 144 lies just below a screen of 144 lines, and the next frame lifts it by 8.
    EXPECT_TRUE(quenloe.entering());
    EXPECT_TRUE(quenloe.view().line_offsets.empty());
    EXPECT_EQ(quenloe.view().window_y, 144);
    quenloe.advance_frame();
    EXPECT_EQ(quenloe.view().window_y, 136);
    EXPECT_EQ(quenloe.view().sprites.at(0).at, (Point{64, 22}));
    EXPECT_EQ(quenloe.view().haldrith.back().tile, 223) << "the fourth running frame";

    Gen2TitleScene belvan("belvan");
    belvan.advance_frame();
    EXPECT_EQ(belvan.view().sprites.size(), 1u) << "a new sparkle is not seen yet";
    belvan.advance_frame();
    EXPECT_EQ(belvan.view().sprites.at(0).at, (Point{96, 105}));
    for (int i = 0; i < 500; ++i) {
        belvan.advance_frame();
        EXPECT_LE(belvan.view().sprites.size(), 11u);
    }
    EXPECT_EQ(belvan.view().line_offsets.at(94), 0);
    // 2 + 500 frames have passed, and 502 / 8 is 62 in whole numbers, so the expected offset is
    // 194. It falls by one every eight frames, while the line above stays at 0.
    EXPECT_EQ(belvan.view().line_offsets.at(95), 256 - 502 / 8);
}

using Phase = Gen2BootCinema::Phase;

TEST(BootCinema, ShowsAllThatACartridgeHasAndBeginsAgain) {
    struct Case {
        const char* edition;
        int studio, opening, title; ///< frames
    };
    for (const Case& c : {Case{"belvan", 346, 2355, 5058},
                          {"corrith", 346, 2355, 4418},
                          {"quenloe", 396, 2441, 4447}}) {
        SCOPED_TRACE(c.edition);
        const TestGame game(imported_cartridge(c.edition));
        Gen2BootCinema cinema(*game, true);
        // Counts how long the current phase still lasts. Any other phase gives 0, so the calls
        // have to follow the order of the phases.
        const auto frames_of = [&](Phase phase) {
            int frames = 0;
            while (cinema.phase() == phase) {
                cinema.advance_frame();
                ++frames;
            }
            return frames;
        };
        EXPECT_EQ(frames_of(Phase::COPYRIGHT), 110);
        EXPECT_EQ(frames_of(Phase::PRESENTS), c.studio);
        EXPECT_EQ(frames_of(Phase::INTRO_MOVIE), c.opening);
        EXPECT_EQ(frames_of(Phase::TITLE), c.title);
        EXPECT_EQ(cinema.phase(), Phase::COPYRIGHT);
        EXPECT_FALSE(cinema.notice_shown());
    }
}

TEST(SplashScreen, LetsThePlayerGoOn) {
    const TestGame game(imported_cartridge("belvan"));
    TestServices services;
    const auto splash = Gen2SplashScreen::open(services.services, *game);
    ASSERT_TRUE(splash);
    int closed = 0;
    const Connection connection = splash->closed.connect([&] { ++closed; });
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            splash->advance_frame();
        }
        return flatten(splash->frame({160, 144}));
    };
    const auto phase = [&] { return splash->cinema().phase(); };
    // The notice appears with the tenth frame. The declarators are evaluated from left to right,
    // so the nine blank frames come first.
    const Picture blank = run(9), notice = run(1);
    EXPECT_NE(notice, blank);
    splash->handle_button(Button::A);
    // A does not shorten the notice: it still stands after 10 + 99 = 109 frames, and the 110th
    // begins the next phase.
    EXPECT_EQ(run(99), notice);
    EXPECT_NE(run(1), notice);
    EXPECT_EQ(phase(), Phase::PRESENTS);
    splash->handle_button(Button::UP);
    // UP skips nothing. 21 frames are enough to show it, as a skip with B takes 20.
    run(21);
    EXPECT_EQ(phase(), Phase::PRESENTS);
    splash->handle_button(Button::B);
    run(20);
    EXPECT_EQ(phase(), Phase::INTRO_MOVIE);
    // The intro movie has no closing frames, so one frame after START the title is there.
    splash->handle_button(Button::START);
    run(1);
    EXPECT_EQ(phase(), Phase::TITLE);
    run(10);
    EXPECT_EQ(phase(), Phase::TITLE) << "earlier presses do not count";
    splash->handle_button(Button::START);
    run(1);
    EXPECT_EQ(closed, 0);
    run(2);
    EXPECT_EQ(closed, 1);
    // A bare game of this edition gets null instead of a screen.
    EXPECT_EQ(Gen2SplashScreen::open(services.services, *TestGameBuilder("tarsel").build()),
              nullptr);
}

} // namespace
} // namespace tavrel
