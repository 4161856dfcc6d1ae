/*
 * Runs queued calls from a swapped-out list, dropping each after its turn.
 */
#include "game/core/deferred_calls.h"

namespace tavrel {

void DeferredCalls::run() {
    std::vector<std::function<void()>> now;
    now.swap(calls_);
    for (auto& call : now) {
        call();
        call = nullptr;
    }
}

} // namespace tavrel
