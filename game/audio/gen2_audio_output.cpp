/*
 * Keeps the output stream fed with rendered driver frames and answers how long a game may wait for
 * a sound. service() takes over settings, starts the stream once something sounds, then runs one
 * driver frame for each block it pushes; watch_output() restarts a stream that has stopped taking
 * blocks. Once advance_driver_frame() has been called, service() only applies settings. Both ways
 * count in timeline_updates_, and the waits measure themselves against that count instead of the
 * clock.
 */
#include <algorithm>
#include <utility>

#include "game/audio/gen2_audio_player.h"
#include "game/core/json.h"
#include "game/core/log.h"
#include "game/options/options.h"

namespace tavrel {

Gen2AudioPlayer::Gen2AudioPlayer(const Gen2Options& options, Log& log,
                                 std::unique_ptr<SampleStream> stream)
    : options_(options), log_(log), stream_(std::move(stream)) {
    gen2_.engine.init_sound();
    gen2_.engine.stereo = options_.stereo;
    apply_settings();
}

Gen2AudioPlayer::~Gen2AudioPlayer() {
    if (stream_) {
        stream_->stop();
    }
}

void Gen2AudioPlayer::start_output() {
    if (stream_ && !driven_ && !stream_->playing()) {
        stream_->start();
    }
}

void Gen2AudioPlayer::service(double seconds) {
    apply_settings();
    if (!stream_ || driven_) {
        return;
    }
    if (!stream_->playing()) {
        if (!sound_active()) {
            // Silence is no fault of the output, so time without sound does not count as starved.
            starved_seconds_ = 0.0;
            return;
        }
        start_output();
        if (!stream_->playing()) {
            starved_seconds_ += seconds;
            return;
        }
    }
    // Only failed starts can add up this far, since watch_output() resets the time at
    // STALL_SECONDS. Music goes on, but clips and effects that are this late are dropped.
    if (starved_seconds_ >= FORGOTTEN_SECONDS) {
        gen1_.drop_clip();
        driver_->stop_effects();
    }
    constexpr int BLOCK = VellApu::SAMPLES_PER_FRAME;
    int room = stream_->room();
    // known is the largest room seen before this call. Room that large again means the queue ran
    // empty, so one more block is kept queued from now on, up to TARGET_FRAMES_MAX.
    const int known = std::exchange(capacity_, std::max(capacity_, room));
    if (known > 0 && room >= known && timeline_updates_ > 0) {
        ++underruns_;
        target_frames_ = std::min(target_frames_ + 1, TARGET_FRAMES_MAX);
    }
    const int target = std::min(target_frames_ * BLOCK, capacity_);
    int pushed = 0;
    // capacity_ - room is what is still queued. The limit on pushed keeps a long pause from being
    // made up in one burst.
    while (room >= BLOCK && capacity_ - room < target && pushed < TARGET_FRAMES_MAX) {
        run_driver_frame();
        apu_.render_frame(block_);
        stream_->push(block_);
        ++pushed;
        room = stream_->room();
    }
    watch_output(seconds, pushed);
}

/// An output that takes nothing while there is something to hear is broken: the next one may work.
void Gen2AudioPlayer::watch_output(double seconds, int pushed) {
    if (pushed > 0 || !sound_active()) {
        starved_seconds_ = 0.0;
        return;
    }
    // A call that pushes nothing is normal while the queue is full enough; only an unbroken run of
    // them lasting STALL_SECONDS leads to a restart.
    starved_seconds_ += seconds;
    if (starved_seconds_ < STALL_SECONDS) {
        return;
    }
    starved_seconds_ = 0.0;
    ++restarts_;
    stream_->discard();
    // The restarted stream is measured afresh, and a known room of 0 keeps its empty queue from
    // counting as an underrun.
    capacity_ = 0;
    stream_->start();
}

void Gen2AudioPlayer::resumed() {
    // Raises the time to at least 0.4 s, so an output that takes nothing is restarted after a
    // further 0.1 s instead of 0.5 s.
    starved_seconds_ = std::max(starved_seconds_, STALL_SECONDS - RESUME_GRACE_SECONDS);
}

void Gen2AudioPlayer::set_volume_scale(double scale) {
    // The comparison also turns a NaN into 0.
    volume_scale_ = scale > 0.0 ? scale : 0.0;
    apply_settings();
}

void Gen2AudioPlayer::apply_settings() {
    if (options_.stereo != gen2_.engine.stereo) {
        gen2_.engine.stereo = options_.stereo;
        // Panning commands look at the stereo flag when they are read, so music already under way
        // must start again to follow the change.
        if (music_) {
            Sound music = music_->sound;
            music.restart = true;
            play(music);
        }
    }
    gen1_.engine.mono_stereo_offset = options_.earphone * Gen1SoundEngine::NUM_CHANNELS;
    const double step = volume_scale_ / Gen2Options::MAX_VOLUME;
    // Both engines get the gains, so a change of driver needs no new settings. At full option
    // volume the gain equals volume_scale_.
    gen1_.engine.music_gain = gen2_.engine.music_gain = options_.music_volume * step;
    gen1_.engine.sfx_gain = gen2_.engine.sfx_gain = options_.sfx_volume * step;
}

void Gen2AudioPlayer::advance_driver_frame() {
    driven_ = true;
    run_driver_frame();
}

void Gen2AudioPlayer::run_driver_frame() {
    ++timeline_updates_;
    driver_->advance_frame();
}

bool Gen2AudioPlayer::still_waiting(SoundWatch& watch, bool music) {
    if (!(music ? music_playing() : effect_playing())) {
        return false;
    }
    if (!music && driver_->alarm_is_an_effect() && low_health_alarm()) {
        return false; // the alarm holds an effect slot for as long as it sounds
    }
    return still_served(watch, music ? MUSIC_WAIT_CAP_FRAMES : WAIT_CAP_FRAMES);
}

bool Gen2AudioPlayer::still_waiting_on_channel(SoundWatch& watch, int channel, int sound) {
    const int held = driver_->sound_on(channel);
    // A sound of 0 or less accepts whatever the channel holds; a positive one ends the wait as
    // soon as another sound has taken the channel.
    if (held == 0 || (sound > 0 && held != sound)) {
        return false;
    }
    return still_served(watch, MUSIC_WAIT_CAP_FRAMES);
}

/// A wait counts driver frames, not time: it must neither end early nor hang a game whose output is
/// gone.
bool Gen2AudioPlayer::still_served(SoundWatch& watch, int cap) {
    const std::int64_t now = timeline_updates_;
    // Counts polls in a row that saw no new driver frame. When the count reaches 13 the wait ends,
    // so a dead output cannot block the game.
    watch.still = watch.rendered == now ? watch.still + 1 : 0;
    watch.rendered = now;
    watch.since = watch.since.value_or(now);
    if (now - *watch.since > cap) {
        log_.warning("sound", "A sound wait outlived its cap: " +
                                  write_json(audio_status(), JsonKeys::KEEP, JsonShape::ONE_LINE));
        return false;
    }
    return watch.still <= SERVICE_GAP_FRAMES;
}

Record Gen2AudioPlayer::audio_status() const {
    List active;
    for (int i = 0; i < Gen2SoundEngine::NUM_CHANNELS; ++i) {
        if (driver_->channel_active(i)) {
            active.push_back(i + 1);
        }
    }
    const Gen2SoundEngine& gen2 = gen2_.engine;
    // The volume, output and bank entries come from the second-generation engine even while
    // generation 1 is the one running.
    return {
        {"active_channels", std::move(active)},
        {"sfx_active", effect_playing()},
        {"music_active", music_playing()},
        {"generation", driver_ == &gen1_ ? 1 : 2},
        {"volume", gen2.volume},
        {"music_gain", gen2.music_gain},
        {"sfx_gain", gen2.sfx_gain},
        {"sound_output", gen2.sound_output},
        {"registered_banks", gen2.assets() ? gen2.assets()->banks.size() : 0},
        {"music_key", music_
                          ? std::to_string(music_->sound.bank) + ":" + std::to_string(music_->place)
                          : std::string()},
        {"target_frames", target_frames_},
        {"underruns", underruns_},
        {"output_restarts", restarts_},
    };
}

} // namespace tavrel
