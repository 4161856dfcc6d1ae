/*
 * Turns bindings into text for the screen. describe() gives the full name, and badge() shortens it
 * or, for pad buttons, takes a letter from the table; action_badge() and button_badge() first pick
 * one binding of an action and then hand it to badge(). The extra pad words are read once, at
 * construction, but key labels and pad names are asked of the hardware at each call. The hardware
 * is held by reference and must outlive the object.
 */
#include "game/input/input_labels.h"

#include <algorithm>

#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/input/action_map.h"
#include "game/input/input_hardware.h"
#include "game/input/keys.h"
#include "game/input/vell_button.h"

namespace tavrel {

namespace {

// In lower case, because resolve_pad_layout() lowers a pad's name before it searches it for these.
constexpr std::string_view DROMALLY_PAD_WORDS[] = {"dromally", "pendrix", "gripnell", "ozzo"};
// The built-in words count too, which leaves room for 96 from the file.
constexpr std::size_t MAX_WORDS = 100;

// describe() shows `name`. badge() takes the letter of the layout, then `badge`, and "?" where
// both are empty, as for "Share".
struct ButtonNames {
    std::string_view name;
    std::string_view badge; // where no layout has a letter
    std::string_view xbox;
    std::string_view dromally;
};

// clang-format off
constexpr ButtonNames BUTTONS[] = { // by PadButton
    {"A (bottom)",        "",      "A",  "B"},
    {"B (right)",         "",      "B",  "A"},
    {"X (left)",          "",      "X",  "Y"},
    {"Y (top)",           "",      "Y",  "X"},
    {"Back",              "Back",  "",   ""},
    {"Guide",             "Home",  "",   ""},
    {"Start",             "Start", "",   ""},
    {"Left stick press",  "LS",    "",   ""},
    {"Right stick press", "RS",    "",   ""},
    {"L",                 "",      "LB", "L"},
    {"R",                 "",      "RB", "R"},
    {"D-pad up",          "Up",    "",   ""},
    {"D-pad down",        "Down",  "",   ""},
    {"D-pad left",        "Left",  "",   ""},
    {"D-pad right",       "Right", "",   ""},
    {"Share",             "",      "",   ""},
    {"Paddle 1",          "",      "",   ""},
    {"Paddle 2",          "",      "",   ""},
    {"Paddle 3",          "",      "",   ""},
    {"Paddle 4",          "",      "",   ""},
    {"Touchpad",          "",      "",   ""},
};
// Codes are checked against PAD_BUTTON_COUNT, not the table's size, so a missing row must stop the
// build. The order of the rows is not checked.
static_assert(std::size(BUTTONS) == PAD_BUTTON_COUNT);

// badge() shows the last word of these names, so that word must make sense alone. A trigger has no
// negative side and bears the same name twice.
constexpr std::string_view AXES[][2] = { // by PadAxis: negative, positive
    {"Left stick left",  "Left stick right"},
    {"Left stick up",    "Left stick down"},
    {"Right stick left", "Right stick right"},
    {"Right stick up",   "Right stick down"},
    {"L2",               "L2"},
    {"R2",               "R2"},
};
static_assert(std::size(AXES) == PAD_AXIS_COUNT);

// Compared letter for letter with what describe() returns, so the left column must be spelled as
// in keys.cpp.
constexpr std::string_view KEY_BADGES[][2] = {
    {"Escape",       "Esc"},
    {"Keypad Enter", "Enter"},
    {"Backspace",    "Bksp"},
    {"Page Up",      "PgUp"},
    {"Page Down",    "PgDn"},
};
// clang-format on

const ButtonNames* button_names(int code) {
    // A number outside 0 to 20 gives null, for which describe() writes "Pad button 25", say, and
    // badge() "?".
    return code >= 0 && code < PAD_BUTTON_COUNT ? &BUTTONS[code] : nullptr;
}

/// On a pad, or for any other device on the keyboard.
bool lies_on(const Binding& binding, DeviceKind device) {
    return (device_of(binding) == DeviceKind::GAMEPAD) == (device == DeviceKind::GAMEPAD);
}

} // namespace

DeviceKind device_of(const Binding& binding) {
    return binding.kind == BindingKind::KEY ? DeviceKind::KEYBOARD : DeviceKind::GAMEPAD;
}

InputLabels::InputLabels(const InputHardware& hardware, const Folders& folders)
    : hardware_(hardware),
      dromally_words_(std::begin(DROMALLY_PAD_WORDS), std::end(DROMALLY_PAD_WORDS)) {
    const Value file = read_json_file(folders.user / "pad_words.json").value_or(Value());
    for (const Value& word : as_list(file)) {
        const std::string text = lower_case(trimmed(as_text(word)));
        // An empty word must stay out: it would be found in every pad's name and give all pads
        // these letters.
        if (!text.empty() && dromally_words_.size() < MAX_WORDS) {
            dromally_words_.push_back(text);
        }
    }
}

std::string InputLabels::describe(const Binding& binding) const {
    switch (binding.kind) {
        case BindingKind::KEY: {
            // The layout's own label comes first, then the US name, and last the bare number, as
            // in "Key 300".
            const std::string label = hardware_.key_label(binding.code);
            if (!label.empty()) {
                return label;
            }
            const std::string_view name = keys::name(binding.code);
            return name.empty() ? format_text("Key %d", binding.code) : std::string(name);
        }
        case BindingKind::PAD_BUTTON: {
            const ButtonNames* names = button_names(binding.code);
            return names ? std::string(names->name) : format_text("Pad button %d", binding.code);
        }
        case BindingKind::PAD_AXIS:
            if (binding.code >= 0 && binding.code < PAD_AXIS_COUNT) {
                return std::string(AXES[binding.code][binding.sign < 0 ? 0 : 1]);
            }
            return format_text("Pad axis %d%s", binding.code, binding.sign < 0 ? "-" : "+");
    }
    return "Unbound";
}

std::string InputLabels::badge(const Binding& binding, std::string_view layout) const {
    const std::string name = describe(binding);
    switch (binding.kind) {
        case BindingKind::KEY:
            for (const auto& [full, badge] : KEY_BADGES) {
                if (full == name) {
                    return std::string(badge);
                }
            }
            return name;
        case BindingKind::PAD_BUTTON: {
            const ButtonNames* names = button_names(binding.code);
            if (names == nullptr) {
                return "?";
            }
            // The same place gets another letter by layout: PadButton::A is "A" on one and "B" on
            // the other. "Back" has no letter in either and falls back on its badge.
            const std::string_view letter =
                resolve_pad_layout(layout) == PAD_LAYOUT_DROMALLY ? names->dromally : names->xbox;
            const std::string_view badge = letter.empty() ? names->badge : letter;
            return badge.empty() ? "?" : std::string(badge);
        }
        case BindingKind::PAD_AXIS: {
            // "Left stick up" gives "up", then "Up". In "L2" there is no space: rfind() answers
            // npos, adding 1 wraps it to 0, and the whole name stays.
            std::string word = name.substr(name.rfind(' ') + 1);
            if (word[0] >= 'a' && word[0] <= 'z') {
                word[0] = static_cast<char>(word[0] - 'a' + 'A');
            }
            return word;
        }
    }
    return {};
}

std::string InputLabels::action_badge(const ActionMap& actions, std::string_view action,
                                      DeviceKind device, std::string_view layout) const {
    // The order of the bindings decides: the first one on the device wins.
    for (const Binding& binding : actions.bindings(action)) {
        if (lies_on(binding, device)) {
            return badge(binding, layout);
        }
    }
    return {};
}

std::string InputLabels::button_badge(const ActionMap& actions, Button button, DeviceKind device,
                                      std::string_view layout) const {
    const Bindings& accepting = actions.bindings(interface_actions::ACCEPT);
    for (const Binding& binding : actions.bindings(VellButton::action(button))) {
        // Only a binding that accepts as well will do here. If the device has none, the button's
        // first binding on it is taken below.
        if (lies_on(binding, device) && std::ranges::find(accepting, binding) != accepting.end()) {
            return badge(binding, layout);
        }
    }
    return action_badge(actions, VellButton::action(button), device, layout);
}

std::string_view InputLabels::resolve_pad_layout(std::string_view chosen) const {
    if (chosen == PAD_LAYOUT_XBOX) {
        return PAD_LAYOUT_XBOX;
    }
    if (chosen == PAD_LAYOUT_DROMALLY) {
        return PAD_LAYOUT_DROMALLY;
    }
    // From here on "auto" and any unknown choice are treated alike. What the hardware knows for
    // certain goes before a guess by name.
    if (hardware_.pads_have_makers_letters()) {
        return PAD_LAYOUT_DROMALLY;
    }
    // One matching pad is enough, even if others are connected; with no pad at all the Xbox
    // letters stay.
    for (const std::string& pad : hardware_.pad_names()) {
        const std::string name = lower_case(pad);
        for (const std::string& word : dromally_words_) {
            if (name.find(word) != std::string::npos) {
                return PAD_LAYOUT_DROMALLY;
            }
        }
    }
    return PAD_LAYOUT_XBOX;
}

} // namespace tavrel
