#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "game/core/record.h"
#include "game/core/result.h"
#include "game/core/sound/sound.h"

namespace tavrel {

class GameData;

/// What a wait for a sound remembers between two polls. Start each wait with a new one.
struct SoundWatch {
    std::optional<std::int64_t> since; ///< driver frame of the first poll
    std::int64_t rendered = -1;        ///< driver frame of the last poll
    int still = 0;                     ///< polls in a row that saw no new driver frame
};

/// How a request for a sound ended. Failures carry the reason "audio_data_unavailable" or
/// "audio_record_unplayable"; an effect that gives way to another is no failure.
struct SoundResult : Result {
    bool played = false;    ///< a sound was started or stopped
    bool stopped = false;   ///< the request was for silence
    bool continued = false; ///< this music plays already and goes on undisturbed
    bool refused = false;   ///< a more urgent effect sounds
    bool ready = false;     ///< a sound was started; the fields below describe it
    SoundKind kind = SoundKind::EFFECT;
    int index = -1;
    int bank = -1;
    int address = -1;
    int frames = 0; ///< length of a recorded clip

    /// The keys that apply, as scripts and mods see them.
    Record to_record() const;
};

/// All that screens, text boxes, scripts and the world ask of the sound. SoundDesk implements it
/// for the whole program; without sound SilentPort stands in.
///
///     services.sound.play(data.sounds().effect(Gen2Sfx::SFX_ENTER_DOOR));
///
/// Requests return at once; the sound runs in later handheld frames.
class SoundPort {
public:
    virtual ~SoundPort() = default;

    virtual SoundResult play(const Sound& sound) = 0;

    /// Plays a sound mark of a text: an effect, or the cry of a species.
    virtual void play_text_sound(int id, bool cry, const GameData* data) = 0;

    /// Plays a recorded cry of the first generation, one bit a sample.
    virtual SoundResult play_zumbrel_clip(ByteView clip) = 0;

    /// Fades the music out over so many frames, or ends all sound at once for 0. False if there
    /// was nothing to end.
    virtual bool fade_out(int frames = 0) = 0;

    /// Fades the music out and starts another. False if that one plays already.
    virtual bool fade_to(const Sound& music, int frames) = 0;

    virtual void stop_effects() = 0;
    virtual void stop_all() = 0;

    /// Whether the effect (or the music) that is being waited for still sounds. Poll once a frame.
    /// A wait ends by itself when the driver stands still or the sound never ends.
    virtual bool still_waiting(SoundWatch& watch, bool music = false) = 0;

    /// The same for one channel slot of the first generation and, if not 0, one sound on it.
    virtual bool still_waiting_on_channel(SoundWatch& watch, int channel, int sound = 0) = 0;

    virtual bool music_playing() const = 0;
    virtual bool effect_playing() const = 0; ///< cries count as effects

    /// Lowers the whole sound while a screen asks for quiet.
    virtual void hold_low_volume(bool low) = 0;

    virtual void set_low_health_alarm(bool on) = 0;
    virtual bool low_health_alarm() const = 0;

    /// First generation: stops the music where it is, or lets it go on.
    virtual void set_gen1_music_paused(bool paused) = 0;

    /// First generation: a tempo that the music takes when its notes end; -1 for its own.
    virtual void set_gen1_music_tempo_request(int tempo) = 0;

    /// A multiplier of both volume settings, 1 at first.
    virtual void set_volume_scale(double scale) = 0;

    /// A player of one's own, for a screen whose sound shall not touch what plays already. While it
    /// lives, text sounds and all who hold no player of their own turn to it; when it goes, its
    /// sound ends and the player before it takes over.
    virtual std::unique_ptr<SoundPort> new_player() = 0;
};

/// Takes every request, plays nothing and never keeps anybody waiting.
class SilentPort : public SoundPort {
public:
    SoundResult play(const Sound&) override { return {}; }
    void play_text_sound(int, bool, const GameData*) override {}
    SoundResult play_zumbrel_clip(ByteView) override { return {}; }
    bool fade_out(int) override { return false; }
    bool fade_to(const Sound&, int) override { return false; }
    void stop_effects() override {}
    void stop_all() override {}
    bool still_waiting(SoundWatch&, bool) override { return false; }
    bool still_waiting_on_channel(SoundWatch&, int, int) override { return false; }
    bool music_playing() const override { return false; }
    bool effect_playing() const override { return false; }
    void hold_low_volume(bool) override {}
    void set_low_health_alarm(bool) override {}
    bool low_health_alarm() const override { return false; }
    void set_gen1_music_paused(bool) override {}
    void set_gen1_music_tempo_request(int) override {}
    void set_volume_scale(double) override {}
    std::unique_ptr<SoundPort> new_player() override { return std::make_unique<SilentPort>(); }
};

} // namespace tavrel
