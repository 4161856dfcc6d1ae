#pragma once

#include "game/core/bytes.h"

namespace tavrel {

/// The cartridge's sine, on which leaves, birds and battle animations swing: half a wave of 32
/// words. A wave has 64 steps. Without a table everything moves straight.
class SineTable {
public:
    SineTable() = default;
    explicit SineTable(ByteView words) : words_(words.begin(), words.end()) {}

    /// As the handheld reckons: a byte, of which 128 to 255 stand below zero.
    int byte(int angle, int amplitude) const {
        const auto at = static_cast<std::size_t>(angle & 31) * 2;
        const int word = at + 1 < words_.size() ? words_[at] | words_[at + 1] << 8 : 0;
        const int swing = (amplitude & 0xFF) * word >> 8;
        return ((angle & 32) != 0 ? -swing : swing) & 0xFF;
    }
    int cosine_byte(int angle, int amplitude) const { return byte(angle + 16, amplitude); }

    /// The same with their signs.
    int sine(int angle, int amplitude) const { return with_sign(byte(angle, amplitude)); }
    int cosine(int angle, int amplitude) const { return with_sign(cosine_byte(angle, amplitude)); }

private:
    static constexpr int with_sign(int byte) { return byte < 128 ? byte : byte - 256; }

    Bytes words_;
};

} // namespace tavrel
