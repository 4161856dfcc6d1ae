#include "game/battle/moves/move_habits.h"

#include "game/battle/rules/residuals.h"
#include "game/data/game_data.h"
#include "game/gen1/layout/battle_animation.h"
#include "game/growth/status.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

// For an animation that is the same whichever side acts.
constexpr PerSide<int> both(int animation) {
    return {{animation, animation}};
}

// An empty in_love_anim holds 0 for both sides, which play_status_anim takes for no animation.
// Obedience rows run from the highest badge down, since the first one that the player has counts:
// with badges 3 and 6 it is the row of 6, level 70, not 50. Later hits begin at next_hit, here the
// animation, so steps that stand before it, such as a critical roll, are not repeated.
// stopped_flyers_stay_away also keeps cancel_long_move from clearing the flags of hiding.
constexpr MoveHabits FIRST_GENERATION = {
    .old_steps = true,

    .recharging_comes_first = false,
    .waking_costs_the_turn = true,
    .enemy_sleep_is_told_first = false,
    .hidden_suffer_unseen = false,
    .sleeping_anim = {Gen1Layout::ANIM_ID_SLP},
    .confused_anim = {Gen1Layout::ANIM_ID_CONF},
    .in_love_anim = {},
    .stopped_flyers_stay_away = true,
    .rampages_have_a_line = true,
    .enemies_spend_pp = false,
    .empty_moves_are_tried = true,

    .obedience = {{{7, 101}, {6, 70}, {3, 50}, {1, 30}}},
    .disobedience_skips_a_slot = true,
    .confusion_reads_foes_screens = true,
    .confusion_hits_with_the_move = false,
    .confusion_remembers_criticals = false,
    .confusion_is_a_pound = true,
    .own_hits_meet_foes_substitute = true,

    .accuracy_is_staged_like_stats = true,
    .full_accuracy_can_miss = true,
    .sure_moves_reach_everybody = true,
    .recharging_foes_fall_asleep = true,
    .mist_makes_moves_miss = true,
    .immunity_ends_the_move = true,
    .misses_have_reasons = false,
    .drops_are_decided_first = true,
    .crashing_costs_one_hp = true,
    .hiding_has_animations = true,

    .substitutes_can_be_drained = true,
    .substitutes_take_the_last_hp = true,
    .struggle_recoil = 2,
    .explosion_frames = 0,
    .explosion_empties_the_bar = false,
    .one_hit_kos_go_by_speed = true,
    .rage_raises_attack = true,

    .storing_energy_is_told = false,
    .stored_energy_overflows = true,
    .empty_bide_fails = true,

    .status_refusals = StatusRefusals::FIRST_GENERATION,
    .sleep_can_be_short = true,
    .rest_turns = Gen2Status::REST_SLEEP_TURNS,
    .rest_ends_bad_poison = false,
    .own_type_wards_off_all = true,
    .only_ground_stops_shocks = true,
    .fallen_take_no_effects = true,
    .paralysis_frames = 0,
    .full_stats_are_misses = false,

    .mimic_chooses_freely = true,
    .metronome_calls_known_ones = true,
    .transform_keeps_last_move = true,
    .transform_reaches_hidden = true,
    .disable_chooses_freely = true,
    .disable_can_be_short = true,
    .long_rampages = true,
    .seeds_pass_substitutes = true,
    .grass_refuses_seeds = BattleEventType::EVADED,
    .next_hit = "moveanimnosub"_command,
    .heal_misreads_wounds = true,
};

// Resting begins one higher than in the first table because waking does not cost the turn here.
// check_sleep ticks before it looks, so a counter of n loses n turns where the waking turn is lost
// too, and n - 1 where it is not; the extra one evens that out. Struggle's divisor is 4 instead of
// 2: 40 damage hurts its user for 10, not 20. Later hits go back to the critical step, so each
// rolls anew.
constexpr MoveHabits SECOND_GENERATION = {
    .old_steps = false,

    .recharging_comes_first = true,
    .waking_costs_the_turn = false,
    .enemy_sleep_is_told_first = true,
    .hidden_suffer_unseen = true,
    .sleeping_anim = both(BattleAnim::SLEEPING),
    .confused_anim = both(BattleAnim::CONFUSED),
    .in_love_anim = both(BattleAnim::IN_LOVE),
    .stopped_flyers_stay_away = false,
    .rampages_have_a_line = false,
    .enemies_spend_pp = true,
    .empty_moves_are_tried = false,

    .obedience = {{{7, 101}, {5, 70}, {3, 50}, {1, 30}}},
    .disobedience_skips_a_slot = false,
    .confusion_reads_foes_screens = false,
    .confusion_hits_with_the_move = true,
    .confusion_remembers_criticals = true,
    .confusion_is_a_pound = false,
    .own_hits_meet_foes_substitute = false,

    .accuracy_is_staged_like_stats = false,
    .full_accuracy_can_miss = false,
    .sure_moves_reach_everybody = false,
    .recharging_foes_fall_asleep = false,
    .mist_makes_moves_miss = false,
    .immunity_ends_the_move = false,
    .misses_have_reasons = true,
    .drops_are_decided_first = false,
    .crashing_costs_one_hp = false,
    .hiding_has_animations = false,

    .substitutes_can_be_drained = false,
    .substitutes_take_the_last_hp = false,
    .struggle_recoil = 4,
    .explosion_frames = 3,
    .explosion_empties_the_bar = true,
    .one_hit_kos_go_by_speed = false,
    .rage_raises_attack = false,

    .storing_energy_is_told = true,
    .stored_energy_overflows = false,
    .empty_bide_fails = false,

    .status_refusals = StatusRefusals::SECOND_GENERATION,
    .sleep_can_be_short = false,
    .rest_turns = Gen2Status::REST_SLEEP_TURNS + 1,
    .rest_ends_bad_poison = true,
    .own_type_wards_off_all = false,
    .only_ground_stops_shocks = false,
    .fallen_take_no_effects = false,
    .paralysis_frames = 30,
    .full_stats_are_misses = true,

    .mimic_chooses_freely = false,
    .metronome_calls_known_ones = false,
    .transform_keeps_last_move = false,
    .transform_reaches_hidden = false,
    .disable_chooses_freely = false,
    .disable_can_be_short = false,
    .long_rampages = false,
    .seeds_pass_substitutes = false,
    .grass_refuses_seeds = BattleEventType::NO_EFFECT,
    .next_hit = "critical"_command,
    .heal_misreads_wounds = false,
};

} // namespace

// Whatever is not the first generation gets the second table. The reference points to a constant,
// so it outlives the game data that was asked.
const MoveHabits& MoveHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel
