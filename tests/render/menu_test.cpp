/*
 * Checks where menu boxes place their parts, how presses move or answer a menu, and how long input
 * or the screen is held afterwards. Time is counted in frames: a test makes the request first and
 * then advances until the hold or the transition ends. A request's callback raises a counter or
 * writes into a list, which shows when it ran in relation to the frames.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/data/records/menu_box.h"
#include "game/input/input_actions.h"
#include "game/render/menu/menu_transition.h"
#include "game/render/menu/scrolling_menu.h"
#include "game/render/menu/world_menu.h"
#include "game/render/menu/yes_no.h"
#include "test_game/test_game.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

TEST(MenuBox, PlacesItemsAsItsFlagsSay) {
    Gen2MenuBox grid = Gen2MenuBox::from_coords(0, 0, 19, 9, Gen2MenuBox::STATICMENU_CURSOR);
    // Item 3 of a two-column grid stands in the second column and row: 2 + 9 across and 2 + 2
    // down, which makes {11, 4}.
    grid.columns = 2;
    grid.column_spacing = 9;
    struct Case {
        const char* what;
        Gen2MenuBox box;
        int index;
        Point item, cursor, corner;
        Size size;
    };
    const Case cases[] = {
        {"yes or no", Gen2MenuBox::yes_no(), 1, {16, 10}, {15, 10}, {14, 7}, {6, 5}},
        {"with a cursor",
         Gen2MenuBox::from_coords(0, 0, 10, 11, 128),
         0,
         {2, 2},
         {1, 2},
         {0, 0},
         {11, 12}},
        {"without", Gen2MenuBox::from_coords(0, 0, 10, 11, 0), 0, {1, 2}, {1, 2}, {0, 0}, {11, 12}},
        {"a list that scrolls",
         Gen2MenuBox::scrolling_menu(8, 1, 18, 10),
         0,
         {9, 2},
         {8, 2},
         {7, 0},
         {13, 12}},
        {"a grid", grid, 3, {11, 4}, {10, 4}, {0, 0}, {20, 10}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        EXPECT_EQ(c.box.item_position(c.index), c.item);
        EXPECT_EQ(c.box.cursor_position(c.index), c.cursor);
        // The scrolling list is given from inside its frame: left 8 puts the corner at 7, and 18 -
        // 8 + 1 columns and two of frame make 13.
        EXPECT_EQ(c.box.border_position(), c.corner);
        EXPECT_EQ(c.box.border_size(), c.size);
    }
    // Changes the grid itself, so the checks below see it with quantities and with its lower edge
    // drawn up from 9 to 7.
    grid.show_quantities(8, {1}).fit_items(3);
    EXPECT_EQ(grid.quantity_position(0), (Point{11, 3}));
    EXPECT_EQ(grid.bottom, 7);
    EXPECT_TRUE(grid.show_scroll(0, 4, 4).more_below);
    EXPECT_FALSE(grid.show_scroll(1, 4, 4).more_below);
    using Reopened = Gen2MenuBox::Reopened;
    EXPECT_EQ(Gen2MenuBox::reopened_at(5, 3, 10, 7), (Reopened{3, 6}));
    EXPECT_EQ(Gen2MenuBox::reopened_at(0, 4, 4, 7), (Reopened{0, 0}));
}

TEST(WorldMenu, MovesAsItsKindSays) {
    using Kind = Gen2WorldMenu::Kind;
    constexpr int STOPS = 0, WRAPS = Gen2MenuBox::STATICMENU_WRAP;
    constexpr int REFUSED = -1;
    struct Case {
        const char* what;
        Kind kind;
        int flags, options, from;
        Button press;
        int to;
    };
    const Case cases[] = {
        {"a list stops at its end", Kind::LIST, STOPS, 3, 0, Button::UP, REFUSED},
        {"or goes round", Kind::LIST, WRAPS, 3, 0, Button::UP, 2},
        {"a list knows no sides", Kind::LIST, Gen2MenuBox::STATICMENU_ENABLE_LEFT_RIGHT, 3, 0,
         Button::RIGHT, REFUSED},
        {"a lift goes on upwards", Kind::ROOM, STOPS, 4, 0, Button::UP, 1},
        {"and round downwards", Kind::ROOM, STOPS, 4, 0, Button::DOWN, 3},
        {"a grid has empty places", Kind::GRID, STOPS, 5, 2, Button::DOWN, REFUSED},
        {"a grid's row goes round", Kind::GRID, WRAPS, 5, 2, Button::RIGHT, 0},
        {"a grid goes down", Kind::GRID, STOPS, 5, 1, Button::DOWN, 4},
        {"nothing to choose", Kind::ROOM, WRAPS, 0, 0, Button::UP, REFUSED},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Gen2WorldMenu menu;
        menu.kind = c.kind;
        menu.flags = c.flags;
        menu.options.resize(static_cast<std::size_t>(c.options));
        menu.cursor = c.from;
        menu.rows = 2;
        // Three columns make a step down worth 3: from 1 it reaches 4, while from 2 it would reach
        // 5, past the five options.
        menu.columns = 3;
        EXPECT_EQ(menu.move(c.press), c.to != REFUSED);
        EXPECT_EQ(menu.cursor, c.to == REFUSED ? c.from : c.to);
    }
}

TEST(YesNo, HoldsAnAnswerForFifteenFrames) {
    struct Case {
        YesNo choice;
        std::vector<Button> presses;
        bool yes;
    };
    const YesNo on_no(YesNo::ON_NO), round(YesNo::ON_YES, true);
    for (const Case& c :
         {Case{YesNo(), {Button::A}, true}, Case{YesNo(), {Button::DOWN, Button::A}, false},
          Case{YesNo(), {Button::B}, false}, Case{on_no, {Button::A}, false},
          Case{round, {Button::UP, Button::DOWN, Button::A}, true}}) {
        YesNo choice = c.choice;
        EXPECT_EQ(choice.press(Button::LEFT), YesNo::NOTHING);
        // No answer has been given, so this frame does not count towards the fifteen.
        EXPECT_FALSE(choice.advance_frame());
        for (const Button press : c.presses) {
            // Compares buttons and not places, which works because no case presses its last button
            // earlier.
            EXPECT_EQ(choice.press(press),
                      press == c.presses.back() ? YesNo::ANSWERED : YesNo::MOVED);
        }
        // Fourteen frames pass here without a result, and the A pressed in each may neither change
        // the answer nor start the wait again.
        for (int i = 1; i < 15; ++i) {
            EXPECT_FALSE(choice.advance_frame());
            EXPECT_EQ(choice.press(Button::A), YesNo::NOTHING) << "nothing is taken meanwhile";
        }
        EXPECT_EQ(choice.advance_frame(), c.yes);
    }
    EXPECT_EQ(YesNo().press(Button::UP), YesNo::NOTHING) << "it stands there already";
}

TEST(WorldMenu, IsBuiltFromARequest) {
    const Gen2WorldMenu bare = Gen2WorldMenu::from_input({{"choices", List{"yes", "no"}}});
    EXPECT_TRUE(bare.is_yes_no());
    const List answers{"YES", "NO"};
    EXPECT_FALSE(Gen2WorldMenu::from_input({{"menu_kind", "2d"}, {"options", answers}}).is_yes_no())
        << "side by side they are chosen as in any grid";
    EXPECT_TRUE(Gen2WorldMenu::from_input({{"choices", List{"accept", "refuse"}}}).is_yes_no())
        << "a phone number";
    EXPECT_EQ(bare.box().item_position(0), (Point{16, 8}));

    // The default counts from 1, so 3 points past both options and the last one is taken.
    const Record header{
        {"kind", "2d"}, {"data_flags", 1 | 128},     {"rows", 1}, {"columns", 2}, {"spacing", 6},
        {"default", 3}, {"options", List{"A", "B"}}, {"left", 1}, {"top", 2},     {"right", 18},
        {"bottom", 5}};
    const Gen2WorldMenu menu = Gen2WorldMenu::from_input({{"header", header}});
    EXPECT_EQ(menu.selected_value(), Value("B")) << "the third of two";
    EXPECT_FALSE(menu.takes_b());
    EXPECT_TRUE(menu.horizontal_enabled());
    // Left 1 and 2 for frame and cursor column put the first item at 3, and spacing 6 the second
    // at 9.
    EXPECT_EQ(menu.box().item_position(1), (Point{9, 4}));

    // Values out of range or of the wrong type end as cursor 0 and one column. The smallest int is
    // there because taking 1 from it would overflow.
    const Gen2WorldMenu broken = Gen2WorldMenu::from_input(
        {{"header", Record{{"columns", -5}, {"default", -2147483648.0}, {"rows", "x"}}}});
    EXPECT_EQ(broken.cursor, 0);
    EXPECT_EQ(broken.columns, 1);
    EXPECT_TRUE(broken.selected_value().is_null());
}

TEST(ScrollingMenu, StallsInputAfterAMove) {
    struct Case {
        bool gen1;
        ListPosition now;
        int stalled; ///< sixtieths of a second
    };
    const ListPosition before{2, 0};
    // The second generation stalls after a plain move, the first here only when the second number
    // of the position changes as well.
    for (const Case& c : {Case{false, {3, 0}, 9}, Case{false, before, 0}, Case{true, {3, 0}, 0},
                          Case{true, {3, 1}, 6}, Case{false, Gen2ScrollingMenu::NOT_A_LIST, 0}}) {
        SCOPED_TRACE(c.stalled);
        TestServices parts;
        VellInputActions::install(parts.actions, parts.options.controls);
        const TestGame game = TestGameBuilder(c.gen1 ? "tarsel" : "quenloe").build();
        Gen2ScrollingMenu::after_press(parts.input, *game, before, c.now);
        const InputEvent press = InputEvent::key(keys::X, true);
        int frames = 0;
        // The limit ends the loop if input is held back for good; the count of 20 then fails the
        // check.
        while (parts.input.holds_back(press) && frames < 20) {
            parts.input.advance(1 / 60.0);
            ++frames;
        }
        EXPECT_EQ(frames, c.stalled);
    }
}

/// One character a frame: "#" covered, a digit for the palette order, "." afterwards.
std::string looks(Gen2MenuTransition& transition) {
    std::string shown;
    while (transition.active()) {
        // The digit is the shade that 3 turns into, the top two bits of the order: 228 gives 3,
        // 144 gives 2, 64 gives 1.
        shown += transition.covered()        ? '#'
                 : transition.order() == 228 ? '3'
                 : transition.order() == 144 ? '2'
                 : transition.order() == 64  ? '1'
                                             : '0';
        // Stepping after reading keeps the first frame in the result and makes the length the
        // number of frames.
        transition.advance_frame();
    }
    return shown;
}

TEST(MenuTransition, TakesTheEditionsTime) {
    int opened = 0;
    const auto open = [&] { ++opened; };
    Gen2MenuTransition belvan("belvan");
    belvan.fade_to_menu(open);
    EXPECT_TRUE(belvan.white_fill());
    EXPECT_EQ(looks(belvan), "33221100");
    belvan.close_submenu(open);
    EXPECT_EQ(looks(belvan), "#####################00112233");
    EXPECT_EQ(opened, 2);

    struct Case {
        const char* game;
        FadedMenu menu;
        int open, close;
    };
    for (const Case& c :
         {Case{"quenloe", FadedMenu::NAMING_SCREEN, 19, 26},
          Case{"corrith", FadedMenu::NAMING_SCREEN, 20, 21},
          Case{"quenloe", FadedMenu::HATCH, 0, 26}, Case{"ostrin", FadedMenu::PARTY, 26, 40},
          Case{"miravo", FadedMenu::PARTY, 19, 34}, Case{"tarsel", FadedMenu::HATCH, 0, 0}}) {
        SCOPED_TRACE(c.game);
        Gen2MenuTransition transition(c.game);
        opened = 0;
        transition.clear_screen(open, c.menu);
        // With time to wait, the callback must not have run yet, and it runs while looks() steps
        // the frames.
        EXPECT_EQ(opened, c.open == 0 ? 1 : 0) << "no time at all opens at once";
        EXPECT_EQ(looks(transition), std::string(static_cast<std::size_t>(c.open), '#'));
        // The last argument switches the fade off, so covered frames are all there is.
        transition.close_submenu(open, c.menu, false);
        EXPECT_EQ(looks(transition), std::string(static_cast<std::size_t>(c.close), '#'));
        EXPECT_EQ(opened, 2);
    }
}

TEST(MenuTransition, ANewRequestEndsTheRunningOne) {
    Gen2MenuTransition transition("quenloe");
    std::vector<std::string> order;
    // Asks active() at the moment of the signal, which tells the end of one transition from the
    // start of the next.
    transition.changed.listen([&] { order.push_back(transition.active() ? "runs" : "ended"); });
    transition.fade_to_menu([&] { order.push_back("open"); });
    transition.close_submenu([&] { order.push_back("closed"); }, FadedMenu::NONE, false);
    // The first request is brought to its end, callback included, before the second one starts, so
    // its menu is not lost.
    EXPECT_THAT(order, ElementsAre("runs", "ended", "open", "runs"));
    // Called only to step through the transition; its string is not needed.
    looks(transition);
    EXPECT_EQ(order.back(), "closed");
    EXPECT_EQ(transition.order(), 228);
}

} // namespace
} // namespace tavrel
