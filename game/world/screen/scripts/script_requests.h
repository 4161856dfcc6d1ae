#pragma once

namespace tavrel {

struct WorldStage;

/// Answers the request that the running script waits with: at once, by a screen that opens, or once
/// a sound or a scene has ended. True if the script has gone on and its results were shown.
bool answer_request(WorldStage& stage);

} // namespace tavrel
