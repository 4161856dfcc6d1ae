/*
 * These tests drive a Gen2AudioPlayer through a fake output device and check what it answers, what
 * it pushes to the stream and how its clock, waits and fades run. The fixture builds small sound
 * banks by hand, so the length of each program is known to the frame. Time reaches the player in
 * two ways: service() fills the stream by the room it reports, while run() steps the driver
 * directly. Once a test has stepped it directly, service() no longer queues anything, so a test of
 * the stream's clock must call service() first. The last test puts a SoundDesk on top, which hands
 * requests to the newest of several players.
 */
#include "game/audio/gen2_audio_player.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

#include "game/audio/sound_desk.h"
#include "game/audio/vell_audio_render.h"
#include "game/core/log.h"
#include "game/core/sound/gen1_sfx.h"
#include "game/options/options.h"
#include "test_game/test_game.h"
#include "tests/audio/sound_fixture.h"

namespace tavrel {
namespace {

// Both numbers lie above the max_sfx_id of 185 that the fixture gives its banks, so there they
// count as songs.
constexpr int SONG = 200, SHORT_SONG = 210;

// The state of the output lives outside the stream because the player owns its stream. A test
// keeps this object and can still change or read it after handing the stream over.
struct FakeDevice {
    int room = 3277;
    bool plays = false;
    // A stuck device still says that it plays but reports no room, so the player sees an output
    // that takes nothing.
    bool stuck = false;
    // With a missing device start() has no effect: playing() stays false and the opening isn't
    // counted.
    bool missing = false;
    int opened = 0, given_up = 0;
    std::vector<StereoSample> heard;

    // Plays samples away. The cap makes a huge number such as 100000 mean that the queue ran dry.
    void consume(int samples) { room = std::min(3277, room + samples); }
};

class FakeStream : public SampleStream {
public:
    explicit FakeStream(FakeDevice& device) : device_(device) {}
    void start() override {
        if (device_.missing) {
            return;
        }
        device_.plays = true;
        device_.room = 3277;
        ++device_.opened;
    }
    void stop() override { device_.plays = false; }
    // Counted apart from stop(), so that a test can tell an output that was given up from one that
    // merely fell silent.
    void discard() override {
        device_.plays = false;
        ++device_.given_up;
    }
    bool playing() const override { return device_.plays; }
    int room() const override { return device_.stuck ? 0 : device_.room; }
    void push(std::span<const StereoSample> samples) override {
        device_.room -= static_cast<int>(samples.size());
        device_.heard.insert(device_.heard.end(), samples.begin(), samples.end());
    }

private:
    FakeDevice& device_;
};

/// Two cartridges of the second generation with the same places in use, and one of the first.
class AudioPlayer : public testing::Test {
protected:
    AudioPlayer() {
        log.add_sink([this](LogLevel, const std::string& line) { lines.push_back(line); });
        // The program lies at $5000, so the loop's operand $5004 is its fifth byte, the note 1F. A
        // loop count of 0 has no end, which keeps this song playing until something stops it.
        const Bytes song = {0xD8, 12, 0xA1, 0xD3, 0x1F, 0xFD, 0, 0x04, 0x50};
        TestBank bank;
        music = bank.add(5, {{0, song}});
        next_music = bank.add(6, {{1, song}});
        door = bank.add(25, {{4, {0x0F, 0xF1, 0x00, 0x05, 0xFF}}});
        // The three differ in index alone and share one program. A lower index is more urgent: 8
        // comes before the door's 25, and 25 before 40.
        urgent = later = door;
        urgent.index = 8;
        later.index = 40;
        cartridge = assets_of("one", bank.finished());
        twin = assets_of("two", bank.finished());

        // Here the loop goes back to $5003, the note 0F, again without end.
        const Bytes gen1_song = {0xD1, 0xA1, 0xE4, 0x0F, 0xFE, 0, 0x03, 0x50};
        TestBank old_bank(2);
        old_bank.add_gen1(SONG, {{0, gen1_song}});
        // Both voices last eight frames, four notes of 2 against two notes of 4. They come to the
        // end of a note together at frames 4 and 8, which the tempo test relies on.
        old_bank.add_gen1(SHORT_SONG, {{0, {0xD1, 0xA1, 0xE4, 0x01, 0x01, 0x01, 0x01, 0xFF}},
                                       {1, {0xD1, 0xA1, 0xE4, 0x03, 0x03, 0xFF}}});
        // The low nibble 2 makes three frames, against sixteen for the 2F of the effects below.
        // Frame counts thus tell which program was played.
        flute_program = old_bank.add_program({0x22, 0xF1, 0x00, 0x05, 0xFF});
        old_bank.add_gen1(140, {{4, {0x2F, 0xF1, 0x00, 0x05, 0xFF}}});
        old_bank.add_gen1(154, {{4, {0x2F, 0xF1, 0x00, 0x05, 0xFF}}});
        old_bank.add_gen1(174, {{4, {0x2F, 0xF1, 0x00, 0x05, 0xFF}}});
        old_bank.add_gen1(20, {{4, {0x2F, 0xF1, 0x00, 0x05, 0xFF}}});
        SoundAssets old = {.cartridge = "old", .generation = 1, .ostrin = true};
        // The same contents are filed under two bank numbers, so a test can move a request to the
        // other bank without changing what is heard.
        for (const int number : {2, 8}) {
            old.banks.push_back(old_bank.finished());
            old.banks.back().bank = number;
            old.banks.back().max_sfx_id = 185;
        }
        gen1 = std::make_shared<SoundAssets>(old);
        // The first shared copy is already made, so this change reaches gen1_first alone.
        old.ostrin = false;
        gen1_first = std::make_shared<SoundAssets>(old);
    }

