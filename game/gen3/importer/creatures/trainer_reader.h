#pragma once

#include "game/core/record.h"
#include "game/core/result.h"
#include "game/gen3/layout/layout_profile.h"
#include "game/import/job/import_job.h"
#include "game/rom/rom_file.h"

/// Trainers with their parties, and what they look like. Trainer 0 is nobody and never read.
namespace tavrel::Gen3Import {

/// Reads a row for each trainer. The message names the first thing that is broken.
Result read_trainers(const RomFile& rom, const Gen3Layout::LayoutProfile& layout, List& rows);

/// The colours of each picture, by its number. Part of the manifest.
Value read_trainer_palettes(const RomFile& rom, const Gen3Layout::LayoutProfile& layout);

/// Writes the atlas "trainers".
void import_trainer_pictures(ImportJob& job, const Gen3Layout::LayoutProfile& layout);

} // namespace tavrel::Gen3Import
