#include "cartridge_kit/imported_cartridge.h"

#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/import/importer/gen2_importer.h"
#include "game/import/layout/layouts.h"
#include "game/rom/edition_facts.h"

namespace tavrel {

namespace {

void demand(const Result& result, std::string_view id) {
    if (!result.ok) {
        std::fprintf(stderr, "The kit's cartridge %s: %s\n", std::string(id).c_str(),
                     result.message.c_str());
        std::exit(1);
    }
}

RomCache import(std::string_view id) {
    ComposedCartridge cartridge = compose_gen2(id);
    demand(cartridge, id);
    EditionFacts facts;
    facts.add(id, cartridge.facts);
    const Gen2Layout::LayoutResult layout = Gen2Layout::for_id(id, facts);
    demand(layout, id);

    const RomCache cache = RomCache::in_memory();
    auto job = std::make_unique<Gen2Import::ImportJob>(
        RomFile::from_bytes(std::move(cartridge.dump), std::string(id)), layout.profile, cache);
    const auto task = Gen2Import::import_task(std::move(job));
    const Record& result = task->finish();
    if (!flag_of(result, "ok")) {
        demand(Result::refusal(text_of(result, "message")), id);
    }
    return cache;
}

} // namespace

const RomCache& imported_cartridge(std::string_view id) {
    static std::map<std::string, RomCache, std::less<>> imported;
    const auto known = imported.find(id);
    return known != imported.end() ? known->second : imported.emplace(id, import(id)).first->second;
}

} // namespace tavrel
