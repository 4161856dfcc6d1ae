#pragma once

#include "game/world/overworld/events/dispatch.h"

namespace tavrel {

struct Overworld;

/// What a script waits for ends here: time, a movement, a sound, or a scene that the screen shows.

/// Once in every frame. When the wait is over the script goes on; its results are the answer.
ScriptResults advance_script_wait_frame(Overworld& world);

/// The scene that a wait without a length is for has ended. Told too early it is kept.
void finish_presentation(Overworld& world);

/// Frames left, -1 while none are counted.
int script_wait_remaining(const Overworld& world);

/// Whether a script still moves the player or anybody else, and how many steps remain to them.
bool scripted_movement_in_progress(const Overworld& world);
bool player_movement_running(const Overworld& world);
int player_steps_remaining(const Overworld& world);
bool object_movement_running(const Overworld& world);
int object_steps_remaining(const Overworld& world);

/// Lets time pass until no wait is left, or so many frames have gone by. The last results that
/// came.
ScriptResults finish_script_waits(Overworld& world, int most_frames = 1024);

} // namespace tavrel
