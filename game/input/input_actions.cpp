/*
 * Translates between stored data, input events and the action map, with Binding as the common
 * form. Stored values pass through the sanitize functions into schemes and mod controls; to_dict()
 * and to_list() write them back. install() binds the eight buttons and then the interface's pad
 * buttons. install_mod_actions() has to come after it, because it strips from mod controls
 * whatever the map already gives to one of the eight buttons. The tables near the top tie names to
 * numbers by position, so reading and writing both depend on their order.
 */
#include "game/input/input_actions.h"

#include <algorithm>
#include <cmath>

#include "game/core/text.h"
#include "game/input/action_map.h"
#include "game/input/keys.h"
#include "game/input/vell_button.h"

namespace tavrel::VellInputActions {

namespace {

// Serves both ways: reading finds a name's place, writing looks up the name by the kind's number.
constexpr std::string_view KIND_NAMES[] = {"key", "pad_button", "pad_axis"}; // by BindingKind

// What mods may write in the place of numbers, in the order of these.
constexpr std::string_view PAD_BUTTON_NAMES[PAD_BUTTON_COUNT] = {"a",
                                                                 "b",
                                                                 "x",
                                                                 "y",
                                                                 "back",
                                                                 "guide",
                                                                 "start",
                                                                 "left_stick",
                                                                 "right_stick",
                                                                 "left_shoulder",
                                                                 "right_shoulder",
                                                                 "up",
                                                                 "down",
                                                                 "left",
                                                                 "right",
                                                                 "share",
                                                                 "paddle_1",
                                                                 "paddle_2",
                                                                 "paddle_3",
                                                                 "paddle_4",
                                                                 "touchpad"};
// The place in the list is the axis code. Lookups put the given name in lower case first, so an
// entry with a capital would never match.
constexpr std::string_view PAD_AXIS_NAMES[PAD_AXIS_COUNT] = {
    "left_x", "left_y", "right_x", "right_y", "left_trigger", "right_trigger"};

struct DefaultRow {
    Button button;
    int keys[2];
    PadButton pad;
    // Without an axis the sign is not used, and the button gets three bindings instead of four.
    std::optional<PadAxis> axis;
    int sign;
};

// clang-format off
constexpr DefaultRow DEFAULTS[] = {
    {Button::UP,     {keys::UP,        keys::W},            PadButton::UP,        PadAxis::LEFT_Y, -1},
    {Button::DOWN,   {keys::DOWN,      keys::S},            PadButton::DOWN,      PadAxis::LEFT_Y,  1},
    {Button::LEFT,   {keys::LEFT,      keys::A},            PadButton::LEFT,      PadAxis::LEFT_X, -1},
    {Button::RIGHT,  {keys::RIGHT,     keys::D},            PadButton::RIGHT,     PadAxis::LEFT_X,  1},
    {Button::A,      {keys::Z,         keys::SPACE},        PadButton::A,         {},               0},
    {Button::B,      {keys::X,         keys::ESCAPE},       PadButton::B,         {},               0},
    {Button::START,  {keys::ENTER,     keys::KEYPAD_ENTER}, PadButton::START,     {},               0},
    {Button::SELECT, {keys::BACKSPACE, keys::TAB},          PadButton::BACK,      {},               0},
};

struct InterfaceRow {
    std::string_view action;
    PadButton pad;
    int only_key; // in place of every other key; keys::NONE leaves the keys alone
};
constexpr InterfaceRow INTERFACE[] = {
    {interface_actions::ACCEPT,    PadButton::A,              keys::NONE},
    {interface_actions::CANCEL,    PadButton::B,              keys::NONE},
    {interface_actions::MENU,      PadButton::Y,              keys::C},
    {interface_actions::PAGE_UP,   PadButton::LEFT_SHOULDER,  keys::NONE},
    {interface_actions::PAGE_DOWN, PadButton::RIGHT_SHOULDER, keys::NONE},
};
// clang-format on

Binding pad_binding(PadButton button) {
    // Keys and pad buttons carry sign 0 wherever a binding is made here, so that the same input
    // compares equal.
    return {BindingKind::PAD_BUTTON, static_cast<int>(button), 0};
}

bool contains(const Bindings& bindings, const Binding& binding) {
    return std::ranges::find(bindings, binding) != bindings.end();
}

void bind_interface(ActionMap& actions) {
    for (const InterfaceRow& row : INTERFACE) {
        // Works on a copy: the action keeps what it already has, and bind() then gets the whole
        // list.
        Bindings bindings = actions.bindings(row.action);
        if (!contains(bindings, pad_binding(row.pad))) {
            bindings.push_back(pad_binding(row.pad));
        }
        if (row.only_key != keys::NONE) {
            // Pad bindings survive; for MENU only the keys go, and C takes their place.
            std::erase_if(bindings, [](const Binding& b) { return b.kind == BindingKind::KEY; });
            bindings.push_back({BindingKind::KEY, row.only_key, 0});
        }
        actions.bind(row.action, std::move(bindings));
    }
}

/// What is one of the eight buttons is nothing else.
bool is_taken(const ActionMap& actions, const Binding& binding) {
    return std::ranges::any_of(ALL_BUTTONS, [&](Button button) {
        const Bindings& own = actions.bindings(VellButton::action(button));
        return std::ranges::find(own, binding) != own.end();
    });
}

} // namespace

ControlScheme defaults() {
    ControlScheme scheme;
    for (const DefaultRow& row : DEFAULTS) {
        Bindings& bindings = scheme[row.button];
        // The order matters, because is_default() compares it: keys, pad button, axis. UP becomes
        // keys::UP, keys::W, pad up, then LEFT_Y with sign -1.
        for (const int key : row.keys) {
            bindings.push_back({BindingKind::KEY, key, 0});
        }
        bindings.push_back(pad_binding(row.pad));
        if (row.axis) {
            bindings.push_back({BindingKind::PAD_AXIS, static_cast<int>(*row.axis), row.sign});
        }
    }
    return scheme;
}

bool is_default(const ControlScheme& scheme) {
    // Both sides list all eight buttons in their stored form, so a button absent from the scheme
    // counts as unbound and not as default.
    return to_dict(scheme) == to_dict(defaults());
}

void install(ActionMap& actions, const ControlScheme& scheme) {
    for (const Button button : ALL_BUTTONS) {
        const auto found = scheme.find(button);
        actions.bind(VellButton::action(button),
                     found == scheme.end() ? Bindings{} : found->second);
    }
    bind_interface(actions);
}

std::optional<Binding> from_event(const InputEvent& event) {
    switch (event.kind) {
        case InputKind::KEY:
            if (event.code == keys::NONE) {
                return {};
            }
            return Binding{BindingKind::KEY, event.code, 0};
        case InputKind::PAD_BUTTON:
            return Binding{BindingKind::PAD_BUTTON, event.code, 0};
        case InputKind::PAD_AXIS:
            if (std::abs(event.value) < AXIS_PRESS) {
                return {};
            }
            // The side of the throw becomes part of the binding, so left and right on one axis are
            // two bindings.
            return Binding{BindingKind::PAD_AXIS, event.code, event.value < 0 ? -1 : 1};
        default:
            return {};
    }
}

InputEvent to_event(const Binding& binding) {
    InputEvent event;
    event.code = binding.code;
    event.device = InputEvent::ALL_DEVICES;
    switch (binding.kind) {
        case BindingKind::KEY:
            event = InputEvent::key(binding.code, true);
            break;
        case BindingKind::PAD_BUTTON:
            event.kind = InputKind::PAD_BUTTON;
            event.pressed = true;
            break;
        case BindingKind::PAD_AXIS:
            event.kind = InputKind::PAD_AXIS;
            // An axis is pressed by its value alone: sign -1 becomes a full throw to -1, and
            // `pressed` is not set.
            event.value = binding.sign < 0 ? -1 : 1;
            break;
    }
    return event;
}

std::vector<Button> conflicts(const ControlScheme& scheme, const Binding& binding,
                              Button excluding) {
    std::vector<Button> buttons;
    for (const auto& [button, bindings] : scheme) {
        if (button != excluding && contains(bindings, binding)) {
            buttons.push_back(button);
        }
    }
    return buttons;
}

Button button_bound_to(const ControlScheme& scheme, const Binding& binding) {
    const std::vector<Button> buttons = conflicts(scheme, binding);
    return buttons.empty() ? Button::NONE : buttons.front();
}

ControlScheme sanitize(const Value& stored) {
    // Starting from the defaults guarantees an entry for each button; a stored list replaces one
    // only if something usable is left of it. An empty stored list therefore brings the defaults
    // back.
    ControlScheme scheme = defaults();
    const Record& row = as_record(stored);
    for (auto& [button, bindings] : scheme) {
        const Bindings wanted = sanitize_list(Value(list_of(row, VellButton::action(button))));
        if (!wanted.empty()) {
            bindings = wanted;
        }
    }
    return scheme;
}

namespace {

int place_of(std::span<const std::string_view> names, const std::string& name) {
    const auto found = std::ranges::find(names, lower_case(name));
    // The -1 for an unknown name fails the range checks in sanitize_binding().
    return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

int code_named(BindingKind kind, const std::string& name) {
    switch (kind) {
        case BindingKind::KEY:
            return keys::named(name);
        case BindingKind::PAD_BUTTON:
            return place_of(PAD_BUTTON_NAMES, name);
        case BindingKind::PAD_AXIS:
            return place_of(PAD_AXIS_NAMES, name);
    }
    return -1;
}

} // namespace

std::span<const std::string_view> pad_button_names() {
    return PAD_BUTTON_NAMES;
}

std::span<const std::string_view> pad_axis_names() {
    return PAD_AXIS_NAMES;
}

std::optional<Binding> sanitize_binding(const Value& stored) {
    const Record& row = as_record(stored);
    const auto kind = std::ranges::find(KIND_NAMES, text_of(row, "kind"));
    if (kind == std::end(KIND_NAMES)) {
        return {};
    }
    // The place in KIND_NAMES is the kind's number. Sign 0 stays for keys and pad buttons,
    // whatever the row says.
    Binding binding{static_cast<BindingKind>(kind - KIND_NAMES), small_int_of(row, "code"), 0};
    // A code written as text wins over the number. For a pad button, "Left_Stick" is put in lower
    // case and found at place 7.
    if (const std::string name = text_of(row, "code"); !name.empty()) {
        binding.code = code_named(binding.kind, name);
    }
    switch (binding.kind) {
        case BindingKind::KEY:
            // 0 and below are refused for keys, whereas 0 is a valid pad button and axis.
            if (binding.code <= 0) {
                return {};
            }
            break;
        case BindingKind::PAD_BUTTON:
            if (binding.code < 0 || binding.code >= PAD_BUTTON_COUNT) {
                return {};
            }
            break;
        case BindingKind::PAD_AXIS:
            if (binding.code < 0 || binding.code >= PAD_AXIS_COUNT) {
                return {};
            }
            // Only the side counts: -5 becomes -1, while 0 or a missing sign becomes 1.
            binding.sign = int_of(row, "sign", 1) < 0 ? -1 : 1;
            break;
    }
    return binding;
}

Bindings sanitize_list(const Value& stored) {
    Bindings bindings;
    for (const Value& row : as_list(stored)) {
        const std::optional<Binding> binding = sanitize_binding(row);
        // Invalid and repeated rows take up no room: the limit counts accepted bindings, so eight
        // different rows of which two are bad still give six.
        if (binding && !contains(bindings, *binding)) {
            bindings.push_back(*binding);
        }
        if (bindings.size() == MAX_BINDINGS) {
            break;
        }
    }
    return bindings;
}

ModControls sanitize_mod_controls(const Value& stored) {
    ModControls controls;
    for (const auto& [name, value] : as_record(stored)) {
        if (name.starts_with(MOD_ACTION_PREFIX)) {
            // An empty result is kept, unlike in sanitize(): install_mod_actions() then leaves the
            // control without bindings instead of using its defaults.
            controls[name] = sanitize_list(value);
        }
    }
    return controls;
}

List to_list(const Bindings& bindings) {
    List rows;
    for (const Binding& binding : bindings) {
        Record row{{"kind", KIND_NAMES[static_cast<int>(binding.kind)]}, {"code", binding.code}};
        // Codes are always written as numbers, and a sign only where it means something.
        if (binding.kind == BindingKind::PAD_AXIS) {
            row["sign"] = binding.sign;
        }
        rows.push_back(std::move(row));
    }
    return rows;
}

Record to_dict(const ControlScheme& scheme) {
    Record row;
    for (const Button button : ALL_BUTTONS) {
        const auto found = scheme.find(button);
        // An absent button is written as an empty list; sanitize() reads that as its defaults.
        row[VellButton::action(button)] = found == scheme.end() ? List{} : to_list(found->second);
    }
    return row;
}

Record to_dict(const ModControls& controls) {
    Record row;
    for (const auto& [name, bindings] : controls) {
        row[name] = to_list(bindings);
    }
    return row;
}

std::string mod_action_name(std::string_view mod, std::string_view key) {
    // Different pairs can give the same name: mod a_b with key c and mod a with key b_c both
    // become mod_a_b_c.
    return std::string(MOD_ACTION_PREFIX) + std::string(mod) + "_" + std::string(key);
}

ModActions install_mod_actions(ActionMap& actions, const List& controls,
                               const ModControls& stored) {
    ModActions result;
    std::set<std::string> wanted;
    for (const Value& control : controls) {
        const std::string name = text_of(as_record(control), "name");
        // A nameless control is passed over without being listed as refused.
        if (name.empty()) {
            continue;
        }
        // The first control to claim a name keeps it. The prefix is tested first, so a name
        // without it is never entered in `wanted`.
        if (!name.starts_with(MOD_ACTION_PREFIX) || !wanted.insert(name).second) {
            result.refused.push_back(control);
            continue;
        }
        const auto chosen = stored.find(name);
        // Stored bindings are taken as they are, even if empty; only defaults are sanitized here,
        // because they come straight from the mod's control.
        Bindings bindings = chosen != stored.end()
                                ? chosen->second
                                : sanitize_list(Value(list_of(as_record(control), "default")));
        // A control can lose all its bindings here and still be bound and listed as installed.
        std::erase_if(bindings, [&](const Binding& binding) { return is_taken(actions, binding); });
        actions.bind(name, std::move(bindings));
        result.installed.push_back(control);
    }
    // Names are collected first, so that the map is not changed while it is being walked.
    std::vector<std::string> gone;
    for (const auto& [name, bindings] : actions.actions()) {
        if (name.starts_with(MOD_ACTION_PREFIX) && !wanted.contains(name)) {
            gone.push_back(name);
        }
    }
    for (const std::string& name : gone) {
        actions.remove(name);
    }
    return result;
}

} // namespace tavrel::VellInputActions
