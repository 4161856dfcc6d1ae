/*
 * Runs a sound on a chip and an engine of its own and counts the frames until its channels fall
 * silent. The chip is never rendered, as the engine's updates alone drive the timing.
 */
#include "game/audio/sound_probe.h"

#include "game/audio/gen2_sound_engine.h"
#include "game/audio/vell_apu.h"

namespace tavrel {

namespace {

bool start(Gen2SoundEngine& engine, const Sound& sound) {
    switch (sound.kind) {
        case SoundKind::CRY:
            return engine.play_cry(sound);
        case SoundKind::EFFECT:
        case SoundKind::WAITED_EFFECT:
        case SoundKind::STEREO_EFFECT:
            return engine.play_sfx(sound);
        default:
            return engine.play_music(sound);
    }
}

} // namespace

SoundProbe probe_sound(const Sound& sound) {
    if (!sound) {
        return {Result::failure("audio_data_unavailable")};
    }
    VellApu chip;
    Gen2SoundEngine engine(chip);
    engine.set_assets(sound.assets);
    engine.init_sound();
    engine.music_playing = true;
    if (!start(engine, sound)) {
        return {Result::failure("audio_record_unplayable")};
    }
    SoundProbe probe;
    // A sound that ends in the 12th update leaves frames at 12.
    for (; probe.frames < SoundProbe::LONGEST && engine.any_channel_active(); ++probe.frames) {
        engine.update_sound();
    }
    // Asked once more because 60 frames alone don't tell: the sound may have ended in the last
    // update.
    probe.still_playing = engine.any_channel_active();
    probe.sfx_priority = engine.sfx_priority != 0;
    return probe;
}

} // namespace tavrel
