#pragma once

#include "game/mods/host/mod_host.h"
#include "game/mods/lua/mod_call.h"

namespace tavrel {

/// What mods call on the host, by topic. Each stands in a file of its own.
extern const std::span<const ModMethod> HOST_GENERAL, HOST_MENUS, HOST_SETTINGS, HOST_CHANGES,
    HOST_EVENTS, HOST_REQUESTS, HOST_RULES;

/// The host that such a call is for.
inline Gen2ModHost& host(const ModCall& call) {
    return call.self<Gen2ModHost>();
}

/// What came of a registration or a patch. Few scripts look at it, so a refusal is told their
/// author, too.
template <typename Outcome>
Outcome told(const ModCall& call, Outcome outcome) {
    if (!outcome) {
        host(call).tell_refused(call.mod(), outcome);
    }
    return outcome;
}

} // namespace tavrel
