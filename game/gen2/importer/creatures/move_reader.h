#pragma once

#include <string>
#include <vector>

#include "game/gen2/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// What a dump says of moves, machines and types, for the import and for its checks. A table that
/// is broken anywhere gives nothing at all.
namespace tavrel::Gen2Import {

/// The texts behind a table of pointers, of moves or of items.
std::vector<std::string> read_descriptions(const RomFile& rom, int table, int count);

/// What each machine teaches: the TMs, the HMs, then the tutor's moves.
std::vector<int> read_tmhm_moves(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

std::string read_type_name(const RomFile& rom, const Gen2Layout::LayoutProfile& layout, int type);

/// A row of the type chart, in tenths.
struct Matchup {
    int attacker = 0, defender = 0, multiplier = 0;
    bool negated_by_foresight = false;

    bool operator==(const Matchup&) const = default;
};

/// The chart in its own order, which readers go by.
std::vector<Matchup> read_matchups(const RomFile& rom, const Gen2Layout::LayoutProfile& layout);

} // namespace tavrel::Gen2Import
