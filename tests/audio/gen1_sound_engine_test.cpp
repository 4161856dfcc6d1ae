#include "game/audio/gen1_sound_engine.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/gen1_sfx.h"
#include "game/core/log.h"
#include "tests/audio/sound_fixture.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

constexpr int MAX_SFX = 185;
constexpr int SONG = 200, NEXT_SONG = 210;
constexpr int DOOR = 140, THUD = 150, CRY = 20, DRUM = 3;

/// Envelope and length, then effect notes as the noise slot takes them.
const Bytes NOISE_NOTE = {0x2F, 0xF1, 0x33, 0xFF};
const Bytes EFFECT_NOTE = {0x2F, 0xF1, 0x00, 0x05, 0xFF};

class Gen1Sound : public testing::Test {
protected:
    Gen1Sound() {
        log.add_sink([this](LogLevel, const std::string& line) { lines.push_back(line); });
        apu.tracing = true;
    }

    void open(int number = 2, bool ostrin = false) {
        SoundAssets assets;
        assets.cartridge = "test";
        assets.generation = 1;
        assets.ostrin = ostrin;
        assets.banks = {bank.finished()};
        assets.banks[0].bank = number;
        assets.banks[0].max_sfx_id = MAX_SFX;
        assets.banks[0].wave_pointers = 0x4F00; // instrument 0 is $FF throughout
        engine.set_assets(std::make_shared<SoundAssets>(assets));
    }

    void run(int frames) {
        for (int i = 0; i < frames; ++i) {
            apu.trace_frame = frame++;
            engine.fade_out_audio();
            engine.do_low_health_alarm();
            engine.update_music();
        }
    }

    std::vector<int> slots() const {
        std::vector<int> ids;
        for (int slot = 0; slot < Gen1SoundEngine::NUM_CHANNELS; ++slot) {
            ids.push_back(engine.channel_sound_id(slot));
        }
        return ids;
    }

    Log log;
    std::vector<std::string> lines;
    VellApu apu;
    Gen1SoundEngine engine{apu, &log};
    TestBank bank{2};
    int frame = 0;
};

