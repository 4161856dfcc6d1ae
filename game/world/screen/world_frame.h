#pragma once

namespace tavrel {

struct WorldStage;

/// One frame of the handheld: all that happens on the map, in its order.
void advance_world_frame(WorldStage& stage);

/// What moves is drawn between its places; `share` is that of the next frame which has passed. A
/// pass that lasts longer waits at its beginning.
void scroll_smoothly(WorldStage& stage, double share = 0);

} // namespace tavrel
