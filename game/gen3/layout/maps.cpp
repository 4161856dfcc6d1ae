/*
 * Tests map numbers, bounding the group before its size is read; a size of 5 admits 0 to 4.
 */
#include "game/gen3/layout/maps.h"

namespace tavrel::Gen3Layout {

bool valid_map(const LayoutProfile& layout, int group, int number) {
    return group >= 0 && group < std::ssize(layout.map_group_sizes) && number >= 0 &&
           number < layout.map_group_sizes[static_cast<std::size_t>(group)];
}

} // namespace tavrel::Gen3Layout
