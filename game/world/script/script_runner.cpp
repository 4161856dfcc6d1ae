/*
 * Hands the runner's calls on to the one ScriptRun it owns, so users of the header need only a
 * forward declaration of that type. Construction builds the run and starts it at once, before the
 * queue types can be set; afterwards each answering call returns the result of the run.
 */
#include "game/world/script/script_runner.h"

#include <algorithm>

#include "game/world/script/script_run.h"
#include "game/world/script/script_starts.h"

namespace tavrel {

Gen2WorldScriptRunner::Gen2WorldScriptRunner(const GameData& data, Gen2WorldState& state,
                                             ScriptRequest request, WarpValidator validator,
                                             Random* random)
    : run_(std::make_unique<ScriptRun>(data, state, std::move(request), std::move(validator),
                                       random)) {
    start_script(*run_);
}

// Defined here because unique_ptr can only delete a complete ScriptRun, and the header merely
// declares it.
Gen2WorldScriptRunner::~Gen2WorldScriptRunner() = default;

void Gen2WorldScriptRunner::set_command_queues(std::span<const int> types) {
    // The shorter of both lengths decides: surplus types are dropped, and with too few the
    // remaining queues keep what they had.
    std::copy_n(types.begin(), std::min(types.size(), run_->command_queues.size()),
                run_->command_queues.begin());
}

void Gen2WorldScriptRunner::notice(const ScriptRequest& moment) {
    run_->notice(moment);
}

ScriptResult Gen2WorldScriptRunner::advance(bool acknowledge, int choice) {
    return run_->advance(acknowledge, choice);
}

ScriptResult Gen2WorldScriptRunner::cancel_input() {
    return run_->cancel_input();
}

ScriptResult Gen2WorldScriptRunner::complete_wait() {
    return run_->complete_wait();
}

ScriptResult Gen2WorldScriptRunner::complete_runtime_request(const RuntimeAnswer& answer) {
    return run_->complete_request(answer);
}

const Pending* Gen2WorldScriptRunner::pending() const {
    return run_->pending();
}

const pending::Wait* Gen2WorldScriptRunner::pending_wait() const {
    return run_->pending() ? std::get_if<pending::Wait>(run_->pending()) : nullptr;
}

bool Gen2WorldScriptRunner::is_finished() const {
    return run_->is_finished();
}

} // namespace tavrel
