#pragma once

#include <memory>
#include <string_view>

#include "game/gen3/layout/layout_profile.h"
#include "game/import/layout/field_table.h"

namespace tavrel {

class EditionFacts;

namespace Gen3Layout {

struct LayoutResult : FactsResult {
    std::shared_ptr<const LayoutProfile> profile; ///< null unless ok
};

/// The profile of one of the five editions, made from the values that are compiled in and those
/// that the edition's facts supply or correct. Make it once for an import and hand it on by
/// reference.
///
/// Two editions lie a fixed distance behind their elders: how their tilesets move, and the texts
/// that the checks expect, are taken from the elder's facts where their own leave them out. A
/// location that is still missing, or is no location, refuses the profile with a message that names
/// it; it never counts as absent.
LayoutResult for_id(std::string_view id, const EditionFacts& facts);

} // namespace Gen3Layout
} // namespace tavrel
