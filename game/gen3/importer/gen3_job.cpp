/*
 * Sets up the job with its layout and the sections it keeps, each with its file.
 */
#include "game/gen3/importer/gen3_job.h"

namespace tavrel::Gen3Import {
namespace {

constexpr KeptSection KEPT_SECTIONS[] = {
    {RomCache::SPECIES, "species.json"},
    {RomCache::MOVES, "moves.json"},
    {RomCache::TYPES, "types.json"},
    {RomCache::MATCHUPS, "matchups.json"},
    {RomCache::ITEMS, "items.json"},
    {RomCache::ABILITIES, "abilities.json"},
    {RomCache::TRAINERS, "trainers.json"},
    {RomCache::WORLD_MAPS, "world_maps.json"},
    {RomCache::WORLD_ENCOUNTERS, "world_encounters.json"},
};

} // namespace

// The profile must not be null. profile_ is declared before layout and so is set first; layout
// refers into it and lives as long as the job holds it.
Gen3Job::Gen3Job(RomFile dump, std::shared_ptr<const Gen3Layout::LayoutProfile> profile,
                 RomCache target, ImportTask::Progress progress)
    : ImportJob(std::move(dump), KEPT_SECTIONS, std::move(target), std::move(progress)),
      profile_(std::move(profile)),
      layout(*profile_) {}

} // namespace tavrel::Gen3Import
