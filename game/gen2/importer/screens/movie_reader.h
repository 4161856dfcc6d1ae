#pragma once

#include "game/gen2/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// Strings of tile codes and a script that openings and credits are made of, for the import and for
/// its checks. All of them are copied as they are, without their end code unless said otherwise.
/// What is absent or has no end within its longest length comes back empty.
namespace tavrel::Gen2Import {

ByteView read_copyright_codes(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

/// Of the first two editions.
ByteView read_title_tilemap(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

/// With its end.
ByteView read_credits_script(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);
ByteView read_credits_string(const RomFile& rom, const Gen2Layout::LayoutProfile& layout,
                             int index);

} // namespace tavrel::Gen2Import
