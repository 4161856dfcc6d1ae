#pragma once

#include <cstdint>

namespace tavrel {

class GameData;

/// In what the battles of the two generations differ: turns, trainers, experience, items.
///
/// What the moves do is in MoveHabits, how damage is reckoned in DamageHabits.
struct BattleHabits {
    static const BattleHabits& of(const GameData& data);

    // Who acts, and when.

    bool moves_have_priorities;  ///< by their effect; otherwise two of them act first or last
    bool held_items_work;        ///< what battlers hold; otherwise a catching rate stands there
    int player_wins_ties_below;  ///< the roll out of 256 that decides between equally fast ones
    bool trainers_have_routines; ///< one for each class, in place of weights and flags
    bool enemies_choose_early;   ///< when the turn opens, not when the player has chosen
    bool binding_holds_the_foe;  ///< it does nothing as long as it is bound
    bool raging_never_ends;      ///< the battler gets no other command

    /// The substatus besides those of both generations that chooses for the player.
    std::uint32_t goes_on_unasked;
    bool helpless_choose_no_move;     ///< who sleeps, is frozen, binds or is bound
    bool flinches_outlive_recharging; ///< the new turn does not clear them then
    bool battlers_can_be_kept_in;     ///< by a look or a binding move
    bool wild_foes_flee;              ///< some species, by their own will

    // The field.

    /// One number holds the last damage, whoever dealt it. Counter and Bide read it, and so do
    /// binding moves. Otherwise each side knows what it has taken.
    bool one_damage_for_both;
    bool screens_leave_with_their_maker; ///< and last until then; otherwise for some turns
    bool ice_can_melt;                   ///< at the end of a turn
    bool wounds_grow_with_poison;        ///< burns and seeds too, by the counter of bad poison
    int foe_faint_frames;                ///< of rest when a foe has fainted

    // What the player gets.

    int largest_prize;                ///< 0: it wraps at two bytes
    bool mother_saves;                ///< some of the prize, which is then reckoned in quarters
    bool results_are_numbered;        ///< scattered coins and the companion go by that
    bool gym_battles_please;          ///< the party is happier for them
    bool link_battles_can_be_drawn;   ///< when nobody is left on either side
    bool experience_is_shared_by_bag; ///< with everybody, by an item there; otherwise by holders
    bool levels_are_gained_at_once;   ///< and what the skipped ones teach is lost
    bool fanfare_waits_for_gains;     ///< no music for a victory that nobody learns from
    bool transformed_learn_at_once;   ///< a new move even takes the place of a copied one
    bool forgetting_ends_disable;

    // Items.

    bool raised_stats_are_shown;     ///< an animation for the player's X item
    bool x_items_can_be_wasted;      ///< on somebody who has their effect
    bool ethers_fill_copied_moves;   ///< whatever the battler knows at the moment
    bool medicine_clears_the_battle; ///< it ends confusion and bad poison, and penalties go
    int trainer_healing_sound;       ///< with the bar, when a trainer's item heals; 0: none
};

} // namespace tavrel
