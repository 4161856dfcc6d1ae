#include "platform/sdl_pads.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

namespace tavrel {

static_assert(static_cast<int>(PadButton::TOUCHPAD) == SDL_CONTROLLER_BUTTON_TOUCHPAD);
static_assert(static_cast<int>(PadButton::RIGHT) == SDL_CONTROLLER_BUTTON_DPAD_RIGHT);
static_assert(static_cast<int>(PadAxis::RIGHT_TRIGGER) == SDL_CONTROLLER_AXIS_TRIGGERRIGHT);

SdlPads::SdlPads(InputChain& input, HeldInputs& held) : input_(input), held_(held) {
    SDL_SetMainReady();
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); // it knows no window to be active
    running_ = SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) == 0;
    poll(false);
}

SdlPads::~SdlPads() {
    for (const Pad& pad : pads_) {
        SDL_GameControllerClose(pad.controller);
    }
    if (running_) {
        SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
    }
}

void SdlPads::poll(bool listening) {
    if (!running_) {
        return;
    }
    SDL_GameControllerUpdate();
    SDL_Event event;
    while (SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) > 0) {
        switch (event.type) {
            case SDL_CONTROLLERDEVICEADDED:
                add(event.cdevice.which);
                break;
            case SDL_CONTROLLERDEVICEREMOVED:
                remove(event.cdevice.which);
                break;
            case SDL_CONTROLLERBUTTONDOWN:
            case SDL_CONTROLLERBUTTONUP:
                if (listening && event.cbutton.button < PAD_BUTTON_COUNT) {
                    input_.dispatch(InputEvent::pad_button(
                        static_cast<PadButton>(event.cbutton.button),
                        event.cbutton.state == SDL_PRESSED, event.cbutton.which));
                }
                break;
            case SDL_CONTROLLERAXISMOTION:
                if (event.caxis.axis < PAD_AXIS_COUNT) {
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

void SdlPads::remove(int number) {
    const auto pad =
        std::find_if(pads_.begin(), pads_.end(), [&](const Pad& p) { return p.number == number; });
    if (pad != pads_.end()) {
        SDL_GameControllerClose(pad->controller);
        pads_.erase(pad);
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
    const double now = std::max(value / 32767.0, -1.0);
    const double before = std::exchange(pad->axes[static_cast<std::size_t>(axis)], now);
    if (listening && now != before) {
        input_.dispatch(InputEvent::pad_axis(static_cast<PadAxis>(axis), now, before, number));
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

} // namespace tavrel
