#pragma once

#include <span>

#include "game/gen3/importer/gen3_job.h"
#include "game/import/job/import_run.h"

/// The import of a third-generation dump. This part of it checks before anything is decoded.
namespace tavrel::Gen3Import {

using LayoutCheck = CheckFor<Gen3Layout::LayoutProfile>;

/// All checks in their order.
std::span<const LayoutCheck> layout_checks();

/// A check within an import, which keeps what has been read for the steps.
LongStep begin_check(const LayoutCheck& check, Gen3Job& job, Result& result);

// creatures/creature_checks.cpp
LayoutCheck::Function verify_header, verify_species_names, verify_species_info, verify_dex_numbers,
    verify_moves, verify_type_names, verify_matchups, verify_learnsets, verify_evolutions,
    verify_items, verify_abilities, verify_dex_entries, verify_trainers;

// world/world_import.cpp
LayoutCheck::Function verify_world;
LongStep check_world(Gen3Job& job, Result& result);

} // namespace tavrel::Gen3Import
