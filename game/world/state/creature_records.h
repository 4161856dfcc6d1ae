#pragma once

#include <optional>

#include "game/core/numbers.h"

namespace tavrel {

class Gen2WorldState;
struct ContestMon;
struct ContestStart;
struct Gen2SaveMon;

/// Creatures that the world remembers outside the party: the creature index, the day care and the
/// bug-catching contest.

// Creature index. Numbers below 1 stand for no species. Nobody is told: scripts commit a ChangeSet.

void set_species_seen(Gen2WorldState& state, int species, bool seen = true);
void set_species_caught(Gen2WorldState& state, int species, bool caught = true); ///< also seen

/// Letters of the letter species, from 1: those that were caught, in that order, and the first one
/// that was ever seen.
void update_glyvane_dex(Gen2WorldState& state, int form);
void note_first_glyvane_seen(Gen2WorldState& state, int form);

// Day care. Slot 0 is the man's, 1 the lady's.

bool day_care_has_mon(const Gen2WorldState& state, int slot);
void set_day_care_has_mon(Gen2WorldState& state, int slot, bool held);
const std::optional<Gen2SaveMon>& day_care_mon(const Gen2WorldState& state, int slot);
void set_day_care_mon(Gen2WorldState& state, int slot, std::optional<Gen2SaveMon> mon);
void set_day_care_egg(Gen2WorldState& state, std::optional<Gen2SaveMon> egg);

/// Contestants, from 0, who stay away from this contest.
NumberSet withdrawn_bug_contestants(const Gen2WorldState& state);

} // namespace tavrel
