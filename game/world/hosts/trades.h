#pragma once

#include "game/data/world/facility_data.h"
#include "game/growth/evolution.h"
#include "game/world/hosts/gifts.h"

namespace tavrel {

enum class BattleOutcome;
namespace requests {
struct Trade;
}

/// One creature of a trade as the animation shows it.
struct TradedMon {
    int species = 0; ///< 253 for an egg
    std::string species_name, sender_name, ot_name;
    int ot_id = 0;
    int letter = 0; ///< which form the letter species has, from 1
    bool shiny = false;

    enum class Catcher { UNKNOWN, BOY, GIRL } catcher = Catcher::UNKNOWN;
};

TradedMon traded(const GameData& data, const Gen2SaveMon& mon, const std::string& sender);

/// Everything that is shown after a trade. Whoever evolved has done so already: the plan only shows
/// it.
struct TradeScene {
    TradedMon given, received;
    std::string partner;
    int link_mode = 2; ///< of Gen2LinkSession
    int given_slot = -1, received_slot = -1;
    std::optional<EvolutionPlan> evolution;
    std::vector<int> move_offers; ///< that it may learn then
};

/// Trades with people on maps, and over the link cable.
namespace Trades {

struct Trade : PartyChange {
    TradeScene scene;
};

/// Changes only the save that it is handed, like a gift.
Trade trade(const HostWorld& host, Gen2SaveData& save, const requests::Trade& request);

/// Exchanges a member for the partner's creature, and keeps it. The reason of a refusal names what
/// is wrong with either.
struct LinkTrade : Result {
    int given_species = 0, received_species = 0;
    TradeScene scene;
};
LinkTrade commit_link_trade(const HostWorld& host, int party_index, const Gen2SaveMon& incoming,
                            const std::string& partner, int link_mode = 2);

/// Counts a battle against the partner, in the second generation.
Result record_link_battle(const HostWorld& host, const std::string& partner, int partner_id,
                          BattleOutcome outcome);

} // namespace Trades

} // namespace tavrel
