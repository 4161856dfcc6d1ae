#pragma once

#include "game/data/records/map_place.h"

namespace tavrel {

class GameData;
struct Gen2WorldObject;
struct Overworld;

/// In what the player's steps differ between the two generations.
struct WalkHabits {
    static const WalkHabits& of(const GameData& data);

    // Turning

    /// Whether a press only turns the player. Asked once for each press that may move him.
    bool (*turns_first)(Overworld& world, Cell direction);

    /// Shows the turn; he looks where he turned to already.
    void (*turn)(Overworld& world, int facing_before);

    bool bumps_turn; ///< who walks against something looks at it; otherwise only his walk ends

    // Steps

    bool steps_count_at_once; ///< when they begin; otherwise once they have settled
    bool hops_wait;           ///< over a ledge for the pass after the press, which is heard already
    int start_overrun;        ///< by which a pass lasts longer when a step starts to move; frames
    bool scripted_walks_warp; ///< and go on behind the warp

    /// Whether a boulder moves that the player runs against while strength is on.
    bool (*boulder_yields)(Overworld& world, const Gen2WorldObject& boulder, Cell direction);
};

} // namespace tavrel
