#pragma once

#include <vector>

#include "game/world/rules/pack/pack_pockets.h"
#include "game/world/second_screen/second_tabs.h"

namespace tavrel {

class GameData;

/// In what the second display differs between the two generations.
struct SecondHabits {
    static const SecondHabits& of(const GameData& data);

    int town_map_item; ///< has a tab beside the pack; 0: the map is in the gear

    /// The little picture on a tab. The party's is its first member.
    Layer (*icon)(const Overworld& world, SecondTab::Page page);

    /// The first pocket, without a cursor.
    std::vector<Layer> (*pack)(const Overworld& world, const Gen2WorldPack::PocketRows& items,
                               int frame_style);
};

} // namespace tavrel
