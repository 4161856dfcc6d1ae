#pragma once

#include "game/core/record.h"
#include "game/core/result.h"
#include "game/gen2/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// Which wild creatures live where, as the dump holds it. Every table is proved while it is read;
/// the first fault ends the reading.
namespace tavrel::Gen2Import {

struct EncountersRead : Result {
    Record section; ///< as the cache keeps it
};
EncountersRead read_encounters(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

// What the readers of the tables share. Each adds its own part to the section.

Result read_treemons(const RomFile& rom, const Gen2Layout::LayoutProfile& layout, Record& section);
Result read_bug_contest(const RomFile& rom, const Gen2Layout::LayoutProfile& layout,
                        Record& section);

/// A creature and its level; an empty record if there can be no such creature.
Record wild_slot(int level, int species);

/// Refuses a map that the edition lacks, in the name of the table that speaks of it.
Result check_map(const Gen2Layout::LayoutProfile& layout, int group, int number, const char* table);

} // namespace tavrel::Gen2Import
