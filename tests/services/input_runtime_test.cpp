/*
 * Drives a Gen2InputRuntime with fake hardware and with events dispatched straight into an input
 * chain, then checks what comes out: the device in use, the notes a screen takes, signals, options
 * and actions. Each test builds its own runtime from the fixture's members, so it can set up
 * hardware, options or mod controls first. The chain is shared by the runtime and the handlers a
 * test attaches, which is how a test sees what gets through.
 */
#include "services/input_runtime.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/input/vell_button.h"
#include "tests/input/fake_hardware.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

struct ModsWithActions : ModHooks {
    // Reads the list at each call, so a test can change it under a living runtime and have it
    // asked for again with install_mod_actions.
    List actions() const override { return controls; }
    List controls;
};

struct InputRuntimeTest : testing::Test {
    // Declared before the store that is built from it. Members are destroyed in reverse, so the
    // folder also outlives the store.
    TemporaryFolder folder;
    Gen2OptionsStore settings{folder.folders()};
    // Refers into the store that the runtime is given, so a change made here needs no copying
    // back.
    Gen2Options& options = settings.current();
    InputChain chain;
    FakeHardware hardware;
    ModsWithActions mods;
    Log log;
};

TEST_F(InputRuntimeTest, FollowsTheDeviceInUse) {
    // Set before the runtime exists, because TOUCH is expected before the first event comes in.
    hardware.touchscreen = hardware.handheld = true;
    Gen2InputRuntime runtime(chain, hardware, settings, mods, log);
    EXPECT_EQ(runtime.device(), DeviceKind::TOUCH);
    std::vector<bool> shown;
    runtime.touch().touch_controls_changed.listen([&](bool now) { shown.push_back(now); });
    EXPECT_TRUE(runtime.touch().touch_controls_shown());
    chain.dispatch(InputEvent::key(keys::Z, true)); // phones make keys up
    EXPECT_EQ(runtime.device(), DeviceKind::TOUCH);
    chain.dispatch(InputEvent::pad_button(PadButton::A, true));
    EXPECT_EQ(runtime.device(), DeviceKind::GAMEPAD);
    // The pad press hid the controls (false) and this touch brings them back (true). The key press
    // before them must add no entry.
    chain.dispatch(InputEvent::touch(0, true, 1, 1));
    EXPECT_THAT(shown, ElementsAre(false, true));
}

TEST_F(InputRuntimeTest, GivesTheScreenItsButtons) {
    // Writes + for a press, - for a release and a plain word for input that is no button, so one
    // list shows both what arrived and in which order.
    struct NotingScreen : Screen {
        explicit NotingScreen(std::vector<std::string>& notes) : notes_(notes) {}
        void advance_frame() override {}
        ScreenFrame frame(Size area) override { return {area.width, area.height}; }
        bool handle_button(Button button) override {
            notes_.push_back("+" + std::string(VellButton::label(button)));
            return true;
        }
        void release_button(Button button) override {
            notes_.push_back("-" + std::string(VellButton::label(button)));
        }
        bool handle_input(const InputEvent& event) override {
            notes_.push_back(event.pressed ? "other" : "other ends");
            return true;
        }
        // A reference, since the app owns the screen while the test reads the notes from outside.
        std::vector<std::string>& notes_;
    };
    Gen2InputRuntime runtime(chain, hardware, settings, mods, log);
    DeferredCalls deferred;
    App app(deferred);
    std::vector<std::string> notes;
    app.change_screen([&] { return std::make_unique<NotingScreen>(notes); });
    const Connection buttons = runtime.lead_to(app);
    chain.dispatch(InputEvent::key(keys::X, true));
    // A key that repeats while held gives no second +B.
    chain.dispatch(InputEvent::key(keys::X, true, true));
    chain.dispatch(InputEvent::key(keys::X, false));
    chain.dispatch(InputEvent::pad_axis(PadAxis::LEFT_X, -1, 0));
    // The stick jumps from -1 to 1 in a single event, which has to release Left before it presses
    // Right.
    chain.dispatch(InputEvent::pad_axis(PadAxis::LEFT_X, 1, -1));
    chain.dispatch(InputEvent::key(keys::F5, true));
    EXPECT_THAT(notes, ElementsAre("+B", "-B", "+Left", "-Left", "+Right", "other"));
}

