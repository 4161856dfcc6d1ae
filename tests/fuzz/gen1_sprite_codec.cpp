/*
 * Unpacks any bytes as a picture and, where that works, packs the tiles again and demands the same
 * tiles back.
 */
#include "game/import/codecs/gen1_sprite_codec.h"

#include "tests/fuzz/fuzz.h"

namespace tavrel {

std::vector<Bytes> fuzz_seeds() {
    // A tile takes 16 bytes, so the 2 by 3 picture below needs 96.
    Bytes tiles(7 * 7 * 16);
    for (std::size_t i = 0; i < tiles.size(); ++i) {
        tiles[i] = static_cast<std::uint8_t>(i % 50 < 20 ? i * 7 : 0);
    }
    return {encode_pic(tiles, 7, 7),
            encode_pic(ByteView(tiles).first(96), 2, 3),
            {0x11, 0x63, 0xC0, 0x9E, 0x08}};
}

} // namespace tavrel

using namespace tavrel;

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    Gen1SpriteCodec codec;
    const Bytes tiles = codec.decompress({data, size}, 0);
    // Failure and an empty result must go together, one never without the other.
    demand(codec.failed() == tiles.empty());
    if (!codec.failed()) {
        demand(codec.consumed() <= static_cast<int>(size));
        const Bytes picture = encode_pic(tiles, codec.columns(), codec.rows());
        demand(codec.decompress(picture, 0) == tiles);
    }
    return 0;
}
