#pragma once

#include <string>

#include "game/core/record.h"
#include "game/gen2/importer/screens/section_reader.h"

/// What the checks of link rooms, gifts and the printer and their import both read.
namespace tavrel::Gen2Import {

/// The gift screen's tiles, put together from up to three places.
Bytes read_gift_tiles(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

/// What it asks for; empty if that is no string.
std::string read_gift_prompt(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

/// The printer's messages by name, or nothing.
Record read_printer_texts(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

/// The diploma by the rows of its section, or nothing; its pages name no tile that it lacks.
SectionData read_diploma_art(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

/// The border of the trade screen: its "tiles" and, in the third edition, the screen's maps.
/// Nothing if any of it is broken.
SectionData read_border_art(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

} // namespace tavrel::Gen2Import
