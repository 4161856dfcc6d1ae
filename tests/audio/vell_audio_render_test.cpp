/*
 * Renders sounds built by hand into samples and writes samples to a wave file, checking sizes,
 * reasons for refusal and exact bytes. A sound reaches its finished bank through its assets
 * pointer, which is why the assets are filled before the sound gets them. Both generations go
 * through the same render call.
 */
#include "game/audio/vell_audio_render.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/files/files.h"
#include "game/core/files/folders.h"
#include "tests/audio/sound_fixture.h"

namespace tavrel {
namespace {

TEST(AudioRender, RendersOneSoundOfEitherGeneration) {
    TestBank bank;
    Sound sound = bank.add(3, {{4, {0x0F, 0xF1, 0x00, 0x05, 0xFF}}});
    SoundAssets assets;
    assets.banks = {bank.finished()};
    sound.assets = std::make_shared<SoundAssets>(assets);

    const RenderedSound effect = VellAudioRender::render(sound, 60, {.trace = true});
    ASSERT_TRUE(effect);
    EXPECT_EQ(effect.frames, 60);
    // A frame is 1096 samples, 548 for each of two channels, so 60 frames make 65760.
    EXPECT_EQ(effect.pcm.size(), 65760U);
    EXPECT_THAT(effect.trace, testing::StartsWith("0 FF24 00\n"));
    // Asking for no frames still gives the samples of one.
    EXPECT_EQ(VellAudioRender::render(sound, 0).pcm.size(), 1096U);
    EXPECT_EQ(VellAudioRender::render({}, 1).reason, "audio_data_unavailable");
    sound.assets = nullptr;
    EXPECT_EQ(VellAudioRender::render(sound, 1).reason, "audio_record_unplayable");

    TestBank old(2);
    old.add_gen1(140, {{4, {0x2F, 0xF1, 0x00, 0x05, 0xFF}}});
    SoundAssets gen1 = {.cartridge = "old", .generation = 1};
    gen1.banks = {old.finished()};
    Sound old_sound{.sound_id = 140, .assets = std::make_shared<SoundAssets>(gen1)};
    const RenderedSound old_effect = VellAudioRender::render(old_sound, 5);
    EXPECT_GT(*std::max_element(old_effect.pcm.begin(), old_effect.pcm.end()), 1000);
    // The assets stay in place; the bank number alone makes the sound unplayable.
    old_sound.bank = 31;
    EXPECT_EQ(VellAudioRender::render(old_sound, 5).reason, "audio_record_unplayable");
}

TEST(AudioRender, WritesAWaveFile) {
    const TemporaryFolder folder;
    std::vector<std::int32_t> pcm(1096);
    // Samples beyond 16 bits are clamped, not wrapped: 40000 is written as 0x7FFF and -40000 as
    // 0x8000, low byte first.
    pcm[0] = 40000;
    pcm[1] = -40000;
    pcm[2] = -2;
    ASSERT_TRUE(VellAudioRender::write_wav(folder.path() / "a.wav", pcm));
    const Bytes file = read_file(folder.path() / "a.wav").value();
    ASSERT_EQ(file.size(), 44U + 2192U);
    // The first size is the file less 8 bytes, 2236 - 8 = 0x08B4, and the second is the data
    // alone, 2192 = 0x0890. The rate is 0x8000 = 32768; at 4 bytes for a stereo pair that makes
    // 0x20000 bytes a second.
    const Bytes expected = {'R', 'I',  'F',  'F', 0xB4, 0x08, 0,    0, 'W',  'A',  'V', 'E', 'f',
                            'm', 't',  ' ',  16,  0,    0,    0,    1, 0,    2,    0,   0,   0x80,
                            0,   0,    0,    0,   2,    0,    4,    0, 16,   0,    'd', 'a', 't',
                            'a', 0x90, 0x08, 0,   0,    0xFF, 0x7F, 0, 0x80, 0xFE, 0xFF};
    EXPECT_EQ(Bytes(file.begin(), file.begin() + 50), expected);
    // The parent folder is not created on the way, so writing below a missing one fails.
    EXPECT_FALSE(VellAudioRender::write_wav(folder.path() / "missing" / "a.wav", pcm));
}

} // namespace
} // namespace tavrel
