/*
 * Sets the order of the import steps and of the manifest sections, as two constant tables that are
 * handed out without copying. The order of the steps is a rule, not a matter of taste:
 * import_pics, for one, reads the species records and so stands after import_species. A new step
 * belongs after those whose results it reads.
 */
#include "game/gen2/importer/import_steps.h"

namespace tavrel::Gen2Import {
namespace {

// The function's own name becomes the name of the step: STEP(import_pics) gives
// ImportStep("import_pics", import_pics). Renaming a function therefore renames its step.
#define STEP(name) ImportStep(#name, name)

constexpr ImportStep STEPS[] = {
    STEP(import_species),
    STEP(import_pics),
    STEP(import_pic_anims),

    // Sheets. Those of screens come first, so that the general ones win where names are the same.
    STEP(import_shrink_pics),
    STEP(import_morvip_sheet),
    STEP(import_title_sheets),
    STEP(import_town_map_sheets),
    STEP(import_velldex_sheets),
    STEP(import_pc_sheets),
    STEP(import_intro_sheets),
    STEP(import_bc_intro_sheets),
    STEP(import_trade_anim_sheets),
    STEP(import_glyvane_puzzle_sheets),
    STEP(import_slots_sheets),
    STEP(import_card_flip_sheets),
    STEP(import_diploma_sheet),
    STEP(import_link_border_sheet),
    STEP(import_mystery_gift_sheet),
    STEP(import_tiles),

    STEP(import_dex_orders),
    STEP(import_moves),
    STEP(import_tmhm_moves),
    STEP(import_happiness_changes),
    STEP(import_name_input_chars),
    STEP(import_text_buffers),
    STEP(import_intro_text),
    STEP(import_items),
    STEP(import_world_trades),
    STEP(import_types),
    STEP(import_matchups),
    STEP(import_trainers),

    STEP(import_world),
    STEP(import_encounters),
    STEP(import_services),
    STEP(import_world_payloads), // both have added to them
    STEP(import_battle_anims),
    STEP(import_battle_tower),
};

// SECTION(title) gives { "title", read_title }, so the key and the name of its reader cannot drift
// apart.
#define SECTION(key) \
    { #key, read_##key }

// The sections atlases and tiles have no reader but keep their place in the order, so a reader has
// to be tested for null before it is called.
constexpr ManifestSection SECTIONS[] = {
    SECTION(bar_palettes),
    SECTION(player_palettes),
    SECTION(transition_palettes),
    SECTION(battle_grayscale_palette),
    SECTION(move_screen_palette),
    SECTION(stats_screen_palettes),
    SECTION(card_palettes),
    SECTION(mail_palettes),
    SECTION(mail_items),
    SECTION(named_items),
    SECTION(velldex_palettes),
    SECTION(pc_palette),
    SECTION(gender_screen_palette),
    SECTION(menu_text),
    SECTION(mart_text),
    SECTION(name_rater_text),
    SECTION(move_deleter_text),
    SECTION(day_care_text),
    SECTION(special_text),
    SECTION(battle_text),
    SECTION(special_text_ram),
    SECTION(other_player_link_mode),
    SECTION(copyright_string),
    SECTION(copyright_palette),
    SECTION(presents_palettes),
    SECTION(title),
    SECTION(pack),
    SECTION(town_map),
    SECTION(intro_movie),
    SECTION(bc_intro),
    SECTION(trade_anim),
    SECTION(hollick_ratings),
    SECTION(vellcenter_pc),
    SECTION(decorations),
    SECTION(mom_phone),
    SECTION(glyvane_puzzle),
    SECTION(diploma),
    SECTION(mystery_gift),
    SECTION(link_border),
    SECTION(printer_strings),
    SECTION(slots),
    SECTION(slots_text),
    SECTION(card_flip),
    SECTION(card_flip_text),
    SECTION(magnet_train),
    SECTION(glyvane_words),
    SECTION(glyvane_walls),
    SECTION(odd_eggs),
    SECTION(credits),
    SECTION(text_bg_palette),
    SECTION(battle_object_palettes),
    {"atlases", nullptr},
    SECTION(egg_pic),
    {"tiles", nullptr},
};
// Stops the build when a section is added or dropped and this number is not changed with it.
static_assert(std::size(SECTIONS) == 54);

} // namespace

std::span<const ImportStep> import_steps() {
    // The span refers to a table that lasts as long as the program, so callers may keep it.
    return STEPS;
}

std::span<const ManifestSection> manifest_sections() {
    return SECTIONS;
}

} // namespace tavrel::Gen2Import
