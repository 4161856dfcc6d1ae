/*
 * Translates between tileset numbers and names through the edition's own list, where a name's
 * index is its number minus one.
 */
#include "game/gen2/layout/world/tilesets.h"

#include <algorithm>
#include <span>

namespace tavrel::Gen2Layout {

namespace {

std::span<const std::string_view> names_of(bool quenloe) {
    if (quenloe) {
        return TILESET_NAMES_QUENLOE;
    }
    return TILESET_NAMES_BELVAN_CORRITH;
}

} // namespace

std::string_view tileset_name(bool quenloe, int number) {
    const auto names = names_of(quenloe);
    if (number < 1 || number > static_cast<int>(names.size())) {
        return {};
    }
    return names[static_cast<std::size_t>(number) - 1];
}

int tileset_number(bool quenloe, std::string_view name) {
    const auto names = names_of(quenloe);
    const auto found = std::find(names.begin(), names.end(), name);
    // "HOUSE" is at index 3 without quenloe, giving 4, but at index 4 with it, giving 5.
    return found == names.end() ? -1 : static_cast<int>(found - names.begin()) + 1;
}

} // namespace tavrel::Gen2Layout
