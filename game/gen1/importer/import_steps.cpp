/*
 * Lists the import steps and the manifest sections in the order they are handed out. Each entry
 * pairs a name with a function, and the two accessors give views of these constant tables.
 */
#include "game/gen1/importer/import_steps.h"

namespace tavrel::Gen1Import {
namespace {

// The text is made from the function's own name, so renaming a step also renames its entry.
#define STEP(name) ImportStep(#name, name)

// import_species must stay ahead of import_pics, which takes the kept species and adds to them.
constexpr ImportStep STEPS[] = {
    STEP(import_species),        STEP(import_moves),
    STEP(import_types),          STEP(import_matchups),
    STEP(import_items),          STEP(import_tmhm_moves),
    STEP(import_trainers),       STEP(import_pics),
    STEP(import_tiles),          STEP(import_world),
    STEP(import_battle_anims),   STEP(import_audio),
    STEP(import_intro_text),     STEP(import_name_input_chars),
    STEP(import_trade_tilemaps),
};

// The key is glued to read_, so slots becomes the entry "slots" with read_slots.
#define SECTION(key) \
    { #key, read_##key }
#define WHOLE_SECTION(key) \
    { #key, read_##key, true }

constexpr ManifestSection SECTIONS[] = {
    {"atlases", nullptr},
    {"tiles", nullptr},
    SECTION(bar_palettes),
    WHOLE_SECTION(mart_text),
    WHOLE_SECTION(day_care_text),
    WHOLE_SECTION(special_text),
    SECTION(special_text_ram),
    SECTION(hollick_ratings),
    SECTION(credits),
    SECTION(opening),
    SECTION(slots),
    SECTION(diploma),
    WHOLE_SECTION(slots_text),
    WHOLE_SECTION(vending),
    WHOLE_SECTION(prizes),
    SECTION(town_map),
    SECTION(special_warps),
    SECTION(intro_names),
    SECTION(zumbrel),
    SECTION(trade_anim),
    SECTION(surfing),
    SECTION(printer_strings),
};

} // namespace

std::span<const ImportStep> import_steps() {
    return STEPS;
}

std::span<const ManifestSection> manifest_sections() {
    return SECTIONS;
}

} // namespace tavrel::Gen1Import
