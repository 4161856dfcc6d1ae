/*
 * Checks the buttons drawn on a touch screen, from where they lie to what fingers do with them.
 * VellTouchLayout keeps a place for each group as a share of the area and turns it into
 * rectangles. Gen2TouchPad takes touches in window units, looks them up in the shared layout and
 * sends actions into the chain through TouchControls. The fixture's pad measures 390 by 400
 * points, just like PHONE, so positions worked out from the layout also fit the pad.
 * VellTapGesture stands apart and merely counts taps.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/json.h"
#include "game/input/tap_gesture.h"
#include "game/input/touch_layout.h"
#include "game/input/touch_pad.h"

namespace tavrel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr RectF PHONE{0, 0, 390, 400}; // the part below the picture
constexpr Orientation UPRIGHT = Orientation::PORTRAIT;

PointF centre_of(const VellTouchLayout& layout, std::string_view group) {
    return layout.group_rect(group, PHONE, UPRIGHT).centre();
}

TEST(TouchLayout, TellsWhatLiesUnderAPoint) {
    const VellTouchLayout layout;
    const PointF pad = centre_of(layout, "pad");
    // The cross reacts over its whole square, as the corner case shows: that point is about 77
    // from the middle, well past the half of 56. The larger offset picks the direction, so 39
    // across and 41 down is DOWN, and on an exact diagonal the sideways one wins. Close to the
    // middle nothing is pressed; 11 is still dead, while 13 is not.
    const struct {
        const char* what;
        double x, y; // from the middle of the cross, whose half is 56
        Button button;
    } cases[] = {
        {"the dead middle", 0, 11, Button::NONE}, {"above it", 0, -13, Button::UP},
        {"a diagonal", 40, -40, Button::RIGHT},   {"the other diagonal", -40, 40, Button::LEFT},
        {"steeper", 39, 41, Button::DOWN},        {"a corner", -55, -54, Button::LEFT},
        {"outside", 57, 0, Button::NONE},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(layout.button_at({pad.x + c.x, pad.y + c.y}, PHONE, UPRIGHT), c.button) << c.what;
    }
    EXPECT_EQ(layout.button_at(centre_of(layout, "b"), PHONE, UPRIGHT), Button::B);
    EXPECT_EQ(layout.button_at(centre_of(layout, "select"), PHONE, UPRIGHT), Button::SELECT);
    // A square area has no longer side, and it counts as landscape.
    EXPECT_EQ(VellTouchLayout::orientation_of({100, 100}), Orientation::LANDSCAPE);
}

TEST(TouchLayout, ReadsStoredFormsOldAndBroken) {
    const auto parse = [](const char* text) { return VellTouchLayout::parse(*parse_json(text)); };
    EXPECT_TRUE(parse("[]").is_default());
    // Numbers out of range are brought to the nearest limit: scale 3 to 1.8, opacity 0 to 0.2 and
    // the pad's place to (1, 0). A place that isn't a pair of numbers is ignored, so a keeps its
    // usual one.
    const VellTouchLayout wild = parse(R"({"scale": 3, "opacity": 0, "portrait":
        {"pad": [1.4, -0.2], "a": [1], "start": "x", "mod_m_go": [0.5, 0.25]}})");
    EXPECT_EQ(wild.scale, 1.8);
    EXPECT_EQ(wild.opacity, 0.2);
    EXPECT_EQ(wild.anchor(UPRIGHT, "pad"), (PointF{1, 0}));
    EXPECT_EQ(wild.anchor(UPRIGHT, "a"), (PointF{0.68, 0.57}));
    // Once mended, a layout must stay the same when it is written and read again.
    EXPECT_EQ(VellTouchLayout::parse(Value(wild.to_dict())).to_dict(), wild.to_dict());

    // The older form stored a and b as one group, face. It is split around its centre, so b lands
    // 0.087 to the right of 0.7. If either button has a place of its own, as a has in landscape,
    // face is ignored and b takes its usual place. It isn't written back.
    const VellTouchLayout face = parse(R"({"portrait": {"face": [0.7, 0.5]},
        "landscape": {"face": [0.7, 0.5], "a": [0.1, 0.2]}})");
    EXPECT_NEAR(face.anchor(UPRIGHT, "b").x, 0.787, 0.001);
    EXPECT_NEAR(face.anchor(UPRIGHT, "a").y, 0.540, 0.001);
    EXPECT_EQ(face.anchor(Orientation::LANDSCAPE, "a"), (PointF{0.1, 0.2}));
    EXPECT_EQ(face.anchor(Orientation::LANDSCAPE, "b"), (PointF{0.93, 0.48}));
    EXPECT_FALSE(has(record_of(face.to_dict(), "portrait"), "face"));
}

TEST(TouchLayout, MovesFormerPlacesAlongAndLeavesChosenOnes) {
    constexpr Orientation SIDEWAYS = Orientation::LANDSCAPE;
    // The stored place for select is a former default and moves to the present one. The place for
    // start is no such default, so it counts as the user's choice and stays.
    const VellTouchLayout old = VellTouchLayout::parse(
        *parse_json(R"({"landscape": {"select": [0.12, 0.9], "start": [0.8, 0.9]}})"));
    EXPECT_EQ(old.anchor(SIDEWAYS, "select"), (PointF{0.05, 0.9}));
    EXPECT_EQ(old.anchor(SIDEWAYS, "start"), (PointF{0.8, 0.9}));
}

TEST(TouchLayout, NoButtonLiesUnderAnotherAsItComes) {
    constexpr Orientation SIDEWAYS = Orientation::LANDSCAPE;
    const struct {
        // The way of holding is given separately because the area can't tell it: 390 by 371 is
        // wider than tall, though the phone is held upright.
        Orientation held;
        SizeF size; // upright, of the part below the game
    } places[] = {{SIDEWAYS, {844, 390}}, {SIDEWAYS, {568, 320}}, {SIDEWAYS, {1024, 768}},
                  {UPRIGHT, {390, 371}},  {UPRIGHT, {360, 282}},  {UPRIGHT, {768, 451}}};
    VellTouchLayout layout;
    // Without this mod_groups stays empty, and the new buttons would not be compared at all.
    layout.mod_buttons_shown = true;
    // Buttons are added one at a time, so each number from one to eight is checked, not just the
    // full set.
    for (const char* const action : {"a", "b", "c", "d", "e", "f", "g", "h"}) {
        layout.mod_buttons.push_back({std::string("mod_") + action, action});
        std::vector<std::string> groups = layout.mod_groups();
        groups.insert(groups.end(), VellTouchLayout::GROUPS.begin(), VellTouchLayout::GROUPS.end());
        for (const auto& [held, size] : places) {
            const RectF area{0, 0, size.width, size.height};
            for (std::size_t i = 0; i < groups.size(); ++i) {
                // Stopping below i compares each pair once and no group with itself.
                for (std::size_t j = 0; j < i; ++j) {
                    EXPECT_TRUE(overlap(layout.group_rect(groups[i], area, held),
                                        layout.group_rect(groups[j], area, held))
                                    .empty())
                        << groups[i] << " and " << groups[j] << " at " << size.width;
                }
            }
        }
    }
}

TEST(TouchLayout, MovesGroupsAsFarAsTheEdge) {
    VellTouchLayout layout;
    // The middle can't come closer to the edge than half the pad, so x becomes 56 of 390 points
    // instead of 0.
    layout.set_anchor(UPRIGHT, "pad", {0, 0.5}, {390, 400});
    EXPECT_NEAR(layout.anchor(UPRIGHT, "pad").x, 56.0 / 390, 1e-9);
    // An area without height and an unknown group are both ignored, so the place from before
    // remains.
    layout.set_anchor(UPRIGHT, "pad", {0.9, 0.9}, {100, 0});
    layout.set_anchor(UPRIGHT, "nothing", {0.9, 0.9}, {390, 400});
    EXPECT_NEAR(layout.anchor(UPRIGHT, "pad").x, 56.0 / 390, 1e-9);
    // The pad is 112 points wide and can't fit into 50, so it is put in the middle.
    layout.set_anchor(UPRIGHT, "pad", {0.9, 0.9}, {50, 50}); // larger than the area
    EXPECT_EQ(layout.anchor(UPRIGHT, "pad"), (PointF{0.5, 0.5}));

    layout.mod_buttons = {{"mod_m_one", "ONE"}, {"mod_m_two", "TWO"}};
    const PointF usual = layout.anchor(UPRIGHT, "mod_m_two");
    layout.set_anchor(UPRIGHT, "mod_m_two", {0.3, 0.3}, {390, 400});
    // Mod buttons that aren't shown can't be moved either; after they are shown the same call
    // works.
    EXPECT_EQ(layout.anchor(UPRIGHT, "mod_m_two"), usual) << "hidden groups stay";
    EXPECT_THAT(layout.mod_groups(), IsEmpty());
    layout.mod_buttons_shown = true;
    layout.set_anchor(UPRIGHT, "mod_m_two", {0.3, 0.3}, {390, 400});
    EXPECT_EQ(layout.mod_action_at({0.3 * 390, 0.3 * 400}, PHONE, UPRIGHT), "mod_m_two");
}

TEST(TapGesture, WantsThreeQuickTapsOnOneSpot) {
    // The time between two taps counts, not the whole: quick lasts 0.8 seconds with gaps of 0.4
    // and succeeds, while slow lasts 0.7 and fails at its gap of 0.6. A tap 90 away is still on
    // the spot, one 100 away is not.
    const struct {
        const char* what;
        double times[3];
        double x[3];
        bool done;
    } cases[] = {
        {"quick", {0, 0.4, 0.8}, {0, 90, 0}, true},
        {"slow", {0, 0.6, 0.7}, {0, 0, 0}, false},
        {"apart", {0, 0.1, 0.2}, {0, 0, 100}, false},
    };
    for (const auto& c : cases) {
        VellTapGesture gesture;
        bool done = false;
        for (int i = 0; i < 3; ++i) {
            done = gesture.tap({c.x[i], 0}, c.times[i]);
        }
        EXPECT_EQ(done, c.done) << c.what;
        // Success sets the count back to 0. A failed tap leaves it above 0, since that tap may
        // itself be the first of a new three.
        EXPECT_EQ(gesture.count() == 0, c.done) << "the next tap begins anew";
    }
}

class TouchPadTest : public testing::Test {
protected:
    TouchPadTest() {
        // Writes each event as a sign and an action, so presses and releases can be compared as
        // one list in order.
        chain.arrived.listen([this](const InputEvent& event) {
            sent.push_back((event.pressed ? "+" : "-") + event.action);
        });
        // The pad counts as visible only while the controls are shown.
        controls.show(true);
        // A phone of 2 units a point, the pad below the picture.
        pad.set_place({.pad = {0, 888, 780, 800}, .window = {780, 1688}, .point_scale = 2});
    }

    // Turns a point of the layout into window units: twice the points, and 888 further down, where
    // the pad begins. These numbers must match set_place above.
    InputEvent at(int finger, bool pressed, std::string_view group, double dx = 0, double dy = 0) {
        const PointF c = centre_of(layout, group);
        return InputEvent::touch(finger, pressed, (c.x + dx) * 2, (c.y + dy) * 2 + 888);
    }
    void press(int finger, std::string_view group, double dx = 0, double dy = 0) {
        pad.handle_event(at(finger, true, group, dx, dy));
    }
    void slide(int finger, std::string_view group, double dx = 0, double dy = 0) {
        InputEvent event = at(finger, true, group, dx, dy);
        event.kind = InputKind::TOUCH_MOVE;
        pad.handle_event(event);
    }
    // The place given here doesn't matter. The pad knows by the finger's number which button to
    // let go, even if that finger lay on a.
    void lift(int finger) { pad.handle_event(at(finger, false, "pad")); }

    // Empties the list as it returns it, so each expectation sees just what came since the last
    // one.
    std::vector<std::string> take() { return std::exchange(sent, {}); }

    InputChain chain;
    VellTouchLayout layout;
    TouchControls controls{chain, layout};
    Gen2TouchPad pad{controls};
    std::vector<std::string> sent;
};

TEST_F(TouchPadTest, FingersHoldAndSlide) {
    press(0, "pad", 0, -40);
    // Sliding back into the dead middle doesn't let go. UP stays held until the finger reaches
    // another direction, and then its release comes before the new press.
    slide(0, "pad"); // the dead middle
    EXPECT_THAT(take(), ElementsAre("+gen2_up"));
    slide(0, "pad", 40, 0);
    EXPECT_THAT(take(), ElementsAre("-gen2_up", "+gen2_right"));
    // Two fingers on one button make a single press, and lifting the first sends nothing because
    // the second still holds it.
    press(1, "a");
    press(2, "a", 5, 5);
    lift(1);
    EXPECT_THAT(take(), ElementsAre("+gen2_a"));
    lift(2);
    lift(0);
    EXPECT_THAT(take(), ElementsAre("-gen2_a", "-gen2_right"));

    // A finger that comes down beside the buttons presses nothing when it later slides onto one. A
    // mouse click at the same spot is left for others to handle, so handle_event returns false.
    press(3, "a", 0, 60); // beside everything
    slide(3, "a");
    InputEvent click = at(0, true, "a");
    click.kind = InputKind::MOUSE_BUTTON;
    click.code = 1;
    EXPECT_FALSE(pad.handle_event(click));
    EXPECT_THAT(take(), IsEmpty());
}

TEST_F(TouchPadTest, TheLatestPadTakesOver) {
    press(0, "a");
    take();
    {
        // A new pad takes the controls from the older one, which must let go of what its fingers
        // hold, or a would stay down. When the scope ends, the older pad is in charge again.
        Gen2TouchPad over(controls);
        EXPECT_THAT(take(), ElementsAre("-gen2_a"));
        EXPECT_TRUE(over.visible());
        EXPECT_FALSE(pad.visible());
        controls.show(false);
        EXPECT_FALSE(over.visible());
        // Edit mode shows the pad even while the controls are hidden, so it can be arranged then.
        over.set_edit_mode(true);
        EXPECT_TRUE(over.visible());
    }
    controls.show(true);
    EXPECT_TRUE(pad.visible());
    press(0, "b");
    // Hiding the controls with a finger still down also sends the release.
    controls.show(false);
    EXPECT_THAT(take(), ElementsAre("+gen2_b", "-gen2_b"));
}

TEST_F(TouchPadTest, EditModeDragsGroups) {
    pad.set_edit_mode(true);
    // Taken 10 points off its centre, and the slide below keeps that distance, so x remains 0.62.
    // Moving 100 of 400 points up takes 0.25 from y. The second finger must not disturb the drag.
    press(0, "start", 10, 0);
    press(1, "a");
    slide(1, "pad");
    slide(0, "start", 10, -100);
    EXPECT_NEAR(layout.anchor(UPRIGHT, "start").x, 0.62, 1e-9);
    EXPECT_NEAR(layout.anchor(UPRIGHT, "start").y, 0.88 - 0.25, 1e-9);
    lift(0);
    // The finger was lifted, so this move no longer drags anything.
    slide(0, "pad");
    EXPECT_NEAR(layout.anchor(UPRIGHT, "start").x, 0.62, 1e-9);
    EXPECT_THAT(sent, IsEmpty());
    EXPECT_EQ(pad.shapes().size(), 2U + 4 + 4 + 5);
}

TEST_F(TouchPadTest, LeavesCoveredEdgesFree) {
    // The bands are measured from the window's edges in window units. On the left 20 units take 10
    // points and at the bottom 60 take 30. The top band ends at 100, well above the pad's start at
    // 888, and takes nothing.
    pad.set_place({.pad = {0, 888, 780, 800},
                   .window = {780, 1688},
                   .left = 20,
                   .top = 100,
                   .bottom = 60,
                   .point_scale = 2});
    EXPECT_EQ(pad.area(), (RectF{10, 0, 380, 370}));
    // The bottom band is taller than the pad's 800 units, so the whole pad is used. No scale is
    // given here, and the area keeps the window's numbers.
    pad.set_place({.pad = {0, 888, 780, 800}, .window = {780, 1688}, .bottom = 900});
    EXPECT_EQ(pad.area(), (RectF{0, 0, 780, 800})) << "bands that leave nothing are ignored";
    // With no place at all there is nothing to draw.
    pad.set_place({});
    EXPECT_THAT(pad.shapes(), IsEmpty());
}

} // namespace
} // namespace tavrel
