#pragma once

#include <optional>
#include <vector>

#include "game/core/result.h"
#include "game/data/records/gen2_save_mon.h"

namespace tavrel {

/// One storage box of the PC. Its creatures stand without gaps, from slot 0.
struct Gen2SaveBox {
    static constexpr int CAPACITY = 20;

    std::vector<Gen2SaveMon> mons;
    bool shape_valid = true; ///< false if a damaged file lost creatures: such a save is not written

    int occupied_count() const { return static_cast<int>(mons.size()); }
    bool is_full() const { return occupied_count() >= CAPACITY; }
    int first_empty_slot() const { return is_full() ? -1 : occupied_count(); }

    /// Null for an empty slot.
    const Gen2SaveMon* at(int slot) const;
    Gen2SaveMon* at(int slot);

    /// Puts a creature in before the one in this slot, or behind all. The slot that it got, or -1
    /// if the box is full.
    int put(Gen2SaveMon mon, int slot = -1);

    /// Takes a creature out; those behind it move up.
    std::optional<Gen2SaveMon> take(int slot);

    /// A list of 20 slots.
    Value to_stored() const;
    static Gen2SaveBox from_stored(const Value& stored);
    bool operator==(const Gen2SaveBox&) const = default;
};

} // namespace tavrel
