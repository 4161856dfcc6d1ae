/*
 * Keeps a constant table of switches for each of the two generations and hands out a reference to
 * the one that fits the game data. Nothing is built or copied, so callers may ask again at every
 * use and keep the reference.
 */
#include "game/world/screen/scripts/script_habits.h"

#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

constexpr ScriptHabits FIRST_GENERATION = {
    .texts_stay = false,
    .presses_are_asked_for = true,
    .pictures_have_an_arrow = true,
    .maps_have_one_palette = true,
    .gifts_are_announced = true,
    .saving_is_not_asked = true,
    .champions_go_on = true,
    .play_time_counts_in_hall = true,
};

constexpr ScriptHabits SECOND_GENERATION = {
    .texts_stay = true,
    .presses_are_asked_for = false,
    .pictures_have_an_arrow = false,
    .maps_have_one_palette = false,
    .gifts_are_announced = false,
    .saving_is_not_asked = false,
    .champions_go_on = false,
    .play_time_counts_in_hall = false,
};

} // namespace

const ScriptHabits& ScriptHabits::of(const GameData& data) {
    // Whatever is not GEN1 behaves like the second generation.
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

} // namespace tavrel
