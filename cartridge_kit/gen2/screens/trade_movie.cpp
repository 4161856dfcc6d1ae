#include "cartridge_kit/gen2/screens/movie_parts.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

/// Two handhelds and the cable between them. Nothing fills the room between the parts.
void write_trade_movie(Gen2Kit& kit, const ScreenArt& art) {
    constexpr int TILES = 49, FIRST_CODE = 49, FIRST_JOINT = 42;
    TileBook tiles(TILES);
    tiles.put(FIRST_JOINT, art.tiles("cable_joints")); // the screen knows these by their numbers
    const auto codes = [&](const PixelBuffer& picture) {
        Bytes map = tiles.lay(kit, picture);
        for (std::uint8_t& code : map) {
            code += FIRST_CODE;
        }
        return map;
    };
    KitBlock block;
    block.add(codes(art.scene("handheld", {48, 64})));
    block.add(codes(art.scene("cable", {96, 24})));
    block.add(VellTiles::encode_tiles(art.tiles("trade_arrows")));
    block.add(VellTiles::encode_tiles(art.scene("bulge.0", {8, 8})));
    block.add(VellTiles::encode_tiles(art.scene("bulge.1", {8, 8})));
    block.add(VellTiles::encode_tiles(art.scene("bubble", {16, 16})));
    block.add(lz_encode(tiles.bytes()));

    // The ball: upright, of which one half is stored, and tilted. Then a quarter of the smoke in
    // three pictures.
    block.add(VellTiles::encode_tiles(cut(art.scene("ball.0", {16, 16}), {0, 0, 8, 16})));
    block.add(VellTiles::encode_tiles(art.scene("ball.1", {16, 16})));
    for (const char* puff : {"puff.0", "puff.1", "puff.2"}) {
        block.add(VellTiles::encode_tiles(art.scene(puff, {16, 16})));
    }
    kit.place("@trade_anim", std::move(block));
}

} // namespace tavrel
