#pragma once

#include <string>
#include <string_view>

#include "game/world/state/mystery_gift.h"

namespace tavrel {

class GameData;
class Gen2SaveData;
class Random;

/// Gifts between players, outside of play. Each side sends what chance and the sender's number make
/// of it; the one that comes waits in the save until the game goes on.
namespace GiftExchange {

/// What the other side sends.
struct Parcel {
    enum Version { ORDINARY = 1, WITHOUT_LIMIT = 3, UNNAMED = 4 };

    int version = ORDINARY;
    int id = 0;
    std::string name;
    bool decoration = false;              ///< rather than an item
    int item_row = 0, decoration_row = 0; ///< in the cartridge's lists
    bool waits_itself = false;            ///< the sender has not fetched a gift of its own yet
};
Parcel parcel_of(const Gen2SaveData& save, Random& random);

/// The names of the texts that tell of it.
inline constexpr std::string_view CANCELED = "canceled", RETRIEVE = "retrieve",
                                  FRIEND_NOT_READY = "friend_not_ready", FIVE_A_DAY = "five_a_day",
                                  ONE_A_DAY = "one_a_day", SENT = "sent", SENT_HOME = "sent_home";

struct Outcome {
    std::string_view text = CANCELED;
    std::string gift; ///< its name, if one came
};

/// Changes the section only if something came.
Outcome exchange(const GameData& data, Gen2MysteryGift& section, const Parcel& parcel);

/// A new day lifts the limits. Days count as the world's clock does, from 0 to 139.
void begin_day(Gen2MysteryGift& section, int day);

} // namespace GiftExchange

} // namespace tavrel
