#pragma once

#include <span>

#include "game/gen2/importer/gen2_job.h"
#include "game/import/job/import_report.h"
#include "game/import/job/import_run.h"

/// The import of a second-generation dump is a list of steps, then a list of manifest sections,
/// each a free function that is declared below under the source file where it stands:
///
///     void import_moves(Gen2Job& job) {
///         List moves;
///         for (int move = 1; move <= Gen2Layout::MOVE_COUNT; ++move) {
///             moves.push_back(read_move(job.rom, job.layout, move));
///             job.progress("moves", move, Gen2Layout::MOVE_COUNT);
///         }
///         job.keep(RomCache::MOVES, std::move(moves));
///     }
///
///     Value read_slots(const RomFile& rom, const LayoutProfile& layout) {
///         return Record{...};   // stands under "slots" in the manifest, also if it is empty
///     }
///
/// A step that may take longer than some 20 ms is an ImportStep::Long: it returns a LongStep, says
/// `co_await job.pause();` in its outermost loop, and ends by running out or by `co_return;`. What
/// a check and a step both read, they read with the same function.
namespace tavrel::Gen2Import {

using ImportStep = StepFor<Gen2Job>;
using ManifestSection = SectionFor<Gen2Layout::LayoutProfile>;

/// All steps in their order.
std::span<const ImportStep> import_steps();

/// The manifest after its counts, in order.
std::span<const ManifestSection> manifest_sections();

/// What stands in the manifest before its sections, and in the import's answer.
ImportCounts import_counts(); // import_counts.cpp

// The steps by topic.

// creatures/species_import.cpp
ImportStep::Function import_species, import_dex_orders, import_happiness_changes;
// screens/town_map_import.cpp
ImportStep::Function import_town_map_sheets;
// graphics/picture_import.cpp, graphics/picture_animation_import.cpp
ImportStep::Long import_pics;
ImportStep::Function import_pic_anims, import_shrink_pics;
// graphics/sheet_import.cpp
ImportStep::Function import_tiles;
// creatures/move_import.cpp, creatures/item_import.cpp
ImportStep::Function import_moves, import_tmhm_moves, import_items, import_world_trades,
    import_types, import_matchups;
// creatures/trainer_import.cpp, creatures/battle_tower_import.cpp
ImportStep::Function import_trainers, import_battle_tower;
// texts/name_import.cpp
ImportStep::Function import_name_input_chars, import_text_buffers, import_intro_text;
// screens/screen_import.cpp
ImportStep::Function import_velldex_sheets, import_pc_sheets;
// screens/movie_import.cpp
ImportStep::Function import_morvip_sheet, import_title_sheets, import_intro_sheets,
    import_bc_intro_sheets, import_trade_anim_sheets;
// screens/minigame_import.cpp
ImportStep::Function import_glyvane_puzzle_sheets, import_slots_sheets, import_card_flip_sheets;
// screens/link_import.cpp
ImportStep::Function import_diploma_sheet, import_link_border_sheet, import_mystery_gift_sheet;
// world/world_import.cpp; the payloads are written once everybody has added to them
ImportStep::Long import_world, import_world_payloads;
// the world's importers, which also count() their rows
ImportStep::Long import_services, import_battle_anims;
ImportStep::Function import_encounters;

// The manifest's sections by topic; each is stored under the key after "read_".

// screens/town_map_import.cpp
ManifestSection::Reader read_town_map;
// graphics/picture_import.cpp
ManifestSection::Reader read_egg_pic;
// graphics/palette_import.cpp
ManifestSection::Reader read_bar_palettes, read_player_palettes, read_transition_palettes,
    read_battle_grayscale_palette, read_move_screen_palette, read_stats_screen_palettes,
    read_card_palettes, read_velldex_palettes, read_pc_palette, read_gender_screen_palette,
    read_text_bg_palette, read_battle_object_palettes;
// creatures/item_import.cpp
ManifestSection::Reader read_named_items;
// texts/name_import.cpp
ManifestSection::Reader read_mail_palettes, read_mail_items;
// texts/text_import.cpp
ManifestSection::Reader read_menu_text, read_mart_text, read_name_rater_text,
    read_move_deleter_text, read_day_care_text, read_special_text, read_battle_text,
    read_special_text_ram;
// screens/screen_import.cpp
ManifestSection::Reader read_pack;
// screens/household_import.cpp
ManifestSection::Reader read_hollick_ratings, read_vellcenter_pc, read_decorations, read_mom_phone,
    read_glyvane_words, read_glyvane_walls, read_odd_eggs;
// screens/movie_import.cpp
ManifestSection::Reader read_copyright_string, read_copyright_palette, read_presents_palettes,
    read_title, read_intro_movie, read_bc_intro, read_trade_anim, read_credits;
// screens/minigame_import.cpp
ManifestSection::Reader read_glyvane_puzzle, read_slots, read_slots_text, read_card_flip,
    read_card_flip_text, read_magnet_train;
// screens/link_import.cpp
ManifestSection::Reader read_other_player_link_mode, read_diploma, read_mystery_gift,
    read_link_border, read_printer_strings;

} // namespace tavrel::Gen2Import
