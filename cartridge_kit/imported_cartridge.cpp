/*
 * Brings a composed cartridge through the same importers that read a dump, so that others can work
 * with the finished cache. The generation of the id chooses how the cartridge is composed and
 * which job, plan and layout import it; import_planned() holds the steps that all three share.
 * Failures travel as a Result from composing through the layout to the import, and only
 * imported_cartridge() ends the program over one. That function also keeps its caches, while the
 * others compose and import anew on each call.
 */
#include "cartridge_kit/imported_cartridge.h"

#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>

#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/gen2/gen2_kit.h"
#include "cartridge_kit/gen3/gen3_kit.h"
#include "game/gen1/importer/gen1_importer.h"
#include "game/gen1/layout/layouts.h"
#include "game/gen2/importer/gen2_importer.h"
#include "game/gen2/layout/layouts.h"
#include "game/gen3/importer/gen3_importer.h"
#include "game/gen3/layout/layouts.h"
#include "game/rom/edition_facts.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// Copies only the Result part, so the message and its detail survive while the cache stays the
// empty one it was made with.
ImportedCountry failed(const Result& why) {
    ImportedCountry imported;
    static_cast<Result&>(imported) = why;
    return imported;
}

/// Imports what the plan says of a cartridge. `layout_for` is its generation's
/// Layout::for_id().
template <typename Job, typename Plan, typename LayoutResult>
ImportedCountry import_planned(std::string_view id, ComposedCartridge cartridge, Plan plan,
                               LayoutResult (*layout_for)(std::string_view, const EditionFacts&)) {
    if (!cartridge.ok) {
        return failed(cartridge);
    }
    EditionFacts facts;
    // The layout is looked up through the facts that were composed along with the dump, so they
    // have to be added under this id before layout_for() is asked.
    facts.add(id, cartridge.facts);
    const LayoutResult layout = layout_for(id, facts);
    if (!layout.ok) {
        return failed(layout);
    }
    ImportedCountry imported;
    // The dump is moved into the job, so the cartridge has none from here on. The job writes to
    // the cache of `imported`, which therefore has to exist before the task and outlive it.
    const auto task = import_task(
        std::make_unique<Job>(RomFile::from_bytes(std::move(cartridge.dump), std::string(id)),
                              layout.profile, imported.cache),
        std::move(plan));
    // Runs the import to its end. The record it gives back belongs to the task, so it is read
    // while the task is still there.
    const Record& result = task->finish();
    return flag_of(result, "ok") ? imported : failed(Result::refusal(text_of(result, "message")));
}

ImportedCountry import_gen1(std::string_view id, ComposedCartridge cartridge) {
    return import_planned<Gen1Import::Gen1Job>(id, std::move(cartridge), Gen1Import::ImportPlan(),
                                               Gen1Layout::for_id);
}

ImportedCountry import_gen2(std::string_view id, ComposedCartridge cartridge) {
    return import_planned<Gen2Import::Gen2Job>(id, std::move(cartridge), Gen2Import::ImportPlan(),
                                               Gen2Layout::for_id);
}

ImportedCountry import_all(std::string_view id) {
    ComposedCartridge cartridge = compose_cartridge(id);
    switch (RomRegistry::generation_for(id)) {
        case RomRegistry::GEN1:
            return import_gen1(id, std::move(cartridge));
        case RomRegistry::GEN2:
            return import_gen2(id, std::move(cartridge));
        default:
            // The third generation needs no function of its own, since nothing else here imports
            // one.
            return import_planned<Gen3Import::Gen3Job>(
                id, std::move(cartridge), Gen3Import::ImportPlan(), Gen3Layout::for_id);
    }
}

} // namespace

ComposedCartridge compose_cartridge(std::string_view id) {
    // Asked before any kit starts, so that a missing folder gives one clear message instead of a
    // complaint for every file in it.
    if (const Result found = KitCartridge::find_country(); !found) {
        ComposedCartridge missing;
        static_cast<Result&>(missing) = found;
        return missing;
    }
    switch (RomRegistry::generation_for(id)) {
        case RomRegistry::GEN1:
            return compose_gen1(id);
        case RomRegistry::GEN2:
            return compose_gen2(id);
        default:
            return compose_gen3(id);
    }
}

const RomCache& imported_cartridge(std::string_view id) {
    // Lives as long as the program. A std::map leaves its elements where they are when others are
    // added, so references handed out earlier stay valid.
    static std::map<std::string, RomCache, std::less<>> caches;
    const auto known = caches.find(id);
    if (known != caches.end()) {
        return known->second;
    }
    const ImportedCountry imported = import_all(id);
    if (!imported) {
        std::fprintf(stderr, "The kit's cartridge %s: %s%s\n", std::string(id).c_str(),
                     imported.message.c_str(), imported.detail.c_str());
        // Callers get a reference and no Result, so there is nothing sensible to give back after a
        // failure. The message on stderr holds both the reason and its detail.
        std::exit(1);
    }
    return caches.emplace(id, imported.cache).first->second;
}

// Expects an id of the first or second generation, since it decides only between these two. It
// goes straight to their kits, because compose_cartridge() takes no annex.
ImportedCountry import_with_annex(std::string_view id, const std::string& annex) {
    return RomRegistry::generation_for(id) == RomRegistry::GEN1
               ? import_gen1(id, compose_gen1(id, annex))
               : import_gen2(id, compose_gen2(id, annex));
}

ImportedCountry import_country_maps(std::string_view id) {
    using namespace Gen2Import;
    static constexpr LayoutCheck CHECKS[] = {{"verify_world", verify_world}};
    static constexpr ImportStep STEPS[] = {{"import_world", import_world},
                                           {"import_world_payloads", import_world_payloads}};
    // A plan with one check and two steps replaces the full one. The world comes before its
    // payloads, in the order of STEPS.
    return import_planned<Gen2Job>(id, compose_cartridge(id), ImportPlan{CHECKS, STEPS, {}},
                                   Gen2Layout::for_id);
}

} // namespace tavrel
