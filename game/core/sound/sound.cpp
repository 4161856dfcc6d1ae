#include "game/core/sound/sound.h"

#include <algorithm>
#include <utility>

namespace tavrel {

namespace {

/// Addresses, ids and lengths are words at most; anything beyond is no number of a cartridge.
constexpr int LIMIT = 0xFFFF;

int word_of(const Record& row, std::string_view key) {
    return std::clamp(small_int_of(row, key, -1), -1, LIMIT);
}

} // namespace

std::span<const std::string_view> enum_names(SoundKind) {
    static constexpr std::string_view NAMES[] = {"sound", "waited_sfx",   "stereo_sfx", "cry",
                                                 "music", "battle_music", "vell_flute"};
    return NAMES;
}

Sound Sound::of(const Record& row, SoundKind kind, SharedSoundAssets assets) {
    Sound sound;
    sound.kind = kind;
    sound.index = word_of(row, "index");
    sound.bank = word_of(row, "bank");
    sound.address = word_of(row, "address");
    sound.assets = std::move(assets);
    return sound;
}

} // namespace tavrel
