// A whole import against compressing what it writes, which it cannot do without.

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
    // std::clock counts the processor's time for the whole process, so waiting adds nothing, but
    // the work of all its threads would.
    return 1000.0 * static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
}

/// What a cache holds, before compression.
std::vector<Bytes> contents_of(const std::filesystem::path& folder) {
    std::vector<Bytes> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.is_regular_file()) {
            Bytes bytes = read_file(entry.path()).value();
            // JSON lies in the cache as it is, and everything else is compressed. Both come out
            // plain here, so that the yardstick compresses all of it from the same state.
            files.push_back(entry.path().extension() == ".json" ? std::move(bytes)
                                                                : decompress(bytes).value());
        }
    }
    return files;
}

void whole_import(benchmark::State& state, const char* id) {
    const ComposedCartridge cartridge = compose_gen2(id);
    EditionFacts facts;
    // The composed cartridge brings its own facts, which must be added before the layout is looked
    // up with them.
    facts.add(id, cartridge.facts);
    const Gen2Layout::LayoutResult layout = Gen2Layout::for_id(id, facts);
    const RomFile rom = RomFile::from_bytes(cartridge.dump, id);
    double importing = 0, compressing = 0, longest_step = 0;
    for (auto _ : state) {
        // A new folder for each round, so that no import finds the files of the one before.
        const TemporaryFolder folder;
        double before = worked();
        const auto task = Gen2Import::import_task(std::make_unique<Gen2Import::ImportJob>(
            rom, layout.profile, RomCache(folder.path() / id)));
        for (bool more = true; more;) {
            more = task->step();
            const double now = worked();
            importing += now - before;
            longest_step = std::max(longest_step, now - before);
            // The end of one step is the start of the next, so no time is lost between them.
            // Readings of 100, 130 and 190 give steps of 30 and 60: 90 for the import, and 60 as
            // the longest. The first step also bears the making of the job.
            before = now;
        }
        if (!flag_of(task->result(), "ok")) {
            state.SkipWithError(text_of(task->result(), "message").c_str());
            return;
        }
        const std::vector<Bytes> files = contents_of(folder.path());
        // Taken anew only after the files have been read and expanded, which must not count as
        // compressing.
        before = worked();
        for (const Bytes& file : files) {
            benchmark::DoNotOptimize(compress(file));
        }
        compressing += worked() - before;
    }
    // Both sums run over all rounds: 900 ms of importing against 300 ms of compressing give 3. The
    // longest step is the worst of all rounds.
    state.counters["times_compressing"] = importing / compressing;
    state.counters["longest_step_ms"] = longest_step;
}

BENCHMARK_CAPTURE(whole_import, first, "belvan")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(whole_import, third, "quenloe")->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tavrel
