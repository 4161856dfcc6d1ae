#include "game/world/menus/menu_talk.h"

#include "game/world/menus/talks/script_talk.h"
#include "tests/world/menus/played_menu.h"

namespace tavrel {
namespace {

/// Each effect sounds for a second.
struct Jingles : SilentPort {
    SoundResult play(const Sound&) override {
        left = 60;
        return {};
    }
    bool still_waiting(SoundWatch&, bool) override { return left > 0 && --left > 0; }
    int left = 0;
};

TEST_F(PlayedMenu, WhoReadsOnDuringAJingleNeedNotPressAgain) {
    Jingles sound;
    TestServices heard(sound);
    open(open_talk({.services = heard.services, .api = *api, .save = &save, .random = random}));
    bool read = false;
    screen->open<MenuMessage>("Well done!", [&] { read = true; }).end_with(7);
    frames(READING);
    screen->handle_button(Button::A);
    frames(50);
    EXPECT_FALSE(read);
    frames(20);
    EXPECT_TRUE(read);
    screen = nullptr;
}

} // namespace
} // namespace tavrel
