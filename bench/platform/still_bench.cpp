#include <benchmark/benchmark.h>

#include <QEventLoop>
#include <QTimer>
#include <ctime>

#include "bench/afresh.h"
#include "bench/platform/played_map.h"
#include "platform/main_window.h"

namespace tavrel {
namespace {

enum class Rest { PAGE, TEXT, HIDDEN };

/// Processor time of a second in which the window is left to itself; 0 if its time stood still.
double busy_second(Platform& platform) {
    int ticks = 0;
    const Connection counting = platform.ticked.connect([&](double) { ++ticks; });
    QEventLoop loop;
    QTimer::singleShot(1000, Qt::PreciseTimer, &loop, &QEventLoop::quit);
    const std::clock_t before = std::clock();
    loop.exec();
    const double busy = static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC;
    return ticks > 50 ? busy : 0;
}

/// How much of the processor's time a window needs in which nothing moves, or next to nothing;
/// against the same one drawn anew in each tick.
double share_of(Rest rest) {
    const WorldStart alone{.map = {24, 7}, .cell = {3, 3}, .seed = 1};
    const WorldStart by_the_shelf{.map = {24, 6}, .cell = {3, 2}, .facing = FACING_UP, .seed = 1};
    PlayedMap played(rest == Rest::TEXT ? by_the_shelf : alone);
    if (!played.built) {
        return 0;
    }
    Platform& platform = played.program.platform();
    platform.run_pictures(60);
    if (rest == Rest::TEXT) {
        played.program.app().handle_button(Button::A);
        platform.run_pictures(240);
    }
    busy_second(platform); // the window gets to know its display
    const auto still = platform.picture;
    bool light = false;
    platform.picture = [&](Size area) {
        ScreenFrame frame = still(area);
        light = !light;
        frame.layers.push_back(Layer::solid({0, 0, 0, light ? 0.1F : 0.2F}, {0, 0, 8, 8}));
        return frame;
    };
    const double drawn = busy_second(platform);
    platform.picture = still;
    if (rest == Rest::HIDDEN) {
        platform.window().hide();
    }
    return drawn > 0 ? busy_second(platform) / drawn : 0;
}

void rest(benchmark::State& state, Rest rest, double limit) {
    Platform::hide();
    double share = 0;
    for (auto _ : state) {
        share = afresh([rest] { return share_of(rest); });
        if (share <= 0 || share > limit) {
            state.SkipWithError(share > 0 ? "It is drawn although it stands still."
                                          : "Its time stood still.");
        }
    }
    state.counters["of_a_moving_page"] = share;
    state.counters["limit"] = limit;
}
BENCHMARK_CAPTURE(rest, still_page, Rest::PAGE, 0.5)->Iterations(1)->UseRealTime();
BENCHMARK_CAPTURE(rest, waiting_text, Rest::TEXT, 0.5)->Iterations(1)->UseRealTime();
BENCHMARK_CAPTURE(rest, hidden_window, Rest::HIDDEN, 0.5)->Iterations(1)->UseRealTime();

} // namespace
} // namespace tavrel
