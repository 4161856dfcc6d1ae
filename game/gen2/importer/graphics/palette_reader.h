#pragma once

#include <span>

#include "game/core/record.h"
#include "game/core/result.h"
#include "game/gen2/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// Colours for the manifest: the cartridge's own words of fifteen bits. What lies outside of the
/// dump reads as 0.
namespace tavrel::Gen2Import {

/// Colours that stand one behind another, or an empty list for a table that the edition lacks.
List read_colours(const RomFile& rom, int offset, int count);

/// One of the palettes that several screens share; empty unless all of it lies in the dump.
List read_predef_palette(const RomFile& rom, const Gen2Layout::LayoutProfile& layout, int index);

/// Refuses the first colour that is not as wanted; the label begins the message.
Result check_screen_colours(const RomFile& rom, int offset, std::span<const int> wanted,
                            const char* label);

/// The part of verify_battle_graphics() that looks at colours.
Result check_battle_palettes(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

} // namespace tavrel::Gen2Import
