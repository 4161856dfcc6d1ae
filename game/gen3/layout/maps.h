#pragma once

#include "game/gen3/layout/layout_profile.h"

namespace tavrel::Gen3Layout {

// How many maps each group has.

inline constexpr int FP_MAP_GROUP_SIZES[] = {54, 5,  5,  6,  7,  7,  8, 7, 7, 13, 8, 17,
                                             10, 24, 13, 13, 14, 2,  2, 2, 3, 1,  1, 1,
                                             86, 44, 12, 2,  1,  13, 1, 1, 3, 1};
inline constexpr int HAWE_MAP_GROUP_SIZES[] = {5, 123, 60, 66, 4, 6, 8, 10, 6, 8, 20, 10, 8, 2, 10,
                                               4, 2,   2,  2,  1, 1, 2, 2,  3, 2, 3,  2,  1, 1, 1,
                                               1, 7,   5,  5,  8, 8, 5, 5,  1, 1, 1,  2,  1};
inline constexpr int THESSOL_MAP_GROUP_SIZES[] = {57,  5,  5,  6,  7,  8,  9, 7, 7, 14, 8, 17,
                                                  10,  23, 13, 15, 15, 2,  2, 2, 3, 1,  1, 1,
                                                  108, 61, 89, 2,  1,  13, 1, 1, 3, 1};

/// Whether the edition has a map of this number, from 0, in this group.
bool valid_map(const LayoutProfile& layout, int group, int number);

} // namespace tavrel::Gen3Layout
