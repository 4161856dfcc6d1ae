#include "cartridge_kit/gen1/gen1_kit.h"
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/layout_checks.h"
#include "game/gen1/layout/layout_fields.h"
#include "game/gen1/layout/layouts.h"
#include "game/rom/rom_registry.h"
#include "tests/fuzz/broken_cartridge.h"

namespace tavrel {

std::vector<Bytes> fuzz_seeds() {
    std::vector<Bytes> seeds;
    for (std::uint8_t part = 0; part < 80; ++part) {
        seeds.push_back({part, part, 7, 0, 0, 0xFF, 60, 2, 0, 0x80, 190, 1, 1, 0});
    }
    return seeds;
}

} // namespace tavrel

using namespace tavrel;

/// As for the second generation: the first byte picks the edition, the second the part of the
/// import; each further four say what is broken: a place, where in it, and how.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    using Country = SoundCartridge<Gen1Layout::LayoutProfile>;
    static const Country FIRST(compose_gen1(RomRegistry::TARSEL), Gen1Layout::for_id),
        THIRD(compose_gen1(RomRegistry::OSTRIN), Gen1Layout::for_id);
    if (size < 2) {
        return 0;
    }
    const auto fields = [](Gen1Layout::LayoutProfile& layout) {
        std::vector<LayoutField> fields = Gen1Layout::fields_of(layout);
        std::erase_if(fields, [](const LayoutField& field) {
            return !field.movable || field.kind == FactKind::COUNT; // no facts bring a wrong one
        });
        return fields;
    };
    using namespace Gen1Import;
    try_import<Gen1Job>(data[0] % 2 ? FIRST : THIRD, {data, size}, fields, layout_checks(),
                        import_steps(), manifest_sections());
    return 0;
}
