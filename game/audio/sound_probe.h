#pragma once

#include "game/core/result.h"
#include "game/core/sound/sound.h"

namespace tavrel {

/// Whether a second-generation sound plays, tried out without anybody hearing it. Fails with
/// "audio_data_unavailable" or "audio_record_unplayable".
struct SoundProbe : Result {
    static constexpr int LONGEST = 60; ///< frames for which it is tried

    int frames = 0;
    bool still_playing = false;
    bool sfx_priority = false; ///< music would rest meanwhile
};
SoundProbe probe_sound(const Sound& sound);

} // namespace tavrel
