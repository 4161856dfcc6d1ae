/*
 * Makes one handheld frame of sound by running the voices one after another over the whole block,
 * each adding to a shared mix. For each sample a voice checks its length, then moves its envelope
 * and sweep if it has them, then its step clock, and passes the result through a filter. Counters
 * and filter state are kept between frames, so that blocks join without a break.
 */
#include <algorithm>

#include "game/audio/sound_registers.h"
#include "game/audio/vell_apu.h"

namespace tavrel {
namespace {

constexpr int MAX_CHAN_VOLUME = 15;
constexpr int WAVE_STEP = 511; ///< amplitude of one step of the wave voice
constexpr double FULL_SCALE = 32768.0;

// Picked by the low three bits of NR43, then shifted left by its high four.
constexpr int NOISE_DIVISORS[] = {8, 16, 32, 48, 64, 80, 96, 112};
constexpr int MAX_NOISE_SHIFT = 13;

/// A clip bit is a full or an empty wave sample at half level.
constexpr int CLIP_ON = -127;
// As render_wave() computes it at half level: 15 gives (7 - 8) * 511 / 4 = -127, and 0 gives -8 *
// 511 / 4 = -1022.
constexpr int CLIP_OFF = -1022;

/// The divisions are part of the sound: pitches come in whole hertz.
int square_increment(int frequency) {
    // Frequency 1923 gives 4194304 / 4000 = 1048 whole hertz, times 16 for the accumulator and 8
    // for the duty steps: 134144. The frequency must be below 2048, or the divisor is zero.
    return VellApu::VKM_CLOCK / ((2048 - frequency) << 5) * 16 * 8;
}

int wave_increment(int frequency) {
    // Frequency 1923 gives 65536 / 125 = 524 hertz, half a square voice's pitch, with 32 steps to
    // a period. Here too 2048 would divide by zero.
    return VellApu::VKM_CLOCK / 64 / (2048 - frequency) * 16 * 32;
}

/// Steps that a step clock takes in one sample.
int clock_steps(int& counter, int increment) {
    constexpr int FREQ_INC_REF = VellApu::FREQ_INC_REF;
    const int total = counter + increment;
    if (total <= FREQ_INC_REF) {
        counter = total;
        return 0;
    }
    // The counter has to pass the reference, not just reach it. A total of twice the reference is
    // therefore one step, with a full reference left in the counter.
    const int steps = (total - 1) / FREQ_INC_REF;
    counter = total - steps * FREQ_INC_REF;
    return steps;
}

float held(std::int32_t level) {
    return static_cast<float>(std::clamp(level / FULL_SCALE, -1.0, 1.0));
}

} // namespace

/// Takes one voice through its high-pass filter and into the mix, sample by sample.
class VellApu::Mixer {
public:
    Mixer(VellApu& apu, int index)
        : voice_(apu.voices_[index]), capacitor_(voice_.capacitor), out_(apu.mix_.data()) {
        // A gain beyond any sensible setting must not overflow the mix.
        const float gain = apu.channel_gain[static_cast<std::size_t>(index)];
        // A gain that is not a number fails the comparison and mutes the voice.
        const double safe = gain > 0.0F ? std::min(static_cast<double>(gain), 100.0) : 0.0;
        left_ = voice_.on_left ? apu.master_left_ * safe : 0.0;
        right_ = voice_.on_right ? apu.master_right_ * safe : 0.0;
    }
    // Puts the filter state back however the render method is left, early returns included.
    ~Mixer() { voice_.capacitor = static_cast<float>(capacitor_); }
    Mixer(const Mixer&) = delete;
    Mixer& operator=(const Mixer&) = delete;

    void add(int sample) {
        const double raw = sample / FULL_SCALE;
        const double filtered = raw - capacitor_;
        // A steady input fades by the factor 0.996 per sample, to about half after 173 samples.
        // That takes out the constant offset of the wave voice and of clips.
        capacitor_ = raw - filtered * 0.996;
        const int level = static_cast<int>(filtered * FULL_SCALE);
        out_[0] += static_cast<std::int32_t>(level * left_);
        out_[1] += static_cast<std::int32_t>(level * right_);
        out_ += 2;
    }

