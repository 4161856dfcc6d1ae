#pragma once

#include "game/core/record.h"
#include "game/core/result.h"
#include "game/gen3/layout/layout_profile.h"
#include "game/import/job/import_run.h"
#include "game/rom/rom_file.h"

/// The creatures' pictures. Tables go by species index; each picture has one frame or several.
namespace tavrel::Gen3Import {

/// Proves that every row of every table unpacks to what it should. That takes a while.
LongStep check_pictures(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                        Result& result);
Result check_pictures(const RomFile& rom, const Gen3Layout::LayoutProfile& layout);

/// Adds to a species' row what it says of its pictures: colours, sizes, numbers of frames.
void add_picture_fields(const RomFile& rom, const Gen3Layout::LayoutProfile& layout, int species,
                        Record& row);

/// Writes the pictures of all species that the job has kept, and those of the letters. Each frame
/// but the first has atlases of its own: "front_1", "glyvane_front_1".
LongStep import_pictures(ImportJob& job, const Gen3Layout::LayoutProfile& layout);

/// What a row of a picture or palette table unpacks to; empty if that fails.
Bytes read_packed(const RomFile& rom, int row);

/// Colours as numbers of fifteen bits.
List read_colors(ByteView colors);

/// One frame of a picture.
PixelBuffer picture_frame(ByteView unpacked, int frame = 0);

} // namespace tavrel::Gen3Import
