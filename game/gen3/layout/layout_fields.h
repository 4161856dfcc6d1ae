#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/gen3/layout/layout_profile.h"
#include "game/import/layout/field_table.h"

namespace tavrel::Gen3Layout {

/// All numbers of a profile, in the order of its edition's facts. The places point into it.
std::vector<LayoutField> fields_of(LayoutProfile& layout);

/// What is known of an edition without its facts: all but most places of its moving tilesets, which
/// are NOT_SUPPLIED. The cartridge kit fills those in, then writes layout_facts().
LayoutProfile blank_profile(std::string_view id);

/// The places that are still NOT_SUPPLIED, by path.
std::vector<std::string> missing_fields(const LayoutProfile& layout);

/// The "layout" of an edition's facts: every movable place that is supplied, under its key.
Record layout_facts(const LayoutProfile& layout);

} // namespace tavrel::Gen3Layout
