// What screens and battles ask of a cartridge all the time, and how long it takes to open one.

#include <benchmark/benchmark.h>

#include "bench/compare.h"
#include "cartridge_kit/imported_cartridge.h"
#include "game/core/files/files.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_library.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/world/map_data.h"
#include "game/rom/edition_facts.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

// Serves both sides of the comparison: these files fill the folder that is opened, and the
// yardstick reads the same ones. A file that opening comes to need has to be added here too.
constexpr const char* EAGER_FILES[] = {
    RomCache::MANIFEST,     RomCache::SPECIES,           RomCache::MOVES,
    RomCache::TMHM_MOVES,   RomCache::HAPPINESS_CHANGES, RomCache::NAME_INPUT_CHARS,
    RomCache::TEXT_BUFFERS, RomCache::INTRO_TEXT,        RomCache::DEX_ORDERS,
    RomCache::ITEMS,        RomCache::WORLD_TRADES,      RomCache::TYPES,
    RomCache::TRAINERS,     RomCache::MATCHUPS,
};

/// Opening a cartridge against reading the files that it cannot do without as any other JSON.
void open_cartridge(benchmark::State& state) {
    const TemporaryFolder folder;
    RomCache cache(folder.path());
    for (const char* name : EAGER_FILES) {
        cache.write_json(name, *imported_cartridge("quenloe").read_json(name));
    }
    const Folders folders = folder.folders();
    const EditionFacts facts;
    GameLibrary library(folders, facts);
    // With a limit of 1.0, opening may take no longer than reading and parsing the listed files
    // one by one. The library is made beforehand and stays the same for all openings, so its own
    // construction is not timed.
    compare(
        state, 1.0, 1, [&] { benchmark::DoNotOptimize(library.open_directory(folder.path())); },
        [&] {
            for (const char* name : EAGER_FILES) {
                benchmark::DoNotOptimize(read_json_file(folder.path() / name));
            }
        });
}
BENCHMARK(open_cartridge)->Unit(benchmark::kMicrosecond);

// What battles and screens ask all the time costs a few look-ups, never an allocation. A look-up in
// the row's record is the yardstick.

const TestGame& quenloe() {
    // Made at the first call and shared by the benchmarks that measure against a record, so the
    // cartridge is opened for them once.
    static const TestGame game(imported_cartridge("quenloe"));
    return game;
}

// `limit` counts in look-ups of one field by its name: with 1.6, a thousand runs of `work` may
// take as long as 1,600 such look-ups.
template <typename Work>
void compare_with_a_record(benchmark::State& state, double limit, Work work) {
    // Fetched once outside the timing, so the yardstick is the search for the field alone, without
    // the way to the record.
    const SharedRecord row = quenloe()->creatures().species_record(25);
    work(); // tables are made at the first look
    compare(state, limit, 1000, work,
            [&] { benchmark::DoNotOptimize(int_of(*row, "catch_rate")); });
}

void read_a_species(benchmark::State& state) {
    compare_with_a_record(state, 1.6, [] {
        benchmark::DoNotOptimize(quenloe()->creatures().species(25).catch_rate);
    });
}
BENCHMARK(read_a_species);

void weigh_two_types(benchmark::State& state) {
    // The attacking type goes from 0 to 17 and round again, so that the answer is not the same one
    // each time. The counter lives in the lambda itself, which must be mutable for that.
    compare_with_a_record(state, 4.0, [types = std::array{3, 7}, attacking = 0]() mutable {
        benchmark::DoNotOptimize(quenloe()->types().type_effectiveness(attacking, types));
        attacking = (attacking + 1) % 18;
    });
}
BENCHMARK(weigh_two_types);

void colour_a_picture(benchmark::State& state) {
    compare_with_a_record(
        state, 2.0, [] { benchmark::DoNotOptimize(quenloe()->creatures().palette(25).data()); });
}
BENCHMARK(colour_a_picture);

void look_up_a_text(benchmark::State& state) {
    compare_with_a_record(
        state, 3.8, [] { benchmark::DoNotOptimize(quenloe()->texts().menu_text("save").data()); });
}
BENCHMARK(look_up_a_text);

void find_a_script(benchmark::State& state) {
    const auto& maps = quenloe()->maps();
    // Bank and address are those of the first object on the map. Both are fetched before the
    // timing, which leaves only the search for the script to measure.
    const int bank = maps.world_map(24, 4)->events.bank;
    const int address = maps.world_map(24, 4)->events.objects.at(0).script;
    compare_with_a_record(
        state, 1.2, [&] { benchmark::DoNotOptimize(maps.world_script(bank, address).data()); });
}
BENCHMARK(find_a_script);

/// Among as many scripts as a large cartridge has.
void find_a_script_from_its_middle(benchmark::State& state) {
    TestGameBuilder builder;
    // Banks 0 to 39 get 100 scripts each. They start 150 bytes apart and are 140 long, so 10 bytes
    // lie free between neighbours, and the last one of a bank ends 14,990 bytes after 0x4000.
    for (int i = 0; i < 4000; ++i) {
        builder.script(i / 100, 0x4000 + (i % 100) * 150, Bytes(140, 1));
    }
    const TestGame game = builder.build();
    for (auto _ : state) {
        // This is 20 bytes into script 50 of bank 20, which the loop above made at i = 2050. It
        // starts at 0x5D4C, and the address asked for is 0x5D60, so looking for an exact start
        // would not find it.
        benchmark::DoNotOptimize(game->maps().world_script_at(20, 0x4000 + 50 * 150 + 20));
    }
}
BENCHMARK(find_a_script_from_its_middle);

void ask_for_tiles_in_every_frame(benchmark::State& state) {
    const TestGame game(imported_cartridge("quenloe"));
    // Map and tileset are looked up once, so the loop times only the request for the tiles. There
    // is no yardstick here and no limit: the benchmark reports a time and cannot fail by being
    // slow.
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
