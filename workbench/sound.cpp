/*
 * Serves two commands on a game's sounds. The first finds one sound, in a cartridge by number or
 * in a folder of texts by name, renders it and writes it as a WAV file. The second gathers all
 * numbered sounds of a cartridge, tries each and prints those that fail. In both a Sound that
 * tests false means that there is none.
 */
#include <algorithm>

#include "cartridge_kit/sound/country_sounds.h"
#include "game/audio/sound_probe.h"
#include "game/audio/vell_apu.h"
#include "game/audio/vell_audio_render.h"
#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/data/world/sound_data.h"
#include "game/rom/rom_registry.h"
#include "workbench/command.h"

namespace tavrel::workbench {
namespace {

// Bounds the work, and keeps seconds times sample rate within a 32-bit int for rates up to 596523.
constexpr int LONGEST_SECONDS = 3600;

/// A sound by its number from a cartridge.
Sound find_in_game(const Call& call, const std::string& kind, std::int64_t index) {
    Games games(call);
    const std::shared_ptr<GameData> data = games.called(call.arguments[0]);
    // Clamped before it is narrowed: 4294967297 would otherwise turn into 1 in a 32-bit int and
    // find the wrong sound. The -1 that stands for text without a number is let through.
    const int number = static_cast<int>(std::clamp<std::int64_t>(index, -1, 0xFFFF));
    const SoundData& sounds = data->sounds();
    // sound() has already checked the kind, so what is left is music.
    return kind == "cry"   ? sounds.cry(number)
           : kind == "sfx" ? sounds.effect(number)
                           : sounds.music(number);
}

/// A sound by its file's name from a folder of texts, as its composer wants to hear it.
Sound find_in_texts(const std::filesystem::path& folder, const std::string& kind,
                    const std::string& name) {
    // Texts that cannot be composed throw with their message, while a name that is merely unknown
    // gives an empty Sound.
    const CountrySounds country = CountrySounds::compose(folder);
    if (!country) {
        throw Refusal(country.message);
    }
    const LooseSounds sounds(country);
    const auto& all = kind == "cry" ? sounds.cries : kind == "sfx" ? sounds.effects : sounds.music;
    const auto found = all.find(name);
    // Returned by value, since the map goes away with this function.
    return found == all.end() ? Sound() : found->second;
}

Record sound(const Call& call) {
    const std::string& kind = call.arguments[1];
    const std::string& which = call.arguments[2];
    const std::filesystem::path out = path_of(call.arguments[3]);
    if (kind != "music" && kind != "sfx" && kind != "cry") {
        return Result::refusal("A sound is of the kind music, sfx or cry.").to_record();
    }
    const std::filesystem::path folder = path_of(call.arguments[0]);
    // The file instruments.txt decides: with it the first argument is a folder of texts and the
    // third a name, without it they are a game and a number.
    const Sound found = std::filesystem::exists(folder / "instruments.txt")
                            ? find_in_texts(folder, kind, which)
                            : find_in_game(call, kind, number_of_text(which, -1));
    if (!found) {
        return Result::refusal("There is no sound \"" + which + "\" of this kind.").to_record();
    }
    // Without --seconds, music gets a minute and the short kinds five seconds.
    const std::int64_t wanted =
        number_of_text(call.launch.value_of("--seconds"), kind == "music" ? 60 : 5);
    const auto seconds = static_cast<int>(std::clamp<std::int64_t>(wanted, 1, LONGEST_SECONDS));
    // Multiplying first loses less to rounding. With a rate of 32000 and 534 samples a frame, 5
    // seconds give 160000 / 534 = 299 frames; dividing first would give 59 * 5 = 295.
    const int frames = seconds * VellApu::SAMPLE_RATE / VellApu::SAMPLES_PER_FRAME;
    const RenderedSound rendered = VellAudioRender::render(found, frames, {.stereo = true});
    if (!rendered) {
        return rendered.to_record();
    }
    if (const Result written = VellAudioRender::write_wav(out, rendered.pcm); !written) {
        return written.to_record();
    }
    // The loudest sample may lie on either side of zero: with -16384 and 12000 the peak is 16384 /
    // 32768 = 0.5.
    const auto [lowest, highest] = std::minmax_element(rendered.pcm.begin(), rendered.pcm.end());
    return {{"ok", true},
            {"sound", call.arguments[3]},
            {"frames", rendered.frames},
            {"peak", std::max(-*lowest, *highest) / 32768.0}};
}

struct Numbered {
    const char* kind;
    int bank, number; ///< only the first generation's lie in banks
    Sound sound;
};

// Tries every number in range and drops the empty ones at the end, so gaps need no care. In the
// first generation only cries go by plain number, and music and effects are both gathered from the
// banks as "sound". Elsewhere all three kinds go by number and the bank is -1.
std::vector<Numbered> all_sounds(const GameData& data) {
    constexpr int HIGHEST = 0x1FF, HIGHEST_IN_BANK = 0xFE;
    const SoundData& sounds = data.sounds();
    const bool banked = data.generation() == RomRegistry::GEN1;
    std::vector<Numbered> all;
    for (int number = 0; number <= HIGHEST; ++number) {
        if (!banked) {
            all.push_back({"music", -1, number, sounds.music(number)});
            all.push_back({"sfx", -1, number, sounds.effect(number)});
        }
        all.push_back({"cry", -1, number, sounds.cry(number)});
    }
    for (const SoundBank& bank : sounds.audio_assets()->banks) {
        // Testing banked here leaves the banks of other generations without a single pass.
        for (int number = 1; banked && number <= HIGHEST_IN_BANK; ++number) {
            all.push_back({"sound", bank.bank, number, sounds.gen1_sound(bank.bank, number)});
        }
    }
    std::erase_if(all, [](const Numbered& entry) { return !entry.sound; });
    return all;
}

// Needs a sound that is not empty, as it reads the assets; all_sounds() has dropped the others.
// The first generation is tried by rendering one frame, the rest by a probe.
Result try_out(const Sound& sound) {
    return sound.assets->generation == RomRegistry::GEN1 ? Result(VellAudioRender::render(sound, 1))
                                                         : Result(probe_sound(sound));
}

/// One line for each sound that does not play.
Record sounds(const Call& call) {
    Games games(call);
    const std::shared_ptr<GameData> data = games.called(call.arguments[0]);
    if (data->generation() > RomRegistry::GEN2) {
        return Result::refusal("It knows the sounds of the first two generations only.")
            .to_record();
    }
    int played = 0, refused = 0;
    for (const Numbered& entry : all_sounds(*data)) {
        const Result tried = try_out(entry.sound);
        // The condition picks which of the two counters goes up.
        ++(tried ? played : refused);
        if (!tried) {
            print({{"kind", entry.kind},
                   {"bank", entry.bank},
                   {"number", entry.number},
                   {"reason", tried.reason}});
        }
    }
    // A cartridge in which no sound was found at all is not ok either, though nothing was refused.
    return {{"ok", refused == 0 && played > 0}, {"played", played}, {"refused", refused}};
}

const Registered ALL{{"sounds", "GAME", "Tries out every sound of a cartridge.", {}, sounds}};

const Registered SOUND{
    {"sound",
     "GAME KIND NUMBER OUT.wav",
     "Writes a sound of a cartridge: music, sfx or cry. GAME may also be a folder as "
     "cartridge_kit/country/sound; NUMBER is a name then.",
     {{"--seconds 60", "how much of it"}},
     sound}};

} // namespace
} // namespace tavrel::workbench
