/*
 * Reads game pads through SDL and feeds their buttons and axes into the input chain. The search
 * for devices runs on another thread, and the constructor waits for its result; after that, poll()
 * does the work on its caller's thread. It empties SDL's event queue, opens and closes pads as
 * they come and go, and passes on input only while listening. The list of open pads is shared by
 * these steps, and a pad is found in it by its connection number.
 */
#include "platform/sdl_pads.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <string_view>

namespace tavrel {

// Event codes are cast straight to PadButton and PadAxis, so both numberings must agree; these
// lines stop the build if the checked ones drift apart.
static_assert(static_cast<int>(PadButton::TOUCHPAD) == SDL_CONTROLLER_BUTTON_TOUCHPAD);
static_assert(static_cast<int>(PadButton::RIGHT) == SDL_CONTROLLER_BUTTON_DPAD_RIGHT);
static_assert(static_cast<int>(PadAxis::RIGHT_TRIGGER) == SDL_CONTROLLER_AXIS_TRIGGERRIGHT);

namespace {
// Used twice: as the hint to switch off, and as the text to look for in a pad's mapping.
constexpr const char* BY_LETTERS = SDL_HINT_GAMECONTROLLER_USE_BUTTON_LABELS;
} // namespace

std::future<bool> SdlPads::look_around() {
    return std::async(std::launch::async, [] {
        SDL_SetMainReady();
        SDL_SetHint(BY_LETTERS, "0"); // a PadButton is a place
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); // it knows no window
        return SDL_InitSubSystem(SDL_INIT_JOYSTICK) == 0;
    });
}

SdlPads::SdlPads(InputChain& input, HeldInputs& held, Unmapped unmapped,
                 std::future<bool> looked_around)
    : input_(input), held_(held), unmapped_(std::move(unmapped)), running_(looked_around.get()) {
    // Opens the pads found so far. Nobody can be connected to changed yet, so names() has to be
    // asked for these.
    poll(false);
}

SdlPads::~SdlPads() {
    // Pads are closed before the subsystems they belong to. SDL counts the starts of each
    // subsystem, so only those that succeeded are ended here.
    for (const Pad& pad : pads_) {
        SDL_GameControllerClose(pad.controller);
    }
    if (mapped_) {
        SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
    }
    if (running_) {
        SDL_QuitSubSystem(SDL_INIT_JOYSTICK);
    }
}

void SdlPads::poll(bool listening) {
    if (!running_) {
        return;
    }
    SDL_JoystickUpdate();
    if (!mapped_ && SDL_NumJoysticks() > 0) { // it tells of those that are there
        // If this fails, the next poll tries again as long as a device is connected.
        mapped_ = SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) == 0;
    }
    SDL_Event event;
    while (SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) > 0) {
        switch (event.type) {
            case SDL_CONTROLLERDEVICEADDED:
                add(event.cdevice.which);
                break;
            case SDL_JOYDEVICEADDED:
                tell_unmapped(event.jdevice.which);
                break;
            case SDL_CONTROLLERDEVICEREMOVED:
                remove(event.cdevice.which);
                break;
            case SDL_CONTROLLERBUTTONDOWN:
            case SDL_CONTROLLERBUTTONUP:
                // Releases are dropped as well as presses while not listening. The bound keeps the
                // cast within PadButton.
                if (listening && event.cbutton.button < PAD_BUTTON_COUNT) {
                    input_.dispatch(InputEvent::pad_button(
                        static_cast<PadButton>(event.cbutton.button),
                        event.cbutton.state == SDL_PRESSED, event.cbutton.which));
                }
                break;
            case SDL_CONTROLLERAXISMOTION:
                if (event.caxis.axis < PAD_AXIS_COUNT) {
                    // Called even while not listening, so that the sticks' state keeps up with the
                    // pad; only the dispatch is left out.
                    move_axis(event.caxis.which, event.caxis.axis, event.caxis.value, listening);
                }
                break;
            default:
                break;
        }
    }
}

void SdlPads::add(int index) {
    SDL_GameController* const controller = SDL_GameControllerOpen(index);
    if (!controller) {
        return;
    }
    // The index is a place in SDL's device list and can shift when another pad goes; the instance
    // number stays the same for the whole connection, and later events carry it.
    const int number = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(controller));
    const bool known = std::any_of(pads_.begin(), pads_.end(),
                                   [&](const Pad& pad) { return pad.number == number; });
    if (known) {
        SDL_GameControllerClose(controller); // opened twice, counted twice
        return;
    }
    pads_.push_back({controller, number});
    changed();
}

void SdlPads::tell_unmapped(int index) const {
    if (!unmapped_ || SDL_IsGameController(index)) {
        return;
    }
    // A GUID is written as 32 hex digits, plus the closing zero.
    std::array<char, 33> number{};
    SDL_JoystickGetGUIDString(SDL_JoystickGetDeviceGUID(index), number.data(),
                              static_cast<int>(number.size()));
    const char* const name = SDL_JoystickNameForIndex(index);
    unmapped_(name ? name : "", number.data());
}

void SdlPads::remove(int number) {
    const auto pad =
        std::find_if(pads_.begin(), pads_.end(), [&](const Pad& p) { return p.number == number; });
    if (pad != pads_.end()) {
        SDL_GameControllerClose(pad->controller);
        pads_.erase(pad);
        // A pad that is pulled out can no longer report its buttons as let go, so what it held is
        // released here. It has left the list by then, so whoever hears changed finds it gone from
        // names().
        held_.release_pad(number);
        changed();
    }
}

void SdlPads::move_axis(int number, int axis, int value, bool listening) {
    const auto pad =
        std::find_if(pads_.begin(), pads_.end(), [&](const Pad& p) { return p.number == number; });
    if (pad == pads_.end()) {
        return;
    }
    // SDL's range is lopsided, from -32768 to 32767: the lowest value would give about -1.00003
    // and is cut to -1, while 32767 gives exactly 1.
    const double pushed = std::max(value / 32767.0, -1.0);
    for (const PadSticks::Move& move : pad->sticks.move(static_cast<PadAxis>(axis), pushed)) {
        if (listening) {
            input_.dispatch(InputEvent::pad_axis(move.axis, move.value, move.before, number));
        }
    }
}

std::vector<std::string> SdlPads::names() const {
    std::vector<std::string> names;
    for (const Pad& pad : pads_) {
        const char* const name = SDL_GameControllerName(pad.controller);
        names.emplace_back(name ? name : "");
    }
    return names;
}

/// Mappings of such pads stand twice in SDL's list, by letters and by places, and say so.
bool SdlPads::has_makers_letters() const {
    return std::ranges::any_of(pads_, [](const Pad& pad) {
        // SDL allocates this text for the caller, so it is searched first and then freed; it may
        // be null, which counts as no.
        char* const mapping = SDL_GameControllerMapping(pad.controller);
        const bool told =
            mapping && std::string_view(mapping).find(BY_LETTERS) != std::string_view::npos;
        SDL_free(mapping);
        return told;
    });
}

} // namespace tavrel
