#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/gen1/layout/layout_profile.h"
#include "game/import/layout/field_table.h"

namespace tavrel::Gen1Layout {

/// One place by name, with what is known of it: ABSENT, a value that the facts may correct, or
/// NOT_SUPPLIED.
struct PlaceRow {
    const char* name;
    LayoutNumber Places::*place;
    FactKind kind = FactKind::OFFSET;
    int first = NOT_SUPPLIED, third = NOT_SUPPLIED;
};

/// All places in the order of the struct: whoever must name an address looks here.
std::span<const PlaceRow> place_rows();

/// The places of a profile, for its edition's facts. They point into it.
std::vector<LayoutField> fields_of(LayoutProfile& layout);

/// What is known of an edition without its facts. Whatever they must supply is NOT_SUPPLIED: the
/// cartridge kit fills those places in as it lays a cartridge out, then writes layout_facts().
LayoutProfile blank_profile(std::string_view id);

/// The "layout" of an edition's facts.
Record layout_facts(const LayoutProfile& layout);

} // namespace tavrel::Gen1Layout
