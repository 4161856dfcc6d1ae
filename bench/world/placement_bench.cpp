#include <benchmark/benchmark.h>

#include "game/world/catalogue/catalog.h"
#include "game/world/catalogue/progression.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

constexpr const char* EDITIONS[] = {"tarsel", "quenloe"};

/// What the first opening of a cartridge costs once.
void read_the_catalogue(benchmark::State& state) {
    const TestGame game = TestGameBuilder::on_country(EDITIONS[state.range(0)]).build();
    for (auto _ : state) {
        benchmark::DoNotOptimize(Gen2WorldCatalog::build(*game));
    }
}
BENCHMARK(read_the_catalogue)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// What a mod waits for that shuffles what places give, for each of its tries.
void validate_a_placement(benchmark::State& state) {
    const TestGame game =
        TestGameBuilder::on_country(EDITIONS[state.range(0)]).build(world_catalogs());
    const Gen2WorldProgression progression(*game);
    const auto& items = game->catalog()->ids(CheckKind::ITEM);
    Gen2WorldProgression::Patches patches;
    for (std::size_t i = 0; i < items.size(); ++i) {
        const SharedRecord other = game->catalog()->check(items[(i + 1) % items.size()]);
        patches[items[i]] = {{"item", int_of(*other, "item")}};
    }
    for (auto _ : state) {
        benchmark::DoNotOptimize(progression.validate(patches));
    }
}
BENCHMARK(validate_a_placement)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace tavrel
