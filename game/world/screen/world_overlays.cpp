#include "game/world/screen/world_overlays.h"

#include <algorithm>
#include <utility>

namespace tavrel {

void WorldOverlays::close(HostSlot slot) {
    if (const HandheldScreen* screen = std::exchange(at(slot), nullptr)) {
        stack_.close(*screen);
    }
}

HandheldScreen* WorldOverlays::first_open(std::span<const HostSlot> slots) const {
    const auto open =
        std::find_if(slots.begin(), slots.end(), [this](HostSlot slot) { return is_open(slot); });
    return open == slots.end() ? nullptr : host(*open);
}

bool WorldOverlays::map_covered() const {
    for (int slot = 0; slot < HOST_SLOTS; ++slot) {
        if (is_open(static_cast<HostSlot>(slot)) && covers_the_map(static_cast<HostSlot>(slot))) {
            return true;
        }
    }
    return false;
}

int WorldOverlays::turn_of(HostSlot slot) {
    return static_cast<int>(std::find(std::begin(STEPPED_FIRST), std::end(STEPPED_FIRST), slot) -
                            std::begin(STEPPED_FIRST));
}

} // namespace tavrel
