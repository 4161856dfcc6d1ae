/*
 * Checks that songs and effects written as text become the bytes of the sound driver, and that
 * mistakes are told with their line. Composed programs are laid at a fixed address, so that their
 * loops, calls and headers can be compared byte by byte. The last test composes the sounds of the
 * country and plays them on the game's own engine and sound chip, listening for loudness, endless
 * music and effects that stop.
 */
#include <gtest/gtest.h>

#include "cartridge_kit/sound/country_sounds.h"
#include "cartridge_kit/sound/effect.h"
#include "game/audio/gen2_sound_engine.h"
#include "game/audio/vell_apu.h"
#include "game/core/log.h"
#include "tests/audio/sound_fixture.h"

namespace tavrel {
namespace {

const Instruments& instruments() {
    // One wave and two kits are enough here. The letter s is in both kits with different drums, so
    // a change of kit can be seen, and x is in neither.
    static const Instruments made = Instruments::compose(
        "wave 1 flute 0123 4567 89AB CDEF FEDC BA98 7654 3210\n"
        "kit 0\n  k bass drum 2 15-1 $55 3 9 $66\n  s snare 4 7+2 $34\n"
        "kit 1\n  s snap 2 6 $10\n");
    return made;
}

Bytes bytes_of_song(const std::string& text, SongUse use = SongUse::MUSIC) {
    const ComposedSound sound = compose_song(text, instruments(), use);
    EXPECT_TRUE(sound.ok) << sound.message;
    // $5000 is where the program is taken to lie, so jumps in the expected bytes read $50xx, low
    // byte first. A failed song gives no bytes.
    return sound ? sound.program.at(0x5000) : Bytes();
}

TEST(SoundNotation, BecomesTheDriversBytes) {
    struct Case {
        const char* what;
        const char* text;
        Bytes program; ///< after the header and the tempo
    };
    // 112 quarters a minute: $AB 256ths of a frame for each of 48 ticks.
    const Case cases[] = {
        {"pitch, octave and length",
         "[square1] v12-3 o4 c4 c#8. >c16",
         {0xD8, 12, 0xC3, 0xD5, 0x13, 0x22, 0xD4, 0x10, 0xFF}},
        {"the wave voice reaches an octave deeper",
         "[wave] v50 wave=1 o2 b-2",
         {0xD8, 12, 0x21, 0xD6, 0xB7, 0xFF}},
        {"triplets, ties, and a whole note",
         "[square1] v8 o4 a12 r4^16 a1",
         {0xD8, 8, 0x80, 0xD5, 0xA1, 0xD8, 12, 0x80, 0x04, 0xAF, 0xFF}},
        {"a repeat loops once its state is settled",
         "[square1] v8 o4 ( c8 )3",
         {0xD8, 12, 0x80, 0xD5, 0x11, 0x11, 0xFD, 2, 0x0B, 0x50, 0xFF}},
        {"a repeat that climbs is written out",
         "[square1] v8 o4 ( c8 > )2",
         {0xD8, 12, 0x80, 0xD5, 0x11, 0xD4, 0x11, 0xFF}},
        {"a phrase is called",
         "up = c8\n[square1] v8 o4 d8 {up} {up}",
         {0xD8, 12, 0x80, 0xD5, 0x31, 0xFE, 0x12, 0x50, 0xFE, 0x12, 0x50, 0xFF, 0x11, 0xFF}},
        {"the way back restores what the loop began with",
         "[square1] v8 o4 c4 @ d4 v5 duty=50 >e4",
         {0xD8, 12,   0x80, 0xD5, 0x13, 0x33, 0xDB, 2,    0xDC, 0x50, 0xD4,
          0x53, 0xD8, 12,   0x80, 0xD5, 0xDB, 0,    0xFC, 0x0B, 0x50}},
        {"a slide", "[square1] v8 o4 c2/g5", {0xD8, 12, 0x80, 0xD5, 0xE0, 0, 0x48, 0x17, 0xFF}},
        {"vibrato and sides",
         "[square1] v8 vibrato=12,4,3 pan=left c4",
         {0xE1, 12, 0x43, 0xEF, 0xF0, 0xD8, 12, 0x80, 0xD5, 0x13, 0xFF}},
        {"drums by letter, from two kits",
         "[drums] k8 s8 kit=1 s4",
         {0xE3, 0, 0xD8, 12, 0x11, 0x21, 0xE3, 0xE3, 1, 0x13, 0xFF}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const Bytes sound = bytes_of_song(std::string("tempo 112\n") + c.text);
        ASSERT_GT(sound.size(), 6U);
        // One voice makes a header of three bytes, its channel and its address. The tempo follows
        // in three more, so the part compared below begins at $5006.
        EXPECT_EQ(Bytes(sound.begin() + 3, sound.begin() + 6), (Bytes{0xDA, 0, 0xAB}));
        EXPECT_EQ(Bytes(sound.begin() + 6, sound.end()), c.program);
    }
    // Channels 4 and 5 at $5006 and $5012. The tempo stands where the driver reads first.
    EXPECT_EQ(bytes_of_song("[square2] v8 o4 c4\n[square1] v8 o4 c4", SongUse::FANFARE),
              (Bytes{0x44, 0x06, 0x50, 0x05, 0x12, 0x50} +
               Bytes{0xDF, 0xDA, 0, 192, 0xEC, 0xD8, 12, 0x80, 0xD5, 0x13, 0xED, 0xFF} +
               Bytes{0xDF, 0xD8, 12, 0x80, 0xD5, 0x13, 0xFF}));
}

TEST(SoundNotation, AnEffectIsWrittenStepByStep) {
    // Frames are stored less one, so 4 becomes 3. The pitch 880hz is 2048 - 131072 / 880 = 1899,
    // or $076B. Loudness and fade share a byte: 12-1 is $C1, and a rising fade adds 8, which makes
    // 9+2 into $9A. The repeat needs no round written out before it: its steps start at $500C, and
    // the loop counts all 3.
    const ComposedSound sound = compose_effect(
        "title A test\n[square1] duty=25\n 4 12-1 880hz\n ( 2 0 a4 )3\n[noise]\n 10 9+2 $57");
    ASSERT_TRUE(sound) << sound.message;
    EXPECT_EQ(sound.title, "A test");
    EXPECT_EQ(sound.program.at(0x5000),
              (Bytes{0x44, 0x06, 0x50, 0x07, 0x15, 0x50} +
               Bytes{0xDB, 1, 3, 0xC1, 0x6B, 0x07, 1, 0x08, 0xD6, 0x06, 0xFD, 3, 0x0C, 0x50, 0xFF} +
               Bytes{9, 0x9A, 0x57, 0xFF}));
}

TEST(SoundNotation, SaysWhatIsWrongAndWhere) {
    struct Case {
        const char* text;
        const char* message;
    };
    const Case cases[] = {
        {"[square1] v8\n c4 | c4 | c1 |", "Line 2: the bar before this | has 4.000 sixteenths."},
        {"[square1]\n c4", "Line 2: how loud? say v12 or the like first."},
        {"[square1] v8 c7", "Line 1: \"c7\" has a length that nobody can count."},
        {"[square1] v8 h4", "Line 1: \"h4\" is no note."},
        {"[square1] v8 {x}", "Line 1: there is no phrase {x}."},
        {"x = {x}\n[square1] v8 {x}", "Line 1: the phrase {x} plays itself."},
        {"[square1] v8 ( c4", "Line 1: this ( is never closed."},
        {"[square1] v8 o1 c4", "Line 1: \"c4\" lies beyond the voice's reach."},
        {"tempo 300\n[square1] v8 c64", "Line 2: \"c64\" is shorter than a frame."},
        {"[square1] v8 @ c1\n[square2] v8 @ c2.",
         "Line 2: this voice lasts 0 + 3 quarters, the longest 0 + 4."},
        {"[drums] x4", "Line 1: the kit has no drum \"x\"."},
        {"[square1] v8 ( ( ( ( c64 > < d )99 )99 )99 )99",
         "Line 1: the voice grows too long for its bank."},
        {"", "Line 0: a song needs a voice."},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(compose_song(c.text, instruments()).message, c.message) << c.text;
    }
    EXPECT_EQ(compose_effect("[noise]\n 2 12").message,
              "Line 2: a step is frames, loudness and pitch: 4 12-1 c5.");
}

/// The country's own texts: everything composes, fits, sounds, and songs go round for ever with
/// their voices together.
TEST(CountrySounds, AllArePlayable) {
    const CountrySounds country = CountrySounds::compose();
    ASSERT_TRUE(country) << country.message;
    EXPECT_EQ(country.instruments.waves.size(), 160U);
    EXPECT_EQ(country.instruments.drumkits.size(), 372U);
    // The engine plays from these sounds directly, without a cartridge around them.
    const LooseSounds sounds(country);

    Log log;
    // A line in the log, of whatever level, fails the test, so complaints of the engine cannot go
    // unnoticed.
    log.add_sink([](LogLevel, const std::string& line) { ADD_FAILURE() << line; });
    // Runs the driver once per frame, as the game does, and gives back the greatest distance of a
    // sample from zero.
    const auto peak = [&](Gen2SoundEngine& engine, VellApu& apu, int frames) {
        int highest = 0;
        for (int i = 0; i < frames; ++i) {
            engine.update_sound();
            for (const int sample : apu.render_frame_pcm()) {
                highest = std::max(highest, std::abs(sample));
            }
        }
        return highest;
    };
    for (const auto& [name, song] : sounds.music) {
        SCOPED_TRACE(name);
        // A new chip and engine for each song keep the one before from being heard in it. The
        // assets are set before init_sound(), and both come before the first sound is played.
        VellApu apu;
        Gen2SoundEngine engine(apu, &log);
        engine.set_assets(sounds.assets);
        engine.init_sound();
        ASSERT_TRUE(engine.play_music(song));
        const int loudest = peak(engine, apu, 300);
        EXPECT_GT(loudest, 10000);
        // Samples beyond 32767 do not fit into 16 bits.
        EXPECT_LT(loudest, 32768) << "it would clip";
        // This piece is left out as the one that need not go on. The others must still have their
        // first three channels running after 8000 more frames, more than two minutes.
        if (name != "healed") {
            for (int i = 0; i < 8000; ++i) {
                engine.update_sound();
            }
            for (int channel = 0; channel < 3; ++channel) {
                EXPECT_TRUE(engine.channels[static_cast<std::size_t>(channel)].channel_on);
            }
        }
    }
    for (const auto* kind : {&sounds.effects, &sounds.cries}) {
        for (const auto& [name, stored] : *kind) {
            SCOPED_TRACE(name);
            VellApu apu;
            Gen2SoundEngine engine(apu, &log);
            engine.set_assets(sounds.assets);
            engine.init_sound();
            // The stored sound is const, so the length for a cry is set on a copy. Effects get it
            // as well.
            Sound sound = stored;
            sound.cry_length = 256;
            ASSERT_TRUE(kind == &sounds.cries ? engine.play_cry(sound) : engine.play_sfx(sound));
            EXPECT_GT(peak(engine, apu, 60), 2000);
            for (int i = 0; i < 400; ++i) {
                engine.update_sound();
            }
            // By now 460 frames have passed, nearly eight seconds. An effect that looped for ever
            // would still be active.
            EXPECT_FALSE(engine.sfx_active()) << "nobody waits that long";
        }
    }
}

} // namespace
} // namespace tavrel
