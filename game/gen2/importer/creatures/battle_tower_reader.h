#pragma once

#include <string>
#include <vector>

#include "game/gen2/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// What a dump says of its battle tower, for the import and for its checks.
namespace tavrel::Gen2Import {

struct TowerTrainer {
    std::string name;
    int trainer_class = 0;
};
TowerTrainer read_tower_trainer(const RomFile& rom, const Gen2Layout::LayoutProfile& layout,
                                int index);

/// The levels to choose from and the row that cancels.
std::vector<std::string> read_tower_levels(const RomFile& rom,
                                           const Gen2Layout::LayoutProfile& layout);

/// The rows of the menu that opens the challenge; none without a tower.
std::vector<std::string> read_challenge_menu_rows(const RomFile& rom,
                                                  const Gen2Layout::LayoutProfile& layout);

} // namespace tavrel::Gen2Import
