/*
 * Drives the sound chip through register writes and checks what comes back: register reads, trace
 * lines and rendered samples. Rendering moves the chip's time on by one block of 548 sample pairs,
 * left and right in turn, at 32768 pairs a second, so the order of writes and renders is part of
 * each expectation. Table cases start from a new chip and share no state. The helpers take the
 * left side out of the blocks and measure its peak or how long it sounds.
 */
#include "game/audio/vell_apu.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

namespace tavrel {
namespace {

struct Write {
    int address, value;
};

void write_all(VellApu& apu, std::initializer_list<Write> writes) {
    for (const Write& w : writes) {
        apu.write(w.address, w.value);
    }
}

/// Both sides of every voice at full level.
void open_outputs(VellApu& apu) {
    write_all(apu, {{0xFF24, 0x77}, {0xFF25, 0xFF}});
}

// Each call moves the chip on, so tests also use it to let time pass and drop the result. With 0
// blocks it renders nothing.
std::vector<int> left_of(VellApu& apu, int blocks = 1) {
    std::vector<int> samples;
    for (int b = 0; b < blocks; ++b) {
        const auto mix = apu.render_frame_pcm();
        for (std::size_t i = 0; i < mix.size(); i += 2) {
            samples.push_back(mix[i]);
        }
    }
    return samples;
}

int peak_of(const std::vector<int>& samples) {
    int peak = 0;
    for (const int s : samples) {
        peak = std::max(peak, std::abs(s));
    }
    return peak;
}

/// Samples up to the last one that is not silence.
int heard(const std::vector<int>& samples) {
    int last = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        // Keeps a count, not an index, and zeros between sounding samples do not end it: 0, 5, 0,
        // 7, 0 gives 4.
        last = samples[i] != 0 ? static_cast<int>(i) + 1 : last;
    }
    return last;
}

TEST(VellApu, RegistersReadThroughTheirMasks) {
    struct Case {
        const char* what;
        // The list does not own its elements. They live as long as the array initialised in place
        // below, so a Case must not be copied out of it.
        std::initializer_list<Write> writes;
        int address, reads;
    };
    // Unreadable bits come back as ones: duty and length 0x95 under the mask 0x3F read as 0xBF. In
    // the status register the low four bits stand for the voices, so 0xF2 after power returns
    // means that the second voice runs and the wave voice did not come back.
    const Case cases[] = {
        {"power and idle voices", {}, 0xFF26, 0xF0},
        {"sweep", {}, 0xFF10, 0x80},
        {"duty is readable, length is not", {{0xFF11, 0x95}}, 0xFF11, 0xBF},
        {"frequencies are not readable", {{0xFF13, 0x12}}, 0xFF13, 0xFF},
        {"unused register", {{0xFF27, 0x12}}, 0xFF27, 0xFF},
        {"outside the chip", {{0xFF40, 0x12}}, 0xFF40, 0xFF},
        {"a trigger sets its status bit", {{0xFF12, 0xF0}, {0xFF14, 0x87}}, 0xFF26, 0xF1},
        {"the wave voice runs without a trigger", {{0xFF1A, 0x80}}, 0xFF26, 0xF4},
        {"power off clears registers", {{0xFF12, 0xF3}, {0xFF26, 0}}, 0xFF12, 0},
        {"and drops writes", {{0xFF26, 0}, {0xFF12, 0xF3}}, 0xFF12, 0},
        {"also to wave memory, which it keeps",
         {{0xFF30, 0x5A}, {0xFF26, 0}, {0xFF30, 0x11}, {0xFF26, 0x80}},
         0xFF30,
         0x5A},
        {"power off ends every voice",
         {{0xFF1A, 0x80}, {0xFF26, 0}, {0xFF26, 0x80}, {0xFF19, 0x80}},
         0xFF26,
         0xF2},
        {"a power write clears status bits until a voice changes",
         {{0xFF14, 0x80}, {0xFF26, 0x80}},
         0xFF26,
         0xF0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        VellApu apu;
        write_all(apu, c.writes);
        EXPECT_EQ(apu.read(c.address), c.reads);
    }
}

TEST(VellApu, ASquareVoiceSoundsAtItsPitchOnItsSides) {
    VellApu apu;
    write_all(apu, {{0xFF24, 0x70},
                    {0xFF25, 0xFF},
                    {0xFF11, 0x80},
                    {0xFF12, 0xF0},
                    {0xFF13, 0xD6},
                    {0xFF14, 0x86}}); // 131072 / (2048 - 1750) = 439 Hz
    std::vector<int> left;
    // 60 blocks are 32880 samples, a little over a second, enough to count the pitch to within 1
    // Hz.
    for (int b = 0; b < 60; ++b) {
        const auto mix = apu.render_frame_pcm();
        for (std::size_t i = 0; i < mix.size(); i += 2) {
            left.push_back(mix[i]);
            ASSERT_EQ(mix[i + 1], 0);
        }
    }
    int rises = 0;
    for (std::size_t i = 1; i < left.size(); ++i) {
        // The wave swings around zero, so a step from below zero to zero or above happens once a
        // period.
        rises += left[i - 1] < 0 && left[i] >= 0;
    }
    EXPECT_NEAR(rises * 32768.0 / static_cast<double>(left.size()), 439.0, 1.0);
    // The tail alone is measured, to keep the onset after the trigger out of the level.
    EXPECT_NEAR(peak_of(std::vector<int>(left.end() - 5000, left.end())), 7400, 400);

    std::vector<StereoSample> frame;
    apu.render_frame(frame);
    ASSERT_EQ(frame.size(), 548U);
    EXPECT_GT(frame[0].left, -1.0F);
}

TEST(VellApu, VoicesGiveTheirExactSamples) {
    struct Case {
        const char* what;
        std::initializer_list<Write> writes;
        int blocks;
        std::vector<int> samples; ///< eight of the last block, left and right in turn
        int status;
    };
    // Cases with a length end inside the block that is sampled. The second has 64 - 0x30 = 16
    // units of 128 samples, 2048 in all. Three blocks take 1644, so it stops 404 samples into the
    // fourth: the value at sample 342 still sounds, those at 411 and 479 are 0.
    const Case cases[] = {
        {"a quarter square that fades",
         {{0xFF16, 0x40}, {0xFF17, 0xF1}, {0xFF18, 0x70}, {0xFF19, 0x86}},
         3,
         {-3178, 4032, -2779, -1368, 9128, -1188, -3150, 3642},
         0xF2},
        {"one that rises until its length is over",
         {{0xFF16, 0xB0}, {0xFF17, 0x39}, {0xFF18, 0x70}, {0xFF19, 0xC6}},
         4,
         {2919, -1185, -3122, 1233, -2688, -1311, 0, 0},
         0xF0},
        {"a sweep up",
         {{0xFF10, 0x26}, {0xFF11, 0x80}, {0xFF12, 0xF0}, {0xFF13, 0x00}, {0xFF14, 0x85}},
         5,
         {8281, 2700, -6608, 3048, -7455, 3438, 6083, -2724},
         0xF1},
        {"a sweep down",
         {{0xFF10, 0x1D}, {0xFF11, 0x80}, {0xFF12, 0xF0}, {0xFF13, 0x00}, {0xFF14, 0x85}},
         3,
         {-6762, 3642, 6440, -3405, -6020, 3303, 5845, -3135},
         0xF1},
        {"a wave",
         {{0xFF1A, 0x80}, {0xFF1C, 0x20}, {0xFF1D, 0x21}, {0xFF1E, 0x86}},
         1,
         {-7154, 1260, 5684, 156, -322, -747, -2898, -2100},
         0xF4},
        {"a wave at half its level",
         {{0xFF1A, 0x80}, {0xFF1C, 0x40}, {0xFF1D, 0x21}, {0xFF1E, 0x86}},
         2,
         {1925, 1254, 280, -207, -1162, -549, -2296, 1005},
         0xF4},
        {"at a quarter, until its length is over",
         {{0xFF1A, 0x80}, {0xFF1B, 0xFD}, {0xFF1C, 0x60}, {0xFF1D, 0x21}, {0xFF1E, 0xC6}},
         1,
         {-7154, -1683, -1953, -888, -2310, -759, 0, 0},
         0xF0},
        {"noise that fades",
         {{0xFF21, 0xF2}, {0xFF22, 0x33}, {0xFF23, 0x80}},
         3,
         {5068, 2211, -7462, 2700, -6475, 2787, 5915, -3489},
         0xF8},
        {"short noise, until its length is over",
         {{0xFF20, 0x3D}, {0xFF21, 0xA0}, {0xFF22, 0x1C}, {0xFF23, 0xC0}},
         1,
         {-4774, 2004, 4732, -2055, -4823, -2031, 0, 0},
         0xF0},
    };
    const auto eight_of = [](VellApu& apu) {
        const auto mix = apu.render_frame_pcm();
        std::vector<int> samples;
        // A block holds 1096 values, so a step of 137 gives eight. As 137 is odd, they alternate
        // between left and right: samples 0, 68, 137, 205 and so on.
        for (std::size_t i = 0; i < mix.size(); i += 137) {
            samples.push_back(mix[i]);
        }
        return samples;
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        VellApu apu;
        // Left is at level 7 and right at 3, so that swapped sides would show.
        write_all(apu, {{0xFF24, 0x73}, {0xFF25, 0xFF}});
        for (int i = 0; i < 16; ++i) {
            // Values outgrow a byte from i = 5 on (0x110), so the expected wave samples also
            // depend on how a write treats the excess.
            apu.write(0xFF30 + i, i * 0x35 + 7);
        }
        write_all(apu, c.writes);
        // Skips the blocks before the one to sample; the status is read after that block because a
        // length may run out within it.
        left_of(apu, c.blocks - 1);
        EXPECT_EQ(eight_of(apu), c.samples);
        EXPECT_EQ(apu.read(0xFF26), c.status);
    }
    VellApu apu;
    write_all(apu, {{0xFF24, 0x73}, {0xFF25, 0xFF}});
    apu.start_pcm(Bytes(100, 0x35), 394);
    left_of(apu);
    apu.advance_pcm_frame();
    EXPECT_EQ(eight_of(apu), (std::vector<int>{2653, 1194, -3374, 1263, 2961, 1272, -3199, 1332}))
        << "a clip";
}

TEST(VellApu, LengthAndSweepEndAVoiceEachInItsWay) {
    // The two endings differ in the status bit: length clears it, while a sweep silences the voice
    // and leaves it set. Sweeping down from 1000, the steps to 500, 0 and below come 256 samples
    // apart beginning at the start, and one last sample follows: 2 * 256 + 1 = 513.
    struct Case {
        const char* what;
        int sweep, length, low, high, samples, status;
    };
    // 256 steps a second: a length of 1 unit passes within 129 samples.
    const Case cases[] = {
        {"length ends a voice and its status", 0, 63, 0, 0xC4, 128, 0xF0},
        {"without the enable bit it goes on", 0, 63, 0, 0x84, 548, 0xF1},
        {"sweep without a shift leaves one sample and the status", 0x10, 0, 0, 0x84, 1, 0xF1},
        {"sweep down in equal steps: 500, 0, below", 0x19, 0, 0xE8, 0x83, 513, 0xF1},
        {"sweep up past the top", 0x11, 0, 0xE8, 0x87, 1, 0xF1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        VellApu apu;
        open_outputs(apu);
        write_all(apu, {{0xFF10, c.sweep},
                        {0xFF11, c.length},
                        {0xFF12, 0xF0},
                        {0xFF13, c.low},
                        {0xFF14, c.high}});
        EXPECT_EQ(heard(left_of(apu)), c.samples);
        EXPECT_EQ(apu.read(0xFF26), c.status);
    }
}

TEST(VellApu, AnEnvelopeWriteMovesTheVolumeOfARunningVoice) {
    struct Case {
        const char* what;
        // A negative second value means no second write. The volume is the one expected after the
        // given blocks, from 0 to 15.
        int first, second, blocks, volume;
    };
    // 200 blocks last over three seconds, long enough to show that the volume stops at 0 or 15 and
    // does not wrap. In the case that turns over, 5 becomes 11, which is 16 - 5.
    const Case cases[] = {
        {"no envelope keeps its volume", 0x80, -1, 200, 8},
        {"falling", 0x81, -1, 200, 0},
        {"rising", 0x89, -1, 200, 15},
        {"up from a standing envelope", 0x80, 0x08, 1, 9},
        {"down from a standing envelope moves by two", 0x80, 0x10, 1, 10},
        {"a moving envelope turns over", 0x57, 0x17, 1, 11},
        {"switching the output off silences", 0x80, 0x07, 1, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        VellApu apu;
        open_outputs(apu);
        write_all(apu, {{0xFF16, 0x80}, {0xFF17, c.first}, {0xFF18, 0xC0}, {0xFF19, 0x87}});
        if (c.second >= 0) {
            apu.write(0xFF17, c.second);
        }
        left_of(apu, c.blocks);
        // The peak grows with the volume: 8 gives 7161 * 8 / 15 = 3819. One volume step is about
        // 477, so a result off by one falls outside the tolerance of 250.
        EXPECT_NEAR(peak_of(left_of(apu)), 7161 * c.volume / 15, 250);
    }
}

TEST(VellApu, TheWaveVoicePlaysItsMemory) {
    VellApu apu;
    open_outputs(apu);
    apu.write(0xFF1A, 0x80);
    for (int i = 0; i < 16; ++i) {
        apu.write(0xFF30 + i, i < 8 ? 0xFF : 0x00); // half full, half empty
    }
    // At 64 Hz a period is 512 samples, so one block holds a whole one.
    write_all(apu, {{0xFF1C, 0x20}, {0xFF1D, 0}, {0xFF1E, 0x84}}); // 64 Hz
    const std::vector<int> full = left_of(apu, 10);
    EXPECT_GT(peak_of(full), 5000);
    apu.write(0xFF1C, 0x40);
    // Lets the change of level pass before measuring; muting below is expected to be exact in the
    // very next block.
    left_of(apu, 10);
    EXPECT_LT(peak_of(left_of(apu)), peak_of(full) / 2);
    apu.write(0xFF1C, 0x00);
    EXPECT_EQ(peak_of(left_of(apu)), 0);
}

TEST(VellApu, NoiseRepeatsByItsRegisterWidth) {
    for (const auto& [control, period] : {std::pair{0x88, 127}, std::pair{0x40, 32767}}) {
        VellApu apu;
        open_outputs(apu);
        write_all(apu, {{0xFF21, 0xF0}, {0xFF22, control}, {0xFF23, 0x80}});
        const int samples = control == 0x88 ? period * 16 : period; // one step lasts 16 or 1
        // The comparison reaches sample 3099 plus one period: 5131 for the short noise and 35866
        // for the long. 10 blocks give 5480 samples and 66 give 36168; one block fewer would read
        // past the end.
        const std::vector<int> sound = left_of(apu, control == 0x88 ? 10 : 66);
        const auto sign = [&](int i) { return sound[static_cast<std::size_t>(i)] > 0; };
        int differ = 0;
        for (int i = 0; i < 3000; ++i) {
            // Compares signs, not levels, and allows 2% to differ. Unrelated noise would differ in
            // about half of the places.
            differ += sign(100 + i) != sign(100 + i + samples);
        }
        EXPECT_LT(differ, 60) << period;
        const long high = std::count_if(sound.begin(), sound.end(), [](int s) { return s > 0; });
        EXPECT_NEAR(static_cast<double>(high) / static_cast<double>(sound.size()), 0.5, 0.05);
    }
}

TEST(VellApu, ANoiseClockTooSlowStopsTheVoiceAtTheNextBlock) {
    VellApu apu;
    open_outputs(apu);
    write_all(apu, {{0xFF21, 0xF0}, {0xFF22, 0xE0}, {0xFF23, 0x80}});
    EXPECT_EQ(peak_of(left_of(apu)), 0);
    // The status bit stays set although the voice is stopped, so it cannot be used to tell whether
    // noise sounds.
    EXPECT_EQ(apu.read(0xFF26), 0xF8);
    apu.write(0xFF22, 0x10);
    EXPECT_EQ(peak_of(left_of(apu)), 0) << "it needs a new trigger";
}

TEST(VellApu, AClipSoundsInPlaceOfTheWaveVoice) {
    VellApu apu;
    open_outputs(apu);
    apu.start_pcm(Bytes(100, 0xF0), 0); // at least one bit a frame
    apu.advance_pcm_frame();
    EXPECT_TRUE(apu.pcm_active());
    // Starting again replaces the running clip. 100 bytes are 800 bits: two frames of 394 use 788
    // and leave it active, the third passes the end.
    apu.start_pcm(Bytes(100, 0xF0), 394);
    EXPECT_GT(peak_of(left_of(apu)), 3000) << "the wave voice itself is off";
    apu.advance_pcm_frame();
    apu.advance_pcm_frame();
    EXPECT_TRUE(apu.pcm_active());
    apu.advance_pcm_frame();
    EXPECT_FALSE(apu.pcm_active());
    EXPECT_EQ(peak_of(left_of(apu)), 0);
    apu.start_pcm({}, 394);
    EXPECT_FALSE(apu.pcm_active());
}

TEST(VellApu, TracesEveryWriteAndSurvivesAnyGain) {
    VellApu apu;
    apu.tracing = true;
    apu.trace_frame = 3;
    // Traces keep the low byte, so 0x177 shows as 77. The write to $FF25 is traced even though the
    // power is off, and $FF00 is left out as it lies outside the chip.
    write_all(apu, {{0xFF24, 0x177}, {0xFF26, 0}, {0xFF25, 0xFF}, {0xFF00, 1}});
    EXPECT_THAT(apu.trace_lines, testing::ElementsAre("3 FF24 77", "3 FF26 00", "3 FF25 FF"));

    apu.write(0xFF26, 0x80);
    // Has to be repeated, since switching the power off cleared the registers.
    open_outputs(apu);
    write_all(apu, {{0xFF12, 0xF0}, {0xFF14, 0x87}});
    // A huge gain must still give sound, and one that is not a number must give silence:
    // converting such a float to an integer is undefined.
    apu.channel_gain[0] = 1e30F;
    EXPECT_GT(peak_of(left_of(apu)), 0);
    apu.channel_gain[0] = std::numeric_limits<float>::quiet_NaN();
    EXPECT_EQ(peak_of(left_of(apu)), 0);
}

} // namespace
} // namespace tavrel
