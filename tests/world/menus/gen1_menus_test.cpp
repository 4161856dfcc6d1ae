#include "game/world/menus/start_menu.h"

#include "game/world/state/world_state.h"
#include "test_game/test_services.h"
#include "tests/world/small_world.h"

#include <gtest/gtest.h>

namespace tavrel {
namespace {

/// The first generation has its own ways; the menus' parts are shared.
TEST(Gen1Menus, TossingAsksOnceMoreAndTheListOnlyGoesUpAndDown) {
    using enum Button;
    constexpr int POTION = 20;
    SmallWorld country("tarsel");
    country.cartridge().item(POTION, {{"name", "POTION"}, {"pocket", 1}});
    country.map({0, 1}, {"..", ".."});
    country.open({0, 1}, {0, 0});
    country->state->apply_changes({.items = {{POTION, 5}}});

    TestServices services;
    Random random(1);
    const auto screen =
        open_start_menu({.services = services.services, .api = country.api(), .random = random});
    const auto press = [&](std::initializer_list<Button> buttons) {
        for (const Button button : buttons) {
            screen->handle_button(button);
            for (int frame = 0; frame < 100; ++frame) {
                screen->advance_frame();
                services.deferred.run();
            }
        }
    };
    press({DOWN, A, A, DOWN, A}); // ITEM, the potion, TOSS
    press({RIGHT, UP, A});        // two: the dial knows no tens
    press({A});                   // YES and NO come only now
    EXPECT_EQ(country->state->item_quantity(POTION), 5);
    press({A});
    EXPECT_EQ(country->state->item_quantity(POTION), 3);
}

} // namespace
} // namespace tavrel
