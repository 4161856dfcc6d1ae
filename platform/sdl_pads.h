#pragma once

#include <functional>
#include <future>
#include <string>
#include <vector>

#include "game/core/signal.h"
#include "game/input/pad_sticks.h"
#include "platform/held_inputs.h"

struct _SDL_GameController;

namespace tavrel {

/// Game pads, read by the one who calls poll(). SDL has no window here and sees nothing else.
class SdlPads {
public:
    /// Hears of pads that nobody can read, because their buttons are unknown.
    using Unmapped = std::function<void(const std::string& name, const std::string& number)>;

    /// Has the system look for pads, on another thread: it takes a while. Says whether it can.
    static std::future<bool> look_around();

    /// Knows the pads that are connected already.
    SdlPads(InputChain& input, HeldInputs& held, Unmapped unmapped = {},
            std::future<bool> looked_around = look_around());
    ~SdlPads();
    SdlPads(const SdlPads&) = delete;
    SdlPads& operator=(const SdlPads&) = delete;

    /// Leads what the pads did since the last call through the input chain. While another program
    /// has the user's attention (`listening` is false) the pads' presses are dropped.
    void poll(bool listening);

    std::vector<std::string> names() const;

    /// Whether one of them is known to carry the handheld maker's letters.
    bool has_makers_letters() const;

    Signal<> changed; ///< a pad came or went

private:
    struct Pad {
        _SDL_GameController* controller = nullptr;
        int number = 0; // of this connection, as SDL counts them
        PadSticks sticks;
    };

    void add(int index);
    void tell_unmapped(int index) const;
    void remove(int number);
    void move_axis(int number, int axis, int value, bool listening);

    InputChain& input_;
    HeldInputs& held_;
    const Unmapped unmapped_;
    std::vector<Pad> pads_;
    bool running_ = false;
    bool mapped_ = false; // SDL has read its long list of pads, which a start without one spares
};

} // namespace tavrel
