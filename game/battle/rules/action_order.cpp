/*
 * Decides which side acts first by asking a chain of rules, each of which either names a side or
 * returns NONE to pass the question on. Actions that are not moves settle it at once; then come
 * move priority or the fixed out-of-turn moves, held items where they work, and finally speed,
 * which always names a side. The random generator is reached only by the later rules, so asking
 * them out of order would shift every later roll of the battle.
 */
#include "game/battle/rules/action_order.h"

#include "game/battle/moves/move_effect.h"
#include "game/battle/rules/battle_habits.h"
#include "game/core/random.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/growth/held_item.h"

namespace tavrel {

namespace {

constexpr int BASE_PRIORITY = 1;
constexpr int VITAL_THROW = 233;

/// Where moves have no priorities, these act first or last all the same, asked in this order.
struct MoveOutOfTurn {
    int move;
    bool first;
};
constexpr MoveOutOfTurn OUT_OF_TURN[] = {{98, true}, {68, false}};

/// The side that the rule puts first; NONE leaves it to the next.
Side by_move(const PerSide<int>& moves) {
    for (const auto& [move, first] : OUT_OF_TURN) {
        const bool player = moves[Side::PLAYER] == move;
        const bool enemy = moves[Side::ENEMY] == move;
        // If both sides chose the same listed move it cancels out, and the next entry is asked.
        if (player != enemy) {
            // For example, when only the player uses 68, player is true and first is false, so the
            // enemy goes first.
            return player == first ? Side::PLAYER : Side::ENEMY;
        }
    }
    return Side::NONE;
}

Side by_priority(const Battle& battle, const PerSide<int>& moves) {
    const int player = move_priority(battle.data.moves().move(moves[Side::PLAYER]));
    const int enemy = move_priority(battle.data.moves().move(moves[Side::ENEMY]));
    if (player == enemy) {
        return Side::NONE;
    }
    return player > enemy ? Side::PLAYER : Side::ENEMY;
}

/// With two of them the enemy's rolls first.
Side by_quick_claw(Battle& battle) {
    for (const Side side : {Side::ENEMY, Side::PLAYER}) {
        // Returns on the first success, so the player's item is not rolled once the enemy's has
        // fired.
        if (Gen2HeldItem::fires(battle.data, battle.mon(side).item, Gen2HeldItem::QUICK_CLAW,
                                battle.random)) {
            return side;
        }
    }
    return Side::NONE;
}

Side by_speed(Battle& battle) {
    const int player = battle.player().stat(Stat::SPEED);
    const int enemy = battle.enemy().stat(Stat::SPEED);
    if (player != enemy) {
        return player > enemy ? Side::PLAYER : Side::ENEMY;
    }
    // Equal speeds cost one byte: a threshold of 128 would give the player 128 chances in 256.
    return battle.random.byte() < battle.habits.player_wins_ties_below ? Side::PLAYER : Side::ENEMY;
}

Side first_actor(Battle& battle, const PerSide<int>& moves, const PerSide<BattleAction>& actions) {
    // If neither side attacks, the one that comes first in SIDES acts first.
    for (const Side side : SIDES) {
        if (!actions[side].is_move()) {
            return side;
        }
    }
    Side first = battle.habits.moves_have_priorities ? by_priority(battle, moves) : by_move(moves);
    if (first == Side::NONE && battle.habits.held_items_work) {
        first = by_quick_claw(battle);
    }
    return first == Side::NONE ? by_speed(battle) : first;
}

} // namespace

int move_priority(const Move& move) {
    // Tested by number ahead of the switch, so its effect has no say in the result.
    if (move.number == VITAL_THROW) {
        return 0;
    }
    switch (move.effect) {
        case Gen2MoveEffect::PROTECT:
        case Gen2MoveEffect::ENDURE:
            return 3;
        case Gen2MoveEffect::PRIORITY_HIT:
            return 2;
        case Gen2MoveEffect::FORCE_SWITCH:
        case Gen2MoveEffect::COUNTER:
        case Gen2MoveEffect::MIRROR_COAT:
            return 0;
        default:
            return BASE_PRIORITY;
    }
}

std::array<Side, 2> action_order(Battle& battle, const PerSide<int>& chosen_moves,
                                 const PerSide<BattleAction>& actions) {
    const Side first = first_actor(battle, chosen_moves, actions);
    return {first, opponent_of(first)};
}

} // namespace tavrel
