#pragma once

#include <cstdint>

namespace tavrel {

// The handheld's arithmetic. Right shifts of negative numbers round down, as everywhere in C++20.

/// The low bits of a number read as signed.
constexpr int signed8(std::int64_t value) {
    return static_cast<std::int8_t>(value);
}
constexpr int signed16(std::int64_t value) {
    return static_cast<std::int16_t>(value);
}

/// The remainder that is never negative; `divisor` is above 0.
constexpr int modulo(int value, int divisor) {
    const int rest = value % divisor;
    return rest < 0 ? rest + divisor : rest;
}

/// The sine of an angle in 1/256 of a turn, 16384 high, cut towards zero. Any angle will do.
constexpr int sine16384(int angle) {
    constexpr std::int16_t QUARTER[65] = {
        0,     402,   803,   1205,  1605,  2005,  2404,  2801,  3196,  3589,  3980,  4369,  4756,
        5139,  5519,  5896,  6269,  6639,  7005,  7366,  7723,  8075,  8423,  8765,  9102,  9434,
        9759,  10079, 10393, 10701, 11002, 11297, 11585, 11866, 12139, 12406, 12665, 12916, 13159,
        13395, 13622, 13842, 14053, 14255, 14449, 14634, 14810, 14978, 15136, 15286, 15426, 15557,
        15678, 15790, 15892, 15985, 16069, 16142, 16206, 16260, 16305, 16339, 16364, 16379, 16384};
    const int place = angle & 127;
    const int height = QUARTER[place <= 64 ? place : 128 - place];
    return (angle & 128) != 0 ? -height : height;
}
constexpr int cosine16384(int angle) {
    return sine16384(angle + 64);
}

/// The same 256 high, which is what objects, effects and weather move by.
constexpr int sine256(int angle) {
    return sine16384(angle) / 64;
}
constexpr int cosine256(int angle) {
    return sine256(angle + 64);
}

} // namespace tavrel
