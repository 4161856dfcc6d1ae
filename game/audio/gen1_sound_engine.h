#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "game/core/bytes.h"
#include "game/core/sound/gen1_sfx.h"
#include "game/core/sound/sound.h"
#include "game/core/sound/sound_assets.h"
#include "game/gen1/layout/audio.h"
#include "game/gen1/layout/field/companion.h"

namespace tavrel {

class Log;
class VellApu;

/// The sound driver of the first-generation cartridges. It runs the programs of whole sound banks
/// on eight slots and turns them into register writes.
///
/// Slots 0 to 3 play music, 4 to 7 effects; slots s and s + 4 are partners that share the chip's
/// voice s. An effect that holds a slot silences its partner, whose own timing runs on. Sounds have
/// numbers within their bank: 1 to 19 are drums, 20 to 133 cries, above the bank's highest effect
/// comes its music.
///
/// Call set_assets() before requests for a cartridge. In each handheld frame call fade_out_audio(),
/// do_low_health_alarm() and update_music(), in this order, then let the chip render.
class Gen1SoundEngine {
public:
    static constexpr int NUM_CHANNELS = 8;
    static constexpr int NUM_MUSIC_CHANS = 4;
    static constexpr int CHAN3 = 2, CHAN4 = 3, CHAN5 = 4, CHAN7 = 6, CHAN8 = 7;
    static constexpr int SFX_STOP_ALL_MUSIC = Gen1Sfx::SFX_STOP_ALL_MUSIC;
    static constexpr int GENERAL_BANK = 2, BATTLE_BANK = 8;
    static constexpr int HEADER_TABLE_ADDRESS = Gen1Layout::AUDIO_HEADER_TABLE;
    static constexpr int HEADER_ENTRY_SIZE = Gen1Layout::AUDIO_HEADER_ENTRY_SIZE;
    static constexpr int MAX_VOLUME = 0x77;
    static constexpr int LOW_HEALTH_ALARM = 0x80;         ///< bit of low_health_alarm: it sounds
    static constexpr int DISABLE_LOW_HEALTH_ALARM = 0xFF; ///< ends it in the next frame
    static constexpr int MAX_PARSE_STEPS = 4096;
    static constexpr int CLIP_BITS_PER_FRAME = Gen1Layout::ZUMBREL_CRY_SAMPLES_PER_FRAME;

    explicit Gen1SoundEngine(VellApu& apu, Log* log = nullptr) : apu_(apu), log_(log) {}

    /// The cartridge that the following requests are about. What plays goes on from its own.
    void set_assets(SharedSoundAssets assets);
    const SharedSoundAssets& assets() const { return sounds_; }
    bool bank_is_registered(int bank) const { return sounds_ && sounds_->bank(bank) != nullptr; }

    /// Makes the bank current, ends all effects and starts the sound. False, and nothing changed,
    /// for a bank that is not there.
    bool play_music(int bank, int id);

    /// From a bank that may be another than the music's; below 0 from that one. The click of a
    /// press gives way to one that somebody waits for.
    void play_effect(int bank, int id, bool waited = false);

    /// Starts a sound of the current bank. An effect that may not displace what holds its slots
    /// starts nothing, yet leaves cleared those it was already granted, last to first.
    void play_sound(int id);

    void stop_sfx();

    /// Lowers the volume a level every `frames` + 1 frames, then ends all sound and starts the
    /// queued one. Id 0 is no fade.
    void start_fade(int frames, int queued_id, int queued_bank);

    /// The flute tune in battle: an effect whose slots run these three programs.
    void play_vell_flute_in_battle(std::span<const int> pointers);

    /// Lets music slots go on from other addresses of their bank.
    void overwrite_channel_pointers(std::span<const Sound::ChannelStart> starts);

    /// Hands the wave voice to a one-bit clip and back. In between the engine is not stepped; the
    /// owner advances the chip's clip instead.
    void begin_zumbrel_clip(Bytes clip);
    void end_zumbrel_clip();

    void fade_out_audio();
    void do_low_health_alarm();
    void update_music();

    /// 0 for an idle slot, or one that does not exist.
    int channel_sound_id(int slot) const;
    int channel_command_pointer(int slot) const;
    bool music_notes_ending() const; ///< the next frame reads all voices but the noise anew
    bool music_channels_active() const;
    bool sfx_active() const;
    bool any_channel_active() const { return music_channels_active() || sfx_active(); }
    bool sound_to_finish() const; ///< an effect that a wait is for; the wave slot does not count

    // What owners set and watch.
    int audio_rom_bank = 0;
    int saved_rom_bank = 0; ///< current again when a fade ends
    std::uint16_t music_tempo = DEFAULT_TEMPO;
    std::uint8_t frequency_modifier = 0; ///< pitch and length of cries and battle effects
    std::uint8_t tempo_modifier = 128;
    std::uint8_t low_health_alarm = 0;
    std::uint8_t mute_audio_and_pause_music = 0; ///< 1 pauses the music, 0 lets it go on
    bool no_audio_fade_out = false;              ///< leaves a lowered volume in place
    int mono_stereo_offset = 0;                  ///< third edition: earphone setting times eight
    double music_gain = 1.0;
    double sfx_gain = 1.0;

private:
    static constexpr int DEFAULT_TEMPO = 256;
    static constexpr int CRY_SFX_START = Gen1Layout::AUDIO_CRY_FIRST_ID, CRY_SFX_END = 134;
    static constexpr int NOISE_INSTRUMENTS_END = CRY_SFX_START; ///< drums of the music come first
    enum Register { DUTY_SOUND_LEN = 1, VOLUME_ENVELOPE, FREQUENCY_LO, FREQUENCY_HI };

