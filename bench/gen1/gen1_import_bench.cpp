/*
 * Hands this importer's job and layout look-up to the shared whole_import, once for each of the
 * two cartridges captured at the end.
 */
#include "bench/whole_import.h"
#include "game/gen1/importer/gen1_importer.h"
#include "game/gen1/layout/layouts.h"

namespace tavrel {
namespace {

void gen1_import(benchmark::State& state, const char* id) {
    whole_import<Gen1Import::Gen1Job>(state, id, 3.4, Gen1Layout::for_id);
}

BENCHMARK_CAPTURE(gen1_import, first, "tarsel")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(gen1_import, third, "ostrin")->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tavrel
