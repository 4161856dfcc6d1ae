/*
 * Decides which presses go on through the chain and sends some of its own. holds_back() judges
 * events as they pass, while advance() moves the clocks once a tick; both work on the directions'
 * clocks, the countdown of a stall and the list of held-back presses. Presses made here enter the
 * chain like any others and so come back to holds_back(), which knows a repeat by `repeat_open`.
 * advance() must end a stall before it repeats, since repeats wait for `reading_`.
 */
#include "game/input/input_gate.h"

#include <algorithm>
#include <utility>

#include "game/input/vell_button.h"

namespace tavrel {

namespace {

// Rounding may leave a crumb once the last whole frame is taken off; without this margin a clock
// could run one tick too long.
constexpr double SPENT = 0.0001; // a clock that has less left is spent
constexpr Button RESET_CHORD[] = {Button::A, Button::B, Button::START, Button::SELECT};

} // namespace

bool InputGate::held(Button button) const {
    return VellButton::held(actions_, button);
}

bool InputGate::down(Button button) const {
    return held(button) || actions_.held(VellButton::interface_action(button));
}

void InputGate::stall(int frames, int every) {
    countdown_ = std::max(frames, 0) * FRAME_SECONDS;
    poll_period_ = std::max(every, 0) * FRAME_SECONDS;
    reading_ = false;
}

void InputGate::set_repeat_gate(const void* owner, RepeatGate gate, int delay_frames) {
    gate_owner_ = owner;
    gate_ = std::move(gate);
    delay_frames_ = delay_frames;
}

void InputGate::clear_repeat_gate(const void* owner) {
    if (gate_owner_ == owner) {
        set_repeat_gate(nullptr, nullptr);
    }
}

bool InputGate::holds_back(const InputEvent& event) {
    if (is_release(event)) {
        // At once: the direction may be pressed again before the next tick.
        for (const Button button : VellButton::DIRECTIONS) {
            if (!down(button)) {
                direction(button) = {};
            }
        }
        return false;
    }
    const bool stalled = !reading_ && countdown_ > 0;
    if (stalled) {
        const Button pressed = VellButton::pressed_in(actions_, event);
        // `directions_` has five entries, so is_direction() must be asked first: other buttons
        // would index past its end.
        const bool repeats = VellButton::is_direction(pressed) && direction(pressed).clock;
        if (pressed != Button::NONE && !repeats) {
            if (std::ranges::find(held_back_, pressed) == held_back_.end()) {
                held_back_.push_back(pressed);
            }
            return true;
        }
    }
    const Button pressed = VellButton::direction_in(actions_, event);
    if (pressed == Button::NONE) {
        return false;
    }
    Direction& state = direction(pressed);
    // The mark lets a single press through; another one of the same direction meets the clock
    // below.
    if (state.repeat_open) {
        state.repeat_open = false;
        press_is_repeat_ = true;
        return false;
    }
    if (state.clock || (stalled && event.repeat)) {
        return true; // the keyboard's own repeat
    }
    // The delay is read only here, so a new repeat gate leaves clocks that already run as they
    // are.
    state.clock = delay_frames_ * FRAME_SECONDS;
    press_is_repeat_ = false;
    return false;
}

/// An arrow that the user took off the game still leads through the interface.
void InputGate::press_again(Button button) {
    InputEvent event =
        InputEvent::of_action(std::string(held(button) ? VellButton::action(button)
                                                       : VellButton::interface_action(button)),
                              true);
    event.repeat = true; // the device that holds the button goes on holding it
    chain_.dispatch(event);
}

void InputGate::advance(double seconds) {
    follow_order();
    end_stall(seconds);
    repeat_directions(seconds);
    watch_chord();
}

void InputGate::follow_order() {
    for (const Button button : VellButton::DIRECTIONS) {
        const auto found = std::ranges::find(order_, button);
        if (held(button) && found == order_.end()) {
            order_.push_back(button);
        } else if (!held(button) && found != order_.end()) {
            order_.erase(found);
        }
    }
}

void InputGate::end_stall(double seconds) {
    if (countdown_ <= 0) {
        reading_ = true;
        return;
    }
    countdown_ -= seconds;
    reading_ = countdown_ <= SPENT;
    if (!reading_) {
        return;
    }
    const bool repeating = std::ranges::any_of(
        directions_, [](const Direction& state) { return state.clock.has_value(); });
    // Set before the late presses go out: a screen may answer one of them with a new stall(),
    // which must not be overwritten.
    countdown_ = repeating ? poll_period_ : 0;
    // The list is emptied first, as a press that meets a new stall is put back on it by
    // holds_back().
    for (const Button button : std::exchange(held_back_, {})) {
        if (down(button)) {
            press_again(button);
        }
    }
}

void InputGate::repeat_directions(double seconds) {
    for (const Button button : VellButton::DIRECTIONS) {
        Direction& state = direction(button);
        if (!down(button)) {
            state = {};
            continue;
        }
        if (!state.clock) {
            continue;
        }
        *state.clock -= seconds;
        if (*state.clock > SPENT) {
            continue;
        }
        if (!reading_) {
            // The repeat stays due and comes in the first tick that reads again.
            state.clock = 0;
            continue;
        }
        // Set afresh, not added to, so a long tick yields one repeat at most. At 60 ticks a second
        // and the default delay, repeats come in ticks 15, 20 and 25.
        state.clock = REPEAT_INTERVAL_FRAMES * FRAME_SECONDS;
        if (gate_ && !gate_(button)) {
            continue;
        }
        state.repeat_open = true;
        press_again(button);
        state.repeat_open = false;
        press_is_repeat_ = false;
    }
}

void InputGate::watch_chord() {
    const bool down_now =
        std::ranges::all_of(RESET_CHORD, [&](Button button) { return held(button); });
    // The old state is swapped before the signal, which fires again only after one of the four was
    // let go.
    if (std::exchange(chord_down_, down_now) != down_now && down_now) {
        reset_chord_pressed();
    }
}

} // namespace tavrel
