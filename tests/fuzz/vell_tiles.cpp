/*
 * Drives the tile, picture and palette decoders with sizes and offsets that are taken from the
 * input's own first bytes. The strip and the picture are handed on to the calls that use them;
 * nothing is demanded of the results, so a run passes if the calls return.
 */
#include "game/import/codecs/vell_tiles.h"

#include "game/import/codecs/vell_palette.h"
#include "tests/fuzz/fuzz.h"

namespace tavrel {

std::vector<Bytes> fuzz_seeds() {
    return {Bytes(200, 0x5A), {3, 2, 0x1F, 0x80, 0x7C, 0xFF, 0xFF}};
}

} // namespace tavrel

using namespace tavrel;

/// The first bytes are sizes and an offset as a broken layout might state them.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const ByteView input{data, size};
    // Both ends of the signed byte become the ends of int, to provoke overflow; others are divided
    // by 4, so 0x5A (90) gives 22. Past the input it is 1.
    const auto number = [&](std::size_t at) {
        const int value = at < size ? static_cast<std::int8_t>(data[at]) : 1;
        return value == 127    ? std::numeric_limits<int>::max()
               : value == -128 ? std::numeric_limits<int>::min()
                               : value / 4;
    };
    const PixelBuffer strip = VellTiles::decode_strip(input, number(0), number(1), number(2) & 1);
    VellTiles::strip_tile(strip, number(0));
    const PixelBuffer pic = VellTiles::decode_pic(input, number(1), number(0));
    Atlas atlas = VellTiles::new_atlas(number(0), number(2));
    VellTiles::blit_pic(pic, atlas, number(1));
    VellPalette::decode_entry(input, number(0));
    return 0;
}
