#pragma once

#include <memory>

namespace tavrel {

class Gen2RadioShow;
class Gen2WorldPhoneRing;
struct ScriptRequest;

/// The phone as it rings. phone_calls.h lets it.
struct PhoneState {
    std::unique_ptr<Gen2WorldPhoneRing> ring;
    std::unique_ptr<ScriptRequest> request; ///< the call that follows; null: a script waits
};

/// The radio programme under way. radio.h tunes it.
struct RadioState {
    std::unique_ptr<Gen2RadioShow> show;
};

} // namespace tavrel
