/*
 * Holds one constant table of walking habits per generation and picks one by the generation of the
 * game data. The reference that callers get is to a table that lives as long as the program.
 */
#include "game/world/screen/step_habits.h"

#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

// Initializers must stand in the order in which StepHabits declares its fields, so a new habit
// goes to the same place in both tables.
constexpr StepHabits FIRST_GENERATION = {
    .steps_join = false,
    .turning_meets_creatures = false,
    .boulders_raise_dust = false,
    .warps_come_first = true,
    .scripts_follow_people = true,
    .scripted_walks_hold_player = true,

    .cells_answer_arrivals = true,
    .leaps_count = false,
    .only_poison_is_timed = true,
    .fainting_comes_first = true,
    .time_brings_events = false,

    .guests_grow_on_warps = true,
    .guests_breed = false,
};

// Each value is the opposite of the first table's, yet each is set on its own; ask for the habit
// that is meant instead of inferring it from another.
constexpr StepHabits SECOND_GENERATION = {
    .steps_join = true,
    .turning_meets_creatures = true,
    .boulders_raise_dust = true,
    .warps_come_first = false,
    .scripts_follow_people = false,
    .scripted_walks_hold_player = false,

    .cells_answer_arrivals = false,
    .leaps_count = true,
    .only_poison_is_timed = false,
    .fainting_comes_first = false,
    .time_brings_events = true,

    .guests_grow_on_warps = false,
    .guests_breed = true,
};

} // namespace

// Whatever is not GEN1 gets the second table.
const StepHabits& StepHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel
