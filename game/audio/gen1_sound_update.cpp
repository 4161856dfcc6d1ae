/*
 * Moves every held slot of the first-generation engine on by one frame and turns its state into
 * register writes. Music and effect slots share the chip's voices: voice_of() maps both onto the
 * same registers, and partner_sounds() tells a slot when to keep counting without touching them.
 * update_music() starts the frame; a slot whose delay runs out reads its next note, while the
 * others may rotate the duty and then slide or vibrate. The remaining methods write pitch, rests,
 * panning and wave samples. Last, each voice gets the gain of whichever side, music or effect, it
 * is heard from.
 */
#include <algorithm>
#include <bit>

#include "game/audio/gen1_sound_engine.h"
#include "game/audio/sound_registers.h"
#include "game/audio/vell_apu.h"
#include "game/gen1/layout/audio.h"

namespace tavrel {

using namespace registers;

namespace {

/// Both sides of each voice in NR51.
constexpr int HW_ENABLE_MASKS[] = {0x11, 0x22, 0x44, 0x88};

constexpr int MUTED = 0x80; ///< bit of mute_audio_and_pause_music: the pause has silenced the chip

int voice_of(int slot) {
    return slot % Gen1SoundEngine::NUM_MUSIC_CHANS;
}

} // namespace

void Gen1SoundEngine::update_music() {
    for (int slot = 0; slot < NUM_CHANNELS; ++slot) {
        if (!held(slot)) {
            continue;
        }
        // Effect slots run on through a music pause; music slots stand still, so they resume at
        // the very note where they stopped.
        if (!is_music(slot) || mute_audio_and_pause_music == 0) {
            step_slot(slot);
        } else if ((mute_audio_and_pause_music & MUTED) == 0) {
            // The flag makes the silencing happen once per pause. Repeating it each frame would
            // also cut off effects that play meanwhile.
            mute_audio_and_pause_music |= MUTED;
            apu_.write(NR51, 0);
            apu_.write(NR30, 0);
            apu_.write(NR30, 0x80);
        }
    }
    for (std::size_t voice = 0; voice < VellApu::VOICES; ++voice) {
        // An id of 0 leaves effect_heard_ as it was, so a fading effect keeps the effect gain
        // until write() sees music set a new envelope on that voice.
        if (const int id = at(static_cast<int>(voice) + NUM_MUSIC_CHANS).sound_id; id != 0) {
            // A cry holds the wave voice too, but plays nothing on it.
            effect_heard_[voice] =
                id >= NOISE_INSTRUMENTS_END && !(is_wave(static_cast<int>(voice)) && is_cry(id));
        }
        apu_.channel_gain[voice] = static_cast<float>(effect_heard_[voice] ? sfx_gain : music_gain);
    }
}

void Gen1SoundEngine::step_slot(int slot) {
    Slot& s = at(slot);
    if (s.note_delay == 1) {
        read_next_note(slot);
        return;
    }
    --s.note_delay;
    if (partner_sounds(slot)) {
        return;
    }
    if (s.rotate_duty_cycle) {
        rotate_duty(slot);
    }
    if (!music_rules(slot)) {
        return;
    }
    if (s.pitch_slide_on) {
        step_slide(slot);
    } else if (s.vibrato_delay != 0) {
        --s.vibrato_delay;
    } else {
        step_vibrato(slot);
    }
}

void Gen1SoundEngine::rotate_duty(int slot) {
    Slot& s = at(slot);
    // The top two bits are the duty now due: 0x1B rotates to 0x6C, which writes 0x40. The
    // register's low six bits are put back as read.
    s.duty_cycle_pattern = std::rotl(s.duty_cycle_pattern, 2);
    const int address = VOICE_BLOCKS[voice_of(slot)] + DUTY_SOUND_LEN;
    apu_.write(address, (apu_.read(address) & 0x3F) | (s.duty_cycle_pattern & 0xC0));
}

void Gen1SoundEngine::step_vibrato(int slot) {
    Slot& s = at(slot);
    if (s.vibrato_extent == 0) {
        return;
    }
    if ((s.vibrato_rate & 0x0F) != 0) {
        --s.vibrato_rate;
        return;
    }
    // The low nibble counts down and the high nibble refills it. A rate of 0x32 waits two frames,
    // becomes 0x33 on the third, and from then on changes the pitch every fourth frame.
    s.vibrato_rate |= s.vibrato_rate >> 4;
    // The swing is taken from the unchanged frequency_low, so it cannot drift. Clamping to one
    // byte matters because only the low register is written: a wrap would jump in pitch.
    const int low = s.vibrato_down ? std::max(0, s.frequency_low - (s.vibrato_extent & 0x0F))
                                   : std::min(0xFF, s.frequency_low + (s.vibrato_extent >> 4));
    s.vibrato_down = !s.vibrato_down;
    write(slot, FREQUENCY_LO, low);
}

void Gen1SoundEngine::start_slide(int slot, int frequency) {
    Slot& s = at(slot);
    s.slide_current = static_cast<std::uint16_t>(frequency);
    // Until here slide_length holds the frames to leave out at the note's end; from here on it
    // holds the frames that the slide lasts.
    const int frames = s.note_delay - s.slide_length;
    s.slide_length = static_cast<std::uint8_t>(frames < 0 ? 1 : frames);

    const int low = frequency & 0xFF;
    const int high = frequency >> 8;
    const int target_low = s.slide_target & 0xFF;
    const int target_high = s.slide_target >> 8;
    int fine = low - target_low;
    int coarse = high - (fine < 0 ? 1 : 0) - target_high;
    s.pitch_slide_decreasing = coarse >= 0;
    if (coarse < 0) {
        // The handheld adds this borrow instead of taking it away, and its slides sound like it.
        fine = target_low - low;
        // From 0x6F0 up to 0x710, fine is -0xE0 and coarse 7 - (6 - 1) = 2, so the difference
        // becomes 0x220 where the plain distance is 0x20.
        coarse = target_high - (high - (fine < 0 ? 1 : 0));
    }
    const int difference = (coarse & 0xFF) << 8 | (fine & 0xFF);
    s.slide_steps = 0;
    s.slide_steps_fraction = 0;
    s.slide_current_fraction = 0;
    // A length of zero would divide by zero; the steps then stay at 0.
    if (s.slide_length != 0) {
        s.slide_steps = static_cast<std::uint8_t>(difference / s.slide_length + 1);
        s.slide_steps_fraction = static_cast<std::uint8_t>(difference % s.slide_length);
        s.slide_current_fraction = s.slide_steps_fraction;
    }
}

void Gen1SoundEngine::step_slide(int slot) {
    Slot& s = at(slot);
    int next = 0;
    if (s.pitch_slide_decreasing) {
        // The step's own fraction is doubled, not added up.
        const int doubled = 2 * s.slide_steps_fraction;
        // Storing the doubled value shifts the fraction out: 0x60 gives 0xC0, then 0x80 with a
        // borrow, then 0 with another, and after that no more borrows come.
        s.slide_steps_fraction = static_cast<std::uint8_t>(doubled);
        next = (s.slide_current - s.slide_steps - (doubled > 0xFF ? 1 : 0)) & 0xFFFF;
    } else {
        const int sum = s.slide_current_fraction + s.slide_steps_fraction;
        s.slide_current_fraction = static_cast<std::uint8_t>(sum);
        next = (s.slide_current + s.slide_steps + (sum > 0xFF ? 1 : 0)) & 0xFFFF;
    }
    // A step past the target is dropped unwritten, so the pitch stays at the last value on the
    // near side. Landing exactly on the target is still written.
    if (s.pitch_slide_decreasing ? next < s.slide_target : next > s.slide_target) {
        s.pitch_slide_on = false;
        s.pitch_slide_decreasing = false;
        return;
    }
    s.slide_current = static_cast<std::uint16_t>(next);
    write(slot, FREQUENCY_LO, next & 0xFF);
    write(slot, FREQUENCY_HI, next >> 8);
}

void Gen1SoundEngine::write(int slot, Register which, int value) {
    if (is_music(slot) && which == VOLUME_ENVELOPE) {
        effect_heard_[static_cast<std::size_t>(slot)] = false; // a note or a rest begins
    }
    apu_.write(VOICE_BLOCKS[voice_of(slot)] + which, value);
}

void Gen1SoundEngine::write_duty_and_length(int slot) {
    const Slot& s = at(slot);
    // The wave voice's length register uses all eight bits; the others keep the duty in the top
    // two.
    write(slot, DUTY_SOUND_LEN,
          is_wave(slot) ? s.note_delay : (s.note_delay & 0x3F) | s.duty_cycle);
}

void Gen1SoundEngine::enable_output(int slot) {
    const int both = HW_ENABLE_MASKS[voice_of(slot)];
    int mask = both;
    if (ostrin()) {
        const int row = std::clamp(mono_stereo_offset, 0, 3 * NUM_CHANNELS);
        mask = Gen1Layout::OSTRIN_ENABLE_MASKS[static_cast<std::size_t>(row + slot)];
    }
    const int output = apu_.read(NR51);
    // Panned slots replace both side bits of their voice. The rest only add bits, so a side that
    // is already on stays on.
    const bool panned = slot == CHAN8 || (is_music(slot) && !partner_sounds(slot));
    apu_.write(NR51, panned ? (output & ~both) | (stereo_panning_ & mask) : output | mask);
}

void Gen1SoundEngine::disable_output(int slot) {
    apu_.write(NR51, apu_.read(NR51) & ~HW_ENABLE_MASKS[voice_of(slot)]);
}

void Gen1SoundEngine::load_wave(int slot) {
    if (!is_wave(slot)) {
        return;
    }
    const Source& source = at(slot).source;
    const SoundBank* const bank =
        source.sounds && source.sounds->ostrin ? source.sounds->bank(GENERAL_BANK) : source.bank;
    if (bank == nullptr) {
        return;
    }
    const int instrument = slot == CHAN3 ? music_wave_instrument_ : sfx_wave_instrument_;
    const int entry = (bank->wave_pointers & 0xFFFF) + 2 * instrument;
    const int wave = bank->at(entry) | bank->at(entry + 1) << 8;
    // The wave channel is switched off while its RAM is filled, and on again afterwards.
    apu_.write(NR30, 0);
    for (int i = 0; i < WAVE_RAM_SIZE; ++i) {
        apu_.write(WAVE_RAM + i, bank->at(wave + i));
    }
    apu_.write(NR30, 0x80);
}

void Gen1SoundEngine::write_frequency(int slot, int low, int high) {
    // Bit 7 restarts the voice, and the mask keeps the length flag and the three high pitch bits.
    const int control = (high | 0x80) & 0xC7;
    write(slot, FREQUENCY_LO, low);
    write(slot, FREQUENCY_HI, control);
    const bool own_pitch = is_music(slot) && (ostrin() || battle_bank());
    if (!own_pitch && cry_or_battle_effect()) {
        // A sum above 0xFF carries into the high register: low 0xF0 with a modifier of 0x20 writes
        // 0x10 and raises control by 1.
        const int bent = low + frequency_modifier;
        write(slot, FREQUENCY_LO, bent & 0xFF);
        write(slot, FREQUENCY_HI, control + (bent >> 8));
    }
}

void Gen1SoundEngine::rest(int slot) {
    if (partner_sounds(slot)) {
        return;
    }
    if (is_wave(slot)) {
        disable_output(slot);
        return;
    }
    // Volume 0 with the upward bit set is silent yet keeps the voice's converter powered. The
    // restart on the next line makes the new envelope take effect. The wave voice has no such
    // envelope, hence the branch above.
    write(slot, VOLUME_ENVELOPE, 8);
    write(slot, FREQUENCY_HI, 0x80);
}

} // namespace tavrel
