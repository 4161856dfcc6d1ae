#pragma once

namespace tavrel {

struct ScriptRun;

/// Makes a run ready: it stands at the first command of the request's script, or waits for the
/// first answer of one that the cartridge does not have. A start that fails has failed the run.
void start_script(ScriptRun& run);

} // namespace tavrel
