#pragma once

#include <span>
#include <string>
#include <vector>

#include "game/growth/battle_mon.h"

namespace tavrel {

struct Evolution;

/// One evolution for the screen that shows it.
struct EvolutionPlan {
    int index = 0; ///< in the save's party
    int old_species = 0, new_species = 0;
    int level = 0;
    std::string evolving_name;
    bool statused = false; ///< it neither cries nor moves
    bool shiny = false;
    bool can_cancel = true;
};

/// When and into what creatures evolve. Nothing here changes a save.
///
/// Questions answer with a row of the species' evolutions, or null.
namespace Gen2Evolution {

inline constexpr int NIGHT = 2; ///< of the times of day; a dark cave is none

const Evolution* level_evolution(const BattleMon& mon, int time_of_day);
const Evolution* item_evolution(const BattleMon& mon, int item);

/// A row that needs a held item uses it up. Time capsules know no held items.
struct TradeEvolution {
    const Evolution* row = nullptr;
    int consumed_item = 0;
};
TradeEvolution trade_evolution(const BattleMon& mon, bool time_capsule = false);

/// Two first-generation editions also take whoever was on the field for a stone, by its number.
const Evolution* tarsel_miravo_stone_row(const BattleMon& mon, int active_species);

bool is_stone(const GameData& data, int item);

/// Changes the battler. It keeps the HP that it lacks. False for a target that cannot be.
bool evolve(BattleMon& mon, int target);

/// A nickname stays; a creature that bore its species' name takes the new one.
std::string nickname_after_evolution(const GameData& data, const std::string& nickname,
                                     int old_species, int new_species);

std::string evolving_text(std::string_view name);
std::string evolved_text(std::string_view name, std::string_view new_species);
std::string stopped_evolving_text(std::string_view name);

/// The plan for a member of the save's party whose row has been found. Nothing if its target cannot
/// be.
std::optional<EvolutionPlan> plan(const BattleMon& mon, int index, const Evolution* row,
                                  bool can_cancel = true);

/// What a member that has grown in a battle evolves into, if anything.
std::optional<EvolutionPlan> plan_after_battle(const BattleMon& mon, int index, int time_of_day,
                                               int active_species = 0);

} // namespace Gen2Evolution

} // namespace tavrel
