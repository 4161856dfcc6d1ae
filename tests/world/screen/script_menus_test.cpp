/*
 * Runs short scripts on a played map and checks what menus, questions and phone calls make of the
 * player's buttons. A world is first built from script text, a map and its signs. PlayedWorld then
 * puts the player one tile below a sign, where turning up and pressing A starts the script. More
 * presses and frames carry it on, and the outcome is read from event flags, script memory or the
 * stage. The last test opens a menu on the stage directly instead of using a script.
 */
#include <gtest/gtest.h>

#include "game/world/hosts/requests_host.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/phone/phone_ring.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/scripts/script_menu.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/runtime_request.h"
#include "game/world/state/world_state.h"
#include "test_game/test_scripts.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

constexpr MapId ROAD{1, 1};
// These event numbers are repeated as plain digits in the setevent lines of the script text below,
// so both places have to change together.
constexpr int CHOSEN = 101, CALLED = 102;

/// A signpost with more places than it has rows, a clock, and a box from which one can phone.
struct Signposts : SmallWorld {
    Signposts() {
        // The labels of the scripts become keys of the returned map, which the sign records below
        // look up with at().
        const auto at = add_scripts(cartridge(), R"(
menu places
    LOWMARKET
    FENMOUTH
    HERON WATER
    SALT ROAD
    FAR QUAY
string finn
    FINN
script signpost
    loadmenu places
    verticalmenu
    ifequal 5 chosen
    end
script chosen
    setevent 101
    end
script box
    phonecall finn
    iftrue called
    end
script called
    setevent 102
    end
script clock
    special 37
    end
)");
        constexpr int ROWS = 3;
        // With three rows for five places, the lower two can be reached only by scrolling.
        for (auto& [place, menu] : cartridge().record(RomCache::WORLD_MENUS)) {
            menu.get_object()["rows"] = ROWS;
        }
        // The signs lie on the upper row at x = 1, 3 and 4. A test picks its script by standing at
        // the same x with y = 1.
        map(ROAD, {"......", "......"},
            {{"events",
              Record{{"bank", SCRIPT_BANK},
                     {"bg_events", List{Record{{"x", 1}, {"y", 0}, {"script", at.at("signpost")}},
                                        Record{{"x", 3}, {"y", 0}, {"script", at.at("clock")}},
                                        Record{{"x", 4}, {"y", 0}, {"script", at.at("box")}}}}}}});
    }
};

TEST(ScriptMenus, ALongOneScrollsAndOnlyThatRepeats) {
    Signposts country;
    PlayedWorld game(country, ROAD, {1, 1});
    game.turn(Button::UP);
    game.press(Button::A);
    ASSERT_TRUE(game.stage().overlays.is_open(OverlaySlot::SERVICE));
    EXPECT_TRUE(direction_repeats(game.stage(), Button::DOWN));
    // Four presses lead from the first place to the fifth, FAR QUAY. The script compares its
    // result with 5, so rows count from 1 and scrolling must not reset that number.
    for (int row = 1; row < 5; ++row) {
        game.press(Button::DOWN);
    }
    game.press(Button::A);
    game.frames(20);
    EXPECT_TRUE(game.world().state->is_event_flag_active(CHOSEN));
}

