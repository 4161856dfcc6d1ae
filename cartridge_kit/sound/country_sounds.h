#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "cartridge_kit/sound/song.h"
#include "game/core/record.h"
#include "game/core/sound_assets.h"

namespace tavrel {

/// All sounds of our own country, composed from the texts in a folder: `instruments.txt`,
/// `music/*.txt`, `fanfares/*.txt`, `effects/*.txt` and `cries/*.txt`. Each is known by the name of
/// its file.
struct CountrySounds : Result {
    Instruments instruments;
    std::map<std::string, ComposedSound> music;
    std::map<std::string, ComposedSound> effects; ///< fanfares among them
    std::map<std::string, ComposedSound> cries;

    /// After a failure the message tells the file and the line.
    static CountrySounds compose(const std::filesystem::path& folder);
};

/// The sounds without a cartridge around them, for whoever only wants to listen.
struct LooseSounds {
    explicit LooseSounds(const CountrySounds& sounds);

    SharedSoundAssets assets;
    std::map<std::string, Record> music, effects, cries; ///< as the drivers take them
};

} // namespace tavrel
