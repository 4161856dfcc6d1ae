// Frames of the overworld without their pictures, on a map where sixteen people stroll.

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <ctime>
#include <new>

#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/world_api.h"
#include "test_game/test_maps.h"
#include "tests/world/walker.h"

namespace {

// Grows with each call of the operator new below, wherever in the program it comes from. Freeing
// does not lower it, so a reader compares two values.
long allocations = 0;

} // namespace

// Replaces the global operator for the whole program. The standard new[] ends up here as well,
// unless a type needs extra alignment. The memory comes from malloc, so the deletes below must use
// free.
void* operator new(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) {
        return memory;
    }
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
// The compiler may choose this form where it knows the size, so it has to release memory in the
// same way.
void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}

namespace tavrel {
namespace {

constexpr MapId MEADOW{1, 1};
constexpr int SIDE = 12, PEOPLE = 16;
constexpr double MOST_MICROSECONDS = 16; ///< a thousand times as fast as the handheld

TestGame meadow(int movement) {
    TestGameBuilder cartridge("quenloe");
    TestMap map(MEADOW, std::vector<std::string>(SIDE, std::string(SIDE, '.')));
    for (int i = 0; i < PEOPLE; ++i) { // all of them near the player: nobody else moves
        // Four rows of four, three cells apart: number 0 stands at 1, 1 and number 15 at 10, 10,
        // inside the 12 by 12 map. Row 6 and column 3, where the player starts, stay free of them.
        map.events.objects.push_back({.cell = {i % 4 * 3 + 1, i / 4 * 3 + 1},
                                      .sprite = 4,
                                      .movement = movement,
                                      .x_radius = 1,
                                      .y_radius = 1});
    }
    add_map(cartridge, map);
    return cartridge.build();
}

void walk_among_people(benchmark::State& state) {
    const TestGame game = meadow(Gen2WorldObject::MOVEMENT_WANDER);
    const auto api = Gen2WorldAPI::open(*game, MEADOW, {3, 6});
    WorldWalker me(api->world());
    int frames = 0;
    const std::clock_t start = std::clock();
    for (auto _ : state) {
        // Frames 0 to 63 go right, 64 to 127 left, and so on, which keeps the player among the
        // people.
        me.frame(frames++ / 64 % 2 == 0 ? RIGHT : LEFT);
    }
    // Processor time averaged over the frames; building the map came before the clock was read.
    // The fixed number of iterations keeps the divisor above zero.
    const double microseconds =
        static_cast<double>(std::clock() - start) * 1e6 / CLOCKS_PER_SEC / frames;
    state.counters["microseconds_a_frame"] = microseconds;
    if (microseconds > MOST_MICROSECONDS) {
        state.SkipWithError("more than 16 microseconds");
    }
}
BENCHMARK(walk_among_people)->Iterations(100000);

/// Nobody begins anything: no memory is asked for.
void stand_in_silence(benchmark::State& state) {
    const TestGame game = meadow(Gen2WorldObject::MOVEMENT_STILL);
    const auto api = Gen2WorldAPI::open(*game, MEADOW, {3, 6});
    WorldWalker me(api->world());
    long asked = 0;
    for (auto _ : state) {
        // Read directly around the frame, so that building the game and the benchmark's own work
        // are left out.
        const long before = allocations;
        me.frame();
        asked += allocations - before;
    }
    state.counters["allocations"] = static_cast<double>(asked);
    // The sum runs over all 10000 frames, so a single allocation in one of them is enough to fail.
    if (asked != 0) {
        state.SkipWithError("a quiet frame allocates");
    }
}
BENCHMARK(stand_in_silence)->Iterations(10000);

} // namespace
} // namespace tavrel
