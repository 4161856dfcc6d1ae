#include <map>

#include "cartridge_kit/gen3/gen3_kit.h"
#include "game/gen3/importer/import_steps.h"
#include "game/gen3/importer/layout_checks.h"
#include "game/gen3/layout/layout_fields.h"
#include "game/gen3/layout/layouts.h"
#include "game/rom/edition_facts.h"
#include "game/rom/rom_registry.h"
#include "tests/fuzz/broken_cartridge.h"
#include "tests/fuzz/fuzz.h"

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

/// A country without the empty end of its dump, so that a copy costs little.
struct Country {
    explicit Country(std::string_view id) {
        ComposedCartridge cartridge = compose_gen3(id);
        EditionFacts facts;
        facts.add(id, cartridge.facts);
        layout = Gen3Layout::for_id(id, facts).profile;
        dump = std::move(cartridge.dump);
        while (!dump.empty() && dump.back() == 0) {
            dump.pop_back();
        }
    }
    std::shared_ptr<const Gen3Layout::LayoutProfile> layout;
    Bytes dump;
};

const Country& country(std::size_t number) {
    constexpr std::string_view GROUPS[] = {RomRegistry::FALVIK, RomRegistry::HADRUNE,
                                           RomRegistry::THESSOL};
    static std::map<std::string_view, Country> countries;
    const std::string_view id = GROUPS[number % std::size(GROUPS)];
    return countries.try_emplace(id, id).first->second;
}

} // namespace

/// Breaks a sound cartridge at the places that its layout knows, or the layout itself, and lets one
/// check or step of the import loose on it. The first byte picks the edition, the second the work;
/// each further four say what is broken: a place, where in it, and how.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    if (size < 2) {
        return 0;
    }
    const Country& whole = country(data[0]);
    Bytes dump = whole.dump;
    const auto layout = std::make_shared<Gen3Layout::LayoutProfile>(*whole.layout);
    const std::vector<LayoutField> fields = Gen3Layout::fields_of(*layout);
    break_cartridge({data + 2, size - 2}, fields, dump);
    using namespace Gen3Import;
    Gen3Job job(RomFile::from_bytes(std::move(dump), layout->id), layout, RomCache::in_memory());
    const auto checks = layout_checks();
    const auto steps = import_steps();
    const std::size_t work = data[1] % (checks.size() + steps.size());
    if (work < checks.size()) {
        const Result result = checks[work].run(job.rom, job.layout);
        demand(result.ok || !result.message.empty());
    } else {
        steps[work - checks.size()].finish(job);
        demand(!job.failed() || !job.outcome().message.empty());
    }
    return 0;
}
