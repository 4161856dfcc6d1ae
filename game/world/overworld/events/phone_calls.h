#pragma once

#include <cstdint>

#include "game/core/result.h"
#include "game/rom/rom_file.h"
#include "game/world/overworld/events/dispatch.h"

namespace tavrel {

class Random;

/// Calls that the player gets and makes. Whoever phones him lets the phone ring first; the call's
/// script follows. One call rings at a time.

/// Whether the phone rings; no move is taken then.
bool phone_ring_active(const Overworld& world);

/// Once a frame while it rings. The frame that ends the ringing runs the call, or lets the script
/// go on.
ScriptResults advance_phone_ring_frame(Overworld& world);

/// The phone rings for the script that waits for a requests::PhoneCall, which goes on after it.
void ring_for_script(Overworld& world);

/// A call that was tried. It is ok if the phone rings now.
struct PhoneAttempt : Result {
    bool attempted = false; ///< false: there was nothing to try
};

/// After a counted step: somebody may phone. Draws two bytes when the time has come.
PhoneAttempt try_receive_phone_call(Overworld& world, Random* random, bool force = false);

/// After every step, first of all: a call that the story has put off. While one can be placed,
/// steps do not count.
PhoneAttempt try_special_phone_call(Overworld& world);
bool special_phone_call_ready(const Overworld& world);

/// Somebody has a reason to phone; `script` replaces what he says.
PhoneAttempt request_caller_phone_call(Overworld& world, int contact,
                                       std::optional<BankedAddress> script = {});

/// The player phones somebody. The script runs at once.
struct OutgoingCall : Result {
    ScriptResults results;
};
OutgoingCall request_outgoing_phone_call(Overworld& world, int contact);

/// After a trainer battle mom may buy something of the player's savings, and phones then. Fails
/// with her reason for buying nothing, or "pc_full".
struct MomsPurchase : Result {
    bool doll = false;
    int item = 0, cost = 0;
};
MomsPurchase let_mom_buy(Overworld& world, std::uint32_t random_row);

} // namespace tavrel