    static Sound gen1_sound(int id, int bank = 2) { return {.bank = bank, .sound_id = id}; }
    // Takes the sound by value, so the fixture's own sounds stay as they are.
    static Sound as(SoundKind kind, Sound sound, const SharedSoundAssets& assets) {
        sound.kind = kind;
        sound.assets = assets;
        return sound;
    }
    static SharedSoundAssets assets_of(const char* name, SoundBank bank) {
        SoundAssets assets;
        assets.cartridge = name;
        assets.banks = {std::move(bank)};
        return std::make_shared<SoundAssets>(assets);
    }

    // Steps the driver without the stream. The player then leaves its timekeeping to the caller,
    // and later calls of service() push nothing.
    void run(int frames) {
        for (int i = 0; i < frames; ++i) {
            player.advance_driver_frame();
        }
    }

    /// Frames until no music, or no effect, plays any more.
    int length_of_music() {
        int frames = 0;
        // The cap keeps an endless song from hanging the test: the result is then 1000. The frame
        // in which the last channel ends is counted too, so sixteen units give 17.
        for (; player.music_playing() && frames < 1000; ++frames) {
            run(1);
        }
        return frames;
    }
    int length_of_effect() {
        int frames = 0;
        for (; player.effect_playing() && frames < 1000; ++frames) {
            run(1);
        }
        return frames;
    }

