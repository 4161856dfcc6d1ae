/*
 * Checks the sound engine of the first generation by feeding it small hand-made programs and
 * comparing what it writes to the sound chip, frame by frame. A test puts programs into the bank
 * under a sound number and a slot, hands them over with open, starts sounds and lets frames pass
 * with run; the traced writes come back as notes or as a log of registers. Slots 0 to 3 are the
 * music's and 4 to 7 the effects', and slot n shares its voice with slot n + 4. Frames count on
 * from run to run, so frame is set back where cases in a loop expect times from zero.
 */
#include "game/audio/gen1_sound_engine.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

#include "game/core/log.h"
#include "game/core/sound/gen1_sfx.h"
#include "tests/audio/sound_fixture.h"

namespace tavrel {
namespace {

using testing::ElementsAre;

// The numbers matter: songs lie above this limit and effects below it, and between two effects the
// lower number usually wins a slot.
constexpr int MAX_SFX = 185;
constexpr int SONG = 200, NEXT_SONG = 210;
constexpr int DOOR = 140, THUD = 150, CRY = 20, DRUM = 3;

/// Envelope and length, then effect notes as the noise slot takes them.
const Bytes NOISE_NOTE = {0x2F, 0xF1, 0x33, 0xFF};
// $2F lasts 16 frames, $F1 is the envelope, and the pitch $500 follows with its low byte first.
// $FF is read in the 17th frame and ends the sound.
const Bytes EFFECT_NOTE = {0x2F, 0xF1, 0x00, 0x05, 0xFF};

// Every chip write is traced and every line of the engine's log is kept, so a test can compare
// both.
class Gen1Sound : public testing::Test {
protected:
    Gen1Sound() {
        log.add_sink([this](LogLevel, const std::string& line) { lines.push_back(line); });
        apu.tracing = true;
    }

    // Hands the engine a finished copy of the bank, so what is added later needs another open.
    // Sounds that already hold slots keep them, which SlotsAreClaimedLastToFirst needs. The number
    // is only what the bank calls itself.
    void open(int number = 2, bool ostrin = false) {
        SoundAssets assets;
        assets.cartridge = "test";
        assets.generation = 1;
        assets.ostrin = ostrin;
        assets.banks = {bank.finished()};
        assets.banks[0].bank = number;
        assets.banks[0].max_sfx_id = MAX_SFX;
        assets.banks[0].wave_pointers = 0x4F00;
        engine.set_assets(std::make_shared<SoundAssets>(assets));
    }

