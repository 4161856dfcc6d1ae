#pragma once

#include <vector>

namespace tavrel {

/// Where a pack was left: its pocket, and in each pocket the row and the first one shown.
struct PackPlace {
    int pocket = 0;
    std::vector<int> cursors, scroll;
    bool operator==(const PackPlace&) const = default;
};

} // namespace tavrel
