#pragma once

namespace tavrel {

struct BattleSetup;
struct EncounterRequest;
struct WorldStage;

/// The way from the map into a battle.

/// Whether a battle begins. One that cannot costs the player nothing.
bool meet_wild(WorldStage& stage, const EncounterRequest& encounter);

/// The battle that the running script waits for.
void start_script_battle(WorldStage& stage, const BattleSetup& setup);

} // namespace tavrel
