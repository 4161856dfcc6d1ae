/*
 * Runs read_encounters for the importer in two ways: as a check that keeps the verdict alone, and
 * as a step that counts the rows of the section and writes it to the cache.
 */
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/importer/world/encounter_reader.h"

namespace tavrel::Gen2Import {

Result verify_encounters(const RomFile& rom, const Gen2Layout::LayoutProfile& layout) {
    return read_encounters(rom, layout);
}

void import_encounters(Gen2Job& job) {
    EncountersRead read = read_encounters(job.rom, job.layout);
    if (!read.ok) {
        job.fail(read);
        return;
    }
    struct Count {
        const char* manifest_key;
        const char* part;           ///< of the section
        const char* list = nullptr; ///< in the part; null: the part itself
    };
    // Part and list names must be those the readers put into the section. With no list, the part
    // itself is counted: grass counts one for each map.
    constexpr Count COUNTS[] = {
        {"world_grass_encounter_count", "grass"},
        {"world_water_encounter_count", "water"},
        {"world_swarm_grass_encounter_count", "swarm_grass"},
        {"world_swarm_water_encounter_count", "swarm_water"},
        {"world_fishing_group_count", "fishing", "groups"},
        {"world_roam_map_count", "roaming", "maps"},
        {"world_tree_map_count", "treemons", "tree_maps"},
        {"world_rock_map_count", "treemons", "rock_maps"},
        {"world_treemon_set_count", "treemons", "sets"},
        {"world_bug_contest_mon_count", "bug_contest", "mons"},
        {"world_bug_contestant_count", "bug_contest", "contestants"},
    };
    for (const auto& [manifest_key, part, list] : COUNTS) {
        const Record& rows = record_of(read.section, part);
        job.count(manifest_key,
                  static_cast<std::int64_t>(list ? list_of(rows, list).size() : rows.size()));
    }
    // Comes last because the section is moved away here, and the counts above still read it.
    job.write_json(RomCache::WORLD_ENCOUNTERS, std::move(read.section), "wild encounter data");
}

} // namespace tavrel::Gen2Import
