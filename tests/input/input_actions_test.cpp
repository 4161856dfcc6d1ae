/*
 * Follows input from raw events to game buttons, through stored bindings, and on to the labels
 * shown to the user. Most tests install a ControlScheme into an ActionMap and then ask VellButton
 * or InputLabels about it. Whether a button is held is state of the map, which changes as follow
 * is given events; questions about a single event can be asked without that. Further tests cover
 * the repair of stored settings, the actions that mods add beside the game's own, and the evidence
 * an event gives of the device in use.
 */
#include "game/input/input_actions.h"

#include <gtest/gtest.h>

#include "game/core/files/files.h"
#include "game/core/files/folders.h"
#include "game/input/action_map.h"
#include "game/input/input_labels.h"
#include "game/input/vell_button.h"
#include "tests/input/fake_hardware.h"

namespace tavrel {
namespace {

using namespace VellInputActions;

// The sign is 0 because a key has no direction; an axis binding uses 1 or -1 there.
Binding key(int code) {
    return {BindingKind::KEY, code, 0};
}

TEST(Buttons, ReadEventsThroughTheBindings) {
    ActionMap actions;
    ControlScheme scheme = defaults();
    // Z already presses A, so this makes it a shared key. Pressing it must then report A and not
    // START.
    scheme[Button::START].push_back(key(keys::Z));
    install(actions, scheme);
    struct Case {
        const char* what;
        InputEvent event;
        // The three answers differ on purpose. A keyboard's repeat still gives a direction but no
        // press, and the interface's own left action gives a direction without being a game
        // button. A stick thrown from -1 to 1 answers all three at once: RIGHT is pressed and LEFT
        // released.
        Button pressed, direction, released;
    };
    const Button none = Button::NONE;
    // For a stick both the new value and the one before count. Going from -0.4 to -0.5 crosses the
    // threshold, which includes one half itself; from -0.5 to -0.9 nothing new happens, and from
    // -0.9 to -0.4 the button is let go.
    const Case cases[] = {
        {"a key", InputEvent::key(keys::S, true), Button::DOWN, Button::DOWN, none},
        {"the keyboard's repeat", InputEvent::key(keys::S, true, true), none, Button::DOWN, none},
        {"a shared key presses the lowest", InputEvent::key(keys::Z, true), Button::A, none, none},
        {"letting go", InputEvent::key(keys::X, false), none, none, Button::B},
        {"a stick past half way", InputEvent::pad_axis(PadAxis::LEFT_Y, -0.5, -0.4), Button::UP,
         Button::UP, none},
        {"a stick moving on", InputEvent::pad_axis(PadAxis::LEFT_Y, -0.9, -0.5), none, none, none},
        {"a stick coming back", InputEvent::pad_axis(PadAxis::LEFT_Y, -0.4, -0.9), none, none,
         Button::UP},
        {"a stick thrown over", InputEvent::pad_axis(PadAxis::LEFT_X, 1, -1), Button::RIGHT,
         Button::RIGHT, Button::LEFT},
        {"a synthetic press", InputEvent::of_action("gen2_select", true), Button::SELECT, none,
         none},
        {"the interface's own action", InputEvent::of_action("interface_left", true), none,
         Button::LEFT, none},
        {"an unbound key", InputEvent::key(keys::F5, true), none, none, none},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        EXPECT_EQ(VellButton::pressed_in(actions, c.event), c.pressed);
        EXPECT_EQ(VellButton::direction_in(actions, c.event), c.direction);
        EXPECT_EQ(VellButton::released_in(actions, c.event), c.released);
    }
    // A value that names no button must give an empty action and count as not held. A diagonal
    // vector likewise has no single button to answer with.
    const auto beyond = static_cast<Button>(9);
    EXPECT_EQ(VellButton::action(beyond), "");
    EXPECT_FALSE(VellButton::held(actions, beyond));
    EXPECT_EQ(VellButton::from_vector({1, 1}), none);
}

// A button counts as released when the last of its holders lets go, not the first.
TEST(Buttons, AreHeldWhileAnyDeviceHoldsThem) {
    ActionMap actions;
    install(actions, defaults());
    // The map takes in the event before the question is asked, so the answer reflects what is
    // still held after it.
    const auto follow = [&](const InputEvent& event) {
        actions.follow(event);
        return VellButton::released_in(actions, event);
    };
    // Three sources now hold A: a key, a pad button and a synthetic action. Letting go of the
    // first two reports nothing, and the third reports A.
    follow(InputEvent::key(keys::Z, true));
    follow(InputEvent::pad_button(PadButton::A, true, 1));
    follow(InputEvent::of_action("gen2_a", true));
    EXPECT_EQ(follow(InputEvent::key(keys::Z, false)), Button::NONE);
    EXPECT_EQ(follow(InputEvent::pad_button(PadButton::A, false, 1)), Button::NONE);
    EXPECT_TRUE(VellButton::held(actions, Button::A));
    EXPECT_EQ(follow(InputEvent::of_action("gen2_a", false)), Button::A);
    EXPECT_FALSE(VellButton::held(actions, Button::A));

    // The same holds for a key and a stick that both mean UP: the release is told when the stick
    // returns to 0, not when the key goes up.
    follow(InputEvent::key(keys::UP, true));
    follow(InputEvent::pad_axis(PadAxis::LEFT_Y, -0.9));
    EXPECT_EQ(follow(InputEvent::key(keys::UP, false)), Button::NONE) << "the stick is still up";
    EXPECT_EQ(follow(InputEvent::pad_axis(PadAxis::LEFT_Y, 0, -0.9)), Button::UP);
}

// Each default has to survive the ways a binding travels: into an event and back, and into its
// stored form and back. Each must also belong to one button alone, or button_bound_to and
// conflicts would give another answer.
TEST(Bindings, EveryDefaultReadsBackFromItsEvent) {
    for (const auto& [button, bindings] : defaults()) {
        for (const Binding& binding : bindings) {
            EXPECT_EQ(from_event(to_event(binding)), binding);
            EXPECT_EQ(sanitize_binding(to_list({binding})[0]), binding);
            EXPECT_EQ(button_bound_to(defaults(), binding), button);
            EXPECT_TRUE(conflicts(defaults(), binding, button).empty());
        }
    }
    // A stick short of half way and the key code for none yield no binding at all, so neither can
    // be recorded by accident.
    EXPECT_FALSE(from_event(InputEvent::pad_axis(PadAxis::LEFT_Y, -0.4)));
    EXPECT_FALSE(from_event(InputEvent::key(keys::NONE, true)));
    ControlScheme reordered = defaults();
    EXPECT_TRUE(is_default(reordered));
    // The same bindings in another order are no longer the default, since the first one is what a
    // badge shows. This needs at least two bindings for A.
    std::swap(reordered[Button::A][0], reordered[Button::A][1]);
    EXPECT_FALSE(is_default(reordered));
}

// Each row is either mended or dropped. A fraction is cut off, so 29.7 becomes 29, and a key loses
// its sign. An axis sign is reduced to its direction: -7 becomes -1, and 0 counts as 1. Codes may
// also be names, but the kind must match in case. Pad buttons end at 20 and axes run from 0 to 5;
// beyond that nothing is bound.
TEST(Bindings, StoredRowsAreMadeSound) {
    const struct {
        const char* stored;
        std::optional<Binding> binding;
    } rows[] = {
        {R"({"kind": "key", "code": 29.7, "sign": -1})", key(29)},
        {R"({"kind": "key", "code": 0})", {}},
        {R"({"kind": "key", "code": "j"})", key(13)},
        {R"({"kind": "key", "code": "any"})", {}},
        {R"({"kind": "Key", "code": 5})", {}},
        {R"({"kind": "pad_button", "code": 20})", Binding{BindingKind::PAD_BUTTON, 20, 0}},
        {R"({"kind": "pad_button", "code": 21})", {}},
        {R"({"kind": "pad_button", "code": "A"})", Binding{BindingKind::PAD_BUTTON, 0, 0}},
        {R"({"kind": "pad_button", "code": "W"})", {}},
        {R"({"kind": "pad_axis", "code": "right_trigger"})", Binding{BindingKind::PAD_AXIS, 5, 1}},
        {R"({"kind": "pad_axis", "code": 5, "sign": 0})", Binding{BindingKind::PAD_AXIS, 5, 1}},
        {R"({"kind": "pad_axis", "code": 0, "sign": -7})", Binding{BindingKind::PAD_AXIS, 0, -1}},
        {R"({"kind": "pad_axis", "code": 6})", {}},
        {R"({"kind": "pad_axis", "code": -1})", {}},
        {"[1]", {}},
    };
    for (const auto& row : rows) {
        EXPECT_EQ(sanitize_binding(*parse_json(row.stored)), row.binding) << row.stored;
    }

    // An empty list and a value that is no list both bring back the defaults for a game button, so
    // it can't be left without a binding this way.
    Record stored{{"gen2_a", List{}}, {"gen2_b", 3}};
    // Despite its name, seven receives eight different codes, 30 to 37, of which six are kept. The
    // eight equal rows in same shrink to a single binding.
    List same, seven;
    for (int i = 0; i < 8; ++i) {
        same.push_back(Record{{"kind", "key"}, {"code", 30}});
        seven.push_back(Record{{"kind", "key"}, {"code", 30 + i}});
    }
    stored["gen2_up"] = same;
    stored["gen2_down"] = seven;
    const ControlScheme scheme = sanitize(Value(stored));
    EXPECT_EQ(scheme.at(Button::A), defaults().at(Button::A));
    EXPECT_EQ(scheme.at(Button::B), defaults().at(Button::B));
    EXPECT_EQ(scheme.at(Button::UP), Bindings{key(30)});
    EXPECT_EQ(scheme.at(Button::DOWN).size(), 6U);
    // Buttons that the stored record leaves out are filled in, so the scheme is complete even
    // though four were given.
    EXPECT_EQ(scheme.size(), 8U);
}

// An action's name is built from the mod's id and the control's key, so two different pairs can
// run together into one name. The first control to claim it keeps it, and the later one is
// refused.
TEST(ModControls, FollowTheUserAndLeaveWithTheirMod) {
    const auto control = [](const char* mod, const char* name_key) {
        return Record{{"id", mod},
                      {"name", mod_action_name(mod, name_key)},
                      {"default", List{Record{{"kind", "key"}, {"code", keys::F5}}}}};
    };
    ActionMap actions;
    install(actions, defaults());
    // Names without the mod prefix are dropped, so a stored mod entry can't touch gen2_a. An empty
    // list is kept and means that the user has unbound the control; a value that is no list ends
    // up the same.
    const ModControls stored =
        sanitize_mod_controls(*parse_json(R"({"mod_b_go": [], "gen2_a": [], "mod_x_y": 4})"));
    EXPECT_EQ(stored, (ModControls{{"mod_b_go", {}}, {"mod_x_y", {}}}));

    // Here a_b with c and a with b_c both become mod_a_b_c. The third control comes first and
    // wins, which is why the refused one carries the id a.
    const ModActions result = install_mod_actions(
        actions, {control("a", "go"), control("b", "go"), control("a_b", "c"), control("a", "b_c")},
        stored);
    EXPECT_EQ(actions.bindings("mod_a_go"), Bindings{key(keys::F5)});
    EXPECT_TRUE(actions.has("mod_b_go"));
    EXPECT_TRUE(actions.bindings("mod_b_go").empty()) << "the user has unbound it";
    ASSERT_EQ(result.refused.size(), 1U) << "both would answer to mod_a_b_c";
    EXPECT_EQ(text_of(as_record(result.refused[0]), "id"), "a");

    // Each call replaces the mod actions of the call before, so those of a mod left out of the
    // list disappear. With no stored controls, b gets its default key back, and the game's own
    // actions stay.
    install_mod_actions(actions, {control("b", "go")}, {});
    EXPECT_FALSE(actions.has("mod_a_go"));
    EXPECT_EQ(actions.bindings("mod_b_go"), Bindings{key(keys::F5)});
    EXPECT_TRUE(actions.has("gen2_a"));

    // A default key that now presses a game button is not given to the mod as well. The action
    // itself remains, without a binding.
    actions.bind("gen2_a", {key(keys::F5)});
    install_mod_actions(actions, {control("b", "go")}, {});
    EXPECT_TRUE(actions.bindings("mod_b_go").empty()) << "it is A now";
}

// A binding has a full name for settings and a short badge for prompts. The hardware's own label
// for a key comes first, so W reads Z here, and built-in names serve for the rest.
TEST(Labels, NameBindingsAsTheUserSeesThem) {
    const TemporaryFolder folder;
    FakeHardware hardware;
    hardware.labels[keys::W] = "Z";
    const InputLabels labels(hardware, folder.folders());
    const auto pad = [](PadButton button) {
        return Binding{BindingKind::PAD_BUTTON, static_cast<int>(button), 0};
    };
    // The layout matters for pad buttons: the bottom one is A under xbox and B under dromally,
    // while its full name stays the same. Codes outside the known range still get a name made from
    // their number, but a button without a known badge shows a question mark.
    const struct {
        Binding binding;
        const char* name;
        const char* xbox;
        const char* dromally;
    } cases[] = {
        {key(keys::W), "Z", "Z", "Z"},
        {key(keys::ESCAPE), "Escape", "Esc", "Esc"},
        {key(keys::KEYPAD_ENTER), "Keypad Enter", "Enter", "Enter"},
        {pad(PadButton::A), "A (bottom)", "A", "B"},
        {pad(PadButton::B), "B (right)", "B", "A"},
        {pad(PadButton::LEFT_SHOULDER), "L", "LB", "L"},
        {pad(PadButton::GUIDE), "Guide", "Home", "Home"},
        {pad(PadButton::SHARE), "Share", "?", "?"},
        {{BindingKind::PAD_BUTTON, 30, 0}, "Pad button 30", "?", "?"},
        {{BindingKind::PAD_AXIS, 1, -1}, "Left stick up", "Up", "Up"},
        {{BindingKind::PAD_AXIS, 9, -1}, "Pad axis 9-", "9-", "9-"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(labels.describe(c.binding), c.name);
        EXPECT_EQ(labels.badge(c.binding, "xbox"), c.xbox) << c.name;
        EXPECT_EQ(labels.badge(c.binding, "dromally"), c.dromally) << c.name;
    }
    ActionMap actions;
    install(actions, defaults());
    using namespace interface_actions;
    // The same action shows a key or a pad button depending on the device asked for. An action
    // that the map doesn't know gives an empty badge.
    EXPECT_EQ(labels.action_badge(actions, MENU, DeviceKind::KEYBOARD), "C");
    EXPECT_EQ(labels.action_badge(actions, MENU, DeviceKind::GAMEPAD), "Y");
    EXPECT_EQ(labels.action_badge(actions, "nothing", DeviceKind::GAMEPAD), "");
}

TEST(Labels, TellHowOnePlays) {
    const FakeHardware hardware;
    const TemporaryFolder folder;
    const InputLabels labels(hardware, folder.folders());
    ActionMap actions;
    // Puts a space after each badge, so a button without one still leaves its mark: the last
    // expectation begins with a space because A has an empty badge.
    const auto told = [&](DeviceKind device) {
        std::string all;
        for (const Button button : {Button::A, Button::B, Button::START}) {
            all += labels.button_badge(actions, button, device, "dromally") + " ";
        }
        return all;
    };
    ControlScheme scheme = defaults();
    install(actions, scheme);
    EXPECT_EQ(told(DeviceKind::KEYBOARD), "Space X Enter ");
    // A mouse has no badges for these buttons, so the user is shown the keys instead.
    EXPECT_EQ(told(DeviceKind::MOUSE), "Space X Enter ");
    EXPECT_EQ(told(DeviceKind::GAMEPAD), "B A Start ");
    // K comes before Z and is therefore the badge. Replacing the whole list also takes the pad
    // button away from A, while B and START keep theirs.
    scheme[Button::A] = {key(keys::K), key(keys::Z)};
    install(actions, scheme);
    EXPECT_EQ(told(DeviceKind::KEYBOARD), "K X Enter ");
    EXPECT_EQ(told(DeviceKind::GAMEPAD), " A Start ") << "nothing on a pad presses it";
}

// A fresh InputLabels is made for each question, so changes to the hardware or the folder between
// two lines are picked up.
TEST(Labels, TakeTheLettersOfThePadsAtHand) {
    const TemporaryFolder folder;
    FakeHardware hardware;
    EXPECT_EQ(InputLabels(hardware, folder.folders()).resolve_pad_layout("auto"), "xbox");
    hardware.pads = {"Generic Pad", "Ozzo-Con (L)"};
    // Layout names are compared exactly. "Xbox" is no known choice, so the pads at hand decide,
    // whereas "xbox" is a choice and overrules them.
    EXPECT_EQ(InputLabels(hardware, folder.folders()).resolve_pad_layout("Xbox"), "dromally");
    EXPECT_EQ(InputLabels(hardware, folder.folders()).resolve_pad_layout("xbox"), "xbox");
    hardware.pads = {"My Own Pad"};
    EXPECT_EQ(InputLabels(hardware, folder.folders()).resolve_pad_layout("auto"), "xbox");
    // The pad's name still says nothing, but the hardware's flag is enough by itself to choose the
    // other layout.
    hardware.makers_letters = true;
    EXPECT_EQ(InputLabels(hardware, folder.folders()).resolve_pad_layout("auto"), "dromally");
    hardware.makers_letters = false;
    // The flag must be off again, or it would hide the effect of the file. Words from the file
    // match inside a pad's name whatever their case, so "own PAD" finds "My Own Pad", and an entry
    // that is no text doesn't spoil the others.
    ASSERT_TRUE(write_file(folder.path() / "pad_words.json", R"(["", 3, "own PAD"])"));
    EXPECT_EQ(InputLabels(hardware, folder.folders()).resolve_pad_layout("auto"), "dromally");
}

// On a handheld, keys and clicks prove nothing and only touches and the pad count. A stick has to
// pass the press threshold: 0.3 may be a stick at rest, while -0.5 is a push. Synthetic actions
// come from the program itself and so tell nothing about the user.
TEST(Devices, AreProvedOnlyByDeliberateUse) {
    InputEvent click{.kind = InputKind::MOUSE_BUTTON, .code = 1, .pressed = true};
    // Differs from the plain click by the flag alone, which is what turns a mouse event into
    // evidence of touch.
    InputEvent touched = click;
    touched.from_touch = true;
    const struct {
        const char* what;
        InputEvent event;
        DeviceKind desktop, handheld;
    } cases[] = {
        {"key", InputEvent::key(keys::A, true), DeviceKind::KEYBOARD, DeviceKind::NONE},
        {"click", click, DeviceKind::MOUSE, DeviceKind::NONE},
        {"click made of a touch", touched, DeviceKind::TOUCH, DeviceKind::TOUCH},
        {"mouse motion", {.kind = InputKind::MOUSE_MOVE}, DeviceKind::NONE, DeviceKind::NONE},
        {"resting stick", InputEvent::pad_axis(PadAxis::LEFT_X, 0.3), DeviceKind::NONE,
         DeviceKind::NONE},
        {"stick", InputEvent::pad_axis(PadAxis::LEFT_X, -0.5), DeviceKind::GAMEPAD,
         DeviceKind::GAMEPAD},
        {"our own press", InputEvent::of_action("gen2_a", true), DeviceKind::NONE,
         DeviceKind::NONE},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(VellInputDevice::evidence_of(c.event, false), c.desktop) << c.what;
        EXPECT_EQ(VellInputDevice::evidence_of(c.event, true), c.handheld) << c.what;
    }
}

} // namespace
} // namespace tavrel
