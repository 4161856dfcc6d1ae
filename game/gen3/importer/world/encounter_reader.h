#pragma once

#include <optional>

#include "game/core/record.h"
#include "game/gen3/layout/layout_profile.h"
#include "game/rom/rom_file.h"

namespace tavrel::Gen3Import {

/// The wild creatures of all maps by the way they are met. `maps` holds the rows of the maps, by
/// map_key(). Nothing comes back if any table is broken or belongs to no map.
std::optional<Record> read_encounters(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                                      const Record& maps);

} // namespace tavrel::Gen3Import