    /// Where programs are read from.
    struct Source {
        SharedSoundAssets sounds;
        const SoundBank* bank = nullptr;
    };

    /// Bytes as the handheld keeps them: the programs rely on values that wrap.
    struct Slot {
        Source source;
        std::uint16_t command_pointer = 0;
        std::uint16_t return_address = 0;
        std::uint8_t sound_id = 0;
        bool perfect_pitch = false;
        bool sound_call = false;
        bool noise_or_sfx = false; ///< notes only set a length, unless execute_music
        bool execute_music = false;
        bool vibrato_down = false;
        bool pitch_slide_on = false;
        bool pitch_slide_decreasing = false;
        bool rotate_duty_cycle = false;
        std::uint8_t duty_cycle = 0; ///< in bits 6 and 7
        std::uint8_t duty_cycle_pattern = 0;
        std::uint8_t vibrato_delay = 0;
        std::uint8_t vibrato_extent = 0;
        std::uint8_t vibrato_rate = 0;
        std::uint8_t vibrato_reload = 0;
        std::uint8_t frequency_low = 0;
        std::uint8_t slide_length = 0;
        std::uint8_t slide_steps = 0;
        std::uint8_t slide_steps_fraction = 0;
        std::uint8_t slide_current_fraction = 0;
        std::uint16_t slide_current = 0;
        std::uint16_t slide_target = 0;
        std::uint8_t note_delay = 1; ///< 1: the next frame reads the program; 0 lasts 256 frames
        std::uint8_t loop_counter = 1;
        std::uint8_t note_speed = 1;

        // These outlive the sound.
        std::uint8_t note_delay_fraction = 0;
        std::uint8_t octave = 0;
        std::uint8_t volume = 0;

        void clear();
    };

    enum class Reading { GOES_ON, STOPS };

    static bool is_music(int slot) { return slot < NUM_MUSIC_CHANS; }
    static bool is_wave(int slot) { return slot == CHAN3 || slot == CHAN7; }
    Slot& at(int slot) { return slots_[static_cast<std::size_t>(slot)]; }
    const Slot& at(int slot) const { return slots_[static_cast<std::size_t>(slot)]; }
    bool held(int slot) const { return at(slot).sound_id != 0; }
    bool partner_sounds(int slot) const { return is_music(slot) && held(slot + NUM_MUSIC_CHANS); }
    bool music_rules(int slot) const { return !at(slot).noise_or_sfx || at(slot).execute_music; }
    static bool is_cry(int id) { return id >= CRY_SFX_START && id < CRY_SFX_END; }
    bool ostrin() const { return sounds_ && sounds_->ostrin; } ///< has rules of its own
    bool battle_bank() const { return audio_rom_bank == BATTLE_BANK; }
    bool cry_or_battle_effect() const;

    void start_sound(int id, const Source& source, bool over_click = false);
    bool claim_slots(int id, const SoundBank& bank, bool over_click);
    bool may_displace(int slot, int id, bool over_click) const;
    void clear_effect_slot(int slot);
    void set_up(int id, const Source& source);
    void reset_music();
    void stop_all();
    void write_tone(int length, int envelope, int low, int high);

    void step_slot(int slot);
    void rotate_duty(int slot);
    void step_vibrato(int slot);
    void start_slide(int slot, int frequency);
    void step_slide(int slot);

    void read_next_note(int slot);
    Reading execute(int slot);
    Reading end_sound(int slot);
    void call(int slot);
    void loop(int slot);
    void read_note_type(int slot, int speed);
    void read_vibrato(int slot);
    void read_pitch_slide(int slot);
    void read_tempo(int slot);
    void read_play_sound(int slot);
    void read_effect_note(int slot, int byte);
    void read_drum_note(int slot, int byte);
    void read_note(int slot, int byte);
    std::uint8_t next_byte(int slot);
    std::uint16_t next_word(int slot);
    void set_note_delay(int slot, int byte);

    void write(int slot, Register which, int value);
    void write_duty_and_length(int slot);
    void enable_output(int slot);
    void disable_output(int slot);
    void load_wave(int slot);
    void write_frequency(int slot, int low, int high);
    void rest(int slot);

    VellApu& apu_;
    Log* log_;
    SharedSoundAssets sounds_;
    std::array<Slot, NUM_CHANNELS> slots_;
    std::array<bool, NUM_MUSIC_CHANS>
        effect_heard_{}; ///< by voice; it may ring after its slot's end

    std::uint16_t sfx_tempo_ = DEFAULT_TEMPO;
    std::uint8_t music_wave_instrument_ = 0;
    std::uint8_t sfx_wave_instrument_ = 0;
    std::uint8_t stereo_panning_ = 0xFF;
    std::uint8_t saved_volume_ = 0; ///< kept while a cry plays; 0: none
    std::uint8_t volume_before_clip_ = MAX_VOLUME;

    /// The noise effect that a program took from its slot. Until the wave effect slot ends, drums
    /// are silent.
    std::uint8_t parked_effect_ = 0;

    std::uint8_t fade_out_control_ = 0; ///< the queued sound; 0: no fade
    std::uint8_t fade_out_counter_ = 0;
    std::uint8_t fade_out_reload_ = 0;
    SharedSoundAssets fade_sounds_;
    std::array<std::uint8_t, 16> saved_wave_{};
};

} // namespace tavrel
