#pragma once

#include <optional>

#include "game/core/result.h"
#include "game/world/hosts/host_world.h"
#include "game/world/overworld/field/field_item_requests.h"
#include "game/world/overworld/player/bicycle.h"
#include "game/world/rules/pack/pack_actions.h"
#include "game/world/script/script_request.h"

namespace tavrel {

/// An item that does something on the map. What it needs of the world has been looked at; the world
/// shows the rest once the menus have closed.
struct FieldItemUse : Result {
    Gen2WorldPack::FieldEffect effect{};
    int item = 0;
    bool registered = false; ///< used by the SELECT button

    BikeResult bike{};                     ///< BICYCLE: done already
    std::optional<EncounterMethod> rod{};  ///< ROD: to be cast
    bool found = false;                    ///< DOWSEL: something lies near
    FluteResult flute{};                   ///< VELL_FLUTE
    std::optional<ScriptRequest> script{}; ///< keys, SPRITZEL: to be run; nothing for dry ground
    int healed = 0;                        ///< SACRED_ASH: HP of the party
    // ESCAPE_ROPE waits in the world: see complete_escape().
};
FieldItemUse use_field_item(const HostWorld& host, Overworld& world, int item);

} // namespace tavrel
