/*
 * Plays evolutions frame by frame and checks how long they take, what stops them, and that the
 * screen waits when told to. Each plan ends in a resolved signal, whose listener sorts the new
 * species into stopped_ or evolved_, and closed ends the run. Both lists grow over all runs of one
 * test.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/input/input_actions.h"
#include "game/world/cutscenes/evolution_screen.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

/// Plays evolutions without sound, so that only counted frames remain.
class Evolving : public testing::Test {
protected:
    /// The frames until all is over. `buttons` come before each frame.
    int play(std::vector<EvolutionPlan> plans, std::initializer_list<Button> buttons = {}) {
        const auto opened = EvolutionScreen::open(with_.services, *game_, std::move(plans));
        EvolutionScreen& screen = *opened;
        bool over = false;
        screen.resolved.listen([&](const EvolutionPlan& plan, bool canceled) {
            (canceled ? stopped_ : evolved_).push_back(plan.new_species);
            if (holds_) {
                screen.hold();
            }
        });
        screen.closed.listen([&] { over = true; });
        int frame = 0;
        for (; !over && frame < 5000; ++frame) {
            // The tap comes before the other buttons and before the frame is advanced, and it
            // happens once in a run; -1 never matches.
            if (frame == tap_) {
                screen.handle_button(Button::B);
            }
            for (const Button button : buttons) {
                screen.handle_button(button);
            }
            screen.advance_frame();
            // A held screen is let go in frames 999, 1999 and so on.
            if (holds_ && frame % 1000 == 999) {
                screen.resume();
            }
        }
        return frame;
    }
    static EvolutionPlan plan(bool can_cancel) {
        return {.old_species = 1,
                .new_species = 2,
                .level = 16,
                .evolving_name = "PUP",
                .statused = true,
                .can_cancel = can_cancel};
    }

    TestServices with_;
    TestGame game_{imported_cartridge("quenloe")};
    std::vector<int> evolved_, stopped_;
    bool holds_ = false;
    int tap_ = -1; ///< the frame in which B is tapped
};

TEST_F(Evolving, TakesItsTime) {
    with_.options.text_speed = 0;
    // 347 frames in all, which the texts may stretch to at most 597.
    constexpr int COUNTED = 50 + 80 + 112 + 1 + 64 + 40;
    const int frames = play({plan(true)}, {Button::A});
    EXPECT_GE(frames, COUNTED);
    EXPECT_LE(frames, COUNTED + 250) << "and the time of its two texts";
    EXPECT_EQ(evolved_, std::vector{2});
}

TEST_F(Evolving, IsStoppedByBWhereItMay) {
    // Both plans lead to species 2, so only the list it lands in tells them apart: the first is
    // stopped, the second goes on under the same B.
    play({plan(true), plan(false)}, {Button::B}); // which also reads what is said of that
    EXPECT_EQ(stopped_, std::vector{2});
    EXPECT_EQ(evolved_, std::vector{2});
}

TEST_F(Evolving, IsStoppedByAnyPressWhileThePicturesFlicker) {
    constexpr int FLICKERING = 112;
    with_.options.text_speed = 0;
    // One run for each of 500 moments of the tap. The 112 runs whose tap meets the flickering add
    // one entry each to stopped_.
    for (tap_ = 0; tap_ < 500; ++tap_) {
        play({plan(true)}, {Button::A});
    }
    EXPECT_EQ(stopped_.size(), static_cast<std::size_t>(FLICKERING));
    EXPECT_FALSE(evolved_.empty());
}

TEST_F(Evolving, IsStoppedByWhoHoldsB) {
    VellInputActions::install(with_.actions, VellInputActions::defaults());
    // The key goes down before the screen opens and is never let go, and no B is handed to the
    // screen, so it has to find out about the held key by itself.
    with_.actions.follow(InputEvent::key(keys::X, true));
    play({plan(true)}, {Button::A});
    EXPECT_EQ(stopped_, std::vector{2});
}

TEST_F(Evolving, WaitsWhileMovesAreTaught) {
    holds_ = true;
    // Each of the two evolutions waits for a resume. The first comes in frame 999 and the second
    // in frame 1999, so the run cannot be shorter.
    EXPECT_GE(play({plan(false), plan(false)}, {Button::A}), 1999);
    EXPECT_EQ(evolved_.size(), 2u);
    EXPECT_EQ(play({}), 1) << "with nothing to show";
}

/// Each creature of the first generation has a white of its own.
TEST(Gen1Evolution, HappensOnOneWhitePage) {
    TestServices with;
    const TestGame game(imported_cartridge("tarsel"));
    const auto screen = EvolutionScreen::open(
        with.services, *game, {{.old_species = 1, .new_species = 2, .evolving_name = "PUP"}});
    bool over = false;
    screen->closed.listen([&] { over = true; });
    int seen = 0;
    for (int frame = 0; frame < 5000 && !over; ++frame) {
        const std::vector<Layer> layers = screen->layers();
        if (layers.size() > 1) { // the page, the creature and the words
            ++seen;
            ASSERT_EQ(layers.front().picture->pixels.front(), pixel_of(WHITE)) << frame;
        }
        screen->advance_frame();
    }
    EXPECT_TRUE(over);
    // Without this the test would also pass if the check inside the loop were never reached.
    EXPECT_GT(seen, 400);
}

} // namespace
} // namespace tavrel
