#pragma once

#include "game/core/record.h"
#include "game/core/result.h"
#include "game/gen1/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// Whom the player meets in the world, as the dump holds it. A failure says which table is broken.
namespace tavrel::Gen1Import {

/// Wild creatures by map, in "grass" and "water", and whom the best rod catches, "fishing".
struct EncountersRead : Result {
    Record rows;
};
EncountersRead read_encounters(const RomFile& rom, const Gen1Layout::LayoutProfile& layout);

/// Trades with people. They cannot be broken.
List read_trades(const RomFile& rom, const Gen1Layout::LayoutProfile& layout);

} // namespace tavrel::Gen1Import
