#pragma once

namespace tavrel {

class GameData;

/// In what the two generations reckon damage differently.
struct DamageHabits {
    static const DamageHabits& of(const GameData& data);

    bool criticals_go_by_speed;      ///< the species'; otherwise by levels that moves and items add
    bool criticals_ignore_stages;    ///< always; otherwise only when those favour the defender
    bool criticals_double_the_level; ///< otherwise the damage
    bool large_stats_are_cut_once;   ///< otherwise most cartridges go on until they fit
    int least_cut_defense;
    bool metal_powder_works;
    bool struggle_has_a_type;
    bool badges_boost_types;
    bool last_matchup_is_told;     ///< of a defender's two types; otherwise both together
    bool resisted_hits_can_vanish; ///< and count as misses; otherwise 1 is left
};

} // namespace tavrel
