#pragma once

#include "game/battle/moves/effect_command.h"
#include "game/battle/moves/status_refusals.h"
#include "game/battle/rules/battle_event.h"
#include "game/battle/rules/side.h"

namespace tavrel {

class GameData;

/// In what the moves of the two generations differ, beyond the steps that each is made of.
struct MoveHabits {
    static const MoveHabits& of(const GameData& data);

    bool old_steps; ///< some effects are made of others than those that mods and pages know

    // Beginning a move.

    bool recharging_comes_first;    ///< among the reasons not to move; otherwise after flinching
    bool waking_costs_the_turn;     ///< whoever wakes up does nothing else
    bool enemy_sleep_is_told_first; ///< and shown afterwards
    bool hidden_suffer_unseen;      ///< no animation for those in the air or below the ground
    PerSide<int> sleeping_anim, confused_anim, in_love_anim; ///< 0: none
    /// Whoever is stopped on the way up or down is seen again but stays out of reach.
    bool stopped_flyers_stay_away;
    bool rampages_have_a_line;  ///< in place of the move's name, from the second turn on
    bool enemies_spend_pp;      ///< otherwise only the player's battlers do
    bool empty_moves_are_tried; ///< though no PP are left

    // Disobeying and confusion.

    struct ObedienceLevel {
        int badge, level;
    };
    std::array<ObedienceLevel, 4> obedience; ///< by badge; the first that the player has counts
    bool disobedience_skips_a_slot;          ///< the one behind the ordered move is never used
    bool confusion_reads_foes_screens;       ///< not the user's own
    bool confusion_hits_with_the_move;       ///< whose type and effect count for the damage
    bool confusion_remembers_criticals;      ///< the enemy's last roll decides
    bool confusion_is_a_pound;               ///< to look at
    bool own_hits_meet_foes_substitute;      ///< when the user stands behind one

    // Whether a move hits.

    bool accuracy_is_staged_like_stats; ///< otherwise it has fractions of its own
    bool full_accuracy_can_miss;        ///< at one roll of 256
    bool sure_moves_reach_everybody;    ///< also who is protected or hidden
    bool recharging_foes_fall_asleep;   ///< without a question
    bool mist_makes_moves_miss;         ///< otherwise it keeps the stats from falling
    bool immunity_ends_the_move;        ///< at once; otherwise later steps may still tell it
    bool misses_have_reasons;           ///< that are told
    bool drops_are_decided_first;       ///< before the hit, once for all that a move lowers
    bool crashing_costs_one_hp;         ///< otherwise an eighth of what the jump would have done
    bool hiding_has_animations;         ///< also coming back; otherwise the picture goes and comes

    // Damage.

    bool substitutes_can_be_drained;   ///< and their damage recoils
    bool substitutes_take_the_last_hp; ///< of whoever makes one
    int struggle_recoil;               ///< the share of the damage, 1 / n, that hurts its user
    int explosion_frames;              ///< of rest before the user faints
    bool explosion_empties_the_bar;    ///< at once, where no animation is shown
    bool one_hit_kos_go_by_speed;      ///< otherwise by level
    bool rage_raises_attack;           ///< with every hit; otherwise its own damage grows

    // Bide.

    bool storing_energy_is_told;
    bool stored_energy_overflows; ///< otherwise it stops at the most
    bool empty_bide_fails;        ///< at once; otherwise it misses

    // Statuses and stats.

    std::span<const StatusRefusal> status_refusals; ///< of moves that are there for a status
    bool sleep_can_be_short;                        ///< one turn
    int rest_turns;                                 ///< the counter that resting begins with
    bool rest_ends_bad_poison;                      ///< otherwise its counter goes on
    bool own_type_wards_off_all;   ///< side effects of moves; otherwise only burns and ice
    bool only_ground_stops_shocks; ///< otherwise every immunity keeps paralysis away
    bool fallen_take_no_effects;   ///< no roll either when the hit will have struck them down
    int paralysis_frames;          ///< of rest before it is shown
    bool full_stats_are_misses;    ///< when a move cannot raise any further

    // Single moves.

    bool mimic_chooses_freely;       ///< among the foe's moves; otherwise it takes the last
    bool metronome_calls_known_ones; ///< all but itself; otherwise a dozen are left out as well
    bool transform_keeps_last_move;
    bool transform_reaches_hidden;
    bool disable_chooses_freely; ///< among the foe's moves; otherwise it takes the last
    bool disable_can_be_short;   ///< one turn
    bool long_rampages;          ///< a turn more, and confusion as from any other move
    bool seeds_pass_substitutes;
    BattleEventType grass_refuses_seeds; ///< how that is told
    EffectCommand next_hit;              ///< where the second and later hits begin
    bool heal_misreads_wounds;           ///< some count as none
};

} // namespace tavrel
