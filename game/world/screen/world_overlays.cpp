#include "game/world/screen/world_overlays.h"

#include <algorithm>
#include <utility>

namespace tavrel {

namespace {

/// Of two screens with the same turn the one that was opened first would be stepped first.
constexpr bool has_own_turn(const HostSlotRow& row) {
    return row.turn == HostSlotRow::LATE ||
           std::ranges::count(HOST_SLOTS, row.turn, &HostSlotRow::turn) == 1;
}
static_assert(std::ranges::all_of(HOST_SLOTS, has_own_turn));

} // namespace

void WorldOverlays::close(HostSlot slot) {
    if (const HandheldScreen* screen = std::exchange(at(slot), nullptr)) {
        stack_.close(*screen);
    }
}

HandheldScreen* WorldOverlays::first_that(HostTrait::Kind trait) const {
    const auto* const row = std::ranges::find_if(HOST_SLOTS, [&](const HostSlotRow& row) {
        return is_open(row.slot) && (row.traits & trait) != 0;
    });
    return row == HOST_SLOTS.end() ? nullptr : host(row->slot);
}

bool WorldOverlays::map_covered() const {
    return std::ranges::any_of(HOST_SLOTS, [&](const HostSlotRow& row) {
        return is_open(row.slot) && (row.traits & HostTrait::LEAVES_MAP) == 0;
    });
}

} // namespace tavrel
