/*
 * Turns what an import has counted and kept into its manifest and its answer. count_kept adds the
 * counts of the kept sections to those already in the job, and make_manifest then copies the
 * counts out, so it has to run after count_kept. The two result functions translate the same
 * counts into short names through the tables below. A key is therefore spelled alike where it is
 * counted, in COUNTS and in the result tables.
 */
#include "game/gen2/importer/manifest.h"

#include "game/gen2/importer/import_steps.h"
#include "game/import/job/import_report.h"

namespace tavrel::Gen2Import {
namespace {

/// The counts of the manifest, in its order.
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
};

// These two stand together in one record.
constexpr const char* ANIM_SHEETS = "battle_anim_gfx_sheets";
constexpr const char* ANIM_TILES = "battle_anim_gfx_tiles";

// Each pair gives the short name in the answer, then the key among the job's counts: "maps" is
// filled from "world_map_count". Some counts stand in the manifest alone, such as
// "world_trade_count" and "overworld_effect_count".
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
    {"battle_anim_gfx_tiles", ANIM_TILES},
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

// The words in braces are short names from the two tables above, except elapsed_ms, which
// success_result passes along. Renaming an entry there means renaming it here.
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

// Needs the sections named here to be kept already, so it belongs after the steps that keep them.
void count_kept(Gen2Job& job) {
    const List& species = job.kept(RomCache::SPECIES);
    const List& trainers = job.kept(RomCache::TRAINERS);
    job.count("species_count", static_cast<std::int64_t>(species.size()));
    // Evolutions, level-up moves and egg moves have no section of their own; they are counted
    // inside the species rows, as the trainer parties are inside the trainer rows.
    job.count("evolution_count", count_in(species, "evolutions"));
    job.count("learnset_move_count", count_in(species, "learnset"));
    job.count("egg_move_count", count_in(species, "egg_moves"));
    job.count("trainer_count", static_cast<std::int64_t>(trainers.size()));
    job.count("trainer_party_count", count_in(trainers, "trainers"));
    // For these sections one kept row is one thing counted. Only the first entry spells out
    // std::pair: it fixes the element type of the list, and the braced entries after it convert to
    // that type.
    for (const auto& [key, section] : {std::pair("move_count", RomCache::MOVES),
                                       {"item_count", RomCache::ITEMS},
                                       {"world_trade_count", RomCache::WORLD_TRADES},
                                       {"type_count", RomCache::TYPES},
                                       {"matchup_count", RomCache::MATCHUPS}}) {
        job.count(key, static_cast<std::int64_t>(job.kept(section).size()));
    }
}

// Builds the record strictly from front to back, since the order of insertion is the order
// promised for the manifest.
Record make_manifest(const Gen2Job& job, std::span<const ManifestSection> sections) {
    Record manifest{{"format_version", RomCache::FORMAT_VERSION},
                    {"game_id", job.rom.id()},
                    {"sha1", job.rom.sha1()}};
    // Follows COUNTS and not the order in which the steps happened to count. A count whose key is
    // not in that list does not reach the manifest from this loop.
    for (const char* key : COUNTS) {
        manifest[key] = int_of(job.counts(), key);
    }
    // These two counts are nested in a record of their own and are left out of COUNTS, so they do
    // not appear a second time as flat keys.
    manifest["battle_anim_gfx"] = Record{{"sheets", int_of(job.counts(), ANIM_SHEETS)},
                                         {"tiles", int_of(job.counts(), ANIM_TILES)}};
    add_sections(manifest, job, sections);
    // Set after the sections have been added, so the mark is the last thing to enter the record.
    manifest["complete"] = true;
    return manifest;
}

// Passes only the general counts; the encounter counts and the closing line belong to a success.
Record failure_result(const Gen2Job& job) {
    return failure_report(job, RESULT_COUNTS);
}

Record success_result(const Gen2Job& job, std::int64_t elapsed_ms) {
    return success_report(job, RESULT_COUNTS, elapsed_ms, ENCOUNTER_COUNTS, CLOSING_LINE);
}

} // namespace tavrel::Gen2Import