TEST_F(InputRuntimeTest, ATouchPressPassesThroughTheWholeChain) {
    Gen2InputRuntime runtime(chain, hardware, settings, mods, log);
    std::vector<Button> pressed;
    const Connection screen = chain.attach(InputStage::SCREEN, [&](const InputEvent& event) {
        pressed.push_back(VellButton::pressed_in(runtime.actions(), event));
        return true;
    });
    // The stalled gate holds the press back, so the screen sees nothing until the runtime is
    // advanced.
    runtime.gate().stall(2);
    runtime.touch().send_action("gen2_a", true);
    EXPECT_TRUE(pressed.empty());
    runtime.advance(1);
    EXPECT_THAT(pressed, ElementsAre(Button::A));
    EXPECT_TRUE(runtime.gate().text_accelerating());
    // Acceleration ends with the release itself, without another advance.
    runtime.touch().send_action("gen2_a", false);
    EXPECT_FALSE(runtime.gate().text_accelerating());
}

TEST_F(InputRuntimeTest, GivesBackTouchControlsThatWereTurnedOff) {
    Gen2InputRuntime runtime(chain, hardware, settings, mods, log);
    EXPECT_FALSE(runtime.reveal_touch_controls());
    options.touch_mode = "never";
    runtime.apply_options();
    EXPECT_TRUE(runtime.reveal_touch_controls());
    EXPECT_TRUE(runtime.touch().touch_controls_shown());
    // A second store over the same folders reads what was written there, so this shows that the
    // new mode was saved and not just changed in memory.
    EXPECT_EQ(Gen2OptionsStore(folder.folders()).current().touch_mode, "auto");
}

TEST_F(InputRuntimeTest, TellsOfPadsOfKeysAndOfTheWayBack) {
    Gen2InputRuntime runtime(chain, hardware, settings, mods, log);
    int schemes = 0, backs = 0;
    runtime.scheme_changed.listen([&] { ++schemes; });
    runtime.back_requested.listen([&] { ++backs; });
    hardware.pads_changed();
    options.pad_layout = "xbox";
    // The two calls raise scheme_changed once between them: it takes another layout, not just the
    // call.
    hardware.pads_changed();
    EXPECT_EQ(schemes, 1);
    hardware.keys_changed();
    EXPECT_EQ(schemes, 2);
    chain.dispatch({.kind = InputKind::BACK, .pressed = true});
    // Neither the repeat nor the release that follows asks to go back again.
    chain.dispatch({.kind = InputKind::BACK, .pressed = true, .repeat = true});
    chain.dispatch({.kind = InputKind::BACK});
    EXPECT_EQ(backs, 1);
}

TEST_F(InputRuntimeTest, GivesModControlsTheirTouchButtons) {
    int warnings = 0;
    log.add_sink(
        [&](LogLevel level, const std::string&) { warnings += level == LogLevel::WARNING; });
    const auto control = [](const char* id, const char* label) {
        return Record{{"id", id}, {"key", "go"}, {"name", "mod_a_go"}, {"label", label}};
    };
    // Both controls claim the action mod_a_go. The first keeps it with its label GO, and the
    // second costs one warning and gets no button.
    mods.controls = {control("a", "GO"), control("b", "STOP")};
    Gen2InputRuntime runtime(chain, hardware, settings, mods, log);
    EXPECT_THAT(options.touch_layout.mod_buttons,
                ElementsAre(VellTouchLayout::ModButton{"mod_a_go", "GO"}));
    EXPECT_EQ(warnings, 1);
    mods.controls.clear();
    // Installing an empty list has to take away the button in the layout as well as the action.
    runtime.install_mod_actions();
    EXPECT_TRUE(options.touch_layout.mod_buttons.empty());
    EXPECT_FALSE(runtime.actions().has("mod_a_go"));
}

} // namespace
} // namespace tavrel
