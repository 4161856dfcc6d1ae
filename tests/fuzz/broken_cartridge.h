#pragma once

#include <vector>

#include "game/core/bytes.h"
#include "game/import/layout/field_table.h"

namespace tavrel {

/// Breaks a dump at the places that its layout knows, or the layout itself. Each four bytes say
/// what is broken: a place, where in it, and how.
inline void break_cartridge(ByteView how, const std::vector<LayoutField>& fields, Bytes& dump) {
    for (; how.size() >= 4; how = how.subspan(4)) {
        const std::size_t which = (how[0] | std::size_t{how[1]} << 8) % (2 * fields.size());
        LayoutNumber& place = *fields[which % fields.size()].place;
        if (which >= fields.size()) {
            place = how[2] << 13 | how[3];
        } else if (fits(place + how[2], 1, dump.size())) {
            dump[static_cast<std::size_t>(place + how[2])] = how[3];
        }
    }
}

} // namespace tavrel
