/*
 * Unpacks any bytes, checks the decoder's limits and reports, and demands that packed output
 * unpacks to itself.
 */
#include "game/import/codecs/gen2_lz.h"

#include "tests/fuzz/fuzz.h"

namespace tavrel {

std::vector<Bytes> fuzz_seeds() {
    Bytes drawing;
    for (int i = 0; i < 600; ++i) {
        // Stretches of 40 bytes take turns: slowly rising values, each three times, then a pattern
        // that repeats every 7 bytes.
        drawing.push_back(static_cast<std::uint8_t>(i / 40 % 2 ? i % 7 * 33 : i / 3));
    }
    return {lz_encode(drawing),
            {0x02, 1, 2, 3, 0xC2, 0x80, 0xA2, 0x00, 0x01, 0xFF},
            {0x44, 7, 8, 0x22, 9, 0xED, 0x2B, 0xFC, 0x20, 0x85, 0xFF}};
}

} // namespace tavrel

using namespace tavrel;

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    // One decoder serves all inputs, so state left over from one would show in the next.
    static Gen2Lz lz;
    const Bytes output = lz.decompress({data, size}, 0);
    demand(output.size() <= Gen2Lz::MAX_OUTPUT);
    demand(lz.consumed() <= static_cast<int>(size));
    demand(lz.failed() == (lz.consumed() == 0));
    if (!lz.failed()) {
        const Bytes block = lz_encode(output);
        demand(lz.decompress(block, 0) == output && !lz.failed());
    }
    return 0;
}
