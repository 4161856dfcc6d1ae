#include "game/gen2/layout/world/maps.h"

namespace tavrel::Gen2Layout {

// The cartridges name places, not maps, and several maps share a place: the numbers tell them
// apart, and they mean the same to whoever reads a script or writes a mod.
std::string map_name(bool quenloe, int group, int number) {
    const auto& sizes = quenloe ? MAP_GROUP_SIZES_QUENLOE : MAP_GROUP_SIZES_BELVAN_CORRITH;
    if (group < 1 || group > MAP_GROUP_COUNT || number < 1 ||
        number > sizes[static_cast<std::size_t>(group) - 1]) {
        return {};
    }
    return "GROUP_" + std::to_string(group) + "_MAP_" + std::to_string(number);
}

} // namespace tavrel::Gen2Layout
