#pragma once

#include "game/world/screen/screen_state.h"

namespace tavrel {

struct TradeScene;
struct WorldStage;

/// The movie of a trade, with a person on the map or over the cable, and the evolution that it may
/// bring about.
void show_trade(WorldStage& stage, const TradeScene& trade, Then after);

} // namespace tavrel
