#pragma once

#include <optional>

#include "game/growth/evolution.h"
#include "game/growth/party.h"
#include "game/save/save_data.h"

namespace tavrel {

/// From the save's creatures to battlers and back. Eggs stay out of every battle and keep their
/// places in the party. Nothing here changes what it is given.
namespace SaveBattleAdapter {

/// Nothing for an egg or an unknown species.
std::optional<BattleMon> to_battle_mon(const GameData& data, const Gen2Rules& rules,
                                       const Gen2SaveMon& mon);

/// What the battler keeps. Where and by whom it was caught, its name and its letter are known only
/// to the save: from_battle_party() fills them in.
Gen2SaveMon from_battle_mon(const BattleMon& battler);

/// The party without its eggs; nothing if nobody is left or somebody cannot be converted.
std::optional<Party> to_battle_party(const GameData& data, const Gen2Rules& rules,
                                     const Gen2SaveData& save);

/// How many eggs the save's party holds; -1 if the battlers cannot be those of this party.
int egg_slots(const Party& battlers, const Gen2SaveData& save);

/// The save with its party as the battle left it.
std::optional<Gen2SaveData> from_battle_party(const GameData& data, const Party& battlers,
                                              const Gen2SaveData& save);

/// What a battle in the world leaves: a lesson or a match over the cable changes nothing, the
/// battle tower heals everybody.
enum class WorldBattle { ORDINARY, FRIENDLY, BATTLE_TOWER };
std::optional<Gen2SaveData> from_world_battle(const GameData& data, WorldBattle kind,
                                              const Party& battlers, const Gen2SaveData& save);

/// The speed of an egg that leads the party, which counts when the player runs; -1 if none leads.
int first_slot_speed(const GameData& data, const Gen2Rules& rules, const Gen2SaveData& save);

/// Where in the save's party a battler stands; -1 for none.
int save_party_index(const Gen2SaveData& save, int battle_index);

/// What the members that grew in a battle evolve into, in the party's order. They stand by their
/// numbers in the battle; the plans name their places in the save.
struct GrownMembers {
    std::vector<int> battlers;
    int time_of_day = 0;
    int active_species = 0; ///< who stood on the field at the end
};
std::vector<EvolutionPlan> evolutions_after_battle(const GameData& data, const Gen2Rules& rules,
                                                   const Gen2SaveData& save,
                                                   const GrownMembers& grown);

/// Whether the player was its first trainer, by number and name.
bool is_own_mon(const Gen2SaveData& save, const Gen2SaveMon& mon);

/// Whether this is the creature that walks along in the third edition of the first generation.
bool is_walking_companion(const GameData& data, const Gen2SaveData& save, const Gen2SaveMon& mon);

} // namespace SaveBattleAdapter

} // namespace tavrel
