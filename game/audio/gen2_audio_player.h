#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/audio/gen1_sound_driver.h"
#include "game/audio/gen2_sound_driver.h"
#include "game/audio/vell_apu.h"
#include "game/core/ports/sample_stream.h"

namespace tavrel {

class Gen2Options;
class Log;

/// Plays the sounds of any cartridge: one chip, the drivers of both generations, one output stream.
///
/// The stream is the driver's clock: each block that it takes is one driver frame, so music keeps
/// its tempo whatever the display does. SoundDesk makes players and calls
/// service() for them; tests that count frames keep time with advance_driver_frame() instead.
class Gen2AudioPlayer : public SoundPort {
public:
    static constexpr int TARGET_FRAMES_MIN = 3; ///< blocks kept queued at first
    static constexpr int TARGET_FRAMES_MAX = 7;
    static constexpr double STALL_SECONDS = 0.5;
    static constexpr double RESUME_GRACE_SECONDS = 0.1;
    static constexpr double FORGOTTEN_SECONDS = 1.0; ///< an effect that late would only surprise
    static constexpr int SERVICE_GAP_FRAMES = 12;
    static constexpr int WAIT_CAP_FRAMES = 1200;
    static constexpr int MUSIC_WAIT_CAP_FRAMES = 3600;
    static constexpr int LOW_VOLUME = 0x33;

    /// Without a stream the drivers run all the same, but nothing is heard.
    Gen2AudioPlayer(const Gen2Options& options, Log& log,
                    std::unique_ptr<SampleStream> stream = nullptr);
    ~Gen2AudioPlayer() override;

    /// Once per display frame: takes over changed settings and tops the stream up.
    void service(double seconds);

    /// One driver frame without rendering, once per handheld frame. From the first call on the
    /// stream is left alone for good.
    void advance_driver_frame();

    /// The program came back from sleep or into focus: an output that is stuck is soon replaced.
    void resumed();

    SoundResult play(const Sound& sound) override;
    void play_text_sound(int id, bool cry, const GameData* data) override;
    SoundResult play_zumbrel_clip(ByteView clip) override;
    bool fade_out(int frames = 0) override;
    bool fade_to(const Sound& music, int frames) override;
    void stop_effects() override { driver_->stop_effects(); }
    void stop_all() override;
    bool still_waiting(SoundWatch& watch, bool music = false) override;
    bool still_waiting_on_channel(SoundWatch& watch, int channel, int sound = 0) override;
    bool music_playing() const override { return driver_->music_playing(); }
    bool effect_playing() const override { return driver_->effect_playing(); }
    void hold_low_volume(bool low) override;
    void set_low_health_alarm(bool on) override { driver_->set_low_health_alarm(on); }
    bool low_health_alarm() const override { return driver_->low_health_alarm(); }
    void set_gen1_music_paused(bool paused) override { driver_->pause_music(paused); }
    void set_gen1_music_tempo_request(int tempo) override { gen1_.tempo_request = tempo; }
    void set_volume_scale(double scale) override;
    std::unique_ptr<SoundPort> new_player() override { return std::make_unique<SilentPort>(); }

    /// The sound of a move being swapped for another. The third edition has it in one bank only, so
    /// the music pauses for it.
    void play_gen1_forget_swap(const Sound& sound);

    /// Driver frames so far: the clock of all waits.
    std::int64_t timeline_updates() const { return timeline_updates_; }

    /// What goes on inside, for tools and the log.
    Record audio_status() const;

private:
    void use(const SharedSoundAssets& assets);
    bool sound_active() const { return gen1_.has_clip() || driver_->any_channel_active(); }

    void start_output();
    void watch_output(double seconds, int pushed);
    void apply_settings();

    void run_driver_frame();
    bool still_served(SoundWatch& watch, int cap);

    const Gen2Options& options_;
    Log& log_;
    std::unique_ptr<SampleStream> stream_;

    VellApu apu_;
    std::optional<PlayingMusic> music_;
    Gen2SoundDriver gen2_{{apu_, music_, [this] { start_output(); }}, log_};
    Gen1SoundDriver gen1_{{apu_, music_, [this] { start_output(); }}, log_};
    SoundDriver* driver_ = &gen2_; ///< the one that runs and answers
    double volume_scale_ = 1.0;

    std::vector<StereoSample> block_;
    std::int64_t timeline_updates_ = 0;
    bool driven_ = false;
    int target_frames_ = TARGET_FRAMES_MIN;
    int capacity_ = 0; ///< the most that the stream has ever had room for
    double starved_seconds_ = 0.0;
    int underruns_ = 0;
    int restarts_ = 0;
};

} // namespace tavrel
