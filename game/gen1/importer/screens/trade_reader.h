#pragma once

#include "game/core/record.h"
#include "game/gen1/layout/layout_profile.h"
#include "game/rom/rom_file.h"

namespace tavrel::Gen1Import {

/// What people say about trades, by name.
Record read_trade_texts(const RomFile& rom, const Gen1Layout::LayoutProfile& layout);

} // namespace tavrel::Gen1Import
