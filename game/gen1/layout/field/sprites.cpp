/*
 * Picks the tiles an icon reads from a frame and says how they fill its quarters.
 */
#include "game/gen1/layout/field/sprites.h"

namespace tavrel::Gen1Layout {

std::vector<int> mon_icon_tiles_read(int icon) {
    return icon == MON_ICON_SPIRAL ? std::vector{0, 1, 2, 3} : std::vector{0, 2};
}

std::pair<int, bool> mon_icon_quadrant(int icon, int quadrant) {
    // Odd quarters are the right half: 3 becomes tile 2, mirrored.
    const bool right = quadrant % 2 != 0;
    return icon == MON_ICON_SPIRAL ? std::pair(quadrant, false)
                                   : std::pair(right ? quadrant - 1 : quadrant, right);
}

} // namespace tavrel::Gen1Layout
