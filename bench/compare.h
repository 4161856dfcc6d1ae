#pragma once

#include <benchmark/benchmark.h>

#include <chrono>

namespace tavrel {

/// Runs two pieces of work in turn within the same loop and reports how many times as long the
/// first takes. More than `limit` fails the benchmark. Machines are noisy: `batch` runs of each
/// make one measurement, and one batch of both goes before, since first runs are slow.
template <typename Work, typename Yardstick>
void compare(benchmark::State& state, double limit, int batch, Work work, Yardstick yardstick) {
    using Clock = std::chrono::steady_clock;
    const auto time_of = [batch](auto& piece) {
        const auto start = Clock::now();
        for (int i = 0; i < batch; ++i) {
            piece();
        }
        return Clock::now() - start;
    };
    time_of(work);
    time_of(yardstick);
    Clock::duration working{}, measuring{};
    for (auto _ : state) {
        working += time_of(work);
        measuring += time_of(yardstick);
    }
    const double times =
        static_cast<double>(working.count()) / static_cast<double>(measuring.count());
    state.counters["times_as_long"] = times;
    state.counters["limit"] = limit;
    if (times > limit) {
        state.SkipWithError("slower than its limit");
    }
}

} // namespace tavrel
