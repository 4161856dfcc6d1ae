#include <benchmark/benchmark.h>

#include "bench/compare.h"
#include "test_game/test_game.h"
#include "game/core/random.h"
#include "game/data/records/gen2_world_map.h"
#include "game/render/world/effects/effects.h"
#include "game/render/world/world_renderer.h"
#include "game/world/overworld/map_object.h"
#include "game/world/overworld/object_passes.h"
#include "game/world/overworld/player_moves.h"
#include "game/world/overworld/player_steps.h"
#include "game/world/overworld/script_waits.h"
#include "game/world/overworld/world_api.h"
#include "game/world/overworld/world_scene.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

constexpr int SIDE = 40; ///< blocks

/// A meadow with sixteen people, all of whom the player sees.
class Meadow {
public:
    Meadow() : game_(build()), api_(Gen2WorldAPI::open(*game_, {1, 1}, {SIDE, SIDE})) {}

    /// The player goes round in circles while everybody walks about.
    void frame() {
        Overworld& world = api_->world();
        if (++world.frame_number % 2 == 0) {
            if (!world.step.in_progress()) {
                player_input_move(world, DIRECTIONS[++steps_ / 2 % 4]);
            }
            advance_player_step_pass(world);
            advance_object_steps_pass(world, &random_);
            advance_scripted_steps_pass(world);
        }
        benchmark::DoNotOptimize(advance_script_wait_frame(world).size());
    }

    Overworld& world() { return api_->world(); }

private:
    static TestGame build() {
        List objects, meta;
        for (int person = 0; person < 16; ++person) {
            objects.push_back({{"sprite", 1},
                               {"x", SIDE - 4 + person % 4 * 2},
                               {"y", SIDE - 4 + person / 4 * 2},
                               {"movement", 2},
                               {"x_radius", 2},
                               {"y_radius", 2}});
        }
        for (int tile = 0; tile < 32; ++tile) {
            meta.push_back(tile);
        }
        List palettes;
        for (int palette = 0; palette < 42; ++palette) {
            palettes.push_back(List{palette, 2 * palette, 3 * palette, 4 * palette});
        }
        const Record map{{"group", 1},
                         {"number", 1},
                         {"tileset", 1},
                         {"environment", 2},
                         {"width_blocks", SIDE},
                         {"height_blocks", SIDE},
                         {"blocks", List(SIDE * SIDE, 1)},
                         {"collision", List(4 * SIDE * SIDE, 0)},
                         {"events", Record{{"objects", objects}}}};
        return TestGameBuilder("quenloe")
            .map(map)
            .section(RomCache::WORLD_PALETTES, palettes)
            .section(RomCache::OVERWORLD_SPRITE_PALETTES, palettes)
            .section(RomCache::OVERWORLD_SPRITES,
                     List{Record{{"number", 1}, {"type", 1}, {"tiles", 24}}})
            .section(
                RomCache::WORLD_TILESETS,
                List{Record{{"number", 1}, {"block_count", 2}, {"tile_count", 32}, {"meta", meta}}})
            .file(RomCache::world_tile(1), Bytes(32 * 64, 1))
            .file(RomCache::overworld_sprite(1), Bytes(24 * 64, 2))
            .build();
    }

    TestGame game_;
    std::unique_ptr<Gen2WorldAPI> api_;
    Random random_;
    int steps_ = 0;
};

void copy_screen(const Picture& screen) {
    Picture copy = screen;
    benchmark::DoNotOptimize(copy.pixels.data());
}

/// Nobody looks: the game runs as fast as it can.
void walk_without_a_picture(benchmark::State& state) {
    Meadow meadow;
    const Picture screen(160, 144);
    compare(
        state, 2, 100, [&] { meadow.frame(); }, [&] { copy_screen(screen); });
}
BENCHMARK(walk_without_a_picture);

void draw_the_overworld(benchmark::State& state) {
    Meadow meadow;
    meadow.world().view_pixels = {static_cast<int>(state.range(0)),
                                  static_cast<int>(state.range(1))};
    Gen2WorldRenderer renderer;
    const Gen2WorldEffects effects;
    const Picture screen(160, 144);
    compare(
        state, static_cast<double>(state.range(2)), 20,
        [&] {
            const WorldScene scene = world_scene(meadow.world());
            const WorldLook look{.light = world_light(meadow.world())};
            benchmark::DoNotOptimize(renderer.draw(scene, look, effects).size());
        },
        [&] { copy_screen(screen); });
}
BENCHMARK(draw_the_overworld)->Args({160, 144, 30})->Args({480, 270, 180});

} // namespace
} // namespace tavrel
