// Whole turns with the enemy's decisions, in the battles of the tests' tournament.

#include "tests/battle/tournament.h"

#include <benchmark/benchmark.h>

#include <chrono>

namespace tavrel {
namespace {

constexpr double LEAST_TURNS_A_SECOND = 2000;
constexpr int BATTLES = 50;

void take_turns(benchmark::State& state, const char* edition) {
    using Clock = std::chrono::steady_clock;
    const TestGame game = tournament_game(edition);
    std::uint64_t seed = 0;
    double turns = 0, seconds = 0;
    for (auto _ : state) {
        Tournament tournament(*game, ++seed);
        // The clock starts after the tournament has been made, so only its 50 battles are timed.
        const auto start = Clock::now();
        for (int battle = 0; battle < BATTLES; ++battle) {
            tournament.play();
        }
        seconds += std::chrono::duration<double>(Clock::now() - start).count();
        // Asked once after all battles of this round, as the next round makes a new tournament.
        turns += tournament.turns();
    }
    state.counters["turns_a_second"] = turns / seconds;
    // Compares without dividing: 3 seconds of play call for 6,000 turns, and exactly 6,000 still
    // pass.
    if (turns < LEAST_TURNS_A_SECOND * seconds) {
        state.SkipWithError("fewer than 2,000 turns a second");
    }
}
BENCHMARK_CAPTURE(take_turns, second_generation, "quenloe");
BENCHMARK_CAPTURE(take_turns, first_generation, "tarsel");

} // namespace
} // namespace tavrel
