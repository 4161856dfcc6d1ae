#pragma once

#include <span>

#include "game/gen1/importer/gen1_job.h"
#include "game/import/job/import_run.h"

namespace tavrel {

/// The import of a first-generation dump. This part of it checks before anything is decoded.
namespace Gen1Import {

using LayoutCheck = CheckFor<Gen1Layout::LayoutProfile>;

/// All checks in their order.
std::span<const LayoutCheck> layout_checks();

/// A check within an import, which keeps what has been read for the steps.
LongStep begin_check(const LayoutCheck& check, Gen1Job& job, Result& result);

// creatures/creature_checks.cpp
LayoutCheck::Function verify_species_names, verify_base_stats, verify_move_names, verify_move_data,
    verify_type_names, verify_type_effects, verify_item_names, verify_item_attributes,
    verify_tmhm_moves, verify_dex_order, verify_dex_entries, verify_palettes, verify_wild_constants,
    verify_pic_pointers;
// creatures/trainer_checks.cpp
LayoutCheck::Function verify_trainer_names, verify_trainer_parties, verify_trainer_ai,
    verify_trainer_music;
// graphics/graphics_checks.cpp
LayoutCheck::Function verify_font, verify_text_box, verify_battle_tiles, verify_battle_anims;
// texts/text_checks.cpp
LayoutCheck::Function verify_facility_text, verify_dex_ratings, verify_intro;
// screens/screen_checks.cpp
LayoutCheck::Function verify_credits, verify_opening, verify_surfing, verify_slots;
// screens/field_checks.cpp
LayoutCheck::Function verify_overworld_coords, verify_field_moves, verify_gym_gates;
// world/companion_import.cpp
LayoutCheck::Function verify_walks_to_nurse;

// world/world_import.cpp
LayoutCheck::Function verify_world;
LongStep check_world(Gen1Job& job, Result& result);

} // namespace Gen1Import
} // namespace tavrel
