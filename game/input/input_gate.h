#pragma once

#include <array>
#include <functional>
#include <optional>
#include <vector>

#include "game/core/signal.h"
#include "game/input/action_map.h"
#include "game/input/button.h"
#include "game/input/input_chain.h"

namespace tavrel {

/// Gives presses the handheld's rhythm before any screen sees them.
///
/// A held direction, be it of a key, a pad or its stick, repeats after a first delay at a steady
/// pace. A screen can stall input for a while, as scrolling lists do after each move. Times count
/// sixtieths of a second of the display's time, not handheld frames.
class InputGate {
public:
    static constexpr int REPEAT_DELAY_FRAMES = 15;
    static constexpr int GEN1_REPEAT_DELAY_FRAMES = 30;
    static constexpr int REPEAT_INTERVAL_FRAMES = 5;
    static constexpr double FRAME_SECONDS = 1.0 / 60.0;

    /// Whether a direction may repeat now.
    using RepeatGate = std::function<bool(Button)>;

    InputGate(InputChain& chain, ActionMap& actions) : chain_(chain), actions_(actions) {}
    InputGate(const InputGate&) = delete;
    InputGate& operator=(const InputGate&) = delete;

    /// Whether any device holds the button now.
    bool held(Button button) const;

    /// Whether texts run faster: A or B is held.
    bool text_accelerating() const { return held(Button::A) || held(Button::B); }

    /// The direction pressed last of those still held, or NONE.
    Button held_direction() const { return order_.empty() ? Button::NONE : order_.back(); }

    /// Whether the press being delivered is a repeat.
    bool press_is_repeat() const { return press_is_repeat_; }

    /// Reads no presses for so many frames. What is still held then arrives late, the rest is lost.
    /// While a direction repeats, presses are read only once in every `every` frames after that.
    void stall(int frames, int every = 1);

    /// Lets one screen say when directions repeat, and after what delay. The latest one counts;
    /// clearing does nothing once another has taken over.
    void set_repeat_gate(const void* owner, RepeatGate gate,
                         int delay_frames = REPEAT_DELAY_FRAMES);
    void clear_repeat_gate(const void* owner);

    /// Whether an event must reach nobody. The input runtime asks in the chain's first stage.
    bool holds_back(const InputEvent& event);

    /// Once in every tick of the display: repeats, ends stalls and watches the chord.
    void advance(double seconds);

    /// A, B, START and SELECT have come together.
    Signal<> reset_chord_pressed;

private:
    struct Direction {
        std::optional<double> clock; ///< seconds to its next repeat, while it repeats
        bool repeat_open = false;    ///< a repeat of ours is on its way through the chain
    };

    bool down(Button button) const;
    void press_again(Button button);
    void follow_order();
    void end_stall(double seconds);
    void repeat_directions(double seconds);
    void watch_chord();
    Direction& direction(Button button) { return directions_[static_cast<std::size_t>(button)]; }

    InputChain& chain_;
    ActionMap& actions_;
    std::vector<Button> order_; ///< the directions held, oldest first
    std::array<Direction, 5> directions_;
    bool press_is_repeat_ = false;

    const void* gate_owner_ = nullptr;
    RepeatGate gate_;
    int delay_frames_ = REPEAT_DELAY_FRAMES;

    bool reading_ = true;
    double countdown_ = 0;          ///< seconds until presses are read again
    double poll_period_ = 0;        ///< and between two reads from then on
    std::vector<Button> held_back_; ///< in order of arrival
    bool chord_down_ = false;
};

} // namespace tavrel
