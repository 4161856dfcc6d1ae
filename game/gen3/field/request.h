#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/data/records/gen3_script.h"
#include "game/data/records/map_place.h"
#include "game/gen3/world/weather_format.h"

namespace tavrel {

/// Where a warp leads: to a warp of the map or, without one, to a cell; without either to its
/// middle.
struct Gen3WarpTarget {
    MapId map;
    int warp = -1;
    Cell cell{-1, -1};
    bool operator==(const Gen3WarpTarget&) const = default;
};

/// What the field asks of whoever shows it, in the order in which it came up. A kind uses the
/// fields that are named beside it.
struct Gen3Request {
    enum class Kind {
        SOUND, ///< name
        CRY,   ///< species, no_ducking

        FIELD_EFFECT,      ///< effect, object, local_id, map, at: something is shown on the field
        STOP_FIELD_EFFECT, ///< a copy of the request that started it

        // The ground under an object has been looked at: object.
        GROUND_AT_SPAWN,
        GROUND_AT_STEP_BEGIN,
        GROUND_AT_STEP_END,

        CAMERA_FOLLOW, ///< object
        ROTATE_GATE,   ///< gate, orientation, rotation
        WEATHER,       ///< weather

        SPECIAL_MAP_MUSIC,
        CYCLING_MUSIC,
        SURF_MUSIC,
        RESTORE_FIELD_MUSIC,
        REFRESH_HELP_CONTEXT,

        // The script host takes these two itself.
        SCRIPT,        ///< script: to be started
        SCRIPT_ENABLE, ///< the waiting script goes on

        MESSAGE, ///< command, text_bytes, text
        CLOSE_MESSAGE,
        WARP,         ///< name (how it is shown), target
        MAP_LOADED,   ///< map, at
        WAITSTATE,    ///< script
        SCRIPT_ERROR, ///< name (the reason), script, command, or target for a map that is missing
    };

    Kind kind = Kind::SOUND;
    std::string_view name; ///< always a literal

    int effect = -1;
    int object = -1; ///< its slot
    int local_id = 0;
    MapId map;
    std::optional<Cell> at;

    int species = 0;
    bool no_ducking = false;
    int gate = 0, orientation = 0, rotation = 0;
    Gen3Weather weather = Gen3Weather::NONE;

    int script = -1; ///< a place in the cartridge
    Gen3Command command = Gen3Command::OTHER;
    Gen3WarpTarget target;
    ByteView text_bytes;
    std::string text;

    static Gen3Request sound(std::string_view name) { return {Kind::SOUND, name}; }
    static Gen3Request of_object(Kind kind, int slot) {
        Gen3Request request{kind};
        request.object = slot;
        return request;
    }
};

using Gen3Requests = std::vector<Gen3Request>;

} // namespace tavrel
