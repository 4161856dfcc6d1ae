#pragma once

#include "game/battle/rules/battle.h"
#include "game/battle/rules/damage.h"
#include "game/core/random.h"
#include "game/data/creatures/move_data.h"

namespace tavrel {

/// What a second-generation trainer thinks about its battler's four moves. Rules read the situation
/// here and change scores; lower is better.
class MoveThoughts {
public:
    using Scores = std::array<int, BattleMon::MAX_MOVES>;

    MoveThoughts(Battle& battle, Random& random);

    Battle& battle;
    BattleMon& own; ///< whose move is chosen
    BattleMon& foe;
    const bool has_bench, foe_has_bench; ///< somebody else could fight
    const int matchup_score;
    const int party_status; ///< all ailments of the party together

    Scores scores{};
    void discourage(int slot, int by) { scores[static_cast<std::size_t>(slot)] += by; }
    void encourage(int slot, int by) { scores[static_cast<std::size_t>(slot)] -= by; }

    /// 0 to 255. Rules draw only when they come to it.
    int roll() { return random_.byte(); }
    Random& random() { return random_; }

    bool can_use(int slot) const { return own.can_use(slot); }
    const Move& move_in(int slot) const { return move(own.move_at(slot)); }
    const Move& move(int number) const;

    int matchup(int type, const BattleMon& target) const; ///< in tenths
    int estimated_damage(const Move& move, bool constant = true);

    bool is_faster() { return own.stat(Stat::SPEED) > foe.stat(Stat::SPEED); }
    bool knows_effect(int effect) const;

    static bool above_half(const BattleMon& mon) { return mon.hp * 2 > mon.max_hp(); }
    static bool above_quarter(const BattleMon& mon) { return mon.hp * 4 > mon.max_hp(); }
    static bool is_unhurt(const BattleMon& mon) { return mon.hp >= mon.max_hp(); }
    static bool is_badly_poisoned(const BattleMon& mon) { return mon.toxic_counter > 0; }

private:
    Random& random_;
};

/// Rules for moves by their effect: smart_rules.cpp and smart_long_rules.cpp.
void apply_smart_layer(MoveThoughts& thoughts);

/// One slot under the eyes of a rule.
struct SlotThought {
    MoveThoughts& all;
    const int slot;
    BattleMon& own;
    BattleMon& foe;

    SlotThought(MoveThoughts& thoughts, int slot)
        : all(thoughts), slot(slot), own(thoughts.own), foe(thoughts.foe) {}

    void encourage(int by) { all.encourage(slot, by); }
    void discourage(int by) { all.discourage(slot, by); }
    int roll() { return all.roll(); }
    const Move& move() const { return all.move_in(slot); }
};

/// A rule of smart_long_rules.cpp by its effect, or null.
using SmartRule = void (*)(SlotThought&);
SmartRule long_smart_rule(int effect);

/// Moves that are worth copying or taking away.
bool is_useful_move(int number);

} // namespace tavrel
