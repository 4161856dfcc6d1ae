#pragma once

namespace tavrel {

class GameData;
struct BattleOrder;
struct BattleSetup;
struct EncounterRequest;
struct FightOrder;
class Gen2SaveData;
struct WorldStage;

/// The way from the map into a battle.

/// Whether a battle begins. None does while another one is under way.
bool meet_wild(WorldStage& stage, const EncounterRequest& encounter);

/// The battle that the running script waits for.
void start_script_battle(WorldStage& stage, const BattleSetup& setup);

/// Any battle: its music plays, the map gives way, and the battle opens.
bool start_battle(WorldStage& stage, FightOrder order);
void advance_battle_transition(WorldStage& stage); ///< once a frame

/// Tells a battle the player's name and of the eggs that travel along.
void add_player(BattleOrder& order, const Gen2SaveData& save, const GameData& data);

/// The map gives way, or the battle is fought.
bool battle_under_way(const WorldStage& stage);

} // namespace tavrel
