#pragma once

#include <array>
#include <cstdint>

namespace tavrel {

/// Who stands where. Events and records write the number.
enum class Side : std::int8_t { NONE = -1, PLAYER = 0, ENEMY = 1 };

inline constexpr std::array SIDES = {Side::PLAYER, Side::ENEMY};

constexpr Side opponent_of(Side side) {
    return side == Side::PLAYER ? Side::ENEMY : Side::PLAYER;
}

/// One of each for both sides: `turns[Side::ENEMY]`.
template <typename T>
struct PerSide {
    std::array<T, 2> values{};

    T& operator[](Side side) { return values[side == Side::ENEMY ? 1 : 0]; }
    const T& operator[](Side side) const { return values[side == Side::ENEMY ? 1 : 0]; }
    bool operator==(const PerSide&) const = default;
};

} // namespace tavrel
