#include <benchmark/benchmark.h>

#include "bench/compare.h"
#include "cartridge_kit/imported_cartridge.h"
#include "game/gen3/field/gen3_field.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

/// The yard of our country, where people move in all ways there are, with more of them until no
/// more fit in. The player goes up and down.
class Yard {
public:
    Yard()
        : game_(imported_cartridge("thessol")), field_(Gen3Field::open(*game_, {{0, 5}, {12, 9}})) {
        for (int id = 200; std::ranges::count(field_->objects().stage().objects, true,
                                              &Gen3Object::active) < Gen3ObjectStage::COUNT;
             ++id) {
            field_->objects().spawn({.local_id = id,
                                     .graphics_id = 5,
                                     .cell = {id % 10 + 8, 8},
                                     .movement_type = 2,
                                     .movement_range = {3, 3}},
                                    field_->map().id);
        }
    }

    void frame() {
        const Button way = ++frames_ / 32 % 2 == 0 ? Button::DOWN : Button::UP;
        benchmark::DoNotOptimize(field_->advance_frame({&way, 1}, {}).size());
    }
    void drawn_frame() {
        frame();
        benchmark::DoNotOptimize(field_->picture().pixels.data());
    }

private:
    TestGame game_;
    std::unique_ptr<Gen3Field> field_;
    int frames_ = 0;
};

void copy_screen(const Picture& screen) {
    Picture copy = screen;
    benchmark::DoNotOptimize(copy.pixels.data());
}

/// Nobody looks: the field runs as fast as it can.
void play_without_a_picture(benchmark::State& state) {
    Yard yard;
    const Picture screen(240, 160);
    compare(
        state, 0.26, 100, [&] { yard.frame(); }, [&] { copy_screen(screen); });
}
BENCHMARK(play_without_a_picture);

void play_and_draw(benchmark::State& state) {
    Yard yard;
    const Picture screen(240, 160);
    compare(
        state, 16, 20, [&] { yard.drawn_frame(); }, [&] { copy_screen(screen); });
}
BENCHMARK(play_and_draw);

} // namespace
} // namespace tavrel
