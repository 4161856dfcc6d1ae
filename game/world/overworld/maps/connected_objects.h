#pragma once

#include <vector>

namespace tavrel {

struct ConnectedObject;

/// Who is seen on the maps around the current one. object_loading.h looks for them.
struct ConnectedObjects {
    std::vector<ConnectedObject> objects;
    bool built = false;
};

} // namespace tavrel
