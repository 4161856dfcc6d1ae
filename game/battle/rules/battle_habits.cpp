#include "game/battle/rules/battle_habits.h"

#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/growth/status.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

// Designators must stand in the order of the struct. A tie limit of 129 gives the player the rolls
// 0 to 128, which is 129 of 256 and so just over half.
constexpr BattleHabits FIRST_GENERATION = {
    .moves_have_priorities = false,
    .held_items_work = false,
    .player_wins_ties_below = 129,
    .trainers_have_routines = true,
    .enemies_choose_early = false,
    .binding_holds_the_foe = true,
    .raging_never_ends = true,
    .goes_on_unasked = Gen2Substatus::RAGE,
    .helpless_choose_no_move = true,
    .flinches_outlive_recharging = false,
    .battlers_can_be_kept_in = false,
    .wild_foes_flee = false,
    .one_damage_for_both = true,
    .screens_leave_with_their_maker = true,
    .ice_can_melt = false,
    .wounds_grow_with_poison = true,
    .foe_faint_frames = 0,
    .largest_prize = 9999,
    .mother_saves = false,
    .results_are_numbered = true,
    .gym_battles_please = false,
    .link_battles_can_be_drawn = false,
    .experience_is_shared_by_bag = true,
    .levels_are_gained_at_once = true,
    .fanfare_waits_for_gains = false,
    .transformed_learn_at_once = true,
    .forgetting_ends_disable = false,
    .raised_stats_are_shown = true,
    .x_items_can_be_wasted = true,
    .ethers_fill_copied_moves = true,
    .medicine_clears_the_battle = false,
    .trainer_healing_sound = 0,
};

// Here the limit of 128 splits ties evenly, 128 rolls to each side. A largest prize of 0 means no
// cap, not no prize.
constexpr BattleHabits SECOND_GENERATION = {
    .moves_have_priorities = true,
    .held_items_work = true,
    .player_wins_ties_below = 128,
    .trainers_have_routines = false,
    .enemies_choose_early = true,
    .binding_holds_the_foe = false,
    .raging_never_ends = false,
    .goes_on_unasked = Gen2Substatus::ROLLOUT,
    .helpless_choose_no_move = false,
    .flinches_outlive_recharging = true,
    .battlers_can_be_kept_in = true,
    .wild_foes_flee = true,
    .one_damage_for_both = false,
    .screens_leave_with_their_maker = false,
    .ice_can_melt = true,
    .wounds_grow_with_poison = false,
    .foe_faint_frames = 60,
    .largest_prize = 0,
    .mother_saves = true,
    .results_are_numbered = false,
    .gym_battles_please = true,
    .link_battles_can_be_drawn = true,
    .experience_is_shared_by_bag = false,
    .levels_are_gained_at_once = false,
    .fanfare_waits_for_gains = true,
    .transformed_learn_at_once = false,
    .forgetting_ends_disable = true,
    .raised_stats_are_shown = false,
    .x_items_can_be_wasted = false,
    .ethers_fill_copied_moves = false,
    .medicine_clears_the_battle = true,
    .trainer_healing_sound = Gen2Sfx::SFX_FULL_HEAL,
};

} // namespace

const BattleHabits& BattleHabits::of(const GameData& data) {
    // Whatever is not the first generation gets the second table. The reference is to a constant
    // that lives as long as the program, so a battle may keep it.
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel
