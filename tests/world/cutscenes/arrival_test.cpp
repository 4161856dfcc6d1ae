/*
 * Runs the nickname question and the hatching of eggs frame by frame, with one button held to or
 * with single presses, and checks names, timing and pixels. The screens report through their
 * closed and named signals, and the listeners write into locals that the stepping loop or the test
 * reads. Frames pass when a test advances them, so they can be counted exactly.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/creatures/creature_data.h"
#include "game/world/cutscenes/hatch_screen.h"
#include "game/world/naming/nickname_prompt.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

class Arrival : public testing::Test {
protected:
    /// Steps it, with a button in every frame, until `over`; the frames.
    int play(HandheldScreen& screen, const bool& over, Button button) {
        // The flag comes in by reference because a listener sets it during the loop. Deferred work
        // runs after each frame, and 20000 frames end the loop for a screen that never closes.
        int frame = 0;
        for (; !over && frame < 20000; ++frame) {
            screen.advance_frame();
            screen.handle_button(button);
            with_.deferred.run();
        }
        return frame;
    }

    std::string name_of(NicknameRequest request, Button button) {
        NicknamePrompt prompt(with_.services, *game_, std::move(request));
        std::string name = "?";
        bool over = false;
        prompt.closed.listen([&](const std::string& chosen) {
            name = chosen;
            over = true;
        });
        play(prompt, over, button);
        return name;
    }

    TestServices with_;
    TestGame game_{imported_cartridge("quenloe")};
    // Read from game_, so it has to be declared after it.
    const std::string species_ = game_->creatures().species(1).name;
};

TEST_F(Arrival, AsksForANickname) {
    // Pressing nothing but A accepts the question, fills the name up to ten letters, and still
    // brings the prompt to its end.
    EXPECT_EQ(name_of({.species = 1}, Button::A), "AAAAAAAAAA");
    EXPECT_EQ(name_of({.species = 1, .before = "First.", .forced = true}, Button::A), "AAAAAAAAAA");
    EXPECT_EQ(name_of({.species = 1, .before = "Not you.", .refused = true}, Button::B), "");
    EXPECT_EQ(name_of({.species = 1}, Button::B), species_) << "B reads the question, and declines";
    std::string told;
    const auto after = [&told](std::string_view name) { return told = std::string(name) + "!"; };
    name_of({.species = 1, .forced = true, .after = after}, Button::A);
    EXPECT_EQ(told, "AAAAAAAAAA!");
}

TEST_F(Arrival, HatchesOneEggAfterTheOther) {
    HatchScreen screen(with_.services, *game_,
                       {{.party_index = 2, .species = 1, .nickname = species_},
                        {.party_index = 4, .species = 1, .nickname = species_}},
                       {.shell = {WHITE, WHITE, BLACK, BLACK}});
    std::vector<int> members;
    bool over = false;
    screen.named.listen([&](int member, const std::string& name) {
        members.push_back(member);
        EXPECT_EQ(name, species_) << "B declines";
    });
    screen.closed.listen([&] { over = true; });
    // That is 593 frames for one egg and 1186 for both. The texts come on top, hence only a lower
    // bound.
    constexpr int EACH = 27 + 81 + 344 + 141;
    EXPECT_GE(play(screen, over, Button::B), 2 * EACH);
    EXPECT_EQ(members, (std::vector{2, 4}));
}

TEST_F(Arrival, AnEggOpensAfterOnePress) {
    HatchScreen screen(with_.services, *game_, {{.species = 1, .nickname = species_}},
                       {.shell = {WHITE, WHITE, BLACK, BLACK}});
    // Each call goes on from where the last one stopped, so below, 19 frames after the press are
    // not white yet and the 20th is.
    const auto is_white_after = [&](int frames) {
        for (; frames > 0; --frames) {
            screen.advance_frame();
        }
        const Picture shown = flatten(screen.frame({160, 144}));
        return std::ranges::all_of(shown.pixels,
                                   [](Pixel pixel) { return pixel == pixel_of(WHITE); });
    };
    EXPECT_FALSE(is_white_after(20)) << "Huh?";
    screen.handle_button(Button::A);
    EXPECT_FALSE(is_white_after(19)) << "the page behind that has nothing to read";
    EXPECT_TRUE(is_white_after(1));
}

TEST_F(Arrival, TheCracksGoWithTheirEgg) {
    HatchScreen screen(with_.services, *game_, {{.species = 1, .nickname = species_}},
                       {.shell = {WHITE, WHITE, BLACK, BLACK}});
    const auto look = [&] { return flatten(screen.frame({160, 144})); };
    const auto is_white = [](Pixel pixel) { return pixel == pixel_of(WHITE); };
    while (!std::ranges::all_of(look().pixels, is_white)) { // until "Huh?" is read
        screen.handle_button(Button::A);
        screen.advance_frame();
    }
    constexpr int FIRST_CRACK = 27 + 81 + 50, WOBBLES = 18;
    std::set<std::size_t> places;
    std::set<std::vector<std::uint32_t>> eggs; // from their first dark pixel on
    for (int frame = 0; frame < FIRST_CRACK + WOBBLES; ++frame) {
        screen.advance_frame();
        // Pictures are taken in frames 159 to 175, seventeen in all, while the egg wobbles.
        if (frame > FIRST_CRACK) {
            const Picture shown = look();
            const auto egg = std::ranges::find_if_not(shown.pixels, is_white);
            places.insert(static_cast<std::size_t>(egg - shown.pixels.begin()));
            std::vector<std::uint32_t> pixels;
            // Takes sixty rows from the first dark pixel on, so the shift of the egg drops out and
            // only its shape is compared. That pixel has to lie in the top 84 of the 144 rows, or
            // the copy would run past the picture. The bits serve as numbers because a set needs
            // an order.
            std::transform(egg, egg + 160 * 60, std::back_inserter(pixels),
                           [](Pixel pixel) { return std::bit_cast<std::uint32_t>(pixel); });
            eggs.insert(std::move(pixels));
        }
    }
    // The egg sways between two places, and one shape in both means that the cracks move along
    // with it.
    EXPECT_EQ(places.size(), 2u);
    EXPECT_EQ(eggs.size(), 1u);
}

} // namespace
} // namespace tavrel
