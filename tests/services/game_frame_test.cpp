/*
 * Checks how a window is shared between the game's screen and the touch pad, and when the pad
 * comes back. A table tests the split as plain arithmetic. The other tests send touches through
 * the input chain and look at the drawn picture or at the actions that come out. The window may be
 * measured in other units than the picture, so sizes have to be converted between the two.
 */
#include "services/game_frame.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/render/host/handheld_screen.h"
#include "services/input_runtime.h"
#include "test_game/test_services.h"
#include "tests/input/fake_hardware.h"

namespace tavrel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(GameFrame, SharesAnUprightWindow) {
    struct Case {
        Size window;
        bool controls, expanded;
        RectF screen, pad;
        int notch = 0;
    };
    // 960 by 864 is six times 160 by 144, centred with 60 on each side, and the pad gets the other
    // 1056. A notch of 90 moves both down. With 300, six times would leave the pad just 756, and
    // the picture drops to five times. Expanded, the screen takes the full width and ignores the
    // notch. Without controls, or in a window that is not upright, both areas are the whole
    // window.
    for (const Case& c : {
             Case{{1080, 1920}, true, false, {60, 0, 960, 864}, {0, 864, 1080, 1056}},
             Case{{1080, 1920}, true, true, {0, 0, 1080, 1075}, {0, 1075, 1080, 845}},
             Case{{1080, 1920}, false, false, {0, 0, 1080, 1920}, {0, 0, 1080, 1920}},
             Case{{1000, 1000}, true, false, {0, 0, 1000, 1000}, {0, 0, 1000, 1000}},
             Case{{1080, 1920}, true, false, {60, 90, 960, 864}, {0, 954, 1080, 966}, 90},
             Case{{1080, 1920}, true, false, {140, 300, 800, 720}, {0, 1020, 1080, 900}, 300},
             Case{{1080, 1920}, true, true, {0, 0, 1080, 1075}, {0, 1075, 1080, 845}, 90},
             Case{{1920, 1080}, true, false, {0, 0, 1920, 1080}, {0, 0, 1920, 1080}, 90},
         }) {
        const Gen2GameFrame::Areas areas =
            Gen2GameFrame::split(c.window, c.controls, c.expanded, c.notch);
        EXPECT_EQ(areas.screen, c.screen);
        EXPECT_EQ(areas.controls, c.pad);
    }
}

// Fills its picture with one colour, so that a single pixel tells whether a point lies on the
// screen or beside it.
struct RedScreen : HandheldScreen {
    using HandheldScreen::HandheldScreen;
    void advance_frame() override {}
    void show(ScreenHost& host) override { host.display_field({1, 0, 0, 1}); }
};

TEST(GameFrame, MakesRoomForThePadThatTapsBringBack) {
    TestServices parts;
    parts.options.touch_mode = Gen2Options::TOUCH_NEVER;
    parts.options.screen_fill = false;
    FakeHardware hardware;
    hardware.touchscreen = hardware.handheld = true;
    Gen2InputRuntime input(parts.chain, hardware, parts.settings, parts.mods, parts.log);
    App app(parts.deferred);
    app.change_screen([&] { return std::make_unique<RedScreen>(parts.options); });
    Gen2GameFrame frame(app, input, parts.chain, parts.options);
    Gen2TouchPad::Place window;
    // The picture below is 400 by 800 pixels, so one unit of the window is two pixels.
    window.window = {200, 400};
    frame.set_window(window);

    constexpr Pixel RED{255, 0, 0, 255}, BLACK_PIXEL{0, 0, 0, 255};
    const Size pixels{400, 800};
    EXPECT_EQ(flatten(frame.frame(pixels)).at(200, 400), RED) << "in the window's middle";
    for (int i = 0; i < 3; ++i) {
        frame.advance(0.1);
        parts.chain.dispatch(InputEvent::touch(0, true, 50, 50));
        parts.chain.dispatch(InputEvent::touch(0, false, 50, 50));
    }
    EXPECT_TRUE(frame.pad().visible());
    const Picture shown = flatten(frame.frame(pixels));
    EXPECT_EQ(shown.width, 400);
    // The screen is now 320 by 288 pixels, twice 160 by 144. It starts at (400 - 320) / 2 = 40 and
    // ends at column 359 and row 287.
    EXPECT_EQ(shown.at(40, 0), RED);
    EXPECT_EQ(shown.at(39, 0), BLACK_PIXEL);
    EXPECT_EQ(shown.at(359, 287), RED);
    EXPECT_EQ(shown.at(200, 288), BLACK_PIXEL);
    EXPECT_EQ(frame.pad().area().height, 400 - 144) << "in the window's units";

    // Given in the window's units: 20 of them are 40 pixels, so the first red row is 40.
    window.top = 20;
    frame.set_window(window);
    const Picture below = flatten(frame.frame(pixels));
    EXPECT_EQ(below.at(200, 39), BLACK_PIXEL) << "the notch";
    EXPECT_EQ(below.at(200, 40), RED);
}

