#pragma once

#include <memory>
#include <string>

namespace tavrel {

class Gen2SaveData;

/// What the game session asks of the stored slots. The slot store implements it; this class itself
/// stands in where nothing is stored.
class SaveSlots {
public:
    static constexpr int COUNT = 99; ///< of each cartridge, from 0

    virtual ~SaveSlots() = default;

    /// The save in a slot, from its backup if need be; null if neither can be read.
    virtual std::shared_ptr<Gen2SaveData> load(const std::string& /*game_id*/, int /*slot*/) {
        return {};
    }

    /// Settles what mods have changed since a save was written. Put its mods in force first: some
    /// change the game for each save.
    virtual void settle(Gen2SaveData& /*save*/) {}

    /// Counts one soft reset in the slot's files and changes nothing else there. The new count, or
    /// -1 if it could not be stored.
    virtual int bump_reset_count(const std::string& /*game_id*/, int /*slot*/) { return -1; }
};

} // namespace tavrel
