#include <benchmark/benchmark.h>

#include <chrono>

#include "cartridge_kit/data/test_game.h"
#include "game/core/files.h"
#include "game/data/game_library.h"

namespace tavrel {
namespace {

/// As much as a second-generation cartridge has, with rows of the usual length.
TestGameBuilder large_game() {
    TestGameBuilder builder("quenloe");
    for (int number = 1; number <= 251; ++number) {
        List learnset;
        for (int level = 1; level <= 50; level += 4) {
            learnset.push_back(Record{{"level", level}, {"move", level + number}});
        }
        builder.species(number,
                        {{"name", "CREATURE"},
                         {"learnset", learnset},
                         {"egg_moves", List{1, 2, 3, 4, 5}},
                         {"dex", Record{{"category", "MOUSE"}, {"pages", List{"a", "b"}}}}});
        builder.move(number, {{"name", "MOVE"}, {"description", "It hits the foe."}});
        builder.item(number, {{"name", "ITEM"}, {"description", "Restores some HP."}});
    }
    for (int number = 1; number <= 67; ++number) {
        List trainers;
        for (int i = 0; i < 8; ++i) {
            const Record mon{
                {"level", 5}, {"species", i}, {"item", 0}, {"moves", List{1, 2, 3, 4}}};
            trainers.push_back(
                Record{{"name", "JOEY"}, {"type", 1}, {"party", List{mon, mon, mon}}});
        }
        builder.trainer(number, {{"name", "TRAINER"}, {"trainers", trainers}});
    }
    for (int i = 0; i < 110; ++i) {
        builder.matchup(i % 18, (i * 7) % 18, i % 2 == 0 ? 5 : 20);
    }
    for (int i = 0; i < 4000; ++i) {
        builder.script(i / 100, 0x4000 + (i % 100) * 150, Bytes(140, 1));
    }
    for (int number = 0; number < 30; ++number) {
        builder.file(RomCache::world_tile(number), Bytes(224 * 64, 1));
    }
    return builder;
}

constexpr const char* EAGER_FILES[] = {RomCache::SPECIES,  RomCache::MOVES,    RomCache::ITEMS,
                                       RomCache::TRAINERS, RomCache::MATCHUPS, RomCache::MANIFEST};

/// The same on the disk, as an import leaves it.
struct Imported {
    Imported() : cache(folder.path()) {
        const RomCache made = large_game().cache();
        for (const char* name : EAGER_FILES) {
            cache.write_json(name, *made.read_json(name));
        }
    }
    TemporaryFolder folder;
    RomCache cache;
};

/// Opening a cartridge against parsing the files that it cannot do without: three times as long is
/// the most that it may take.
void open_cartridge(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    const Imported imported;
    const Folders folders = imported.folder.folders();
    const EditionFacts facts;
    GameLibrary library(folders, facts);
    Clock::duration opening{}, parsing{};
    for (auto _ : state) {
        const auto start = Clock::now();
        for (const char* name : EAGER_FILES) {
            benchmark::DoNotOptimize(imported.cache.read_json(name));
        }
        const auto parsed = Clock::now();
        benchmark::DoNotOptimize(library.open_directory(imported.folder.path()));
        parsing += parsed - start;
        opening += Clock::now() - parsed;
    }
    state.counters["times_parsing"] =
        static_cast<double>(opening.count()) / static_cast<double>(parsing.count());
}
BENCHMARK(open_cartridge)->Unit(benchmark::kMicrosecond);

void read_a_species(benchmark::State& state) {
    const TestGame game = large_game().build();
    if (state.range(0) != 0) {
        game.content().patch("species", "mod", 25, {{"name", "OTHER"}});
    }
    for (auto _ : state) {
        benchmark::DoNotOptimize(int_of(*game->species(25), "catch_rate"));
    }
}
BENCHMARK(read_a_species)->ArgName("patched")->Arg(0)->Arg(1);

void weigh_two_types(benchmark::State& state) {
    const TestGame game = large_game().build();
    const int types[] = {3, 7};
    int attacking = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(game->type_effectiveness(attacking, types));
        attacking = (attacking + 1) % 18;
    }
}
BENCHMARK(weigh_two_types);

void find_a_script_from_its_middle(benchmark::State& state) {
    const TestGame game = large_game().build();
    for (auto _ : state) {
        benchmark::DoNotOptimize(game->world_script_at(20, 0x4000 + 50 * 150 + 20));
    }
}
BENCHMARK(find_a_script_from_its_middle);

void ask_for_tiles_in_every_frame(benchmark::State& state) {
    const TestGame game = large_game().build();
    for (auto _ : state) {
        benchmark::DoNotOptimize(game->world_tileset_indices(3));
    }
}
BENCHMARK(ask_for_tiles_in_every_frame);

} // namespace
} // namespace tavrel

BENCHMARK_MAIN();
