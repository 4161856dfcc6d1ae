#pragma once

#include "game/audio/gen1_sound_engine.h"
#include "game/audio/sound_driver.h"

namespace tavrel {

/// The first generation's, which also plays recorded cries.
class Gen1SoundDriver : public SoundDriver {
public:
    Gen1SoundDriver(const Output& output, Log& log)
        : SoundDriver(output), engine(output.apu, &log) {}

    void set_assets(const SharedSoundAssets& assets) override { engine.set_assets(assets); }
    SoundResult play(const Sound& sound) override;
    std::optional<int> place_of(const Sound& music) const override;
    bool fade_out(int frames) override;
    bool can_fade_to_music(int /*frames*/) const override { return true; }
    void fade_to(const Sound& music, int frames) override;
    void stop_effects() override { engine.stop_sfx(); }
    void stop_all() override;
    void pause_music(bool paused) override;
    bool any_channel_active() const override { return engine.any_channel_active(); }
    bool music_playing() const override { return engine.music_channels_active(); }
    bool effect_playing() const override { return clip_ || engine.sound_to_finish(); }
    bool channel_active(int channel) const override { return sound_on(channel) != 0; }
    int sound_on(int channel) const override { return engine.channel_sound_id(channel); }
    void set_volume(int level) override;
    void set_low_health_alarm(bool on) override;
    bool low_health_alarm() const override;
    bool alarm_is_an_effect() const override { return true; }
    void advance_frame() override;

    /// The sound of a move being swapped for another, from the one bank that has it in the third
    /// edition; the music pauses.
    void play_forget_swap();

    /// A recorded cry, one bit a sample. The engine stands still while it sounds.
    SoundResult play_clip(ByteView clip);
    void drop_clip();
    bool has_clip() const { return clip_.has_value(); }

    Gen1SoundEngine engine;
    int tempo_request = -1; ///< what the music takes when its notes end; -1: its own

private:
    struct Clip {
        Bytes bits;
        int lead = 0; ///< frames that pass before it begins
        bool begun = false;
    };

    SoundResult play_music(const Sound& sound);
    bool step_clip();
    void park_alarm();

    std::optional<Clip> clip_;
    std::optional<std::uint8_t> alarm_held_; ///< the alarm, put aside while a cry sounds
    std::optional<int> bank_restore_;        ///< the music's bank, during the swap sound
};

} // namespace tavrel
