/*
 * Picks the enemy trainer's action for a turn, starting from a move slot that the caller has
 * already chosen. A switch is considered first, then an item, and the move stands if neither is
 * wanted. Both questions share one Random, so their order decides which bytes later draws get.
 */
#include "game/battle/ai/trainer_ai.h"

#include "game/battle/ai/trainer_items.h"
#include "game/battle/ai/trainer_switching.h"
#include "game/battle/rules/battle.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/trainers.h"
#include "game/options/rules.h"

namespace tavrel::Gen2BattleAI {

// The attributes travel unchanged from the trainer data to code that tests them with the Gen2Rules
// flags, so the two sets must agree or the build stops.
static_assert(Gen2Rules::AI_MOVE_WEIGHTS_MASK == Gen2Layout::AI_MOVE_WEIGHTS_MASK &&
              Gen2Rules::AI_ITEM_SWITCH_MASK == Gen2Layout::AI_ITEM_SWITCH_MASK &&
              Gen2Rules::SWITCH_OFTEN == Gen2Layout::SWITCH_OFTEN &&
              Gen2Rules::SWITCH_RARELY == Gen2Layout::SWITCH_RARELY &&
              Gen2Rules::SWITCH_SOMETIMES == Gen2Layout::SWITCH_SOMETIMES &&
              Gen2Rules::ALWAYS_USE == Gen2Layout::ALWAYS_USE &&
              Gen2Rules::UNKNOWN_USE == Gen2Layout::UNKNOWN_USE &&
              Gen2Rules::CONTEXT_USE == Gen2Layout::CONTEXT_USE);

Policy trainer_policy(const GameData& data, int trainer_class, bool battle_tower) {
    const TrainerAttributes& attributes =
        data.trainers().trainer_class(battle_tower ? 1 : trainer_class).attributes;
    return {attributes.ai_move_weights, attributes.ai_item_switch};
}

BattleAction choose_action(Battle& battle, int item_switch_flags, int move_slot, Random& random) {
    using namespace Gen2Substatus;
    const BattleAction move = BattleAction::use_move(move_slot);
    const BattleMon& enemy = battle.enemy();
    const bool locked_in = enemy.has(RECHARGING | CHARGING | RAMPAGING | ROLLOUT | BIDE);
    if (!battle.is_trainer_battle || locked_in) {
        return move;
    }
    // A held battler skips only the switch; the item question below is still asked.
    if (!battle.player().has(CANT_RUN) && enemy.trapped_turns <= 0) {
        const int index = Gen2AISwitch::decide(battle, item_switch_flags, random);
        // 0 is a valid party index, so only a negative number means staying.
        if (index >= 0) {
            return BattleAction::switch_to(index);
        }
    }
    if (!battle.in_battle_tower && !battle.enemy_items.empty() &&
        Gen2AIItems::is_highest_level(battle.party(Side::ENEMY))) {
        const int item = Gen2AIItems::choose(enemy, battle.enemy_items, item_switch_flags, random);
        if (item != 0) {
            return BattleAction::use_item(item);
        }
    }
    return move;
}

} // namespace tavrel::Gen2BattleAI
