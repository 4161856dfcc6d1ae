/*
 * Opens the diploma once to be read and once for the printer, and a photo beside them, and
 * compares their pictures and how the buttons close them.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/world/events/diploma_screen.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

TEST(Diploma, AWaitingPrinterIsGivenUpWithB) {
    TestServices with;
    const TestGame game(imported_cartridge("quenloe"));
    std::vector<Picture> looks;
    for (const bool printing : {false, true}) {
        const auto diploma = DiplomaScreen::open(with.services, *game, "ANNA", printing);
        ASSERT_TRUE(diploma);
        looks.push_back(flatten(diploma->frame({160, 144})));
        int closed = 0;
        diploma->closed.listen([&] { ++closed; });
        diploma->handle_button(Button::A);
        // Without the printer A closes at once, and the B that follows signals again, which makes
        // 2. While printing A does nothing, so B brings the count to 1.
        EXPECT_EQ(closed, printing ? 0 : 1);
        diploma->handle_button(Button::B);
        EXPECT_EQ(closed, printing ? 1 : 2);
    }
    EXPECT_NE(looks[0], looks[1]);
    const auto photo =
        DiplomaScreen::open_photo(with.services, *game, {.species = 1, .level = 5, .hp = 3});
    ASSERT_TRUE(photo);
    EXPECT_NE(flatten(photo->frame({160, 144})), looks[1]);
    // Data built without a cartridge gives no diploma at all, only null.
    EXPECT_FALSE(DiplomaScreen::open(with.services, *TestGameBuilder().build(), "ANNA", false));
}

} // namespace
} // namespace tavrel
