#pragma once

namespace tavrel {

struct WorldStage;

/// Every fourth counted step poison hurts whoever has it. Whether a text about it came up.
bool spend_poison_steps(WorldStage& stage);

void advance_poison_flash(WorldStage& stage); ///< once a frame

} // namespace tavrel
