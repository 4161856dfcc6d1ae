/*
 * Turns a save into a parcel, and a parcel into a gift in the receiver's section of another save.
 * The sender's side draws its rows by chance and player number; the receiver's side checks the
 * limits, notes the partner and looks the rows up in the data. What comes back is the name of a
 * text and of the gift. The day has to be begun before an exchange, or yesterday's partners still
 * count.
 */
#include "game/world/outside/gift_exchange.h"

#include <algorithm>

#include "game/core/random.h"
#include "game/core/wrapped.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"
#include "game/data/screens/link_data.h"
#include "game/save/save_data.h"
#include "game/world/rules/decoration_names.h"
#include "game/world/rules/world_clock.h"

namespace tavrel {

namespace {

// BYTE serves both as a mask and as the ceiling of the daily count.
constexpr int BYTE = 0xFF, BYTE_BITS = 8;

/// A row of the cartridge's lists. The further down it stands, the rarer the gift; the sender's
/// number decides within pairs.
int draw_row(int high, int low, Random& random) {
    // Three rolls lead down the list: rows 0 to 15 if the first is at least 25, then 16 to 23,
    // then 24 to 31, and last 32 and 33.
    constexpr int COMMON_FROM = 25, RARE_FROM = 50;
    constexpr int FIRST_RARE = 16, FIRST_PRECIOUS = 24, FIRST_MOST_PRECIOUS = 32;
    // The pair picks the bit, turned by one place: pair 0 reads bit 7, pair 1 bit 0, pair 2 bit 1.
    // With a low byte of 0x80, pair 0 gives row 1 and pair 1 gives row 2.
    const auto bit = [](int number, int pair) { return number >> (pair + 7) % BYTE_BITS & 1; };
    if (random.byte() >= COMMON_FROM) {
        const int pair = random.byte() & 7;
        return 2 * pair + bit(low, pair);
    }
    if (random.byte() >= RARE_FROM) {
        const int pair = random.byte() & 3;
        return FIRST_RARE + 2 * pair + bit(high, pair);
    }
    // Here the high byte alone chooses within the group: 0xB0 gives row 24 + 3 = 27, or row 32 + 1
    // = 33.
    return random.byte() >= RARE_FROM ? FIRST_PRECIOUS + (high >> 4 & 7)
                                      : FIRST_MOST_PRECIOUS + (high >> 7 & 1);
}

int gift_at(const GameData& data, bool decorations, int row) {
    constexpr int FALLBACK = 4;
    const List& gifts = data.link().mystery_gift_table(decorations);
    return row >= 0 && row < std::ssize(gifts) ? as_small_int(value_at(gifts, row)) & BYTE
                                               : FALLBACK;
}

void note_partner(Gen2MysteryGift& section, const GiftExchange::Parcel& parcel) {
    if (section.partner_ids.size() < Gen2MysteryGift::MAX_PARTNERS) {
        section.partner_ids.push_back(Word(parcel.id));
    }
    // The count stops at 255, as it is kept within a byte, while the list of numbers stops at
    // MAX_PARTNERS.
    section.daily_partners = std::min(section.daily_partners + 1, BYTE);
    if (parcel.version != GiftExchange::Parcel::UNNAMED) {
        section.trainer_house_flag = 1;
        section.partner_name = parcel.name;
        section.trainer = Gen2MysteryGift::Trainer{section.partner_name, {}};
    }
}

} // namespace

GiftExchange::Parcel GiftExchange::parcel_of(const Gen2SaveData& save, Random& random) {
    const int high = save.player_id >> BYTE_BITS & BYTE, low = save.player_id & BYTE;
    Parcel parcel{.id = save.player_id, .name = save.player_name};
    parcel.decoration = (random.byte() & 1) != 0;
    // Both rows are drawn whatever the parcel is, since a decoration may have to give way to the
    // item. The halves of the number swap roles between the two.
    parcel.item_row = draw_row(high, low, random);
    parcel.decoration_row = draw_row(low, high, random);
    parcel.waits_itself = save.mystery_gift.backup_item != 0;
    return parcel;
}

GiftExchange::Outcome GiftExchange::exchange(const GameData& data, Gen2MysteryGift& section,
                                             const Parcel& parcel) {
    // A parcel without limit skips both daily checks and is not noted as a partner either.
    const bool limited = parcel.version != Parcel::WITHOUT_LIMIT;
    if (limited && section.daily_partners >= Gen2MysteryGift::MAX_PARTNERS) {
        return {FIVE_A_DAY, {}};
    }
    if (limited &&
        std::ranges::find(section.partner_ids, Word(parcel.id)) != section.partner_ids.end()) {
        return {ONE_A_DAY, {}};
    }
    if (section.backup_item != 0) {
        return {RETRIEVE, {}};
    }
    if (parcel.waits_itself) {
        return {FRIEND_NOT_READY, {}};
    }
    // Noted only after every refusal is past, so that a refused exchange uses up none of the day's
    // partners.
    if (limited) {
        note_partner(section, parcel);
    }
    if (parcel.decoration) {
        const int flag = gift_at(data, true, parcel.decoration_row);
        // If the flag is not newly set, the parcel's item comes instead. A decoration leaves
        // backup_item alone, so it does not block the next exchange.
        if (section.decorations_received.set(flag)) {
            return {SENT_HOME,
                    decoration_name(data, data.household().decoration_id_for_flag(flag))};
        }
    }
    section.backup_item = gift_at(data, false, parcel.item_row);
    return {SENT, data.items().item(section.backup_item).name};
}

void GiftExchange::begin_day(Gen2MysteryGift& section, int day) {
    constexpr int ONE_DAY = 1 << BYTE_BITS;
    // The timer holds the days to wait in its high byte and the day it began in its low one. Begun
    // on day 139 it is 256 + 139 = 395; on day 0 the wrapped difference is 1, which is no longer
    // below the wait of 1, so the limits are lifted. A timer of 0 waits for nothing.
    const int wait = section.timer >> BYTE_BITS, began = section.timer & BYTE;
    if (wrapped(day - began, Gen2WorldClock::CUR_DAY_WRAP) < wait) {
        return;
    }
    // A locked section keeps its count and partners, though its timer still moves on.
    if (section.daily_partners != Gen2MysteryGift::LOCKED) {
        section.daily_partners = 0;
        section.partner_ids.clear();
    }
    section.timer = ONE_DAY + (day & BYTE);
}

} // namespace tavrel
