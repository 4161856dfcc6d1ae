#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

namespace tavrel {

/// A whole number that stays within its bounds, whatever is written into it: what lies beyond
/// becomes the nearer bound. Reads as an int.
template <int LOWEST, int HIGHEST = std::numeric_limits<int>::max()>
class Clamped {
public:
    static constexpr int LOW = LOWEST, HIGH = HIGHEST;

    constexpr Clamped() : Clamped(0) {}
    constexpr explicit Clamped(std::int64_t value) { *this = value; }
    constexpr Clamped& operator=(std::int64_t value) {
        value_ = static_cast<int>(std::clamp<std::int64_t>(value, LOW, HIGH));
        return *this;
    }
    constexpr operator int() const { return value_; }

private:
    int value_ = 0;
};

/// A whole number from 0.
using Natural = Clamped<0>;

/// A whole number of so many bits, whatever is written into it: the higher bits are lost, as in the
/// handhelds' memory. Reads as an int.
template <int BITS>
class Masked {
public:
    static constexpr int LOW = 0, HIGH = (1 << BITS) - 1;

    constexpr Masked() = default;
    constexpr explicit Masked(std::int64_t value) { *this = value; }
    constexpr Masked& operator=(std::int64_t value) {
        value_ = static_cast<int>(value & HIGH);
        return *this;
    }
    constexpr operator int() const { return value_; }

private:
    int value_ = 0;
};

using Byte = Masked<8>;
using Word = Masked<16>;

} // namespace tavrel
