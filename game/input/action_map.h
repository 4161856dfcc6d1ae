#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>

#include "game/input/binding.h"
#include "game/input/input_event.h"

namespace tavrel {

/// The interface's own actions, by which the launcher and menus are walked. They keep keys of their
/// own, so that no choice of bindings can lock a user out.
namespace interface_actions {
inline constexpr std::string_view UP = "interface_up", DOWN = "interface_down",
                                  LEFT = "interface_left", RIGHT = "interface_right",
                                  ACCEPT = "interface_accept", CANCEL = "interface_cancel",
                                  MENU = "interface_menu", PAGE_UP = "interface_page_up",
                                  PAGE_DOWN = "interface_page_down";
} // namespace interface_actions

/// Named actions and the inputs that press them.
///
/// It tells whether an event presses or lets go an action, and, once it follows the events, which
/// actions are held. An action is held while any device or a synthetic press holds it.
class ActionMap {
public:
    /// Holds the interface's actions; VellInputActions adds the others.
    ActionMap();

    bool has(std::string_view action) const { return actions_.contains(action); }

    /// Adds an action or replaces what presses it.
    void bind(std::string_view action, Bindings bindings);
    void remove(std::string_view action);

    /// In the order in which they were given; empty for an unknown action.
    const Bindings& bindings(std::string_view action) const;
    const std::map<std::string, Bindings, std::less<>>& actions() const { return actions_; }

    /// Whether the event presses the action: a key, button or synthetic press going down, or an
    /// axis passing half way. The keyboard's own repeats count only when asked for.
    bool presses(const InputEvent& event, std::string_view action, bool repeats = false) const;

    /// Whether the event lets the action go, and nothing else holds it.
    bool releases(const InputEvent& event, std::string_view action) const;

    bool held(std::string_view action) const;

    /// How far an axis is pushed that holds the action, up to 1; 1 for whatever else holds it.
    double strength(std::string_view action) const;

    /// Remembers what an event holds or lets go. Every event must come here once, before anybody
    /// asks about it.
    void follow(const InputEvent& event);

private:
    bool holds(const Binding& binding) const;

    std::map<std::string, Bindings, std::less<>> actions_;
    std::set<int> keys_;
    std::set<std::pair<int, int>> pad_buttons_;      ///< pad, button
    std::map<std::pair<int, int>, double> pad_axes_; ///< pad, axis: those out of rest
    std::set<std::string, std::less<>> synthetic_;
};

} // namespace tavrel
