/*
 * Turns the counts of a finished import into its manifest and into the answer it gives. count_kept
 * adds the counts that follow from the kept sections, and it has to run before the other
 * functions, which read the job's counts. The tables above them decide which counts appear and
 * under which name.
 */
#include "game/gen1/importer/manifest.h"

#include "game/import/job/import_report.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen1Import {
namespace {

// These go into the manifest under the same names. The counts of evolutions and learnset moves are
// absent here and appear just in the answer.
constexpr const char* COUNTS[] = {
    "species_count",          "move_count",      "item_count",        "type_count",
    "matchup_count",          "trainer_count",   "map_count",         "tileset_count",
    "overworld_sprite_count", "encounter_count", "battle_anim_count", "audio_bank_count",
    "audio_record_count",
};

// The short name stands in the answer, the long one is where the job has the count.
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

// A name in braces needs a row in the two tables above, except elapsed_ms, which the caller
// supplies.
constexpr std::string_view CLOSING_LINE =
    "{species} species, {moves} moves, {items} items, {matchups} type matchups, {trainers} trainer "
    "classes, {evolutions} evolutions, {learnset_moves} level-up moves, {maps} maps, {tilesets} "
    "tilesets, {sprites} overworld sprites, {encounters} wild encounter tables and {battle_anims} "
    "battle animations in {elapsed_ms} ms.";

} // namespace

void count_kept(Gen1Job& job) {
    // Evolutions and learnset moves lie inside the species entries, so they are counted from that
    // list and not from sections of their own.
    const List& species = job.kept(RomCache::SPECIES);
    job.count("evolution_count", count_in(species, "evolutions"));
    job.count("learnset_move_count", count_in(species, "learnset"));
    // The first row spells out std::pair because the compiler takes the type of the plain braced
    // rows from it.
    for (const auto& [key, section] : {std::pair("species_count", RomCache::SPECIES),
                                       {"move_count", RomCache::MOVES},
                                       {"item_count", RomCache::ITEMS},
                                       {"type_count", RomCache::TYPES},
                                       {"matchup_count", RomCache::MATCHUPS},
                                       {"trainer_count", RomCache::TRAINERS}}) {
        job.count(key, std::ssize(job.kept(section)));
    }
}

Record make_manifest(const Gen1Job& job, std::span<const ManifestSection> sections) {
    Record manifest{{"format_version", RomCache::FORMAT_VERSION},
                    {"game_id", job.rom.id()},
                    {"sha1", job.rom.sha1()},
                    {"generation", RomRegistry::GEN1}};
    // The keys are copied in table order, after the fields that identify the cache.
    for (const char* key : COUNTS) {
        manifest[key] = int_of(job.counts(), key);
    }
    add_sections(manifest, job, sections);
    // Set last, after the sections have been added.
    manifest["complete"] = true;
    return manifest;
}

// The animation counts are not passed on here, as a failure does not report them.
Record failure_result(const Gen1Job& job) {
    return failure_report(job, RESULT_COUNTS);
}

Record success_result(const Gen1Job& job, std::int64_t elapsed_ms) {
    return success_report(job, RESULT_COUNTS, elapsed_ms, ANIMATION_COUNTS, CLOSING_LINE);
}

} // namespace tavrel::Gen1Import
