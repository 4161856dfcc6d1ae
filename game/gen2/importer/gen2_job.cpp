/*
 * Lists the sections that a second-generation import keeps in the cache, with the names and
 * messages used for them, and builds the job that hands this list to its base class.
 */
#include "game/gen2/importer/gen2_job.h"

namespace tavrel::Gen2Import {
namespace {

// clang-format off
constexpr KeptSection KEPT_SECTIONS[] = {
    {RomCache::PIC_ANIMS,         "pic animation data", "", true},
    {RomCache::BATTLE_TOWER,      "Battle Tower data",  "", true},
    {RomCache::SPECIES,           "species data",           "Decoded no species."},
    {RomCache::MOVES,             "move data"},
    {RomCache::TMHM_MOVES,        "TM/HM move data",
     "TM/HM move table is outside the cartridge or malformed."},
    {RomCache::HAPPINESS_CHANGES, "happiness change data",
     "Happiness change table is outside the cartridge or malformed."},
    {RomCache::NAME_INPUT_CHARS,  "name input data"},
    {RomCache::TEXT_BUFFERS,      "string buffer pointers"},
    {RomCache::INTRO_TEXT,        "intro text", "Intro text is outside the cartridge or malformed."},
    {RomCache::DEX_ORDERS,        "dex order data",
     "Dex order tables are outside the cartridge."},
    {RomCache::ITEMS,             "item data"},
    {RomCache::WORLD_TRADES,      "world trade data"},
    {RomCache::TYPES,             "type data"},
    {RomCache::MATCHUPS,          "the type matchup chart"},
    {RomCache::TRAINERS,          "trainer data"},
};
// clang-format on

} // namespace

// The order matters. The base class is built first and reads the words through `profile`, so the
// pointer must not be null and may be moved only afterwards. `profile_` is declared before
// `layout`, so the reference binds to an object that the job already shares and keeps alive.
Gen2Job::Gen2Job(RomFile dump, std::shared_ptr<const Gen2Layout::LayoutProfile> profile,
                 RomCache target, ImportTask::Progress progress)
    : ImportJob(dump.speaking(profile->words), KEPT_SECTIONS, std::move(target),
                std::move(progress)),
      profile_(std::move(profile)),
      layout(*profile_) {}

} // namespace tavrel::Gen2Import
