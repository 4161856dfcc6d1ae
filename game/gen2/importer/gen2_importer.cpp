/*
 * Ties the second-generation job, its plan and its layout lookup to the shared import machinery,
 * which does the work.
 */
#include "game/gen2/importer/gen2_importer.h"

#include "game/gen2/layout/layout_fields.h"
#include "game/gen2/layout/layouts.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

std::unique_ptr<ImportTask> Gen2Import::import_task(std::unique_ptr<Gen2Job> job, ImportPlan plan) {
    return import_by_plan(std::move(job), std::move(plan));
}

RomImporter gen2_importer(const Folders& folders, const EditionFacts& facts, AfterImport after) {
    // The checks and steps are fixed by the type of the plan, so only the follow-up action is set
    // here.
    Gen2Import::ImportPlan plan;
    plan.after = std::move(after);
    return importer_by_plan<Gen2Import::Gen2Job>(RomRegistry::GEN2, folders, facts,
                                                 Gen2Layout::for_id, std::move(plan));
}

} // namespace tavrel
