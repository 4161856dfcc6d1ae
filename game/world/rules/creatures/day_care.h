#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/growth/battle_mon.h"

namespace tavrel {

class Gen2SaveData;
class Gen2WorldState;
struct Species;

/// The day care of both generations: who may be left, how they grow, what taking them back costs,
/// and what the second generation's two guests have together. No money moves here.
///
/// Slot 0 is the man's, slot 1 the lady's. The first generation has only the man.
namespace Gen2WorldDayCare {

inline constexpr int SPECIES_MORVIP = 132; ///< breeds with any other
inline constexpr int EGG_LEVEL = 5;

// Leaving and taking back

/// Why a member may not be left, as the day care's texts are named; empty if it may.
std::string_view deposit_refusal(const GameData& data, const Gen2SaveData& save, int party_index);
bool deposit(Gen2WorldState& state, Gen2SaveData& save, int slot, int party_index);

int grown_level(const GameData& data, const Gen2SaveMon& mon);
int level_growth(const GameData& data, const Gen2SaveMon& mon);
int price_to_retrieve(int levels_grown);

/// Who came back, and where it stands; nothing with a full party or an empty slot.
struct Retrieved {
    int party_index = -1, species = 0, level = 0, previous_level = 0;
};
std::optional<Retrieved> retrieve(Gen2WorldState& state, Gen2SaveData& save, const GameData& data,
                                  int slot);

// Breeding

/// How two get along: 0 not at all, 255 too much alike; between them, higher is better.
int compatibility(const GameData& data, const Gen2SaveMon& man, const Gen2SaveMon& lady);
std::string_view compatibility_text_key(int value);

/// Who comes before a species in its evolution, or the species itself.
int pre_evolution(const GameData& data, int species);

Gen2SaveMon make_egg(const GameData& data, const Gen2SaveMon& man, const Gen2SaveMon& lady,
                     const Gen2SaveData& player, Random& random);

/// After a deposit or a collected egg: if both get along, their egg is made now and found later.
bool init_breeding(Gen2WorldState& state, const GameData& data, const Gen2SaveData& player,
                   Random& random);

/// A counted step of the player: everybody grows; true when an egg was found.
bool step(Gen2WorldState& state, const GameData& data, Random& random);

/// Hands the egg over: its place in the party, or -1 without an egg or room.
int give_egg(Gen2WorldState& state, Gen2SaveData& save);

// First generation

void gen1_step(Gen2WorldState& state);

/// What the man says of his guest; nothing without one.
struct Visit {
    int level = 0, growth = 0, price = 0, species = 0;
    std::string nickname;
};
std::optional<Visit> gen1_visit(Gen2WorldState& state, const GameData& data);

} // namespace Gen2WorldDayCare

} // namespace tavrel
