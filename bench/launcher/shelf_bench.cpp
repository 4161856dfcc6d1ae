#include <benchmark/benchmark.h>

#include "game/core/folders.h"
#include "game/launcher/root/launcher_screen.h"
#include "game/main/program.h"
#include "platform/main_window.h"

namespace tavrel {
namespace {

/// Eleven cartridges at 1920x1080 that never stop turning: the processor's time for one picture,
/// drawing in software included. A display that shows 60 in a second leaves 16.7 ms.
void turn_the_shelf(benchmark::State& state) {
    constexpr int PICTURES = 60, TURN = 12;
    Platform::hide();
    const TemporaryFolder folder;
    Program program(Launch{}, folder.folders());
    program.settings().current().dev_cartridges = true;
    program.platform().window().resize(1920, 1080);
    program.platform().run_pictures(PICTURES);

    Gen2LauncherRoot& root = dynamic_cast<LauncherScreen&>(*program.app().screen()).root();
    root.reload();
    for (const std::string& id : program.settings().current().offered_cartridges()) {
        root.shelf().set_slot_state(id, CacheState::USABLE, {});
    }
    int picture = 0;
    const Connection turning = program.kit().ticked.connect([&](double) {
        if (++picture % TURN == 0) {
            root.shelf().step(1);
        }
    });
    program.platform().run_pictures(PICTURES); // each is drawn once
    for (auto _ : state) {
        program.platform().run_pictures(PICTURES);
    }
    state.counters["picture"] =
        benchmark::Counter(static_cast<double>(state.iterations() * PICTURES),
                           benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(turn_the_shelf)->Iterations(5)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tavrel
