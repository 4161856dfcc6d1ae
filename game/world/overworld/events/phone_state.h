#pragma once

#include <memory>

namespace tavrel {

class Gen2RadioShow;
class Gen2WorldPhoneRing;
class Random;
struct ScriptRequest;

/// The phone as it rings. phone_calls.h lets it.
struct PhoneState {
    std::unique_ptr<Gen2WorldPhoneRing> ring;
    std::unique_ptr<ScriptRequest> request; ///< the call that follows
};

/// The radio programme under way, and what one programme hands to the next. radio.h tunes it.
struct RadioState {
    std::unique_ptr<Gen2RadioShow> show;
    std::unique_ptr<Random> own_random; ///< where the host gave none
    int password = -1;
    bool password_today = false;
};

} // namespace tavrel
