#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/random.h"
#include "game/world/minigames/slot_machine_screen.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

TEST(SlotMachineScreen, ItsCaseGoesOnInAFilledWindow) {
    for (const char* edition : {"quenloe", "tarsel"}) {
        SCOPED_TRACE(edition);
        const TestGame game(imported_cartridge(edition));
        TestServices services;
        const auto screen =
            SlotMachineScreen::open(services.services, *game, 50, false, services.random);
        ASSERT_TRUE(screen);
        for (int frame = 0; frame < 60; ++frame) { // the first generation's lights up
            screen->advance_frame();
        }
        ScreenHost host;
        host.begin({320, 208}, true);
        screen->show(host);
        const Picture window = flatten(host.frame());
        const Point corner = host.interface_origin();
        EXPECT_EQ(window.at(0, 0), window.at(corner.x, corner.y));
        EXPECT_NE(window.at(0, 0), pixel_of(WHITE));
    }
}

} // namespace
} // namespace tavrel
