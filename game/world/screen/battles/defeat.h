#pragma once

#include <string>
#include <string_view>

namespace tavrel {

struct WorldStage;

/// A run with one catch per area, in which every creature has a name and whoever faints is gone.
bool is_brennock(const WorldStage& stage);

/// It is over: nobody is left who could fight.
bool run_ends_here(const WorldStage& stage);

/// The same once a contest is over in which the last one was lost. Nothing else would end the run
/// then: no trainer challenges who has nobody.
bool run_ended_in_contest(const WorldStage& stage);

/// Writes that at once, before it is told: who leaves meanwhile must not go on with the boxes.
void keep_end_of_run(WorldStage& stage);

/// Nobody in the party can go on: the player loses half of his money and wakes up where he last
/// rested. A contest only ends; a run with one catch per area is over.
void start_whiteout(WorldStage& stage);

/// What is said then: `own` names the first generation's words, which are others in a battle.
std::string defeat_text(const WorldStage& stage, bool run_ends, std::string_view own);

/// The same without the texts, for whoever has shown his own.
void finish_whiteout(WorldStage& stage);

} // namespace tavrel
