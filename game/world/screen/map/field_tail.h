#pragma once

#include "game/world/screen/screen_state.h"

namespace tavrel {

struct WorldStage;

/// What a field move still has to do once its text has been read: sounds, effects and fades, each
/// after the one before. Every button is lost meanwhile.

void add_to_tail(WorldStage& stage, TailStep::Wait wait, Then call = {});
void advance_tail(WorldStage& stage); ///< once a frame

} // namespace tavrel
