/*
 * Keeps one table of damage rules per generation and hands out the one that fits the game data, so
 * the damage steps can ask about a single rule instead of the generation.
 */
#include "game/battle/rules/damage_habits.h"

#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

// With a least_cut_defense of 0 a defence below 4 can shrink to 0; damage_calc then divides by 1.
constexpr DamageHabits FIRST_GENERATION = {
    .criticals_go_by_speed = true,
    .criticals_ignore_stages = true,
    .criticals_double_the_level = true,
    .large_stats_are_cut_once = true,
    .least_cut_defense = 0,
    .metal_powder_works = false,
    .struggle_has_a_type = true,
    .badges_boost_types = false,
    .last_matchup_is_told = true,
    .resisted_hits_can_vanish = true,
};

constexpr DamageHabits SECOND_GENERATION = {
    .criticals_go_by_speed = false,
    .criticals_ignore_stages = false,
    .criticals_double_the_level = false,
    .large_stats_are_cut_once = false,
    .least_cut_defense = 1,
    .metal_powder_works = true,
    .struggle_has_a_type = false,
    .badges_boost_types = true,
    .last_matchup_is_told = false,
    .resisted_hits_can_vanish = false,
};

} // namespace

// Whatever is not GEN1 gets the second table. Both are constants, so the reference stays valid.
const DamageHabits& DamageHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel
