#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/gen2/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// What a dump says of one species, for the import and for its checks. A list or an entry that does
/// not read from its pointer to its end gives nothing at all.
namespace tavrel::Gen2Import {

struct Evolution {
    int method = 0;
    int parameter = 0; ///< a level, an item or a time of day, as the method has it
    int condition = 0; ///< only for EVOLVE_STAT
    int target = 0;
};

struct LevelMove {
    int level = 0, move = 0;
};

struct Growth {
    std::vector<Evolution> evolutions;
    std::vector<LevelMove> learnset;
};

struct DexEntry {
    std::string category;
    int height = 0; ///< feet times 100, and inches
    int weight = 0; ///< tenths of a pound
    std::vector<std::string> pages;
};

std::optional<Growth> read_evos_attacks(const RomFile& rom, const Gen2Layout::LayoutProfile& layout,
                                        int species);
std::optional<std::vector<int>> read_egg_moves(const RomFile& rom,
                                               const Gen2Layout::LayoutProfile& layout,
                                               int species);
std::optional<DexEntry> read_dex_entry(const RomFile& rom, const Gen2Layout::LayoutProfile& layout,
                                       int species);

/// A species number for each place of the index; empty outside of the dump. `table` is one of the
/// layout's two orders.
std::vector<int> read_dex_order(const RomFile& rom, int table);

/// Rows of three changes each, or none if the table cannot be what it should be.
std::vector<std::vector<int>> read_happiness_changes(const RomFile& rom,
                                                     const Gen2Layout::LayoutProfile& layout);

} // namespace tavrel::Gen2Import
