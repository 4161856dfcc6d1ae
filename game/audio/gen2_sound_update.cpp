/*
 * Plays one frame: each running channel reads its program when its note is over, has its pitch and
 * duty bent, and writes its voice's registers. The bending works on the track_ values, copies made
 * for the frame, while the note flags tell write_voice() what to write. Music channels come before
 * effects and keep time even while an effect holds their voice. Alarm and fade follow, and the
 * overall volume and sides go to the chip last, since both steps can change them.
 */
#include <algorithm>
#include <bit>

#include "game/audio/gen2_sound_engine.h"
#include "game/audio/sound_registers.h"
#include "game/audio/vell_apu.h"

namespace tavrel {

using namespace registers;

namespace {

constexpr int RESTART = 0x80; ///< bit of a voice's last register that starts it anew

/// NR52 as a resting voice leaves it.
constexpr int REST_MASKS[] = {0x8E, 0x8D, 0x8B, 0x87};

// The low-health alarm: a high and a low tone in a cycle of 30 frames.
constexpr int ALARM_CYCLE = 30;
// The high tone has frames 0 to 15, the low one 16 to 29.
constexpr int ALARM_LOW_FRAME = 16;
// Register values, not hertz: 131072 / (2048 - 0x750) is about 745 Hz, and 0x6EE gives about 478
// Hz.
constexpr int ALARM_HIGH_TONE = 0x750;
constexpr int ALARM_LOW_TONE = 0x6EE;

} // namespace

void Gen2SoundEngine::update_sound() {
    if (!music_playing) {
        return;
    }
    // Taken before the channels run, because reading a program can end an effect within this
    // frame.
    std::array<bool, NUM_MUSIC_CHANNELS> loud{}; // as effects are; one that ends still writes
    for (int voice = SQUARE_1; voice <= NOISE; ++voice) {
        loud[static_cast<std::size_t>(voice)] =
            effect_on(voice) || (voice == SQUARE_1 && alarm_on());
    }
    // Collected anew from the channels that hold their voice, so a side closes once nobody asks
    // for it.
    sound_output = 0;
    for (cur_ = 0; cur_ < NUM_CHANNELS; ++cur_) {
        if (channel().channel_on) {
            step_channel();
        }
    }
    // The loop leaves 8 here, which channel() must not use as an index.
    cur_ = 0;
    step_alarm();
    // Before the writes, so a lowered volume counts at once. If the fade ends here, init_sound()
    // has cleared sound_output and this frame stays silent.
    step_fade();
    apu_.write(NR50, volume);
    apu_.write(NR51, sound_output);
    for (std::size_t voice = 0; voice < loud.size(); ++voice) {
        apu_.channel_gain[voice] = static_cast<float>(loud[voice] ? sfx_gain : music_gain);
    }
}

void Gen2SoundEngine::step_channel() {
    Channel& c = channel();
    // A note of duration 3 counts to 2 and 1 in the next two frames, and the third reads on: three
    // frames in all. Durations 0 and 1 both last one frame.
    if (c.note_duration < 2) {
        c.vibrato_delay_count = c.vibrato_delay;
        c.pitch_slide = false;
        parse_music();
    } else {
        --c.note_duration;
    }
    step_slide();
    // Copies, so that offset and vibrato start from the plain note each frame instead of adding up
    // in the channel.
    track_duty_ = c.duty_cycle;
    track_envelope_ = c.volume_envelope;
    track_frequency_ = c.frequency;
    bend_note();
    step_drum();
    // Turns the music's output into a rest while its program and timing run on.
    if (sfx_priority != 0 && !is_effect(cur_) && sfx_active()) {
        c.note.rest = true;
    }
    // The order of the test matters: effect_on() takes a voice, and an effect channel's index
    // would lead past the array.
    if (is_effect(cur_) || !effect_on(cur_)) {
        write_voice();
        sound_output |= c.tracks;
    }
    c.note = {};
}

/// Upwards the fraction adds up to whole steps. Downwards only what is left in the carry counts,
/// which a note has just cleared: the slide falls by whole steps alone.
void Gen2SoundEngine::step_slide() {
    Channel& c = channel();
    if (!c.pitch_slide) {
        return;
    }
    // Upwards, a carry of 0x90 and a fraction of 0x80 make 0x110: the carry keeps 0x10 and the
    // step grows by one.
    const int added = c.pitch_slide_up ? c.pitch_slide_carry + c.pitch_slide_amount_fraction
                                       : 2 * c.pitch_slide_carry;
    c.pitch_slide_carry = static_cast<std::uint8_t>(added);
    const int step = c.pitch_slide_amount + (added > 0xFF ? 1 : 0);
    const auto next = static_cast<std::uint16_t>(c.frequency + (c.pitch_slide_up ? step : -step));
    // A step that would pass the target is dropped, not shortened. From 0x6FE towards 0x700 in
    // steps of 4 the slide ends at 0x6FE.
    if (c.pitch_slide_up ? next > c.pitch_slide_target : next < c.pitch_slide_target) {
        c.pitch_slide = false;
        c.pitch_slide_up = false;
        return;
    }
    c.frequency = next;
    c.note.freq_override = true;
    c.note.duty_override = true;
}

/// Duty rotation, pitch offset and vibrato, which all change what this frame writes.
void Gen2SoundEngine::bend_note() {
    Channel& c = channel();
    if (c.duty_loop) {
        // The pattern holds four duties of two bits, and the top pair counts after each turn: 0x1B
        // gives 0x40, 0x80, 0xC0, 0x00 and begins again.
        c.duty_cycle_pattern = std::rotl(c.duty_cycle_pattern, 2);
        track_duty_ = c.duty_cycle_pattern & 0xC0;
        c.note.duty_override = true;
    }
    if (c.pitch_offset_enabled) {
        track_frequency_ += c.pitch_offset;
    }
    if (!c.vibrato) {
        return;
    }
    if (c.vibrato_delay_count != 0) {
        --c.vibrato_delay_count;
        return;
    }
    if (c.vibrato_extent == 0) {
        return;
    }
    // The low half counts down and the high half holds its reload value. From 0x33 three frames
    // pass, and the fourth bends the pitch and restores 0x33.
    if ((c.vibrato_rate & 0x0F) != 0) {
        --c.vibrato_rate;
        return;
    }
    c.vibrato_rate |= c.vibrato_rate >> 4;
    c.vibrato_up = !c.vibrato_up;
    const int low = track_frequency_ & 0xFF;
    // The high half of the extent bends up, the low half down. The limits keep the result within
    // the low byte, as write_voice() sends only that byte for vibrato: 0xFE + 4 stays at 0xFF.
    const int bent = c.vibrato_up ? std::min(0xFF, low + (c.vibrato_extent >> 4))
                                  : std::max(0, low - (c.vibrato_extent & 0x0F));
    track_frequency_ = static_cast<std::uint16_t>((track_frequency_ & 0xFF00) | bent);
    c.note.vibrato_override = true;
}

void Gen2SoundEngine::step_drum() {
    Channel& c = channel();
    const Channel& noise_effect = channels[NUM_MUSIC_CHANNELS + NOISE];
    // The drum stream is shared, so the music's channel must not advance it while an effect plays
    // drums.
    if (!c.noise || (!is_effect(cur_) && noise_effect.channel_on && noise_effect.noise)) {
        return;
    }
    if (drum_delay_ != 0) {
        --drum_delay_;
        return;
    }
    if (drum_address_ == 0) {
        return;
    }
    const int length = drum_byte(drum_address_);
    // The address stays on the end mark, so nothing more sounds until a new one is set.
    if (length == 0xFF) {
        return;
    }
    // A length of 3 sets 4, which takes four frames to count down; the next entry is read in the
    // fifth.
    drum_delay_ = (length & 0x0F) + 1;
    track_envelope_ = drum_byte(drum_address_ + 1);
    track_frequency_ = drum_byte(drum_address_ + 2);
    drum_address_ += 3;
    c.note.noise_sampling = true;
}

// Addresses are the cartridge's own and are shifted to the start of the loaded drum kits. Anything
// outside them reads as 0xFF, which step_drum() takes as the end when it stands in the length's
// place.
std::uint8_t Gen2SoundEngine::drum_byte(int address) const {
    if (!drum_sounds_ || !drum_sounds_->drumkits) {
        return 0xFF;
    }
    const Bytes& kits = *drum_sounds_->drumkits;
    const std::int64_t offset = std::int64_t{address & 0xFFFF} - drum_sounds_->drumkits_address;
    return offset >= 0 && offset < static_cast<std::int64_t>(kits.size())
               ? kits[static_cast<std::size_t>(offset)]
               : 0xFF;
}

// One case wins per frame: a rest over a new note, then slide, vibrato and duty alone. Only a new
// note restarts a sounding voice; the later cases leave its envelope running.
void Gen2SoundEngine::write_voice() {
    const int voice = voice_of(cur_);
    const Channel::NoteFlags note = channel().note;
    if (voice == SQUARE_1) {
        if (cur_ == SQUARE_1 && alarm_on()) {
            return; // the alarm has the voice
        }
        if (note.pitch_sweep) {
            apu_.write(NR10, pitch_sweep_value_);
        }
    }
    const int block = VOICE_BLOCKS[voice];
    const int low = track_frequency_ & 0xFF;
    const int high = track_frequency_ >> 8;
    const auto write_duty = [&] {
        // The low six bits are the voice's length and must survive a change of duty.
        apu_.write(block + 1, (apu_.read(block + 1) & 0x3F) | track_duty_);
    };
    if (note.rest) {
        apu_.write(NR52, apu_.read(NR52) & REST_MASKS[voice]);
        clear_voice(voice);
    } else if (note.noise_sampling) {
        if (voice == WAVE) {
            start_wave_note();
            return;
        }
        apu_.write(block + 1, voice == NOISE ? 0x3F : 0x3F | track_duty_);
        apu_.write(block + 2, track_envelope_);
        apu_.write(block + 3, low);
        apu_.write(block + 4, voice == NOISE ? RESTART : high | RESTART);
    } else if (voice == SQUARE_1 && note.freq_override) {
        // Only the first voice follows a slide; the others hear of it at their next note.
        apu_.write(NR13, low);
        apu_.write(NR14, high);
        if (note.duty_override) {
            write_duty();
        }
    } else if (voice != NOISE && note.vibrato_override) {
        if (voice != WAVE) {
            write_duty();
        }
        apu_.write(block + 3, low);
    } else if (voice <= SQUARE_2 && note.duty_override) {
        write_duty();
    }
}

void Gen2SoundEngine::start_wave_note() {
    apu_.write(NR31, 0x3F);
    // The wave voice is switched off while its samples change and on again before the restart,
    // which needs it powered.
    apu_.write(NR30, 0);
    const SharedSoundAssets& sounds = channel().sounds;
    const ByteView samples =
        sounds && sounds->wave_samples ? ByteView(*sounds->wave_samples) : ByteView();
    // The low half of the envelope byte picks the waveform, the high half the output level.
    // Samples that are not there become 0.
    const std::size_t first = static_cast<std::size_t>(track_envelope_ & 0x0F) * WAVE_RAM_SIZE;
    for (std::size_t i = 0; i < WAVE_RAM_SIZE; ++i) {
        apu_.write(WAVE_RAM + static_cast<int>(i),
                   first + i < samples.size() ? samples[first + i] : 0);
    }
    // Moves the level to bits 5 and 6 of NR32: 0x10 becomes 0x20, full volume.
    apu_.write(NR32, (track_envelope_ & 0xF0) << 1);
    apu_.write(NR30, 0x80);
    apu_.write(NR33, track_frequency_ & 0xFF);
    apu_.write(NR34, track_frequency_ >> 8 | RESTART);
}

void Gen2SoundEngine::step_alarm() {
    if (!alarm_on()) {
        return;
    }
    int frame = low_health_alarm & 0x7F;
    // A tone is written once and then sounds by itself. During effects the cycle counts on without
    // writing, so the alarm comes back at the next change of tone.
    if (!sfx_active() && (frame == 0 || frame == ALARM_LOW_FRAME)) {
        const int tone = frame == 0 ? ALARM_HIGH_TONE : ALARM_LOW_TONE;
        apu_.write(NR10, 0);
        apu_.write(NR11, 0x80);
        apu_.write(NR12, 0xE2);
        apu_.write(NR13, tone & 0xFF);
        apu_.write(NR14, tone >> 8 | RESTART);
    }
    frame = frame + 1 == ALARM_CYCLE ? 0 : frame + 1;
    low_health_alarm = static_cast<std::uint8_t>(frame | 1 << DANGER_ON_BIT);
    // Opens both sides of the first voice only if no channel has opened one, which keeps a panning
    // already chosen.
    if ((sound_output & 0x11) == 0) {
        sound_output |= 0x11;
    }
}

} // namespace tavrel
