/*
 * Paints a screen of palette numbers by sorting every cell, for one rectangle after another, into
 * one of three regions.
 */
#include "game/gen1/layout/attribute_blocks.h"

#include "game/gen1/layout/field/map_rules.h"
#include "game/gen1/layout/palettes.h"

namespace tavrel::Gen1Layout {

namespace {

// The values serve as shift counts into the control and the colours, so their order must stay.
enum Region { INSIDE, LINE, OUTSIDE };

} // namespace

Bytes cell_palettes(const List& blocks) {
    constexpr int INSIDE_ONLY = 1, OUTSIDE_ONLY = 4; // both paint the line as well
    Bytes palettes(std::size_t{SCREEN_WIDTH_TILES} * SCREEN_HEIGHT_TILES);
    for (const Value& entry : blocks) {
        const List& block = as_list(entry);
        if (block.size() < ATTR_BLK_ROW_SIZE) {
            continue;
        }
        const auto number = [&block](std::size_t place) { return as_small_int(block[place]); };
        const int control = number(0), colours = number(1);
        const int left = number(2), top = number(3), right = number(4), bottom = number(5);
        for (int cell = 0; std::uint8_t & palette : palettes) {
            const int x = cell % SCREEN_WIDTH_TILES, y = cell / SCREEN_WIDTH_TILES;
            int region = x > left && x < right && y > top && y < bottom   ? INSIDE
                         : x < left || x > right || y < top || y > bottom ? OUTSIDE
                                                                          : LINE;
            // Such a line takes the palette of the side that is painted, and its own two bits are
            // ignored.
            if (region == LINE && (control == INSIDE_ONLY || control == OUTSIDE_ONLY)) {
                region = control == INSIDE_ONLY ? INSIDE : OUTSIDE;
            }
            if ((control >> region & 1) != 0) {
                palette = static_cast<std::uint8_t>(colours >> region * 2 & 3);
            }
            ++cell;
        }
    }
    return palettes;
}

} // namespace tavrel::Gen1Layout
