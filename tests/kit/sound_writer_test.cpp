/*
 * Builds a cartridge holding the composed sounds and renders each sound it checks twice, once from
 * where the cartridge's pointer table leads and once straight from the composition, and expects
 * equal PCM. assets_of takes the bank, the wave samples and the drumkits out of the built image
 * too, so these are tested along with the sounds.
 */
#include "cartridge_kit/sound/sound_writer.h"

#include <gtest/gtest.h>

#include "cartridge_kit/sound/country_sounds.h"
#include "game/audio/vell_audio_render.h"

namespace tavrel {
namespace {

/// A bank of the dump as the program's sound data would hold it.
SharedSoundAssets assets_of(const RomFile& rom, int bank) {
    const auto run = [&rom](int offset, int size) { return share(rom.slice(offset, size)); };
    SoundAssets assets;
    assets.banks = {{.bank = bank, .bytes = run(bank * 0x4000, 0x4000)}};
    // Bank 0x3A begins at 0x3A * 0x4000 in the image, and its bytes are addressed from 0x4000 on.
    // So offset 0x0E52 becomes address 0x4E52 below, and the two must change together. The 160
    // wave bytes end at 0x0DB2 + 0xA0 = 0x0E52, where the drumkits begin.
    assets.wave_samples = run(0x3A * 0x4000 + 0x0DB2, 160);
    assets.drumkits = run(0x3A * 0x4000 + 0x0E52, 372);
    assets.drumkits_address = 0x4E52;
    return std::make_shared<SoundAssets>(assets);
}

TEST(SoundWriter, TheCartridgePlaysWhatWasComposed) {
    const CountrySounds country = CountrySounds::compose();
    const LooseSounds loose(country);
    for (const char* id : {"belvan", "quenloe"}) {
        SCOPED_TRACE(id);
        Gen2Kit kit(id);
        write_sounds(kit);
        const ComposedCartridge cartridge = kit.compose();
        ASSERT_TRUE(cartridge.ok) << cartridge.message;
        const RomFile rom = RomFile::from_bytes(cartridge.dump, id);

        const auto check = [&](int table, int number, const Sound& composed) {
            // An entry takes three bytes, so number 7 lies 21 bytes into its table.
            const BankedAddress at = rom.far_pointer(table + 3 * number);
            Sound stored = composed;
            stored.index = number;
            stored.bank = at.bank;
            stored.address = at.address;
            stored.assets = assets_of(rom, at.bank);
            const RenderedSound heard = VellAudioRender::render(stored, 120);
            ASSERT_TRUE(heard);
            EXPECT_EQ(heard.pcm, VellAudioRender::render(composed, 120).pcm) << number;
        };
        check(kit.layout.music_pointers, 7, loose.music.at("battle"));
        check(kit.layout.music_pointers, 50, loose.music.at("home_town"));
        check(kit.layout.sfx_pointers, 0, loose.effects.at("level_up"));
        check(kit.layout.sfx_pointers, 31, loose.effects.at("door"));
        check(kit.layout.cry_pointers, 1, loose.cries.at("growl"));
    }
}

} // namespace
} // namespace tavrel
