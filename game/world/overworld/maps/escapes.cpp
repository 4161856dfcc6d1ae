/*
 * Decides whether the player can fly, teleport, dig or use an escape rope from where he is, and
 * later carries the escape out. The first condition that fails gives the reason of the refusal.
 * Flying only lists places; the others leave a PendingEscape in `world.escape`, which
 * complete_escape() takes up. What differs between generations is asked of `world.travel`.
 */
#include "game/world/overworld/maps/escapes.h"

#include <utility>

#include "game/data/records/gen2_world_map.h"
#include "game/world/overworld/field/field_move_requests.h"
#include "game/world/overworld/gen1_ports.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/maps/travel_habits.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

using namespace Gen2WorldFieldMove;

bool knows(const Overworld& world, int move) {
    return party_slot_with_move(world, move) >= 0;
}

EscapeRequest stage(Overworld& world, const PendingEscape& escape) {
    world.escape = escape;
    return {Result::success(), escape};
}

EscapeRequest refuse(const char* reason) {
    return {Result::failure(reason)};
}

} // namespace

FlyRequest fly_request(const Overworld& world) {
    if (!field_move_source(world, MOVE_FLY)) {
        return {Result::failure("move_not_known")};
    }
    if (!has_field_move_badge(world, MOVE_FLY)) {
        return {Result::failure(refusals::BADGE_REQUIRED)};
    }
    if (!world.map->is_outside()) {
        return {Result::failure(refusals::INDOORS)};
    }
    return world.travel.places_to_fly(world);
}

EscapeRequest teleport_request(Overworld& world) {
    if (!knows(world, MOVE_TELEPORT)) {
        return refuse("move_not_known");
    }
    if (!world.map->is_outside()) {
        return refuse(refusals::NOT_OUTDOORS);
    }
    // With a single refuge no spawn point has to be found; complete_escape() asks the same
    // question again.
    if (world.travel.one_refuge) {
        return stage(world, {PendingEscape::TELEPORT});
    }
    const int spawn = spawn_index_of(world, world.warps.last_spawn_map);
    return spawn < 0 ? refuse("no_spawn_point") : stage(world, {PendingEscape::TELEPORT, spawn});
}

EscapeRequest dig_request(Overworld& world) {
    if (!knows(world, MOVE_DIG)) {
        return refuse("move_not_known");
    }
    const char* reason = world.travel.no_way_out(world);
    return reason ? refuse(reason) : stage(world, {PendingEscape::DIG});
}

EscapeRequest escape_rope_request(Overworld& world) {
    if (const char* reason = world.travel.no_way_out(world)) {
        return refuse(reason);
    }
    // The wall and the safari zone are touched only once the rope is known to work, so a refused
    // one changes neither.
    const int wall = glyvane_wall_event(world, EVENT_WALL_OPENED_IN_DOMELISK_CHAMBER);
    world.state->set_event_flag(wall); // which does nothing without a wall
    world.gen1_scripts->leave_safari_zone(world);
    return stage(world, {PendingEscape::ESCAPE_ROPE, -1, wall});
}

MoveResult complete_escape(Overworld& world) {
    // Emptied before the warp, so one escape cannot be carried out twice.
    const auto escape = std::exchange(world.escape, std::nullopt);
    if (!escape) {
        return MoveResult::refused(world, MoveResult::Kind::WARP, "no_pending_escape");
    }
    // Spawn 0 is a proper index; only a negative one means the dig point. With one refuge the
    // index does not matter, and every escape goes to the escape point.
    return escape->spawn >= 0 || world.travel.one_refuge
               ? warp_to_escape_point(world, escape->spawn, MAP_ENTRY_TELEPORT)
               : warp_to_dig_point(world);
}

} // namespace tavrel
