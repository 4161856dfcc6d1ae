/*
 * Returns views of the constant rod slots, which stay valid throughout the program.
 */
#include "game/gen1/layout/field/wild.h"

namespace tavrel::Gen1Layout {

std::span<const RodSlot> rod_slots(std::string_view rod) {
    if (rod == "old_rod") {
        return {&OLD_ROD_SLOT, 1};
    }
    return GOOD_ROD_SLOTS;
}

} // namespace tavrel::Gen1Layout
