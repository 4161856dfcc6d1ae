/*
 * Holds three fixed sets of habits and picks the one that fits the game data.
 */
#include "game/world/overworld/events/event_habits.h"

#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

constexpr EventHabits FIRST_GENERATION = {
    .maps_run_themselves = true,
    .bc_ball_is_given = false,
    .bc_ball_takes_an_errand = false,
};

constexpr EventHabits SECOND_GENERATION = {
    .maps_run_themselves = false,
    .bc_ball_is_given = true,
    .bc_ball_takes_an_errand = true,
};

// Differs from SECOND_GENERATION in the errand alone, without which bc_ball_request() gives
// nothing.
constexpr EventHabits QUENLOE = {
    .maps_run_themselves = false,
    .bc_ball_is_given = true,
    .bc_ball_takes_an_errand = false,
};

} // namespace

// The generation is asked first; the profile counts only for other data. The reference is to a
// constant and stays valid.
const EventHabits& EventHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION
           : data.is_quenloe_profile()            ? QUENLOE
                                                  : SECOND_GENERATION;
}

} // namespace tavrel
