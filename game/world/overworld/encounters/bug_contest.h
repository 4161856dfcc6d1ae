#pragma once

#include <string_view>
#include <vector>

#include "game/world/overworld/events/dispatch.h"

namespace tavrel {

/// The bug-catching contest as it runs in the park. Its rules are Gen2WorldBugContest's.

bool bug_contest_active(const Overworld& world);

/// Hands out the balls and starts the clock.
void start_bug_contest(Overworld& world);

/// Those of the other contestants who stay away this time.
void withdraw_bug_contestants(Overworld& world, const std::vector<int>& withdrawn);

int bug_contest_minutes_remaining(const Overworld& world);

/// After each step: once the time is up or the balls are gone, runs the script of the results.
ScriptResults check_bug_contest_timer(Overworld& world);

/// The same when the contest ends otherwise.
ScriptResults run_bug_contest_results(Overworld& world);

} // namespace tavrel
