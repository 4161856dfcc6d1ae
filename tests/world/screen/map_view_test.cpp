/*
 * Checks that the forest tile keeps one look until the engine flag for a restless forest is set,
 * and alternates between two looks afterwards.
 */
#include <gtest/gtest.h>

#include <set>

#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

TEST(MapView, ARestlessForestMoves) {
    constexpr int FOREST_TILE = 12, LOOKS = 4, BYTES = 16;
    List assets;
    // Four looks of 16 bytes each, by turns all 0 and all 255, so bytes 16 to 31 are 255. One
    // pixel is then enough to tell neighbouring looks apart.
    for (int byte = 0; byte < LOOKS * BYTES; ++byte) {
        assets.push_back(byte / BYTES % 2 == 0 ? 0 : 255);
    }
    SmallWorld country;
    country.map({1, 1}, {"..", ".."});
    country.cartridge()
        .section(RomCache::WORLD_ANIMATION_ASSETS, Record{{"forest", std::move(assets)}})
        .file(RomCache::world_tile(1), Bytes(96 * 64));
    for (Value& tileset : country.cartridge().list(RomCache::WORLD_TILESETS)) {
        tileset.as_object()["animation_commands"] =
            List{Record{{"operation", "timer"}}, Record{{"operation", "forest_left"}},
                 Record{{"operation", "done"}}};
    }
    PlayedWorld game(country, {1, 1}, {0, 0});
    const auto shades = [&] {
        std::set<int> seen;
        for (int frame = 0; frame < 12; ++frame) {
            game.frames(1);
            // Reads the top left pixel of tile 12, at x 96; the set keeps the different values
            // seen during 12 frames.
            seen.insert(game.stage().animation.current_indices().at(FOREST_TILE * 8, 0));
        }
        return seen.size();
    };
    game.frames(4);
    EXPECT_EQ(shades(), 1u);
    game.world().state->set_engine_flag(ENGINE_FOREST_IS_RESTLESS);
    EXPECT_EQ(shades(), 2u);
}

} // namespace
} // namespace tavrel
