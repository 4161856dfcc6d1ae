/*
 * Checks how focus travels by arrow, first in the search for a neighbour, then in the listing of
 * reachable controls, and last in the guard that joins the two to a window. Controls are told
 * apart by address alone, so small numbers stand for them throughout. The window here is a plain
 * tree with one focused id, which the guard reads and sets through the FocusWindow interface. A
 * test changes the tree or the focus directly and then calls refresh or move_focus to see where
 * the focus ends.
 */
#include "game/input/focus_guard.h"

#include <gtest/gtest.h>

namespace tavrel {
namespace {

constexpr int MANY = 100;
// The content is not read; an element's address is the identity. Numbers must stay below MANY, and
// each control in a test needs its own.
constexpr char NAMES[MANY] = {}; // an address for each control

ControlId id(int number) {
    return &NAMES[number];
}

// Pane 0 means no pane and becomes a null id, although id(0) itself is a real address; so 0 must
// not number a pane.
FocusTarget target(int number, RectF area, int pane = 0) {
    return {id(number), area, pane == 0 ? nullptr : id(pane)};
}

FocusControl control(int number, RectF area) {
    return {.id = id(number), .area = area, .focusable = true};
}

TEST(SpatialNeighbour, PrefersWhatLiesStraightAhead) {
    // Two cases fix the cone between them. Both targets end 20 above the current control; one that
    // begins 40 to its right is found, one that begins 51 to its right is not. The wide target in
    // the last case spans x 0 to 300 and so covers 290 to 300, which makes it straight ahead
    // although its middle is far to the left.
    const struct {
        const char* what;
        FocusTarget current;
        Button way;
        std::vector<FocusTarget> others;
        // Zero can mean no neighbour because no target in the table has that number.
        int expected; // 0: none
    } cases[] = {
        {"a gap of 1 is none",
         target(1, {0, 0, 10, 10}),
         Button::RIGHT,
         {target(2, {11, 0, 10, 10})},
         0},
        {"a gap of 2 is one",
         target(1, {0, 0, 10, 10}),
         Button::RIGHT,
         {target(2, {12, 0, 10, 10})},
         2},
        {"far ahead beats near and aside",
         target(1, {0, 0, 10, 10}),
         Button::DOWN,
         {target(2, {12, 20, 10, 10}), target(3, {0, 500, 10, 10})},
         3},
        {"edges that touch do not line up",
         target(1, {0, 0, 10, 10}),
         Button::DOWN,
         {target(2, {10, 20, 10, 10}), target(3, {5, 500, 10, 10})},
         3},
        {"outside the cone",
         target(1, {0, 0, 10, 10}),
         Button::UP,
         {target(2, {61, -30, 10, 10})},
         0},
        {"within the cone",
         target(1, {0, 0, 10, 10}),
         Button::UP,
         {target(2, {50, -30, 10, 10})},
         2},
        {"of equals the first",
         target(1, {0, 0, 10, 10}),
         Button::LEFT,
         {target(2, {-30, 4, 10, 10}), target(3, {-30, -4, 10, 10})},
         2},
        {"the same pane first",
         target(1, {0, 0, 10, 10}, 9),
         Button::DOWN,
         {target(2, {0, 20, 10, 10}), target(3, {0, 90, 10, 10}, 9)},
         3},
        {"another pane if need be",
         target(1, {0, 0, 10, 10}, 9),
         Button::DOWN,
         {target(2, {0, 20, 10, 10})},
         2},
        {"in another pane too, a wide one below is straight ahead",
         target(1, {290, 0, 10, 10}, 9),
         Button::DOWN,
         {target(2, {0, 20, 300, 10})},
         2},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(spatial_neighbour(c.current, c.way, c.others),
                  c.expected == 0 ? nullptr : id(c.expected))
            << c.what;
    }
}

// A hidden control takes its children with it, so 4 is missing as well as 3. A scroll pane without
// children is itself a stop, as 6 is, while one with a focusable child gives way to that child: 8
// is listed and 7 is not.
TEST(FocusableControls, LeavesOutWhatCannotBeReached) {
    FocusControl hidden = control(3, {});
    hidden.visible = false;
    hidden.children = {control(4, {})};
    FocusControl aside = control(5, {});
    aside.aside = true;
    FocusControl pane = control(6, {});
    pane.scroll_pane = true;
    // Copied before any child is added, so that pane 6 stays empty.
    FocusControl full_pane = pane;
    full_pane.id = id(7);
    full_pane.children = {control(8, {})};
    const FocusControl root{.id = id(1),
                            .children = {control(2, {}), hidden, aside, pane, full_pane}};
    std::vector<ControlId> ids;
    for (const FocusTarget& found : focusable_controls(root)) {
        ids.push_back(found.id);
    }
    EXPECT_EQ(ids, (std::vector{id(2), id(6), id(8)}));
}

struct FakeWindow : FocusWindow {
    // Hands out a copy, so a test must change tree itself for the guard to meet the change.
    FocusControl controls() const override { return tree; }
    ControlId focused() const override { return now; }
    void focus(ControlId control) override { now = control; }
    FocusControl tree;
    ControlId now = nullptr;
};

/// Tabs (10, 11; aside) over a page (1) with two rows (2, 3), and a dialog (20) with a button (21).
FakeWindow make_window() {
    FocusControl tabs{.id = id(9), .aside = true};
    tabs.children = {control(10, {0, 0, 10, 10}), control(11, {20, 0, 10, 10})};
    const FocusControl page{.id = id(1),
                            .children = {control(2, {0, 20, 10, 10}), control(3, {0, 40, 10, 10})}};
    FocusControl dialog{.id = id(20), .visible = false, .modal = true};
    dialog.children = {control(21, {0, 30, 10, 10})};
    FakeWindow window;
    // The order matters to the tests: the dialog is children[1], and they open it by that index.
    window.tree.children = {{.id = id(8), .children = {tabs, page}}, dialog};
    return window;
}

// A mouse gives no reason to place a focus, so the first arrow key has to. That press lands on row
// 2 and goes no further; the second one moves on to row 3.
TEST(FocusGuard, LandsAndMoves) {
    FakeWindow window = make_window();
    Gen2FocusGuard guard(window, id(8));
    guard.edge_targets[Button::UP] = [](ControlId) { return id(11); };
    guard.refresh(DeviceKind::MOUSE);
    EXPECT_EQ(window.now, nullptr);
    EXPECT_TRUE(guard.move_focus(Button::DOWN, DeviceKind::KEYBOARD)) << "spent on landing";
    EXPECT_EQ(window.now, id(2));
    EXPECT_TRUE(guard.move_focus(Button::DOWN, DeviceKind::KEYBOARD));
    EXPECT_EQ(window.now, id(3));
    EXPECT_FALSE(guard.move_focus(Button::DOWN, DeviceKind::KEYBOARD));
    // Goes back from row 3 to row 2, from where the next UP finds nothing within the page and asks
    // the edge target. Tab 10 lies straight above row 2, so arriving at 11 proves that the
    // callback chose.
    guard.move_focus(Button::UP, DeviceKind::KEYBOARD);
    EXPECT_TRUE(guard.move_focus(Button::UP, DeviceKind::KEYBOARD));
    EXPECT_EQ(window.now, id(11)) << "the edge leads to the tab";

    // With the focus gone, a refresh for a gamepad lands at once, and on the preferred row instead
    // of the first.
    window.now = nullptr;
    guard.preferred = id(3);
    guard.refresh(DeviceKind::GAMEPAD);
    EXPECT_EQ(window.now, id(3));
}

TEST(FocusGuard, StaysInsideAnOpenDialog) {
    FakeWindow window = make_window();
    Gen2FocusGuard guard(window, id(8));
    guard.edge_targets[Button::UP] = [](ControlId) { return id(11); };
    // The focus starts on a row beneath the dialog, so the refresh has to pull it inside.
    window.now = id(2);
    window.tree.children[1].visible = true;
    guard.refresh(DeviceKind::KEYBOARD);
    EXPECT_EQ(window.now, id(21));
    // The edge target still names tab 11, but that lies outside the open modal dialog, so the move
    // is refused and the focus stays.
    EXPECT_FALSE(guard.move_focus(Button::UP, DeviceKind::KEYBOARD));
    EXPECT_EQ(window.now, id(21));
}

} // namespace
} // namespace tavrel