    /// A sample to which the voice adds nothing; its filter stands still.
    void skip() { out_ += 2; }

private:
    Voice& voice_;
    double capacitor_;
    double left_ = 0.0;
    double right_ = 0.0;
    std::int32_t* out_;
};

void VellApu::render_frame(std::vector<StereoSample>& out) {
    render();
    out.resize(SAMPLES_PER_FRAME);
    for (std::size_t i = 0; i < out.size(); ++i) {
        out[i] = {held(mix_[2 * i]), held(mix_[2 * i + 1])};
    }
}

std::span<const std::int32_t> VellApu::render_frame_pcm() {
    render();
    return mix_;
}

void VellApu::render() {
    mix_.fill(0);
    render_square(SQUARE_1);
    render_square(SQUARE_2);
    // While a clip sounds, the wave voice isn't rendered, so its length and position stand still.
    if (pcm_active()) {
        render_clip();
    } else {
        render_wave();
    }
    render_noise();
}

// Counts one sample, and on true the caller has to switch the voice off. The counter starts again
// from 0.
bool VellApu::length_over(Voice& voice) {
    if (!voice.len_enabled) {
        return false;
    }
    voice.len_counter += voice.len_inc;
    if (voice.len_counter <= FREQ_INC_REF) {
        return false;
    }
    voice.len_counter = 0;
    return true;
}

void VellApu::step_envelope(Voice& voice) {
    if (voice.env_inc == 0) {
        return;
    }
    voice.env_counter += voice.env_inc;
    while (voice.env_counter > FREQ_INC_REF) {
        voice.env_counter -= FREQ_INC_REF;
        if (voice.env_step != 0) {
            voice.volume += voice.env_up ? 1 : -1;
            // Reaching either end stops the envelope. A voice already at 15 and told to rise goes
            // to 16 instead, and the clamp brings it back with the envelope still running.
            if (voice.volume == 0 || voice.volume == MAX_CHAN_VOLUME) {
                voice.env_inc = 0;
            }
            voice.volume = std::clamp(voice.volume, 0, MAX_CHAN_VOLUME);
        }
    }
}

// Moves the frequency by a step taken from the latched one. Latched at 1024 with shift 2, the step
// is 256: 1280, 1536, 1792, and then 2048 ends the voice.
void VellApu::step_sweep(Voice& voice, int& increment) {
    if (sweep_.inc == 0) {
        return;
    }
    sweep_.counter += sweep_.inc;
    while (sweep_.counter > FREQ_INC_REF) {
        sweep_.counter -= FREQ_INC_REF;
        if (sweep_.shift == 0) {
            voice.enabled = false; // the status bit stays as it is
            continue;
        }
        const int step = sweep_.freq >> sweep_.shift;
        // The mask turns a frequency below zero into a large number, so falling out of range ends
        // the voice as well.
        voice.freq = (voice.freq + (sweep_.up ? step : -step)) & 0xFFFF;
        if (voice.freq > 2047) {
            voice.enabled = false;
        } else {
            // Not reached for 2048 and above, where square_increment() could divide by zero.
            increment = square_increment(voice.freq);
        }
    }
}

// Works on a copy of the voice and stores it at the end. A sweep that ends the voice still lets
// the current sample through, and the loop condition then stops it.
void VellApu::render_square(int index) {
    Voice& kept = voices_[index];
    if (!kept.powered || !kept.enabled || kept.freq > 2047) {
        return;
    }
    Mixer mixer(*this, index);
    Voice voice = kept;
    int increment = square_increment(voice.freq);
    bool over = false;
    for (int i = 0; i < SAMPLES_PER_FRAME && voice.enabled; ++i) {
        over = length_over(voice);
        if (over) {
            break;
        }
        step_envelope(voice);
        if (index == SQUARE_1) {
            step_sweep(voice, increment);
        }
        if (const int steps = clock_steps(voice.freq_counter, increment); steps != 0) {
            voice.duty_counter = (voice.duty_counter + steps) & 7;
            voice.value = ((voice.duty >> voice.duty_counter) & 1) != 0 ? VOL_STEP : -VOL_STEP;
        }
        // At most 273 * 15 / 4 = 1023 to either side of zero.
        mixer.add(voice.value * voice.volume / 4);
    }
    // Before enable(), or the copy would set the running flag again. The copy also brings back the
    // old filter state, which the mixer's destructor then overwrites with the new one.
    kept = voice;
    if (over) {
        enable(index, false);
    }
}

// Works on the voice itself, with no copy to store, so it can return as soon as the length is
// over.
void VellApu::render_wave() {
    Voice& voice = voices_[WAVE];
    if (!voice.powered || !voice.enabled || voice.freq > 2047) {
        return;
    }
    Mixer mixer(*this, WAVE);
    const int increment = wave_increment(voice.freq);
    // Level codes 1, 2 and 3 shift by 0, 1 and 2: full, half and quarter. Code 0 is silent and
    // handled in the loop.
    const int shift = std::max(0, voice.volume - 1);
    const std::uint8_t* const memory = &stored(registers::WAVE_RAM);
    const auto level = [&] {
        const int pair = memory[wave_position_ >> 1];
        // Each byte holds two samples, the high four bits first, which makes 32 positions in 16
        // bytes.
        const int nibble = (wave_position_ & 1) == 0 ? pair >> 4 : pair & 15;
        return ((nibble >> shift) - 8) * WAVE_STEP / 4;
    };
    // Read afresh each frame, as wave memory may have been rewritten since the last one.
    int value = level();
    for (int i = 0; i < SAMPLES_PER_FRAME; ++i) {
        if (length_over(voice)) {
            enable(WAVE, false);
            return;
        }
        if (const int steps = clock_steps(voice.freq_counter, increment); steps != 0) {
            wave_position_ = (wave_position_ + steps) & 31;
            value = level();
        }
        // A muted voice still moves through its wave, so it comes back at the position it would
        // have reached.
        if (voice.volume != 0) {
            mixer.add(value);
        } else {
            mixer.skip();
        }
    }
}

void VellApu::render_clip() {
    Mixer mixer(*this, WAVE);
    for (int i = 0; i < SAMPLES_PER_FRAME; ++i) {
        // Spreads the frame's bits evenly over the block: with 274 bits each one lasts two
        // samples. Past the end of the clip the samples count as off.
        const std::int64_t bit = pcm_bit_ + i * pcm_bits_per_frame_ / SAMPLES_PER_FRAME;
        const bool on = bit < pcm_bits() &&
                        ((pcm_[static_cast<std::size_t>(bit >> 3)] >> (7 - (bit & 7))) & 1) != 0;
        mixer.add(on ? CLIP_ON : CLIP_OFF);
    }
}

void VellApu::render_noise() {
    Voice& kept = voices_[NOISE];
    if (!kept.powered) {
        return;
    }
    // For this voice freq is the clock shift, and 14 and 15 stop it.
    if (kept.freq > MAX_NOISE_SHIFT) {
        kept.enabled = false; // the status bit stays as it is
    }
    if (!kept.enabled) {
        return;
    }
    Mixer mixer(*this, NOISE);
    Voice voice = kept;
    // The largest divisor, 112 << 13 = 917504, still leaves 4, so the clock never stands still.
    const int increment = VKM_CLOCK / (NOISE_DIVISORS[lfsr_div_] << voice.freq) * 16;
    // The feedback takes this bit and the one below, for a register of 15 or 7 bits.
    const int high = lfsr_wide_ ? 14 : 6;
    int lfsr = lfsr_;
    bool over = false;
    for (int i = 0; i < SAMPLES_PER_FRAME; ++i) {
        over = length_over(voice);
        if (over) {
            break;
        }
        step_envelope(voice);
        // A fast clock takes several steps within one sample, and the last one decides what is
        // heard. Each step shifts in the previous output as a bit.
        for (int steps = clock_steps(voice.freq_counter, increment); steps > 0; --steps) {
            lfsr = ((lfsr << 1) | (voice.value > 0 ? 1 : 0)) & 0xFFFF;
            const int taps = (lfsr >> high) ^ (lfsr >> (high - 1));
            voice.value = (taps & 1) != 0 ? -VOL_STEP : VOL_STEP;
        }
        mixer.add(voice.value * voice.volume / 4);
    }
    lfsr_ = lfsr;
    // Stored before enable(), for the same reason as in render_square().
    kept = voice;
    if (over) {
        enable(NOISE, false);
    }
}

} // namespace tavrel
