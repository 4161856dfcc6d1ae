#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/layout/layout_fields.h"
#include "game/gen2/layout/layouts.h"
#include "game/rom/rom_registry.h"
#include "tests/fuzz/broken_cartridge.h"

namespace tavrel {

std::vector<Bytes> fuzz_seeds() {
    std::vector<Bytes> seeds;
    for (std::uint8_t work = 0; work < 160; ++work) {
        seeds.push_back({0, work, 7, 0, 0, 0xFF, 60, 2, 0, 0x80, 190, 0x41, 1, 0});
    }
    return seeds;
}

} // namespace tavrel

using namespace tavrel;

/// Breaks a sound cartridge at the places that its layout knows, or the layout itself, and lets one
/// check, step or section of the import loose on it. The first byte picks the edition, the second
/// the work; each further four say what is broken: a place, where in it, and how.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    using Country = SoundCartridge<Gen2Layout::LayoutProfile>;
    static const Country FIRST(compose_gen2(RomRegistry::BELVAN), Gen2Layout::for_id),
        THIRD(compose_gen2(RomRegistry::QUENLOE), Gen2Layout::for_id);
    if (size < 2) {
        return 0;
    }
    const auto fields = [](Gen2Layout::LayoutProfile& layout) {
        std::vector<LayoutField> fields = Gen2Layout::fields_of(layout);
        std::erase_if(fields, [](const LayoutField& field) { return !field.movable; });
        return fields;
    };
    using namespace Gen2Import;
    try_import<Gen2Job>(data[0] % 2 ? FIRST : THIRD, {data, size}, fields, layout_checks(),
                        import_steps(), manifest_sections());
    return 0;
}
