/*
 * Checks the rules behind the launcher's settings without showing a page: rows that read and write
 * Gen2Options, the sentence that sums up the quirks, and the editor that binds inputs to controls.
 * The row tests follow a pick into the dictionary that options are stored as. The editor tests
 * call capture(), feed events by hand and read the bindings and the prompt, whose wording has to
 * match exactly.
 */
#include <gtest/gtest.h>

#include "game/core/json.h"
#include "game/input/input_actions.h"
#include "game/input/input_hardware.h"
#include "game/launcher/settings/binding_editor.h"
#include "game/launcher/settings/rules_snapshot.h"
#include "game/launcher/settings/setting_rows.h"
#include "test_game/test_services.h"
#include "tests/input/fake_hardware.h"

namespace tavrel {
namespace {

using Kind = SettingEntry::Kind;

// Returns the first row with this label, so a label used twice would hide the later row. The
// reference leads into what setting_sections() returns, which has to outlive the call.
const SettingEntry& entry(std::string_view label) {
    for (const SettingSection& section : setting_sections()) {
        for (const SettingEntry& entry : section.entries) {
            if (entry.text == label) {
                return entry;
            }
        }
    }
    throw std::invalid_argument(std::string(label));
}

// The pick is an index into the row's choices, while the stored text is the JSON that comes of it,
// quotes included. The two can differ: pick 3 of Frame rate is stored as 120, pick 0 of Screen as
// false.
TEST(SettingRows, EditTheirFields) {
    struct Case {
        const char *label, *shown; ///< with default settings
        int pick;
        const char *key, *stored;
    };
    for (const Case& c : {
             Case{"Theme", "Light", 1, "ui_theme", "\"dark\""},
             Case{"Controller letters", "Auto", 2, "pad_layout", "\"dromally\""},
             Case{"Music volume", "7", 10, "music_volume", "10"},
             Case{"Window", "Windowed", 2, "video_mode", "\"borderless\""},
             Case{"Screen", "Fill", 0, "screen_fill", "false"},
             Case{"Frame rate", "Display", 3, "max_fps", "120"},
             Case{"On-screen buttons", "Automatic", 2, "touch_mode", "\"never\""},
             Case{"Text speed", "Mid", 0, "text_speed", "0"},
             Case{"Battle scene", "On", 0, "battle_scene", "false"},
             Case{"Battle style", "Shift", 1, "battle_style_set", "true"},
             Case{"Text frame", "Type 1", 7, "textbox_frame", "7"},
             Case{"Print", "Normal", 4, "printer_brightness", "4"},
         }) {
        Gen2Options options;
        const SettingEntry& row = entry(c.label);
        EXPECT_EQ(row.choices.at(row.get(options)), c.shown) << c.label;
        row.set(options, c.pick);
        EXPECT_EQ(row.get(options), c.pick) << c.label;
        EXPECT_EQ(write_json(options.to_dict().at(c.key)), c.stored) << c.label;
    }
}

TEST(SettingRows, OfferOnlyWhatSettingsMayHold) {
    for (const SettingSection& section : setting_sections()) {
        for (const SettingEntry& row : section.entries) {
            for (int i = 0; row.set && i < std::ssize(row.choices); ++i) {
                Gen2Options options;
                row.set(options, i);
                // Goes through to_dict() and parse() and back; a choice that parse() did not
                // accept would come back as another index.
                EXPECT_EQ(row.get(Gen2Options::parse(options.to_dict())), i) << row.text;
            }
        }
    }
}

// The name follows from the flags as they stand: with the one default quirk turned off, no bug is
// left and the summary says Qol, though set_mode() was not called.
TEST(RulesSnapshot, NamesTheModeThatTheQuirksAmountTo) {
    Gen2Rules rules;
    EXPECT_EQ(rules_snapshot(rules).summary,
              "Current: what this port ships. 1 of 5 bugs reproduced.");
    rules.set_flag(Quirk::METAL_POWDER_OVERFLOW, false);
    EXPECT_EQ(rules_snapshot(rules).summary,
              "Qol: every one of them corrected. 0 of 5 bugs reproduced.");
    EXPECT_EQ(rules_snapshot(rules).back, "Back to Current");
    // Without this the quirk turned off above would stay off, and the count below would be 1
    // instead of 2.
    rules.clear_flags();
    rules.set_flag(Quirk::BELLY_DRUM_BOOSTS_BELOW_HALF_HP, true);
    EXPECT_EQ(rules_snapshot(rules).summary, "Custom: your own picks. 2 of 5 bugs reproduced.");
    rules.set_mode(Gen2Rules::MODE_VANILLA);
    EXPECT_EQ(rules_snapshot(rules).summary,
              "Vanilla: every one of them reproduced, cartridge for cartridge. 5 of 5 bugs "
              "reproduced.");
}

// The order of the members matters: labels is built from hardware and folder, and editor from
// options and labels, so each has to stand below what it uses.
struct Bench {
    TemporaryFolder folder;
    FakeHardware hardware;
    InputLabels labels{hardware, folder.folders()};
    Gen2Options options;
    BindingEditor editor;

