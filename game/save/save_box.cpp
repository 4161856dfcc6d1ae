/*
 * Keeps a box's creatures without gaps, so a slot is valid exactly when it lies below the occupied
 * count. put() and take() shift the creatures behind the slot, and numbers or pointers found
 * earlier no longer hold.
 */
#include "game/save/save_box.h"

#include "game/gen1/layout/field_rules.h"

namespace tavrel {

static_assert(Gen2SaveBox::CAPACITY == Gen1Layout::BOX_CAPACITY);

const Gen2SaveMon* Gen2SaveBox::at(int slot) const {
    return slot >= 0 && slot < occupied_count() ? &mons[slot] : nullptr;
}

Gen2SaveMon* Gen2SaveBox::at(int slot) {
    return const_cast<Gen2SaveMon*>(std::as_const(*this).at(slot));
}

int Gen2SaveBox::put(Gen2SaveMon mon, int slot) {
    if (is_full()) {
        return -1;
    }
    // A slot past the end is drawn in: with three creatures, slot 7 becomes 3. A negative slot
    // appends.
    const int place = slot < 0 ? occupied_count() : std::min(slot, occupied_count());
    mons.insert(mons.begin() + place, std::move(mon));
    return place;
}

std::optional<Gen2SaveMon> Gen2SaveBox::take(int slot) {
    if (!at(slot)) {
        return std::nullopt;
    }
    std::optional<Gen2SaveMon> mon = std::move(mons[slot]);
    mons.erase(mons.begin() + slot);
    return mon;
}

Value Gen2SaveBox::to_stored() const {
    // Always CAPACITY entries, the length that from_stored() checks.
    List slots(CAPACITY);
    for (std::size_t slot = 0; slot < std::min(mons.size(), slots.size()); ++slot) {
        slots[slot] = mons[slot].to_record();
    }
    return slots;
}

Gen2SaveBox Gen2SaveBox::from_stored(const Value& stored) {
    const List& slots = as_list(stored);
    Gen2SaveBox box;
    box.shape_valid = slots.size() == CAPACITY;
    for (std::size_t slot = 0; slot < std::min<std::size_t>(slots.size(), CAPACITY); ++slot) {
        // Null is an empty slot and is skipped, so creatures behind it move up; anything else that
        // is no object marks the shape invalid, but reading goes on.
        if (slots[slot].is_object()) {
            box.mons.push_back(Gen2SaveMon::from_record(slots[slot]));
        } else if (!slots[slot].is_null()) {
            box.shape_valid = false;
        }
    }
    return box;
}

} // namespace tavrel
