#include "game/world/overworld/player/move_result.h"

#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/overworld.h"

namespace tavrel {
namespace {

constexpr const char* KIND_NAMES[] = {
    "move",        "turn",        "water_move", "exit_water",   "edge_warp",
    "forced_turn", "forced_move", "ledge_hop",  "connection",   "warp",
    "spawn_warp",  "dig_warp",    "fly_warp",   "dungeon_warp",
};
static_assert(std::size(KIND_NAMES) == static_cast<int>(MoveResult::Kind::DUNGEON_WARP) + 1);

List pair_of(Cell cell) {
    return {cell.x, cell.y};
}
List pair_of(MapId map) {
    return {map.group, map.number};
}

} // namespace

Record MoveResult::to_record() const {
    if (none()) {
        return {};
    }
    Record record = Result::to_record();
    record["kind"] = KIND_NAMES[static_cast<int>(kind)];
    record["from_map"] = pair_of(from_map);
    record["from_cell"] = pair_of(from_cell);
    if (ok) {
        record["to_map"] = pair_of(to_map);
        record["to_cell"] = pair_of(to_cell);
    } else {
        record["bump"] = bump;
    }
    if (ledge) {
        record["ledge"] = true;
    }
    if (boulder) {
        record["boulder_pushed"] = Record{{"index", boulder->index},
                                          {"from_cell", pair_of(boulder->from)},
                                          {"to_cell", pair_of(boulder->to)}};
    }
    return record;
}

MoveResult MoveResult::nothing() {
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
