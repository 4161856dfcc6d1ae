/*
 * Checks when a button that opens something is obeyed, put off or forgotten, and when the four
 * buttons of a soft reset bring up their question. The games are played on a road with a house, in
 * the numbering of either edition, or in front of a sign. A test brings the player into a certain
 * state, such as the middle of a step, presses a button there, and then runs frames to see what
 * becomes of it. PlayedWorld's press() sends no release, so a button counts as held until
 * let_go().
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "game/options/options.h"
#include "game/render/text/text_box.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/screen/map/map_messages.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"
#include "test_game/test_scripts.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

/// A road, and the door of a house in it.
struct Road : SmallWorld {
    // The edition decides how maps are numbered: "tarsel" has road 12 and house 37 in group 0, the
    // other has maps 1 and 2 in group 1. The door of the road is at {2, 0}, where its row has the
    // D, and leads to the house; the one in the house leads back.
    explicit Road(std::string_view edition)
        : SmallWorld(edition),
          gen1(edition == "tarsel"),
          road(gen1 ? 12 : 1),
          house(gen1 ? 37 : 2) {
        const auto door = [&](int x, int y, int map) {
            return Record{{"warps", List{Record{{"x", x},
                                                {"y", y},
                                                {"destination", gen1 ? 0 : 1},
                                                {"map_group", gen1 ? 0 : 1},
                                                {"map_number", map}}}}};
        };
        map(id(road), {"..D...", "......", "......", "......"}, {{"events", door(2, 0, house)}});
        map(id(house), {"....", "....", "....", "...."}, {{"events", door(2, 1, road)}});
    }
    MapId id(int number) const { return {gen1 ? 0 : 1, number}; }

    // Stands before road and house because members are initialized in this order, and both of them
    // read it.
    bool gen1;
    int road, house;
};

TEST(PlayerButtons, WaitUntilThePlayerStands) {
    for (const char* edition : {"quenloe", "tarsel"}) {
        SCOPED_TRACE(edition);
        Road country(edition);
        PlayedWorld game(country, country.id(country.road), {4, 2});
        // Leaves the player between two cells, which the check below makes sure of; if he stood
        // still, START would open the menu at once and nothing would be tested.
        game.hold(Button::LEFT, 24);
        ASSERT_TRUE(game.world().step.in_progress());
        game.press(Button::START);
        EXPECT_FALSE(game.stage().overlays.is_open(OverlaySlot::START_MENU));
        // LEFT is held again so that a next step is due as well. The button that was put off has
        // to win over it.
        game.hold(Button::LEFT, 24);
        EXPECT_TRUE(game.stage().overlays.is_open(OverlaySlot::START_MENU))
            << "before the next step";
        EXPECT_FALSE(game.world().step.in_progress());
    }
}

TEST(PlayerButtons, TakeTheSignOfAPlaceAway) {
    Road country("tarsel");
    PlayedWorld game(country, country.id(country.road), {4, 2});
    // Raises the sign anew, since whatever opens takes it away. Its 60 passes are far more than
    // the two frames of a press.
    const auto raise_sign = [&] {
        game.stage().windows.sign = Layer{};
        game.stage().windows.sign_passes = 60;
    };
    raise_sign();
    show_map_texts(game.stage(), {"A text."});
    EXPECT_FALSE(game.stage().windows.sign) << "it would come back when the text is read";
    game.read();
    raise_sign();
    game.press(Button::SELECT);
    EXPECT_TRUE(game.stage().windows.sign) << "nothing opens there";
    game.press(Button::START);
    EXPECT_TRUE(game.stage().overlays.is_open(OverlaySlot::START_MENU));
    EXPECT_FALSE(game.stage().windows.sign) << "it would look out from under the menu";
}

// The START menu hides the pack there.
TEST(PlayerButtons, SelectOpensNoPackInAContest) {
    int presses = 0;
    // The contest has to come first, because it counts the presses that the other round repeats.
    for (const bool contest : {true, false}) {
        Road country("quenloe");
        PlayedWorld game(country, country.id(country.road), {4, 2});
        if (contest) {
            game.world().state->set_engine_flag(ENGINE_BUG_CONTEST_TIMER);
        }
        game.press(Button::SELECT);
        EXPECT_TRUE(game.stage().overlays.is_open(OverlaySlot::START_MENU));
        // Waits for the text to stand, presses A and tells whether the menu is still open after
        // it.
        const auto read = [&] {
            game.frames(200);
            game.press(Button::A);
            return game.stage().overlays.is_open(OverlaySlot::START_MENU);
        };
        if (contest) {
            // Ends with the number of the press that closed the menu: if the first leaves it open
            // and the second closes it, presses is 2.
            for (presses = 1; presses < 10 && read(); ++presses) {
            }
            EXPECT_LT(presses, 10);
        } else {
            // Repeats all presses but the last. With 2 from the contest, one is made here and the
            // second below, which must leave the menu open this time.
            for (; presses > 1; --presses) {
                read();
            }
            EXPECT_TRUE(read()) << "elsewhere the pack is there";
        }
    }
}

TEST(PlayerButtons, WaitForTheEndOfATurn) {
    Road country("quenloe");
    PlayedWorld game(country, country.id(country.road), {4, 2});
    game.hold(Button::LEFT, 4);
    ASSERT_TRUE(game.world().step.in_progress());
    // He is still on his cell, so it is a turn that is under way and not a step to the next one.
    EXPECT_EQ(game.world().player.cell, (Cell{4, 2}));
    game.press(Button::SELECT);
    EXPECT_FALSE(game.stage().overlays.is_open(OverlaySlot::START_MENU));
    game.frames(10);
    EXPECT_TRUE(game.stage().overlays.is_open(OverlaySlot::START_MENU));
}

TEST(PlayerButtons, AreForgottenIfTheStepLedToSomething) {
    for (const char* edition : {"quenloe", "tarsel"}) {
        SCOPED_TRACE(edition);
        Road country(edition);
        PlayedWorld game(country, country.id(country.road), {2, 1});
        game.hold(Button::UP, 8); // through the door
        ASSERT_TRUE(game.world().step.in_progress());
        game.press(Button::START);
        // Looks after every frame, as a menu that opened for a moment and closed again would be
        // missed at the end.
        for (int frame = 0; frame < 150; ++frame) {
            game.frames(1);
            ASSERT_FALSE(game.stage().overlays.is_open(OverlaySlot::START_MENU));
        }
        EXPECT_EQ(game.world().map->number, country.house);
    }
}

TEST(SoftReset, IsAskedForOverMenusToo) {
    Road country("quenloe");
    PlayedWorld game(country, country.id(country.road), {4, 2});
    const auto asks = [&] { return game.stage().overlays.is_open(OverlaySlot::RESET_QUESTION); };
    // The first A reads the question's text on, and the given button is then pressed at the
    // answers. The waits let text and boxes finish, as a press before that might be lost.
    const auto answer = [&](Button button) {
        game.frames(200);
        game.press(Button::A); // reads on
        game.frames(200);
        game.press(button);
        game.frames(60);
    };
    game.press(Button::START);
    game.press(Button::DOWN);
    const int row = game.world().menus.start_cursor;
    const std::int64_t frame = game.world().frame_number;
    EXPECT_TRUE(game.reset());
    EXPECT_TRUE(asks());
    EXPECT_TRUE(game.reset()) << "it is not answered by the same four buttons";
    // B says no. The menu below must be as it was, down to the row of its cursor.
    answer(Button::B);
    EXPECT_FALSE(asks());
    EXPECT_TRUE(game.stage().overlays.is_open(OverlaySlot::START_MENU));
    EXPECT_EQ(game.world().menus.start_cursor, row);
    // Answering takes 200 + 2 + 200 + 2 + 60 = 464 frames of the screen, while the world's own
    // count may grow by fewer than 100.
    EXPECT_LT(game.world().frame_number, frame + 100) << "the game stood still";
    EXPECT_FALSE(game.reset()) << "it is asked once";

    // Clears the mark of an earlier question; while it is set, the four buttons reset at once and
    // reset() returns false.
    game.services.options.soft_reset_acknowledged = false;
    game.press(Button::B);
    game.let_go(Button::START);
    game.frames(20);
    show_map_texts(game.stage(), {"A text."});
    // A text that is being read is no place for the question, even though the mark is cleared.
    EXPECT_FALSE(game.reset());
    game.read();
    game.hold(Button::LEFT, 24);
    ASSERT_TRUE(game.world().step.in_progress());
    EXPECT_TRUE(game.reset());
    // UP settles nothing, so the question stays open until A is pressed.
    answer(Button::UP);
    EXPECT_TRUE(asks());
    game.press(Button::A);
    game.frames(60);
    EXPECT_EQ(game.stage().notes.back(), "The game would begin anew");

    game.services.options.soft_reset_acknowledged = false;
    // Removes the note of the reset before, which has the same words and would pass for the new
    // one. One empty entry stays because back() needs an element.
    game.stage().notes = {""};
    game.press(Button::START);
    EXPECT_TRUE(game.reset());
    answer(Button::A);
    EXPECT_EQ(game.stage().notes.back(), "The game would begin anew") << "over a menu too";
}

// The first generation shows nothing but white before a page opens.
TEST(SoftReset, CanBeReadWhileAPageOpens) {
    Road country("tarsel");
    PlayedWorld game(country, country.id(country.road), {4, 2});
    // True if all pixels are like the first, so that neither text nor box can be seen.
    const auto plain = [&] {
        const Picture seen = game.look();
        return std::ranges::count(seen.pixels, seen.pixels[0]) == std::ssize(seen.pixels);
    };
    game.stage().transition.clear_screen([] {}, FadedMenu::PARTY);
    ASSERT_TRUE(plain());
    EXPECT_TRUE(game.reset());
    game.frames(60);
    EXPECT_FALSE(plain());
}

// The first finger lands on A, in front of a sign.
TEST(SoftReset, IsAskedForOverATextThatItsOwnButtonsBringUp) {
    SmallWorld country;
    const auto at = add_scripts(country.cartridge(), "script sign\n    read\n        A sign.\n");
    const Record sign{{"x", 1}, {"y", 0}, {"script", at.at("sign")}};
    country.map({1, 1}, {"....", "....", "....", "...."},
                {{"events", Record{{"bank", SCRIPT_BANK}, {"bg_events", List{sign}}}}});
    PlayedWorld game(country, {1, 1}, {1, 1});
    // The sign is at {1, 0}, right above the player, so he has to face up before A can read it.
    game.turn(Button::UP);
    game.press(Button::A);
    ASSERT_TRUE(script_busy(game.world()));
    // A is still held from the press that brought the text up, so the text counts as part of the
    // four buttons. Once A is let go below, the same call is refused.
    EXPECT_TRUE(game.reset());
    game.frames(200);
    game.press(Button::A);
    game.frames(200);
    game.press(Button::B); // no
    game.frames(60);
    EXPECT_TRUE(script_busy(game.world())) << "the text is still there";

    game.services.options.soft_reset_acknowledged = false;
    game.let_go(Button::A);
    EXPECT_FALSE(game.reset()) << "by now the text is being read";
}

} // namespace
} // namespace tavrel
