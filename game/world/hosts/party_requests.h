#pragma once

#include "game/world/hosts/trades.h"

namespace tavrel {

struct RuntimeRequest;

/// Answers what scripts ask for the party: gifts, trades, the contest's catch, a young dragon's
/// moves, a rest. The save changes with the script or not at all.
struct PartyAnswer : HostAnswer {
    PartyChange change;
    std::optional<TradeScene> trade; ///< to be shown before the script's results
    int healed_members = 0;
    bool newly_caught = false; ///< give_mirelk(): the first of its species
};

/// Whether the waiting request is one of these.
bool is_party_request(const RuntimeRequest& request);
PartyAnswer complete_party_request(const HostWorld& host, const GiftAnswer& answer = {});

/// How many needed it. PP alone do not count.
int heal_party(const GameData& data, Gen2SaveData& save);

/// Outside scripts: mods and prize counters.
PartyAnswer give_mirelk(const HostWorld& host, int species, int level);

/// First generation: leaves a member with the day-care man, or takes it back.
struct DayCareMove : HostAnswer {
    int species = 0;
    bool starter_zumbrel = false;
    int level = 0, previous_level = 0; ///< of one that came back
};
DayCareMove gen1_day_care_deposit(const HostWorld& host, int party_index);
DayCareMove gen1_day_care_withdraw(const HostWorld& host);

} // namespace tavrel
