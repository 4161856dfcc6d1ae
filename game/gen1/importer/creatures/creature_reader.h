#pragma once

#include "game/core/record.h"
#include "game/gen1/layout/layout_profile.h"
#include "game/rom/rom_file.h"

namespace tavrel::Gen1Import {

using Gen1Layout::LayoutProfile;

/// Where a pointer of a species' base stats leads: into the bank of its pictures; -1 if it can lead
/// nowhere.
int pic_offset(const RomFile& rom, const LayoutProfile& layout, int pointer, int index);

/// What a species becomes and learns, as its record holds it.
struct EvosMoves {
    List evolutions, learnset;
};
EvosMoves read_evos_moves(const RomFile& rom, const LayoutProfile& layout, int index);

/// The items of a list of usable ones, each once; none if the list does not end.
std::vector<int> read_usable_items(const RomFile& rom, int offset);

} // namespace tavrel::Gen1Import