TEST_F(Gen1Sound, ProgramsPlayTheirNotesInTime) {
    struct Case {
        const char* what;
        int slot;
        Bytes program;
        std::vector<std::string> notes;
    };
    // Speed 1: a note of nibble n lasts n + 1 frames. $0x is a C; octave $E3 gives $782.
    const Bytes setup = {0xD1, 0xA1, 0xE4};
    const Case cases[] = {
        {"pitch and octave",
         0,
         setup + Bytes{0x03, 0xE7, 0x00, 0xE0, 0xB0, 0xFF},
         {"0:705", "4:02C", "5:7F7"}},
        {"tempo carries fractions",
         0,
         setup + Bytes{0xED, 1, 0x80, 0x00, 0x00, 0x00, 0xFF},
         {"0:705", "1:705", "3:705"}},
        {"perfect pitch", 0, setup + Bytes{0xE8, 0x00, 0xE8, 0x00, 0xFF}, {"0:706", "1:705"}},
        {"unused bytes are notes without pitch",
         0,
         setup + Bytes{0xF3, 0xFB, 0xFF},
         {"0:000", "4:000"}},
        {"an octave beyond the lowest", 0, setup + Bytes{0xE9, 0x00, 0xFF}, {"0:7FF"}},
        {"a loop of three",
         0,
         setup + Bytes{0x00, 0xFE, 3, 0x03, 0x50, 0x11, 0xFF},
         {"0:705", "1:705", "2:705", "3:713"}},
        {"a loop of one never jumps",
         0,
         setup + Bytes{0x00, 0xFE, 1, 0x03, 0x50, 0x11, 0xFF},
         {"0:705", "1:713"}},
        {"a call returns",
         0,
         setup + Bytes{0xFD, 0x08, 0x50, 0x11, 0xFF, 0x00, 0xFF},
         {"0:705", "1:713"}},
        {"effects give registers, and plain notes wait",
         4,
         {0x21, 0xF1, 0x34, 0x05, 0x32, 0x20, 0xF1, 0x35, 0x05, 0xFF},
         {"0:534", "5:535"}},
        {"an effect may follow the rules of music",
         4,
         Bytes{0xF8} + setup + Bytes{0x21, 0x10, 0xFF},
         {"0:720", "2:713"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        bank = TestBank(2);
        frame = 0;
        const int id = c.slot < 4 ? SONG : DOOR;
        bank.add_gen1(id, {{c.slot, c.program}});
        open();
        engine.play_sound(Gen1SoundEngine::SFX_STOP_ALL_MUSIC);
        engine.play_sound(id);
        apu.trace_lines.clear();
        run(40);
        EXPECT_EQ(notes_of(apu), c.notes);
        EXPECT_FALSE(engine.any_channel_active());
    }
}

TEST_F(Gen1Sound, SlotsAreClaimedLastToFirst) {
    struct Case {
        const char* what;
        std::vector<int> before; // held by slots 4 to 7
        int request;
        std::vector<int> after;
    };
    // DOOR asks for slots 4 and 5, THUD for 7, CRY for 4, 5 and 7, DRUM for 7.
    const Case cases[] = {
        {"a free slot", {0, 0, 0, 0}, THUD, {0, 0, 0, THUD}},
        {"the same sound takes over", {DOOR, DOOR, 0, 0}, DOOR, {DOOR, DOOR, 0, 0}},
        {"a lower number takes over", {141, 0, 0, 0}, DOOR, {DOOR, DOOR, 0, 0}},
        {"a refusal leaves later slots cleared", {139, 141, 0, 0}, DOOR, {139, 0, 0, 0}},
        {"a drum displaces nothing", {0, 0, 0, THUD}, DRUM, {0, 0, 0, THUD}},
        {"an effect displaces a drum", {0, 0, 0, DRUM}, THUD, {0, 0, 0, THUD}},
        {"a cry holds all four", {DOOR, 0, THUD, 0}, CRY, {CRY, CRY, CRY, CRY}},
    };
    const Bytes long_note = {0x2F, 0xF1, 0x00, 0x05, 0x2F, 0xF1, 0x00, 0x05, 0xFF};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        bank = TestBank(2);
        bank.add_gen1(DOOR, {{4, long_note}, {5, long_note}});
        bank.add_gen1(THUD, {{7, NOISE_NOTE}});
        bank.add_gen1(CRY, {{4, long_note}, {5, long_note}, {7, NOISE_NOTE}});
        bank.add_gen1(DRUM, {{7, NOISE_NOTE}});
        open();
        engine.play_sound(Gen1SoundEngine::SFX_STOP_ALL_MUSIC);
        for (int i = 0; i < 4; ++i) {
            // Holders other than the bank's own sounds are one-channel sounds made for the case.
            if (const int id = c.before[static_cast<std::size_t>(i)]; id != 0) {
                TestBank holder(2);
                holder.add_gen1(id, {{4 + i, long_note}});
                std::swap(bank, holder);
                open();
                engine.play_sound(id);
                std::swap(bank, holder);
                open();
            }
        }
        engine.play_sound(c.request);
        const std::vector<int> all = slots();
        EXPECT_EQ(std::vector<int>(all.begin() + 4, all.end()), c.after);
    }
}

TEST_F(Gen1Sound, ACryHasItsPitchLengthAndVolume) {
    const Bytes note = {0x2F, 0xF1, 0xF0, 0x05, 0x2F, 0xF1, 0xF0, 0x05, 0xFF};
    bank.add_gen1(SONG, {{1, {0xD1, 0xA1, 0xE4, 0x00, 0xFE, 0, 0x03, 0x50}}});
    bank.add_gen1(CRY, {{4, note}, {5, {0xFF}}, {7, NOISE_NOTE}});
    bank.put(0x4001, {0xFF});
    open();
    engine.no_audio_fade_out = true;
    engine.play_music(2, SONG);
    apu.write(0xFF24, 0x33);
    engine.frequency_modifier = 0x20;
    engine.tempo_modifier = 0; // 128: half the length
    engine.play_sound(CRY);
    EXPECT_EQ(apu.read(0xFF24), 0x77);
    run(16);
    EXPECT_THAT(notes_of(apu, 0), ElementsAre("0:5F0", "0:610", "8:5F0", "8:610"));
    EXPECT_TRUE(notes_of(apu, 1).empty()) << "no music beneath a cry";
    EXPECT_THAT(slots(), ElementsAre(0, SONG, 0, 0, CRY, CRY, CRY, CRY));
    run(1);
    EXPECT_FALSE(engine.sfx_active());
    EXPECT_EQ(apu.read(0xFF24), 0x33);
}

TEST_F(Gen1Sound, DrumsArePlayedAsEffectsOfTheSong) {
    bank.add_gen1(SONG, {{3, {0xD6, 0x31, 0xB1, 0x05, 0x30, 0xFF}}});
    bank.add_gen1(DRUM, {{7, NOISE_NOTE}});
    bank.add_gen1(5, {{7, {0x20, 0xC1, 0x44, 0xFF}}});
    open();
    engine.play_music(2, SONG);
    run(1);
    EXPECT_EQ(engine.channel_sound_id(7), DRUM);
    run(12);
    EXPECT_EQ(engine.channel_sound_id(7), DRUM) << "the second drum found the slot taken";
    run(30);
    EXPECT_FALSE(engine.any_channel_active());
}

TEST_F(Gen1Sound, SlidesKeepTheBorrowOfTheHandheld) {
    struct Case {
        const char* what;
        std::uint8_t octave, hold, target, note;
        std::vector<std::string> lows;
    };
    const Case cases[] = {
        {"up: $7D in 4 frames makes $20 a frame",
         0xE4,
         12,
         0x30,
         0x0F,
         {"0:05", "1:25", "2:45", "3:65"}},
        {"down", 0xE3, 12, 0x40, 0x0F, {"0:82", "1:62", "2:42", "3:22"}},
        {"from $4E5 to $60B the way counts as $326: it is soon over",
         0xE6,
         0,
         0x50,
         0x4F,
         {"0:E5", "1:18", "2:4B", "3:7E", "4:B1", "5:E4"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        bank = TestBank(2);
        frame = 0;
        bank.add_gen1(SONG, {{0, {0xD1, 0xA1, c.octave, 0xEB, c.hold, c.target, c.note, 0xFF}}});
        open();
        engine.play_music(2, SONG);
        apu.trace_lines.clear();
        run(16);
        std::vector<std::string> lows;
        for (const std::string& line : apu.trace_lines) {
            if (line.find(" FF13 ") != std::string::npos) {
                lows.push_back(line.substr(0, line.find(' ')) + ":" + line.substr(line.size() - 2));
            }
        }
        EXPECT_EQ(lows, c.lows);
    }
}

TEST_F(Gen1Sound, AFadeEndsInTheQueuedSound) {
    bank.add_gen1(SONG, {{0, {0xD1, 0xA1, 0xE4, 0x0F, 0xFE, 0, 0x03, 0x50}}});
    bank.add_gen1(NEXT_SONG, {{1, {0xD1, 0xA1, 0xE4, 0x0F, 0x0F, 0xFF}}});
    open();
    for (const int frames : {0, 10}) {
        engine.play_music(2, SONG);
        engine.start_fade(frames, 0, 2);
        run(1);
        EXPECT_EQ(apu.read(0xFF24), 0x77) << "no sound is queued: no fade";
        engine.start_fade(frames, NEXT_SONG, 2);
        run(8 * (frames + 1) - 1);
        EXPECT_EQ(engine.channel_sound_id(0), SONG);
        run(1);
        EXPECT_EQ(engine.channel_sound_id(0), 0);
        EXPECT_EQ(engine.channel_sound_id(1), NEXT_SONG);
    }
    engine.play_music(2, SONG);
    apu.write(0xFF24, 0x73); // a program may set the sides apart
    engine.start_fade(0, NEXT_SONG, 2);
    run(8);
    EXPECT_EQ(engine.channel_sound_id(1), NEXT_SONG);
}

TEST_F(Gen1Sound, TheAlarmHoldsTheFirstEffectSlot) {
    bank.add_gen1(SONG, {{0, {0xD1, 0xA1, 0xE4, 0x00, 0xFE, 0, 0x03, 0x50}}});
    open(8);
    engine.play_music(8, SONG);
    apu.trace_lines.clear();
    engine.low_health_alarm = Gen1SoundEngine::LOW_HEALTH_ALARM;
    run(32);
    EXPECT_THAT(notes_of(apu), ElementsAre("0:750", "0:705", "11:6EE", "31:750"));
    EXPECT_EQ(engine.channel_sound_id(4), 134);
    engine.low_health_alarm = Gen1SoundEngine::DISABLE_LOW_HEALTH_ALARM;
    run(1);
    EXPECT_EQ(engine.channel_sound_id(4), 0);
    EXPECT_EQ(notes_of(apu).back(), "32:705") << "the music has its voice back";
}

TEST_F(Gen1Sound, APauseStopsTheMusicWhereItIs) {
    bank.add_gen1(SONG, {{0, {0xD1, 0xA1, 0xE4, 0x03, 0x13, 0xFF}}});
    open();
    engine.play_music(2, SONG);
    run(2);
    engine.mute_audio_and_pause_music = 1;
    run(50);
    EXPECT_EQ(apu.read(0xFF25), 0);
    engine.mute_audio_and_pause_music = 0;
    run(3);
    EXPECT_EQ(notes_of(apu).back(), "54:713");
}

TEST_F(Gen1Sound, TheThirdEditionPansByItsEarphoneSetting) {
    struct Case {
        int earphone, slot, sides;
    };
    const Case cases[] = {{0, 0, 0x11}, {1, 0, 0x01}, {1, 1, 0x20}, {2, 2, 0x04}, {3, 2, 0x40}};
    for (const Case& c : cases) {
        bank = TestBank(2);
        bank.add_gen1(SONG, {{c.slot, {0xD1, 0x10, 0xE4, 0x0F, 0xFF}}});
        open(2, true);
        engine.mono_stereo_offset = c.earphone * 8;
        engine.play_music(2, SONG);
        run(1);
        EXPECT_EQ(apu.read(0xFF25), c.sides) << c.earphone << " " << c.slot;
    }
}

TEST_F(Gen1Sound, AClipBorrowsTheWaveVoice) {
    bank.add_gen1(DOOR, {{4, EFFECT_NOTE}});
    open();
    engine.play_sound(DOOR);
    apu.write(0xFF30, 0x12);
    engine.begin_zumbrel_clip(Bytes(10, 0xAA));
    EXPECT_TRUE(apu.pcm_active());
    EXPECT_EQ(apu.read(0xFF30), 0xFF);
    EXPECT_EQ(apu.read(0xFF25) & 0x44, 0x44);
    engine.end_zumbrel_clip();
    EXPECT_EQ(apu.read(0xFF30), 0x12);
    EXPECT_EQ(apu.read(0xFF25) & 0x44, 0);
    EXPECT_FALSE(engine.sfx_active());
}

TEST_F(Gen1Sound, WhatIsNoSoundDoesNoHarm) {
    bank.put(0x4000, {0xFF, 0xFF, 0xFF}); // the entry that no sound uses names slot 15
    bank.add_gen1(DOOR, {{4, {0xFE, 0, 0x00, 0x50}}});
    open();
    engine.play_sound(0);
    EXPECT_FALSE(engine.any_channel_active());
    engine.play_sound(DOOR);
    run(1);
    EXPECT_FALSE(engine.any_channel_active());
    EXPECT_THAT(lines, ElementsAre("[sound] Gen1SoundEngine: channel 4 read 4096 commands without "
                                   "a note."));
    EXPECT_FALSE(engine.play_music(31, SONG));
    EXPECT_EQ(engine.channel_sound_id(8), 0);
    EXPECT_EQ(engine.channel_sound_id(-1), 0);
    const SoundRecord::ChannelStart starts[] = {{4, 0x5005}, {-1, 0x5005}, {3, 0x5001}};
    engine.overwrite_channel_pointers(starts);
    EXPECT_EQ(engine.channel_command_pointer(3), 0x5001);
    EXPECT_NE(engine.channel_command_pointer(4), 0x5005);
}

TEST(Gen1Sfx, RatesACollection) {
    struct Case {
        int owned;
        Gen1Sfx::BankedSound fanfare;
    };
    const Case cases[] = {{-1, {31, 165}}, {9, {31, 165}},  {10, {2, 145}},  {59, {2, 134}},
                          {60, {8, 154}},  {119, {8, 134}}, {149, {2, 148}}, {150, {2, 137}}};
    for (const Case& c : cases) {
        EXPECT_EQ(Gen1Sfx::rating_effect(c.owned), c.fanfare) << c.owned;
    }
}

} // namespace
} // namespace tavrel
