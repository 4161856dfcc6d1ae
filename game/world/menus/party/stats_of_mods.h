#pragma once

#include <vector>

#include "game/render/page/creatures/stats_page.h"

namespace tavrel {

class ModMenus;
struct Gen2SaveMon;

/// What a mod's stats page shows of a creature. Their pages count from 0.
std::vector<StatsPlacement> placements_of_mod(ModMenus& mods, int page, const Gen2SaveMon& mon,
                                              const StatsPageMon& told);

} // namespace tavrel
