#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "game/data/records/map_place.h"
#include "game/data/records/movement_mode.h"
#include "game/world/overworld/player/step.h"

namespace tavrel {

/// Who is played, and where he stands.
struct Player {
    /// Where the last queued step ends. Drawing takes off what is still to be walked.
    Cell cell;
    int facing = FACING_DOWN;
    MovementMode mode = MovementMode::WALK;
    int sprite = 1;

    bool run_held = false; ///< written by the screen in each pass, like the next
    bool b_held = false;

    /// 0 while standing, else TURNING plus the facing of the last step.
    int turning = 0;
    static constexpr int TURNING = 128;

    // Set by the host whenever the save changes.
    int id = -1; ///< the trainer's number, -1 if unset
    std::string name;
    bool female = false;
};

/// The player's step under way, and those that wait behind it. player_steps.h moves it.
struct PlayerStep {
    Cell direction;               ///< two cells for a hop, NO_DIRECTION for a turn or a pause
    int total = 0, remaining = 0; ///< passes; the step is in progress while some remain
    StepKind kind = StepKind::NONE;
    bool jumping = false;
    bool sliding = false;
    bool began = false; ///< and no grass has rustled for it yet

    StepQueue queue;
    bool scripted = false; ///< the steps were queued

    /// Called once when the whole chain has ended. A change of map drops it.
    std::function<void()> tail;

    static constexpr int WALK_COUNTS = 16;
    int walk_counter = 0; ///< 0 to 15, four to a walking frame; runs on from step to step
    int spin_frame = 0;
    std::int64_t landed_frame = -1; ///< the frame in which the last step landed

    // Set by scripts for the steps that follow.
    bool slides = false;
    bool fixed_facing = false;

    bool companion_told = true; ///< that this step moves
    bool song_due = false;      ///< he gets about in another way, which nobody has heard yet
    int overrun_frames = 0;     ///< by which the current pass lasts longer, in the first generation

    bool in_progress() const { return remaining > 0; }
};

/// The first generation: how it turns before it walks, and what hangs on its steps.
struct Gen1Walk {
    int turn_shown = -1; ///< the facing before the last turn, drawn for one pass more
    std::int64_t turn_frame = 0;
    bool turn_armed = true;
    Cell last_stop, moving;

    bool spinning = false; ///< a floor of arrows turns the player round
    int spin_facing = FACING_DOWN;

    bool connection_landing = false; ///< the step under way leads onto another map
    bool hop_landed = false;         ///< in the last pass
    bool standing_on_door = false;   ///< one step down follows by itself

    Cell ledge_pending; ///< a hop that waits for the next pass
    bool boulder_tried = false;
    int last_boulder = -1;
    int dust_facing = -1;
};

} // namespace tavrel
