/*
 * Builds one creature's record byte by byte from its kind, its training and the uses of its moves.
 * The order of the calls is the layout: 34 bytes up to the level and what follows it, 14 of hit
 * points and stats, 11 of name.
 */
#include "cartridge_kit/gen2/creatures/stored_creature.h"

namespace tavrel {

Bytes stored_creature(Gen2Kit& kit, const Creature& kind, const TrainedCreature& trained,
                      const MoveBook& moves, const std::string& name) {
    constexpr int OWNER = 0x2710, HAPPINESS = 120, MOVES = 4, TRAINING = 10;
    constexpr std::size_t NAME_FIELD = 11;
    constexpr int GIFTS[] = {15, 13, 13, 13, 13, 13}; // out of 15, in the order of the stats
    const int level = trained.level;

    KitBlock block;
    // High byte first. Bits above 16 are dropped, which is why the experience adds its top byte
    // separately.
    const auto add_big = [&block](int word) { block.add({word >> 8 & 255, word & 255}); };
    const auto move_at = [&](std::size_t slot) {
        return slot < trained.moves.size() ? trained.moves[slot] : 0;
    };
    block.add({kind.number, trained.item});
    for (std::size_t slot = 0; slot < MOVES; ++slot) {
        block.add(move_at(slot));
    }
    add_big(OWNER);
    // Level 100 gives 1000000, or 0x0F4240: first 0x0F, then 0x4240.
    const int experience = level * level * level;
    block.add(experience >> 16);
    add_big(experience);
    block.fill_to(block.size() + TRAINING); // it has fought nobody yet
    // Four times 13, as in GIFTS: change both together.
    add_big(0xDDDD);
    for (std::size_t slot = 0; slot < MOVES; ++slot) {
        const int move = move_at(slot);
        block.add(move > 0 ? moves.moves[static_cast<std::size_t>(move) - 1].uses : 0);
    }
    block.add({HAPPINESS, 0, 0, 0, level, 0, 0});

    // Hit points as they are and at most, then the others.
    const auto stat = [&](std::size_t index, int extra) {
        // Hit points of 45 at level 50: (45 + 15) * 2 * 50 / 100 + 60 = 120.
        return (kind.stats[index] + GIFTS[index]) * 2 * level / 100 + extra;
    };
    add_big(stat(0, level + 10));
    for (std::size_t index = 0; index < kind.stats.size(); ++index) {
        add_big(stat(index, index == 0 ? level + 10 : 5));
    }
    block.add_field(kit.string(name), NAME_FIELD, 0x50);
    return std::move(block.bytes);
}

} // namespace tavrel
