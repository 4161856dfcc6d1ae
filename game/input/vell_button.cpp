/*
 * Answers what belongs to a button from one constant table, and finds the button for a name,
 * vector or event by trying candidates against that table. Searches end at the first match and
 * give NONE without one. Nothing is stored here; the state of actions comes from the ActionMap
 * that is passed in.
 */
#include "game/input/vell_button.h"

#include "game/input/action_map.h"

namespace tavrel::VellButton {

namespace {

// Rows are picked by the button's numeric value, so their order must follow those values. Empty
// text or a zero vector means that the button has none.
struct Row {
    std::string_view action;
    std::string_view label;
    std::string_view interface_action;
    Point vector;
};

// clang-format off
constexpr Row ROWS[] = {
    {"",            "",       "",                       {0, 0}},
    {"gen2_up",     "Up",     interface_actions::UP,    {0, -1}},
    {"gen2_down",   "Down",   interface_actions::DOWN,  {0, 1}},
    {"gen2_left",   "Left",   interface_actions::LEFT,  {-1, 0}},
    {"gen2_right",  "Right",  interface_actions::RIGHT, {1, 0}},
    {"gen2_a",      "A",      "",                       {0, 0}},
    {"gen2_b",      "B",      "",                       {0, 0}},
    {"gen2_start",  "START",  "",                       {0, 0}},
    {"gen2_select", "SELECT", "",                       {0, 0}},
};
// clang-format on

/// Codes reach us from mods and stored data too.
const Row& row(Button button) {
    // As an unsigned number a negative code becomes a large one, so a single comparison catches
    // both ends. With nine rows, 9 and -1 both get row 0, the empty one.
    const auto code = static_cast<unsigned>(button);
    return ROWS[code < std::size(ROWS) ? code : 0];
}

template <typename Buttons, typename Test>
Button first_of(const Buttons& buttons, Test test) {
    for (const Button button : buttons) {
        if (test(button)) {
            return button;
        }
    }
    return Button::NONE;
}

} // namespace

std::string_view action(Button button) {
    return row(button).action;
}

Button from_action(std::string_view name) {
    return first_of(ALL_BUTTONS, [&](Button button) { return action(button) == name; });
}

std::string_view interface_action(Button button) {
    return row(button).interface_action;
}

std::string_view label(Button button) {
    return row(button).label;
}

Point vector(Button button) {
    return row(button).vector;
}

Button from_vector(Point wanted) {
    // Needs an exact match: (1, 0) gives RIGHT, while the diagonal (1, 1) is in no row and gives
    // NONE.
    return first_of(DIRECTIONS, [&](Button button) { return vector(button) == wanted; });
}

Button pressed_in(const ActionMap& actions, const InputEvent& event) {
    // If an event presses several actions, the order of ALL_BUTTONS decides.
    return first_of(ALL_BUTTONS,
                    [&](Button button) { return actions.presses(event, action(button)); });
}

Button direction_in(const ActionMap& actions, const InputEvent& event) {
    return first_of(DIRECTIONS, [&](Button button) {
        // A direction counts under its own action or the interface's, and both give the same
        // button.
        return actions.presses(event, action(button), true) ||
               actions.presses(event, interface_action(button), true);
    });
}

Button released_in(const ActionMap& actions, const InputEvent& event) {
    return first_of(ALL_BUTTONS,
                    [&](Button button) { return actions.releases(event, action(button)); });
}

bool held(const ActionMap& actions, Button button) {
    return actions.held(action(button));
}

} // namespace tavrel::VellButton
