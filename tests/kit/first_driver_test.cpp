/*
 * Plays songs from a composed cartridge through the first generation's sound engine and compares
 * the notes reaching the chip with those the second generation's engine produces for the same
 * songs. Both engines drive a tracing VellApu for the same number of updates, so their notes can
 * be matched by frame. The effect tests work on the sound itself: they step effects and cries
 * until the engine lets go, wait for the chip to fade, and check that the effects of the beach are
 * not silent.
 */
#include "cartridge_kit/sound/first_driver.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/imported_cartridge.h"
#include "cartridge_kit/sound/country_sounds.h"
#include "game/audio/gen1_sound_engine.h"
#include "game/audio/gen2_sound_engine.h"
#include "game/audio/vell_audio_render.h"
#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/audio.h"
#include "test_game/test_game.h"
#include "tests/audio/sound_fixture.h"

namespace tavrel {
namespace {

// Serves both as the number of updates each song gets and as the limit on waiting for an effect,
// so an effect that does not end fails its test instead of hanging it.
constexpr int FRAMES = 1500;

/// What the second generation's driver tells the chip.
VellApu heard_there(const Sound& song) {
    VellApu apu;
    apu.tracing = true;
    Gen2SoundEngine engine(apu);
    engine.init_sound();
    engine.set_assets(song.assets);
    EXPECT_TRUE(engine.play_music(song));
    // The loop counts in the chip's own trace_frame, so what an update writes is traced under that
    // update's number. heard_here() counts the same way, which makes the two traces comparable.
    for (apu.trace_frame = 0; apu.trace_frame < FRAMES; ++apu.trace_frame) {
        engine.update_sound();
    }
    return apu;
}

// The slice is one whole bank: 0x4000 bytes, starting at the address 0x4000 where a switched bank
// appears. The limit of 185 keeps effects and songs apart; the lowest song id used below is 186.
SharedSoundAssets bank_of(const RomFile& rom, int bank) {
    SoundAssets assets;
    assets.generation = 1;
    assets.banks = {{.bank = bank,
                     .bytes = share(rom.slice(RomFile::linear(bank, 0x4000), 0x4000)),
                     .wave_pointers = Gen1Layout::AUDIO_WAVE_POINTERS_TARSEL_MIRAVO,
                     .max_sfx_id = 185}};
    return std::make_shared<SoundAssets>(assets);
}

RomFile sound_cartridge() {
    Gen1Kit kit("tarsel");
    Gen1Topics::write_sounds(kit);
    const ComposedCartridge cartridge = kit.compose();
    // EXPECT is used because gtest's ASSERT needs a function that returns void. A failed
    // composition is therefore reported, but the function still goes on to build the RomFile.
    EXPECT_TRUE(cartridge.ok) << cartridge.message;
    return RomFile::from_bytes(cartridge.dump, "tarsel");
}

/// And the first one's, from a cartridge.
VellApu heard_here(const RomFile& rom, int bank, int id) {
    VellApu apu;
    apu.tracing = true;
    Gen1SoundEngine engine(apu);
    engine.set_assets(bank_of(rom, bank));
    EXPECT_TRUE(engine.play_music(bank, id));
    for (apu.trace_frame = 0; apu.trace_frame < FRAMES; ++apu.trace_frame) {
        engine.update_music();
    }
    return apu;
}

/// Notes without rests, which each driver writes in its own way: as the lowest of all frequencies.
std::vector<std::string> sounding(const VellApu& apu, int voice) {
    std::vector<std::string> notes = notes_of(apu, voice);
    // This searches the note's text for ":0", so it relies on a sounding note having no part that
    // starts with 0 after a colon.
    std::erase_if(notes, [](const std::string& note) { return note.find(":0") != note.npos; });
    return notes;
}

TEST(FirstDriver, PlaysTheSameNotesAtTheSameTime) {
    const CountrySounds country = CountrySounds::compose();
    const LooseSounds loose(country);
    const RomFile rom = sound_cartridge();
    struct Case {
        const char* song;
        int bank, id;
        bool chords = true; ///< where there is room for three voices, the drums are worth more
    };
    constexpr int SET_UP = 1; // the second driver begins with an empty note for the drums
    const Case cases[] = {
        {"home_town", 2, 186},
        {"market", 2, 190},
        {"route", 2, 194},
        {"healing_centre", 2, 198},
        {"lighthouse", 2, 202},
        {"cave", 2, 206},
        {"leader", 2, 210},
        {"healed", 2, 232},
        {"battle", 8, 237, false},
        {"victory", 8, 246, false},
        {"title", 31, 195},
        {"wheels", 31, 210},
        {"tall_grass", 8, 240, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.song);
        const VellApu there = heard_there(loose.music.at(c.song)),
                      here = heard_here(rom, c.bank, c.id);
        for (int voice = 0; voice < 3; ++voice) {
            // Without chords the second square voice must stay silent here, whatever the other
            // driver plays on it, so the expected list is empty.
            const bool plays = voice != 1 || c.chords;
            EXPECT_EQ(sounding(here, voice),
                      plays ? sounding(there, voice) : std::vector<std::string>())
                << voice;
        }
        // Drums are compared by number alone, not by time: 40 notes here call for 41 there.
        EXPECT_EQ(notes_of(here, 3).size() + SET_UP, notes_of(there, 3).size()) << "drums";
    }
}

/// Both square voices of this one have the same rhythm.
TEST(FirstDriver, TheVoicesOfAFanfareKeepTogether) {
    constexpr int BANK = 2, ITEM = 134;
    const VellApu apu = heard_here(sound_cartridge(), BANK, ITEM);
    const auto beats = [&apu](int voice) {
        std::vector<int> frames;
        for (const std::string& note : sounding(apu, voice)) {
            // std::stoi stops at the first character that is not a digit, which leaves the frame
            // at the front of the note and drops its pitch.
            frames.push_back(std::stoi(note));
        }
        return frames;
    };
    // The count comes first because two silent voices would also have equal rhythms.
    EXPECT_EQ(beats(0).size(), 6U);
    EXPECT_EQ(beats(0), beats(1));
}

/// The driver leaves the last note of an effect to the chip. A note that a quick cry shortens to
/// nothing lasts 256 frames.
TEST(FirstDriver, NoEffectOrCrySoundsForEver) {
    constexpr int BANK = 2, FIRST_CRY = 20, LAST_CRY = 133, LAST_EFFECT = 185;
    constexpr int FADES_WITHIN = 120, NO_NOTE = 256;
    const SharedSoundAssets sounds = bank_of(sound_cartridge(), BANK);
    for (int id = FIRST_CRY; id <= LAST_EFFECT; ++id) {
        // Each id gets a new chip and engine, so nothing left ringing by one sound can count
        // against the next.
        VellApu apu;
        Gen1SoundEngine engine(apu);
        engine.set_assets(sounds);
        engine.audio_rom_bank = BANK;
        engine.play_sound(Gen1SoundEngine::SFX_STOP_ALL_MUSIC);
        engine.tempo_modifier = 0;
        engine.play_sound(id);
        int frames = 0;
        // The chip renders one frame per update to keep its envelopes in step with the engine. If
        // the sound does not end, frames stops at 1500 and the check below fails.
        for (; frames < FRAMES && engine.sfx_active(); ++frames) {
            engine.update_music();
            apu.render_frame_pcm();
        }
        EXPECT_LT(frames, id <= LAST_CRY ? NO_NOTE : FRAMES) << id;
        // The engine is no longer updated here, so the chip alone must fade the last note. After
        // 120 frames, the next one may hold samples from -7 to 7.
        for (int frame = 0; frame < FADES_WITHIN; ++frame) {
            apu.render_frame_pcm();
        }
        EXPECT_TRUE(std::ranges::all_of(apu.render_frame_pcm(), [](int sample) {
            return std::abs(sample) < 8;
        })) << id;
    }
}

TEST(FirstDriver, TheBeachHasAllThatIsHeardThere) {
    constexpr int BANK = 32;
    const TestGame game(imported_cartridge("ostrin"));
    for (const int effect :
         {Gen1Sfx::SFX_PRESS_AB, Gen1Sfx::SFX_SURFING_JUMP, Gen1Sfx::SFX_SURFING_FLIP,
          Gen1Sfx::SFX_SURFING_CRASH, Gen1Sfx::SFX_SURFING_LAND, Gen1Sfx::SFX_GET_ITEM2_4_2}) {
        const auto heard = VellAudioRender::render(game->sounds().gen1_sound(BANK, effect), 10);
        ASSERT_TRUE(heard) << effect;
        // If all samples are zero, the count equals the size and the check fails; an empty
        // rendering fails as well, since both are then 0.
        EXPECT_NE(std::ranges::count(heard.pcm, 0), std::ssize(heard.pcm)) << effect;
    }
}

} // namespace
} // namespace tavrel
