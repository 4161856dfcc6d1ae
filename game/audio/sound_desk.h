#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/audio/gen2_audio_player.h"

namespace tavrel {

/// The program's sound, as `Services` hands it out: a player that always lives, and those that
/// screens made for themselves. Requests go to the latest of them.
///
/// The root calls tick() once per display frame. Tests that count handheld frames call
/// advance_driver_frame() for each of them instead.
class SoundDesk : public SoundPort {
public:
    /// Each player asks for a stream of its own; null gives silence.
    using OpenStream = std::function<std::unique_ptr<SampleStream>()>;

    SoundDesk(const Gen2Options& options, Log& log, OpenStream open_stream = {});
    ~SoundDesk() override;

    void tick(double seconds);
    void advance_driver_frame();

    /// The program came back from sleep or into focus.
    void resumed();

    /// It must not outlive the desk.
    std::unique_ptr<SoundPort> new_player() override;

    Gen2AudioPlayer& current() { return *players_.back(); }
    const Gen2AudioPlayer& current() const { return *players_.back(); }

    SoundResult play(const Sound& sound) override { return current().play(sound); }
    void play_text_sound(int id, bool cry, const GameData* data) override {
        current().play_text_sound(id, cry, data);
    }
    SoundResult play_zumbrel_clip(ByteView clip) override {
        return current().play_zumbrel_clip(clip);
    }
    bool fade_out(int frames = 0) override { return current().fade_out(frames); }
    bool fade_to(const Sound& music, int frames) override {
        return current().fade_to(music, frames);
    }
    void stop_effects() override { current().stop_effects(); }
    void stop_all() override { current().stop_all(); }
    bool still_waiting(SoundWatch& watch, bool music = false) override {
        return current().still_waiting(watch, music);
    }
    bool still_waiting_on_channel(SoundWatch& watch, int channel, int sound = 0) override {
        return current().still_waiting_on_channel(watch, channel, sound);
    }
    bool music_playing() const override { return current().music_playing(); }
    bool effect_playing() const override { return current().effect_playing(); }
    void hold_low_volume(bool low) override { current().hold_low_volume(low); }
    void set_low_health_alarm(bool on) override { current().set_low_health_alarm(on); }
    bool low_health_alarm() const override { return current().low_health_alarm(); }
    void set_gen1_music_paused(bool paused) override { current().set_gen1_music_paused(paused); }
    void set_gen1_music_tempo_request(int tempo) override {
        current().set_gen1_music_tempo_request(tempo);
    }
    void set_volume_scale(double scale) override { current().set_volume_scale(scale); }

private:
    class ScreenPlayer;

    const Gen2Options& options_;
    Log& log_;
    OpenStream open_stream_;
    std::vector<Gen2AudioPlayer*> players_;  ///< in the order in which they were made
    std::unique_ptr<Gen2AudioPlayer> first_; ///< leaves the list when it goes: stands after it
};

} // namespace tavrel
