/*
 * Looks at both sides of the trainer card. Its pictures follow the frame number of the world and
 * the flags in the state, so the test sets these and draws again without advancing the card.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/save/new_game.h"
#include "game/world/gear/trainer_card_screen.h"
#include "game/world/overworld/world_api.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

TEST(TrainerCard, TurnsItsBadgesOnTheOtherSide) {
    TestServices with;
    const TestGame game(imported_cartridge("quenloe"));
    const Gen2SaveData save = *create_development_save(*game, 0, Gen2Rules());
    const auto state = std::make_shared<Gen2WorldState>();
    const auto api = Gen2WorldAPI::open(*game, {24, 4}, {8, 8}, state);
    ASSERT_TRUE(api);
    Overworld& world = api->world();
    const auto card = TrainerCardScreen::open(with.services, *game, save, world);
    ASSERT_TRUE(card);
    bool closed = false;
    card->closed.listen([&] { closed = true; });
    const auto look = [&](int frame) {
        world.frame_number = frame;
        return flatten(card->frame({160, 144}));
    };
    // The picture at 32 differs from that at 0, and at 64 it is the same again.
    EXPECT_NE(look(0), look(32)) << "the colon blinks";
    EXPECT_EQ(look(0), look(64));
    EXPECT_FALSE(card->handle_button(Button::LEFT));

    EXPECT_TRUE(card->handle_button(Button::A));
    const Picture bare = look(0);
    EXPECT_EQ(look(8), bare) << "without badges nothing turns";
    // The badge is given while its side is already open, and the next picture shows it. From 16 to
    // 24 it has turned further.
    state->set_engine_flag(badge_flag(0, true));
    EXPECT_NE(look(16), bare);
    EXPECT_NE(look(24), look(16));
    // The first A turned the card over, the second closes it.
    card->handle_button(Button::A);
    EXPECT_TRUE(closed);
}

} // namespace
} // namespace tavrel
