#pragma once

#include <array>
#include <functional>
#include <map>
#include <span>
#include <vector>

#include "cartridge_kit/land/scenery.h"

namespace tavrel {

/// What a cartridge keeps of a scenery: the tiles that its maps use, and blocks of two by two cells
/// made of them. Maps are given in one after another and come back as block numbers:
///
///     TilesetPlan plan(kit, scenery, 128);
///     const Bytes blocks = plan.blocks_of(land);
class TilesetPlan {
public:
    struct Block {
        std::array<std::uint8_t, 16> tiles{}; ///< slots, row by row
        std::array<std::uint8_t, 4> walk{};
        bool operator==(const Block&) const = default;
    };

    TilesetPlan(KitCartridge& kit, const Scenery& scenery, int most_blocks);

    /// With slots that somebody else has chosen, for each quarter of a cell, and with these blocks
    /// in place of the scenery's own.
    using SlotOf = std::function<int(const LandCell& cell, int quarter)>;
    TilesetPlan(KitCartridge& kit, const Scenery& scenery, int most_blocks, SlotOf slot_of,
                std::span<const Scenery::Pinned> pinned);

    /// Row by row. Complains if the tileset cannot hold any more.
    Bytes blocks_of(const Land& land, const std::string& name);

    const std::vector<Block>& blocks() const { return blocks_; }

    /// The scenery's tile in each slot, -1 for an empty one.
    const std::vector<int>& slots() const { return slots_; }
    int slot_of(int tile);

private:
    void pin(std::span<const Scenery::Pinned> blocks);
    Block block_at(const Land& land, int x, int y);
    std::size_t number_of(const Block& block);

    KitCartridge& kit_;
    const Scenery& scenery_;
    const int most_blocks_;
    const SlotOf chosen_slot_;
    std::vector<Block> blocks_;
    std::vector<bool> taken_;
    std::vector<int> slots_;
    std::map<int, int> places_; ///< slot by tile
    int homeless_ = 0;          ///< tiles beyond the last slot
};

} // namespace tavrel
