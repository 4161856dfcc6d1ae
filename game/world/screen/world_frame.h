#pragma once

namespace tavrel {

struct WorldStage;

/// One frame of the handheld: all that happens on the map, in its order.
void advance_world_frame(WorldStage& stage);

} // namespace tavrel
