#include "cartridge_kit/imported_cartridge.h"

#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/gen2/importer/gen2_importer.h"
#include "game/gen2/layout/layouts.h"
#include "game/rom/edition_facts.h"

namespace tavrel {

namespace {

/// Composes a cartridge and imports what the plan says.
ImportedCountry import(std::string_view id, Gen2Import::ImportPlan plan) {
    const auto failed = [](const Result& why) {
        ImportedCountry imported;
        static_cast<Result&>(imported) = why;
        return imported;
    };
    ComposedCartridge cartridge = compose_gen2(id);
    if (!cartridge.ok) {
        return failed(cartridge);
    }
    EditionFacts facts;
    facts.add(id, cartridge.facts);
    const Gen2Layout::LayoutResult layout = Gen2Layout::for_id(id, facts);
    if (!layout.ok) {
        return failed(layout);
    }
    ImportedCountry imported;
    const auto task =
        Gen2Import::import_task(std::make_unique<Gen2Import::Gen2Job>(
                                    RomFile::from_bytes(std::move(cartridge.dump), std::string(id)),
                                    layout.profile, imported.cache),
                                std::move(plan));
    const Record& result = task->finish();
    return flag_of(result, "ok") ? imported : failed(Result::refusal(text_of(result, "message")));
}

} // namespace

const RomCache& imported_cartridge(std::string_view id) {
    static std::map<std::string, RomCache, std::less<>> caches;
    const auto known = caches.find(id);
    if (known != caches.end()) {
        return known->second;
    }
    const ImportedCountry imported = import(id, {});
    if (!imported) {
        std::fprintf(stderr, "The kit's cartridge %s: %s%s\n", std::string(id).c_str(),
                     imported.message.c_str(), imported.detail.c_str());
        std::exit(1);
    }
    return caches.emplace(id, imported.cache).first->second;
}

ImportedCountry import_country_maps(std::string_view id) {
    using namespace Gen2Import;
    static constexpr LayoutCheck CHECKS[] = {{"verify_world", verify_world}};
    static constexpr ImportStep STEPS[] = {{"import_world", import_world},
                                           {"import_world_payloads", import_world_payloads}};
    return import(id, {CHECKS, STEPS, {}});
}

} // namespace tavrel