    explicit Bench(Control control, std::vector<Control> all = {})
        : editor(options, labels, std::move(control), std::move(all)) {}

    // Sends a press and its release, since the release is what binds. The event is a copy, so the
    // caller's keeps its state; capture() has to come first.
    void tap(InputEvent event) {
        editor.handle_event(event);
        event.pressed = false;
        editor.handle_event(event);
    }
};

const Control BUTTON_B{.button = Button::B, .title = "B"};

TEST(BindingEditor, BindsOnRelease) {
    Bench bench(BUTTON_B);
    const std::size_t before = bench.editor.bindings().size();
    bench.editor.capture();
    EXPECT_FALSE(bench.editor.handle_event(InputEvent::touch(0, true, 5, 5)));
    EXPECT_TRUE(bench.editor.handle_event(InputEvent::key(keys::ENTER, false)))
        << "whatever pressed the button that began this";
    // A release marked as lost drops the key without binding it, and the capture waits for another
    // input.
    InputEvent alt = InputEvent::key(keys::LEFT_ALT, true);
    bench.editor.handle_event(alt);
    alt.pressed = false;
    alt.lost = true;
    bench.editor.handle_event(alt);
    EXPECT_TRUE(bench.editor.capturing()) << "that was for another program";
    EXPECT_TRUE(bench.editor.handle_event(InputEvent::key(keys::P, true)));
    EXPECT_TRUE(bench.editor.handle_event(InputEvent::key(keys::P, true, true)));
    // Q was not pressed during the capture, so its release is swallowed but neither binds Q nor
    // finishes P.
    EXPECT_TRUE(bench.editor.handle_event(InputEvent::key(keys::Q, false)));
    EXPECT_EQ(bench.editor.bindings().size(), before);
    bench.editor.handle_event(InputEvent::key(keys::P, false));
    EXPECT_EQ(bench.editor.bindings().back(), (Binding{BindingKind::KEY, keys::P, 0}));
    EXPECT_FALSE(bench.editor.capturing());
    EXPECT_FALSE(bench.editor.handle_event(InputEvent::key(keys::P, true)));
}

// The stick goes to -0.5, swings across to 0.9 and comes to 0.4, which already counts as let go.
// The binding keeps -1, the side it went to first, so a stick that overshoots does not bind the
// opposite way.
TEST(BindingEditor, TakesTheFirstWayOfAStick) {
    Bench bench(BUTTON_B);
    bench.editor.capture();
    bench.editor.handle_event(InputEvent::pad_axis(PadAxis::RIGHT_X, -0.3));
    bench.editor.handle_event(InputEvent::pad_axis(PadAxis::RIGHT_X, -0.5));
    bench.editor.handle_event(InputEvent::pad_axis(PadAxis::RIGHT_X, 0.9));
    bench.editor.handle_event(InputEvent::pad_axis(PadAxis::RIGHT_X, 0, 0, 1));
    EXPECT_TRUE(bench.editor.capturing()) << "another pad's stick";
    bench.editor.handle_event(InputEvent::pad_axis(PadAxis::RIGHT_X, 0.4));
    EXPECT_EQ(bench.editor.bindings().back(),
              (Binding{BindingKind::PAD_AXIS, static_cast<int>(PadAxis::RIGHT_X), -1}));
}

TEST(BindingEditor, GivesUpWhenAnInputIsHeld) {
    Bench bench(BUTTON_B);
    const Bindings before = bench.editor.bindings();
    bench.editor.capture();
    EXPECT_FALSE(bench.editor.holding()) << "nothing is pressed";
    bench.editor.handle_event(InputEvent::key(keys::P, true));
    EXPECT_TRUE(bench.editor.holding());
    bench.editor.give_up();
    bench.editor.handle_event(InputEvent::key(keys::P, false));
    EXPECT_EQ(bench.editor.bindings(), before);
}

// Two buttons may share a binding, so B gains A's and A keeps it. B's own one is refused the
// second time, which leaves the count at before + 1.
TEST(BindingEditor, TellsWhereElseABindingIs) {
    Bench bench(BUTTON_B);
    const Binding of_a = bench.options.controls[Button::A].front();
    const Binding own = bench.editor.bindings().front();
    const std::size_t before = bench.editor.bindings().size();

    bench.editor.capture();
    bench.tap(VellInputActions::to_event(of_a));
    EXPECT_EQ(bench.editor.prompt(), "Also on A.");
    EXPECT_EQ(bench.editor.bindings().back(), of_a);
    EXPECT_EQ(bench.options.controls[Button::A].front(), of_a) << "it stays there too";

    bench.editor.capture();
    bench.tap(VellInputActions::to_event(own));
    EXPECT_EQ(bench.editor.prompt(), bench.labels.describe(own) + " is already on B.");
    EXPECT_EQ(bench.editor.bindings().size(), before + 1);
}

// Between a button and a mod's control the button wins both ways: it takes J from LAMP, but LAMP
// cannot take Z from A and keeps J.
TEST(BindingEditor, TellsWhoLosesAKeyToAButton) {
    const Binding j{BindingKind::KEY, keys::J, 0}, z{BindingKind::KEY, keys::Z, 0};
    const Control lamp{.mod_action = "mod_lamp_light", .title = "LAMP", .defaults = {j}};
    Bench button(BUTTON_B, {BUTTON_B, lamp});
    button.editor.capture();
    button.tap(VellInputActions::to_event(j));
    EXPECT_EQ(button.editor.prompt(), "Taken from LAMP.");

    Bench mod(lamp, {BUTTON_B, lamp});
    mod.editor.capture();
    mod.tap(VellInputActions::to_event(z));
    EXPECT_EQ(mod.editor.prompt(), mod.labels.describe(z) + " stays with A alone.");
    EXPECT_EQ(mod.editor.bindings(), Bindings{j});
}

TEST(BindingEditor, KeepsListsWithinTheirLimits) {
    Bench button(BUTTON_B);
    // Ends when can_add() turns false, so the taps have to add keys that the list lacks.
    for (int key = keys::F1; button.editor.can_add(); ++key) {
        button.editor.capture();
        button.tap(InputEvent::key(key, true));
    }
    EXPECT_EQ(button.editor.bindings().size(), VellInputActions::MAX_BINDINGS);
    button.editor.capture();
    EXPECT_FALSE(button.editor.capturing());
    // Removing the last binding of a button is refused. Nine tries reach that point as long as
    // MAX_BINDINGS is at most 10.
    for (int i = 0; i < 9; ++i) {
        button.editor.remove(0);
    }
    EXPECT_EQ(button.editor.bindings().size(), 1U);

    const Bindings registered = {{BindingKind::KEY, keys::M, 0}};
    Bench mod({.mod_action = "mod_map_open", .title = "Open the map", .defaults = registered});
    // Building the editor has stored the registered defaults in the options. Unlike a button, a
    // mod's control may lose its last binding.
    EXPECT_EQ(mod.options.mod_controls["mod_map_open"], registered);
    mod.editor.remove(0);
    EXPECT_EQ(describe_bindings(mod.labels, mod.editor.bindings()), "Unbound");
}

TEST(Controls, AreDescribedKeysFirst) {
    Bench bench(BUTTON_B);
    const std::vector<Control> controls = list_controls(ModHooks());
    EXPECT_EQ(describe_bindings(bench.labels, bindings_of(bench.options, controls[0])),
              "Up, W   Pad: D-pad up, Left stick up");
}

// is_default() holds although a mod's button is still listed, so it leaves that list out of
// account. The list and touch_mode outlive the reset.
TEST(Controls, AreResetButForWhetherTheyAreShown) {
    Gen2Options options;
    options.controls[Button::A].clear();
    options.mod_controls["mod_map_open"] = {};
    options.touch_mode = Gen2Options::TOUCH_ALWAYS;
    options.touch_layout.scale = 1.5;
    options.touch_layout.mod_buttons_shown = true;
    options.touch_layout.mod_buttons = {{"mod_map_open", "Map"}};
    reset_controls(options);
    EXPECT_TRUE(VellInputActions::is_default(options.controls));
    EXPECT_TRUE(options.mod_controls.empty());
    EXPECT_TRUE(options.touch_layout.is_default());
    EXPECT_EQ(options.touch_layout.mod_buttons.size(), 1U);
    EXPECT_EQ(options.touch_mode, Gen2Options::TOUCH_ALWAYS);
}

} // namespace
} // namespace tavrel
