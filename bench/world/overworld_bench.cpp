/*
 * Measures a populated town in two ways, with copying a picture of 160 by 144 as the yardstick for
 * both. One benchmark calls Town::frame() and draws nothing; the other draws the town as it was
 * opened and never steps it, so movement does not blur the cost of drawing.
 */
#include <benchmark/benchmark.h>

#include "bench/compare.h"
#include "game/core/random.h"
#include "game/render/world/effects/effects.h"
#include "game/render/world/world_renderer.h"
#include "game/world/overworld/events/script_waits.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/object_clock.h"
#include "game/world/overworld/people/object_passes.h"
#include "game/world/overworld/player/player_moves.h"
#include "game/world/overworld/player/player_steps.h"
#include "game/world/overworld/world_api.h"
#include "game/world/screen/map/world_scene.h"
#include "game/world/script/script_result.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

/// A town of our country with all its people.
class Town {
public:
    Town()
        : game_(TestGameBuilder::on_country().build()),
          api_(Gen2WorldAPI::open(*game_, {24, 4}, {8, 8})) {
        set_object_time(api_->world(), 12, 1);
    }

    /// The player goes round in circles while everybody walks about.
    void frame() {
        Overworld& world = api_->world();
        // Movement runs in every second frame, while the script waits below advance in each one.
        if (++world.frame_number % 2 == 0) {
            if (!world.step.in_progress()) {
                // The count grows only when a new move is asked for, and halving it keeps a
                // direction for two requests: counts 2 and 3 give index 1, 4 and 5 give index 2.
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
    // Must stay above api_: members are initialised in this order, and api_ is opened on the
    // finished game.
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
    Town town;
    const Picture screen(160, 144);
    compare(
        state, 0.02, 100, [&] { town.frame(); }, [&] { copy_screen(screen); });
}
BENCHMARK(walk_without_a_picture);

void draw_the_overworld(benchmark::State& state) {
    Town town;
    // The first two arguments are the view, the third is the limit. The yardstick does not grow
    // with the view, so the larger one needs a higher limit.
    town.world().view_pixels = {static_cast<int>(state.range(0)), static_cast<int>(state.range(1))};
    Gen2WorldRenderer renderer;
    const Gen2WorldEffects effects;
    const Picture screen(160, 144);
    compare(
        state, static_cast<double>(state.range(2)), 20,
        [&] {
            // Scene and light are gathered anew in each pass and count as part of the drawing. The
            // renderer outlives the pass, so whatever it keeps is there for the next.
            const WorldScene scene = world_scene(town.world());
            const WorldLook look{.light = world_light(town.world())};
            benchmark::DoNotOptimize(renderer.draw(scene, look, effects).size());
        },
        [&] { copy_screen(screen); });
}
BENCHMARK(draw_the_overworld)->Args({160, 144, 13})->Args({480, 270, 46});

} // namespace
} // namespace tavrel
