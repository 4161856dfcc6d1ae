/*
 * Turns requests for music, effects, cries, fades and the alarm into calls on the engine. A music
 * request resets the whole engine first, then start() picks the engine call by kind and play()
 * reports the outcome. output_.music names what play() last started; it is emptied before the new
 * start, so a failed one leaves no music noted.
 */
#include "game/audio/gen2_sound_driver.h"

namespace tavrel {

namespace {

constexpr int ALARM = 1 << Gen2SoundEngine::DANGER_ON_BIT;

} // namespace

SoundResult Gen2SoundDriver::play(const Sound& sound) {
    const bool music = is_music(sound.kind);
    if (music) {
        if (sound.index != 0 && !sound.restart && plays_already(sound)) {
            return continued();
        }
        // play_music() replaces only the channels its header names, so without this reset old
        // channels would sound on. It also ends effects, alarm and fade.
        engine.init_sound();
        output_.music.reset();
        if (sound.index == 0) {
            return silenced();
        }
    }
    output_.start();
    if (!start(sound)) {
        // For the other kinds false can mean that a running effect has a lower number, so it
        // counts as refused.
        if (music || sound.kind == SoundKind::CRY || sound.kind == SoundKind::STEREO_EFFECT) {
            return failure(UNPLAYABLE);
        }
        SoundResult result;
        result.refused = true;
        return result;
    }
    if (music) {
        output_.music = PlayingMusic{sound, sound.address};
    }
    return started(sound.kind, sound.index, sound.bank, sound.address);
}

bool Gen2SoundDriver::start(const Sound& sound) {
    const auto mask = static_cast<std::uint8_t>(sound.track_mask);
    switch (sound.kind) {
        case SoundKind::MUSIC:
        case SoundKind::BATTLE_MUSIC:
            return engine.play_music(sound);
        case SoundKind::CRY:
            engine.cry_tracks = mask;
            // A mere switch for cries: the sides themselves are in cry_tracks.
            engine.stereo_panning_mask = mask != 0 ? 1 : 0;
            return engine.play_cry(sound);
        case SoundKind::STEREO_EFFECT:
            engine.stereo_panning_mask = mask;
            return engine.play_stereo_sfx(sound);
        case SoundKind::WAITED_EFFECT:
            return engine.play_sfx_gated(sound, true);
        case SoundKind::EFFECT:
        case SoundKind::FLUTE:
            break;
    }
    return engine.play_sfx_gated(sound);
}

bool Gen2SoundDriver::fade_out(int frames) {
    if (frames > 0) {
        engine.start_fade(frames);
        return true;
    }
    // Asked before init_sound(), which turns the channels off.
    const bool sounded = engine.any_channel_active();
    if (sounded) {
        engine.init_sound();
    }
    return sounded;
}

/// Over other lengths the engine would never come to the next music.
bool Gen2SoundDriver::can_fade_to_music(int frames) const {
    // 64 leaves 0 here, which step_fade() takes as no fade.
    return (frames & Gen2SoundEngine::MAX_FADE_FRAMES) != 0;
}

bool Gen2SoundDriver::channel_active(int channel) const {
    return engine.channels[static_cast<std::size_t>(channel)].channel_on;
}

void Gen2SoundDriver::set_low_health_alarm(bool on) {
    // Switching on again keeps the cycle's frame in the lower bits; switching off clears it, so
    // the next alarm begins with the high tone.
    engine.low_health_alarm = on ? engine.low_health_alarm | ALARM : 0;
}

bool Gen2SoundDriver::low_health_alarm() const {
    return (engine.low_health_alarm & ALARM) != 0;
}

} // namespace tavrel
