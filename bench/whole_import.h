#pragma once

#include <benchmark/benchmark.h>

#include <ctime>
#include <filesystem>
#include <map>
#include <memory>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/files/compression.h"
#include "game/core/files/files.h"
#include "game/import/cache/rom_cache.h"
#include "game/rom/edition_facts.h"
#include "game/rom/import_task.h"

namespace tavrel {

/// Milliseconds that this program has worked so far. How busy the disk is does not count.
inline double worked() {
    return 1000.0 * static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
}

/// What a cache holds, as it was before it became files.
struct Contents {
    std::map<std::string, Bytes> bytes;
    std::map<std::string, Value> tables;
    Record manifest;

    explicit Contents(const RomCache& cache) : manifest(cache.read_manifest()) {
        const std::filesystem::path& folder = cache.directory();
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            const std::string name = text_of_path(entry.path().lexically_relative(folder));
            if (entry.is_regular_file() && name != RomCache::MANIFEST) {
                if (entry.path().extension() == ".json") {
                    tables[name] = cache.read_json(name).value();
                } else {
                    bytes[name] = cache.read_indices(name);
                }
            }
        }
    }

    bool write(RomCache cache) const {
        bool written = cache.clear() && cache.prepare();
        for (const auto& [name, run] : bytes) {
            written = written && cache.write_indices(name, run);
        }
        for (const auto& [name, table] : tables) {
            written = written && cache.write_json(name, table);
        }
        return written && cache.write_json(RomCache::MANIFEST, manifest);
    }
};

struct Unchanged {
    void operator()(const auto&, const Bytes&) const {}
};

/// A whole import against writing the finished cache once more: the same byte files compressed and
/// the same tables spelled out, into as many files. That is the least that any import must do, so
/// the figure tells what reading, checking and decoding a dump cost on top; more than `limit` fails
/// the benchmark. Both sides count processor time, because how busy the disk is says nothing about
/// the import. `layout_for` is the generation's Layout::for_id(); `change` may add to the dump.
///
/// "times_compressing" counts nothing but the compression of the byte files on the other side. It
/// grows when compressing gets faster, and has no limit.
template <typename Job, typename LayoutResult, typename Change = Unchanged>
void whole_import(benchmark::State& state, const char* id, double limit,
                  LayoutResult (*layout_for)(std::string_view, const EditionFacts&),
                  Change change = {}) {
    ComposedCartridge cartridge = compose_cartridge(id);
    EditionFacts facts;
    facts.add(id, cartridge.facts);
    const LayoutResult layout = layout_for(id, facts);
    change(*layout.profile, cartridge.dump);
    const RomFile rom = RomFile::from_bytes(cartridge.dump, id);
    double importing = 0, writing = 0, compressing = 0, longest_step = 0;
    for (auto _ : state) {
        const TemporaryFolder folder;
        const RomCache cache(folder.path() / id);
        double before = worked();
        const auto task = import_task(std::make_unique<Job>(rom, layout.profile, cache));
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
        const Contents contents(cache);
        before = worked();
        if (!contents.write(RomCache(folder.path() / "again"))) {
            state.SkipWithError("the cache could not be written again");
            return;
        }
        writing += worked() - before;
        before = worked();
        for (const auto& [name, run] : contents.bytes) {
            benchmark::DoNotOptimize(compress(run));
        }
        compressing += worked() - before;
    }
    const double times = importing / writing;
    state.counters["times_as_long"] = times;
    state.counters["limit"] = limit;
    state.counters["times_compressing"] = importing / compressing;
    state.counters["import_ms"] = benchmark::Counter(importing, benchmark::Counter::kAvgIterations);
    state.counters["longest_step_ms"] = longest_step;
    if (times > limit) {
        state.SkipWithError("slower than its limit");
    }
}

} // namespace tavrel
