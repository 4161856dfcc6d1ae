#pragma once

#include "game/core/sound/sound_port.h"

namespace tavrel {

/// How far the wait of the running script has come. script_waits.h advances it.
struct ScriptWait {
    int frames = -1;                    ///< left; -1 while none are counted
    bool presentation_finished = false; ///< told by the screen, kept for the next wait that asks

    SoundPort* sound = nullptr; ///< set by the host; without one no sound is waited for
    SoundWatch watch;
};

} // namespace tavrel
