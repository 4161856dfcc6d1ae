#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/ports/sample_stream.h"

namespace tavrel {

/// The handheld's sound chip behind its registers $FF10 to $FF3F: two square voices (the first with
/// a frequency sweep), a wave voice and a noise voice.
///
/// The sound drivers write registers; whoever wants to hear them renders one block per handheld
/// frame afterwards. Every register works without any render, so a driver may also run for its
/// timing alone. Sweep, envelope writes to a running voice and status bits are simpler than in the
/// real chip: the cartridges' programs are tuned to what stands here.
class VellApu {
public:
    static constexpr int SAMPLE_RATE = SampleStream::RATE;
    static constexpr int SAMPLES_PER_FRAME = 548;
    static constexpr int VKM_CLOCK = 4194304;
    static constexpr int FIRST_REGISTER = 0xFF10;
    static constexpr int LAST_REGISTER = 0xFF3F;
    static constexpr int REGISTER_COUNT = 48;
    static constexpr int VOICES = 4;
    static constexpr int VOL_STEP = 273; ///< amplitude unit of the square and noise voices

    /// Every accumulator of the chip fires an event when it passes this: an increment of 16 f fires
    /// f times a second.
    static constexpr int FREQ_INC_REF = SAMPLE_RATE * 16;

    VellApu();

    /// Switches everything off and on again: registers zero, no voice running.
    void reset();

    /// Registers as the programs see them; an address outside the chip reads 255 and takes nothing.
    std::uint8_t read(int address) const;
    void write(int address, int value);

    /// Renders the next 548 samples, each side held within -1 and 1.
    void render_frame(std::vector<StereoSample>& out);

    /// The same as whole numbers, left and right in turn, 32768 for full scale and not held within
    /// it. The next render overwrites them.
    std::span<const std::int32_t> render_frame_pcm();

    /// A clip of one-bit samples, most significant bit first, sounds in place of the wave voice
    /// until its owner has advanced it to its end. Empty bytes end a running clip.
    void start_pcm(Bytes bits, int bits_per_frame);
    void advance_pcm_frame();
    bool pcm_active() const { return pcm_bit_ < pcm_bits(); }

    /// Loudness per voice on top of the registers: the volume settings of music and effects.
    std::array<float, VOICES> channel_gain{1.0F, 1.0F, 1.0F, 1.0F};

    /// While tracing, every write adds a line: the owner's frame number, address, byte.
    bool tracing = false;
    int trace_frame = 0;
    std::vector<std::string> trace_lines;

private:
    enum VoiceIndex { SQUARE_1, SQUARE_2, WAVE, NOISE };

    struct Voice {
        bool enabled = false; ///< running: its status bit
        bool powered = false; ///< its output stage is on
        bool on_left = false;
        bool on_right = false;
        int volume = 0; ///< wave voice: output level code
        int volume_init = 0;
        int freq = 0; ///< 11 bits; noise voice: clock shift
        int freq_counter = 0;
        int value = 0;
        int len_load = 0;
        bool len_enabled = false;
        int len_counter = 0;
        int len_inc = 0;
        int env_step = 0;
        bool env_up = false;
        int env_counter = 0;
        int env_inc = 0; ///< 0: the envelope has stopped
        int duty = 0;
        int duty_counter = 0;
        float capacitor = 0.0F;
    };
    struct Sweep {
        int freq = 0; ///< latched at the trigger, never updated: the sweep is linear
        int rate = 0;
        int shift = 0;
        bool up = false;
        int counter = 0;
        int inc = 0;
    };
    class Mixer;

    std::uint8_t& stored(int address) {
        return registers_[static_cast<std::size_t>(address - FIRST_REGISTER)];
    }
    std::int64_t pcm_bits() const { return static_cast<std::int64_t>(pcm_.size()) * 8; }

    void write_power(int value);
    void write_envelope(Voice& voice, int value);
    void write_control(int index, int value);
    void trigger(int index);
    void enable(int index, bool on);

    void render();
    void render_square(int index);
    void render_wave();
    void render_clip();
    void render_noise();
    static bool length_over(Voice& voice);
    static void step_envelope(Voice& voice);
    void step_sweep(Voice& voice, int& increment);

    std::array<std::uint8_t, REGISTER_COUNT> registers_{};
    std::array<Voice, VOICES> voices_{};
    Sweep sweep_;
    int lfsr_ = 0;
    bool lfsr_wide_ = false;
    int lfsr_div_ = 0;
    int wave_position_ = 0;
    int master_left_ = 0;
    int master_right_ = 0;
    Bytes pcm_;
    std::int64_t pcm_bit_ = 0;
    std::int64_t pcm_bits_per_frame_ = 1;
    std::array<std::int32_t, SAMPLES_PER_FRAME * 2> mix_{};
};

} // namespace tavrel
