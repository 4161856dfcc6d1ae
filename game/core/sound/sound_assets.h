#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/bytes.h"

namespace tavrel {

/// One bank of sound programs, as the cartridge holds it.
struct SoundBank {
    int bank = -1;
    int address = 0x4000; ///< address of the first byte
    SharedBytes bytes;

    // First generation only.
    int wave_pointers = 0; ///< address of the bank's table of wave instruments
    int max_sfx_id = 253;  ///< sounds above it are music

    /// The byte at a bank address; outside the bank programs read $FF, the end of a channel.
    std::uint8_t at(int place) const {
        const std::int64_t offset = std::int64_t{place} - address;
        return offset >= 0 && bytes && static_cast<std::size_t>(offset) < bytes->size()
                   ? (*bytes)[static_cast<std::size_t>(offset)]
                   : 0xFF;
    }
};

/// All that the sound programs of one cartridge read. Made once for each opened cartridge and
/// handed round, so that a bank is never copied and sounds of two cartridges never mix.
struct SoundAssets {
    std::string cartridge; ///< whose sounds these are: equal for equal cartridges, never empty
    int generation = 2;
    bool ostrin = false; ///< the third edition of the first generation
    std::vector<SoundBank> banks;

    // Second generation only.
    SharedBytes wave_samples; ///< 16 bytes each
    SharedBytes drumkits;
    int drumkits_address = 0; ///< address of the first byte of the drum kits

    const SoundBank* bank(int number) const {
        for (const SoundBank& entry : banks) {
            if (entry.bank == number && entry.bytes && !entry.bytes->empty()) {
                return &entry;
            }
        }
        return nullptr;
    }
};

using SharedSoundAssets = std::shared_ptr<const SoundAssets>;

} // namespace tavrel
