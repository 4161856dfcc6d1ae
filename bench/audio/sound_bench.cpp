/*
 * Measures how fast the sound driver runs, alone and with its samples rendered, and what a request
 * for an effect costs. The benchmarks share one set of sounds, composed at the first call and kept
 * until the program ends. Each builds its own engine on its own VellApu, hands it the assets and
 * initialises the sound before it plays anything.
 */
#include <benchmark/benchmark.h>

#include "cartridge_kit/sound/country_sounds.h"
#include "game/audio/gen2_sound_engine.h"
#include "game/audio/vell_apu.h"
#include "game/core/handheld.h"

namespace tavrel {
namespace {

constexpr double FRAME_SECONDS = 1.0 / FRAMES_PER_SECOND;

const LooseSounds& sounds() {
    static const CountrySounds country = CountrySounds::compose();
    static const LooseSounds loose(country);
    return loose;
}

/// The busiest song, with or without the samples. `times_real_time` is to stay above 300 with them
/// and above 3,000 without.
void driver_frame(benchmark::State& state, bool rendered) {
    VellApu apu;
    Gen2SoundEngine engine(apu);
    engine.set_assets(sounds().assets);
    engine.init_sound();
    if (const auto battle = sounds().music.find("battle");
        battle == sounds().music.end() || !engine.play_music(battle->second)) {
        // A song that is missing and one that the engine refuses both end the run here, before the
        // loop has begun.
        state.SkipWithError("run it from the source folder, where the songs are");
        return;
    }
    std::vector<StereoSample> block;
    for (auto _ : state) {
        engine.update_sound();
        if (rendered) {
            apu.render_frame(block);
            benchmark::DoNotOptimize(block.data());
        }
    }
    // Each iteration is one frame of play. The rate divides the seconds played by the seconds
    // measured, so 300 means five minutes of music in one second.
    state.counters["times_real_time"] = benchmark::Counter(
        static_cast<double>(state.iterations()) * FRAME_SECONDS, benchmark::Counter::kIsRate);
}
BENCHMARK_CAPTURE(driver_frame, rendered, true);
BENCHMARK_CAPTURE(driver_frame, driver_alone, false);

/// Requests hand banks round and never copy them.
void effect_request(benchmark::State& state) {
    VellApu apu;
    Gen2SoundEngine engine(apu);
    engine.set_assets(sounds().assets);
    engine.init_sound();
    // Looked up before the loop, so that the search is not timed.
    const Sound& menu = sounds().effects.at("menu");
    for (auto _ : state) {
        benchmark::DoNotOptimize(engine.play_sfx(menu));
    }
}
BENCHMARK(effect_request);

} // namespace
} // namespace tavrel

BENCHMARK_MAIN();
