/*
 * Times the opening of two editions, once stepped through Gen2BootCinema without drawing and once
 * as a film whose picture is made in each frame. The benchmark's argument is an index into
 * EDITIONS, so it must stay within that array.
 */
#include <benchmark/benchmark.h>

#include "cartridge_kit/imported_cartridge.h"
#include "game/world/cutscenes/boot_cinema.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

constexpr const char* EDITIONS[] = {"belvan", "quenloe"};

/// A frame of notice, movies and title, as a game without a window steps it.
void step_the_opening(benchmark::State& state) {
    const TestGame game(imported_cartridge(EDITIONS[state.range(0)]));
    Gen2BootCinema cinema(*game, true);
    for (auto _ : state) {
        cinema.advance_frame();
        benchmark::DoNotOptimize(cinema.take_events());
    }
}
BENCHMARK(step_the_opening)->Arg(0)->Arg(1);

void draw_the_opening(benchmark::State& state) {
    const TestGame game(imported_cartridge(EDITIONS[state.range(0)]));
    BootFilm film = opening_film(*game);
    for (auto _ : state) {
        film.movie->advance_frame();
        benchmark::DoNotOptimize(film.picture());
        // A finished film is replaced after its last picture was taken, so later passes still have
        // something to draw. The pass that replaces it also pays for building the new one.
        if (film.movie->finished()) {
            film = opening_film(*game);
        }
    }
}
BENCHMARK(draw_the_opening)->Arg(0)->Arg(1);

} // namespace
} // namespace tavrel
