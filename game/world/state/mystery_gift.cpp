/*
 * Turns the mystery gift into a stored record and back, and moves its two doubled fields between
 * playing and backup. A single list of names and fields serves both directions, so a field added
 * there is written and read alike.
 */
#include "game/world/state/mystery_gift.h"

#include "game/core/stored_form.h"

namespace tavrel {

namespace {

// `Gift` is deduced as const when writing and as mutable when reading, which lets one template do
// both.
template <typename Gift, typename Visitor>
void each_stored(Gift& gift, Visitor&& visit) {
    visit("item", gift.item);
    visit("unlocked", gift.unlocked);
    visit("backup_item", gift.backup_item);
    visit("daily_partners", gift.daily_partners);
    visit("partner_ids", gift.partner_ids, StoredList{Gen2MysteryGift::MAX_PARTNERS});
    visit("decorations_received", gift.decorations_received);
    visit("timer", gift.timer);
    visit("trainer_house_flag", gift.trainer_house_flag);
    visit("partner_name", gift.partner_name);
    visit("trainer", gift.trainer);
}

} // namespace

bool Gen2MysteryGift::unlock() {
    if (unlocked != LOCKED) {
        return false;
    }
    unlocked = 0;
    // Opening also empties the waiting item, so it must not run again on an open feature.
    item = 0;
    return true;
}

void Gen2MysteryGift::backup() {
    backup_item = item;
    daily_partners = unlocked;
}

void Gen2MysteryGift::restore() {
    // Overwrites the playing fields without a check. With no earlier backup(), `daily_partners`
    // still holds LOCKED and the feature closes.
    item = backup_item;
    unlocked = daily_partners;
}

Record Gen2MysteryGift::to_record() const {
    Record row;
    each_stored(*this, StoredWriter{row});
    return row;
}

Gen2MysteryGift Gen2MysteryGift::from_record(const Value& stored) {
    Gen2MysteryGift gift;
    each_stored(gift, StoredReader{as_record(stored)});
    // The list is taken out and refilled through a range check: 42 is kept, 43 and -1 are dropped.
    const NumberList decorations = std::exchange(gift.decorations_received, {});
    for (const int decoration : decorations) {
        if (decoration >= 0 && decoration < NUM_NON_TROPHY_DECOS) {
            gift.decorations_received.set(decoration);
        }
    }
    return gift;
}

} // namespace tavrel
