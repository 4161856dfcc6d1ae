#pragma once

namespace tavrel {

struct ScriptRun;

/// The numbered variables through which scripts ask about the game. A variable that cannot be read
/// or written fails the run; reading puts it into the script value.
void read_variable(ScriptRun& run, int variable);
void write_variable(ScriptRun& run, int variable); ///< from the script value
void load_variable(ScriptRun& run, int variable, int value);

/// The call that somebody will make by himself, 0 for none.
int special_phone_call(const ScriptRun& run);

/// The hour that the script started in, and its time of day: 0 morning, 1 day, 2 night.
int script_hour(const ScriptRun& run);
int script_time_of_day(const ScriptRun& run);

} // namespace tavrel
