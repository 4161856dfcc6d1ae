// Codecs against plain copying of what they produce, so that the figures mean the same everywhere.

#include <benchmark/benchmark.h>

#include <chrono>

#include "game/core/random.h"
#include "game/import/codecs/gen1_sprite_codec.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {
namespace {

/// A picture with outlines, flat areas and some shading, as creatures are drawn.
PixelBuffer drawing(int columns, int rows) {
    Random random(7);
    PixelBuffer picture(columns * 8, rows * 8);
    for (int blob = columns * rows / 2; blob > 0; --blob) {
        const int x = random.between(0, picture.width), y = random.between(0, picture.height);
        const int radius = random.between(3, 12), shade = random.between(0, 2);
        for (int dy = -radius; dy <= radius; ++dy) {
            for (int dx = -radius; dx <= radius; ++dx) {
                const int square = dx * dx + dy * dy;
                if (square <= radius * radius) {
                    const bool edge = square > (radius - 1) * (radius - 1);
                    const bool shaded = dx > 2 && (dx + dy) % 2 == 0;
                    picture.set(x + dx, y + dy,
                                static_cast<std::uint8_t>(edge     ? 3
                                                          : shaded ? shade + 1
                                                                   : shade));
                }
            }
        }
    }
    return picture;
}

/// Runs both in turn within the same loop and reports how much longer the first takes.
template <typename Work, typename Copy>
void compare(benchmark::State& state, Work work, Copy copy) {
    using Clock = std::chrono::steady_clock;
    Clock::duration working{}, copying{};
    constexpr int TIMES = 64;
    for (auto _ : state) {
        const auto start = Clock::now();
        for (int i = 0; i < TIMES; ++i) {
            benchmark::DoNotOptimize(work());
        }
        const auto middle = Clock::now();
        for (int i = 0; i < TIMES; ++i) {
            benchmark::DoNotOptimize(copy());
        }
        working += middle - start;
        copying += Clock::now() - middle;
    }
    state.counters["times_copying"] =
        static_cast<double>(working.count()) / static_cast<double>(copying.count());
}

void lz(benchmark::State& state) {
    const Bytes tiles = VellTiles::encode_tiles(
        drawing(static_cast<int>(state.range(0)), static_cast<int>(state.range(0))),
        VellTiles::TileOrder::COLUMNS);
    const Bytes block = lz_encode(tiles);
    Gen2Lz codec;
    compare(
        state, [&] { return codec.decompress(block, 0); }, [&] { return Bytes(tiles); });
    state.counters["packed_to"] =
        static_cast<double>(block.size()) / static_cast<double>(tiles.size());
}
BENCHMARK(lz)->Arg(7)->Arg(16)->Arg(32);

void gen1_picture(benchmark::State& state) {
    const Bytes tiles = VellTiles::encode_tiles(drawing(7, 7), VellTiles::TileOrder::COLUMNS);
    const Bytes picture = encode_pic(tiles, 7, 7);
    Gen1SpriteCodec codec;
    compare(
        state, [&] { return codec.decompress(picture, 0); }, [&] { return Bytes(tiles); });
}
BENCHMARK(gen1_picture);

void tiles(benchmark::State& state) {
    const PixelBuffer picture = drawing(32, 32);
    const Bytes data = VellTiles::encode_tiles(picture, VellTiles::TileOrder::COLUMNS);
    compare(
        state, [&] { return VellTiles::decode_pic(data, 32, 32); },
        [&] { return PixelBuffer(picture); });
}
BENCHMARK(tiles);

} // namespace
} // namespace tavrel
