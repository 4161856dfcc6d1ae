#pragma once

#include <initializer_list>
#include <memory>

#include "game/core/screen_frame.h"
#include "game/input/button.h"

namespace tavrel {

/// A screen that a test has opened, with buttons and frames.
template <typename Shown>
struct PlayedScreen {
    std::unique_ptr<Shown> screen;

    void press(std::initializer_list<Button> buttons) {
        for (const Button button : buttons) {
            screen->handle_button(button);
            run(1);
        }
    }
    void run(int frames) {
        for (int i = 0; i < frames; ++i) {
            screen->advance_frame();
        }
    }
    Picture look() { return flatten(screen->frame({160, 144})); }
};

} // namespace tavrel
