/*
 * Holds one constant table of rules for each generation and picks between them by game data or by
 * edition id. Only GEN1 selects the first table; any other answer falls to the second.
 */
#include "game/world/state/state_habits.h"

#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"
#include "game/world/state/engine_flags.h"

#pragma GCC diagnostic error "-Wmissing-field-initializers" // no habit is left out

namespace tavrel {

namespace {

// An event number tells of the device here, whereas the other table's -1 hands the question to an
// engine flag.
constexpr StateHabits FIRST_GENERATION = {
    .first_badge = DURNHOLT_BADGE_FIRST,
    .velldex_event = 37,
    .engine_flags_share_bytes = false,
    .creatures_roam = false,
    .tarsel_waits = false,
};

constexpr StateHabits SECOND_GENERATION = {
    .first_badge = 0,
    .velldex_event = -1,
    .engine_flags_share_bytes = true,
    .creatures_roam = true,
    .tarsel_waits = true,
};

} // namespace

// The reference is to a constant that lives as long as the program, so it may be kept after `data`
// is gone.
const StateHabits& StateHabits::of(const GameData& data) {
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

const StateHabits& StateHabits::of_edition(std::string_view id) {
    return RomRegistry::generation_for(id) == RomRegistry::GEN1 ? FIRST_GENERATION
                                                                : SECOND_GENERATION;
}

} // namespace tavrel