TEST(ScriptMenus, BLeavesAMenuAndSaysNoToAQuestion) {
    // STAYS differs from MENU just in the flag that disables B, so the second and third cases show
    // what that flag changes.
    constexpr int ANSWER = 200, MENU = Gen2MenuBox::STATICMENU_CURSOR,
                  STAYS = MENU | Gen2MenuBox::STATICMENU_DISABLE_B;
    struct Case {
        const char* what;
        const char* command;
        int flags;
        std::vector<Button> presses;
        int answer;
    };
    const Case cases[] = {
        {"the menu's last row", "verticalmenu", MENU, {Button::DOWN, Button::A}, 2},
        {"the menu is left", "verticalmenu", MENU, {Button::B}, 0},
        {"it cannot be left", "verticalmenu", STAYS, {Button::B, Button::A}, 1},
        {"a question", "yesorno", MENU, {Button::B}, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SmallWorld country;
        const auto at = add_scripts(country.cartridge(),
                                    "menu answers\n    YES\n    NO\nscript post\n"
                                    "    loadmenu answers\n    " +
                                        std::string(c.command) + "\n    writemem 200\n    end\n");
        for (auto& [place, menu] : country.cartridge().record(RomCache::WORLD_MENUS)) {
            menu.get_object()["data_flags"] = c.flags;
        }
        const Record post{{"x", 1}, {"y", 0}, {"script", at.at("post")}};
        country.map(ROAD, {"......", "......"},
                    {{"events", Record{{"bank", SCRIPT_BANK}, {"bg_events", List{post}}}}});
        PlayedWorld game(country, ROAD, {1, 1});
        game.turn(Button::UP);
        // The 9 is an answer no case expects. Without it, a script that stopped before writemem
        // could pass for one that answered 0.
        game.world().state->apply_changes({.script_memory = {{ANSWER, 9}}});
        game.press(Button::A);
        for (const Button button : c.presses) {
            game.press(button);
        }
        game.frames(20);
        EXPECT_FALSE(script_busy(game.world()));
        EXPECT_EQ(game.world().state->values().script_memory.of(ANSWER), c.answer);
    }
}

TEST(ScriptMenus, NobodyTurnsAwayFromTheDayOfTheWeek) {
    Signposts country;
    PlayedWorld game(country, ROAD, {3, 1});
    game.turn(Button::UP);
    game.press(Button::A);
    game.frames(100);
    // B comes after DOWN, so the choice has already been used once when B tries to leave it.
    game.press(Button::DOWN);
    game.press(Button::B);
    EXPECT_EQ(script_menu_option(game.stage(), " MONDAY"), 0) << "it is still chosen";
}

TEST(ScriptMenus, ACallRingsUnderTheCallersNameBeforeItGoesOn) {
    Signposts country;
    PlayedWorld game(country, ROAD, {4, 1});
    game.turn(Button::UP);
    game.press(Button::A);
    // The request is looked at before the next press, while the script is still held up by it.
    const RuntimeRequest* asked = pending_runtime_request(game.world());
    ASSERT_TRUE(asked && asked->as<requests::PhoneCall>());
    EXPECT_EQ(caller_of(country.data(), *asked->as<requests::PhoneCall>()), "FINN");
    game.press(Button::A); // nobody answers before it has rung
    EXPECT_FALSE(game.world().state->is_event_flag_active(CALLED));
    // Once the ringing has run its full length the call yields a true result, so iftrue jumps to
    // the script that sets event 102.
    game.frames(Gen2WorldPhoneRing::TOTAL_FRAMES);
    EXPECT_FALSE(script_busy(game.world()));
    EXPECT_TRUE(game.world().state->is_event_flag_active(CALLED));
}

TEST(ScriptMenus, WhatCameOfALessonIsReadBeforeItsScriptGoesOn) {
    Signposts country;
    PlayedWorld game(country, ROAD, {1, 1});
    bool goes_on = false;
    auto lesson = std::make_unique<MenuScreen>(menu_world(game.stage()));
    // The reference is taken before the pointer is moved into the stage. The screen itself stays
    // where it is on the heap, so the test can still tell it to leave.
    MenuScreen& menu = *lesson;
    open_service(game.stage(), std::move(lesson), [&] { goes_on = true; });
    menu.leave({.last_text = "It has learned to\nwait!", .read_first = true});
    // Time alone must not dismiss the text: after 200 frames it still stands and the callback has
    // not run. The single press of A that follows releases both.
    game.frames(200);
    EXPECT_TRUE(game.stage().text_box.visible);
    EXPECT_FALSE(goes_on);
    game.press(Button::A);
    EXPECT_TRUE(goes_on);
}

} // namespace
} // namespace tavrel
