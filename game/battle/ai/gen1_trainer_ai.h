#pragma once

#include <array>
#include <optional>
#include <vector>

#include "game/battle/rules/battle_action.h"
#include "game/battle/rules/battle_event.h"

namespace tavrel {

struct Battle;
class Random;

/// How the enemy fights in the first generation.
namespace Gen1TrainerAI {

/// The enemy's move: trainers weigh theirs, wild creatures take any.
int select_slot(Battle& battle, Random& random);

/// The four slots' scores by a trainer's rules; lower is better.
std::array<int, 4> score_slots(Battle& battle, const std::vector<int>& layers, Random& random);

/// What the trainer does instead of the chosen move, if anything. Asked when the enemy is to act.
std::optional<BattleAction> trainer_action(Battle& battle, Random& random);

ItemEffect apply_item(Battle& battle, Side side, int item);

/// Its sound plays before the line that tells of it.
bool sound_comes_first(int item);

} // namespace Gen1TrainerAI

} // namespace tavrel
