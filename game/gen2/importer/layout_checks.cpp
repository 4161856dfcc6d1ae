/*
 * Holds the fixed table of layout checks and hands it out as a span, so the order of the entries
 * is the order in which the import checks a dump. An entry pairs a check function with its own
 * name. Within an import, begin_check starts a single entry and writes its verdict to the caller's
 * Result; the world check is the one entry that takes a different route there.
 */
#include "game/gen2/importer/layout_checks.h"

namespace tavrel::Gen2Import {
namespace {

// Takes the name from the function's own identifier, so a renamed check cannot keep an old label.
#define CHECK(name) \
    { #name, name }

constexpr LayoutCheck CHECKS[] = {
    CHECK(verify_species_names),
    CHECK(verify_base_stats),
    CHECK(verify_palettes),
    CHECK(verify_move_names),
    CHECK(verify_move_data),
    CHECK(verify_item_names),
    CHECK(verify_item_metadata),
    CHECK(verify_world_trades),
    CHECK(verify_type_names),
    CHECK(verify_matchups),
    CHECK(verify_evos_attacks),
    CHECK(verify_egg_moves),
    CHECK(verify_velldex),
    CHECK(verify_font),
    CHECK(verify_frames),
    CHECK(verify_battle_graphics),
    CHECK(verify_trainers),
    CHECK(verify_trainer_parties),
    CHECK(verify_trainer_attributes),
    CHECK(verify_trainer_dvs),
    CHECK(verify_trainer_encounter_music),
    CHECK(verify_world),
    CHECK(verify_encounters),
    CHECK(verify_services),
    CHECK(verify_battle_anims),
    CHECK(verify_name_input_chars),
    CHECK(verify_mail),
    CHECK(verify_mystery_gift),
    CHECK(verify_battle_tower),
    CHECK(verify_intro_text),
    CHECK(verify_string_buffer_pointers),
    CHECK(verify_gender_screen),
    CHECK(verify_text_bg_palette),
    CHECK(verify_shrink_pics),
    CHECK(verify_copyright),
    CHECK(verify_kestrune_presents),
    CHECK(verify_title),
    CHECK(verify_town_map),
    CHECK(verify_hollick_ratings),
    CHECK(verify_vellcenter_pc),
    CHECK(verify_decorations),
    CHECK(verify_mom_phone),
    CHECK(verify_glyvane_words),
    CHECK(verify_glyvane_walls),
    CHECK(verify_odd_eggs),
    CHECK(verify_intro_movie),
    CHECK(verify_bc_intro),
    CHECK(verify_glyvane_puzzle),
    CHECK(verify_slots),
    CHECK(verify_printer),
    CHECK(verify_link_border),
    CHECK(verify_trade_anim),
    CHECK(verify_card_flip),
    CHECK(verify_magnet_train),
    CHECK(verify_credits),
    CHECK(verify_menu_text),
    CHECK(verify_mart_text),
    CHECK(verify_name_rater_text),
    CHECK(verify_move_deleter_text),
    CHECK(verify_day_care_text),
    CHECK(verify_special_text),
    CHECK(verify_battle_text),
    CHECK(verify_map_entry_sign),
    CHECK(verify_phone_icon),
    CHECK(verify_pack),
    CHECK(verify_pc),
    CHECK(verify_descriptions),
};
// A check that is added or dropped must change this number too, so the list cannot shrink
// unnoticed.
static_assert(std::size(CHECKS) == 67);

} // namespace

std::span<const LayoutCheck> layout_checks() {
    return CHECKS;
}

// Recognises the world check by its function pointer. check_world gets the whole job and can keep
// in it what it reads; the other checks see only the cartridge and the layout.
LongStep begin_check(const LayoutCheck& check, Gen2Job& job, Result& result) {
    return check.run == verify_world ? check_world(job, result)
                                     : check.begin(job.rom, job.layout, result);
}

} // namespace tavrel::Gen2Import
