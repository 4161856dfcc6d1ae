/*
 * Names the numbers that an import keeps and reports, in constant tables that are handed out as
 * one value. Nothing is counted here. The tables are tied together by their strings: the
 * right-hand names of the result rows are found in the list of counts, and the left-hand names are
 * the ones that the closing line has in braces. A name changed in one table therefore has to be
 * changed in the others too.
 */
#include "game/gen2/importer/import_steps.h"

namespace tavrel::Gen2Import {
namespace {

// Two fields name a count and the kept table it belongs to; a third names a list inside the
// records of that table. That is why trainer_count is about trainer classes and
// trainer_party_count about the trainers in them.
constexpr KeptCount KEPT_COUNTS[] = {
    {"species_count", RomCache::SPECIES},
    {"evolution_count", RomCache::SPECIES, "evolutions"},
    {"learnset_move_count", RomCache::SPECIES, "learnset"},
    {"egg_move_count", RomCache::SPECIES, "egg_moves"},
    {"trainer_count", RomCache::TRAINERS},
    {"trainer_party_count", RomCache::TRAINERS, "trainers"},
    {"move_count", RomCache::MOVES},
    {"item_count", RomCache::ITEMS},
    {"world_trade_count", RomCache::WORLD_TRADES},
    {"type_count", RomCache::TYPES},
    {"matchup_count", RomCache::MATCHUPS},
};

// Has every name of KEPT_COUNTS and many for which no kept table is given here, such as
// world_map_count; those numbers have to come from elsewhere in the import.
constexpr const char* COUNTS[] = {
    "species_count",
    "evolution_count",
    "learnset_move_count",
    "egg_move_count",
    "move_count",
    "item_count",
    "world_trade_count",
    "type_count",
    "matchup_count",
    "trainer_count",
    "trainer_party_count",
    "world_map_count",
    "world_tileset_count",
    "world_grass_encounter_count",
    "world_water_encounter_count",
    "world_swarm_grass_encounter_count",
    "world_swarm_water_encounter_count",
    "world_fishing_group_count",
    "world_roam_map_count",
    "world_tree_map_count",
    "world_rock_map_count",
    "world_treemon_set_count",
    "world_bug_contest_mon_count",
    "world_bug_contestant_count",
    "overworld_sprite_count",
    "overworld_effect_count",
    "world_menu_count",
    "world_mart_count",
    "world_phone_contact_count",
    "world_special_phone_call_count",
    "world_phone_script_count",
    "world_music_count",
    "world_sfx_count",
    "battle_anim_script_count",
    "battle_anim_object_count",
    "battle_anim_frameset_count",
    "battle_anim_oam_set_count",
    "battle_anim_gfx.sheets",
    "battle_anim_gfx.tiles",
};

// Gives a count the name it has in the result: learnset_move_count is reported as learnset_moves.
// A few, such as types, are in the result but not in the closing line.
constexpr ResultCount RESULT_COUNTS[] = {
    {"species", "species_count"},
    {"moves", "move_count"},
    {"items", "item_count"},
    {"types", "type_count"},
    {"matchups", "matchup_count"},
    {"trainers", "trainer_count"},
    {"trainer_party_count", "trainer_party_count"},
    {"evolutions", "evolution_count"},
    {"learnset_moves", "learnset_move_count"},
    {"egg_moves", "egg_move_count"},
    {"maps", "world_map_count"},
    {"tilesets", "world_tileset_count"},
    {"overworld_sprites", "overworld_sprite_count"},
    {"menus", "world_menu_count"},
    {"marts", "world_mart_count"},
    {"phone_contacts", "world_phone_contact_count"},
    {"special_phone_calls", "world_special_phone_call_count"},
    {"phone_scripts", "world_phone_script_count"},
    {"music", "world_music_count"},
    {"sfx", "world_sfx_count"},
    {"battle_anims", "battle_anim_script_count"},
    {"battle_anim_gfx_tiles", "battle_anim_gfx.tiles"},
};

/// Only a success has these.
constexpr ResultCount ENCOUNTER_COUNTS[] = {
    {"grass_encounters", "world_grass_encounter_count"},
    {"water_encounters", "world_water_encounter_count"},
    {"swarm_grass_encounters", "world_swarm_grass_encounter_count"},
    {"swarm_water_encounters", "world_swarm_water_encounter_count"},
    {"fishing_groups", "world_fishing_group_count"},
    {"roam_maps", "world_roam_map_count"},
    {"tree_maps", "world_tree_map_count"},
    {"rock_maps", "world_rock_map_count"},
    {"treemon_sets", "world_treemon_set_count"},
    {"bug_contest_mons", "world_bug_contest_mon_count"},
    {"bug_contestants", "world_bug_contestant_count"},
};

// Each name in braces is the left-hand name of a row in one of the two tables above, except
// elapsed_ms, which is in neither. As it uses encounter counts, the line suits only an import that
// succeeded.
constexpr std::string_view CLOSING_LINE =
    "Imported {species} species, {moves} moves, {items} items, {matchups} type matchups, "
    "{trainers} trainer classes carrying {trainer_party_count} trainers, {maps} maps, {tilesets} "
    "tilesets, {grass_encounters} grass encounter maps, {water_encounters} water encounter maps, "
    "{swarm_grass_encounters} swarm grass maps, {swarm_water_encounters} swarm water maps, "
    "{fishing_groups} fishing groups, {roam_maps} roaming maps, {tree_maps} headbutt tree maps and "
    "{overworld_sprites} overworld sprites, {menus} menus, {marts} marts, {phone_contacts} phone "
    "contacts, {phone_scripts} phone script resources, {music} music tracks and {sfx} sound "
    "effects, {battle_anims} battle animations over {battle_anim_gfx_tiles} graphics tiles, "
    "{evolutions} evolutions, {learnset_moves} level-up moves and {egg_moves} egg moves in "
    "{elapsed_ms} ms.";

} // namespace

ImportCounts import_counts() {
    // The tables last as long as the program, so references to them stay valid after the return.
    return {KEPT_COUNTS, COUNTS, 0, RESULT_COUNTS, ENCOUNTER_COUNTS, CLOSING_LINE};
}

} // namespace tavrel::Gen2Import
