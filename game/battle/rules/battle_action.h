#pragma once

#include <cstdint>
#include <optional>

namespace tavrel {

/// What a side does with its turn.
struct BattleAction {
    enum class Type : std::uint8_t { MOVE, SWITCH, RUN, ITEM };

    Type type = Type::MOVE;
    int slot = 0;   ///< of the move
    int index = -1; ///< of the party member that comes in
    int item = 0;

    /// An enemy trainer's way with items and switches. With it the battle asks once whether it
    /// would rather do that.
    std::optional<int> ai_item_switch;

    bool spent = false;      ///< was carried out earlier in the turn
    bool trainer_ai = false; ///< a first-generation trainer thought of it when about to act

    static BattleAction use_move(int slot) { return {.slot = slot}; }
    static BattleAction switch_to(int index) { return {.type = Type::SWITCH, .index = index}; }
    static BattleAction run_away() { return {.type = Type::RUN}; }
    static BattleAction use_item(int item) { return {.type = Type::ITEM, .item = item}; }

    bool is_move() const { return type == Type::MOVE; }
    bool is_switch() const { return type == Type::SWITCH; }
    bool is_run() const { return type == Type::RUN; }
    bool is_item() const { return type == Type::ITEM; }
};

} // namespace tavrel
