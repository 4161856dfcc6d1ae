#pragma once

#include "game/core/sound/sound_port.h"

namespace tavrel {

/// Every effect lasts for so many looks at it, and is cut short by any music, or by its end.
struct PatientEar : SilentPort {
    SoundResult play(const Sound& sound) override {
        cut |= sound.kind == SoundKind::MUSIC && left > 0;
        left = sound.kind == SoundKind::MUSIC ? 0 : lasts;
        return {};
    }
    bool still_waiting(SoundWatch& /*watch*/, bool /*music*/) override {
        return left > 0 && --left > 0;
    }
    bool effect_playing() const override { return left > 0; }

    int lasts = 0, left = 0;
    bool cut = false;
};

} // namespace tavrel
