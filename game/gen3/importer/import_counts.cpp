/*
 * Names the counts of an import, where they are taken from and the line that tells them in the
 * end.
 */
#include "game/gen3/importer/import_steps.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen3Import {
namespace {

// Where a third word stands, it names a field of the species' rows. Maps and scripts have no
// entry, so their counts are not taken from a kept section here.
constexpr KeptCount KEPT_COUNTS[] = {
    {"species_count", RomCache::SPECIES},
    {"evolution_count", RomCache::SPECIES, "evolutions"},
    {"learnset_move_count", RomCache::SPECIES, "learnset"},
    {"move_count", RomCache::MOVES},
    {"type_count", RomCache::TYPES},
    {"matchup_count", RomCache::MATCHUPS},
    {"item_count", RomCache::ITEMS},
    {"ability_count", RomCache::ABILITIES},
    {"trainer_count", RomCache::TRAINERS},
};

constexpr const char* COUNTS[] = {
    "species_count",     "move_count", "type_count",
    "matchup_count",     "item_count", "ability_count",
    "trainer_count",     "map_count",  "script_instruction_count",
    "script_text_count",
};

// On the left the name in the answer, on the right the count that it takes.
constexpr ResultCount RESULT_COUNTS[] = {
    {"species", "species_count"},
    {"moves", "move_count"},
    {"types", "type_count"},
    {"matchups", "matchup_count"},
    {"items", "item_count"},
    {"abilities", "ability_count"},
    {"trainers", "trainer_count"},
    {"maps", "map_count"},
    {"script_instructions", "script_instruction_count"},
    {"script_texts", "script_text_count"},
    {"evolutions", "evolution_count"},
    {"learnset_moves", "learnset_move_count"},
};

// Each name in braces is a left-hand name of RESULT_COUNTS, except elapsed_ms; a name changed
// there must change here too. Types are counted but not told.
constexpr std::string_view CLOSING_LINE =
    "{species} species, {moves} moves, {matchups} type matchups, {items} items, {abilities} "
    "abilities, {trainers} trainers, {maps} map headers, {script_instructions} script "
    "instructions, {script_texts} script texts, {evolutions} evolutions and {learnset_moves} "
    "level-up moves in {elapsed_ms} ms.";

} // namespace

ImportCounts import_counts() {
    return {KEPT_COUNTS, COUNTS, RomRegistry::GEN3, {}, RESULT_COUNTS, CLOSING_LINE};
}

} // namespace tavrel::Gen3Import
