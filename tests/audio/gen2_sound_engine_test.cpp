/*
 * These tests run a Gen2SoundEngine on a VellApu that records each register write, and compare the
 * writes frame by frame with what short hand-written programs should give. A test adds programs to
 * the bank, opens it so that the engine gets a finished copy, starts a sound and then runs frames.
 * Anything added after opening is unknown to the engine until the bank is opened again. The trace
 * and the frame counter belong to the fixture and go on through a whole test, so a test that
 * starts several sounds clears them in between or counts on.
 */
#include "game/audio/gen2_sound_engine.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/log.h"
#include "tests/audio/sound_fixture.h"

namespace tavrel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

// Slots 0 to 3 are music and 4 to 7 effects. Both sets share the four voices of the chip, so slot
// n + 4 sounds on the voice of slot n.
constexpr int MUSIC_1 = 0, MUSIC_2 = 1, MUSIC_3 = 2, MUSIC_4 = 3;
constexpr int EFFECT_1 = 4, EFFECT_2 = 5, EFFECT_4 = 7;

/// An engine on a chip, with a bank to put sounds into. Drums lie at $6000; wave sample 0 is
/// silent, number 1 is $11 throughout.
class Gen2Sound : public testing::Test {
protected:
    Gen2Sound() {
        log.add_sink([this](LogLevel, const std::string& line) { lines.push_back(line); });
        // Tracing starts after this call, so the writes of the first initialisation don't appear
        // in the traces of the tests.
        engine.init_sound();
        apu.tracing = true;
    }

    /// Makes what was added to the bank known to the engine.
    void open() {
        // The engine receives a snapshot. Music that already plays keeps the assets it began with,
        // so a test may open a different bank under a running song.
        SoundAssets assets;
        assets.cartridge = "test";
        assets.banks = {bank.finished()};
        assets.wave_samples = share(Bytes(16, 0x00) + Bytes(16, 0x11));
        // One kit whose drum 1 has two entries and whose drum 2 has one.
        assets.drumkits = share({0x02, 0x60, 0, 0, 0x08, 0x60, 0x0F, 0x60, 0x01, 0xA1, 0x33, 0x00,
                                 0xB1, 0x44, 0xFF, 0x00, 0xC1, 0x55, 0xFF});
        assets.drumkits_address = 0x6000;
        engine.set_assets(std::make_shared<SoundAssets>(assets));
    }

    /// Frame numbers of traces begin at 0 with the first call.
    void run(int frames) {
        for (int i = 0; i < frames; ++i) {
            // The number is set before the update, so writes made between two runs, such as those
            // of starting a sound, carry the number of the last frame that ran.
            apu.trace_frame = frame++;
            engine.update_sound();
        }
    }

    /// Values written to one register, as "frame:value".
    std::vector<std::string> writes(const std::string& address) const {
        std::vector<std::string> found;
        // A trace line looks like "12 FF13 82": the address starts one place after the first space
        // and the value six places after it.
        for (const std::string& line : apu.trace_lines) {
            const auto space = line.find(' ');
            if (line.substr(space + 1, 4) == address) {
                found.push_back(line.substr(0, space) + ":" + line.substr(space + 6));
            }
        }
        return found;
    }

    void play(int channel, const Bytes& program) {
        // The number of the music is 1 each time. The bank keeps what was added before, so a test
        // that plays several programs assigns a new TestBank first.
        const Sound record = bank.add(1, {{channel, program}});
        open();
        ASSERT_TRUE(engine.play_music(record));
    }

    Log log;
    std::vector<std::string> lines;
    VellApu apu;
    Gen2SoundEngine engine{apu, &log};
    TestBank bank;
    int frame = 0;
};

