#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/data/game_topic.h"

namespace tavrel {

struct SoundAssets;

struct MonCry {
    int index = 0, pitch = 0, length = 0;
    bool operator==(const MonCry&) const = default;
};

/// Music, effects and cries as records that the sound port plays, together with audio_assets().
/// An empty record means that there is no such sound.
class SoundData : GameTopic {
public:
    explicit SoundData(const GameData& data) : GameTopic(data) {}

    /// A sound of the kind "music", "sfx" or "cries" by the second generation's numbers. In the
    /// first generation the sound that plays the same role.
    Record world_audio(std::string_view kind, int index) const;

    /// The sound at a place in the cartridge.
    Record world_audio_pointer(std::string_view kind, int bank, int address) const;

    /// First generation: a sound by its own id; -1 looks in every bank.
    Record gen1_sound(int bank, int id) const;

    std::optional<MonCry> mon_cry(int species) const;

    /// The species' cry, with "cry_pitch" and "cry_length".
    Record species_cry(int species) const;

    /// What the sound programs read. Made once; never null.
    std::shared_ptr<const SoundAssets> audio_assets() const;

    /// "wave_samples" and "drumkits" of the second generation.
    const Record& world_audio_asset(std::string_view kind) const;
    ByteView world_audio_asset_bytes(std::string_view kind) const;

    // First generation.

    ByteView gen1_zumbrel_cry(int clip) const;
    Record gen1_alternate_music(std::string_view routine) const;
    Record gen1_vell_flute() const;
    const List& gen1_audio_rows(std::string_view kind) const;

private:
    mutable std::shared_ptr<const SoundAssets> assets_;
};

} // namespace tavrel