class GameFrameInput : public testing::Test {
protected:
    // The members declared below are all built before this body runs. The listener keeps just the
    // ACTION events, with + for a press and - for a release.
    GameFrameInput() {
        frame.set_window({.window = {400, 800}});
        frame.frame({400, 800});
        parts.chain.arrived.listen([this](const InputEvent& event) {
            if (event.kind == InputKind::ACTION) {
                sent.push_back((event.pressed ? "+" : "-") + event.action);
            }
        });
    }
    // The group's rectangle is measured from the pad's corner. Adding the pad's origin gives a
    // point in the window, which is what a touch event carries.
    PointF middle_of(std::string_view group) {
        const RectF area = frame.pad().area();
        const RectF pad = frame.pad().place().pad;
        const PointF at =
            frame.pad().layout().group_rect(group, area, Orientation::PORTRAIT).centre();
        return {pad.x + at.x, pad.y + at.y};
    }
    // Empties the list as well, so each check sees just what came since the last one.
    std::vector<std::string> take() { return std::exchange(sent, {}); }

    // The order of the members matters: input is built from parts and hardware, and frame from app
    // and input.
    TestServices parts;
    FakeHardware hardware;
    Gen2InputRuntime input{parts.chain, hardware, parts.settings, parts.mods, parts.log};
    App app{parts.deferred};
    Gen2GameFrame frame{app, input, parts.chain, parts.options};
    std::vector<std::string> sent;
};

TEST_F(GameFrameInput, ATouchThatBringsTheButtonsPressesNone) {
    const auto tap = [&](PointF at) {
        parts.chain.dispatch(InputEvent::touch(0, true, at.x, at.y));
        parts.chain.dispatch(InputEvent::touch(0, false, at.x, at.y));
    };
    tap({1, 1});
    const PointF button = middle_of("a");
    for (const std::string_view mode : {Gen2Options::TOUCH_AUTO, Gen2Options::TOUCH_NEVER}) {
        SCOPED_TRACE(mode);
        frame.advance(1);
        parts.options.touch_mode = mode;
        input.apply_options();
        parts.chain.dispatch(InputEvent::pad_button(PadButton::A, true));
        parts.chain.dispatch(InputEvent::pad_button(PadButton::A, false));
        ASSERT_FALSE(frame.pad().visible());
        // One tap is enough in the automatic mode, while the other asks for the whole gesture.
        for (int taps = mode == Gen2Options::TOUCH_AUTO ? 1 : VellTapGesture::TAPS; taps > 0;
             --taps) {
            tap(button);
        }
        // Covers the controller's button as well as the taps, since nothing has been taken in
        // between.
        EXPECT_THAT(take(), IsEmpty());
        EXPECT_TRUE(frame.pad().visible());
        EXPECT_EQ(middle_of("a"), button) << "already where the next picture shows it";
        tap(button);
        EXPECT_THAT(take(), ElementsAre("+gen2_a", "-gen2_a"));
    }
}

} // namespace
} // namespace tavrel
