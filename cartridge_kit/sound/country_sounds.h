#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "cartridge_kit/sound/song.h"
#include "game/core/sound/sound.h"

namespace tavrel {

/// Which sound a number of the cartridge's tables plays.
struct SoundNumbers {
    std::map<int, std::string> names;
    std::vector<std::string> others; ///< take turns for all numbers without a name

    const std::string& name_of(int number) const;
    int number_of(std::string_view name, int count) const; ///< the first below `count`, or -1
};

/// All sounds of our own country, composed from texts: `instruments.txt`, `numbers.txt`,
/// `music/*.txt`, `fanfares/*.txt`, `effects/*.txt` and `cries/*.txt`. Each is known by the name of
/// its file.
struct CountrySounds : Result {
    Instruments instruments;
    std::map<std::string, ComposedSound> music;
    std::map<std::string, ComposedSound> effects; ///< fanfares among them
    std::map<std::string, ComposedSound> cries;
    SoundNumbers music_numbers, effect_numbers, cry_numbers;

    /// After a failure the message tells the file and the line.
    static CountrySounds compose(const std::filesystem::path& folder = country_folder());
    static std::filesystem::path country_folder();

    /// Those of our country's folder, composed when they are first asked for.
    static const CountrySounds& ours();
};

/// The sounds without a cartridge around them, for whoever only wants to listen.
struct LooseSounds {
    explicit LooseSounds(const CountrySounds& sounds);

    SharedSoundAssets assets;
    std::map<std::string, Sound> music, effects, cries;
};

} // namespace tavrel
