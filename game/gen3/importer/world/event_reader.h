#pragma once

#include <optional>
#include <vector>

#include "game/core/record.h"
#include "game/gen3/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// What a map header says of people, warps and scripts. Nothing comes back from a table that is
/// broken anywhere. The places of all scripts that a table names are added to `scripts`.
namespace tavrel::Gen3Import {

/// "objects", "warps", "coords" and "backgrounds", from the event table at an offset.
std::optional<Record> read_events(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                                  int offset, std::vector<int>& scripts);

/// The scripts that a map runs by itself; none for offset 0.
std::optional<List> read_map_scripts(const RomFile& rom, const Gen3Layout::LayoutProfile& layout,
                                     int offset, std::vector<int>& scripts);

} // namespace tavrel::Gen3Import
