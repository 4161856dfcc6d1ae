/*
 * Closes the screens over the map and finds open ones by their traits; the stack owns the screens,
 * and the slots merely point to them.
 */
#include "game/world/screen/world_overlays.h"

#include <algorithm>
#include <utility>

namespace tavrel {

namespace {

/// Of two screens with the same turn the one that was opened first would be stepped first.
constexpr bool has_own_turn(const OverlaySlotRow& row) {
    // A row counts itself, so 1 means that no other shares its turn. Only LATE may be shared.
    return row.turn == OverlaySlotRow::LATE ||
           std::ranges::count(OVERLAY_SLOTS, row.turn, &OverlaySlotRow::turn) == 1;
}
static_assert(std::ranges::all_of(OVERLAY_SLOTS, has_own_turn));

} // namespace

void WorldOverlays::close(OverlaySlot slot) {
    // The slot is emptied first and reads as free while the stack closes the screen.
    if (const HandheldScreen* screen = std::exchange(at(slot), nullptr)) {
        stack_.close(*screen);
    }
}

// First in the order of the table, not of opening.
HandheldScreen* WorldOverlays::first_that(OverlayTrait::Kind trait) const {
    const auto* const row = std::ranges::find_if(OVERLAY_SLOTS, [&](const OverlaySlotRow& row) {
        return is_open(row.slot) && (row.traits & trait) != 0;
    });
    return row == OVERLAY_SLOTS.end() ? nullptr : host(row->slot);
}

bool WorldOverlays::map_covered() const {
    return std::ranges::any_of(OVERLAY_SLOTS, [&](const OverlaySlotRow& row) {
        return is_open(row.slot) && (row.traits & OverlayTrait::LEAVES_MAP) == 0;
    });
}

} // namespace tavrel
