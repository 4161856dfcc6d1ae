/*
 * Builds the importer for RomRegistry::GEN1 from a plan that carries the caller's follow-up, with
 * layouts found through Gen1Layout::for_id; import_task hands a finished job and its plan on to
 * import_by_plan.
 */
#include "game/gen1/importer/gen1_importer.h"

#include "game/gen1/layout/layout_fields.h"
#include "game/gen1/layout/layouts.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

std::unique_ptr<ImportTask> Gen1Import::import_task(std::unique_ptr<Gen1Job> job, ImportPlan plan) {
    return import_by_plan(std::move(job), std::move(plan));
}

RomImporter gen1_importer(const Folders& folders, const EditionFacts& facts, AfterImport after) {
    Gen1Import::ImportPlan plan;
    plan.after = std::move(after);
    return importer_by_plan<Gen1Import::Gen1Job>(RomRegistry::GEN1, folders, facts,
                                                 Gen1Layout::for_id, std::move(plan));
}

} // namespace tavrel
