#pragma once

#include <memory>

#include "game/gen3/field/objects/object_events.h"
#include "game/gen3/field/player/avatar.h"
#include "game/gen3/field/scripts/warp.h"

namespace tavrel {

/// The field as its scripts know it.
struct Gen3ScriptStage {
    Gen3ScriptStage(std::unique_ptr<Gen3ObjectEvents> objects, std::unique_ptr<Gen3Avatar> player);

    const Gen3FieldData& data;
    const std::shared_ptr<Gen3EventData> events;
    std::unique_ptr<Gen3ObjectEvents> objects; ///< these two of the current map; never null
    std::unique_ptr<Gen3Avatar> player;
    Gen3Warp warps;

    /// What has come up since the frame began.
    Gen3Requests requests;

    int selected = -1; ///< the slot of whom the script talks to

    bool warp_pending = false;   ///< somebody shows how the player leaves
    bool warp_by_script = false; ///< which brings the player there on foot, facing south

    Gen3FieldCamera& camera() const { return objects->camera(); }
    const Gen3Map& map() const { return camera().map(); }
    Cell player_cell() const; ///< the map's own

    /// Whether the player uses a field move. Who shows its end gives the controls back.
    bool uses_move() const;

    /// To where `warps` says.
    void begin_warp(std::string_view mode, bool by_script);
};

} // namespace tavrel
