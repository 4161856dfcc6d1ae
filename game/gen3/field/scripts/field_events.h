#pragma once

#include <optional>
#include <string_view>

#include "game/gen3/field/scripts/script_stage.h"

namespace tavrel {

/// Finds what the player's step, look and touch set off on the map.
class Gen3FieldEvents {
public:
    explicit Gen3FieldEvents(Gen3ScriptStage& stage) : stage_(stage) {}

    struct Talk {
        int script = 0;
        int selected = -1; ///< the slot of who is talked to
    };

    /// Whom or what the player looks at, told to the variables that scripts know it by.
    std::optional<Talk> talk();

    // Ways off the map; each begins the warp if there is one.

    /// The ground that the player has just stepped on.
    bool warp_underfoot();

    /// An arrow or stairs under somebody who looks and walks their way.
    bool warp_ahead(Gen3Direction pad);

    bool door_ahead(Gen3Direction pad);

    /// Whether an event lies on a grid cell, for somebody at an elevation.
    static bool lies_at(const auto& event, Cell cell, int elevation) {
        return event.cell + Gen3MapGrid::CORNER == cell &&
               (event.elevation == 0 || event.elevation == elevation);
    }

    /// The weather that an event without a script names; nothing if there is none.
    static std::optional<Gen3Weather> weather_of(int trigger);

private:
    Gen3Object& player() const { return stage_.player->object(); }
    int front_elevation() const;
    int behavior_at(Cell cell) const { return stage_.camera().grid->behavior_at(cell); }
    bool walks_ahead(Gen3Direction pad) const;
    bool warp_at(Cell cell, int elevation, std::string_view mode);
    std::optional<Talk> talk_to_object();
    std::optional<Talk> read_background();

    Gen3ScriptStage& stage_;
};

} // namespace tavrel
