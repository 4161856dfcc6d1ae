#include "bench/whole_import.h"
#include "game/gen3/importer/gen3_importer.h"
#include "game/gen3/layout/layouts.h"
#include "game/gen3/layout/pointers.h"

namespace tavrel {
namespace {

/// Our country is small. Gives it as much to say as a cartridge of full size has: one of its
/// standard scripts sets a variable over and over before it goes on.
void add_scripts(const Gen3Layout::LayoutProfile& layout, Bytes& dump) {
    constexpr int INSTRUCTIONS = 30000;
    constexpr std::uint8_t SETVAR[] = {22, 0, 64, 1, 0}, GOTO = 5;
    const auto end = std::find_if(dump.rbegin(), dump.rend(),
                                  [&](std::uint8_t byte) { return byte != dump.back(); });
    auto free = end.base() + 16;
    const auto start = static_cast<std::uint32_t>(free - dump.begin());
    for (int i = 0; i < INSTRUCTIONS; ++i) {
        free = std::copy(std::begin(SETVAR), std::end(SETVAR), free);
    }
    *free++ = GOTO;
    const auto pointer = dump.begin() + layout.standard_scripts;
    std::copy_n(pointer, Gen3Layout::POINTER_SIZE, free);
    for (int i = 0; i < Gen3Layout::POINTER_SIZE; ++i) {
        pointer[i] = static_cast<std::uint8_t>((Gen3Layout::ROM_BASE + start) >> 8 * i);
    }
}

void gen3_import(benchmark::State& state, const char* id) {
    whole_import<Gen3Import::Gen3Job>(state, id, 2, Gen3Layout::for_id, add_scripts);
}

BENCHMARK_CAPTURE(gen3_import, falvik, "falvik")->Unit(benchmark::kMillisecond)->MinTime(2);
BENCHMARK_CAPTURE(gen3_import, hadrune, "hadrune")->Unit(benchmark::kMillisecond)->MinTime(2);
BENCHMARK_CAPTURE(gen3_import, thessol, "thessol")->Unit(benchmark::kMillisecond)->MinTime(2);

} // namespace
} // namespace tavrel
