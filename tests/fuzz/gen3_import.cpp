#include <map>

#include "cartridge_kit/gen3/gen3_kit.h"
#include "game/gen3/importer/import_steps.h"
#include "game/gen3/importer/layout_checks.h"
#include "game/gen3/layout/layout_fields.h"
#include "game/gen3/layout/layouts.h"
#include "game/rom/rom_registry.h"
#include "tests/fuzz/broken_cartridge.h"

namespace tavrel {

std::vector<Bytes> fuzz_seeds() {
    std::vector<Bytes> seeds;
    for (std::uint8_t work = 0; work < 72; ++work) {
        seeds.push_back({work, work, 7, 0, 0, 0xFF, 60, 1, 0, 0x80, 90, 0, 1, 0});
    }
    return seeds;
}

} // namespace tavrel

using namespace tavrel;

namespace {

using Country = SoundCartridge<Gen3Layout::LayoutProfile>;

const Country& country(std::size_t number) {
    constexpr std::string_view GROUPS[] = {RomRegistry::FALVIK, RomRegistry::HADRUNE,
                                           RomRegistry::THESSOL};
    static std::map<std::string_view, Country> countries;
    const std::string_view id = GROUPS[number % std::size(GROUPS)];
    const auto found = countries.find(id);
    return found != countries.end()
               ? found->second
               : countries.try_emplace(id, compose_gen3(id), Gen3Layout::for_id).first->second;
}

} // namespace

/// Breaks a sound cartridge at the places that its layout knows, or the layout itself, and lets one
/// check or step of the import loose on it. The first byte picks the edition, the second the work;
/// each further four say what is broken: a place, where in it, and how.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    if (size < 2) {
        return 0;
    }
    using namespace Gen3Import;
    try_import<Gen3Job>(
        country(data[0]), {data, size},
        [](Gen3Layout::LayoutProfile& layout) { return Gen3Layout::fields_of(layout); },
        layout_checks(), import_steps(), manifest_sections());
    return 0;
}
