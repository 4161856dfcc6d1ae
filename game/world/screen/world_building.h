#pragma once

#include <memory>

#include "game/core/result.h"
#include "game/data/records/map_place.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

/// Where a game begins that was never saved on a map.
struct WorldStart {
    MapId map{24, 3};
    Cell cell{4, 4};
    int facing = FACING_DOWN;
    std::int64_t seed = 0;          ///< of a run that has none; 0: by chance
    std::optional<WorldTime> clock; ///< stands still there
};

/// A world ready to be played, its first scripts not yet run. Fails for a map that the cartridge
/// lacks, with a message for the player.
struct BuiltWorld : Result {
    std::unique_ptr<WorldStage> stage;
};
BuiltWorld build_world(const Services& services, PlayedGame game, const WorldStart& start = {});

/// Music, colours and the scripts of the map on which the game begins.
void enter_world(WorldStage& stage);

} // namespace tavrel
