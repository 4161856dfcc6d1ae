#include <benchmark/benchmark.h>

#include <ctime>

#include "bench/afresh.h"
#include "game/core/files/folders.h"
#include "game/launcher/root/launcher_screen.h"
#include "game/main/program.h"
#include "platform/main_window.h"

namespace tavrel {
namespace {

constexpr int PICTURES = 60, TURN = 12;

/// The processor's seconds for a picture.
double turn_the_shelf() {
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
    const std::clock_t start = std::clock();
    program.platform().run_pictures(PICTURES);
    return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC / PICTURES;
}

/// One picture of eleven cartridges at 1920x1080 that never stop turning, drawing in software
/// included. A display that shows 60 in a second leaves 16.7 ms.
void turning_shelf(benchmark::State& state) {
    Platform::hide();
    for (auto _ : state) {
        state.SetIterationTime(afresh(turn_the_shelf));
    }
}
BENCHMARK(turning_shelf)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
} // namespace tavrel
