#pragma once

#include <algorithm>

#include "game/core/bytes.h"

namespace tavrel {

/// A copy of a cartridge's battery file, to read and to change. Wide numbers have their highest
/// byte first. The file is as long as every place that is asked for.
class SramBytes {
public:
    explicit SramBytes(ByteView file) : raw(file.begin(), file.end()) {}

    Bytes raw;

    int u8(int at) const { return raw[at]; }
    int u16(int at) const { return raw[at] << 8 | raw[at + 1]; }
    int u24(int at) const { return raw[at] << 16 | u16(at + 1); }

    void put8(int at, int value) { raw[at] = static_cast<std::uint8_t>(value); }
    void put16(int at, int value) { put8(at, value >> 8), put8(at + 1, value); }
    void put24(int at, int value) { put8(at, value >> 16), put16(at + 1, value); }

    /// Sets some bits of a byte and leaves the others.
    void put_bits(int at, int mask, int bits) { put8(at, (u8(at) & ~mask) | (bits & mask)); }

    void fill(int at, int count, int value) {
        std::fill_n(raw.begin() + at, count, static_cast<std::uint8_t>(value));
    }
    void copy(int from, int to, int count) {
        std::copy_n(raw.begin() + from, count, raw.begin() + to);
    }

    /// A name of a fixed width: its codes, then terminators, of which there is always one.
    void put_name(int at, int width, const Bytes& codes, int terminator) {
        fill(at, width, terminator);
        const auto fits = std::min<std::size_t>(codes.size(), static_cast<std::size_t>(width - 1));
        std::copy_n(codes.begin(), fits, raw.begin() + at);
    }

    int sum(int from, int count) const {
        int sum = 0;
        for (int at = from; at < from + count; ++at) {
            sum += raw[at];
        }
        return sum;
    }
};

/// Four moves as cartridges keep their PP: a byte each, with the PP ups in its two highest bits.
inline constexpr int PP_MASK = 0x3F, PP_UP_SHIFT = 6;
constexpr int packed_pp(int pp, int pp_ups) {
    return (pp_ups << PP_UP_SHIFT & 0xC0) | (pp & PP_MASK);
}

} // namespace tavrel
