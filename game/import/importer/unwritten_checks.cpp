#include "game/core/text.h"
#include "game/import/importer/layout_checks.h"

// Checks that belong to parts of the import which do not exist yet. They refuse every dump, so that
// nothing passes unseen. Whoever writes a topic's importer takes its lines out of here.

namespace tavrel::Gen2Import {

#define UNWRITTEN(name)                                                          \
    Result name(const RomFile&, const Gen2Layout::LayoutProfile&) {              \
        return Result::refusal("The check " #name " has not been written yet."); \
    }

// Species, index and town map
UNWRITTEN(verify_evos_attacks)
UNWRITTEN(verify_egg_moves)
UNWRITTEN(verify_velldex)
UNWRITTEN(verify_town_map)

// Moves, items and types
UNWRITTEN(verify_matchups)
UNWRITTEN(verify_descriptions)

// Trainers and the battle tower
UNWRITTEN(verify_trainers)
UNWRITTEN(verify_trainer_parties)
UNWRITTEN(verify_battle_tower)

// The world
UNWRITTEN(verify_world)
UNWRITTEN(verify_encounters)
UNWRITTEN(verify_services)
UNWRITTEN(verify_battle_anims)

// Sheets
UNWRITTEN(verify_font)
UNWRITTEN(verify_frames)
UNWRITTEN(verify_battle_graphics)

// Pictures
UNWRITTEN(verify_shrink_pics)

// Texts
UNWRITTEN(verify_menu_text)
UNWRITTEN(verify_mart_text)
UNWRITTEN(verify_name_rater_text)
UNWRITTEN(verify_move_deleter_text)
UNWRITTEN(verify_day_care_text)
UNWRITTEN(verify_special_text)
UNWRITTEN(verify_battle_text)

// Services
UNWRITTEN(verify_hollick_ratings)
UNWRITTEN(verify_vellcenter_pc)
UNWRITTEN(verify_decorations)
UNWRITTEN(verify_mom_phone)
UNWRITTEN(verify_glyvane_words)
UNWRITTEN(verify_glyvane_walls)
UNWRITTEN(verify_odd_eggs)
UNWRITTEN(verify_map_entry_sign)
UNWRITTEN(verify_phone_icon)
UNWRITTEN(verify_pack)
UNWRITTEN(verify_pc)

// Movies
UNWRITTEN(verify_copyright)
UNWRITTEN(verify_kestrune_presents)
UNWRITTEN(verify_title)
UNWRITTEN(verify_intro_movie)
UNWRITTEN(verify_bc_intro)
UNWRITTEN(verify_trade_anim)

// Minigames, credits and link
UNWRITTEN(verify_glyvane_puzzle)
UNWRITTEN(verify_slots)
UNWRITTEN(verify_card_flip)
UNWRITTEN(verify_magnet_train)
UNWRITTEN(verify_credits)
UNWRITTEN(verify_mystery_gift)
UNWRITTEN(verify_printer)
UNWRITTEN(verify_link_border)

} // namespace tavrel::Gen2Import