    Log log;
    std::vector<std::string> lines;
    Gen2Options options;
    FakeDevice device;
    // The player keeps hold of the options, the log and, through its stream, the device. They're
    // declared before it so that they are built first and destroyed last.
    Gen2AudioPlayer player{options, log, std::make_unique<FakeStream>(device)};
    Sound music, next_music, door, urgent, later;
    int flute_program = 0;
    SharedSoundAssets cartridge, twin, gen1, gen1_first;
};

// One player takes all the cases in turn, so each answer depends on the requests before it. Moving
// or removing a case changes what the later ones meet.
TEST_F(AudioPlayer, AnswersEachRequest) {
    Sound silence = music, lost = music;
    silence.index = 0;
    lost.bank = 7;
    using enum SoundKind;
    struct Case {
        const char* what;
        Sound sound;
        SoundKind kind;
        SharedSoundAssets assets;
        bool restart;
        std::string answer;
    };
    // For the effects the chain is 25, then 40 refused, then 40 let in by its wait, then 8 ahead
    // of 40. The missing bank fails and also ends the song, which is why the same music is "ready"
    // afterwards and not "continued".
    const Case cases[] = {
        {"nothing to play", {}, MUSIC, cartridge, false, "audio_data_unavailable"},
        {"music", music, MUSIC, cartridge, false, "ready"},
        {"the same goes on", music, BATTLE_MUSIC, cartridge, false, "continued"},
        {"unless told otherwise", music, MUSIC, cartridge, true, "ready"},
        {"the same place of another cartridge", music, MUSIC, twin, false, "ready"},
        {"an effect", door, EFFECT, cartridge, false, "ready"},
        {"a less urgent one gives way", later, EFFECT, cartridge, false, "refused"},
        {"but not after a wait", later, WAITED_EFFECT, cartridge, false, "ready"},
        {"a more urgent one", urgent, EFFECT, cartridge, false, "ready"},
        {"a bank that is not there", lost, MUSIC, cartridge, false, "audio_record_unplayable"},
        {"it ended what played before", music, MUSIC, cartridge, false, "ready"},
        {"silence", silence, MUSIC, cartridge, false, "stopped"},
        {"the first generation", gen1_sound(SONG), MUSIC, gen1, false, "ready"},
        {"goes on too", gen1_sound(SONG), MUSIC, gen1, false, "continued"},
        {"has numbers from 1", gen1_sound(0), EFFECT, gen1, false, "audio_data_unavailable"},
        {"lacks this bank", gen1_sound(SONG, 31), MUSIC, gen1, false, "audio_record_unplayable"},
        {"an effect of it", gen1_sound(140), EFFECT, gen1, false, "ready"},
        {"silence of any kind", gen1_sound(255), EFFECT, gen1, false, "stopped"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Sound sound = as(c.kind, c.sound, c.assets);
        sound.restart = c.restart;
        const SoundResult result = player.play(sound);
        // The reasons of failure share this prefix, so one string per case can stand for all the
        // flags. A continued song is ok without counting as played.
        const bool failed = c.answer.starts_with("audio_");
        EXPECT_EQ(result.ok, !failed);
        EXPECT_EQ(result.played, c.answer == "ready" || c.answer == "stopped");
        EXPECT_EQ(result.ready, c.answer == "ready");
        EXPECT_EQ(result.continued, c.answer == "continued");
        EXPECT_EQ(result.refused, c.answer == "refused");
        EXPECT_EQ(result.stopped, c.answer == "stopped");
        EXPECT_EQ(result.reason, failed ? c.answer : "");
    }
    // Silence came last, so nothing competes with this effect. Its address follows from headers of
    // three bytes each: $4000 + 3 * 140 is $41A4.
    const SoundResult effect = player.play(as(SoundKind::EFFECT, gen1_sound(140), gen1));
    const Record expected = {{"ok", true},
                             {"played", true},
                             {"ready", true},
                             {"request_kind", "sound"},
                             {"index", 140},
                             {"bank", 2},
                             {"address", 0x4000 + 3 * 140}};
    EXPECT_EQ(effect.to_record(), expected);
}

// Compares what the player sends to its stream with a separate rendering of three driver frames,
// the number that the first service() queues.
TEST_F(AudioPlayer, IsHeardAsEachDriverPlays) {
    Sound cry = door, gen1_cry = gen1_sound(20);
    cry.cry_pitch = gen1_cry.cry_pitch = 40;
    cry.cry_length = gen1_cry.cry_length = 200;
    using enum SoundKind;
    struct Case {
        const char* what;
        Sound sound;
        SoundKind kind;
        SharedSoundAssets assets;
    };
    const Case cases[] = {
        {"music", music, MUSIC, cartridge},
        {"an effect", door, EFFECT, cartridge},
        {"a cry", cry, CRY, cartridge},
        {"music of the first generation", gen1_sound(SONG), MUSIC, gen1},
        {"its effect", gen1_sound(140), EFFECT, gen1},
        {"its cry", gen1_cry, CRY, gen1},
    };
    options.music_volume = options.sfx_volume = 10;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // A device and a player of its own for each case, so that nothing left from the one before
        // is mixed in. The device comes first because it must outlive the player.
        FakeDevice own;
        Gen2AudioPlayer fresh(options, log, std::make_unique<FakeStream>(own));
        fresh.play(as(c.kind, c.sound, c.assets));
        fresh.service(0.016);
        const RenderedSound alone = VellAudioRender::render(as(c.kind, c.sound, c.assets), 3);
        ASSERT_EQ(alone.pcm.size(), 2 * own.heard.size());
        std::vector<std::int32_t> heard;
        for (const StereoSample& sample : own.heard) {
            // The stream carries floats and the renderer interleaved integers, so each side is
            // scaled back by 32768 before the two are compared.
            heard.push_back(static_cast<std::int32_t>(sample.left * 32768.0F));
            heard.push_back(static_cast<std::int32_t>(sample.right * 32768.0F));
        }
        // Without a least loudness two silent results would also be equal.
        EXPECT_GT(*std::max_element(heard.begin(), heard.end()), 3000);
        EXPECT_EQ(heard, alone.pcm);
    }
}

TEST_F(AudioPlayer, TheFirstGenerationHasMeansOfItsOwn) {
    Sound song = as(SoundKind::MUSIC, gen1_sound(SHORT_SONG), gen1);
    player.play(song);
    EXPECT_EQ(length_of_music(), 9);

    song.restart = true;
    player.play(song);
    run(1);
    // 512 is twice the plain tempo of 256. One frame has already run; the voices next end a note
    // together at frame 4, and the four units left then take eight frames. With the ending frame
    // that makes 13 in all, 12 of them still to come.
    player.set_gen1_music_tempo_request(512);
    EXPECT_EQ(length_of_music(), 12) << "half the pace from where the notes of all voices end";
    player.set_gen1_music_tempo_request(-1);

    player.play(song);
    player.set_gen1_music_paused(true);
    run(50);
    player.set_gen1_music_paused(false);
    EXPECT_EQ(length_of_music(), 9);

    song.restart = false;
    song.pointers = {{0, flute_program}, {1, flute_program}};
    player.play(song);
    EXPECT_EQ(length_of_music(), 13) << "programs in place of the song's own";

    Sound flute = gen1_sound(154);
    // Three frames of the flute program and one to end make 4. The same sound without these
    // channels plays its own sixteen units, hence 17 below.
    flute.channels = {flute_program, flute_program, flute_program};
    player.play(as(SoundKind::FLUTE, flute, gen1));
    EXPECT_EQ(length_of_effect(), 4);
    player.play(as(SoundKind::EFFECT, gen1_sound(154), gen1));
    EXPECT_EQ(length_of_effect(), 17);

    player.play(as(SoundKind::EFFECT, gen1_sound(140), gen1));
    player.stop_effects();
    EXPECT_FALSE(player.effect_playing());

    // The new song clears the alarm before any frame has run, so switching it off afterwards must
    // not start one either.
    player.set_low_health_alarm(true);
    player.play(as(SoundKind::BATTLE_MUSIC, gen1_sound(SONG), gen1));
    EXPECT_FALSE(player.low_health_alarm());
    player.set_low_health_alarm(false);
    run(1);
    EXPECT_FALSE(player.low_health_alarm()) << "there was nothing to end";
}

// Bank 8 is replaced by one whose limit is 233, so number 200 is an effect there while in bank 2,
// with its limit of 185, it is a song.
TEST_F(AudioPlayer, AnEffectMaySoundFromAnotherBankThanTheMusic) {
    constexpr int SHINE = 200; // a song where the music lies
    TestBank of_battles(8);
    of_battles.add_gen1(SHINE, {{4, {0x2F, 0xF1, 0x00, 0x05, 0xFF}}});
    SoundAssets assets = *gen1;
    assets.banks[1] = of_battles.finished();
    assets.banks[1].max_sfx_id = 233;
    const auto both = std::make_shared<SoundAssets>(assets);
    player.play(as(SoundKind::MUSIC, gen1_sound(SONG), both));
    run(1);
    player.play(as(SoundKind::EFFECT, gen1_sound(SHINE, 8), both));
    EXPECT_EQ(length_of_effect(), 17);
    EXPECT_TRUE(player.music_playing());
    // Bank -1 names no bank. The new bank 8 holds no sound 140, so the 17 frames show that bank 2,
    // where the song plays, was used.
    player.play(as(SoundKind::EFFECT, gen1_sound(140, -1), both));
    EXPECT_EQ(length_of_effect(), 17) << "others sound from the music's";
}

TEST_F(AudioPlayer, NoClickKeepsAwayWhatSomebodyWaitsFor) {
    TestBank bank(2);
    bank.add_gen1(Gen1Sfx::SFX_PRESS_AB, {{4, {0x29, 0xF1, 0x00, 0x05, 0xFF}}});
    bank.add_gen1(Gen1Sfx::SFX_PURCHASE, {{4, {0x2F, 0xF1, 0x00, 0x05, 0xFF}}});
    SoundAssets assets = *gen1;
    assets.banks[0] = bank.finished();
    const auto shop = std::make_shared<SoundAssets>(assets);
    // Plays the click and then the purchase, and tells by length which one was heard: the 29 of
    // the click gives 10 + 1 frames, the 2F of the purchase 16 + 1. An ordinary effect gives way
    // to the click, a waited one replaces it.
    const auto pay = [&](SoundKind kind) {
        player.stop_all();
        player.play(as(SoundKind::EFFECT, gen1_sound(Gen1Sfx::SFX_PRESS_AB), shop));
        player.play(as(kind, gen1_sound(Gen1Sfx::SFX_PURCHASE), shop));
        return length_of_effect();
    };
    EXPECT_EQ(pay(SoundKind::EFFECT), 11);
    EXPECT_EQ(pay(SoundKind::WAITED_EFFECT), 17);
}

TEST_F(AudioPlayer, TheStreamIsItsClock) {
    player.service(0.016);
    EXPECT_EQ(device.opened, 0) << "silence needs no device";
    player.play(as(SoundKind::MUSIC, music, cartridge));
    EXPECT_EQ(device.opened, 1);
    player.service(0.016);
    EXPECT_EQ(player.timeline_updates(), 3) << "three blocks are queued at first";
    player.service(0.016);
    EXPECT_EQ(player.timeline_updates(), 3);
    // One block is 548 samples. Once that much has been played there is room below the target
    // again, and the driver makes just one more step.
    device.consume(548);
    player.service(0.016);
    EXPECT_EQ(player.timeline_updates(), 4);
    for (int i = 0; i < 10; ++i) {
        device.consume(100000); // the queue ran dry
        player.service(0.016);
    }
    EXPECT_EQ(int_of(player.audio_status(), "underruns"), 10);
    EXPECT_EQ(int_of(player.audio_status(), "target_frames"), 7);
    // The target has grown to 7 blocks, but the stream has room for 3277 samples. Five blocks take
    // 2740, a sixth would need 3288, so the player stops at five.
    EXPECT_EQ(3277 - device.room, 5 * 548) << "never more than the stream holds";
    device.consume(100000);
    player.advance_driver_frame();
    player.service(0.016);
    EXPECT_EQ(device.room, 3277) << "from now on somebody else keeps time";
}

TEST_F(AudioPlayer, AStuckOutputIsReplaced) {
    player.play(as(SoundKind::MUSIC, music, cartridge));
    device.stuck = true;
    // Four calls add up to 0.4 seconds without progress, which is still borne. The next 0.11 goes
    // past the limit and the stream is opened again.
    for (int i = 0; i < 4; ++i) {
        player.service(0.1);
    }
    EXPECT_EQ(device.opened, 1);
    player.service(0.11);
    EXPECT_EQ(device.opened, 2);
    player.resumed();
    player.service(0.11);
    EXPECT_EQ(device.opened, 3) << "after a pause it is given less time";
    player.stop_all();
    EXPECT_FALSE(device.plays);
    player.service(1.0);
    EXPECT_EQ(device.opened, 3) << "silence is no fault";
    // Both replacements went through discard(). Falling silent in stop_all() used stop() instead
    // and adds nothing here.
    EXPECT_EQ(device.given_up, 2);
    player.resumed();
    EXPECT_EQ(device.given_up, 2) << "other players may be heard through it";
}

TEST_F(AudioPlayer, GoesOnOnceThereIsAnOutput) {
    device.missing = true;
    player.play(as(SoundKind::MUSIC, music, cartridge));
    player.play(as(SoundKind::EFFECT, door, cartridge));
    player.service(0.3);
    device.missing = false;
    player.service(0.016);
    EXPECT_EQ(device.opened, 1);
    EXPECT_TRUE(player.music_playing() && player.effect_playing()) << "the output took its time";

    player.stop_all();
    device.missing = true;
    player.play(as(SoundKind::MUSIC, music, cartridge));
    player.play(as(SoundKind::EFFECT, door, cartridge));
    // After 0.3 seconds without an output the effect was still kept, after 1.5 it is dropped.
    // Music has no such limit, as it is still wanted whenever the output comes.
    player.service(1.5);
    device.missing = false;
    player.service(0.016);
    EXPECT_TRUE(player.music_playing());
    EXPECT_FALSE(player.effect_playing()) << "what it belonged to is long over";
}

// A SoundWatch holds the progress of one wait, so each new wait starts from an empty one.
TEST_F(AudioPlayer, WaitsFollowTheDriver) {
    player.play(as(SoundKind::EFFECT, door, cartridge));
    SoundWatch watch;
    int polls = 0;
    for (; player.still_waiting(watch); ++polls) {
        run(1);
    }
    EXPECT_EQ(polls, 17) << "sixteen units, and the frame in which the channel ends";

    player.play(as(SoundKind::MUSIC, music, cartridge));
    watch = {};
    polls = 0;
    // The driver isn't stepped in this loop, so the music can't move on. The wait must give up by
    // itself after a number of idle polls, or a caller that polls without stepping would hang.
    while (player.still_waiting(watch, true)) {
        ++polls;
    }
    EXPECT_EQ(polls, 13) << "nobody steps the driver";

    watch = {};
    // The first poll sets the frame from which the cap is counted. The wait holds for 3600 frames
    // and is given up, with a line in the log, at 3601.
    EXPECT_TRUE(player.still_waiting(watch, true));
    run(3600);
    EXPECT_TRUE(player.still_waiting(watch, true));
    run(1);
    EXPECT_FALSE(player.still_waiting(watch, true));
    ASSERT_EQ(lines.size(), 1U);
    EXPECT_THAT(lines[0], testing::StartsWith("[sound] A sound wait outlived its cap: {"));

    player.play(as(SoundKind::MUSIC, gen1_sound(SONG), gen1));
    watch = {};
    EXPECT_TRUE(player.still_waiting_on_channel(watch, 0, SONG));
    // The wait is for one sound on one channel: another number there, or a channel that doesn't
    // exist, counts as finished.
    EXPECT_FALSE(player.still_waiting_on_channel(watch, 0, 7));
    EXPECT_FALSE(player.still_waiting_on_channel(watch, 99));
    player.play(as(SoundKind::EFFECT, gen1_sound(140), gen1));
    watch = {};
    EXPECT_TRUE(player.still_waiting(watch));
    player.set_low_health_alarm(true);
    EXPECT_FALSE(player.still_waiting(watch)) << "the alarm never ends by itself";
}

TEST_F(AudioPlayer, FadesFromOneSongToTheNext) {
    EXPECT_TRUE(player.fade_to(as(SoundKind::MUSIC, music, cartridge), 8))
        << "nothing plays: it starts at once";
    EXPECT_FALSE(player.fade_to(as(SoundKind::MUSIC, music, cartridge), 8));
    EXPECT_TRUE(player.fade_to(as(SoundKind::MUSIC, next_music, cartridge), 0));
    EXPECT_TRUE(player.music_playing());
    // From full volume there are seven steps down and then the change of songs. At length 2 each
    // takes three frames, so the change comes at frame 1 + 7 * 3 = 22, within the 24 that are run.
    EXPECT_TRUE(player.fade_to(as(SoundKind::MUSIC, music, twin), 2));
    run(8 * 3);
    EXPECT_TRUE(player.play(as(SoundKind::MUSIC, music, twin)).continued);
    // The status counts channels from 1: this is channel 0 of the new song, not channel 1 of
    // next_music.
    EXPECT_EQ(list_of(player.audio_status(), "active_channels"), List{1});
    EXPECT_TRUE(player.fade_out(1));
    run(16);
    EXPECT_FALSE(player.music_playing());
    EXPECT_FALSE(player.fade_out());
    EXPECT_TRUE(player.play(as(SoundKind::MUSIC, gen1_sound(SONG), gen1)).ready);
    EXPECT_TRUE(player.fade_out(1));
    run(16);
    EXPECT_FALSE(player.music_playing());
}

TEST_F(AudioPlayer, ARecordedCryStopsTheDriverForItsLength) {
    player.play(as(SoundKind::MUSIC, gen1_sound(SONG), gen1));
    EXPECT_FALSE(player.play_zumbrel_clip({}).ok);
    const SoundResult clip = player.play_zumbrel_clip(Bytes(394, 0xAA));
    EXPECT_EQ(clip.frames, 11);
    SoundWatch watch;
    int frames = 0;
    // The wait lasts one frame longer than the clip, the one in which its end is noticed. The song
    // was held meanwhile and is still there.
    for (; player.still_waiting(watch); ++frames) {
        run(1);
    }
    EXPECT_EQ(frames, clip.frames + 1);
    EXPECT_TRUE(player.music_playing());

    player.play_zumbrel_clip(Bytes(394, 0xAA));
    run(5);
    player.play(as(SoundKind::MUSIC, music, cartridge));
    EXPECT_FALSE(player.effect_playing()) << "the other driver would let it sound for ever";
}

// Runs the same steps on both sets of assets, which differ only in the ostrin flag. With it a cry
// hides the alarm until the cry is over; without it the alarm stays on throughout.
TEST_F(AudioPlayer, TheThirdEditionPutsItsAlarmAsideForACry) {
    for (const bool ostrin : {true, false}) {
        const SharedSoundAssets& assets = ostrin ? gen1 : gen1_first;
        player.stop_all();
        player.play(as(SoundKind::MUSIC, gen1_sound(SONG), assets));
        player.set_low_health_alarm(true);
        EXPECT_TRUE(player.low_health_alarm());
        player.play(as(SoundKind::CRY, gen1_sound(20), assets));
        EXPECT_EQ(player.low_health_alarm(), !ostrin);
        run(40);
        EXPECT_TRUE(player.low_health_alarm());
        player.set_low_health_alarm(false);
        // Switching the alarm off takes effect with the next driver frame, so one has to run
        // before the check.
        run(1);
        EXPECT_FALSE(player.low_health_alarm());
    }
}

TEST_F(AudioPlayer, TheSwapSoundPausesTheMusicOfTheThirdEdition) {
    player.play(as(SoundKind::MUSIC, gen1_sound(SONG, 8), gen1));
    run(1);
    player.play_gen1_forget_swap(as(SoundKind::EFFECT, gen1_sound(174), gen1));
    SoundWatch watch;
    EXPECT_TRUE(player.still_waiting(watch));
    run(30);
    EXPECT_FALSE(player.effect_playing());
    // The song came from bank 8 and the swap sound from bank 2. "Continued" shows that the music
    // got its own bank back when the sound ended.
    EXPECT_TRUE(player.play(as(SoundKind::MUSIC, gen1_sound(SONG, 8), gen1)).continued);

    player.play(as(SoundKind::MUSIC, gen1_sound(SHORT_SONG, 8), gen1));
    run(1);
    player.play_gen1_forget_swap(as(SoundKind::EFFECT, gen1_sound(174), gen1));
    // Of the song's 9 frames one has run. The remaining 8 are held up for the 17 of the swap
    // sound.
    EXPECT_EQ(length_of_music(), 8 + 17) << "it waits for the sound and then goes on";
    player.play_gen1_forget_swap(as(SoundKind::EFFECT, gen1_sound(174), gen1_first));
    EXPECT_EQ(length_of_effect(), 17);

    player.play_gen1_forget_swap(as(SoundKind::EFFECT, gen1_sound(174), gen1));
    // A new song arrives while the old one is paused for the swap. It must not inherit the pause,
    // nor be switched to the old song's bank when the sound ends.
    player.play(as(SoundKind::MUSIC, gen1_sound(SONG, 2), gen1));
    run(20);
    watch = {};
    EXPECT_TRUE(player.still_waiting(watch, true)) << "new music neither waits nor loses its bank";
    EXPECT_TRUE(player.play(as(SoundKind::EFFECT, gen1_sound(140), gen1)).ready);
}

TEST_F(AudioPlayer, SidesAndSilenceAreAsAskedFor) {
    options.stereo = true;
    player.service(0.016);
    for (const SoundKind kind : {SoundKind::CRY, SoundKind::STEREO_EFFECT}) {
        Sound left = as(kind, door, cartridge);
        // The high half of the mask and of the output is the left side, the low half the right.
        // The effect uses the first voice, so left alone is $10 and both sides are $11. The next
        // cry has no mask and must get both sides back.
        left.track_mask = 0xF0;
        player.play(left);
        run(1);
        EXPECT_EQ(int_of(player.audio_status(), "sound_output"), 0x10) << static_cast<int>(kind);
        player.play(as(SoundKind::CRY, door, cartridge));
        run(1);
        EXPECT_EQ(int_of(player.audio_status(), "sound_output"), 0x11);
    }
    for (const Sound& song :
         {as(SoundKind::MUSIC, music, cartridge), as(SoundKind::MUSIC, gen1_sound(SONG), gen1)}) {
        // Each way must also forget the song. Otherwise the next round's request would be answered
        // with "continued" instead of "ready".
        const std::function<void()> ends[] = {
            [this] { player.stop_all(); },
            [this] { EXPECT_TRUE(player.fade_out()); },
        };
        for (const auto& end : ends) {
            EXPECT_TRUE(player.play(song).ready);
            run(1);
            end();
            EXPECT_FALSE(player.music_playing());
        }
    }
}

TEST_F(AudioPlayer, ALowVolumeIsHeardInBothGenerations) {
    const auto loudest = [this](const Sound& song, const SharedSoundAssets& assets, bool low) {
        FakeDevice own;
        Gen2AudioPlayer fresh(options, log, std::make_unique<FakeStream>(own));
        fresh.play(as(SoundKind::MUSIC, song, assets));
        // The low volume is taken in both runs and given back in one of them, so the comparison
        // also covers the release. The master volume falls from 7 to 3, hence the ratio 3 / 7.
        fresh.hold_low_volume(true);
        fresh.hold_low_volume(low);
        fresh.service(0.016);
        float peak = 0.0F;
        for (const StereoSample& sample : own.heard) {
            peak = std::max(peak, sample.left);
        }
        return peak;
    };
    EXPECT_NEAR(loudest(music, cartridge, true) / loudest(music, cartridge, false), 3 / 7.0, 0.01);
    EXPECT_NEAR(loudest(gen1_sound(SONG), gen1, true) / loudest(gen1_sound(SONG), gen1, false),
                3 / 7.0, 0.01);
}

TEST_F(AudioPlayer, SettingsCountAtOnce) {
    options.music_volume = 10;
    options.sfx_volume = 0;
    player.play(as(SoundKind::MUSIC, music, cartridge));
    // A setting of 10 is full gain, so the scale of 0.5 is the whole result. A negative scale
    // counts as 0.
    player.set_volume_scale(0.5);
    EXPECT_EQ(real_of(player.audio_status(), "music_gain"), 0.5);
    EXPECT_EQ(real_of(player.audio_status(), "sfx_gain"), 0.0);
    player.set_volume_scale(-3);
    EXPECT_EQ(real_of(player.audio_status(), "music_gain"), 0.0);

    player.hold_low_volume(true);
    EXPECT_EQ(int_of(player.audio_status(), "volume"), 0x33);
    options.stereo = true;
    // service() notices the changed stereo setting and restarts the song, which sets the volume
    // back to $77.
    player.service(0.016);
    EXPECT_EQ(int_of(player.audio_status(), "volume"), 0x77) << "the song started anew";
}

TEST_F(AudioPlayer, PlaysTheSoundsOfTexts) {
    // A one-channel sound at the start of its bank: an effect on slot 4 or channel 4.
    const List effect = {0x04, 0x03, 0x40, 0x0F, 0xF1, 0x00, 0x05, 0xFF};
    const Record sound = {{"index", 0}, {"bank", 60}, {"address", 0x4000}, {"bytes", effect}};
    const TestGame game =
        TestGameBuilder("belvan")
            .section(RomCache::WORLD_AUDIO, Record{{"sfx", List{sound, sound}},
                                                   {"cries", List{sound}},
                                                   {"mon_cries", List{Record{{"pitch", 5}}}}})
            .build();
    player.play_text_sound(1, false, nullptr);
    EXPECT_FALSE(player.effect_playing());
    player.play_text_sound(1, false, &*game);
    EXPECT_TRUE(player.effect_playing());
    player.stop_all();
    player.play_text_sound(1, true, &*game);
    EXPECT_TRUE(player.effect_playing());

    List bank(3 * 174 + 16, 0xFF);
    std::copy(effect.begin(), effect.end(), bank.begin() + 3 * 174);
    // The header lies at 3 * 174 = 522, or $20A, and its program three bytes behind it at $420D.
    // The address is stored low byte first: $0D, then $42.
    bank[3 * 174 + 1] = 0x3 + (3 * 174 & 0xFF);
    bank[3 * 174 + 2] = 0x40 + (3 * 174 >> 8);
    const TestGame old =
        TestGameBuilder("ostrin")
            .section(RomCache::WORLD_AUDIO,
                     Record{{"audio_banks", List{Record{{"bank", 2}, {"bytes", bank}}}},
                            {"sfx", List{Record{{"index", Gen1Sfx::SFX_SWAP}, {"bank", 2}}}}})
            .build();
    player.play_text_sound(Gen1Sfx::SFX_SWAP, false, &*old);
    EXPECT_TRUE(player.effect_playing());
}

TEST_F(AudioPlayer, TheDeskTurnsToTheLatestPlayer) {
    // The desk is given a function and not a stream, since every player it makes needs its own.
    // All of them write to the one fake device here.
    SoundDesk desk(options, log, [this] { return std::make_unique<FakeStream>(device); });
    desk.play(as(SoundKind::MUSIC, music, cartridge));
    desk.tick(0.016);
    EXPECT_EQ(desk.current().timeline_updates(), 3);
    {
        const std::unique_ptr<SoundPort> inner = desk.new_player();
        EXPECT_FALSE(desk.music_playing());
        const std::unique_ptr<SoundPort> innermost = inner->new_player();
        innermost->play(as(SoundKind::EFFECT, door, cartridge));
        EXPECT_TRUE(desk.effect_playing());
        // The newest player is the innermost one, yet the outer player's count has gone from 3 to
        // 4 afterwards: the step reaches the players beneath as well.
        desk.advance_driver_frame();
    }
    EXPECT_TRUE(desk.music_playing()) << "the outer one lives on";
    EXPECT_EQ(desk.current().timeline_updates(), 4);
}

} // namespace
} // namespace tavrel
