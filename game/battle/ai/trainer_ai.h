#pragma once

#include <array>

#include "game/battle/rules/battle_action.h"

namespace tavrel {

struct Battle;
class GameData;
class Random;

/// How second-generation trainers think.
namespace Gen2BattleAI {

/// What a class of trainers goes by; in the battle tower all go by the first class.
struct Policy {
    int move_weights = 0; ///< a bit for each layer of rules that scores moves
    int item_switch = 0;
};
Policy trainer_policy(const GameData& data, int trainer_class, bool battle_tower = false);

/// Whether the trainer would rather switch or use an item than the move in this slot.
BattleAction choose_action(Battle& battle, int item_switch_flags, int move_slot, Random& random);

/// The enemy's move. `move_weights` select the layers of rules that score the four slots; one of
/// the best is taken.
int choose_slot(Battle& battle, int move_weights, Random& random);
std::array<int, 4> score_slots(Battle& battle, int move_weights, Random& random);

} // namespace Gen2BattleAI

} // namespace tavrel
