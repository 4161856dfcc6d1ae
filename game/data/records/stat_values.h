#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

#include "game/core/record.h"

namespace tavrel {

/// What a creature is measured in. The first six are its stats; all but HP have stages, and the
/// last two are nothing else.
enum class Stat : std::uint8_t {
    HP,
    ATTACK,
    DEFENSE,
    SPEED,
    SP_ATTACK,
    SP_DEFENSE,
    ACCURACY,
    EVASION,
};

inline constexpr std::array ALL_STATS = {Stat::HP,    Stat::ATTACK,    Stat::DEFENSE,
                                         Stat::SPEED, Stat::SP_ATTACK, Stat::SP_DEFENSE};

/// As records and saves write it: "hp", "attack", "defense", "speed", "sp_attack", "sp_defense",
/// "accuracy", "evasion".
std::string_view stat_key(Stat stat);
std::optional<Stat> stat_of_key(std::string_view key);

/// One number for each stat: `stats[Stat::SPEED]`.
template <std::size_t COUNT>
struct PerStat {
    std::array<int, COUNT> values{};

    int& operator[](Stat stat) { return values[static_cast<std::size_t>(stat)]; }
    int operator[](Stat stat) const { return values[static_cast<std::size_t>(stat)]; }
    bool operator==(const PerStat&) const = default;
};
using StatValues = PerStat<6>;
using StageValues = PerStat<8>;

/// Stats as a save keeps them. What a damaged file lacks reads as MISSING_STAT.
inline constexpr int MISSING_STAT = -1;
Value to_stored(const std::optional<StatValues>& stats);
void read_stored(const Value& stored, std::optional<StatValues>& field);

} // namespace tavrel
