/*
 * Keeps constant tables of habits and picks one by the game data, so that code such as mimic_move
 * and stat() can ask for a single habit instead of a generation.
 */
#include "game/growth/growth_habits.h"

#include <array>

#include "game/data/game_data.h"
#include "game/gen1/layout/items.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

// Needs static storage, because the span in the table only points at it.
constexpr std::array STONES = {8, 22, 23, 24, 34, 169};

constexpr GrowthHabits first_generation(bool battlers_pass_for_stones) {
    return {
        .have_genders = false,
        .changed_stats_are_kept = true,
        .special_is_one_stat = true,
        .mimicked_moves_share_pp = true,
        .mimics_replace_each_other = true,
        .transformed_can_be_copied = true,
        .transforming_ends_disable = false,
        .bag_has_pockets = false,
        .is_machine = [](int item) { return Gen1Layout::machine_number(item) != 0; },
        .stones = Gen1Layout::STONE_ITEMS,
        .raised_pp_takes_any_fill = true,
        .battlers_pass_for_stones = battlers_pass_for_stones,
        .catching_rates_are_kept = true,
        .boxes_heal = false,
    };
}
// The two tables differ in battlers_pass_for_stones alone.
constexpr GrowthHabits FIRST_GENERATION = first_generation(true), OSTRIN = first_generation(false);

// Designated initializers must follow the order of the fields in GrowthHabits, so a new habit goes
// in at the same place here and in first_generation.
constexpr GrowthHabits SECOND_GENERATION = {
    .have_genders = true,
    .changed_stats_are_kept = false,
    .special_is_one_stat = false,
    .mimicked_moves_share_pp = false,
    .mimics_replace_each_other = false,
    .transformed_can_be_copied = false,
    .transforming_ends_disable = true,
    .bag_has_pockets = true,
    .is_machine =
        [](int item) { return item >= Gen2Layout::ITEM_TM01 && item <= Gen2Layout::ITEM_BYTE_MAX; },
    .stones = STONES,
    .raised_pp_takes_any_fill = false,
    .battlers_pass_for_stones = false,
    .catching_rates_are_kept = false,
    .boxes_heal = true,
};

} // namespace

// The generation decides first; the id matters only within the first one. The result refers to a
// constant, so callers may keep the reference.
const GrowthHabits& GrowthHabits::of(const GameData& data) {
    return data.generation() != RomRegistry::GEN1 ? SECOND_GENERATION
           : data.id() == RomRegistry::OSTRIN     ? OSTRIN
                                                  : FIRST_GENERATION;
}

} // namespace tavrel
