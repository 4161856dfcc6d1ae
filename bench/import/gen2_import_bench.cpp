// A whole import against turning the finished cache into files once more, which is the least that
// any import must do: its byte files are compressed, its tables are spelled out as JSON. Both sides
// count processor time, because how busy the disk is says nothing about the import.

#include <benchmark/benchmark.h>

#include <ctime>
#include <filesystem>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/core/compression.h"
#include "game/core/files.h"
#include "game/import/importer/gen2_importer.h"
#include "game/import/layout/layouts.h"
#include "game/rom/edition_facts.h"

namespace tavrel {
namespace {

/// Milliseconds that this program has worked so far. How busy the disk is does not count.
double worked() {
    return 1000.0 * static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
}

/// What a cache holds, as it was before it became files.
struct Contents {
    std::vector<Bytes> bytes;
    std::vector<Value> tables;

    explicit Contents(const std::filesystem::path& folder) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            if (entry.path().extension() == ".json") {
                tables.push_back(read_json_file(entry.path()).value());
            } else if (entry.is_regular_file()) {
                bytes.push_back(decompress(read_file(entry.path()).value()).value());
            }
        }
    }
};

void whole_import(benchmark::State& state, const char* id) {
    const ComposedCartridge cartridge = compose_gen2(id);
    EditionFacts facts;
    facts.add(id, cartridge.facts);
    const Gen2Layout::LayoutResult layout = Gen2Layout::for_id(id, facts);
    const RomFile rom = RomFile::from_bytes(cartridge.dump, id);
    double importing = 0, compressing = 0, spelling = 0, longest_step = 0;
    for (auto _ : state) {
        const TemporaryFolder folder;
        double before = worked();
        const auto task = Gen2Import::import_task(std::make_unique<Gen2Import::ImportJob>(
            rom, layout.profile, RomCache(folder.path() / id)));
        for (bool more = true; more;) {
            more = task->step();
            const double now = worked();
            importing += now - before;
            longest_step = std::max(longest_step, now - before);
            before = now;
        }
        if (!flag_of(task->result(), "ok")) {
            state.SkipWithError(text_of(task->result(), "message").c_str());
            return;
        }
        const Contents contents(folder.path());
        before = worked();
        for (const Bytes& file : contents.bytes) {
            benchmark::DoNotOptimize(compress(file));
        }
        compressing += worked() - before;
        before = worked();
        for (const Value& table : contents.tables) {
            benchmark::DoNotOptimize(write_json(table));
        }
        spelling += worked() - before;
    }
    constexpr double LIMIT = 5;
    const double times = importing / (compressing + spelling);
    state.counters["times_as_long"] = times;
    state.counters["limit"] = LIMIT;
    state.counters["times_compressing_alone"] = importing / compressing;
    state.counters["import_ms"] = benchmark::Counter(importing, benchmark::Counter::kAvgIterations);
    state.counters["longest_step_ms"] = longest_step;
    if (times > LIMIT) {
        state.SkipWithError("slower than its limit");
    }
}

BENCHMARK_CAPTURE(whole_import, first, "belvan")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(whole_import, third, "quenloe")->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tavrel
