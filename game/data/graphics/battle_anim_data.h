#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/data/game_topic.h"

namespace tavrel {

/// A table of the battle animations with what it leads to, as the cartridge holds them.
struct BattleAnimRegion {
    int bank = -1, address = -1, count = 0;
    ByteView data;  ///< from the address on
    int table = -1; ///< address of the table, which need not lie first

    /// A row of the table; empty beyond its ends.
    ByteView row(int index, int size) const {
        const std::int64_t place = std::int64_t{table} - address + std::int64_t{index} * size;
        return index >= 0 && index < count && fits(place, size, data.size())
                   ? data.subspan(static_cast<std::size_t>(place), static_cast<std::size_t>(size))
                   : ByteView{};
    }
};

struct BattleAnimObject {
    int flags = 0, y_fix = 0, frameset = 0, function = 0, palette = 0, gfx = 0;
    bool operator==(const BattleAnimObject&) const = default;
};

struct BattleAnimGfx {
    int tiles = 0, bank = 0, address = 0;
    bool sheet = false; ///< whether it has an index file
    bool operator==(const BattleAnimGfx&) const = default;
};

/// The programs and graphics of battle animations. Everything counts from 0.
class BattleAnimData : GameTopic {
public:
    explicit BattleAnimData(const GameData& data) : GameTopic(data) {}

    std::optional<BattleAnimRegion> battle_anim_region(std::string_view name) const;
    int battle_anim_address(int script) const; ///< -1 for none
    std::optional<BattleAnimObject> battle_anim_object(int object) const;
    ByteView battle_anim_sine() const;

    int battle_anim_gfx_count() const;
    std::optional<BattleAnimGfx> battle_anim_gfx(int sheet) const;
    ByteView battle_anim_gfx_indices(int sheet) const;

    // First generation.

    int battle_anim_table(std::string_view name) const; ///< its address, or -1
    std::vector<int> battle_anim_special_effects() const;
    std::vector<int> battle_anim_falling_deltas() const;
};

} // namespace tavrel
