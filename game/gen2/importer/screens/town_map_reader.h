#pragma once

#include <string>
#include <vector>

#include "game/core/bytes.h"
#include "game/gen2/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// What a dump says of the town map and of the device that shows it, for the import and for its
/// checks. Whatever does not read to its end comes back empty.
namespace tavrel::Gen2Import {

/// The tiles of a region, which starts at one of the layout's two places.
Bytes read_town_map_region(const RomFile& rom, int region);

/// The tiles of all cards, or of none, in the order of VELLGEAR_CARD_ORDER.
std::vector<Bytes> read_vellgear_cards(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

/// All texts, or none, in the order of VELLGEAR_TEXT_NAMES.
std::vector<std::string> read_vellgear_texts(const RomFile& rom,
                                             const Gen2Layout::LayoutProfile& layout);

} // namespace tavrel::Gen2Import
