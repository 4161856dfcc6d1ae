/*
 * Builds the records of what became of a move. Both ends are read from where the player is at that
 * moment, so from() belongs before he is moved and arrived() after.
 */
#include "game/world/overworld/player/move_result.h"

#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/overworld.h"

namespace tavrel {

MoveResult MoveResult::nothing() {
    // The empty reason is what none() looks for.
    return {Result::failure({})};
}

MoveResult MoveResult::from(const Overworld& world, Kind kind) {
    MoveResult result;
    result.kind = kind;
    result.from_map = world.map->id();
    result.from_cell = world.player.cell;
    return result;
}

MoveResult MoveResult::refused(const Overworld& world, Kind kind, std::string reason) {
    MoveResult result = from(world, kind);
    result.ok = false;
    result.reason = std::move(reason);
    return result;
}

MoveResult& MoveResult::arrived(const Overworld& world) {
    to_map = world.map->id();
    to_cell = world.player.cell;
    return *this;
}

} // namespace tavrel
