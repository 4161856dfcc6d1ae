#pragma once

#include "game/world/state/party_summary.h"

namespace tavrel {

/// The flag of a winner who has been this week; the third edition's number of it.
inline constexpr int ENGINE_LUCKY_NUMBER_SHOW = 78;

/// The creature whose trainer's number comes closest to the number of the week.
struct LuckyWinner {
    int prize = 0; ///< 1 is the first; 0: nobody wins
    int species = 0;
    bool in_storage = false;
    bool operator==(const LuckyWinner&) const = default;
};

/// The party is searched first, then the boxes; of equal prizes the last one wins.
LuckyWinner lucky_number_match(int lucky_id, const PartySummary& party);

} // namespace tavrel
