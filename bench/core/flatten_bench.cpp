#include "bench/compare.h"
#include "game/core/screen_frame.h"

namespace tavrel {
namespace {

constexpr int WIDTH = 160, HEIGHT = 144;

/// Sprites on clear ground: a share of all pixels is opaque, in runs.
SharedPicture layer_with_gaps(int gap) {
    Picture picture(WIDTH, HEIGHT);
    for (std::size_t i = 0; i < picture.pixels.size(); ++i) {
        picture.pixels[i] =
            i / 16 % static_cast<std::size_t>(gap) == 0 ? Pixel{200, 60, 20, 255} : Pixel{};
    }
    return share(std::move(picture));
}

/// A map, its sprites, a text box and a cursor, against copying the bytes of the result.
void flatten_four_layers(benchmark::State& state) {
    ScreenFrame frame{WIDTH, HEIGHT};
    for (const int gap : {1, 4, 3, 40}) {
        frame.layers.push_back({.picture = layer_with_gaps(gap)});
    }
    const Picture flat = flatten(frame);
    compare(
        state, 7.4, 64, [&] { benchmark::DoNotOptimize(flatten(frame)); },
        [&] { benchmark::DoNotOptimize(std::vector<Pixel>(flat.pixels)); });
}
BENCHMARK(flatten_four_layers);

} // namespace
} // namespace tavrel
