/*
 * Starts the bug contest, watches its time and balls, and runs the script that ends it. The state
 * lies in the world's values: the start time, the balls left and the creature caught. The timer
 * check compares these with the world's clock and hands over to the results script, which can also
 * be run directly.
 */
#include "game/world/overworld/encounters/bug_contest.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/map_data.h"
#include "game/world/overworld/encounters/encounter_habits.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/encounters/bug_contest_rules.h"
#include "game/world/script/script_result.h"
#include "game/world/state/progress.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

constexpr int STD_BUG_CONTEST_RESULTS_WARP = 22;

// Start and present are taken in the same form, so that the rules can subtract one from the other.
// The seconds are kept apart from the rest of the time.
ContestStart now(const Overworld& world) {
    return {world.time.day, world.time.hour, world.time.minute, world.second};
}

} // namespace

bool bug_contest_active(const Overworld& world) {
    // The inner call is the overload for state and edition, not this function again. A world that
    // holds no contests answers no whatever its state says.
    return world.wild.contests_are_held && bug_contest_active(*world.state, world.quenloe);
}

void start_bug_contest(Overworld& world) {
    // All three are set in one change, so no creature or ball count of an earlier contest is left
    // over.
    world.state->change([&](WorldValues& values) {
        values.contest_mon = {};
        values.park_balls = Gen2WorldBugContest::BALLS;
        values.bug_contest_started = now(world);
        return true;
    });
}

void withdraw_bug_contestants(Overworld& world, const std::vector<int>& withdrawn) {
    for (int i = 0; i < Gen2WorldBugContest::NUM_CONTESTANTS; ++i) {
        // Each flag is written either way, which also clears earlier withdrawals: with 1 and 3
        // withdrawn, those two flags are set and the others cleared.
        world.state->set_event_flag(EVENT_BUG_CATCHING_CONTESTANT_FIRST + i,
                                    std::ranges::find(withdrawn, i) != withdrawn.end());
    }
}

int bug_contest_minutes_remaining(const Overworld& world) {
    // Outside a contest the stored start is stale, so it is not looked at.
    return bug_contest_active(world) ? Gen2WorldBugContest::minutes_remaining(
                                           world.state->values().bug_contest_started, now(world))
                                     : 0;
}

ScriptResults check_bug_contest_timer(Overworld& world) {
    const WorldValues& values = world.state->values();
    // With exactly 0 seconds left the contest still runs; it is over below that, or as soon as the
    // last ball is gone. Neither counts unless a contest is active.
    const bool over =
        bug_contest_active(world) &&
        (Gen2WorldBugContest::seconds_remaining(values.bug_contest_started, now(world)) < 0 ||
         values.park_balls == 0);
    return over ? run_bug_contest_results(world) : ScriptResults{};
}

ScriptResults run_bug_contest_results(Overworld& world) {
    const auto script = world.data.maps().world_standard_script(STD_BUG_CONTEST_RESULTS_WARP);
    // Without the script in the data nothing runs, and the result is empty.
    if (!script) {
        return {};
    }
    // The script is a standard one and belongs to no map, so the request tells where the player
    // stands.
    ScriptRequest request;
    request.kind = ScriptKind::CONTEST_OVER;
    request.map = world.map->id();
    request.cell = world.player.cell;
    request.bank = script->bank;
    request.script = script->address;
    return run_script(world, std::move(request));
}

} // namespace tavrel
