#pragma once

#include <array>
#include <optional>

#include "game/data/records/map_place.h"
#include "game/data/records/movement_mode.h"
#include "game/world/rules/field/field_moves.h"

namespace tavrel {

/// The field moves that wait for their text, in the order in which the screen completes them.
enum class FieldMove {
    CUT,
    SURF,
    WHIRLPOOL,
    STRENGTH,
    WATERFALL,
    FLASH,
    HEADBUTT,
    ROCK_SMASH,
};
inline constexpr int FIELD_MOVE_COUNT = static_cast<int>(FieldMove::ROCK_SMASH) + 1;

/// What a field move is about to do. Each move uses the fields named for it.
struct FieldMovePlan {
    Cell cell;       ///< all but flash and strength: the cell it works on
    Cell block_cell; ///< cut, whirlpool
    int block = -1;  ///< the block that takes its place, -1 for none
    Gen2WorldFieldMove::CutAnimation animation{}; ///< cut, whirlpool
    Cell direction;                               ///< surf
    int sprite = 0;                               ///< surf: the player's from then on
    MovementMode mode = MovementMode::SURF;       ///< surf: WALK gets off the water
    int wall_event = -1;                          ///< flash: the flag of a wall that it opens
    int object_index = -1;                        ///< rock smash
    int species = 0;                              ///< strength: whose cry is heard
    bool operator==(const FieldMovePlan&) const = default;
};

/// At most one plan for each move; a change of map drops them all.
using PendingFieldMoves = std::array<std::optional<FieldMovePlan>, FIELD_MOVE_COUNT>;

} // namespace tavrel
