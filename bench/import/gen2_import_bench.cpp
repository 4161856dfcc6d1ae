// A whole import against compressing what it writes, which it cannot do without.

#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/core/compression.h"
#include "game/core/files.h"
#include "game/import/importer/gen2_importer.h"
#include "game/import/layout/layouts.h"
#include "game/rom/edition_facts.h"

namespace tavrel {
namespace {

using Clock = std::chrono::steady_clock;

/// The byte files of a cache as they were before they were compressed.
std::vector<Bytes> plain_files(const std::filesystem::path& folder) {
    std::vector<Bytes> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() == ".idx" || entry.path().extension() == ".bin") {
            files.push_back(decompress(read_file(entry.path()).value()).value());
        }
    }
    return files;
}

void whole_import(benchmark::State& state, const char* id) {
    const ComposedCartridge cartridge = compose_gen2(id);
    EditionFacts facts;
    facts.add(id, cartridge.facts);
    const Gen2Layout::LayoutResult layout = Gen2Layout::for_id(id, facts);
    const RomFile rom = RomFile::from_bytes(cartridge.dump, id);
    const TemporaryFolder folder;
    Clock::duration importing{}, compressing{}, longest_step{};
    for (auto _ : state) {
        const auto start = Clock::now();
        const auto task = Gen2Import::import_task(std::make_unique<Gen2Import::ImportJob>(
            rom, layout.profile, RomCache(folder.path() / id)));
        for (auto before = start; task->step();) {
            const auto now = Clock::now();
            longest_step = std::max(longest_step, now - before);
            before = now;
        }
        importing += Clock::now() - start;
        if (!flag_of(task->result(), "ok")) {
            state.SkipWithError(text_of(task->result(), "message").c_str());
            return;
        }
        const std::vector<Bytes> files = plain_files(folder.path());
        const auto middle = Clock::now();
        for (const Bytes& file : files) {
            benchmark::DoNotOptimize(compress(file));
        }
        compressing += Clock::now() - middle;
    }
    state.counters["times_compressing"] =
        static_cast<double>(importing.count()) / static_cast<double>(compressing.count());
    state.counters["longest_step_ms"] =
        std::chrono::duration<double, std::milli>(longest_step).count();
}

BENCHMARK_CAPTURE(whole_import, first, "belvan")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(whole_import, third, "quenloe")->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tavrel
