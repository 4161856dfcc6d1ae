#pragma once

#include <span>

namespace tavrel {

class GameData;

/// In what the creatures of the generations differ: in battle and in their boxes.
struct GrowthHabits {
    static const GrowthHabits& of(const GameData& data);

    bool have_genders;

    // Stats.

    /// A battler's stats are numbers of their own. Each change works on what is there, and badges
    /// and ailments count once more every time. Otherwise stats are reckoned anew.
    bool changed_stats_are_kept;
    bool special_is_one_stat;

    // Moves that are not its own.

    bool mimicked_moves_share_pp;   ///< with what they replace; otherwise they bring some
    bool mimics_replace_each_other; ///< otherwise the second one fails
    bool transformed_can_be_copied; ///< by another transformation
    bool transforming_ends_disable;

    // Items.

    bool bag_has_pockets;         ///< one of them for balls; otherwise a list names these
    bool (*is_machine)(int item); ///< it teaches a move
    std::span<const int> stones;
    bool raised_pp_takes_any_fill; ///< PP ups let an item that fills a move work on a full one

    /// After a battle the party evolves as if by the stone that has the last battler's number.
    bool battlers_pass_for_stones;

    // Saves.

    bool catching_rates_are_kept; ///< with each creature
    bool boxes_heal;
};

} // namespace tavrel
