#pragma once

#include "game/core/record.h"
#include "game/gen1/importer/readers.h"

/// Pieces of the openings and credits, for their import and its checks. What is malformed is empty.
namespace tavrel::Gen1Import {

/// Where the small stars of the splash stand, in four waves.
List read_small_star_waves(const RomFile& rom, const LayoutProfile& layout);

/// The hops of the second fighter, in the first two editions: seven lists of signed pairs.
List read_kessaran_animations(const RomFile& rom, const LayoutProfile& layout);

/// The commands of the credits, with the one that ends them.
Bytes read_credits_order(const RomFile& rom, const LayoutProfile& layout);

/// The codes of a string behind its column.
Bytes read_credits_string(const RomFile& rom, int offset);
int credits_string_offset(const RomFile& rom, const LayoutProfile& layout, int string);

/// The legal notice, row by row.
std::vector<Bytes> read_copyright_rows(const RomFile& rom, const LayoutProfile& layout);

/// Whether a command shows a creature.
bool shows_creature(int credits_command);

} // namespace tavrel::Gen1Import
