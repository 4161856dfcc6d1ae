/*
 * Sets up a job with the sections it keeps, their file names and, for the matchups, the reason
 * given when they fail.
 */
#include "game/gen1/importer/gen1_job.h"

namespace tavrel::Gen1Import {
namespace {

// clang-format off
constexpr KeptSection KEPT_SECTIONS[] = {
    {RomCache::SPECIES,          "species.json"},
    {RomCache::MOVES,            "moves.json"},
    {RomCache::TYPES,            "types.json"},
    {RomCache::MATCHUPS,         "matchups.json",
     "TypeEffects is outside the cartridge or malformed."},
    {RomCache::ITEMS,            "items.json"},
    {RomCache::TMHM_MOVES,       "tmhm_moves.json"},
    {RomCache::TRAINERS,         "trainers.json"},
    {RomCache::INTRO_TEXT,       "intro_text.json"},
    {RomCache::NAME_INPUT_CHARS, "name_input_chars.json"},
};
// clang-format on

} // namespace

// The base is built before the members, so profile->words is read before the profile is moved.
// profile_ must stay declared ahead of layout, which refers to what it owns.
Gen1Job::Gen1Job(RomFile dump, std::shared_ptr<const Gen1Layout::LayoutProfile> profile,
                 RomCache target, ImportTask::Progress progress)
    : ImportJob(dump.speaking(profile->words), KEPT_SECTIONS, std::move(target),
                std::move(progress)),
      profile_(std::move(profile)),
      layout(*profile_) {}

} // namespace tavrel::Gen1Import
