#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <utility>

#include "game/core/sound/sound.h"
#include "game/core/sound/sound_assets.h"

namespace tavrel {

class Log;
class VellApu;

/// The sound driver of the second-generation cartridges. It runs their own music, effect and cry
/// programs on eight channels and turns them into register writes, once per handheld frame.
///
/// Channels 0 to 3 play music, 4 to 7 effects and cries. Channel n + 4 takes the chip's voice n
/// from music channel n for as long as it runs; the music's own program and timing run on beneath.
///
/// Call init_sound() once, set_assets() before requests for a cartridge, then update_sound() once
/// per frame and let the chip render afterwards. A channel keeps reading the cartridge it was
/// started from, whatever assets are set later.
class Gen2SoundEngine {
public:
    static constexpr int NUM_MUSIC_CHANNELS = 4;
    static constexpr int NUM_CHANNELS = 8;
    static constexpr int MAX_VOLUME = 0x77;      ///< level 7 on both sides
    static constexpr int DANGER_ON_BIT = 7;      ///< of low_health_alarm
    static constexpr int MAX_PARSE_STEPS = 4096; ///< bytes read without a note stop a channel
    static constexpr int MAX_FADE_FRAMES = 63;

    /// What a channel remembers. Widths matter: the programs rely on values that wrap.
    struct Channel {
        int music_id = 0;
        int music_bank = 0;
        std::uint16_t music_address = 0;
        std::uint16_t last_music_address = 0; ///< where a call returns to
        bool channel_on = false;
        bool subroutine = false;
        bool looping = false;
        bool sfx = false;   ///< notes stand in the effect format
        bool noise = false; ///< notes choose drums
        bool cry = false;
        bool vibrato = false;
        bool pitch_slide = false;
        bool duty_loop = false;
        bool pitch_offset_enabled = false;
        bool vibrato_up = false;
        bool pitch_slide_up = false;
        std::uint8_t condition = 0;
        std::uint8_t duty_cycle = 0; ///< in bits 6 and 7
        std::uint8_t volume_envelope = 0;
        std::uint16_t frequency = 0;
        std::uint8_t pitch = 0;
        std::uint8_t octave = 0;
        std::uint8_t transposition = 0;
        std::uint8_t note_duration = 0;
        std::uint8_t note_duration_modifier = 0; ///< 256ths of a frame carried to the next note
        std::uint8_t loop_count = 0;
        std::uint16_t tempo = 256;
        std::uint8_t tracks = 0; ///< output sides, as NR51 takes them
        std::uint8_t duty_cycle_pattern = 0;
        std::uint8_t vibrato_delay_count = 0;
        std::uint8_t vibrato_delay = 0;
        std::uint8_t vibrato_extent = 0;
        std::uint8_t vibrato_rate = 0;
        std::uint16_t pitch_slide_target = 0;
        std::uint8_t pitch_slide_amount = 0;
        std::uint8_t pitch_slide_amount_fraction = 0;
        std::uint8_t pitch_slide_carry = 0;
        std::uint16_t pitch_offset = 0;
        std::uint8_t note_length = 0;

        /// What the current frame has to write. Cleared after every frame.
        struct NoteFlags {
            bool duty_override = false;
            bool freq_override = false;
            bool pitch_sweep = false;
            bool noise_sampling = false; ///< a note starts
            bool rest = false;
            bool vibrato_override = false;
        } note;

        SharedSoundAssets sounds; ///< the cartridge that the program belongs to
        const SoundBank* program = nullptr;

        std::uint8_t byte_at(int address) const { return program ? program->at(address) : 0xFF; }
    };

    explicit Gen2SoundEngine(VellApu& apu, Log* log = nullptr) : apu_(apu), log_(log) {}

    /// The cartridge that the following requests are about.
    void set_assets(SharedSoundAssets assets) { sounds_ = std::move(assets); }
    const SharedSoundAssets& assets() const { return sounds_; }

    /// Silence: chip, channels, alarm and fade start anew, volume at its highest.
    void init_sound();

    // Requests answer false, and change nothing, when the record's bank is not there.

    /// Starts the channels that the music names; others play on.
    bool play_music(const Sound& record);

    /// Ends all effects and starts this one.
    bool play_sfx(const Sound& record);

    /// The same unless a running effect has a lower number. After a wait it always starts.
    bool play_sfx_gated(const Sound& record, bool after_wait = false);

    /// In stereo starts the effect on the sides of stereo_panning_mask, beside what runs.
    bool play_stereo_sfx(const Sound& record);

