/*
 * Appends to a block the record that lets a map show a strip of one neighbour: where the strip
 * starts among the neighbour's blocks, where it goes in the buffer, its length and the neighbour's
 * width, then two cell offsets and a last buffer address.
 */
#include "cartridge_kit/land/neighbour_strip.h"

#include <algorithm>

namespace tavrel {

void add_strip(KitBlock& block, const KitMap& map, const KitMap& other,
               const KitMap::Neighbour& neighbour, int buffer) {
    constexpr int SHOWN = 3;
    const bool upright = neighbour.side == "west" || neighbour.side == "east";
    const auto length_of = [&](const KitMap& one) {
        return (upright ? one.land.height() : one.land.width()) / 2;
    };
    const int shift = neighbour.shift / 2;
    // Both ends count blocks along the shared edge from this map's own start. A northern neighbour
    // with a shift of -10 cells gives shift -5 and first -3, so the strip skips two of its columns
    // and begins at buffer column 0.
    const int first = std::max(-SHOWN, shift);
    const int last = std::min(length_of(map) + SHOWN, shift + length_of(other));
    const int width = map.land.width() / 2, other_width = other.land.width() / 2;
    const int other_height = other.land.height() / 2;

    // Where the strip begins in the neighbour's blocks and in the buffer round this map.
    const int row = neighbour.side == "north" ? other_height - SHOWN : upright ? first - shift : 0;
    const int column = neighbour.side == "west" ? other_width - SHOWN : upright ? 0 : first - shift;
    const int buffer_row = neighbour.side == "south" ? map.land.height() / 2 + SHOWN
                           : upright                 ? first + SHOWN
                                                     : 0;
    const int buffer_column = neighbour.side == "east" ? width + SHOWN
                              : upright                ? 0
                                                       : first + SHOWN;
    const int buffer_width = width + 2 * SHOWN;
    block.add_address("maps." + other.name + ".blocks", row * other_width + column);
    block.add_word(buffer + buffer_row * buffer_width + buffer_column);
    block.add({last - first, other_width});
    // These two count cells, not blocks. The mask below makes a byte of a negative one: a shift of
    // 4 gives -4, stored as 0xFC.
    const int across =
        upright ? neighbour.side == "west" ? other_width * 2 - 1 : 0 : -neighbour.shift;
    const int down =
        !upright ? neighbour.side == "north" ? other_height * 2 - 1 : 0 : -neighbour.shift;
    block.add({down & 0xFF, across & 0xFF});
    // Rows are counted here at the length they have in a buffer round the neighbour: its width and
    // three blocks on either side.
    block.add_word(buffer + 1 +
                   (neighbour.side == "north" ? other_height : 1) * (other_width + 2 * SHOWN) +
                   (neighbour.side == "west" ? other_width : 0));
}

} // namespace tavrel
