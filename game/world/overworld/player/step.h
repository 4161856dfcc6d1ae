#pragma once

#include <deque>
#include <string_view>

#include "game/core/screen_frame.h"
#include "game/data/records/map_place.h"

namespace tavrel {

/// What kind of step somebody takes. It decides how long a step of a script lasts and how it is
/// drawn.
enum class StepKind {
    NONE,
    TURN, ///< on the spot
    SLOW_STEP,
    STEP,
    BIG_STEP,
    SLOW_SLIDE_STEP,
    SLIDE_STEP,
    FAST_SLIDE_STEP,
    TURN_AWAY,
    TURN_IN,
    TURN_WATERFALL,
    SLOW_JUMP_STEP,
    JUMP_STEP,
    FAST_JUMP_STEP,
    STEP_DIG, ///< turning round on the spot
    SKYFALL,
};

/// As mods see it and movements name it, such as "jump_step". NONE for any other text.
std::string_view name_of(StepKind kind);
StepKind step_kind_of(std::string_view name);

/// The walker turns round and round meanwhile.
constexpr bool is_spinning(StepKind kind) {
    return kind == StepKind::TURN_AWAY || kind == StepKind::TURN_IN ||
           kind == StepKind::TURN_WATERFALL || kind == StepKind::STEP_DIG;
}

/// The walker's legs stand still.
constexpr bool is_sliding(StepKind kind) {
    return kind == StepKind::SLOW_SLIDE_STEP || kind == StepKind::SLIDE_STEP ||
           kind == StepKind::FAST_SLIDE_STEP;
}

/// Such a step crosses two cells when a script asks for it.
constexpr bool is_jump(StepKind kind) {
    return kind == StepKind::SLOW_JUMP_STEP || kind == StepKind::JUMP_STEP ||
           kind == StepKind::FAST_JUMP_STEP;
}

/// How long things take, in passes: the overworld moves everybody once in a pass of two frames.
inline constexpr int FRAMES_PER_OVERWORLD_PASS = 2;
inline constexpr int STEP_PASSES_WALK = 8, STEP_PASSES_FAST = 4, STEP_PASSES_HOP = 16,
                     STEP_PASSES_TURN = 4, STEP_PASSES_NPC_WALK = 16, STEP_PASSES_BOULDER_PUSH = 16,
                     FORCED_TURN_SLEEP_PASSES = 16;

constexpr int passes_in_frames(int passes) {
    return passes * FRAMES_PER_OVERWORLD_PASS;
}

/// Passes for each cell of a script's step, 0 for kinds that cross none.
int scripted_step_passes(StepKind kind);

/// What becomes of the walker before a step of his.
enum class StepChange { NONE, SHOW, HIDE, REMOVE, SHOW_EMOTE, HIDE_EMOTE };

/// A step that waits for the one before it to end.
struct QueuedStep {
    Cell direction; ///< to where it leads, NO_DIRECTION for a turn or a pause
    int passes = 0;
    bool jumping = false;
    Cell facing; ///< where to look from then on; NO_DIRECTION changes nothing
    StepKind kind = StepKind::NONE;
    bool sliding = false;
    StepChange change = StepChange::NONE;
    bool operator==(const QueuedStep&) const = default;
};
using StepQueue = std::deque<QueuedStep>;

/// The way of all queued steps together.
Cell sum_of(const StepQueue& queue);

/// How much of a step is done, from 0 to 1. `fraction` is the share of the current pass that has
/// gone by, for smooth scrolling.
double step_progress(int remaining, int total, double fraction = 0);

/// Where somebody is drawn, seen from the cell on which the last queued step will end.
PointF step_behind_cells(const StepQueue& queue, Cell direction, int remaining, int total,
                         double fraction = 0);

/// How many pixels a jump is above the ground; negative is up.
int jump_offset_for(double progress);
int jump_offset_at(int spent, int total);

} // namespace tavrel
