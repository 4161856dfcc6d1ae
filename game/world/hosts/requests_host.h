#pragma once

#include <string>
#include <vector>

#include "game/gen2/script/world_script.h"
#include "game/world/hosts/party_requests.h"
#include "game/world/rules/pack/mart.h"
#include "game/world/script/runtime_answer.h"

namespace tavrel {

struct RuntimeRequest;
namespace requests {
struct Elevator;
struct Mart;
struct PhoneCall;
} // namespace requests

/// Answers what the waiting script asks, through whoever serves it.
///
/// Gifts, trades and rests change the save. A request that has a screen of its own is answered with
/// what the player did there. One whose texts or stock the cartridge lacks stays unanswered, and
/// the reason says what is missing.
PartyAnswer complete_request(const HostWorld& host, RuntimeAnswer answer = {},
                             const GiftAnswer& gift = {});

// What screens need before they can serve a request

Gen2WorldMart::Opening mart_of(const HostWorld& host, const requests::Mart& request);

struct ElevatorPanel : Result {
    std::vector<ElevatorFloor> floors;
    int current = -1; ///< the floor on which the player got in; -1 if none of them
};
ElevatorPanel elevator_of(const HostWorld& host, const requests::Elevator& request);

/// Who is on the phone that a script makes ring.
std::string caller_of(const GameData& data, const requests::PhoneCall& call);

} // namespace tavrel
