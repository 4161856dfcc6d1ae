#pragma once

#include <span>
#include <vector>

#include "game/growth/battle_mon.h"

namespace tavrel {

/// One side of a battle: one to six battlers, which never move in memory, and which of them is on
/// the field.
class Party {
public:
    static constexpr int MAX_SIZE = 6;

    /// Nothing for an empty list or one of more than six.
    static std::optional<Party> create(std::vector<BattleMon> mons);

    int size() const { return static_cast<int>(mons_.size()); }
    bool has(int index) const { return index >= 0 && index < size(); }
    BattleMon& operator[](int index) { return mons_[static_cast<std::size_t>(index)]; }
    const BattleMon& operator[](int index) const { return mons_[static_cast<std::size_t>(index)]; }
    std::span<BattleMon> mons() { return mons_; }
    std::span<const BattleMon> mons() const { return mons_; }

    int active = 0; ///< index of the battler on the field
    BattleMon& active_mon() { return (*this)[active]; }
    const BattleMon& active_mon() const { return (*this)[active]; }

    int healthy_count() const;
    bool is_wiped() const { return healthy_count() == 0; }
    int first_healthy() const; ///< -1: none

    bool can_send_out(int index) const;

    /// Puts another battler on the field. The one that leaves loses stages and volatile state; only
    /// its count of confused turns stays behind, for whoever gets confused next.
    bool send_out(int index);

private:
    explicit Party(std::vector<BattleMon> mons) : mons_(std::move(mons)) {}

    std::vector<BattleMon> mons_;
};

} // namespace tavrel
