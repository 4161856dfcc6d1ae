#pragma once

#include <vector>

#include "game/core/result.h"
#include "game/world/overworld/maps/warp_memory.h"
#include "game/world/overworld/player/move_result.h"

namespace tavrel {

namespace refusals {
inline constexpr char INDOORS[] = "indoors", NOT_OUTDOORS[] = "not_outdoors";
} // namespace refusals

/// Fly, teleport, dig and the escape rope. Each asks whether the player can get away from here; a
/// refusal says why: "move_not_known", "badge_required", "indoors", "not_outdoors",
/// "no_spawn_point", "not_in_a_cave" or "no_dig_warp".

/// Where the player can fly to. He goes by warp_to_spawn() or gen1_fly_to().
struct FlyRequest : Result {
    bool in_durnholt = false; ///< the region whose map is shown
    std::vector<int> visited; ///< by the cartridge's list; first generation: by town
};
FlyRequest fly_request(const Overworld& world);

/// An escape that goes off once its text has been read. It waits in `world.escape` and takes the
/// place of any other.
struct EscapeRequest : Result {
    PendingEscape escape;
};
EscapeRequest teleport_request(Overworld& world);
EscapeRequest dig_request(Overworld& world);
EscapeRequest escape_rope_request(Overworld& world);

/// Carries it out. Without one the reason is "no_pending_escape".
MoveResult complete_escape(Overworld& world);

} // namespace tavrel
