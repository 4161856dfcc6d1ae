#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/world/script/pending.h"
#include "game/world/script/script_event.h"

namespace tavrel {

/// What a script did until it ended or had to wait.
struct ScriptResult {
    enum class Status {
        COMPLETE,  ///< everything that it changed is kept
        WAITING,   ///< for the answer to `pending`
        FAILED,    ///< nothing is kept but what belongs to a gift; `reason` says why
        RECOVERED, ///< likewise after a lost battle: the player wakes up elsewhere
    };

    Status status = Status::COMPLETE;
    std::vector<ScriptEvent> events; ///< since the last result, in order
    std::shared_ptr<const ScriptRequest> source;
    int commands = 0; ///< since the player last pressed a button for it

    std::string reason; ///< FAILED
    Record details;

    std::optional<Pending> pending;         ///< WAITING
    std::optional<BattleRecovery> recovery; ///< RECOVERED
    std::optional<events::ScriptWarp> warp; ///< COMPLETE: where it sent the player last
    std::optional<ScriptClock> clock;       ///< COMPLETE: the clock was set
    std::optional<bool> dst_enabled;        ///< COMPLETE: and summer time
    int script_value = 0;
    bool deferred = false; ///< it ran a script that was put off

    bool ok() const { return status != Status::FAILED; }
    Record to_record() const;
};
std::span<const std::string_view> enum_names(ScriptResult::Status);

/// Whether such an event has happened.
template <typename Event>
bool tells_of(const ScriptResult& result) {
    return std::ranges::any_of(
        result.events, [](const ScriptEvent& event) { return event.as<Event>() != nullptr; });
}
template <typename Event>
bool tells_of(const std::vector<ScriptResult>& results) {
    return std::ranges::any_of(results,
                               [](const ScriptResult& result) { return tells_of<Event>(result); });
}

} // namespace tavrel
