#pragma once

#include <functional>
#include <optional>
#include <string_view>
#include <utility>

#include "game/core/sound/sound_port.h"

namespace tavrel {

class VellApu;

/// What plays, or will play after a fade. Sounds of two cartridges are never the same music.
struct PlayingMusic {
    Sound sound;
    int place = -1; ///< as SoundDriver::place_of() tells it

    bool is(const Sound& other, int other_place) const;
};

/// How the cartridges of one generation answer requests for sounds: an engine, and what stands
/// round it. Gen2AudioPlayer turns to the driver of the latest sound's cartridge.
class SoundDriver {
public:
    /// What both drivers use of their player.
    struct Output {
        VellApu& apu;
        std::optional<PlayingMusic>& music;
        std::function<void()> start; ///< before the first sound
    };

    explicit SoundDriver(Output output) : output_(std::move(output)) {}
    virtual ~SoundDriver() = default;
    SoundDriver(const SoundDriver&) = delete;
    SoundDriver& operator=(const SoundDriver&) = delete;

    virtual void set_assets(const SharedSoundAssets& assets) = 0;
    virtual SoundResult play(const Sound& sound) = 0;

    /// What tells one music from another; nothing for a sound without a program.
    virtual std::optional<int> place_of(const Sound& music) const = 0;

    /// False if there was nothing to end.
    virtual bool fade_out(int frames) = 0;
    virtual bool can_fade_to_music(int frames) const = 0;
    virtual void fade_to(const Sound& music, int frames) = 0;

    virtual void stop_effects() = 0;
    virtual void stop_all() = 0;
    virtual void pause_music(bool paused) = 0;

    virtual bool any_channel_active() const = 0;
    virtual bool music_playing() const = 0;
    virtual bool effect_playing() const = 0;
    virtual bool channel_active(int channel) const = 0;
    virtual int sound_on(int channel) const = 0; ///< 0 where channels don't tell

    virtual void set_volume(int level) = 0; ///< as NR50 takes it

    virtual void set_low_health_alarm(bool on) = 0;
    virtual bool low_health_alarm() const = 0;
    virtual bool alarm_is_an_effect() const = 0; ///< which never ends

    /// One handheld frame.
    virtual void advance_frame() = 0;

protected:
    static constexpr std::string_view UNPLAYABLE = "audio_record_unplayable";

    static bool is_music(SoundKind kind) {
        return kind == SoundKind::MUSIC || kind == SoundKind::BATTLE_MUSIC;
    }
    static SoundResult failure(std::string_view reason);
    static SoundResult started(SoundKind kind, int index, int bank, int address);
    static SoundResult silenced();
    static SoundResult continued();

    bool plays_already(const Sound& music) const;

    Output output_;
};

} // namespace tavrel
