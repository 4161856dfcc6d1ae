#pragma once

#include <optional>

#include "game/core/result.h"
#include "game/data/records/map_place.h"

namespace tavrel {

struct Overworld;

/// What became of a move of the player, within a map or onto another one.
///
/// A refused move has a reason. none() is neither: nothing of the kind applied.
struct MoveResult : Result {
    enum class Kind {
        MOVE,
        TURN, ///< on the spot
        WATER_MOVE,
        EXIT_WATER, ///< he walks from here on
        EDGE_WARP,  ///< he presses against the edge from a carpet: the warp under him is due
        FORCED_TURN,
        FORCED_MOVE,
        LEDGE_HOP,
        CONNECTION,
        WARP,
        SPAWN_WARP,
        DIG_WARP,
        FLY_WARP,
        DUNGEON_WARP, ///< through a hole
    };

    Kind kind = Kind::MOVE;
    MapId from_map;
    Cell from_cell;
    MapId to_map;
    Cell to_cell;

    // Refused
    bool bump = false; ///< with a sound
    bool ledge =
        false; ///< first generation: the hop follows in the next pass, its sound is due now

    /// Pushed instead of walking.
    struct Boulder {
        int index = 0;
        Cell from, to;
    };
    std::optional<Boulder> boulder;

    bool sound_played = false; ///< LEDGE_HOP: with the press before
    int passes = 0;            ///< FORCED_TURN: how long it takes

    bool none() const { return !ok && reason.empty(); }

    static MoveResult nothing();

    /// From where the player is; where he goes is filled in later.
    static MoveResult from(const Overworld& world, Kind kind);
    static MoveResult refused(const Overworld& world, Kind kind, std::string reason);

    /// Done: he is where he went.
    MoveResult& arrived(const Overworld& world);
};

} // namespace tavrel
