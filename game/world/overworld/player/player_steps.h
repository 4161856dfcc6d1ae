#pragma once

#include <optional>

#include "game/core/result.h"
#include "game/data/records/map_place.h"
#include "game/data/records/movement_mode.h"
#include "game/world/overworld/player/step.h"

namespace tavrel {

struct Overworld;

/// The machine that shows the player's steps. Whoever starts or queues one has already moved the
/// player to the cell where it ends.

/// Begins at once and drops what is queued.
void start_player_step(Overworld& world, Cell direction, int passes, bool jumping = false,
                       StepKind kind = StepKind::STEP);

/// Follows the steps under way. A turn on the spot has neither direction nor passes.
void queue_player_step(Overworld& world, Cell direction, int passes, bool jumping = false,
                       Cell facing = NO_DIRECTION, StepKind kind = StepKind::STEP);
void queue_player_step(Overworld& world, QueuedStep next);

/// Where the player stands, or the step under way ends: queued steps lead on from there.
Cell reached_cell(const Overworld& world);

/// Forgets every step, and what was to follow them.
void clear_player_step(Overworld& world);

/// Once in every pass; false while the player stands.
bool advance_player_step_pass(Overworld& world);

/// Frames by which the pass that has just run lasts longer.
int take_pass_overrun_frames(Overworld& world);

// First generation

/// After a warp onto a door the player takes a step down by himself. True if he does.
bool gen1_step_out_of_door(Overworld& world);

/// A floor of arrows that turns the player round; its arrows change with every step.
struct Gen1Spinner {
    int tileset = 0;
    bool alternate = false;
    bool operator==(const Gen1Spinner&) const = default;
};
std::optional<Gen1Spinner> gen1_spinner(const Overworld& world);

/// The player is seen to have turned one pass later, in this frame.
bool gen1_turn_appears(const Overworld& world);
bool gen1_turned_this_pass(const Overworld& world);

} // namespace tavrel
