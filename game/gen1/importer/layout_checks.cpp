/*
 * Lists the checks of a layout in order and starts one of them within an import. The world check
 * is the exception: it gets the job itself, while the others see just the dump, the layout and the
 * result.
 */
#include "game/gen1/importer/layout_checks.h"

namespace tavrel::Gen1Import {
namespace {

// The function's name doubles as the text of the entry, so the two cannot drift apart.
#define CHECK(name) \
    { #name, name }

constexpr LayoutCheck CHECKS[] = {
    CHECK(verify_species_names),
    CHECK(verify_base_stats),
    CHECK(verify_move_names),
    CHECK(verify_move_data),
    CHECK(verify_type_names),
    CHECK(verify_type_effects),
    CHECK(verify_item_names),
    CHECK(verify_item_attributes),
    CHECK(verify_tmhm_moves),
    CHECK(verify_dex_order),
    CHECK(verify_dex_entries),
    CHECK(verify_trainer_names),
    CHECK(verify_trainer_parties),
    CHECK(verify_trainer_ai),
    CHECK(verify_trainer_music),
    CHECK(verify_palettes),
    CHECK(verify_wild_constants),
    CHECK(verify_pic_pointers),
    CHECK(verify_font),
    CHECK(verify_text_box),
    CHECK(verify_battle_tiles),
    CHECK(verify_battle_anims),
    CHECK(verify_facility_text),
    CHECK(verify_dex_ratings),
    CHECK(verify_credits),
    CHECK(verify_opening),
    CHECK(verify_surfing),
    CHECK(verify_slots),
    CHECK(verify_overworld_coords),
    CHECK(verify_field_moves),
    CHECK(verify_intro),
    CHECK(verify_world),
    CHECK(verify_gym_gates),
    CHECK(verify_walks_to_nurse),
};

} // namespace

std::span<const LayoutCheck> layout_checks() {
    return CHECKS;
}

LongStep begin_check(const LayoutCheck& check, Gen1Job& job, Result& result) {
    // The world check is recognized by its function and swapped for check_world, which can keep
    // what it reads in the job. A replacement for verify_world in the table must be named here
    // too, or it would run without the job.
    return check.run == verify_world ? check_world(job, result)
                                     : check.begin(job.rom, job.layout, result);
}

} // namespace tavrel::Gen1Import
