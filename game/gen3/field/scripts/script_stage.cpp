/*
 * Sets up the state that field scripts share and answers questions about it. begin_warp() locks
 * the controls and passes the destination in warps on as a request.
 */
#include "game/gen3/field/scripts/script_stage.h"

#include <utility>

namespace tavrel {

// data and events are read from the object events before these are moved away, which relies on
// objects being declared after both.
Gen3ScriptStage::Gen3ScriptStage(std::unique_ptr<Gen3ObjectEvents> with,
                                 std::unique_ptr<Gen3Avatar> who)
    : data(with->camera().data()),
      events(with->stage().events),
      objects(std::move(with)),
      player(std::move(who)),
      warps(data) {
    warps.location = Gen3Warp::record(map().id, -1, player_cell());
}

Cell Gen3ScriptStage::player_cell() const {
    return player->object().current - Gen3MapGrid::CORNER;
}

bool Gen3ScriptStage::uses_move() const {
    return !objects->stage().task_effects.empty() || objects->runners.any_active();
}

void Gen3ScriptStage::begin_warp(std::string_view mode, bool by_script) {
    warp_pending = true;
    warp_by_script = by_script;
    events->controls_locked = true;
    Gen3Request warp{Gen3Request::Kind::WARP, mode};
    warp.target = warps.destination;
    requests.push_back(warp);
}

} // namespace tavrel
