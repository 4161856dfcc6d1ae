/*
 * Fits the second-generation engine to the common driver interface. Most requests go straight to
 * the engine; play() adds the reset, the choice by kind and the result. advance_frame() has to be
 * called once per frame, since requests mainly set channel state that the engine plays from there.
 */
#pragma once

#include "game/audio/gen2_sound_engine.h"
#include "game/audio/sound_driver.h"

namespace tavrel {

/// The second generation's.
class Gen2SoundDriver : public SoundDriver {
public:
    Gen2SoundDriver(const Output& output, Log& log)
        : SoundDriver(output), engine(output.apu, &log) {}

    void set_assets(const SharedSoundAssets& assets) override { engine.set_assets(assets); }
    SoundResult play(const Sound& sound) override;
    std::optional<int> place_of(const Sound& music) const override { return music.address; }
    bool fade_out(int frames) override;
    bool can_fade_to_music(int frames) const override;
    void fade_to(const Sound& music, int frames) override { engine.start_fade(frames, music); }
    void stop_effects() override { engine.sfx_channels_off(); }
    void stop_all() override { engine.init_sound(); }
    // Pausing changes nothing here: the channels keep running.
    void pause_music(bool /*paused*/) override {}
    bool any_channel_active() const override { return engine.any_channel_active(); }
    bool music_playing() const override { return engine.music_channels_active(); }
    bool effect_playing() const override { return engine.sfx_active(); }
    bool channel_active(int channel) const override;
    int sound_on(int /*channel*/) const override { return 0; }
    void set_volume(int level) override { engine.set_volume(level); }
    void set_low_health_alarm(bool on) override;
    bool low_health_alarm() const override;
    // The engine keeps the alarm in a byte of its own and writes the first voice directly, so no
    // effect channel is taken.
    bool alarm_is_an_effect() const override { return false; }
    void advance_frame() override { engine.update_sound(); }

    Gen2SoundEngine engine;

private:
    bool start(const Sound& sound);
};

} // namespace tavrel