    bool play_cry(const Sound& record);

    /// Frees the effect channels without touching the chip.
    void sfx_channels_off();

    /// The volume, as NR50 takes it. While a cry sounds it waits for its end.
    void set_volume(int level);

    /// Lowers the volume a level every `frames` + 1 frames, then starts the record if there is one.
    /// Only the lowest six bits of `frames` count; if they are 0 nothing happens at all.
    void start_fade(int frames, const Sound& next = {});

    bool music_channels_active() const;
    bool sfx_active() const;
    bool any_channel_active() const { return music_channels_active() || sfx_active(); }

    /// One handheld frame.
    void update_sound();

    // What owners set and watch.
    bool music_playing = false; ///< update_sound() works only while true
    bool stereo = false;
    double music_gain = 1.0;
    double sfx_gain = 1.0;
    std::uint8_t volume = 0;           ///< as NR50 takes it; cries raise it while they last
    std::uint8_t last_volume = 0;      ///< kept while a cry plays
    std::uint8_t sound_output = 0;     ///< as NR51 takes it
    std::uint8_t sfx_priority = 0;     ///< 1: music rests while an effect runs
    std::uint8_t low_health_alarm = 0; ///< bit 7 on, below it the frame of its cycle
    std::uint8_t cry_tracks = 0;       ///< sides of cries in stereo
    std::uint8_t stereo_panning_mask = 0;
    int cur_sfx = 0;
    std::array<Channel, NUM_CHANNELS> channels;

private:
    struct Commands;
    enum Voice { SQUARE_1, SQUARE_2, WAVE, NOISE };

    /// Where a channel's program is read from.
    struct Source {
        int music_id = 0;
        int music_bank = 0;
        SharedSoundAssets sounds;
        const SoundBank* program = nullptr;
    };

    static int voice_of(int index) { return index & 3; }
    static bool is_effect(int index) { return index >= NUM_MUSIC_CHANNELS; }
    static std::uint8_t default_tracks(int index) {
        return static_cast<std::uint8_t>(0x11 << voice_of(index));
    }
    Channel& channel() { return channels[static_cast<std::size_t>(cur_)]; }
    const Channel& channel() const { return channels[static_cast<std::size_t>(cur_)]; }

    std::optional<Source> source_of(const Sound& record) const;
    int load_channel(int address, const Source& source);
    template <typename Start>
    void load_header(const Sound& record, const Source& source, Start start);
    void start_channel(int index);
    void clear_voice(int voice);
    void silence_effect(int voice);
    void stop_drum();
    bool cry_sounds() const;
    void end_cry();
    std::uint8_t drum_byte(int address) const;
    bool effect_on(int voice) const {
        return channels[static_cast<std::size_t>(NUM_MUSIC_CHANNELS + voice)].channel_on;
    }

    bool alarm_on() const { return (low_health_alarm >> DANGER_ON_BIT) != 0; }

    void parse_music();
    void end_channel();
    void read_effect_note(int byte);
    void read_drum_note(int byte);
    void read_music_note(int byte);
    void set_note_duration(int units);
    void set_group_tempo(int tempo);
    int frequency_of(int pitch, int octave) const;
    void set_up_slide();
    std::uint8_t next_byte();
    int next_word();

    void step_channel();
    void step_slide();
    void bend_note();
    void step_drum();
    void write_voice();
    void start_wave_note();
    void step_alarm();
    void step_fade();

    VellApu& apu_;
    Log* log_;
    SharedSoundAssets sounds_;

    int cur_ = 0;                 ///< index of the channel being worked on
    std::uint8_t track_duty_ = 0; ///< this and the next two: what its frame sounds like
    std::uint8_t track_envelope_ = 0;
    std::uint16_t track_frequency_ = 0;
    std::uint8_t pitch_sweep_value_ = 0;
    int slide_hold_ = 0; ///< frames of a note that its slide leaves out
    int cry_pitch_ = 0;
    int cry_length_ = 0;

    // One stream of drum entries for the whole driver, shared by both noise channels.
    SharedSoundAssets drum_sounds_;
    std::uint16_t drum_address_ = 0; ///< 0: none
    int drum_delay_ = 0;
    int music_drumkit_ = 0;
    int sfx_drumkit_ = 0;

    int music_fade_ = 0;
    int music_fade_count_ = 0;
    Sound music_fade_record_;
    SharedSoundAssets music_fade_sounds_;
};

} // namespace tavrel
