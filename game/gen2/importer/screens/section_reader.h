#pragma once

#include <map>
#include <string_view>

#include "game/core/record.h"
#include "game/gen2/importer/gen2_job.h"
#include "game/gen2/layout/sections.h"

namespace tavrel::Gen2Import {

/// What a section of the dump holds, unpacked, by the names of its rows.
///
///     const SectionData art = read_section(rom, layout.trade_anim, TRADE_ANIM_SECTION);
///     if (!art.empty()) { draw(art.at("ball")); }
using SectionData = std::map<std::string_view, Bytes>;

/// All or nothing: one entry that does not unpack to its size makes the whole section absent.
SectionData read_section(const RomFile& rom, std::int64_t offset,
                         const Gen2Layout::Section& section);

/// Writes the tiles of a section that is not absent as sheets, with the prefix before their names.
void write_section_sheets(Gen2Job& job, std::string_view prefix, const Gen2Layout::Section& section,
                          const SectionData& data);

/// Movies read their maps from files beside the sheets.
void write_section_maps(Gen2Job& job, std::string_view prefix, const Gen2Layout::Section& section,
                        const SectionData& data);

/// The names of a section's maps in order.
List map_names(const Gen2Layout::Section& section);

} // namespace tavrel::Gen2Import
