#pragma once

#include <optional>
#include <string>

#include "game/battle/rules/battle.h"
#include "game/save/save_data.h"
#include "game/world/hosts/world_battle.h"

namespace tavrel {

struct WorldStage;

/// A battle that is over, with its screen gone.
struct FoughtBattle {
    BattleReport report;
    PartyLog log;                          ///< for the companion
    std::vector<Gen2SaveMon> own, enemies; ///< over the cable: as they are now

    // Somebody was caught.
    Gen2SaveData::Place caught;
    std::string nickname;
    std::optional<ContestMon> contest_mon; ///< takes the place of the one before
};

/// Books the battle into the world, shows who evolves, and goes on with the script that waited or
/// with the map. A battle that could not begin ends here too.
void end_battle(WorldStage& stage, FoughtBattle fought);

} // namespace tavrel
