/*
 * Checks that a button pressed during a message's jingle is remembered and closes the message once
 * the jingle is over.
 */
#include "game/world/menus/menu_talk.h"

#include "game/world/menus/talks/script_talk.h"
#include "tests/world/jingles.h"
#include "tests/world/menus/played_menu.h"

namespace tavrel {
namespace {

TEST_F(PlayedMenu, WhoReadsOnDuringAJingleNeedNotPressAgain) {
    Jingles sound;
    TestServices heard(sound);
    open(open_talk({.services = heard.services, .api = *api, .save = &save, .random = random}));
    bool read = false;
    screen->open<MenuMessage>("Well done!", [&] { read = true; }).end_with(7);
    frames(5); // it stands there at once
    screen->handle_button(Button::A);
    frames(50);
    EXPECT_FALSE(read);
    frames(20);
    EXPECT_TRUE(read);
    // The screen belongs to the fixture and uses the local services, so it must go before they do.
    screen = nullptr;
}

} // namespace
} // namespace tavrel
