#pragma once

#include "game/world/state/engine_flags.h"

namespace tavrel {

class Gen2WorldState;
class Random;

/// What the flags say about the journey, and what clears them again. `quenloe` as in
/// engine_flags.h.

inline constexpr int EVENT_FOUGHT_HALDRITH_QUENLOE = 821;
inline constexpr int EVENT_BUG_CATCHING_CONTESTANT_FIRST = 1814;
inline constexpr int EVENT_TARSEL_IN_MT_CORRITH = 1890;

int badge_count(const Gen2WorldState& state, bool quenloe);
int badge_mask(const Gen2WorldState& state, bool quenloe); ///< a bit for each badge

bool hall_of_fame(const Gen2WorldState& state);
void set_hall_of_fame(Gen2WorldState& state, bool entered = true);

/// Also told from the flags that older saves kept instead.
bool has_beaten_tarsel(const Gen2WorldState& state);

/// A bit for each of the four groups of letters.
int unlocked_glyvanes(const Gen2WorldState& state, bool quenloe);
bool bargain_merchant_closed(const Gen2WorldState& state, bool quenloe);
bool reached_mercadon(const Gen2WorldState& state, bool quenloe);
bool bug_contest_active(const Gen2WorldState& state, bool quenloe);

// Each answers whether it changed anything.

bool reset_map_reload_flags(Gen2WorldState& state); ///< with every map
bool reset_bike_flags(Gen2WorldState& state, bool quenloe);

/// When the clock passes into a new day, once, with the days that went by. Without a source of
/// chance no trainer's break goes on.
bool reset_daily_flags(Gen2WorldState& state, bool quenloe, Random* random = nullptr, int days = 1);

} // namespace tavrel
