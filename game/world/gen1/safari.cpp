/*
 * Counts the steps of a safari game and ends it. count_safari_step() notes in memory when the
 * steps are used up, and safari_end() takes that note and builds the steps that lead back to the
 * gate. leave_safari() then clears what the game has left in the world.
 */
#include "game/world/gen1/safari.h"

#include <algorithm>
#include <utility>

#include "game/data/records/gen2_world_map.h"
#include "game/gen1/layout/facilities.h"
#include "game/world/gen1/map_script.h"
#include "game/world/state/world_state.h"

namespace tavrel {

using namespace Gen1Layout;

bool safari_runs(const Gen1World& gen1) {
    return gen1.state().is_event_flag_active(IN_SAFARI_ZONE_EVENT);
}

namespace {

/// It says goodbye itself.
bool at_gate(const Gen1World& gen1) {
    return gen1.world.map->number == SAFARI_ZONE_GATE_MAP;
}

} // namespace

bool count_safari_step(Gen1World& gen1) {
    if (!safari_runs(gen1)) {
        return false;
    }
    const int left = gen1.state().values().safari_steps;
    // Looks at the number before it is lowered: with 1 left this step still counts and leaves 0,
    // and the next one ends the game. At the gate the steps go on counting but end nothing.
    gen1.memory.safari_over = left <= 0 && !at_gate(gen1);
    gen1.state().set(&WorldValues::safari_steps, Natural(std::max(left - 1, 0)));
    return gen1.memory.safari_over;
}

Steps safari_end(Gen1World& gen1) {
    // Taken before any return, so that an old note cannot end a later game.
    const bool out_of_steps = std::exchange(gen1.memory.safari_over, false);
    const int balls = gen1.state().values().safari_balls;
    if (!safari_runs(gen1) || at_gate(gen1) || (!out_of_steps && balls > 0)) {
        return {};
    }
    Steps steps;
    // Balls are left only if the steps ran out, so only then is the time called up.
    if (balls > 0) {
        steps.push_back(safari_text(gen1, "times_up"));
    }
    steps.push_back(safari_text(gen1, "game_over"));
    steps.push_back(step::Flag{SAFARI_GAME_OVER_EVENT});
    // Without a known state byte for the gate only this step is left out; the player is still sent
    // there.
    if (const int gate = script_byte_of(gen1, SAFARI_ZONE_GATE_MAP); gate >= 0) {
        steps.push_back(step::MapScript{gate, SAFARI_SCRIPT_LEAVING});
    }
    steps.push_back(step::WarpTo{SAFARI_ZONE_GATE_MAP, SAFARI_GAME_OVER_WARP});
    return steps;
}

void leave_safari(Gen1World& gen1) {
    if (!safari_runs(gen1)) {
        return;
    }
    const int gate = script_byte_of(gen1, SAFARI_ZONE_GATE_MAP);
    gen1.state().clear_event_flag(IN_SAFARI_ZONE_EVENT);
    gen1.state().change([gate](WorldValues& values) {
        // Done in a line of its own, because || would skip it whenever the map state has changed.
        // The result tells whether anything did change.
        const bool balls = std::exchange(values.safari_balls, Natural(0)) != 0;
        return (gate >= 0 && values.gen1_map_scripts.set(gate, 0)) || balls;
    });
}

step::Text safari_text(const Gen1World& gen1, std::string_view name) {
    std::string text = special_text(gen1, "safari", name);
    // Texts missing under the first heading are looked up under the second.
    return {text.empty() ? special_text(gen1, "safari_labels", name) : std::move(text)};
}

} // namespace tavrel
