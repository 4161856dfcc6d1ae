/*
 * Runs the shared whole_import with this importer's job and layouts, as one benchmark for each of
 * the two cartridges named below.
 */
#include "bench/whole_import.h"
#include "game/gen2/importer/gen2_importer.h"
#include "game/gen2/layout/layouts.h"

namespace tavrel {
namespace {

void gen2_import(benchmark::State& state, const char* id) {
    whole_import<Gen2Import::Gen2Job>(state, id, 3.3, Gen2Layout::for_id);
}

BENCHMARK_CAPTURE(gen2_import, first, "belvan")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(gen2_import, third, "quenloe")->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tavrel