TEST_F(Gen2Sound, ProgramsPlayTheirNotesInTime) {
    struct Case {
        const char* what;
        // The program is loaded at $5000. After the four bytes of setup the next command is at
        // $5004, and that is where the loops jump back to.
        Bytes program;
        // What is expected is the frame and frequency of each note, without the closing write of
        // 000 that the loop below checks and removes.
        std::vector<std::string> notes;
    };
    // Length 1 unless said: a note of nibble n lasts n + 1 frames. $13 is a C of 4 units.
    const Bytes setup = {0xD8, 0x01, 0xA1, 0xD3};
    // Two cases need a trace. Length 16 times 16 units is 256, which wraps to 0 and still takes
    // one frame; the next note of 2 units takes 32, so the third starts at 33. The restart reads
    // $5003, where the address $5005 leads to a header for channel 0 starting at $5008, the setup
    // itself.
    const Case cases[] = {
        {"pitch and octave",
         setup + Bytes{0x13, 0xD7, 0x10, 0xD0, 0xC0, 0xFF},
         {"0:782", "4:02C", "5:7F7"}},
        {"tempo carries fractions",
         {0xD8, 1, 0xA1, 0xDA, 0, 200, 0xD3, 0x10, 0x10, 0x10, 0x10, 0xFF},
         {"0:782", "1:782", "2:782", "3:782"}},
        {"length times units wraps at a byte",
         {0xD8, 16, 0xA1, 0xD3, 0x1F, 0x11, 0x10, 0xFF},
         {"0:782", "1:782", "33:782"}},
        {"transposition", setup + Bytes{0xD9, 0x12, 0x11, 0xFF}, {"0:720"}},
        {"beyond the table", setup + Bytes{0xD9, 0x0D, 0xC1, 0xFF}, {"0:000"}},
        {"a counted loop plays its body that often",
         setup + Bytes{0x10, 0xFD, 3, 0x04, 0x50, 0x21, 0xFF},
         {"0:782", "1:782", "2:782", "3:789"}},
        {"a loop of one never jumps",
         setup + Bytes{0x10, 0xFD, 1, 0x04, 0x50, 0x21, 0xFF},
         {"0:782", "1:789"}},
        {"a call returns once",
         setup + Bytes{0xFE, 0x0B, 0x50, 0x21, 0xFF, 0x30, 0x30, 0x10, 0xFF},
         {"0:782", "1:789"}},
        {"the condition decides a jump",
         setup + Bytes{0xFA, 5, 0xFB, 4, 0x00, 0x50, 0xFB, 5, 0x10, 0x50, 0x30, 0xFF, 0x11, 0xFF},
         {"0:782"}},
        {"a restart into itself starts anew",
         Bytes{0xEA, 0x03, 0x50, 0x05, 0x50, 0x00, 0x08, 0x50} + setup + Bytes{0x11, 0xFF},
         {"0:782"}},
        {"ignored commands take their operands",
         setup + Bytes{0xE2, 0x10, 0xE7, 0x10, 0xE8, 0x10, 0xEB, 0x10, 0x10, 0xEE, 0x10, 0x10, 0xF1,
                       0xF9, 0xEF, 0x00, 0x11, 0xFF},
         {"0:782"}},
        {"an effect's notes give registers",
         {0xD8, 1, 0, 0xDF, 0x02, 0xF1, 0x34, 0x05, 0x00, 0xF1, 0x35, 0x05, 0xFF},
         {"0:534", "3:535"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        bank = TestBank();
        // Initialising between cases drops the old song together with its octave, tempo and
        // condition, so that each program starts from the same state.
        engine.init_sound();
        apu.trace_lines.clear();
        frame = 0;
        play(MUSIC_1, c.program);
        run(60);
        std::vector<std::string> notes = notes_of(apu);
        ASSERT_FALSE(notes.empty());
        EXPECT_THAT(notes.back(), testing::EndsWith(":000")) << "the end clears the voice";
        notes.pop_back();
        EXPECT_EQ(notes, c.notes);
        EXPECT_FALSE(engine.any_channel_active());
    }
}

TEST_F(Gen2Sound, ChannelsTellTheirVoices) {
    struct Case {
        const char* what;
        int channel;
        Bytes program;
        int frames;
        // The log names registers by their last two digits, so 11=BF is a write to FF11. A frame
        // without writes doesn't appear in it.
        const char* log;
    };
    // Some of the expected values can be worked out from the operands. 1B is the pairs 00 01 10
    // 11, which give the duties 3F 7F BF FF in turn. In a rest, the voice's own bit is taken out
    // of 8F, leaving 8E, 8D, 8B or 87. A slide or vibrato rewrites the frequency without bit 7, so
    // the note isn't started again.
    const Case cases[] = {
        {"a square note",
         MUSIC_2,
         {0xD8, 1, 0xA5, 0xDB, 2, 0xD3, 0x1F},
         1,
         "0: 16=BF 17=A5 18=82 19=87"},
        {"the sweep comes first",
         MUSIC_1,
         {0xD8, 1, 0xA5, 0xDD, 0x13, 0xD3, 0x1F},
         1,
         "0: 10=13 11=3F 12=A5 13=82 14=87"},
        {"a wave note: level from the high half, sample number from the low one",
         MUSIC_3,
         {0xD8, 1, 0x21, 0xD3, 0x1F},
         1,
         "0: 1B=3F 1A=00 30=11 1C=40 1A=80 1D=82 1E=87"},
        {"noise notes have a byte less",
         MUSIC_4,
         {0xD8, 1, 0xDF, 0x00, 0xC1, 0x57, 0x00, 0xC1, 0x58},
         2,
         "0: 20=3F 21=C1 22=57 23=80 1: 20=3F 21=C1 22=58 23=80"},
        {"a rest of the first voice",
         MUSIC_1,
         {0xD8, 1, 0xA5, 0x0F},
         2,
         "0: 26=8E 10=00 11=00 12=08 13=00 14=80"},
        {"of the second",
         MUSIC_2,
         {0xD8, 1, 0xA5, 0x0F},
         2,
         "0: 26=8D 15=00 16=00 17=08 18=00 19=80"},
        {"of the wave voice",
         MUSIC_3,
         {0xD8, 1, 0xA5, 0x0F},
         2,
         "0: 26=8B 1A=00 1B=00 1C=08 1D=00 1E=80"},
        {"of the noise", MUSIC_4, {0xD8, 1, 0x0F}, 2, "0: 26=87 1F=00 20=00 21=08 22=00 23=80"},
        {"duties take turns",
         MUSIC_2,
         {0xD8, 1, 0xA1, 0xDE, 0x1B, 0xD3, 0x1F},
         5,
         "0: 16=3F 17=A1 18=82 19=87 1: 16=7F 2: 16=BF 3: 16=FF 4: 16=3F"},
        {"a slide of the first voice does not start it anew",
         MUSIC_1,
         {0xD8, 1, 0xA1, 0xDB, 1, 0xD3, 0xE0, 0, 0x21, 0x17},
         3,
         "0: 11=7F 12=A1 13=8A 14=87 1: 13=92 14=07 11=7F 2: 13=9A 14=07 11=7F"},
        {"it adds up its fractions",
         MUSIC_1,
         {0xD8, 8, 0xA1, 0xD3, 0xE0, 0, 0x22, 0x1F},
         4,
         "0: 11=3F 12=A1 13=83 14=87 1: 13=84 14=07 11=3F 2: 13=85 14=07 11=3F "
         "3: 13=87 14=07 11=3F"},
        {"it may begin late and be steeper",
         MUSIC_1,
         {0xD8, 1, 0xA1, 0xD3, 0xE0, 12, 0x22, 0x1F},
         5,
         "0: 11=3F 12=A1 13=93 14=87 1: 13=A4 14=07 11=3F 2: 13=B5 14=07 11=3F"},
        {"a slide of no length stands still",
         MUSIC_1,
         {0xD8, 1, 0xA1, 0xD3, 0xE0, 4, 0x22, 0x13},
         2,
         "0: 11=3F 12=A1 13=82 14=87 1: 13=82 14=07 11=3F"},
        {"one longer than its note is over at once",
         MUSIC_1,
         {0xD8, 1, 0xA1, 0xD3, 0xE0, 12, 0x22, 0x13},
         3,
         "0: 11=3F 12=A1 13=82 14=87"},
        {"drums, each step with its loudness",
         MUSIC_4,
         {0xD8, 1, 0xE3, 0, 0x13, 0x20},
         5,
         "0: 20=3F 21=A1 22=33 23=80 3: 20=3F 21=B1 22=44 23=80 4: 20=3F 21=C1 22=55 23=80"},
        {"loops take turns",
         MUSIC_2,
         {0xD8, 1, 0xA1, 0xDC, 0xB2, 0xD3, 0x10, 0xFD, 2, 0x06, 0x50, 0x20, 0xFD, 2, 0x0B, 0x50},
         4,
         "0: 16=3F 17=B2 18=82 19=87 1: 16=3F 17=B2 18=82 19=87 2: 16=3F 17=B2 18=89 19=87 "
         "3: 16=3F 17=B2 18=89 19=87"},
        {"vibrato waits anew for each note",
         MUSIC_2,
         {0xD8, 1, 0xA1, 0xD3, 0xE1, 1, 0x50, 0x12, 0x12},
         5,
         "0: 16=3F 17=A1 18=82 19=87 1: 16=3F 18=85 2: 16=3F 18=80 3: 16=3F 17=A1 18=82 19=87 "
         "4: 16=3F 18=85"},
        {"vibrato of a square voice",
         MUSIC_1,
         {0xD8, 1, 0xA1, 0xDB, 1, 0xD3, 0xE1, 0, 0x50, 0x1F},
         3,
         "0: 11=7F 12=A1 13=85 14=87 1: 11=7F 13=80 2: 11=7F 13=85"},
        {"of the wave voice",
         MUSIC_3,
         {0xD8, 1, 0x21, 0xD3, 0xE1, 0, 0x50, 0x1F},
         3,
         "0: 1B=3F 1A=00 30=11 1C=40 1A=80 1D=85 1E=87 1: 1D=80 2: 1D=85"},
        {"it stops at the byte's lower end",
         MUSIC_2,
         {0xD8, 1, 0xA1, 0xD7, 0xE1, 0, 0xF0, 0x3F},
         2,
         "0: 16=3F 17=A1 18=0F 19=81 1: 16=3F 18=00"},
        {"and at its upper one",
         MUSIC_2,
         {0xD8, 1, 0xA1, 0xD0, 0xE1, 0, 0xF0, 0xCF},
         2,
         "0: 16=3F 17=A1 18=FF 19=87 1: 16=3F 18=F0"},
        {"each vibrato begins upwards",
         MUSIC_2,
         {0xD8, 1, 0xA1, 0xD3, 0xE1, 0, 0x50, 0x10, 0xE1, 0, 0x50, 0x10},
         2,
         "0: 16=3F 17=A1 18=85 19=87 1: 16=3F 17=A1 18=85 19=87"},
        {"only the first voice has a sweep",
         MUSIC_2,
         {0xD8, 1, 0xA1, 0xDD, 0x13, 0xD3, 0x10},
         1,
         "0: 16=3F 17=A1 18=82 19=87"},
        {"notes hand on what is left of a frame, until the tempo is set again",
         MUSIC_2,
         {0xD8, 1, 0xA1, 0xD3, 0xDA, 1, 0x80, 0x10, 0x10, 0x10, 0xDA, 1, 0x80, 0x10, 0x10},
         7,
         "0: 16=3F 17=A1 18=82 19=87 1: 16=3F 17=A1 18=82 19=87 3: 16=3F 17=A1 18=82 19=87 "
         "4: 16=3F 17=A1 18=82 19=87 5: 16=3F 17=A1 18=82 19=87"},
        {"an offset bends all notes",
         MUSIC_2,
         {0xD8, 1, 0xA1, 0xE6, 0xFF, 0x80, 0xD3, 0x11},
         2,
         "0: 16=3F 17=A1 18=02 19=87"},
        {"a square voice has no drums: each passes a frame",
         MUSIC_2,
         {0xD8, 1, 0xA1, 0xD3, 0xE3, 0, 0x1F, 0x2F, 0xE3, 0x1F},
         4,
         "2: 16=3F 17=A1 18=82 19=87"},
        {"the tempo may change by steps",
         MUSIC_2,
         {0xD8, 1, 0xA1, 0xD3, 0xDA, 1, 0xF0, 0xE9, 0x10, 0x10, 0x10},
         3,
         "0: 16=3F 17=A1 18=82 19=87 2: 16=3F 17=A1 18=82 19=87"},
    };
    // At tempo $180 a unit is a frame and a half. The notes start at 0, 1 and 3, because the
    // second one receives the half left by the first. The new tempo command at frame 4 drops the
    // half then left over, so the next note comes at 5 and not at 6.
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        bank = TestBank();
        engine.init_sound();
        play(c.channel, c.program);
        // Cleared after play() and not before, so that the log holds just the writes of the
        // counted frames.
        apu.trace_lines.clear();
        frame = 0;
        run(c.frames);
        // Volume and output are written in every frame and would bury the lines that matter here.
        std::erase_if(apu.trace_lines, [](const std::string& line) {
            return line.find(" FF24 ") != line.npos || line.find(" FF25 ") != line.npos;
        });
        EXPECT_EQ(log_of(apu), c.log);
    }
}

TEST_F(Gen2Sound, SlidesAndVibratoBendANote) {
    // From $782 (octave 3) to $7C1 (octave 2) over 8 frames: 63 / 8 + 1 = 8 and 7/256 a frame.
    play(MUSIC_1, {0xD8, 1, 0xA1, 0xD3, 0xE0, 0, 0x21, 0x17, 0x17, 0xFF});
    run(9);
    // Seven steps of 8 lead from 82 to BA. An eighth would reach C2, past the target C1, so the
    // slide ends there. The second note at frame 8 is a plain 82 again.
    EXPECT_THAT(writes("FF13"),
                ElementsAre("0:8A", "1:92", "2:9A", "3:A2", "4:AA", "5:B2", "6:BA", "8:82"))
        << "it ends before it would pass its target, and lasts for one note";

    bank = TestBank();
    apu.trace_lines.clear();
    frame = 0;
    play(MUSIC_2, {0xD8, 1, 0xA1, 0xD3, 0xE0, 0, 0x21, 0x17, 0xFF});
    run(8);
    EXPECT_THAT(writes("FF18"), ElementsAre("0:8A")) << "the second voice does not follow";

    // Extent 5 goes up 3 and down 2, a step every third frame, after a delay of 2.
    bank = TestBank();
    apu.trace_lines.clear();
    frame = 0;
    play(MUSIC_1, {0xD8, 1, 0xA1, 0xD3, 0xE1, 2, 0x52, 0x1D, 0xFF});
    run(13);
    EXPECT_THAT(writes("FF13"), ElementsAre("0:82", "4:85", "7:80", "10:85"));
}

TEST_F(Gen2Sound, ADownwardSlideMovesByWholeSteps) {
    const Sound record = bank.add(1, {{MUSIC_1, {0xD8, 1, 0xA1, 0xD2, 0xE0, 0, 0x31, 0x1F, 0xFF}}});
    open();
    engine.play_music(record);
    // Each frame takes off 4, beginning with the one that starts the note, so 14 frames take off
    // 56. The fifteenth step reaches $785; a sixteenth would fall to $781, below the target $782,
    // and the slide ends without it.
    run(14);
    // $7C1 to $782 over 16 frames: 63 / 16 + 1 = 4 a frame, the rest of 15 plays no part.
    EXPECT_EQ(writes("FF13").front(), "0:BD");
    EXPECT_EQ(engine.channels[MUSIC_1].frequency, 0x7C1 - 14 * 4);
    run(2);
    EXPECT_EQ(engine.channels[MUSIC_1].frequency, 0x7C1 - 15 * 4);
    EXPECT_FALSE(engine.channels[MUSIC_1].pitch_slide);
}

TEST_F(Gen2Sound, DrumsRunAsOneStreamThatEffectsTakeOver) {
    // At length 12 each of the three notes takes twelve frames, so drum 2 is due at frame 24. The
    // middle note 00 names no drum, and the one that was running goes on.
    const Bytes drums = {0xD8, 12, 0xE3, 0, 0x10, 0x00, 0x20, 0xFF};
    const Sound music = bank.add(1, {{MUSIC_2, {0xD8, 12, 0xA1, 0x1F}}, {MUSIC_4, drums}});
    const Sound effect = bank.add(2, {{EFFECT_4, {0xD8, 12, 0xDF, 0xF0, 0, 0x20, 0xFF}}});
    const Sound hiss = bank.add(3, {{EFFECT_4, {0x00, 0xF1, 0x77, 0xFF}}});
    open();
    engine.play_music(music);
    run(30);
    EXPECT_THAT(writes("FF22"), ElementsAre("0:33", "3:44", "24:55"))
        << "drum 1 has two entries, drum 0 lets it go on, drum 2 has one";

    engine.play_music(music);
    apu.trace_lines.clear();
    // The music's drum starts at frame 30 and its second entry would come at 33. The effect takes
    // the drums over at 31, so the value 44 must not appear.
    run(1);
    engine.play_sfx(effect);
    run(11);
    EXPECT_THAT(writes("FF22"), ElementsAre("30:33", "31:55"))
        << "while the effect drums, the music's drums are silent";

    engine.init_sound();
    engine.play_music(music);
    apu.trace_lines.clear();
    run(1);
    engine.play_sfx(hiss);
    // Both calls come after frame 42 and before 43, so the silencing write is filed under 42. The
    // drum that began there would have gone on at 45.
    engine.play_sfx(hiss); // the first one is silenced, and the running drum with it
    run(8);
    EXPECT_THAT(writes("FF22"), ElementsAre("42:33", "42:00", "43:77", "44:00"));
}

TEST_F(Gen2Sound, EffectsGiveWayByNumberAndEndEachOther) {
    const Bytes note = {0x20, 0xF1, 0x00, 0x05, 0xFF};
    const Sound door = bank.add(25, {{EFFECT_1, note}});
    const Sound later = bank.add(40, {{EFFECT_2, note}});
    const Sound urgent = bank.add(8, {{EFFECT_4, {0x20, 0xF1, 0x00, 0xFF}}});
    open();
    EXPECT_TRUE(engine.play_sfx_gated(door));
    EXPECT_FALSE(engine.play_sfx_gated(later));
    // The same number isn't less urgent than itself, so a sound may start over while it still
    // plays.
    EXPECT_TRUE(engine.play_sfx_gated(door));
    EXPECT_TRUE(engine.channels[EFFECT_1].channel_on);
    apu.trace_lines.clear();
    EXPECT_TRUE(engine.play_sfx_gated(urgent));
    // The new effect uses the fourth voice, yet the first one is silenced: an effect ends the
    // others whatever voice they are on. The writes come with the request and don't wait for the
    // next frame.
    EXPECT_THAT(apu.trace_lines,
                ElementsAre("0 FF11 00", "0 FF12 08", "0 FF13 00", "0 FF14 80", "0 FF10 00"));
    EXPECT_FALSE(engine.channels[EFFECT_1].channel_on);
    EXPECT_TRUE(engine.play_sfx_gated(later, true)) << "after a wait anything starts";

    // The bank is checked before anything is stopped, so a request that can't be met leaves the
    // running effect alone.
    Sound missing = later;
    missing.bank = 5;
    EXPECT_FALSE(engine.play_sfx(missing));
    EXPECT_TRUE(engine.channels[EFFECT_2].channel_on) << "a refused request changes nothing";
}

TEST_F(Gen2Sound, AnEndedEffectIsSilencedVoiceByVoice) {
    struct Case {
        Bytes program;
        const char* log;
    };
    const Bytes square = {0x20, 0xF1, 0x00, 0x05, 0xFF};
    const Case cases[] = {
        {square, "0: 11=00 12=08 13=00 14=80 10=00"},
        {square, "0: 16=00 17=08 18=00 19=80"},
        {square, "0: 1A=00 1B=00 1C=08 1D=00 1E=80"},
        {{0x20, 0xF1, 0x00, 0xFF}, "0: 20=00 21=08 22=00 23=80"},
    };
    // Each voice is silenced in its own way, so all four are tried. The second start of the same
    // effect silences the first, and this is what the log shows.
    for (int voice = 0; voice < 4; ++voice) {
        SCOPED_TRACE(voice);
        const Case& c = cases[voice];
        const Sound effect = bank.add(1, {{EFFECT_1 + voice, c.program}});
        open();
        engine.init_sound();
        engine.play_sfx(effect);
        apu.trace_lines.clear();
        engine.play_sfx(effect);
        EXPECT_EQ(log_of(apu), c.log);

        engine.sfx_channels_off();
        apu.trace_lines.clear();
        engine.play_sfx(effect);
        EXPECT_EQ(log_of(apu), "") << "switched off, it had nothing to silence";
    }
}

TEST_F(Gen2Sound, InitialisingForgetsEverything) {
    // The program sets the volume to $55 and then claims priority. The noise of ordinary effects
    // lacks both commands, so this one sound can fill the state that is to be forgotten.
    const Bytes loud = {0xE5, 0x55, 0xEC, 0x20, 0xF1, 0x00, 0x05, 0xFF};
    Sound effect = bank.add(9, {{EFFECT_1, loud}});
    effect.cry_pitch = 5;
    effect.cry_length = 512;
    const Sound music = bank.add(1, {{MUSIC_2, {0xD8, 1, 0xA1, 0xD3, 0x1F, 0xFF}}});
    open();
    engine.play_sfx_gated(effect);
    run(1);
    EXPECT_EQ(engine.volume, 0x55) << "a program may set the volume";
    EXPECT_EQ(engine.sfx_priority, 1);
    engine.start_fade(1, music);
    // Starting an effect resets the priority. The program then asks for $55 again, but the fade
    // has taken the first step down from $55 and its $44 stands.
    engine.play_sfx(effect);
    EXPECT_EQ(engine.sfx_priority, 0);
    run(1);
    EXPECT_EQ(engine.volume, 0x44) << "but not during a fade";
    engine.play_cry(effect);
    // From here on the test leaves a fade, a cry, an alarm and panning behind, so that each has
    // something for init_sound() to clear.
    engine.low_health_alarm = 0x80;
    engine.stereo = true;
    engine.stereo_panning_mask = engine.cry_tracks = 0xF0;
    apu.trace_lines.clear();
    frame = 0;
    apu.trace_frame = 0;
    engine.init_sound();
    EXPECT_EQ(log_of(apu),
              "0: 24=00 25=00 26=80 10=00 11=00 12=08 13=00 14=80 15=00 16=00 17=08 "
              "18=00 19=80 1A=00 1B=00 1C=08 1D=00 1E=80 1F=00 20=00 21=08 22=00 "
              "23=80");
    // A fade of length 1 would be over after 15 frames. Thirty without any active channel show
    // that the song waiting behind it was dropped as well.
    run(30);
    EXPECT_EQ(engine.volume, 0x77);
    EXPECT_FALSE(engine.any_channel_active()) << "the fade led nowhere";
    // A cry without a pitch or length takes over those of the cry before. After initialising there
    // was none, and the tempo is therefore 0 and not the 512 from above.
    effect.cry_pitch.reset();
    effect.cry_length.reset();
    engine.play_cry(effect);
    EXPECT_EQ(engine.channels[EFFECT_1].tracks, 0x11);
    EXPECT_EQ(engine.channels[EFFECT_1].tempo, 0) << "no cry came before it";
    EXPECT_EQ(engine.last_volume, 0x77);
}

TEST_F(Gen2Sound, ACryIsBentStretchedAndHeardAlone) {
    const Bytes note = {0x0F, 0xF1, 0x00, 0x05, 0x00, 0xF1, 0x00, 0x05, 0xFF};
    Sound cry =
        bank.add(3, {{EFFECT_1, note}, {EFFECT_4, {0x0F, 0xF1, 0x90, 0x00, 0xF1, 0x90, 0xFF}}});
    const Sound music = bank.add(1, {{MUSIC_2, {0xD8, 12, 0xA1, 0xD3, 0x1F, 0x1F, 0xFF}}});
    // The pitch is an offset that wraps: $500 + $FF80 gives $480. The noise takes the low byte
    // alone, and $90 + $80 leaves $10.
    cry.cry_pitch = 0xFF80;
    cry.cry_length = 160;
    open();
    engine.play_music(music);
    run(1);
    engine.volume = 0x33;
    engine.play_cry(cry);
    run(1);
    EXPECT_EQ(engine.volume, 0x77);
    // The bits are the first voice and the noise of the cry together with the second voice, which
    // belongs to the resting music.
    EXPECT_EQ(engine.sound_output, 0x22 | 0x11 | 0x88);
    EXPECT_EQ(writes("FF13").back(), "1:80");
    EXPECT_EQ(writes("FF22").back(), "1:10");
    EXPECT_EQ(writes("FF17").back(), "1:08") << "music rests while a cry sounds";
    run(9);
    EXPECT_EQ(notes_of(apu, 0).back(), "1:480");
    run(1); // 16 units at 160/256 make 10 frames
    EXPECT_EQ(notes_of(apu, 0).back(), "11:480");
    EXPECT_EQ(notes_of(apu, 3).size(), 1U) << "the noise keeps its own lengths";
    // The last note of the first voice is one unit, less than a frame at this tempo, so that voice
    // ends at frame 12. This alone gives back the volume and clears the offsets, although the
    // noise is still in its first note of 16 units.
    run(1);
    EXPECT_EQ(engine.volume, 0x33);
    EXPECT_EQ(engine.last_volume, 0);
    EXPECT_EQ(engine.sfx_priority, 0);
    EXPECT_EQ(engine.channels[EFFECT_4].pitch_offset, 0);
    EXPECT_EQ(writes("FF10").front(), "12:00") << "no sweep is left behind";

    engine.stereo = true;
    engine.stereo_panning_mask = 1;
    engine.cry_tracks = 0xF0;
    engine.play_cry(cry);
    // The volume is at $77 by now. If the second cry saved that value, the $33 would be lost for
    // good when it ends.
    engine.play_cry(cry);
    EXPECT_EQ(engine.last_volume, 0x33) << "a second one does not take the raised volume for it";
    run(1);
    // The mask picks the two voices of the cry on both sides. Only the left bits may be set, since
    // cry_tracks is $F0 in stereo.
    EXPECT_EQ(engine.sound_output & 0x99, 0x90);
}

TEST_F(Gen2Sound, TheVolumeThatWasAskedForReturnsHoweverACryEnds) {
    const Bytes note = {0x0F, 0xF1, 0x00, 0x05, 0xFF};
    const Sound cry = bank.add(3, {{EFFECT_1, note}});
    const Sound effect = bank.add(1, {{EFFECT_1, note}});
    open();
    // A cry can run out, be replaced by an effect or be switched off, and each of these has to
    // restore the volume.
    const std::function<void()> ends[] = {
        [this] { run(30); },
        [&] { engine.play_sfx(effect); },
        [this] { engine.sfx_channels_off(); },
    };
    for (const auto& end : ends) {
        engine.set_volume(0x33);
        engine.play_cry(cry);
        run(1);
        // While a cry sounds the new volume is put aside: the engine stays at $77 and takes $55
        // once the cry has ended.
        engine.set_volume(0x55);
        EXPECT_EQ(engine.volume, 0x77);
        end();
        EXPECT_EQ(engine.volume, 0x55);
    }
}

TEST_F(Gen2Sound, AnEffectTakesItsVoiceFromTheMusic) {
    const Sound music =
        bank.add(1, {{MUSIC_1, {0xD8, 1, 0xA1, 0xD3, 0x11, 0x21, 0x31, 0x41, 0xFF}}});
    const Sound effect = bank.add(2, {{EFFECT_1, {0x01, 0xF1, 0x00, 0x05, 0xFF}}});
    open();
    engine.music_gain = 0.5;
    engine.play_music(music);
    run(1);
    engine.play_sfx(effect);
    run(1);
    EXPECT_EQ(engine.sound_output, 0x11);
    EXPECT_EQ(apu.channel_gain[0], 1.0F);
    EXPECT_EQ(apu.channel_gain[1], 0.5F);
    // The music's notes are due at frames 0, 2, 4 and 6. The effect holds the voice from frame 1
    // and clears it at 3, so the note of frame 2 is missed and the one of frame 4 is heard in its
    // proper place.
    run(4);
    EXPECT_THAT(notes_of(apu), ElementsAre("0:782", "1:500", "3:000", "4:790"))
        << "the music's time runs on beneath: its second note is never heard";
}

TEST_F(Gen2Sound, WhatIsNoMusicKeepsTheVolumeOfEffects) {
    const Sound music = bank.add(1, {{MUSIC_1, {0xD8, 1, 0xA1, 0xD3, 0x1F, 0x1F, 0xFF}}});
    const Sound effect = bank.add(2, {{EFFECT_1, {0x01, 0xF1, 0x00, 0x05, 0xFF}}});
    open();
    engine.music_gain = 0.5;
    engine.play_music(music);
    engine.play_sfx(effect);
    // The check also covers the frame in which the effect ends. The music's gain may return one
    // frame later, or the last write of the effect would be made at the wrong loudness.
    while (engine.sfx_active()) {
        run(1);
        EXPECT_EQ(apu.channel_gain[0], 1.0F) << "to its last write";
    }
    run(1);
    EXPECT_EQ(apu.channel_gain[0], 0.5F);
    engine.low_health_alarm = 1 << Gen2SoundEngine::DANGER_ON_BIT;
    run(1);
    EXPECT_EQ(apu.channel_gain[0], 1.0F);
    EXPECT_EQ(apu.channel_gain[1], 0.5F);
}

TEST_F(Gen2Sound, StereoIsAMatterOfTheSetting) {
    // The song pans twice. EF counts in stereo alone, while E4 is obeyed with either setting, and
    // so the second note is on the right in both rounds.
    const Bytes panned = {0xD8, 1, 0xA1, 0xEF, 0xF0, 0x10, 0xE4, 0x0F, 0x10, 0x1F, 0xFF};
    const Sound music = bank.add(1, {{MUSIC_1, panned}});
    const Sound effect = bank.add(2, {{EFFECT_2, {0x20, 0xF1, 0x00, 0x05, 0xFF}}});
    open();
    for (const bool stereo : {false, true}) {
        engine.init_sound();
        engine.stereo = stereo;
        engine.play_music(music);
        run(1);
        EXPECT_EQ(engine.sound_output, stereo ? 0x10 : 0x11);
        run(1);
        EXPECT_EQ(engine.sound_output, 0x01) << "this one is forced";
        engine.stereo_panning_mask = 0xF0;
        engine.play_stereo_sfx(effect);
        run(1);
        EXPECT_EQ(engine.sound_output & 0x22, stereo ? 0x20 : 0x22);
        // Frame numbers have a single digit here, the effects starting at frames 2 and 5, so
        // leaving out two characters leaves the frequency.
        EXPECT_EQ(notes_of(apu, 1).back().substr(2), "500");
    }
}

TEST_F(Gen2Sound, AFadeEndsInTheNextMusic) {
    const Sound first = bank.add(1, {{MUSIC_1, {0xD8, 12, 0xA1, 0x1F, 0x1F, 0xFF}}});
    const Sound next = bank.add(2, {{MUSIC_1, {0xD8, 12, 0xA1, 0xD3, 0x1F, 0xFF}}});
    open();
    engine.play_music(first);
    // 64 has its six low bits clear, which counts as no length, and the volume stays as it was.
    engine.start_fade(64, next);
    run(1);
    EXPECT_EQ(engine.volume, 0x77) << "a fade of no length is none";
    engine.start_fade(3, next);
    // The fade has to keep the assets of the song that it leads to, because the engine's current
    // ones may have changed by the time it ends.
    engine.set_assets(nullptr); // a request for another cartridge in the meantime
    run(1);
    EXPECT_EQ(engine.volume, 0x66);
    run(4);
    EXPECT_EQ(engine.volume, 0x55);
    // At length 3 a step comes every four frames, the first one at once: $66 at frame 1, $55 at 5
    // and silence at 25. The next song starts at frame 29, one after these 28.
    run(23);
    EXPECT_EQ(engine.channels[MUSIC_1].music_id, 1);
    run(1);
    EXPECT_EQ(engine.channels[MUSIC_1].music_id, 2);
    EXPECT_EQ(engine.volume, 0x77);
}

TEST_F(Gen2Sound, TheAlarmHasTheFirstVoice) {
    play(MUSIC_1, {0xD8, 1, 0xA1, 0xD3, 0x10, 0xFD, 0, 0x04, 0x50});
    engine.low_health_alarm = 0x80;
    // The alarm's two tones last 16 and 14 frames, so it repeats every 30. The song's own notes,
    // one per frame, are kept off the voice until the alarm is cleared.
    run(60);
    EXPECT_THAT(notes_of(apu), ElementsAre("0:750", "16:6EE", "30:750", "46:6EE"));
    engine.low_health_alarm = 0;
    run(1);
    EXPECT_EQ(notes_of(apu).back(), "60:782");

    engine.init_sound();
    engine.low_health_alarm = 0x80;
    apu.trace_lines.clear();
    frame = 0;
    run(1);
    EXPECT_EQ(log_of(apu), "0: 10=00 11=80 12=E2 13=50 14=87 24=77 25=11") << "music or not";
}

TEST_F(Gen2Sound, ARunawayProgramIsStopped) {
    // The jump at $5000 leads to itself. The engine counts commands without a note and gives the
    // channel up after 4096, or update_sound() would not return.
    play(MUSIC_2, {0xFC, 0x00, 0x50});
    run(1);
    EXPECT_FALSE(engine.any_channel_active());
    EXPECT_THAT(writes("FF17"), ElementsAre("0:08"));
    EXPECT_THAT(lines, ElementsAre("[sound] Gen2SoundEngine: channel 1 parsed 4096 commands "
                                   "without a note."));
}

TEST_F(Gen2Sound, MusicKeepsReadingItsOwnCartridge) {
    play(MUSIC_1, {0xD8, 1, 0xA1, 0xD3, 0x10, 0x10, 0x10, 0xFF});
    run(1);
    bank = TestBank(); // another cartridge, same bank number, other programs
    const Sound effect = bank.add(2, {{EFFECT_2, {0x20, 0xF1, 0x00, 0x05, 0xFF}}});
    // Both banks have the same number, so a song that looked its bank up again would read the new
    // program. Its three equal notes show that it keeps the old one.
    open();
    engine.play_sfx(effect);
    run(2);
    EXPECT_THAT(notes_of(apu), ElementsAre("0:782", "1:782", "2:782"));
}

TEST_F(Gen2Sound, StandsStillUntilItIsInitialised) {
    VellApu quiet;
    quiet.tracing = true;
    // The fixture initialises its engine, so this test needs one of its own, with a separate chip.
    // A log isn't required.
    Gen2SoundEngine fresh(quiet);
    fresh.update_sound();
    EXPECT_THAT(quiet.trace_lines, IsEmpty());
}

} // namespace
} // namespace tavrel
