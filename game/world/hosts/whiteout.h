#pragma once

#include "game/world/hosts/host_world.h"
#include "game/world/overworld/player/move_result.h"

namespace tavrel {

/// What follows when nobody can fight any more: half of the money is gone, everybody is well again,
/// and the player wakes up where he last rested.
///
/// If the save could not be kept ("whiteout_save_failed") all of it has happened nevertheless.
struct Whiteout : Result {
    int healed_members = 0;
    int money_before = 0, money_after = 0;
    MoveResult warp;
};
Whiteout white_out(const HostWorld& host, Overworld& world);

} // namespace tavrel
