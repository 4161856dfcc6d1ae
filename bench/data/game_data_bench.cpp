// What screens and battles ask of a cartridge all the time, and how long it takes to open one.

#include <benchmark/benchmark.h>

#include "bench/compare.h"
#include "cartridge_kit/data/test_game.h"
#include "cartridge_kit/imported_cartridge.h"
#include "game/core/files.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_library.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/world/map_data.h"

namespace tavrel {
namespace {

constexpr const char* EAGER_FILES[] = {
    RomCache::MANIFEST,     RomCache::SPECIES,           RomCache::MOVES,
    RomCache::TMHM_MOVES,   RomCache::HAPPINESS_CHANGES, RomCache::NAME_INPUT_CHARS,
    RomCache::TEXT_BUFFERS, RomCache::INTRO_TEXT,        RomCache::DEX_ORDERS,
    RomCache::ITEMS,        RomCache::WORLD_TRADES,      RomCache::TYPES,
    RomCache::TRAINERS,     RomCache::MATCHUPS,
};

/// Opening a cartridge against parsing the files that it cannot do without.
void open_cartridge(benchmark::State& state) {
    const TemporaryFolder folder;
    RomCache cache(folder.path());
    for (const char* name : EAGER_FILES) {
        cache.write_json(name, *imported_cartridge("quenloe").read_json(name));
    }
    const Folders folders = folder.folders();
    const EditionFacts facts;
    GameLibrary library(folders, facts);
    compare(
        state, 3.0, 1, [&] { benchmark::DoNotOptimize(library.open_directory(folder.path())); },
        [&] {
            for (const char* name : EAGER_FILES) {
                benchmark::DoNotOptimize(cache.read_json(name));
            }
        });
}
BENCHMARK(open_cartridge)->Unit(benchmark::kMicrosecond);

void read_a_species(benchmark::State& state) {
    const TestGame game(imported_cartridge("quenloe"));
    if (state.range(0) != 0) {
        game.content().patch("species", "mod", 25, {{"name", "OTHER"}});
    }
    for (auto _ : state) {
        benchmark::DoNotOptimize(game->creatures().species(25).catch_rate);
    }
}
BENCHMARK(read_a_species)->ArgName("patched")->Arg(0)->Arg(1);

void weigh_two_types(benchmark::State& state) {
    const TestGame game(imported_cartridge("quenloe"));
    const int types[] = {3, 7};
    int attacking = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(game->types().type_effectiveness(attacking, types));
        attacking = (attacking + 1) % 18;
    }
}
BENCHMARK(weigh_two_types);

/// Among as many scripts as a large cartridge has.
void find_a_script_from_its_middle(benchmark::State& state) {
    TestGameBuilder builder;
    for (int i = 0; i < 4000; ++i) {
        builder.script(i / 100, 0x4000 + (i % 100) * 150, Bytes(140, 1));
    }
    const TestGame game = builder.build();
    for (auto _ : state) {
        benchmark::DoNotOptimize(game->maps().world_script_at(20, 0x4000 + 50 * 150 + 20));
    }
}
BENCHMARK(find_a_script_from_its_middle);

void ask_for_tiles_in_every_frame(benchmark::State& state) {
    const TestGame game(imported_cartridge("quenloe"));
    const Gen2WorldMap* map = game->maps().world_map(24, 4);
    const Gen2WorldTileset* tileset = game->tilesets().world_tileset(map->tileset);
    for (auto _ : state) {
        benchmark::DoNotOptimize(game->tilesets().map_tile_indices(map, tileset));
    }
}
BENCHMARK(ask_for_tiles_in_every_frame);

} // namespace
} // namespace tavrel

BENCHMARK_MAIN();
