#pragma once

#include <span>

#include "game/gen1/importer/gen1_job.h"
#include "game/import/job/import_report.h"
#include "game/import/job/import_run.h"

/// The import of a first-generation dump is a list of steps, then a list of manifest sections, each
/// a free function that is declared below under the source file where it stands. They look as those
/// of the second generation, whose import_steps.h shows one of each. What a check and a step both
/// read, they read with the same function; readers.h has those of several topics.
namespace tavrel::Gen1Import {

using ImportStep = StepFor<Gen1Job>;
using ManifestSection = SectionFor<Gen1Layout::LayoutProfile>;

/// All steps in their order.
std::span<const ImportStep> import_steps();

/// The manifest after its counts, in order.
std::span<const ManifestSection> manifest_sections();

/// What stands in the manifest before its sections, and in the import's answer.
ImportCounts import_counts(); // import_counts.cpp

// creatures/species_import.cpp, move_import.cpp, item_import.cpp, trainer_import.cpp
ImportStep::Function import_species, import_moves, import_types, import_matchups, import_items,
    import_tmhm_moves, import_trainers;
// graphics/picture_import.cpp, sheet_import.cpp
ImportStep::Long import_pics;
ImportStep::Function import_tiles;
// world/world_import.cpp
ImportStep::Long import_world;
// sound/battle_anim_import.cpp, audio_import.cpp
ImportStep::Function import_battle_anims, import_audio;
// texts/name_import.cpp
ImportStep::Function import_intro_text, import_name_input_chars;
// screens/trade_import.cpp
ImportStep::Function import_trade_tilemaps;

// graphics/palette_import.cpp, screens/town_map_import.cpp
ManifestSection::Reader read_bar_palettes, read_town_map;
// texts/text_import.cpp, name_import.cpp, facility_import.cpp
ManifestSection::Reader read_mart_text, read_day_care_text, read_special_text,
    read_special_text_ram, read_hollick_ratings, read_intro_names, read_vending, read_prizes,
    read_special_warps;
// world/companion_import.cpp
ManifestSection::Reader read_zumbrel;
// screens/credits_import.cpp, opening_import.cpp, minigame_import.cpp, trade_import.cpp
ManifestSection::Reader read_credits, read_opening, read_slots, read_slots_text, read_diploma,
    read_surfing, read_printer_strings, read_trade_anim;

} // namespace tavrel::Gen1Import
