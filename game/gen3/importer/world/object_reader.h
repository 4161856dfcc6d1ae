#pragma once

#include "game/core/result.h"
#include "game/gen3/importer/world/sprite_tables.h"

/// Readers behind read_field_graphics(), in the order in which they run. Each adds its members; a
/// failure names the table that is broken.
namespace tavrel::Gen3Import {

Result read_movement_types(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                           Record& members);

/// "object_graphics" and, in Thessol, "kettrin_graphics"; and where their feet come down.
Result read_objects(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                    SpriteTables& tables, Record& members);

/// Berries grow through objects, whose animations say which images of a berry there must be.
Result read_berries(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                    SpriteTables& tables, Record& members);

/// "object_palettes". Every tag that the field will ask for has to be there.
Result read_object_palettes(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                            ByteRuns& palettes, Record& members);

} // namespace tavrel::Gen3Import
