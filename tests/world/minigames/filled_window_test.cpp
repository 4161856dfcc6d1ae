/*
 * Checks what the space around a minigame's picture looks like when the window, here 320 by 208,
 * is larger than the picture itself. Each test draws a screen into a ScreenHost, flattens the
 * frame and reads the pixel at (0, 0). Two tests compare that pixel with the edge of the
 * interface, found through interface_origin(), and the other two follow it over many frames.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/random.h"
#include "game/world/minigames/glyvane_puzzle_screen.h"
#include "game/world/minigames/slot_machine_screen.h"
#include "game/world/minigames/surfing/surfing_screen.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

// Takes a new host for each call, so nothing drawn for an earlier frame can reach the pixel that
// is returned.
Pixel around(HandheldScreen& screen) {
    ScreenHost host;
    host.begin({320, 208}, true);
    screen.show(host);
    return flatten(host.frame()).at(0, 0);
}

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
        // The equality above would also hold in a window that stayed white throughout, so white is
        // ruled out here.
        EXPECT_NE(window.at(0, 0), pixel_of(WHITE));
    }
}

/// Whoever rolls onto the third reel shakes the machine.
TEST(SlotMachineScreen, NothingFlashesAroundAMachineThatShakes) {
    const TestGame game(imported_cartridge("quenloe"));
    TestServices services;
    ScriptedRandom random{0, 0, 255, 100, 255};
    const auto opened = SlotMachineScreen::open(services.services, *game, 50, false, random);
    // opened keeps the ownership. The cast gives null for another kind of screen as well as for a
    // failed open, so one assertion covers both.
    auto* const screen = dynamic_cast<Gen2SlotMachineScreen*>(opened.get());
    ASSERT_TRUE(screen);
    const Pixel before = around(*screen);
    const auto shake = [&] {
        return static_cast<Gen2SlotMachine&>(screen->machine()).view().shake;
    };
    int shaken = 0;
    // Stops after eight shaking frames or after 20000 frames in all; the count checked below the
    // loop tells the two apart.
    for (int frame = 0; frame < 20000 && shaken < 8; ++frame) {
        screen->handle_button(Button::A);
        screen->advance_frame();
        if (shake() != 0) {
            ++shaken;
            ASSERT_EQ(around(*screen), before) << shake();
        }
    }
    EXPECT_EQ(shaken, 8);
}

TEST(GlyvanePuzzleScreen, LiesInStoneBeforeItIsSolved) {
    const TestGame game(imported_cartridge("quenloe"));
    TestServices services;
    GlyvanePuzzleScreen screen(services.services, *game, Gen2GlyvanePuzzlePage::from_data(*game, 0),
                               services.random);
    ScreenHost host;
    host.begin({320, 208}, true);
    screen.show(host);
    const Picture window = flatten(host.frame());
    const Point corner = host.interface_origin();
    int same = 0;
    // Compares the left edge of the interface's first tile, row by row, with the window's corner.
    // More than half of the rows must match, so single rows of another shade are allowed.
    for (int line = 0; line < TILE; ++line) {
        same += window.at(corner.x, corner.y + line) == window.at(0, 0) ? 1 : 0;
    }
    EXPECT_GT(same, TILE / 2);
}

TEST(SurfingScreen, IsSurroundedByOneColourOnceItHasFadedIn) {
    const TestGame game(imported_cartridge("ostrin"));
    TestServices services;
    SurfingScreen screen(services.services, SurfingGame::create(*game, services.random, {}));
    std::vector<Pixel> colors;
    for (int frame = 0; frame < 300; ++frame) {
        screen.advance_frame();
        // Records changes only: black, black, blue, blue leaves two entries, while black, blue,
        // black would leave three. The test for an empty list comes first because back() needs an
        // element.
        if (const Pixel color = around(screen); colors.empty() || color != colors.back()) {
            colors.push_back(color);
        }
    }
    EXPECT_EQ(colors.size(), 2U);
}

} // namespace
} // namespace tavrel
