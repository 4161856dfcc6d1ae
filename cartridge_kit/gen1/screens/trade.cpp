/*
 * Lays out the pictures of the trade movie and its card of text. Joints and scenes share one book
 * of tiles, which is placed only after both scenes are laid in it; the scenes' tile codes go back
 * to the caller through lists.
 */
#include "cartridge_kit/gen1/screens/movie_parts.h"
#include "cartridge_kit/terminators.h"
#include "game/core/handheld.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel::Gen1Topics {

void write_trade_movie(Gen1Kit& kit, const ScreenArt& art, std::vector<TileList>& lists) {
    constexpr int TILES = 49, FIRST_CODE = 49, FIRST_JOINT = 42, HANDHELD = 6, CABLE = 7;
    TileBook tiles(TILES);
    // The screen knows these by their numbers, among them two corners and the cable in between.
    const PixelBuffer& joints = art.tiles("cable_joints");
    const auto joint = [&](int number) { return cut(joints, {number * TILE, 0, TILE, TILE}); };
    constexpr int CORNER = 4, ALONG = 5;
    tiles.put(FIRST_JOINT, joints);
    // Replaces two of the joints just put: tile 45 now shows joint 5 and tile 47 joint 4, so this
    // must follow the put of the whole strip.
    tiles.put(FIRST_JOINT + 3, joint(ALONG));
    tiles.put(FIRST_JOINT + 5, joint(CORNER));
    for (const auto& [number, name, size] :
         {std::tuple(HANDHELD, "handheld", Size{48, 64}), {CABLE, "cable", Size{96, 24}}}) {
        Bytes codes = tiles.lay(kit, art.scene(name, size));
        for (std::uint8_t& code : codes) {
            // The screen's codes start at 49, so tile 0 of the book becomes code 49.
            code += FIRST_CODE;
        }
        lists.push_back({number, size.width / TILE, size.height / TILE, std::move(codes)});
    }
    kit.place("@trade_gfx", tiles.bytes());

    // Only the left half of the ball is stored.
    KitBlock ball(VellTiles::encode_tiles(cut(art.scene("ball.0", {16, 16}), {0, 0, 8, 16})));
    for (const char* bulge : {"bulge.0", "bulge.1"}) {
        ball.add(VellTiles::encode_tiles(art.scene(bulge, {TILE, TILE})));
    }
    kit.place("@trade_ball_gfx", std::move(ball));

    // The card: a rule with the number, the name, whose it is, and that one's number.
    constexpr int RULE = 122, NEXT_ROW = 0x4E, NUMBER = 0x74, POINT = 0xF2, ID = 0x73;
    KitBlock card;
    card.add({RULE, RULE, NUMBER, POINT, NEXT_ROW, NEXT_ROW});
    const Bytes owner = kit.string("OT/");
    // The last byte is left off so that the text runs on to END_OF_TEXT below.
    card.add(ByteView(owner).first(owner.size() - 1));
    card.add({NEXT_ROW, ID, NUMBER, POINT, END_OF_TEXT});
    kit.place("@trade_info_text", std::move(card));
}

} // namespace tavrel::Gen1Topics
