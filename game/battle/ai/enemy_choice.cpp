/*
 * Decides the enemy's turn in two calls: choose_enemy_slot picks a move slot, and enemy_action
 * wraps a slot into a battle action. Both branch on the trainers_have_routines habit and on a
 * trainer class above zero, so they must agree on who counts as which kind of enemy.
 */
#include "game/battle/ai/enemy_choice.h"

#include "game/battle/ai/gen1_trainer_ai.h"
#include "game/battle/ai/trainer_ai.h"
#include "game/battle/rules/battle.h"
#include "game/battle/rules/battle_habits.h"
#include "game/core/random.h"

namespace tavrel {

int choose_enemy_slot(Battle& battle) {
    if (battle.habits.trainers_have_routines) {
        return Gen1TrainerAI::select_slot(battle, battle.random);
    }
    if (battle.enemy_trainer_class > 0) {
        const auto policy = Gen2BattleAI::trainer_policy(battle.data, battle.enemy_trainer_class,
                                                         battle.in_battle_tower);
        return Gen2BattleAI::choose_slot(battle, battle.rules.ai_move_weights(policy.move_weights),
                                         battle.random);
    }
    // Usable slots are equally likely: with 0 and 2 usable, a draw of 1 picks slot 2. With none
    // usable the answer is slot 0.
    std::vector<int> usable;
    for (int slot = 0; slot < static_cast<int>(battle.enemy().moves.size()); ++slot) {
        if (battle.enemy().can_use(slot)) {
            usable.push_back(slot);
        }
    }
    return usable.empty() ? 0
                          : usable[static_cast<std::size_t>(
                                battle.random.between(0, static_cast<int>(usable.size()) - 1))];
}

BattleAction enemy_action(Battle& battle, int slot) {
    BattleAction action = BattleAction::use_move(slot);
    // Other enemies keep the action's default here.
    if (!battle.habits.trainers_have_routines && battle.enemy_trainer_class > 0) {
        action.ai_item_switch = battle.rules.ai_item_switch(
            Gen2BattleAI::trainer_policy(battle.data, battle.enemy_trainer_class,
                                         battle.in_battle_tower)
                .item_switch);
    }
    return action;
}

} // namespace tavrel
