#pragma once

#include "game/core/sound/sound_port.h"

namespace tavrel {

/// Sound for tests in which somebody waits for it: every effect takes a second.
struct Jingles : SilentPort {
    SoundResult play(const Sound&) override {
        left = 60;
        return {};
    }
    bool still_waiting(SoundWatch&, bool) override { return left > 0 && --left > 0; }
    int left = 0;
};

} // namespace tavrel
