/*
 * Records what a command plays, as a mixed track and as a list of requests with their frames. Ear
 * stands in front of the real player, notes requests and passes them on; behind it a SoundDesk
 * renders into Streams, which add their blocks to one shared buffer. Both go by the owner's frame
 * number, which end_frame() raises, so it has to be called once after every frame. Without --heard
 * neither desk nor ear exists, and a silent port is handed out.
 */
#include "workbench/heard_sounds.h"

#include <cmath>

#include "game/audio/vell_apu.h"
#include "game/audio/vell_audio_render.h"
#include "game/core/files/files.h"
#include "game/core/handheld.h"
#include "game/core/text.h"

namespace tavrel::workbench {

/// Takes one block of each player in each frame, and mixes them.
class HeardSounds::Stream : public SampleStream {
public:
    explicit Stream(HeardSounds& owner) : owner_(owner) {}

    void start() override { playing_ = true; }
    void stop() override { playing_ = false; }
    void discard() override { playing_ = false; }
    bool playing() const override { return playing_; }
    // Once a block has been taken for the present frame there is no room until end_frame() raises
    // the number. This ties sound to frames and not to real time.
    int room() const override { return taken_ == owner_.frame_ ? 0 : VellApu::SAMPLES_PER_FRAME; }
    void push(std::span<const StereoSample> samples) override {
        constexpr double FULL_SCALE = 32768.0;
        taken_ = owner_.frame_;
        // Two values per sample, left and right: the block of frame 3 starts at 6 *
        // SAMPLES_PER_FRAME. A frame in which nothing is pushed stays zero, which is silence.
        const std::size_t place = 2 * static_cast<std::size_t>(taken_) * VellApu::SAMPLES_PER_FRAME;
        // The buffer only grows, since another player may already have written further.
        owner_.samples_.resize(std::max(owner_.samples_.size(), place + 2 * samples.size()));
        auto out = owner_.samples_.begin() + static_cast<std::ptrdiff_t>(place);
        // Values are added to what other players left there. In 32 bits two of them at full scale,
        // 65536 together, still fit.
        for (const StereoSample& sample : samples) {
            *out++ += static_cast<std::int32_t>(std::lround(sample.left * FULL_SCALE));
            *out++ += static_cast<std::int32_t>(std::lround(sample.right * FULL_SCALE));
        }
    }

private:
    HeardSounds& owner_;
    bool playing_ = false;
    // No frame has this number, so there is room in frame 0.
    int taken_ = -1;
};

/// Writes down what is asked of a player.
class HeardSounds::Ear : public SoundPort {
public:
    Ear(HeardSounds& owner, std::unique_ptr<SoundPort> player)
        : owner_(owner), player_(std::move(player)) {}

    SoundResult play(const Sound& sound) override {
        // The player is asked first, because the note tells how it went: played, already going on,
        // or unheard.
        const SoundResult result = player_->play(sound);
        note(std::string(enum_names(sound.kind)[static_cast<std::size_t>(sound.kind)]) + " " +
             name_of(sound) +
             (result.played      ? ""
              : result.continued ? " goes on"
                                 : " unheard"));
        return result;
    }
    void play_text_sound(int id, bool cry, const GameData* data) override {
        note((cry ? "text cry " : "text sound ") + std::to_string(id));
        player_->play_text_sound(id, cry, data);
    }
    SoundResult play_zumbrel_clip(ByteView clip) override {
        note("clip");
        return player_->play_zumbrel_clip(clip);
    }
    bool fade_out(int frames) override {
        note("fade out " + std::to_string(frames));
        return player_->fade_out(frames);
    }
    bool fade_to(const Sound& music, int frames) override {
        const bool fades = player_->fade_to(music, frames);
        note("fade to " + name_of(music) + (fades ? "" : " goes on"));
        return fades;
    }
    void stop_effects() override {
        note("stop effects");
        player_->stop_effects();
    }
    void stop_all() override {
        note("stop all");
        player_->stop_all();
    }
    bool still_waiting(SoundWatch& watch, bool music) override {
        return noted_wait(player_->still_waiting(watch, music));
    }
    bool still_waiting_on_channel(SoundWatch& watch, int channel, int sound) override {
        return noted_wait(player_->still_waiting_on_channel(watch, channel, sound));
    }
    bool music_playing() const override { return player_->music_playing(); }
    bool effect_playing() const override { return player_->effect_playing(); }
    void hold_low_volume(bool low) override { player_->hold_low_volume(low); }
    void set_low_health_alarm(bool on) override {
        // Only a change is noted, so setting the alarm anew in every frame doesn't fill the list.
        // The old state has to be read before the new one is passed on.
        if (on != low_health_alarm()) {
            note(on ? "alarm" : "alarm off");
        }
        player_->set_low_health_alarm(on);
    }
    bool low_health_alarm() const override { return player_->low_health_alarm(); }
    void set_gen1_music_paused(bool paused) override { player_->set_gen1_music_paused(paused); }
    void set_gen1_music_tempo_request(int tempo) override {
        player_->set_gen1_music_tempo_request(tempo);
    }
    void set_volume_scale(double scale) override { player_->set_volume_scale(scale); }
    std::unique_ptr<SoundPort> new_player() override {
        // Further players get an ear too, with the same owner, so their requests end up in the
        // same list.
        return std::make_unique<Ear>(owner_, player_->new_player());
    }

private:
    static std::string name_of(const Sound& sound) {
        // Bank 2 and id 5 give "2:5"; a sound without an id above 0 is told by its index.
        return sound.sound_id > 0 ? format_text("%d:%d", sound.bank, sound.sound_id)
                                  : std::to_string(sound.index);
    }
    bool noted_wait(bool waits) {
        // One wait is enough for the whole frame; a later "no" doesn't wipe it out.
        owner_.waits_ |= waits;
        return waits;
    }
    void note(const std::string& what) {
        owner_.asked_.emplace_back(std::to_string(owner_.frame_) + " " + what);
    }

    HeardSounds& owner_;
    const std::unique_ptr<SoundPort> player_;
};

HeardSounds::HeardSounds(const Call& call) : file_(path_of(call.launch.value_of("--heard"))) {
    if (!file_.empty()) {
        auto desk = std::make_unique<SoundDesk>(options_, log_,
                                                [this] { return std::make_unique<Stream>(*this); });
        // The ear takes ownership, but only as a SoundPort, so a plain pointer is kept for tick().
        // It stays valid as long as the ear does.
        desk_ = desk.get();
        ear_ = std::make_unique<Ear>(*this, std::move(desk));
    }
}

// Stands here because Ear is only complete in this file, and the pointer to it needs that to
// delete it.
HeardSounds::~HeardSounds() = default;

SoundPort& HeardSounds::port() {
    return ear_ ? static_cast<SoundPort&>(*ear_) : silence_;
}

void HeardSounds::end_frame() {
    if (desk_) {
        // The desk ticks before the number is raised, so the blocks it pushes belong to the frame
        // that is ending. Then the frame's waits are handed over and cleared for the next one.
        desk_->tick(1 / FRAMES_PER_SECOND);
        ++frame_;
        keeps_waiting_ = std::exchange(waits_, false);
    }
}

void HeardSounds::tell(Record& answer) const {
    if (desk_) {
        answer["heard"] = asked_;
        answer["sound"] = VellAudioRender::write_wav(file_, samples_).to_record();
    }
}

} // namespace tavrel::workbench
