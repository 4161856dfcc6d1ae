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

ImportedMaps import_country_maps(std::string_view id) {
    using namespace Gen2Import;
    constexpr LayoutCheck CHECKS[] = {{"verify_world", verify_world}};
    constexpr ImportStep STEPS[] = {{"import_world", import_world},
                                    {"import_world_payloads", import_world_payloads}};
    ImportedMaps maps;
    Gen2Kit kit(id);
    for (Gen2Topic::Function* write :
         {write_moves, write_items, write_types, write_species, write_trainers, write_town_map,
          write_places, write_walkers, write_encounters, write_world_services, write_telephone,
          write_world}) {
        write(kit);
    }
    ComposedCartridge cartridge = kit.compose();
    if (!cartridge.ok) {
        static_cast<Result&>(maps) = std::move(cartridge);
        return maps;
    }
    const auto layout = std::make_shared<Gen2Layout::LayoutProfile>(kit.layout);
    const auto task = import_task(
        std::make_unique<ImportJob>(RomFile::from_bytes(std::move(cartridge.dump), std::string(id)),
                                    layout, maps.cache),
        {CHECKS, STEPS, {}});
    const Record& result = task->finish();
    if (!flag_of(result, "ok")) {
        static_cast<Result&>(maps) = Result::refusal(text_of(result, "message"));
    }
    return maps;
}

} // namespace tavrel
