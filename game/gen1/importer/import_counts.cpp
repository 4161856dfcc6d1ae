/*
 * Holds the tables that say which counts an import makes and where they are shown, and hands them
 * out as one value. A count gets its long name from a kept section or from a step; the result
 * tables then map short names to the long ones.
 */
#include "game/gen1/importer/import_steps.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen1Import {
namespace {

// A third name is a key inside the species entries, so three of these counts come from the one
// species list.
constexpr KeptCount KEPT_COUNTS[] = {
    {"species_count", RomCache::SPECIES},
    {"evolution_count", RomCache::SPECIES, "evolutions"},
    {"learnset_move_count", RomCache::SPECIES, "learnset"},
    {"move_count", RomCache::MOVES},
    {"item_count", RomCache::ITEMS},
    {"type_count", RomCache::TYPES},
    {"matchup_count", RomCache::MATCHUPS},
    {"trainer_count", RomCache::TRAINERS},
};

// The names from map_count on have no row in KEPT_COUNTS, so the steps must count them.
constexpr const char* COUNTS[] = {
    "species_count",          "move_count",      "item_count",        "type_count",
    "matchup_count",          "trainer_count",   "map_count",         "tileset_count",
    "overworld_sprite_count", "encounter_count", "battle_anim_count", "audio_bank_count",
    "audio_record_count",
};

constexpr ResultCount RESULT_COUNTS[] = {
    {"species", "species_count"},
    {"moves", "move_count"},
    {"items", "item_count"},
    {"types", "type_count"},
    {"matchups", "matchup_count"},
    {"trainers", "trainer_count"},
    {"evolutions", "evolution_count"},
    {"learnset_moves", "learnset_move_count"},
    {"maps", "map_count"},
    {"tilesets", "tileset_count"},
    {"sprites", "overworld_sprite_count"},
    {"encounters", "encounter_count"},
};

/// Only a success has these.
constexpr ResultCount ANIMATION_COUNTS[] = {
    {"battle_anims", "battle_anim_count"},
    {"subanim_frames", "subanim_frames"},
    {"frame_block_sprites", "frame_block_sprites"},
};

// The names in braces are the short ones of the two tables above, plus elapsed_ms. Renaming one
// there means renaming it here.
constexpr std::string_view CLOSING_LINE =
    "{species} species, {moves} moves, {items} items, {matchups} type matchups, {trainers} trainer "
    "classes, {evolutions} evolutions, {learnset_moves} level-up moves, {maps} maps, {tilesets} "
    "tilesets, {sprites} overworld sprites, {encounters} wild encounter tables and {battle_anims} "
    "battle animations in {elapsed_ms} ms.";

} // namespace

// The values are matched by position, so their order must stay.
ImportCounts import_counts() {
    return {KEPT_COUNTS, COUNTS, RomRegistry::GEN1, RESULT_COUNTS, ANIMATION_COUNTS, CLOSING_LINE};
}

} // namespace tavrel::Gen1Import
