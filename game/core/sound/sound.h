#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/core/sound/sound_assets.h"

namespace tavrel {

/// How a sound is started.
enum class SoundKind {
    EFFECT,        ///< a running effect of lower number refuses it
    WAITED_EFFECT, ///< always starts; in the first generation over the click of a press
    STEREO_EFFECT, ///< on the sides of `track_mask`
    CRY,           ///< a creature's, on the sides of `track_mask` if not 0
    MUSIC,         ///< goes on if it plays already, unless `restart`
    BATTLE_MUSIC,  ///< the same; in the first generation it ends the alarm
    FLUTE,         ///< the flute tune in battle
};

/// "sound", "waited_sfx", "stereo_sfx", "cry", "music", "battle_music", "vell_flute": as mods see
/// it.
std::span<const std::string_view> enum_names(SoundKind);

/// One sound of a cartridge and how it is to be played. SoundData hands them out; whoever wants
/// another kind, the other side or a new start says so before playing it.
struct Sound {
    /// First generation: a program address in place of the one that the sound's header gives.
    struct ChannelStart {
        int slot = 0;
        int address = 0;
        bool operator==(const ChannelStart&) const = default;
    };

    SoundKind kind = SoundKind::EFFECT;
    bool restart = false;
    int track_mask = 0;

    int index = -1; ///< second generation: place in its table, the id and urgency of an effect
    int bank = -1;
    int address = -1;  ///< second generation: where the sound's header lies
    int sound_id = -1; ///< first generation
    std::optional<int> cry_pitch, cry_length;

    // First generation.
    std::vector<ChannelStart> pointers;
    std::vector<int> channels;             ///< the three programs of the flute tune
    int fade_frames = 0, delay_frames = 0; ///< before the other music of a map begins

    SharedSoundAssets assets; ///< what its program is read from

    /// False if there is no such sound.
    explicit operator bool() const { return index >= 0 || sound_id > 0; }

    /// A stored row; numbers that no cartridge has are cut.
    static Sound of(const Record& row, SoundKind kind, SharedSoundAssets assets);
};

} // namespace tavrel
