#pragma once

#include <span>
#include <string_view>

#include "game/data/records/stat_values.h"

namespace tavrel {

class GameData;

struct ShownStat {
    std::string_view name;
    Stat stat;
};

/// The stats that players are shown, from the top down: in the first generation one special.
std::span<const ShownStat> shown_stats(const GameData& data);

} // namespace tavrel
