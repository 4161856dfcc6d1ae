#pragma once

#include <memory>

#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/import/job/import_plan.h"
#include "game/rom/rom_import.h"

namespace tavrel {

class EditionFacts;
struct Folders;

/// How dumps of the second generation are imported, for RomImport. Folders and facts must live on.
///
/// An import verifies the dump, clears the cache that an earlier import of the same dump has left,
/// runs its steps and writes the manifest last. A dump that is refused costs nothing; an import
/// that fails later leaves no cache.
RomImporter gen2_importer(const Folders& folders, const EditionFacts& facts,
                          AfterImport after = {});

namespace Gen2Import {

using ImportPlan = ImportPlanOf<layout_checks, import_steps, manifest_sections, import_counts>;

std::unique_ptr<ImportTask> import_task(std::unique_ptr<Gen2Job> job, ImportPlan plan = {});

} // namespace Gen2Import

} // namespace tavrel