    void run(int frames) {
        for (int i = 0; i < frames; ++i) {
            // One round is one frame. The frame number is set first, as the writes of all three
            // calls are traced under it; fade and alarm come before the music, and the log of the
            // alarm test shows that order.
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

TEST_F(Gen1Sound, AnEffectRingsAsLoudAsItSoundedUntilTheMusicPlaysOn) {
    const Bytes notes_of_16_frames = {0xD1, 0xA1, 0xE4, 0x0F, 0x0F, 0x0F, 0x0F, 0xFF};
    bank.add_gen1(SONG, {{0, notes_of_16_frames}});
    bank.add_gen1(DOOR, {{4, EFFECT_NOTE}});
    bank.add_gen1(DRUM, {{7, NOISE_NOTE}});
    open();
    engine.sfx_gain = 0;
    engine.play_music(2, SONG);
    run(4);
    EXPECT_EQ(apu.channel_gain[0], 1);
    engine.play_sound(DOOR);
    while (engine.sfx_active()) {
        // The song's notes begin at frames 0, 16, 32 and 48. The effect starts at frame 4 and ends
        // at 20, so the note of frame 16 passes beneath it unheard. What rings at frame 21 is
        // still the effect, and the gain comes back with the note of frame 32.
        run(1);
    }
    run(1);
    EXPECT_EQ(apu.channel_gain[0], 0);
    run(16); // the next note
    EXPECT_EQ(apu.channel_gain[0], 1);
    engine.play_sound(DRUM);
    run(1);
    EXPECT_EQ(apu.channel_gain[3], 1) << "drums are music";
}

TEST_F(Gen1Sound, ProgramsPlayTheirNotesInTime) {
    struct Case {
        const char* what;
        int slot;
        Bytes program;
        std::vector<std::string> notes;
    };
    // Speed 1: a note of nibble n lasts n + 1 frames. $0x is a C; octave $E3 gives $782.
    const Bytes setup = {0xD1, 0xA1, 0xE4};
    // Programs lie from $5000 on, so behind the three bytes of setup the first command is at
    // $5003, where the loops jump to. A tempo of $180 is one and a half times the usual $100:
    // three notes of one frame start at 0, 1 and 3, because the two halves add up to a whole
    // frame. The call goes to $5008, behind the $FF that ends the song, and the $FF there leads
    // back to $5006.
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
        // The number has to suit the slot: a song for slots 0 to 3, an effect for the others.
        const int id = c.slot < 4 ? SONG : DOOR;
        bank.add_gen1(id, {{c.slot, c.program}});
        open();
        engine.play_sound(Gen1SoundEngine::SFX_STOP_ALL_MUSIC);
        engine.play_sound(id);
        // Starting a sound writes to the chip as well. Those lines are dropped, so that only what
        // the frames do is compared.
        apu.trace_lines.clear();
        // Longer than the longest program, so each one has also reached its end.
        run(40);
        EXPECT_EQ(notes_of(apu), c.notes);
        EXPECT_FALSE(engine.any_channel_active());
    }
}

TEST_F(Gen1Sound, SlotsTellTheirVoices) {
    struct Case {
        const char* what;
        int slot;
        Bytes program;
        int frames;
        const char* log;
    };
    // A log names registers by the last byte of their address, so 12 is $FF12. In the first case
    // duty 2 gives $80 and the length of 16 frames $10, together 11=90. Vibrato of depth 5 goes 3
    // up and 2 down from $05, to 08 and 03, and at depth 15 the way down stops at 00 instead of
    // borrowing from the high byte. The duties $1B are 0, 1, 2 and 3 in turn: a note writes the
    // first one, and the frames between notes go on where they were.
    const Case cases[] = {
        {"a note", 0, {0xD1, 0xA5, 0xEC, 2, 0xE4, 0x0F}, 2, "0: 12=A5 11=90 25=11 13=05 14=87"},
        {"on one side",
         1,
         {0xD1, 0xA5, 0xEE, 0xF0, 0xE4, 0x0F},
         2,
         "0: 17=A5 16=10 25=20 18=05 19=87"},
        {"the wave voice loads its instrument",
         2,
         {0xD1, 0x21, 0xE4, 0x0F},
         2,
         "0: 1C=40 1B=10 25=44 1A=00 30=20 1A=80 1D=05 1E=87"},
        {"vibrato: after its delay up and down in turns, also across notes",
         1,
         {0xD1, 0xA1, 0xE4, 0xEA, 2, 0x52, 0x0F, 0x0F},
         21,
         "0: 17=A1 16=10 25=22 18=05 19=87 5: 18=08 8: 18=03 11: 18=08 14: 18=03 "
         "16: 17=A1 16=10 25=22 18=05 19=87 20: 18=08"},
        {"it stops at the byte's end",
         1,
         {0xD1, 0xA1, 0xE4, 0xEA, 0, 0xF0, 0x0F},
         3,
         "0: 17=A1 16=10 25=22 18=05 19=87 1: 18=0D 2: 18=00"},
        {"duties take turns, also across notes",
         1,
         {0xD1, 0xA1, 0xE4, 0xFC, 0x1B, 0x03, 0x01},
         6,
         "0: 17=A1 16=04 25=22 18=05 19=87 1: 16=7F 2: 16=BF 3: 16=FF "
         "4: 17=A1 16=02 25=22 18=05 19=87 5: 16=3F"},
        {"a slide adds up its fractions",
         0,
         {0xD8, 0xA1, 0xE4, 0xEB, 0, 0x30, 0x0F},
         5,
         "0: 12=A1 11=00 25=11 13=05 14=87 1: 13=06 14=07 2: 13=08 14=07 3: 13=09 14=07 "
         "4: 13=0B 14=07"},
        {"downwards it doubles them",
         0,
         {0xD8, 0xA1, 0xE3, 0xEB, 0, 0x44, 0x0F},
         6,
         "0: 12=A1 11=00 25=11 13=82 14=87 1: 13=81 14=07 2: 13=7F 14=07 3: 13=7E 14=07 "
         "4: 13=7D 14=07 5: 13=7B 14=07"},
        {"a slide of no length stands still",
         1,
         {0xD1, 0xA1, 0xE4, 0xEB, 4, 0x30, 0x03},
         3,
         "0: 17=A1 16=04 25=22 18=05 19=87 1: 18=05 19=07 2: 18=05 19=07"},
        {"one longer than its note is over at once",
         1,
         {0xD1, 0xA1, 0xE4, 0xEB, 9, 0x35, 0x03, 0x05},
         5,
         "0: 17=A1 16=04 25=22 18=05 19=87 4: 17=A1 16=06 25=22 18=05 19=87"},
        {"loops take turns with one counter",
         1,
         {0xD1, 0xA1, 0xE4, 0x00, 0xFE, 2, 0x03, 0x50, 0x10, 0xFE, 2, 0x08, 0x50, 0xFF},
         5,
         "0: 17=A1 16=01 25=22 18=05 19=87 1: 17=A1 16=01 25=22 18=05 19=87 "
         "2: 17=A1 16=01 25=22 18=13 19=87 3: 17=A1 16=01 25=22 18=13 19=87 4: 25=00"},
        {"a rest, and a volume for all",
         1,
         {0xF0, 0x55, 0xD1, 0xA1, 0xC0},
         1,
         "0: 24=55 17=08 19=80"},
        {"a rest and the end of the wave voice",
         2,
         {0xD1, 0x10, 0xE4, 0x00, 0xC1, 0xFF},
         4,
         "0: 1C=20 1B=01 25=44 1A=00 30=10 1A=80 1D=05 1E=87 1: 25=00 3: 25=00"},
        {"an effect, with a sweep",
         4,
         {0x10, 0x2C, 0xEC, 1, 0x23, 0xF1, 0x34, 0x05, 0xFF},
         5,
         "0: 10=2C 11=44 12=F1 11=44 25=11 13=34 14=85"},
        {"its tempo is its own for a single note",
         4,
         {0xED, 2, 0, 0x20, 0xF1, 0x34, 0x05, 0x20, 0xF1, 0x35, 0x05, 0xFF},
         2,
         "0: 11=01 12=F1 11=01 25=11 13=34 14=85 1: 11=01 12=F1 11=01 25=11 13=35 14=85"},
        {"an effect of the wave voice",
         6,
         {0xD1, 0x21, 0x20, 0x20, 0x34, 0x05, 0xFF},
         2,
         "0: 1B=01 1C=20 1B=01 25=44 1A=00 30=20 1A=80 1D=34 1E=85 1: 1A=00 1A=80"},
        {"of the noise", 7, {0x20, 0xF1, 0x57, 0xFF}, 2, "0: 20=01 21=F1 20=01 25=88 22=57 23=80"},
    };
    engine.no_audio_fade_out = true; // or every frame writes the volume
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        bank = TestBank(2);
        frame = 0;
        const int id = c.slot < 4 ? SONG : DOOR;
        bank.add_gen1(id, {{c.slot, c.program}});
        // Two addresses, low byte first, each of 16 equal bytes. The value written to $FF30
        // therefore tells which instrument was loaded: 10 for the first, 20 for the second.
        bank.put(0x4F00, {0x10, 0x4F, 0x20, 0x4F}); // two instruments
        bank.put(0x4F10, Bytes(16, 0x10) + Bytes(16, 0x20));
        open();
        engine.play_sound(Gen1SoundEngine::SFX_STOP_ALL_MUSIC);
        engine.play_sound(id);
        apu.trace_lines.clear();
        run(c.frames);
        EXPECT_EQ(log_of(apu), c.log);
    }
}

TEST_F(Gen1Sound, WhatStartsAndEndsSoundsTellsTheChip) {
    bank.add_gen1(SONG, {{0, {0xD1, 0xA1, 0xE4, 0x0F, 0xFF}}});
    bank.add_gen1(DOOR, {{4, EFFECT_NOTE}});
    open();
    struct Case {
        const char* what;
        std::function<void()> act;
        const char* log;
    };
    // The cases build on each other and must keep their order: the end of effects needs the effect
    // before it, and the end of the clip needs the clip. No frame is run, so every write is traced
    // under 0.
    const Case cases[] = {
        {"the end of all sound", [this] { engine.play_sound(Gen1SoundEngine::SFX_STOP_ALL_MUSIC); },
         "0: 26=80 1A=80 25=00 1C=00 10=08 12=08 17=08 21=08 14=40 19=40 23=40 24=77"},
        {"music", [this] { engine.play_music(2, SONG); }, "0: 24=00 10=08 25=00 1A=00 1A=80 24=77"},
        {"an effect", [this] { engine.play_sound(DOOR); }, "0: 10=08"},
        {"the end of effects", [this] { engine.stop_sfx(); }, "0: 10=08"},
        {"a clip", [this] { engine.begin_zumbrel_clip(Bytes(10, 0xAA)); },
         "0: 26=80 24=77 1A=00 30=FF 1A=80 25=44 1B=FF 1C=20 1D=FF 1E=87"},
        {"its end", [this] { engine.end_zumbrel_clip(); }, "0: 26=80 1A=00 30=00 1A=80 25=00"},
        {"the end of the alarm",
         [this] {
             engine.low_health_alarm = Gen1SoundEngine::DISABLE_LOW_HEALTH_ALARM;
             engine.do_low_health_alarm();
         },
         "0: 10=00 11=00 12=00 13=00 14=80"},
        {"a pause, once",
         [this] {
             engine.mute_audio_and_pause_music = 1;
             engine.update_music();
             // The second call adds nothing to the log: a pause silences the chip when it begins
             // and then leaves it alone.
             engine.update_music();
         },
         "0: 25=00 1A=00 1A=80"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        apu.trace_lines.clear();
        c.act();
        EXPECT_EQ(log_of(apu), c.log);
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
                // A slot is filled by starting a one-channel sound of that number from a bank of
                // its own. The swap puts that bank in the fixture's place for one open, and the
                // second swap and open bring back the bank under test while the sound keeps its
                // slot.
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
    for (const auto& [id, slot] : {std::pair{DOOR, 4}, std::pair{THUD, 7}}) {
        // Empties the effect slots, so that the first start is a fresh one and the second meets
        // its own number.
        engine.stop_sfx();
        engine.play_sound(id);
        const int start = engine.channel_command_pointer(slot);
        run(1);
        EXPECT_GT(engine.channel_command_pointer(slot), start);
        engine.play_sound(id);
        EXPECT_EQ(engine.channel_command_pointer(slot), start) << "taken over, it starts anew";
    }
}

TEST_F(Gen1Sound, AnEffectSilencesItsPartner) {
    // At speed 2 the song has a note at frame 0, a rest at 2 and a note of 8 frames at 4. The
    // effect holds the voice for frames 0 to 4 and ends in frame 5, after the song's slot had its
    // turn, so the song is first heard in frame 6. Its vibrato then swings around 00 instead of
    // 05, and its duties begin with their first turn.
    const Bytes lively = {0xD2, 0xA1, 0xE4, 0xFC, 0x1B, 0xEA, 0, 0x50, 0x00, 0xC0, 0x03, 0xFF};
    bank.add_gen1(SONG, {{1, lively}});
    bank.add_gen1(DOOR, {{5, {0x24, 0xF1, 0x00, 0x05, 0xFF}}});
    open();
    engine.no_audio_fade_out = true;
    engine.play_music(2, SONG);
    engine.play_sound(DOOR);
    apu.trace_lines.clear();
    run(8);
    EXPECT_EQ(log_of(apu), "0: 16=05 17=F1 16=05 25=22 18=00 19=85 6: 16=7F 18=03 7: 16=BF 18=00")
        << "heard again, vibrato does not know the note yet";
    bank.add_gen1(NEXT_SONG, {{0, {0x0F, 0xFF}}});
    open();
    engine.play_sound(DOOR);
    engine.start_fade(0, SONG, 2);
    engine.play_music(2, NEXT_SONG);
    EXPECT_THAT(slots(), ElementsAre(NEXT_SONG, 0, 0, 0, 0, 0, 0, 0)) << "music ends effects";
    // A fade of 0 needs 8 frames, so after 10 the old song would be back if the fade were still
    // alive.
    run(10);
    EXPECT_EQ(engine.channel_sound_id(0), NEXT_SONG) << "and any fade";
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
    // The note of 16 frames is halved to 8, so the second starts at frame 8. Each pitch is written
    // plain and then bent: $5F0 and $20 make $610, with a carry into the high byte.
    engine.tempo_modifier = 0; // 128: half the length
    engine.play_sound(CRY);
    EXPECT_EQ(apu.read(0xFF24), 0x77);
    run(16);
    EXPECT_THAT(notes_of(apu, 0), ElementsAre("0:5F0", "0:610", "8:5F0", "8:610"));
    EXPECT_TRUE(notes_of(apu, 1).empty()) << "no music beneath a cry";
    EXPECT_THAT(slots(), ElementsAre(0, SONG, 0, 0, CRY, CRY, CRY, CRY));
    engine.music_gain = 0;
    engine.update_music();
    EXPECT_THAT(apu.channel_gain, ElementsAre(1, 1, 0, 1)) << "the song's bass goes on there";
    // Started while the first cry still sounds and the volume stands at $77. The value to go back
    // to must stay $33, which the end of this cry shows; the next cry remembers $55 afresh.
    engine.play_sound(CRY); // a second one does not take the raised volume for the old one
    // Two notes of 8 frames, and one more frame in which the end is read.
    run(17);
    EXPECT_FALSE(engine.sfx_active());
    EXPECT_EQ(apu.read(0xFF24), 0x33);
    apu.write(0xFF24, 0x55);
    engine.play_sound(CRY);
    run(17);
    EXPECT_EQ(apu.read(0xFF24), 0x55);
}

TEST_F(Gen1Sound, ANewSongStartsWithoutTheOldOnesSettings) {
    const Bytes settings = {0xED, 2, 0, 0xEE, 0xF0, 0xD1, 0x21, 0xE3, 0x0F, 0xFF};
    bank.add_gen1(SONG, {{2, settings}});
    bank.add_gen1(NEXT_SONG, {{2, {0x03, 0xFF}}});
    bank.put(0x4F00, {0x10, 0x4F, 0x20, 0x4F});
    bank.put(0x4F10, Bytes(16, 0x10) + Bytes(16, 0x20));
    open();
    engine.no_audio_fade_out = true;
    // Once the new song replaces the old one directly, and once after a stop with the pause flag
    // up, which must not hold the new song back. The expected log shows what is reset: one frame
    // per step instead of two, both sides, and the first instrument. The volume $40 and the pitch
    // $782 of octave $E3 come from the old song.
    for (const bool stopped : {false, true}) {
        engine.play_sound(SONG);
        run(1);
        engine.mute_audio_and_pause_music = stopped ? 1 : 0;
        if (stopped) {
            engine.play_sound(Gen1SoundEngine::SFX_STOP_ALL_MUSIC);
        }
        engine.play_sound(NEXT_SONG);
        apu.trace_lines.clear();
        frame = 0;
        run(6);
        EXPECT_EQ(log_of(apu), "0: 1C=40 1B=04 25=44 1A=00 30=10 1A=80 1D=82 1E=87 4: 25=00")
            << "only volume and octave stay";
    }
}

TEST_F(Gen1Sound, AProgramMayTakeTheNoiseFromTheDrums) {
    constexpr int WAVE_EFFECT = 141;
    // At speed 2 the drums fall on frames 0, 2, 4 and 6. The song's own call for THUD in frame 0
    // shuts the noise voice, so the first ones are lost. The wave effect starts at frame 3 and
    // ends in frame 5, which opens the voice again, and the drum of frame 6 is the first to get
    // its slot.
    bank.add_gen1(SONG, {{0, {0xD1, 0xA1, 0xE4, 0xEF, THUD, 0x0F, 0xFF}},
                         {3, {0xD2, 0x30, 0x30, 0x30, 0x30, 0xFF}}});
    bank.add_gen1(THUD, {{7, NOISE_NOTE}});
    bank.add_gen1(DRUM, {{7, NOISE_NOTE}});
    bank.add_gen1(WAVE_EFFECT, {{6, {0x21, 0x20, 0x00, 0x05, 0xFF}}});
    open();
    engine.play_music(2, SONG);
    run(3);
    EXPECT_THAT(slots(), ElementsAre(SONG, 0, 0, SONG, 0, 0, 0, 0)) << "neither thud nor drum";
    engine.play_sound(WAVE_EFFECT);
    run(2);
    EXPECT_EQ(apu.read(0xFF25) & 0x44, 0x44);
    run(1);
    EXPECT_EQ(apu.read(0xFF25) & 0x44, 0) << "the wave effect's end silences its voice";
    run(1);
    EXPECT_EQ(engine.channel_sound_id(7), DRUM) << "and gives the drums their voice back";
}

TEST_F(Gen1Sound, EffectsOfTheBattleAreBentLikeCries) {
    struct Case {
        const char* what;
        int bank, id;
        bool ostrin;
        std::vector<std::string> notes;
    };
    const std::vector<std::string> plain = {"0:500", "1:713"}, bent = {"0:500", "0:520", "1:713"};
    // Both conditions are needed: bank 8 and a number from 157 on. One number less, or the same
    // number in bank 2, stays plain. A bent note shows twice in one frame, first $500 and then
    // $520.
    const Case cases[] = {
        {"the first of them", 8, 157, false, bent},
        {"a sound before them", 8, 156, false, plain},
        {"another bank", 2, 157, false, plain},
        {"the third edition", 8, 157, true, bent},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        bank = TestBank(2);
        bank.add_gen1(c.id, {{4, {0x20, 0xF1, 0x00, 0x05, 0xFF}}});
        bank.add_gen1(SONG, {{0, {0xD1, 0xA1, 0xE4, 0x10, 0x10, 0xFF}}});
        open(c.bank, c.ostrin);
        engine.play_music(c.bank, SONG);
        engine.play_sound(c.id);
        engine.frequency_modifier = 0x20;
        apu.trace_lines.clear();
        frame = 0;
        run(1);
        // Frees the voice, so that the next frame shows a note of the song with the bend still
        // set.
        engine.stop_sfx();
        run(1);
        EXPECT_EQ(notes_of(apu), c.notes) << "the music keeps its pitch";
    }
}

TEST_F(Gen1Sound, DrumsArePlayedAsEffectsOfTheSong) {
    // At speed 6 the drums fall on frames 0, 12 and 24. The first rings for 16 frames, so drum 5
    // at frame 12 is refused; the third starts at 24 and is over at 40, within the 43 frames run
    // here.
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
    // The slide gets what the hold leaves of the note: 16 less 12 is 4 frames. A step is the way
    // divided by the frames, plus one: $7D by 4 is 31, so 32 or $20. The slide ends before a step
    // that would pass the target, which is why $65 is the last. In the third case $326 by 16 gives
    // steps of $33, and five of them lead from $4E5 to $5E4; a sixth would pass $60B.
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
                // A trace line begins with its frame and ends with the value in two digits. Only
                // $FF13, the low byte of the pitch, is kept.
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
        // The volume goes down in eight steps of frames + 1 frames each: 8 frames for 0 and 88 for
        // 10. The old song must last until the very last of them. Its loop has a count of 0 and
        // never ends, so it cannot stop by itself before that.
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
    // A note every frame, without end. Between frames 0 and 32 no $705 is traced, so the alarm
    // holds the voice all that time, and the first frame after it is let go has the song's note
    // again.
    bank.add_gen1(SONG, {{0, {0xD1, 0xA1, 0xE4, 0x00, 0xFE, 0, 0x03, 0x50}}});
    open(8);
    engine.play_music(8, SONG);
    apu.trace_lines.clear();
    engine.low_health_alarm = Gen1SoundEngine::LOW_HEALTH_ALARM;
    run(32);
    // The high tone lasts 11 frames and the low one 20, so the alarm begins again at frame 31.
    EXPECT_THAT(notes_of(apu), ElementsAre("0:750", "0:705", "11:6EE", "31:750"));
    EXPECT_THAT(log_of(apu), testing::StartsWith("0: 24=77 10=00 11=A0 12=E2 13=50 14=87 12=A1"));
    EXPECT_THAT(log_of(apu), testing::HasSubstr("11: 24=77 10=00 11=B0 12=E2 13=EE 14=86 12:"));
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
    // The first note lasts 4 frames, of which 2 have passed. The 50 frames of the pause do not
    // count, so the second note comes at 54 instead of 4.
    EXPECT_EQ(notes_of(apu).back(), "54:713");
}

TEST_F(Gen1Sound, TheThirdEditionPansByItsEarphoneSetting) {
    struct Case {
        int earphone, slot, sides;
    };
    // Slot n has bit n for one side and bit n + 4 for the other. Setting 0 leaves both sides on;
    // the others move a voice to one side, slot 0 to 01 and slot 1 to 20 under setting 1.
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
    // Marks in the wave memory and the volume, which the clip overwrites and its end must put
    // back.
    apu.write(0xFF30, 0x12);
    apu.write(0xFF24, 0x33);
    engine.music_gain = 0;
    engine.update_music();
    engine.begin_zumbrel_clip(Bytes(10, 0xAA));
    EXPECT_TRUE(apu.pcm_active());
    EXPECT_EQ(apu.read(0xFF30), 0xFF);
    EXPECT_EQ(apu.read(0xFF24), 0x77);
    // The gain of the music is 0 by now, yet the clip is heard in full.
    EXPECT_EQ(apu.channel_gain[2], 1);
    EXPECT_EQ(apu.read(0xFF25) & 0x44, 0x44);
    engine.end_zumbrel_clip();
    EXPECT_EQ(apu.read(0xFF30), 0x12);
    EXPECT_EQ(apu.read(0xFF24), 0x33);
    EXPECT_EQ(apu.read(0xFF25) & 0x44, 0);
    EXPECT_FALSE(engine.sfx_active());
}

TEST_F(Gen1Sound, WhatIsNoSoundDoesNoHarm) {
    bank.put(0x4000, {0xFF, 0xFF, 0xFF}); // the entry that no sound uses names slot 15
    // A loop without end and without a note. The engine gives up after 4096 commands, ends the
    // slot and says so in the log, instead of hanging the frame.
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
    // Only the start for slot 3 is taken. Slot 4 belongs to the effects and keeps its own pointer,
    // and -1 is no slot.
    const Sound::ChannelStart starts[] = {{4, 0x5005}, {-1, 0x5005}, {3, 0x5001}};
    engine.overwrite_channel_pointers(starts);
    EXPECT_EQ(engine.channel_command_pointer(3), 0x5001);
    EXPECT_NE(engine.channel_command_pointer(4), 0x5005);
}

TEST(Gen1Sfx, RatesACollection) {
    struct Case {
        int owned;
        Gen1Sfx::BankedSound fanfare;
    };
    // Chosen at the edges where the fanfare changes: 9 and 10, 59 and 60, 149 and 150. A count
    // below zero is rated like the lowest.
    const Case cases[] = {{-1, {31, 165}}, {9, {31, 165}},  {10, {2, 145}},  {59, {2, 134}},
                          {60, {8, 154}},  {119, {8, 134}}, {149, {2, 148}}, {150, {2, 137}}};
    for (const Case& c : cases) {
        EXPECT_EQ(Gen1Sfx::rating_effect(c.owned), c.fanfare) << c.owned;
    }
}

} // namespace
} // namespace tavrel
