/*
 * Packs the maps of one tileset into numbered blocks of four by four tiles and gives the tiles
 * their slots. blocks_of checks a land, builds each block from its cells and looks it up among
 * those already kept, so maps that go through the same plan share blocks and slots. Slots are
 * either handed out here, first come first served after the fixed ones, or come from a function
 * given by the caller. Running out of slots or blocks is reported, but numbers are still returned.
 */
#include "cartridge_kit/land/tileset_plan.h"

#include <algorithm>

#include "game/core/text.h"

namespace tavrel {

namespace {

// The 32 slots from 96 to 127 are never handed out, which leaves 192 of the 224 for tiles.
constexpr int SLOTS = 224, FIRST_TEXT_SLOT = 96, SECOND_RUN = 128; ///< letters lie between the runs
constexpr int CELL = 2, BLOCK_TILES = 4;

bool is_text_slot(int slot) {
    return slot >= FIRST_TEXT_SLOT && slot < SECOND_RUN;
}

} // namespace

TilesetPlan::TilesetPlan(KitCartridge& kit, const Scenery& scenery, int most_blocks)
    : kit_(kit),
      scenery_(scenery),
      most_blocks_(most_blocks),
      blocks_(1),
      taken_(1, true),
      slots_(SLOTS, -1) {
    // Fixed slots are entered before anything is pinned, because building a pinned block already
    // hands out free slots and could take one of them.
    for (int tile = 0; tile < static_cast<int>(scenery.tiles().size()); ++tile) {
        if (const int slot = scenery.tiles()[static_cast<std::size_t>(tile)].slot; slot >= 0) {
            slots_[static_cast<std::size_t>(slot)] = tile;
            places_[tile] = slot;
        }
    }
    pin(scenery.pinned());
}

// Here slots_ stays empty and slot_of is not used. No block is set aside either, so maps may use
// number 0.
TilesetPlan::TilesetPlan(KitCartridge& kit, const Scenery& scenery, int most_blocks, SlotOf slot_of,
                         std::span<const Scenery::Pinned> pinned)
    : kit_(kit), scenery_(scenery), most_blocks_(most_blocks), chosen_slot_(std::move(slot_of)) {
    pin(pinned);
}

void TilesetPlan::pin(std::span<const Scenery::Pinned> blocks) {
    for (const Scenery::Pinned& pinned : blocks) {
        if (pinned.number >= most_blocks_) {
            continue; // a small tileset shares the letters of a large one, not its fixed blocks
        }
        const auto number = static_cast<std::size_t>(pinned.number);
        // Grows but never shrinks. Pinning number 5 when only block 0 exists leaves 1 to 4
        // untaken, for number_of to fill.
        blocks_.resize(std::max(blocks_.size(), number + 1));
        taken_.resize(blocks_.size());
        blocks_[number] = block_at(pinned.land, 0, 0);
        taken_[number] = true;
    }
}

int TilesetPlan::slot_of(int tile) {
    const auto known = places_.find(tile);
    if (known != places_.end()) {
        return known->second;
    }
    for (int slot = 0; slot < SLOTS; ++slot) {
        if (slots_[static_cast<std::size_t>(slot)] < 0 && !is_text_slot(slot)) {
            slots_[static_cast<std::size_t>(slot)] = tile;
            return places_[tile] = slot;
        }
    }
    // Complains once however many tiles are left over. Each of them is remembered with slot 0, so
    // it is counted a single time.
    if (++homeless_ == 1) {
        kit_.complain("The maps of a tileset use more than its 192 tiles.");
    }
    return places_[tile] = 0;
}

TilesetPlan::Block TilesetPlan::block_at(const Land& land, int x, int y) {
    Block block;
    for (int cell = 0; cell < CELL * CELL; ++cell) {
        const int cell_x = cell % CELL, cell_y = cell / CELL;
        const LandCell part = scenery_.cell(land, x * CELL + cell_x, y * CELL + cell_y);
        if (!chosen_slot_) { // else the slots say it
            block.walk[static_cast<std::size_t>(cell)] = static_cast<std::uint8_t>(part.walk);
        }
        for (int tile = 0; tile < 4; ++tile) {
            // Rows of the block are four tiles long. The first tile of the lower right cell lands
            // at (1 * 2 + 0) * 4 + 1 * 2 + 0 = 10.
            const int at = (cell_y * CELL + tile / 2) * BLOCK_TILES + cell_x * CELL + tile % 2;
            block.tiles[static_cast<std::size_t>(at)] = static_cast<std::uint8_t>(
                chosen_slot_ ? chosen_slot_(part, tile)
                             : slot_of(part.tiles[static_cast<std::size_t>(tile)]));
        }
    }
    return block;
}

/// Where the plan chooses the slots, block 0 stands for what lies beyond a map, so maps use the
/// others. Gaps between those with fixed numbers are filled first.
std::size_t TilesetPlan::number_of(const Block& block) {
    for (std::size_t i = chosen_slot_ ? 0 : 1; i < blocks_.size(); ++i) {
        // The taken mark matters: a gap holds an empty block, and one that happens to equal it
        // must not be given a number that isn't in use.
        if (taken_[i] && blocks_[i] == block) {
            return i;
        }
    }
    const auto gap = static_cast<std::size_t>(std::ranges::find(taken_, false) - taken_.begin());
    if (gap == blocks_.size()) {
        blocks_.emplace_back();
        taken_.push_back(false);
    }
    blocks_[gap] = block;
    taken_[gap] = true;
    return gap;
}

Bytes TilesetPlan::blocks_of(const Land& land, const std::string& name) {
    // Checked first because an unknown letter would otherwise silently become tile 0.
    for (const std::string& row : land.rows) {
        for (const char letter : row) {
            if (!scenery_.knows(letter)) {
                kit_.complain(format_text("%s: nothing looks like %c.", name.c_str(), letter));
                return {};
            }
        }
    }
    // Building blocks relies on this shape: Land::at takes the width from the first row, and a
    // block needs two whole cells each way.
    if (land.width() % CELL != 0 || land.height() % CELL != 0 || land.height() == 0 ||
        std::ranges::any_of(land.rows, [&](const std::string& row) {
            return static_cast<int>(row.size()) != land.width();
        })) {
        kit_.complain(name +
                      ": a land has as many letters in each row, and both numbers are even.");
        return {};
    }
    Bytes numbers;
    for (int y = 0; y < land.height() / CELL; ++y) {
        for (int x = 0; x < land.width() / CELL; ++x) {
            numbers.push_back(static_cast<std::uint8_t>(number_of(block_at(land, x, y))));
        }
    }
    // Counted after the whole land is placed, so the message gives the full need, including blocks
    // of earlier maps and gaps below pinned numbers.
    if (std::ssize(blocks_) > most_blocks_) {
        kit_.complain(format_text("%s needs %zu blocks, but its tileset holds %d.", name.c_str(),
                                  blocks_.size(), most_blocks_));
    }
    return numbers;
}

} // namespace tavrel
