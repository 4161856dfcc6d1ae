#pragma once

#include "game/core/bytes.h"

namespace tavrel {

/// The cartridge's sine, by which whatever swings, circles or ripples moves: 64 steps to a turn,
/// and results are bytes (255 is -1). Without a table, as in the first generation, all is still.
class Wave {
public:
    static constexpr int QUARTER = 16, HALF = 32, TURN = 64;

    Wave() = default;

    /// Half a period: 32 words that hold 256 times the sine. The table must outlive the wave.
    explicit Wave(ByteView table) : table_(table) {}

    std::uint8_t sine(int angle, int amplitude) const {
        const auto place = static_cast<std::size_t>(angle & (HALF - 1)) * 2;
        if (place + 2 > table_.size()) {
            return 0;
        }
        const int height = (amplitude & 0xFF) * (table_[place] | table_[place + 1] << 8) >> 8;
        return static_cast<std::uint8_t>((angle & HALF) == 0 ? height : -height);
    }

    std::uint8_t cosine(int angle, int amplitude) const { return sine(angle + QUARTER, amplitude); }

    /// The same, below zero in the second half of a turn.
    int signed_sine(int angle, int amplitude) const {
        return static_cast<std::int8_t>(sine(angle, amplitude));
    }
    int signed_cosine(int angle, int amplitude) const {
        return signed_sine(angle + QUARTER, amplitude);
    }

private:
    ByteView table_;
};

} // namespace tavrel
