/*
 * Turns place names into one edition's addresses, and back through a map filled by that same
 * forward lookup.
 */
#include "game/gen1/layout/script/address_names.h"

#include "game/gen1/layout/layout_fields.h"

namespace tavrel::Gen1Layout {

AddressNames::AddressNames(const LayoutProfile& layout, std::span<const std::string_view> names) {
    for (const std::string_view name : names) {
        const int place = place_named(layout, name);
        if (place > 0) {
            // emplace keeps the first name when two share an address; the map stores views, not
            // copies.
            names_.emplace(place, name);
        }
    }
}

std::string_view AddressNames::name_at(int place) const {
    const auto found = names_.find(place);
    return found == names_.end() ? std::string_view() : found->second;
}

int place_named(const LayoutProfile& layout, std::string_view name) {
    // Built once for all editions, since it holds member pointers rather than addresses.
    static const auto places = [] {
        std::unordered_map<std::string_view, LayoutNumber Places::*> map;
        for (const PlaceRow& row : place_rows()) {
            map.emplace(row.name, row.place);
        }
        return map;
    }();
    const auto found = places.find(name);
    return found == places.end() ? ABSENT : layout.*found->second;
}

} // namespace tavrel::Gen1Layout
