#pragma once

#include "game/core/record.h"
#include "game/gen2/importer/screens/section_reader.h"

/// What the checks of the minigames and their import both read.
namespace tavrel::Gen2Import {

/// The sliding puzzle, with its "tile_borders"; empty unless all of it reads.
SectionData read_puzzle_art(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

/// What the slot machine says, by name; a stub that leads to no text gives an empty one.
Record read_slot_texts(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

/// What is said at the card table, all or nothing: only the end of a text tells where the next one
/// begins.
Record read_card_texts(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

/// The maps of the train ride: "bg" and "fg", or nothing.
SectionData read_train_maps(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

} // namespace tavrel::Gen2Import
