#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/input/binding.h"
#include "game/input/input_event.h"

namespace tavrel {

class ActionMap;

/// The user's bindings: their defaults, their stored form, and how they get into the action map.
///
/// Whatever a stored value holds, it reads as sound bindings: rows that make no sense are dropped,
/// and a handheld button that would be left without any gets its defaults.
namespace VellInputActions {

inline constexpr int MAX_BINDINGS = 6; ///< for each button or mod control

ControlScheme defaults();
bool is_default(const ControlScheme& scheme); ///< the same bindings in the same order

/// Binds the eight buttons, and the interface's actions to a pad. Buttons absent from the scheme
/// end up unbound.
void install(ActionMap& actions, const ControlScheme& scheme);

/// The binding that an event's input stands for, whether it is pressed or let go; nothing for what
/// cannot be bound and for an axis near its rest. The launcher listens with it.
std::optional<Binding> from_event(const InputEvent& event);

/// A press of the binding.
InputEvent to_event(const Binding& binding);

/// The buttons that hold a binding, other than one. Sharing is allowed; editors tell the user.
std::vector<Button> conflicts(const ControlScheme& scheme, const Binding& binding,
                              Button excluding = Button::NONE);

/// The first button that holds a binding, or NONE.
Button button_bound_to(const ControlScheme& scheme, const Binding& binding);

/// Stored forms. A list gets at most MAX_BINDINGS different bindings.
ControlScheme sanitize(const Value& stored);
std::optional<Binding> sanitize_binding(const Value& stored);
Bindings sanitize_list(const Value& stored);
ModControls sanitize_mod_controls(const Value& stored);
Record to_dict(const ControlScheme& scheme);
Record to_dict(const ModControls& controls);
List to_list(const Bindings& bindings);

/// What mods may write as codes in the place of the numbers of PadButton and PadAxis.
std::span<const std::string_view> pad_button_names();
std::span<const std::string_view> pad_axis_names();

/// Mod controls have actions of their own, named by mod and key.
inline constexpr std::string_view MOD_ACTION_PREFIX = "mod_";
std::string mod_action_name(std::string_view mod, std::string_view key);

struct ModActions {
    List installed;
    List refused; ///< their name already belongs to another mod's control
};

/// Binds the controls of mods as ModHooks::actions() lists them, by what the user has stored or
/// else by their defaults, and takes away those of an earlier call that are gone.
ModActions install_mod_actions(ActionMap& actions, const List& controls, const ModControls& stored);

} // namespace VellInputActions

} // namespace tavrel
