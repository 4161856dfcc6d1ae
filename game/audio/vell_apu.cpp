/*
 * Takes register writes and decodes them into the state of the voices, from which the renderer
 * later makes samples. The raw bytes are kept as well, for reads and because a trigger takes its
 * envelope and sweep from them. A program therefore sets up a voice's registers first and writes
 * its control register last. Status bits in NR52 are rebuilt whenever enable() runs.
 */
#include "game/audio/vell_apu.h"

#include <algorithm>

#include "game/audio/sound_registers.h"
#include "game/core/text.h"

namespace tavrel {

using namespace registers;

namespace {

constexpr int POWER_BIT = 0x80;

// Picked by the top two bits of NR11 or NR21. Bit n gives the output, high or low, in step n of
// eight.
constexpr int DUTY_PATTERNS[] = {16, 48, 60, 207};

/// The envelope register of each voice.
constexpr int ENVELOPES[] = {NR12, NR22, NR32, NR42};
// A loaded length counts up to this limit, so a larger load means a shorter sound.
constexpr int LENGTH_LIMITS[] = {64, 64, 256, 64};

// clang-format off
/// Bits that read as 1 whatever was written.
constexpr std::uint8_t READ_MASKS[VellApu::REGISTER_COUNT] = {
    0x80, 0x3F, 0x00, 0xFF, 0xBF,
    0xFF, 0x3F, 0x00, 0xFF, 0xBF,
    0x7F, 0xFF, 0x9F, 0xFF, 0xBF,
    0xFF, 0xFF, 0x00, 0x00, 0xBF,
    0x00, 0x00, 0x70,
    0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF,
};
// clang-format on

} // namespace

VellApu::VellApu() {
    reset();
}

// Leaves channel_gain and the trace alone, as they belong to the owner.
void VellApu::reset() {
    voices_ = {};
    voices_[SQUARE_1].value = -1;
    voices_[SQUARE_2].value = -1;
    sweep_ = {};
    lfsr_ = 0;
    lfsr_wide_ = false;
    lfsr_div_ = 0;
    wave_position_ = 0;
    start_pcm({}, 1);
    master_left_ = 0;
    master_right_ = 0;
    registers_.fill(0);
    // After the fill, since write() drops nearly everything while the power bit is clear.
    stored(NR52) = POWER_BIT;
}

std::uint8_t VellApu::read(int address) const {
    if (address < FIRST_REGISTER || address > LAST_REGISTER) {
        return 0xFF;
    }
    const auto index = static_cast<std::size_t>(address - FIRST_REGISTER);
    // With no voice running, NR52 holds 0x80 and reads as 0xF0. Wave memory has masks of 0 and
    // reads back as written.
    return registers_[index] | READ_MASKS[index];
}

void VellApu::write(int address, int value) {
    if (address < FIRST_REGISTER || address > LAST_REGISTER) {
        return;
    }
    value &= 0xFF;
    if (tracing) {
        trace_lines.push_back(format_text("%d %04X %02X", trace_frame,
                                          static_cast<unsigned>(address),
                                          static_cast<unsigned>(value)));
    }
    // Stands before the power check, or a chip once switched off could never be switched on again.
    if (address == NR52) {
        write_power(value);
        return;
    }
    if ((stored(NR52) & POWER_BIT) == 0) {
        return;
    }
    // Stored before it is decoded, because trigger() reads the stored envelope and sweep bytes.
    stored(address) = static_cast<std::uint8_t>(value);

    const auto frequency_low = [value](Voice& voice) {
        voice.freq = (voice.freq & 0xFF00) | value;
    };
    // NR13 = 0x83 and then NR14 = 0x87 give 0x783, or 1923, and a trigger. The frequency has to be
    // complete before write_control(), as a trigger latches it for the sweep.
    const auto frequency_high = [value](Voice& voice) {
        voice.freq = (voice.freq & 0xFF) | ((value & 7) << 8);
    };
    const auto duty_and_length = [value](Voice& voice) {
        voice.len_load = value & 0x3F;
        voice.duty = DUTY_PATTERNS[value >> 6];
    };
    switch (address) {
        case NR11:
            duty_and_length(voices_[SQUARE_1]);
            break;
        case NR21:
            duty_and_length(voices_[SQUARE_2]);
            break;
        case NR12:
            write_envelope(voices_[SQUARE_1], value);
            break;
        case NR22:
            write_envelope(voices_[SQUARE_2], value);
            break;
        case NR42:
            write_envelope(voices_[NOISE], value);
            break;
        case NR13:
            frequency_low(voices_[SQUARE_1]);
            break;
        case NR23:
            frequency_low(voices_[SQUARE_2]);
            break;
        case NR33:
            frequency_low(voices_[WAVE]);
            break;
        case NR14:
            frequency_high(voices_[SQUARE_1]);
            write_control(SQUARE_1, value);
            break;
        case NR24:
            frequency_high(voices_[SQUARE_2]);
            write_control(SQUARE_2, value);
            break;
        case NR34:
            frequency_high(voices_[WAVE]);
            write_control(WAVE, value);
            break;
        case NR44:
            write_control(NOISE, value);
            break;
        case NR30:
            voices_[WAVE].powered = (value & 0x80) != 0;
            // Switching the output stage on also starts the voice, without a trigger.
            enable(WAVE, voices_[WAVE].powered);
            break;
        case NR31:
            voices_[WAVE].len_load = value;
            break;
        case NR32:
            voices_[WAVE].volume = (value >> 5) & 3;
            // A trigger copies volume_init into volume, so the level code is kept in both.
            voices_[WAVE].volume_init = voices_[WAVE].volume;
            break;
        case NR41:
            voices_[NOISE].len_load = value & 0x3F;
            break;
        case NR43:
            voices_[NOISE].freq = value >> 4;
            lfsr_wide_ = (value & 8) == 0;
            lfsr_div_ = value & 7;
            break;
        case NR50:
            master_left_ = (value >> 4) & 7;
            master_right_ = value & 7;
            break;
        case NR51:
            // The high four bits send voices to the left, the low four to the right, in the order
            // of VoiceIndex.
            for (int voice = 0; voice < VOICES; ++voice) {
                voices_[voice].on_left = ((value >> (4 + voice)) & 1) != 0;
                voices_[voice].on_right = ((value >> voice) & 1) != 0;
            }
            break;
        default:
            break; // kept for reading, or for the next trigger
    }
}

void VellApu::write_power(int value) {
    if ((value & POWER_BIT) == 0) {
        // Stops at NR51, so wave memory outlives a power-off.
        std::fill_n(registers_.begin(), NR51 - FIRST_REGISTER + 1, std::uint8_t{0});
        for (Voice& voice : voices_) {
            voice.enabled = false;
        }
    }
    stored(NR52) = static_cast<std::uint8_t>(value & POWER_BIT);
}

void VellApu::write_envelope(Voice& voice, int value) {
    voice.volume_init = value >> 4;
    // Volume 0 with the direction bit clear turns the output stage off, and the voice isn't
    // rendered until a later envelope write turns it on.
    voice.powered = (value >> 3) != 0;
    if (!voice.powered || !voice.enabled) {
        return;
    }
    // A running voice takes the new envelope in the middle of its step, which moves its volume.
    if (voice.env_step == 0 && voice.env_inc != 0) {
        voice.volume += (value & 8) != 0 ? 1 : 2;
    } else {
        // The mask below keeps this in four bits: 5 becomes 11, while 0 becomes 16 and then 0.
        voice.volume = 16 - voice.volume;
    }
    voice.volume &= 15;
    // Pace and direction, env_inc and env_up, stay as the last trigger set them.
    voice.env_step = value & 7;
}

void VellApu::write_control(int index, int value) {
    voices_[index].len_enabled = (value & 0x40) != 0;
    if ((value & 0x80) != 0) {
        trigger(index);
    }
}

// Starts a voice anew from its stored registers. The wave voice gets envelope values too, but its
// rendering doesn't use them.
void VellApu::trigger(int index) {
    Voice& voice = voices_[index];
    enable(index, true);
    voice.volume = voice.volume_init;

    const int envelope = stored(ENVELOPES[index]);
    voice.env_step = envelope & 7;
    voice.env_up = (envelope & 8) != 0;
    // Comes to 1024 / env_step: a step of 4 gives 256, which is 16 volume changes a second. With
    // step 0 the counter runs without moving the volume, and the value other than 0 tells
    // write_envelope() that the envelope hasn't stopped.
    voice.env_inc = voice.env_step != 0 ? FREQ_INC_REF * 64 / (voice.env_step * SAMPLE_RATE) : 128;
    voice.env_counter = 0;

    if (index == SQUARE_1) {
        const int value = stored(NR10);
        sweep_.freq = voice.freq;
        sweep_.rate = (value >> 4) & 7;
        sweep_.up = (value & 8) == 0;
        sweep_.shift = value & 7;
        // Comes to 2048 / rate: rate 2 gives 1024, or 64 steps a second.
        sweep_.inc = sweep_.rate != 0 ? 128 * (FREQ_INC_REF / SAMPLE_RATE) / sweep_.rate : 0;
        sweep_.counter = FREQ_INC_REF; // the first step falls on the first sample
    } else if (index == WAVE) {
        wave_position_ = 0;
    } else if (index == NOISE) {
        // All ones, and a negative value so that the first bit shifted in is 0.
        lfsr_ = 0xFFFF;
        voice.value = -VOL_STEP;
    }

    const int length = std::max(1, LENGTH_LIMITS[index] - voice.len_load);
    // A square voice loaded with 48 has 16 counts left. The increment is 4096 / 16 = 256, so the
    // length runs out after a sixteenth of a second.
    voice.len_inc = 256 * (FREQ_INC_REF / SAMPLE_RATE) / length;
    voice.len_counter = 0;
}

// Rebuilds the status bits of all voices. One that the renderer stopped by clearing its flag
// directly thus loses its bit at the next call, whichever voice that call is for.
void VellApu::enable(int index, bool on) {
    voices_[index].enabled = on;
    int status = stored(NR52) & POWER_BIT;
    for (int voice = 0; voice < VOICES; ++voice) {
        status |= voices_[voice].enabled ? 1 << voice : 0;
    }
    stored(NR52) = static_cast<std::uint8_t>(status);
}

void VellApu::start_pcm(Bytes bits, int bits_per_frame) {
    pcm_ = std::move(bits);
    pcm_bit_ = 0;
    // At least 1, so that advancing a clip always brings it to its end.
    pcm_bits_per_frame_ = std::max(1, bits_per_frame);
}

// Rendering doesn't move the clip. Without this call the next frame sounds the same bits again.
void VellApu::advance_pcm_frame() {
    pcm_bit_ = std::min(pcm_bits(), pcm_bit_ + pcm_bits_per_frame_);
}

} // namespace tavrel
