/*
 * Starts, stops and fades sounds by setting up the slots whose programs play them. start_sound()
 * takes a request by number: music clears the music slots, an effect must win its slots through
 * claim_slots(), and set_up() then points each slot at its program. The slots share one mark of
 * ownership, sound_id: nonzero holds a slot, and its size helps decide who may take it. Fade and
 * alarm advance by one call a frame, and a recorded clip borrows the wave voice between
 * begin_zumbrel_clip() and end_zumbrel_clip().
 */
#include "game/audio/gen1_sound_engine.h"

#include <algorithm>
#include <utility>

#include "game/audio/sound_registers.h"
#include "game/audio/vell_apu.h"
#include "game/core/sound/gen1_sfx.h"

namespace tavrel {

using namespace registers;

namespace {

constexpr int BATTLE_SFX_START = 157;
constexpr int BATTLE_SFX_END = 234;

/// NR10 as every start and stop leaves it: no sweep.
constexpr int SWEEP_OFF = 8;

// A cycle of the low-health alarm counts down from here; the low tone starts on its way.
constexpr int ALARM_FRAMES = 30;
constexpr int ALARM_LOW_FRAME = 20;

constexpr int VOICE_3_SIDES = 0x44;

int header_of(int id) {
    return Gen1SoundEngine::HEADER_TABLE_ADDRESS + Gen1SoundEngine::HEADER_ENTRY_SIZE * id;
}

/// Slot of an entry, or -1: a few unused entries name slots that do not exist.
int slot_of(const SoundBank& bank, int entry) {
    const int slot = bank.at(entry) & 0x0F;
    return slot < Gen1SoundEngine::NUM_CHANNELS ? slot : -1;
}

} // namespace

// Goes back to the defaults, so note_delay is 1 and the next frame reads the program, yet carries
// over the three values that outlive a sound.
void Gen1SoundEngine::Slot::clear() {
    Slot fresh;
    fresh.note_delay_fraction = note_delay_fraction;
    fresh.octave = octave;
    fresh.volume = volume;
    *this = std::move(fresh);
}

void Gen1SoundEngine::set_assets(SharedSoundAssets assets) {
    sounds_ = std::move(assets);
    if (!bank_is_registered(audio_rom_bank) && sounds_ && !sounds_->banks.empty()) {
        audio_rom_bank = sounds_->banks.front().bank;
    }
}

bool Gen1SoundEngine::cry_or_battle_effect() const {
    if (is_cry(at(CHAN5).sound_id)) {
        return true;
    }
    // The two numbers are joined bit by bit: an empty slot leaves the other's unchanged, while 160
    // and 200 together give 232. Under ostrin() the range reaches one number further, to 234.
    const int ids = at(CHAN5).sound_id | at(CHAN8).sound_id;
    const int end = ostrin() ? BATTLE_SFX_END + 1 : BATTLE_SFX_END;
    return battle_bank() && ids >= BATTLE_SFX_START && ids < end;
}

bool Gen1SoundEngine::play_music(int bank, int id) {
    if (!bank_is_registered(bank)) {
        return false;
    }
    // A fade still running would otherwise end this music and start its queued sound.
    fade_out_control_ = 0;
    audio_rom_bank = bank;
    saved_rom_bank = bank;
    for (int slot = CHAN5; slot < NUM_CHANNELS; ++slot) {
        at(slot).sound_id = 0;
    }
    play_sound(id);
    return true;
}

void Gen1SoundEngine::play_sound(int id) {
    play_effect(audio_rom_bank, id);
}

void Gen1SoundEngine::play_effect(int bank, int id, bool waited) {
    const int from = bank < 0 ? audio_rom_bank : bank;
    start_sound(id, {sounds_, sounds_ ? sounds_->bank(from) : nullptr}, waited);
}

void Gen1SoundEngine::start_sound(int id, const Source& source, bool over_click) {
    id &= 0xFF;
    if (source.bank == nullptr) {
        return;
    }
    if (id == SFX_STOP_ALL_MUSIC) {
        stop_all();
        return;
    }
    if (id > source.bank->max_sfx_id) {
        reset_music();
    } else if (!claim_slots(id, *source.bank, over_click)) {
        return;
    }
    set_up(id, source);
}

// Lower numbers win and an equal one restarts: a holder of 150 yields to 140 but not to 160. On
// CHAN8 a drum, below 20, displaces nothing by number, while a holder up to 20 yields to any
// number from 20 up.
bool Gen1SoundEngine::may_displace(int slot, int id, bool over_click) const {
    const int holder = at(slot).sound_id;
    if (holder == 0 || (over_click && holder == Gen1Sfx::SFX_PRESS_AB)) {
        return true;
    }
    if (slot == CHAN8) {
        return id >= NOISE_INSTRUMENTS_END && (holder <= NOISE_INSTRUMENTS_END || id <= holder);
    }
    return id <= holder;
}

bool Gen1SoundEngine::claim_slots(int id, const SoundBank& bank, bool over_click) {
    // The top two bits of the first header byte hold the entry count less one: 0x84 gives 2, so
    // entries 2, 1 and 0 are visited. Further entries sit in the headers of the next numbers.
    for (int entry = bank.at(header_of(id)) >> 6; entry >= 0; --entry) {
        const int slot = slot_of(bank, header_of(id + entry));
        if (slot < 0) {
            continue;
        }
        if (!may_displace(slot, id, over_click)) {
            return false;
        }
        clear_effect_slot(slot);
    }
    return true;
}

void Gen1SoundEngine::clear_effect_slot(int slot) {
    at(slot).clear();
    if (slot == CHAN5) {
        apu_.write(NR10, SWEEP_OFF);
    }
}

void Gen1SoundEngine::set_up(int id, const Source& source) {
    const int last = source.bank->at(header_of(id)) >> 6;
    for (int entry = 0; entry <= last; ++entry) {
        const int header = header_of(id + entry);
        const int slot = slot_of(*source.bank, header);
        if (slot < 0) {
            continue;
        }
        Slot& s = at(slot);
        s.source = source;
        s.command_pointer = static_cast<std::uint16_t>(source.bank->at(header + 1) |
                                                       source.bank->at(header + 2) << 8);
        s.sound_id = static_cast<std::uint8_t>(id);
        s.noise_or_sfx = s.noise_or_sfx || slot >= CHAN4;
    }
    if (!is_cry(id)) {
        return;
    }
    // A cry holds all effect slots, so that no music is heard. The wave slot waits for the end on a
    // byte that no sound uses.
    for (int slot = CHAN5; slot < NUM_CHANNELS; ++slot) {
        at(slot).sound_id = static_cast<std::uint8_t>(id);
        at(slot).source = source;
    }
    at(CHAN7).command_pointer = HEADER_TABLE_ADDRESS + 1;
    // Only the first of overlapping cries saves the volume; a second would store the MAX_VOLUME
    // set here.
    if (saved_volume_ == 0) {
        saved_volume_ = apu_.read(NR50);
        apu_.write(NR50, MAX_VOLUME);
    }
}

void Gen1SoundEngine::reset_music() {
    parked_effect_ = 0;
    music_wave_instrument_ = 0;
    sfx_wave_instrument_ = 0;
    music_tempo = DEFAULT_TEMPO;
    for (int slot = 0; slot < NUM_MUSIC_CHANS; ++slot) {
        at(slot).clear();
    }
    stereo_panning_ = 0xFF;
    apu_.write(NR50, 0);
    apu_.write(NR10, SWEEP_OFF);
    apu_.write(NR51, 0);
    apu_.write(NR30, 0);
    apu_.write(NR30, 0x80);
    apu_.write(NR50, MAX_VOLUME);
}

void Gen1SoundEngine::stop_all() {
    static constexpr std::pair<int, int> WRITES[] = {
        {NR52, 0x80},      {NR30, 0x80}, {NR51, 0},    {NR32, 0},
        {NR10, SWEEP_OFF}, {NR12, 8},    {NR22, 8},    {NR42, 8},
        {NR14, 0x40},      {NR24, 0x40}, {NR44, 0x40}, {NR50, MAX_VOLUME},
    };
    // NR52 must come first, since the chip ignores the other writes here while its power is off.
    // An envelope of 8 keeps a voice's converter on at volume 0.
    for (const auto& [address, value] : WRITES) {
        apu_.write(address, value);
    }
    parked_effect_ = 0;
    mute_audio_and_pause_music = 0;
    music_wave_instrument_ = 0;
    sfx_wave_instrument_ = 0;
    music_tempo = DEFAULT_TEMPO;
    sfx_tempo_ = DEFAULT_TEMPO;
    for (Slot& slot : slots_) {
        const std::uint16_t target = slot.slide_target;
        slot.clear();
        slot.slide_target = ostrin() ? 0 : target;
    }
    stereo_panning_ = 0xFF;
}

void Gen1SoundEngine::stop_sfx() {
    for (int slot = CHAN5; slot < NUM_CHANNELS; ++slot) {
        clear_effect_slot(slot);
    }
}

void Gen1SoundEngine::start_fade(int frames, int queued_id, int queued_bank) {
    // Number 0 means no fade. The frame count is kept in a byte too, so 256 would become 0.
    fade_out_control_ = static_cast<std::uint8_t>(queued_id);
    fade_out_counter_ = static_cast<std::uint8_t>(frames);
    fade_out_reload_ = fade_out_counter_;
    saved_rom_bank = queued_bank > 0 ? queued_bank : audio_rom_bank;
    // The queued sound comes from the cartridge current now, even if set_assets() changes it
    // during the fade.
    fade_sounds_ = sounds_;
}

void Gen1SoundEngine::fade_out_audio() {
    if (fade_out_control_ == 0) {
        if (!no_audio_fade_out) {
            apu_.write(NR50, MAX_VOLUME);
        }
        return;
    }
    // With 7 frames, a step comes in every eighth call. From 0x77 seven steps reach 0 and the next
    // ends the fade, 64 calls in all.
    if (fade_out_counter_ != 0) {
        --fade_out_counter_;
        return;
    }
    fade_out_counter_ = fade_out_reload_;
    const int volume = apu_.read(NR50);
    if (volume != 0) {
        // Each side stops at zero: a song that had set them apart would never fade out.
        const int left = std::max(0, (volume >> 4) - 1);
        const int right = std::max(0, (volume & 0x0F) - 1);
        apu_.write(NR50, left << 4 | right);
        return;
    }
    // The stop puts the volume back to MAX_VOLUME. Only then do the queued sound's cartridge and
    // bank become current, so that play_sound() looks it up there.
    const int queued = std::exchange(fade_out_control_, 0);
    play_sound(SFX_STOP_ALL_MUSIC);
    sounds_ = std::move(fade_sounds_);
    audio_rom_bank = saved_rom_bank;
    play_sound(queued);
}

void Gen1SoundEngine::write_tone(int length, int envelope, int low, int high) {
    apu_.write(NR10, 0);
    apu_.write(NR11, length);
    apu_.write(NR12, envelope);
    apu_.write(NR13, low);
    // Written last, as its bit 7 starts the voice with the values set before.
    apu_.write(NR14, high);
}

void Gen1SoundEngine::do_low_health_alarm() {
    // Tested first because 0xFF also has the alarm bit set and would pass for frame 127 of a
    // cycle.
    if (low_health_alarm == DISABLE_LOW_HEALTH_ALARM) {
        low_health_alarm = 0;
        at(CHAN5).sound_id = 0;
        write_tone(0, 0, 0, 0x80);
        return;
    }
    if ((low_health_alarm & LOW_HEALTH_ALARM) == 0) {
        return;
    }
    // The call that plays the high tone stores 30, the twelfth call finds 20 and plays the low
    // one, and the 32nd finds 0 and starts over: 31 frames a cycle.
    const int frame = low_health_alarm & ~LOW_HEALTH_ALARM;
    if (frame == 0) {
        // Frequency 0x750 is about 745 Hz; the low tone's 0x6EE is about 478 Hz.
        write_tone(0xA0, 0xE2, 0x50, 0x87);
        low_health_alarm = LOW_HEALTH_ALARM | ALARM_FRAMES;
        return;
    }
    if (frame == ALARM_LOW_FRAME) {
        write_tone(0xB0, 0xE2, 0xEE, 0x86);
    }
    at(CHAN5).sound_id = CRY_SFX_END; // held by no sound: its partner stays silent
    --low_health_alarm;
}

void Gen1SoundEngine::play_vell_flute_in_battle(std::span<const int> pointers) {
    // The sound is started first, since set_up() would overwrite the pointers. Fewer than three
    // pointers leave the remaining slots on their own programs.
    play_sound(Gen1Sfx::SFX_CAUGHT_MON);
    for (int i = 0; i < 3 && i < static_cast<int>(pointers.size()); ++i) {
        at(CHAN5 + i).command_pointer =
            static_cast<std::uint16_t>(pointers[static_cast<std::size_t>(i)]);
    }
}

// Has to follow play_music(), whose set_up() writes the same pointers. Slots outside 0 to 3 are
// skipped, so effects are not redirected.
void Gen1SoundEngine::overwrite_channel_pointers(std::span<const Sound::ChannelStart> starts) {
    for (const auto& [slot, address] : starts) {
        if (slot >= 0 && slot < NUM_MUSIC_CHANS) {
            at(slot).command_pointer = static_cast<std::uint16_t>(address);
        }
    }
}

void Gen1SoundEngine::begin_zumbrel_clip(Bytes clip) {
    apu_.write(NR52, 0x80);
    volume_before_clip_ = apu_.read(NR50);
    apu_.write(NR50, MAX_VOLUME);
    // The voice is off while its wave memory is read and filled. 0xFF makes the wave flat, so it
    // brings no tone of its own.
    apu_.write(NR30, 0);
    for (int i = 0; i < WAVE_RAM_SIZE; ++i) {
        saved_wave_[static_cast<std::size_t>(i)] = apu_.read(WAVE_RAM + i);
        apu_.write(WAVE_RAM + i, 0xFF);
    }
    apu_.write(NR30, 0x80);
    apu_.write(NR51, apu_.read(NR51) | VOICE_3_SIDES);
    apu_.write(NR31, 0xFF);
    apu_.write(NR32, 0x20);
    apu_.write(NR33, 0xFF);
    apu_.write(NR34, 0x87);
    apu_.channel_gain[CHAN3] = static_cast<float>(sfx_gain); // whatever the music left there
    apu_.start_pcm(std::move(clip), CLIP_BITS_PER_FRAME);
}

// Call it only after begin_zumbrel_clip(), which fills saved_wave_; otherwise the wave memory is
// overwritten with bytes that are not the music's.
void Gen1SoundEngine::end_zumbrel_clip() {
    apu_.write(NR52, 0x80);
    apu_.write(NR30, 0);
    for (int i = 0; i < WAVE_RAM_SIZE; ++i) {
        apu_.write(WAVE_RAM + i, saved_wave_[static_cast<std::size_t>(i)]);
    }
    apu_.write(NR30, 0x80);
    apu_.write(NR51, apu_.read(NR51) & ~VOICE_3_SIDES);
    if (const int before = std::exchange(volume_before_clip_, MAX_VOLUME); before != MAX_VOLUME) {
        apu_.write(NR50, before);
    }
    for (int slot = CHAN5; slot < NUM_CHANNELS; ++slot) {
        at(slot).sound_id = 0;
    }
}

int Gen1SoundEngine::channel_sound_id(int slot) const {
    return slot >= 0 && slot < NUM_CHANNELS ? at(slot).sound_id : 0;
}

int Gen1SoundEngine::channel_command_pointer(int slot) const {
    return slot >= 0 && slot < NUM_CHANNELS ? at(slot).command_pointer : 0;
}

// A freshly cleared slot has a delay of 1 too, so an idle voice does not hold this back.
bool Gen1SoundEngine::music_notes_ending() const {
    return at(0).note_delay == 1 && at(1).note_delay == 1 && at(CHAN3).note_delay == 1;
}

bool Gen1SoundEngine::music_channels_active() const {
    return held(0) || held(1) || held(CHAN3) || held(CHAN4);
}

bool Gen1SoundEngine::sfx_active() const {
    return sound_to_finish() || held(CHAN7);
}

// A running alarm holds CHAN5 and so counts as well.
bool Gen1SoundEngine::sound_to_finish() const {
    return held(CHAN5) || held(CHAN5 + 1) || held(CHAN8);
}

} // namespace tavrel
