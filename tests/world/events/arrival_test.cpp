/*
 * Runs the prompt for a nickname and the hatching of eggs from the first frame to the closed
 * signal, with one button pressed in every frame. The fixture's play loop advances the screen,
 * presses the button and runs the deferred work, and a listener ends it by setting a flag.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/creatures/creature_data.h"
#include "game/world/events/hatch_screen.h"
#include "game/world/events/nickname_prompt.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

class Arrival : public testing::Test {
protected:
    /// Steps it, with a button in every frame, until `over`; the frames.
    int play(HandheldScreen& screen, const bool& over, Button button) {
        // The flag comes by reference, so the loop sees the listener change it from inside a
        // frame. A screen that never closes stops at 20000 frames.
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
        // A prompt that never closes leaves the question mark, which differs from the empty name
        // of a refusal.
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
    const std::string species_ = game_->creatures().species(1).name;
};

TEST_F(Arrival, AsksForANickname) {
    // A held through accepts the offer and then types its letter until the name is full, at ten.
    EXPECT_EQ(name_of({.species = 1}, Button::A), "AAAAAAAAAA");
    EXPECT_EQ(name_of({.species = 1, .before = "First.", .forced = true}, Button::A), "AAAAAAAAAA");
    EXPECT_EQ(name_of({.species = 1, .before = "Not you.", .refused = true}, Button::A), "");
    std::string told;
    const auto after = [&told](std::string_view name) { return told = std::string(name) + "!"; };
    name_of({.species = 1, .forced = true, .after = after}, Button::A);
    EXPECT_EQ(told, "AAAAAAAAAA!");
}

TEST_F(Arrival, HatchesOneEggAfterTheOther) {
    // The places 2 and 4 are not neighbours, so the check at the end shows that the signal carries
    // the place in the party and not the number of the egg.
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
    // 593 frames an egg, so two take at least 1186, however often B is pressed.
    constexpr int EACH = 27 + 81 + 344 + 141;
    EXPECT_GE(play(screen, over, Button::B), 2 * EACH);
    EXPECT_EQ(members, (std::vector{2, 4}));
}

} // namespace
} // namespace tavrel
