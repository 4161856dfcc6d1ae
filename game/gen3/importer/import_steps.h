#pragma once

#include <span>

#include "game/gen3/importer/gen3_job.h"
#include "game/import/job/import_report.h"
#include "game/import/job/import_run.h"

/// The import of a third-generation dump is a list of steps, then a list of manifest sections, each
/// a free function that is declared below under the source file where it stands. They look as those
/// of the second generation, whose import_steps.h shows one of each. What a check and a step both
/// read, they read with the same function.
namespace tavrel::Gen3Import {

using ImportStep = StepFor<Gen3Job>;
using ManifestSection = SectionFor<Gen3Layout::LayoutProfile>;

/// All steps in their order.
std::span<const ImportStep> import_steps();

/// The manifest after its counts, in order.
std::span<const ManifestSection> manifest_sections();

/// What stands in the manifest before its sections, and in the import's answer.
ImportCounts import_counts(); // import_counts.cpp

// creatures/creature_import.cpp
ImportStep::Long import_species, import_pics;
ImportStep::Function import_trainers, import_moves, import_types, import_matchups, import_items,
    import_abilities;
// world/world_import.cpp
ImportStep::Long import_world;

} // namespace tavrel::Gen3Import
