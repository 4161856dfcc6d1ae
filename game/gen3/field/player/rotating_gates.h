#pragma once

#include <optional>
#include <span>

#include "game/gen3/field/events/event_data.h"
#include "game/gen3/field/map/field_camera.h"
#include "game/gen3/field/request.h"

namespace tavrel {

/// Turnstiles of two or three arms, puzzles of two places in Tolquay. Who walks against an arm
/// turns them by a quarter, unless an arm would sweep through a wall.
///
/// Scripts see how they stand: each has a byte of the map's own variables.
class Gen3RotatingGates {
public:
    Gen3RotatingGates(const Gen3FieldCamera& camera, Gen3EventData& events)
        : camera_(camera), events_(events) {}

    /// Takes up the gates of the camera's map; `reset` puts them back as they stood at first. Call
    /// it once the map's variables have been cleared: until then there are none.
    void load(bool reset);

    int orientation(int gate) const; ///< from 0 to 3

    /// A gate that gives way.
    struct Push {
        int gate = 0;
        int rotation = 0; ///< the way it turns, 1 or 2
    };
    struct Answer {
        bool blocked = false;
        std::optional<Push> push;
    };

    /// What somebody meets who enters a free grid cell. Who only looks is also told of gates behind
    /// one that would turn.
    Answer ask(Cell at, Gen3Direction direction, bool looks_only = false) const;

    void turn(const Push& push, Gen3Requests& requests);

private:
    struct Gate {
        Cell center; ///< a cell of the map
        int shape;
        int orientation; ///< at first
    };
    struct Pushed;

    bool is_blocked(const Gate& gate, int index, int rotation) const;
    void store(int gate, int orientation);
    static std::span<const Gate> gates_of(Gen3Group group, MapId map);

    const Gen3FieldCamera& camera_;
    Gen3EventData& events_;
    MapId map_{-1, -1};
    std::span<const Gate> gates_;
};

} // namespace tavrel
