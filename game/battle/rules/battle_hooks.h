#pragma once

#include <string>
#include <vector>

#include "game/battle/moves/move_effects.h"
#include "game/core/record.h"
#include "game/data/records/battle_note.h"

namespace tavrel {

/// Who took part when experience is handed out, by party index.
struct ExperienceContext {
    std::vector<int> participants, exp_share_holders, living;
    bool is_trainer_battle = false;
};

/// What mods change about battles. Without a mod host this class itself answers: they change
/// nothing. The battle holds the answers within their limits.
class BattleHooks {
public:
    virtual ~BattleHooks() = default;

    /// Part of the plain award that members get who did nothing for it, 0 to 1.
    virtual double experience_bystander_share(const ExperienceContext&) { return 0.0; }

    /// What every award is multiplied by, 0.1 to 10.
    virtual double experience_scale() { return 1.0; }

    /// Whether catching a creature gives experience.
    virtual bool awards_catch_experience() { return false; }

    /// Notes over the battle's picture, for a record of what is seen there.
    virtual bool annotates_battles() const { return false; }
    virtual std::vector<BattleNote> battle_info_placements(const Record& /*seen*/) { return {}; }

    /// A mod's effect did something that cannot be done.
    virtual void report(int /*effect*/, const std::string& /*message*/) {}

    MoveEffects effects;
};

} // namespace tavrel
