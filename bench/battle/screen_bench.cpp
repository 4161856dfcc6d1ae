// Whole battles as their screen plays them, without anybody who looks, against the handheld.

#include "tests/battle/tournament.h"

#include <benchmark/benchmark.h>

#include <chrono>

#include "game/battle/screen/battle_screen.h"
#include "test_game/test_services.h"

namespace tavrel {
namespace {

constexpr double HANDHELD_FRAMES_A_SECOND = 60;
constexpr double LEAST_SPEED = 500;
// LONGEST is in frames. A battle that has not finished by then is given up, and the frames it took
// still count.
constexpr int BATTLES = 10, LONGEST = 100'000;

void play_screens(benchmark::State& state, const char* edition) {
    using Clock = std::chrono::steady_clock;
    const TestGame game = tournament_game(edition);
    TestServices services;
    std::uint64_t seed = 0;
    double frames = 0, seconds = 0;
    for (auto _ : state) {
        const auto start = Clock::now();
        for (int battle = 0; battle < BATTLES; ++battle) {
            // The seed goes on counting over the rounds: the first plays 1 to 10, the second 11 to
            // 20, so no battle repeats within a run.
            Tournament tournament(*game, ++seed);
            BattleOrder order;
            order.battle = tournament.random_battle();
            BattleHost host;
            Gen2BattleScreen screen(services.services, *game, std::move(order), host);
            for (int frame = 0; frame < LONGEST && !screen.finished(); ++frame, ++frames) {
                screen.advance_frame();
                if (screen.waits() || screen.menu_open()) {
                    // Pressed only while the screen waits or has a menu open. Frames 0, 7, 14 and
                    // so on give DOWN, which can change the choice, and the others give A.
                    screen.handle_button(frame % 7 == 0 ? Button::DOWN : Button::A);
                }
            }
        }
        seconds += std::chrono::duration<double>(Clock::now() - start).count();
    }
    // 300,000 frames in 10 seconds are 30,000 a second, or 500 times the handheld's 60. That just
    // passes, since only less fails.
    const double speed = frames / seconds / HANDHELD_FRAMES_A_SECOND;
    state.counters["times_the_handheld"] = speed;
    if (speed < LEAST_SPEED) {
        state.SkipWithError("less than 500 times as fast as the handheld");
    }
}
BENCHMARK_CAPTURE(play_screens, second_generation, "quenloe");
BENCHMARK_CAPTURE(play_screens, first_generation, "tarsel");

} // namespace
} // namespace tavrel
