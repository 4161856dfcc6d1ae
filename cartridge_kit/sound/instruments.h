#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/result.h"

namespace tavrel {

/// The country's wave samples and drums, as all its songs share them.
///
///     wave 1  flute  0123 4567 89AB CDEF FEDC BA98 7654 3210     32 samples, a digit each
///     kit 0
///       k  bass drum  2 14-1 $66  3 9-2 $77
///
/// A drum has a letter to write it by, words that tell what it is, and its steps: frames (2 to 17),
/// loudness, and the colour of the noise as the chip counts it.
struct Instruments : Result {
    static constexpr int WAVE_COUNT = 10, WAVE_SIZE = 16;
    static constexpr int KIT_COUNT = 6, DRUM_COUNT = 12;
    static constexpr int DRUMKITS_ADDRESS = 0x4E52;
    static constexpr int DRUMKITS_SIZE = 372;

    Bytes waves;
    Bytes drumkits;                         ///< as they lie at their address in the cartridge
    std::vector<std::map<char, int>> drums; ///< numbers by letter, for each kit

    /// After a failure the message tells the line.
    static Instruments compose(std::string_view text);
};

} // namespace tavrel
