/*
 * Probes three built sounds and an empty one: a short effect ends before the limit, a looping song
 * runs up to it, and two unplayable records report their reasons.
 */
#include "game/audio/sound_probe.h"

#include <gtest/gtest.h>

#include "tests/audio/sound_fixture.h"

namespace tavrel {
namespace {

TEST(SoundProbe, TellsWhatPlaysAndForHowLong) {
    TestBank bank;
    // Must be added first: its five bytes place the song's program at $5005, so that the $5009
    // named there is the note byte 0x10.
    Sound click = bank.add(1, {{4, {0x02, 0xF1, 0x00, 0x07, 0xFF}}});
    // One note, again and again.
    Sound song = bank.add(2, {{0, {0xD8, 1, 0xA1, 0xD3, 0x10, 0xFD, 0, 0x09, 0x50, 0xFF}}});
    song.kind = SoundKind::MUSIC;
    Sound lost = click;
    lost.bank = 0x77;

    SoundAssets assets;
    assets.cartridge = "test";
    assets.banks = {bank.finished()};
    click.assets = song.assets = lost.assets = std::make_shared<SoundAssets>(assets);

    const SoundProbe probe = probe_sound(click);
    EXPECT_TRUE(probe);
    EXPECT_GT(probe.frames, 0);
    EXPECT_LT(probe.frames, SoundProbe::LONGEST);
    EXPECT_FALSE(probe.still_playing);

    const SoundProbe endless = probe_sound(song);
    EXPECT_EQ(endless.frames, SoundProbe::LONGEST);
    EXPECT_TRUE(endless.still_playing);

    EXPECT_EQ(probe_sound(lost).reason, "audio_record_unplayable");
    EXPECT_EQ(probe_sound({}).reason, "audio_data_unavailable");
}

} // namespace
} // namespace tavrel
