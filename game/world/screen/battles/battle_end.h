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

/// Whoever of the party has fainted is gone from the last saved game, too, and with the last one
/// the run is over, unless a contest runs. Who leaves now must not get anybody back; nothing else
/// of what he has played since is written.
void bury_in_written_game(WorldStage& stage, const std::vector<Gen2SaveMon>& party);

/// Books the battle into the world, shows who evolves, and goes on with the script that waited or
/// with the map. A battle that could not begin ends here too.
void end_battle(WorldStage& stage, FoughtBattle fought);

} // namespace tavrel
