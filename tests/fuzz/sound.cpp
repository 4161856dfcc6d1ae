/*
 * Plays one bank of bytes through the second generation's engine and then the first's, both on the
 * same APU and with the same assets, and renders the sound after each. Nothing is demanded of the
 * result: a fault shows as a crash or a sanitizer's report.
 */
#include "game/audio/gen1_sound_engine.h"
#include "game/audio/gen2_sound_engine.h"
#include "game/audio/vell_apu.h"
#include "tests/fuzz/fuzz.h"

// A sound bank of any content, run by both drivers: its first bytes are the sound's header.

namespace tavrel {

constexpr int FRAMES = 8;
constexpr int BANK = 2, START = 0x4000;

std::vector<Bytes> fuzz_seeds() {
    return {
        {0x40, 0x06, 0x40, 0x03, 0x0F, 0x40, 0xD8, 12,   0xA1, 0xD3, 0xE0, 0,
         0x21, 0x13, 0xFF, 0xE3, 0,    0xD8, 6,    0x10, 0xFD, 0,    0x0F, 0x40},
        {0xC4, 0x0C, 0x40, 0x05, 0x0C, 0x40, 0x06, 0x0C, 0x40, 0x07, 0x0C,
         0x40, 0x0F, 0xF1, 0x00, 0x05, 0xDF, 0xEA, 0x00, 0x40, 0xFF},
        {0xD1, 0xA1, 0xE4, 0xEA, 1, 0x52, 0xEB, 0, 0x30, 0x0F, 0xEF, 2, 0x2F, 0xF1, 0x00, 0x05,
         0xFF},
    };
}

} // namespace tavrel

using namespace tavrel;

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const ByteView input{data, size};
    SoundAssets assets;
    assets.cartridge = "any";
    // The wave pointers start where the sound does, so the input's first bytes serve as both.
    assets.banks = {{.bank = BANK,
                     .address = START,
                     .bytes = share(Bytes(input.begin(), input.end())),
                     .wave_pointers = START,
                     .max_sfx_id = 2}};
    // Samples and drumkits share the bank's bytes, so that the input decides what they hold, too.
    assets.wave_samples = assets.drumkits = assets.banks[0].bytes;
    assets.drumkits_address = START;
    // The lowest bit of the first byte switches this on, and the same byte still belongs to the
    // header.
    assets.ostrin = !input.empty() && input[0] % 2 != 0;
    const auto shared = std::make_shared<const SoundAssets>(assets);
    Sound sound;
    sound.index = 1;
    sound.bank = BANK;
    sound.address = START;

    VellApu apu;
    Gen2SoundEngine gen2(apu);
    gen2.set_assets(shared);
    gen2.init_sound();
    gen2.play_music(sound);
    // The cry uses the same sound and starts before the music has run a frame.
    gen2.play_cry(sound);
    for (int i = 0; i < FRAMES; ++i) {
        gen2.update_sound();
    }
    apu.render_frame_pcm();

    Gen1SoundEngine gen1(apu);
    gen1.set_assets(shared);
    // The ids go up to max_sfx_id, which is 2, and beyond it with 3 and 25.
    for (const int id : {0, 1, 2, 3, 25}) {
        gen1.play_sound(id);
        for (int i = 0; i < FRAMES; ++i) {
            gen1.fade_out_audio();
            gen1.do_low_health_alarm();
            gen1.update_music();
        }
    }
    apu.render_frame_pcm();
    return 0;
}
