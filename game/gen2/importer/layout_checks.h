#pragma once

#include <span>

#include "game/gen2/importer/gen2_job.h"
#include "game/import/job/import_run.h"

namespace tavrel {

/// The import of a second-generation dump. This part of it checks before anything is decoded.
namespace Gen2Import {

using LayoutCheck = CheckFor<Gen2Layout::LayoutProfile>;

/// Everything that the import will decode, in the order in which it is checked.
std::span<const LayoutCheck> layout_checks();

/// A check within an import, which keeps what has been read for the steps.
LongStep begin_check(const LayoutCheck& check, Gen2Job& job, Result& result);

// The checks by topic; those of a topic stand in the source file named above them.

// creatures/species_checks.cpp
LayoutCheck::Function verify_species_names, verify_base_stats, verify_evos_attacks,
    verify_egg_moves, verify_velldex;
// screens/town_map_checks.cpp
LayoutCheck::Function verify_town_map;
// creatures/move_checks.cpp
LayoutCheck::Function verify_move_names, verify_move_data, verify_item_names, verify_item_metadata,
    verify_world_trades, verify_type_names, verify_matchups, verify_descriptions;
// creatures/trainer_checks.cpp
LayoutCheck::Function verify_trainers, verify_trainer_parties, verify_trainer_attributes,
    verify_trainer_dvs, verify_trainer_encounter_music;
// creatures/battle_tower_checks.cpp
LayoutCheck::Function verify_battle_tower;
// world/world_import.cpp
LayoutCheck::Function verify_world;
LongStep check_world(Gen2Job& job, Result& result);
// world/encounter_import.cpp, service_import.cpp, battle_anim_import.cpp
LayoutCheck::Function verify_encounters, verify_services, verify_battle_anims;
// graphics/sheet_checks.cpp
LayoutCheck::Function verify_font, verify_frames, verify_battle_graphics;
// graphics/picture_checks.cpp
LayoutCheck::Function verify_shrink_pics;
// graphics/palette_checks.cpp
LayoutCheck::Function verify_palettes, verify_gender_screen, verify_text_bg_palette;
// texts/text_checks.cpp
LayoutCheck::Function verify_menu_text, verify_mart_text, verify_name_rater_text,
    verify_move_deleter_text, verify_day_care_text, verify_special_text, verify_battle_text;
// texts/name_checks.cpp
LayoutCheck::Function verify_name_input_chars, verify_mail, verify_intro_text,
    verify_string_buffer_pointers;
// screens/household_checks.cpp
LayoutCheck::Function verify_hollick_ratings, verify_vellcenter_pc, verify_decorations,
    verify_mom_phone, verify_glyvane_words, verify_glyvane_walls, verify_odd_eggs;
// screens/screen_checks.cpp
LayoutCheck::Function verify_map_entry_sign, verify_phone_icon, verify_pack, verify_pc;
// screens/opening_checks.cpp
LayoutCheck::Function verify_copyright, verify_kestrune_presents, verify_title;
// screens/movie_checks.cpp
LayoutCheck::Function verify_intro_movie, verify_bc_intro, verify_trade_anim, verify_credits;
// screens/minigame_checks.cpp
LayoutCheck::Function verify_glyvane_puzzle, verify_slots, verify_card_flip, verify_magnet_train;
// screens/link_checks.cpp
LayoutCheck::Function verify_mystery_gift, verify_printer, verify_link_border;

} // namespace Gen2Import
} // namespace tavrel
