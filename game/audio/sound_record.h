#pragma once

#include <optional>
#include <vector>

#include "game/core/record.h"

namespace tavrel {

/// One sound of a cartridge, as GameData's records name it: where its program lies and how it is to
/// be played. The program itself is read from the cartridge's SoundAssets.
struct SoundRecord {
    /// First generation: a program address in place of the one that the sound's header gives.
    struct ChannelStart {
        int slot = 0;
        int address = 0;
    };

    bool empty = false; ///< the record had no keys at all
    int index = -1;     ///< second generation: place in its table, the id and urgency of an effect
    int bank = -1;
    int address = -1;  ///< second generation: where the sound's header lies
    int sound_id = -1; ///< first generation
    std::optional<int> cry_pitch;
    std::optional<int> cry_length;
    int fade_time = 0;
    std::vector<ChannelStart> pointers;
    std::vector<int> channels; ///< first generation: the three programs of the flute tune

    static SoundRecord of(const Record& record);
};

} // namespace tavrel
